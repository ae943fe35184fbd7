// The private messages of the frame, its document windows and views, and the record that each carries. A posted
// record belongs to the receiver, who frees it once on every path; when the post fails, the sender frees it. A sent
// record stays with the sender. New messages take 0x720 to 0x7FF.
#pragma once

#include <cstdint>
#include <vector>

#include "libs/foundation/TextString.h"
#include "platform/kernel/Types.h"

class CModelViewHost;
struct CTextStyle;


// --- Services of the frame ---
constexpr UINT FRM_OPEN_DOCUMENT = 0x503;           // posted. wParam: CDocumentOpenRequest*, freed by the frame
constexpr UINT FRM_DOCUMENT_LOAD_FAILED = 0x504;    // posted. wParam: HWND of the document window
constexpr UINT FRM_SAVE_TO_PATH = 0x506;            // wParam: CDocumentOpenRequest*, or 0 for a plain save
constexpr UINT FRM_ACTIVATE_CHILD = 0x509;          // wParam: HWND of the document window
constexpr UINT FRM_SHOW_OPTIONS = 0x510;            // wParam: page. lParam: COptionsStart* or 0
constexpr UINT FRM_CLOSE_ACTIVE_DOCUMENT = 0x516;   // posted
constexpr UINT FRM_JOB_DONE = 0x518;                // posted. lParam: CFeedResult* or 0
constexpr UINT FRM_FIRE_POSTED_EVENT = 0x710;       // posted. lParam: CEvent* on the heap; fired on the viewer thread, then deleted

constexpr UINT FRM_LOAD_STEP = 0x720;               // posted. wParam: HWND of the document window that is being filled

// --- Requests of the control ---
constexpr UINT FRM_QUERY_SERVICE_PAIR = 0x600;      // lParam: int32[2]
constexpr UINT FRM_QUERY_DOCUMENT_STATE = 0x601;    // lParam: int32*: 0 none, 1 busy, 2 idle
constexpr UINT FRM_GET_CURRENT_TAB = 0x602;         // lParam: int32*: number of tabs
constexpr UINT FRM_GET_TAB_LABEL = 0x603;           // wParam: tab. lParam: BSTR*
constexpr UINT FRM_SHOW_PAGE = 0x604;               // wParam: tab
constexpr UINT FRM_VIEW_MESSAGE = 0x605;            // posted. lParam: CDocumentOpenRequest*, forwarded to the view, which frees it
constexpr UINT FRM_GET_PAGE_COUNT = 0x606;          // lParam: int32*
constexpr UINT FRM_GET_PAGE_LABEL = 0x607;          // wParam: page. lParam: BSTR*
constexpr UINT FRM_SHOW_PAGE_KIND1 = 0x608;         // wParam: page
constexpr UINT FRM_QUERY_SERVICE_VALUE = 0x609;     // lParam: int32[2]
constexpr UINT FRM_GET_PAGE_INDEX = 0x60E;          // lParam: int32*, -1 none
constexpr UINT FRM_SAVE_ACTIVE_AS = 0x60F;          // posted. lParam: CDocumentOpenRequest*; saves under its path
constexpr UINT FRM_SET_BUTTON_LABELS = 0x610;       // wParam: bool
constexpr UINT FRM_RUN_NAMED_TEXT = 0x611;          // lParam: wide text
constexpr UINT FRM_QUERY_DOCUMENT_FLAG = 0x612;     // lParam: bool*
constexpr UINT FRM_PRINT = 0x613;                   // posted. lParam: CPrintText*
constexpr UINT FRM_SET_PRINT_SETUP = 0x614;         // lParam: CPrintText*
constexpr UINT FRM_SHOW_BALLOON = 0x615;            // wParam: 1 show, 0 hide. lParam: CBalloon*
constexpr UINT FRM_GET_SET_OPTION = 0x616;          // wParam: option index. lParam: as the index says
constexpr UINT FRM_SET_STATE_FLAGS = 0x617;         // lParam: the 32 bits
constexpr UINT FRM_GET_MEASURE_VALUE = 0x618;       // wParam: 0 to 3. lParam: double*
constexpr UINT FRM_GET_MEASURE_TEXT = 0x619;        // lParam: BSTR*
constexpr UINT FRM_TOGGLE_SIDE_PANE = 0x61B;
constexpr UINT FRM_SHOW_SIDE_PANE = 0x61C;
constexpr UINT FRM_HIDE_SIDE_PANE = 0x61D;
constexpr UINT FRM_GET_VIEW_PART_COUNT = 0x61E;     // lParam: int32*
constexpr UINT FRM_GET_VIEW_PART = 0x61F;           // wParam: index. lParam: int32* (object id)
constexpr UINT FRM_GET_VIEW_POINT_OBJECT = 0x620;   // wParam: index. lParam: int32* (object id)
constexpr UINT FRM_GET_VIEW_POINT_X = 0x621;        // wParam: index. lParam: float*
constexpr UINT FRM_GET_VIEW_POINT_Y = 0x622;        // wParam: index. lParam: float*
constexpr UINT FRM_GET_VIEW_POINT_Z = 0x623;        // wParam: index. lParam: float*
constexpr UINT FRM_CREATE_ROOT_NODE = 0x624;        // wParam: value. lParam: int32* (object id)
constexpr UINT FRM_APPLY_DOCUMENT_ROOT_VALUE = 0x625;// wParam: CRootValue*
constexpr UINT FRM_CLEAR_SELECTION = 0x626;
constexpr UINT FRM_SET_PICK_TOOL = 0x627;           // wParam: bool
constexpr UINT FRM_VIEW_BUTTON_ACTION = 0x628;      // wParam: not 0 shows the on-screen buttons
constexpr UINT FRM_SELECT_VIEW_PART = 0x629;        // wParam: bool
constexpr UINT FRM_SELECT_BY_KEY = 0x62A;           // wParam: object id
constexpr UINT FRM_GET_ITEM_COUNT = 0x62B;          // lParam: int32*
constexpr UINT FRM_GET_ITEM_NAME = 0x62C;           // wParam: index. lParam: BSTR*
constexpr UINT FRM_RENAME_ITEM = 0x62D;             // wParam: index. lParam: wide text
constexpr UINT FRM_GET_CURRENT_ITEM = 0x62E;        // lParam: int32*
constexpr UINT FRM_SET_CURRENT_ITEM = 0x62F;        // wParam: index
constexpr UINT FRM_REMOVE_ITEM = 0x630;             // wParam: index
constexpr UINT FRM_ADD_ITEM = 0x631;                // wParam: item parameter
constexpr UINT FRM_DUPLICATE_ITEM = 0x632;          // wParam: index
constexpr UINT FRM_SET_AUX_STATE = 0x633;           // wParam: CAuxState*
constexpr UINT FRM_RESET_AUX_STATE = 0x634;
constexpr UINT FRM_SET_AUX_AUTO_REBUILD = 0x635;    // wParam: bool
constexpr UINT FRM_SET_FULL_SCREEN = 0x636;         // wParam: bool

// --- News for the host; all posted ---
constexpr UINT FRM_NOTIFY_ITEM_CLICKED = 0x700;     // lParam: CPickInfo*
constexpr UINT FRM_NOTIFY_ITEM_HOVER = 0x701;       // lParam: CPickInfo*
constexpr UINT FRM_NOTIFY_TEXT_2 = 0x702;           // lParam: BSTR
constexpr UINT FRM_NOTIFY_3 = 0x703;
constexpr UINT FRM_NOTIFY_VALUE_4 = 0x704;          // lParam: CValueNotice*
constexpr UINT FRM_NOTIFY_VALUE_5 = 0x705;          // lParam: CValueNotice*
constexpr UINT FRM_NOTIFY_TEXT_6 = 0x706;           // lParam: BSTR
constexpr UINT FRM_NOTIFY_TEXT_7 = 0x707;           // lParam: BSTR
constexpr UINT FRM_NOTIFY_8 = 0x709;

// --- To a document window ---
constexpr UINT FRM_DOC_FORWARDED_MESSAGE = 0x37F;   // lParam: MSG*; answers 1 when it was taken
constexpr UINT FRM_DOC_LAYOUT_AND_REFRESH = 0x507;
constexpr UINT FRM_DOC_QUERY_CLOSE = 0x508;         // wParam: bool* refuse
constexpr UINT FRM_DOC_LAYOUT = 0x511;
constexpr UINT FRM_DOC_APPLY_OPTIONS = 0x513;       // wParam: the view option
constexpr UINT FRM_DOC_UPDATE_EXCHANGE_TARGET = 0x514;
constexpr UINT FRM_DOC_UPDATE_VIEW_PARTS = 0x515;
constexpr UINT FRM_DOC_UPDATE_VIEW_STATE = 0x517;

// --- To a view window, which also gets SAVE_TO_PATH and VIEW_MESSAGE from the frame ---
constexpr UINT FRM_VIEW_DOWNLOAD_DATA = 0x500;
// A download failed. The number of FRM_DOCUMENT_LOAD_FAILED, sent to another receiver.
constexpr UINT FRM_VIEW_DOWNLOAD_FAILED = 0x504;

// What a click or a resting pointer has found.
struct CPickInfo {
    CModelViewHost* host = nullptr;
    CTextString text;
    int x = -1, y = -1;  // in the view's window; -1, -1: no position
};

struct CValueNotice {
    CTextString text1;
    int32_t value = 0;
    CTextString text2;
};

// Opens the options at an item's style. The frame frees both.
struct COptionsStart {
    int32_t itemIndex = 0;
    CTextStyle* style = nullptr;
};

struct CFeedResult {
    std::vector<CTextString> texts, links;
};

struct CPrintText {
    CTextString parameters;
};

struct CBalloon {
    int32_t key = 0;
    CTextString title, text;
    bool useLastPosition = false;
    int x = 0, y = 0;
    bool shown = false;
};

struct CNamedOption {
    CTextString name;
    void* context = nullptr;
    int32_t argument = 0;
    int32_t number = 0;
    wchar_t* text = nullptr;  // BSTR
};

struct CRootValue {
    int32_t values[4] = {};
};

struct CAuxState {
    float length = 0;
    int32_t value = 0;
    bool tipAtItem = false;
    int32_t extra = 0;
};
