// viewer-host [SCRIPT]: an example of a program that holds the viewer in its own window. It does what the lines of a file,
// or of its input, say:
//
//     set OptionBits 16             a property of the control; these bits show menu, bars and side pane
//     create                        opens the control in the window; destroy closes it
//     call OpenDocument "my box.stl" 0 0 0 ""
//     wait ready                    or idle, or the name of an event; and how many seconds at most
//     click 300 200 left ctrl       also move, double, drag X1 Y1 X2 Y2, wheel X Y STEPS, key NAME, type TEXT
//     answer no                     to the next message box
//     windows                       all of them; items: the tree of the parts
//     shot picture.png
//
// The exit status is 0 when all lines worked.
#include <fstream>
#include <iostream>

#include "Script.h"
#include "platform/kernel/Modules.h"
#include "platform/kernel/Utf8.h"
#include "platform/ole/Objects.h"

int main(int count, char** arguments) {
    // Usually the viewer's installation does this once.
    wchar_t path[4096];
    GetModuleFileNameW(nullptr, path, 4096);
    std::wstring folder(path);
    folder.resize(folder.find_last_of(L"\\/") + 1);
    RegisterLibrary((folder + L"libviewer.so").c_str(), true);

    CHostScript script;
    std::ifstream file;
    if (count > 1) {
        file.open(arguments[1]);
        if (!file) {
            std::cerr << "Cannot read " << arguments[1] << "\n";
            return 2;
        }
    }
    std::istream& lines = count > 1 ? static_cast<std::istream&>(file) : std::cin;
    bool allWorked = true;
    for (std::string line; !script.IsEnded() && std::getline(lines, line);)
        allWorked = script.Run(line) && allWorked;
    return allWorked ? 0 : 1;
}
