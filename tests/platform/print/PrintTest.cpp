/*
 * Prints through device contexts and checks the PDF files and print jobs that come out. The
 * fixture puts a script named lp first in the search path; it writes its arguments to "call",
 * copies the printed file to "job" and ends with the number found in "exit". PDF files go to the
 * folder "out". The tests print with Open and Print and then read these files, or examine a PDF
 * with pdftotext and pdfinfo from /usr/bin. The search path and the printer list belong to the
 * whole process, so the destructor puts them back.
 */
#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "platform/kernel/Utf8.h"
#include "platform/print/Print.h"
#include "support/Program.h"

namespace fs = std::filesystem;

namespace {

// A folder for what is printed, and before all others in the search path one with a print service that writes
// down how it was called.
class Printing : public testing::Test {
protected:
    Printing() {
        std::string pattern = (fs::temp_directory_path() / "printing-XXXXXX").string();
        folder = mkdtemp(pattern.data());
        SetPdfFolder(FromUtf8((folder / "out").string()));
        fs::create_directories(folder / "out");
        // The empty loop leaves the last argument, the file to print, in $last. Without a file
        // "exit" the script ends with 0, which is success.
        std::ofstream(folder / "lp") << "#!/bin/sh\nprintf '%s\\n' \"$@\" > '" << folder.string()
                                     << "/call'\nfor last; do :; done\ncp \"$last\" '" << folder.string()
                                     << "/job'\nexit $(cat '" << folder.string()
                                     << "/exit' 2>/dev/null || echo 0)\n";
        fs::permissions(folder / "lp", fs::perms::owner_all);
        path = getenv("PATH");
        // The old path stays behind the new folder, because the script itself needs cp and cat.
        setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
        SetPrintersForTests({{L"Office", L"First floor", false}});
    }
    ~Printing() override {
        setenv("PATH", path.c_str(), 1);
        SetPrintersForTests({});
        fs::remove_all(folder);
    }

    static std::string Read(const fs::path& file) {
        std::ostringstream text;
        text << std::ifstream(file).rdbuf();
        return text.str();
    }
    static std::string RunTool(const std::string& tool, const std::vector<std::string>& arguments) {
        CProgram program("/usr/bin/" + tool, arguments);
        program.WaitForEnd();
        return program.GetOutput();
    }
    static HDC Open(const wchar_t* printer, SHORT orientation = DMORIENT_PORTRAIT, SHORT paper = DMPAPER_A4) {
        // dmFields says which of the other members count.
        DEVMODEW mode{};
        mode.dmFields = DM_ORIENTATION | DM_PAPERSIZE;
        mode.dmOrientation = orientation;
        mode.dmPaperSize = paper;
        return CreateDCW(nullptr, printer, nullptr, &mode);
    }
    // One page with a text.
    static int Print(HDC dc, const wchar_t* title, const wchar_t* text = L"Hello") {
        // Gives the result of EndDoc, or -1 if an earlier step fails. If that step came after
        // StartDocW, the document is still open and needs AbortDoc before the next one.
        const DOCINFOW info{sizeof info, title};
        if (StartDocW(dc, &info) <= 0 || StartPage(dc) <= 0)
            return -1;
        TextOutW(dc, 300, 300, text, static_cast<int>(std::wcslen(text)));
        return EndPage(dc) > 0 ? EndDoc(dc) : -1;
    }

    fs::path folder;
    std::string path;
};

TEST_F(Printing, ThereIsAlwaysAPrinter) {
    wchar_t device[512];
    EXPECT_GT(GetProfileStringW(L"windows", L"device", L"", device, 512), 0u);
    // The entry begins with the name of the printer, and a comma ends the name.
    EXPECT_EQ(std::wstring(device).substr(0, 9), L"PDF file,");
    HANDLE printer = nullptr;
    EXPECT_FALSE(OpenPrinterW(L"No such printer", &printer, nullptr));
    ASSERT_TRUE(OpenPrinterW(L"Office", &printer, nullptr));
    DWORD needed = 0;
    // The first call has no room and fails, but it tells the size needed. One byte less still
    // fails.
    EXPECT_FALSE(GetPrinterW(printer, 2, nullptr, 0, &needed));
    std::vector<BYTE> buffer(needed);
    EXPECT_FALSE(GetPrinterW(printer, 2, buffer.data(), needed - 1, &needed));
    ASSERT_TRUE(GetPrinterW(printer, 2, buffer.data(), needed, &needed));
    const auto* info = reinterpret_cast<const PRINTER_INFO_2W*>(buffer.data());
    EXPECT_EQ(std::wstring(info->pPrinterName), L"Office");
    EXPECT_EQ(info->pDevMode->dmSize, sizeof(DEVMODEW));
    EXPECT_TRUE(ClosePrinter(printer));
    // The handle is gone after the first close, so a second one has to fail.
    EXPECT_FALSE(ClosePrinter(printer));
}

TEST_F(Printing, ThePrintServiceNamesItsPrinters) {
    // Answers -e with two names and other calls with the default printer.
    std::ofstream(folder / "lpstat") << "#!/bin/sh\n[ \"$1\" = -e ] && printf 'Hall\\nRoof_2\\n' ||"
                                        " echo 'system default destination: Roof_2'\n";
    fs::permissions(folder / "lpstat", fs::perms::owner_all);
    // An empty list ends the fixture's own one, so the print service is asked.
    SetPrintersForTests({});
    std::vector<std::wstring> names;
    for (const CPrinterName& printer : GetPrinters()) {
        names.push_back(printer.name);
        EXPECT_EQ(printer.isDefault, printer.name == L"Roof_2");
    }
    EXPECT_EQ(names, (std::vector<std::wstring>{L"Hall", L"Roof_2", L"PDF file"}));
}

TEST_F(Printing, PagesHaveTheirSizeAndKeepTheirText) {
    const HDC dc = Open(L"PDF file", DMORIENT_LANDSCAPE);
    // A4 is 297 by 210 mm. At 300 dots per inch, 297 / 25.4 * 300 gives 3508 and 210 / 25.4 * 300
    // gives 2480. Landscape makes the long side the width.
    EXPECT_EQ(GetDeviceCaps(dc, PHYSICALWIDTH), 3508);
    EXPECT_EQ(GetDeviceCaps(dc, PHYSICALHEIGHT), 2480);
    EXPECT_EQ(GetDeviceCaps(dc, HORZSIZE), 297);
    const DOCINFOW info{sizeof info, L"Two pages"};
    ASSERT_GT(StartDocW(dc, &info), 0);
    for (const wchar_t* text : {L"First page", L"Second page \u0416"}) {
        ASSERT_GT(StartPage(dc), 0);
        TextOutW(dc, 300, 300, text, static_cast<int>(std::wcslen(text)));
        ASSERT_GT(EndPage(dc), 0);
        DEVMODEW next{};
        next.dmPaperSize = DMPAPER_A5;
        // The new paper holds from the next page on: page 1 stays A4 landscape and page 2 is A5
        // upright.
        EXPECT_EQ(ResetDCW(dc, &next), dc);
    }
    EXPECT_EQ(EndDoc(dc), 1);
    DeleteDC(dc);
    const fs::path file = folder / "out" / "Two pages.pdf";
    const std::string text = RunTool("pdftotext", {file, "-"});
    EXPECT_NE(text.find("First page"), std::string::npos);
    EXPECT_NE(text.find("Second page \u0416"), std::string::npos);
    const std::string sizes = RunTool("pdfinfo", {"-l", "9", file});
    EXPECT_NE(sizes.find("Pages:           2"), std::string::npos);
    // In points of 1/72 inch: 297 / 25.4 * 72 is 841.89.
    EXPECT_NE(sizes.find("1 size:  841.89 x 595.276"), std::string::npos) << sizes;
    EXPECT_NE(sizes.find("2 size:  419.528 x 595.276"), std::string::npos);
}

TEST_F(Printing, NothingIsWrittenOverOrElsewhere) {
    const HDC dc = Open(L"PDF file");
    // The title is ..\../a/b. Its separators become underscores and its leading dots are dropped,
    // which leaves _.._a_b inside the folder. The second print gets " (2)" instead of replacing
    // the first, and an empty title becomes "Document".
    EXPECT_EQ(Print(dc, L"..\\../a/b"), 1);
    EXPECT_EQ(Print(dc, L"..\\../a/b"), 1);
    EXPECT_EQ(Print(dc, L""), 1);
    DeleteDC(dc);
    std::vector<std::string> names;
    for (const auto& entry : fs::directory_iterator(folder / "out"))
        names.push_back(entry.path().filename().string());
    // A directory is listed in no fixed order. The space sorts before the dot, so the name with "
    // (2)" comes first.
    std::sort(names.begin(), names.end());
    EXPECT_EQ(names, (std::vector<std::string>{"Document.pdf", "_.._a_b (2).pdf", "_.._a_b.pdf"}));
}

TEST_F(Printing, APrinterGetsItsJobAsArguments) {
    const HDC dc = Open(L"Office", DMORIENT_PORTRAIT, DMPAPER_LETTER);
    // The title looks like an option and is full of shell characters, yet it has to arrive as one
    // unchanged argument after -t.
    EXPECT_EQ(Print(dc, L"-o 'x'; \"$HOME\""), 1);
    const std::string call = Read(folder / "call");
    EXPECT_EQ(call.substr(0, call.rfind("--\n")),
              "-d\nOffice\n-t\n-o 'x'; \"$HOME\"\n-n\n1\n-o\nmedia=Letter\n");
    EXPECT_EQ(Read(folder / "job").substr(0, 5), "%PDF-");
    // What follows "--" is the path of the printed file. The 3 skips "--" and its newline, and the
    // 4 also leaves out the newline at the end. The file must be gone once the job is handed over.
    EXPECT_FALSE(fs::exists(call.substr(call.rfind("--\n") + 3, call.size() - call.rfind("--\n") - 4)));

    // From now on the script reports failure, and EndDoc has to pass that on.
    std::ofstream(folder / "exit") << 1;
    EXPECT_LE(Print(dc, L"Refused"), 0);
    DeleteDC(dc);
}

TEST_F(Printing, ADroppedDocumentLeavesNothing) {
    // A lambda that captures nothing can serve as the callback, so the counter is static and has
    // to be reset by hand.
    static int asked;
    asked = 0;
    const HDC dc = Open(L"PDF file");
    // Says yes twice and no from the third question on.
    SetAbortProc(dc, [](HDC, int) -> BOOL { return ++asked < 3; });
    const DOCINFOW info{sizeof info, L"Stopped"};
    StartDocW(dc, &info);
    EXPECT_GT(StartPage(dc), 0);
    EXPECT_LE(StartPage(dc), 0);  // one page at a time
    EXPECT_GT(EndPage(dc), 0);
    EXPECT_GT(StartPage(dc), 0);
    EXPECT_GT(EndPage(dc), 0);
    EXPECT_LE(StartPage(dc), 0);  // the person has cancelled
    EXPECT_LE(EndPage(dc), 0);
    EXPECT_LE(EndDoc(dc), 0);
    AbortDoc(dc);
    // The second call finds no document left and must do no harm.
    AbortDoc(dc);
    EXPECT_TRUE(fs::is_empty(folder / "out"));
    // The callback is still set and still says no. It has to be removed, and the open document
    // dropped, before printing works again.
    EXPECT_EQ(Print(dc, L"Next"), -1);
    SetAbortProc(dc, nullptr);
    AbortDoc(dc);
    EXPECT_EQ(Print(dc, L"Next"), 1);
    DeleteDC(dc);
}

}  // namespace
