// What resources of each kind say. The resource compiler writes them with the same functions that read them, so that
// both sides agree.
#pragma once

#include <string>
#include <vector>

#include "platform/kernel/Types.h"

struct CDialogItemTemplate {
    std::wstring className, text;
    int32_t id = 0;
    int32_t picture = 0;  // the icon or bitmap that a text control shows
    DWORD style = 0, exStyle = 0;
    int x = 0, y = 0, width = 0, height = 0;  // dialog units
};
struct CDialogTemplate {
    std::wstring title, className, fontFace;
    int fontSize = 0;  // points; 0: the font of all dialogs
    int32_t menu = 0;
    DWORD style = 0, exStyle = 0;
    int x = 0, y = 0, width = 0, height = 0;
    std::vector<CDialogItemTemplate> items;
};

struct CMenuTemplate {
    std::wstring text;  // with its shortcut behind a tab
    int32_t id = 0;
    UINT flags = 0;  // MF_GRAYED, MF_CHECKED, MF_SEPARATOR, MF_POPUP ...
    std::vector<CMenuTemplate> items;
};

struct ACCEL {
    BYTE fVirt;  // FVIRTKEY, FSHIFT, FCONTROL, FALT
    WORD key;    // a virtual key or a character
    WORD cmd;
};
constexpr BYTE FVIRTKEY = 1, FNOINVERT = 2, FSHIFT = 4, FCONTROL = 8, FALT = 0x10;

// In the file: 16-bit words, version, width, height, count, then the command ids; 0 is a separator.
struct CToolbarTemplate {
    int width = 0, height = 0;
    std::vector<WORD> commands;
};

// A picture for each scale, as PNG.
struct CPictureTemplate {
    int hotX = 0, hotY = 0;  // of a cursor
    std::vector<std::string> images;  // scale 1, then 2
};

bool ReadDialogTemplate(HMODULE module, LPCWSTR id, CDialogTemplate* out);
bool ReadMenuTemplate(HMODULE module, LPCWSTR id, CMenuTemplate* out);
bool ReadAccelerators(HMODULE module, LPCWSTR id, std::vector<ACCEL>* out);
bool ReadToolbarTemplate(HMODULE module, LPCWSTR id, CToolbarTemplate* out);
// type: RT_BITMAP, RT_ICON or RT_CURSOR. A bitmap begins with a BITMAPINFOHEADER of its first image.
bool ReadPicture(HMODULE module, LPCWSTR id, LPCWSTR type, CPictureTemplate* out);

std::string WriteDialogTemplate(const CDialogTemplate& dialog);
std::string WriteMenuTemplate(const CMenuTemplate& menu);
std::string WriteAccelerators(const std::vector<ACCEL>& accelerators);
std::string WriteToolbarTemplate(const CToolbarTemplate& toolbar);
std::string WritePicture(const CPictureTemplate& picture);
