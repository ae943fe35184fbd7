// The numbers under which hosts read and write what a viewer shows (FRM_GET_SET_OPTION). Each comment tells the value:
// a flag is read into an int32 as -1 or 0 and written as the number itself.
#pragma once

constexpr int OPT_HOST_VALUE = 1;       // read. int32: 1 parallel projection
constexpr int OPT_RESOLVED_NAME = 3;    // read. CNamedOption
constexpr int OPT_RESOLVED_COUNT = 4;   // read. CNamedOption
constexpr int OPT_SHOWN_POSITION = 9;   // read. int32: the shown tab
constexpr int OPT_VIEW_VALUE_1 = 0xB;   // read. double: width of the view
constexpr int OPT_VIEW_VALUE_2 = 0xC;   // read. double: height
constexpr int OPT_COLOUR_2 = 0xD;       // read, and write with the next number. int32
constexpr int OPT_SWITCH_1 = 0xF;       // read and write. flag: own background
constexpr int OPT_SWITCH_2 = 0x11;      // read and write. flag: gradient
constexpr int OPT_COLOUR_3 = 0x13;      // read and write. int32
constexpr int OPT_SWITCH_3 = 0x15;      // read and write. flag: own colour around pages
constexpr int OPT_COLOUR_1 = 0x17;      // read and write. int32: highlight
constexpr int OPT_VIEW_MODE = 0x19;     // read. int32
constexpr int OPT_CAMERA = 0x1E;        // read and write. double[12]: eye, target, up, width, height, projection
constexpr int OPT_DOCUMENT_MODE = 0x20; // read. flag: a document of pages

// The last number of a camera record.
constexpr double CAMERA_PERSPECTIVE = 0, CAMERA_PARALLEL = 1;
