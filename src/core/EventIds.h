// Every kind of event, once. The comment tells the argument, and what a derived event carries besides.
//
// "Holder" is the address of the document holder. Listeners compare it and never follow it. Key sets and node sets
// are valid during the call only. New events take numbers from 5034 to 5999; the holes between 100 and 228 stay
// free, since events of other modules may lie there.
#pragma once

#include <cstdint>

struct CEventType {
    int32_t id;
};

inline constexpr CEventType EVT_DOCUMENT_WINDOW_ACTIVATED{0x64};    // view state
inline constexpr CEventType EVT_DOCUMENT_READY{0x65};               // none
inline constexpr CEventType EVT_NO_DOCUMENT_WINDOW_ACTIVE{0x67};    // none
inline constexpr CEventType EVT_DOWNLOAD_DONE{0x68};                // holder
inline constexpr CEventType EVT_LOAD_ENDED{0x69};                   // view state or null; also after a failed load
inline constexpr CEventType EVT_DOCUMENT_WINDOW_CLOSING{0x6A};      // holder
inline constexpr CEventType EVT_PRINT_REQUESTED{0x6C};              // none
inline constexpr CEventType EVT_PRINT_SETUP_RELEASED{0x6D};         // none
inline constexpr CEventType EVT_VIEW_CHANGED{0x6E};                 // bit mask of VIEW_CHANGE_ reasons
inline constexpr CEventType EVT_VIEW_POSITION_CHANGED{0x70};        // 0, or the pane that caused it and therefore ignores it
inline constexpr CEventType EVT_ITEM_HIDDEN{0x73};                  // item id
inline constexpr CEventType EVT_ITEM_SHOWN{0x74};                   // item id
inline constexpr CEventType EVT_PAGE_CHANGED{0x75};                 // holder; the previous page node
inline constexpr CEventType EVT_VIEW_RECORD_APPLIED{0x77};          // holder
inline constexpr CEventType EVT_CAMERA_MOVED{0x78};                 // holder
inline constexpr CEventType EVT_OVERVIEW_LINK{0x79};                // wide text
inline constexpr CEventType EVT_CONFIGURATION_CHANGED{0x7A};        // holder
inline constexpr CEventType EVT_ITEM_FLAGGED{0x7B};                 // item id
inline constexpr CEventType EVT_ITEM_UNFLAGGED{0x7C};               // item id
inline constexpr CEventType EVT_PRINT_FRAME_SCALE{0x7D};            // 0; double scale
inline constexpr CEventType EVT_PRINT_FRAME_CLOSED{0x7E};           // none
inline constexpr CEventType EVT_TOOLBAR_CHANGED{0x80};              // none
inline constexpr CEventType EVT_VIEW_TRANSITION_RUN{0x83};          // holder
inline constexpr CEventType EVT_VIEW_RECORDS_STALE{0x84};           // none
inline constexpr CEventType EVT_VIEW_PARTS_CHANGED{0x86};           // none
inline constexpr CEventType EVT_OPEN_FINISHED{0x87};                // holder; bool success
inline constexpr CEventType EVT_ANIMATION_STARTED{0x8A};            // holder; player id
inline constexpr CEventType EVT_ANIMATION_FINISHED{0x8B};           // holder; player id. Comes twice for a single run
inline constexpr CEventType EVT_PLAYER_END_SECOND{0x8C};            // holder; 0
inline constexpr CEventType EVT_PAGE_ROW_TOGGLED{0x8D};             // holder
inline constexpr CEventType EVT_VIEW_ADDED{0x90};                   // holder; view node
inline constexpr CEventType EVT_VIEW_REMOVED{0x91};                 // holder; view node
inline constexpr CEventType EVT_DOCUMENT_HOLDER_CREATED{0x92};      // holder
inline constexpr CEventType EVT_DOCUMENT_HOLDER_GONE{0x93};         // holder, while all of it still exists
inline constexpr CEventType EVT_ANCHOR_GRID_REFRESH{0x94};          // holder
inline constexpr CEventType EVT_PROGRESS_BEGIN{0x95};               // holder
inline constexpr CEventType EVT_PROGRESS_STEP{0x96};                // holder; float 0 to 1
inline constexpr CEventType EVT_PROGRESS_END{0x97};                 // holder
inline constexpr CEventType EVT_CONTENT_CHANGING{0x98};             // holder; operation object with a text
inline constexpr CEventType EVT_CONTENT_CHANGED{0x99};              // holder
inline constexpr CEventType EVT_UNREGISTER_NODE_TAGS{0x9A};         // holder, before the store is read again in place
inline constexpr CEventType EVT_REGISTER_NODE_TAGS{0x9B};           // holder, after it
inline constexpr CEventType EVT_DOCUMENT_FILE_CHANGED{0x9C};        // holder; text
inline constexpr CEventType EVT_SELECTION_ADDED{0x9D};              // holder; key set
inline constexpr CEventType EVT_SELECTION_REMOVED{0x9E};            // holder; key set
inline constexpr CEventType EVT_SELECTION_CHANGED{0x9F};            // holder; key set
inline constexpr CEventType EVT_HIGHLIGHT_ADDED{0xA0};              // holder; key set
inline constexpr CEventType EVT_HIGHLIGHT_REMOVED{0xA1};            // holder; key set
inline constexpr CEventType EVT_HIGHLIGHT_CHANGED{0xA2};            // holder; key set
inline constexpr CEventType EVT_VIEW_SELECTION_ADDED{0xA3};         // holder; key set
inline constexpr CEventType EVT_VIEW_SELECTION_REMOVED{0xA4};       // holder; key set
inline constexpr CEventType EVT_VIEW_SELECTION_CHANGED{0xA5};       // holder; key set
inline constexpr CEventType EVT_VIEW_HIGHLIGHT_ADDED{0xA6};         // holder; key set
inline constexpr CEventType EVT_VIEW_HIGHLIGHT_REMOVED{0xA7};       // holder; key set
inline constexpr CEventType EVT_VIEW_HIGHLIGHT_CHANGED{0xA8};       // holder; key set
inline constexpr CEventType EVT_ELEMENT_SELECTION_ADDED{0xA9};      // holder; key set
inline constexpr CEventType EVT_ELEMENT_SELECTION_REMOVED{0xAA};    // holder; key set
inline constexpr CEventType EVT_ELEMENT_SELECTION_CHANGED{0xAB};    // holder; key set
inline constexpr CEventType EVT_ELEMENT_HIGHLIGHT_ADDED{0xAC};      // holder; key set
inline constexpr CEventType EVT_ELEMENT_HIGHLIGHT_REMOVED{0xAD};    // holder; key set
inline constexpr CEventType EVT_ELEMENT_HIGHLIGHT_CHANGED{0xAE};    // holder; key set
inline constexpr CEventType EVT_ACTIVE_TOOL_CHANGED{0xAF};          // holder; new active tool
inline constexpr CEventType EVT_INSTANCES_ADDED{0xB2};              // holder; node set
inline constexpr CEventType EVT_INSTANCES_MOVED{0xB3};              // holder; node set
inline constexpr CEventType EVT_INSTANCES_REMOVED{0xB4};            // holder; node set
inline constexpr CEventType EVT_CONFIGURATIONS_ADDED{0xB5};         // holder; node set; bool select
inline constexpr CEventType EVT_CONFIGURATIONS_REMOVED{0xB7};       // holder; node set
inline constexpr CEventType EVT_PAGES_ADDED{0xB8};                  // holder; node set; bool select
inline constexpr CEventType EVT_PAGES_REMOVED{0xBA};                // holder; node set
inline constexpr CEventType EVT_VIEWS_MOVED{0xBB};                  // holder; node set
inline constexpr CEventType EVT_VIEWS_ADDED{0xBC};                  // holder; node set
inline constexpr CEventType EVT_VIEWS_REMOVED{0xBE};                // holder; node set
inline constexpr CEventType EVT_HOST_NOTIFY_8{0xC3};                // none
inline constexpr CEventType EVT_BUTTON_STATE_CHANGED{0xC4};         // holder
inline constexpr CEventType EVT_VIEW_TICK{0xCA};                    // none; every 50 ms
inline constexpr CEventType EVT_TRANSFER_JOB_FINISHED{0xCB};        // job
inline constexpr CEventType EVT_FRAME_CREATED{0xCC};                // none
inline constexpr CEventType EVT_FATAL_ERROR{0xD0};                  // none; the box that follows ends the process
inline constexpr CEventType EVT_SCENE_SETTINGS_SWITCH{0xD3};        // new value in the low byte
inline constexpr CEventType EVT_TRANSFER_FAILED{0xD5};              // 0; name and text
inline constexpr CEventType EVT_TRANSFER_PROGRESS{0xD6};            // 0; name and two numbers
inline constexpr CEventType EVT_TRANSFER_DONE{0xD7};                // 0; name and path
inline constexpr CEventType EVT_OPEN_REFERENCE{0xD8};               // none
inline constexpr CEventType EVT_TOUR_STARTED{0xDA};                 // holder
inline constexpr CEventType EVT_TOUR_ENDED{0xDB};                   // holder
inline constexpr CEventType EVT_STATUS_TEXT{0xDC};                  // holder or none; text
inline constexpr CEventType EVT_MEMBER_SELECTION_ADDED{0xDD};       // holder; key set
inline constexpr CEventType EVT_MEMBER_SELECTION_REMOVED{0xDE};     // holder; key set
inline constexpr CEventType EVT_MEMBER_SELECTION_CHANGED{0xDF};     // holder; key set
inline constexpr CEventType EVT_MEMBER_HIGHLIGHT_ADDED{0xE0};       // holder; key set
inline constexpr CEventType EVT_MEMBER_HIGHLIGHT_REMOVED{0xE1};     // holder; key set
inline constexpr CEventType EVT_MEMBER_HIGHLIGHT_CHANGED{0xE2};     // holder; key set
inline constexpr CEventType EVT_CAMERA_RECORD{0xE3};                // 0; item record
inline constexpr CEventType EVT_FADE_FINISHED{0xE4};                // item id
inline constexpr CEventType EVT_PAGE_NAVIGATION{0xFA0};             // low byte 0 or 1
inline constexpr CEventType EVT_EDITOR_PAGE{0xFA1};                 // 0x503 show, 0x51B hide
inline constexpr CEventType EVT_VIEW_RESIZED{5000};                 // RECT*
inline constexpr CEventType EVT_VIEW_COMMAND_A{5001};               // lParam of the command
inline constexpr CEventType EVT_DEFAULT_TOOL_CREATED{5002};         // holder; tool
inline constexpr CEventType EVT_TOOL_KEY{5003};                     // key event
inline constexpr CEventType EVT_TOOL_POINT_A{5004};                 // point
inline constexpr CEventType EVT_TOOL_POINT_B{5005};                 // point
inline constexpr CEventType EVT_TOOL_BUTTONS{5006};                 // bit mask
inline constexpr CEventType EVT_TOOL_CANCELLED{5007};               // holder
inline constexpr CEventType EVT_RADIAL_MENU{5008};                  // holder; byte open
inline constexpr CEventType EVT_SELECTION_DONE{5009};               // holder; owner or manager
inline constexpr CEventType EVT_VIEW_SELECTION_DONE{5010};          // holder; owner or manager
inline constexpr CEventType EVT_ELEMENT_SELECTION_DONE{5011};       // holder; owner or manager
inline constexpr CEventType EVT_MEMBER_SELECTION_DONE{5012};        // holder; owner or manager
inline constexpr CEventType EVT_STATUS{5013};                       // kind 1 statistics, 2 print page, 3 command; text
inline constexpr CEventType EVT_OPEN_STARTED{5014};                 // file
inline constexpr CEventType EVT_SAVE_STARTED{5015};                 // file
inline constexpr CEventType EVT_SAVE_FINISHED{5016};                // bool
inline constexpr CEventType EVT_VIEW_READY{5017};                   // application object
inline constexpr CEventType EVT_RESOURCE_REQUESTED{5018};           // name
inline constexpr CEventType EVT_LIST_ITEM_ADDED{5019};              // item
inline constexpr CEventType EVT_LIST_ITEM_REMOVED{5020};            // item
inline constexpr CEventType EVT_LIST_ITEM_TEXT_CHANGED{5021};       // item
inline constexpr CEventType EVT_ITEM_LIST_CHANGED{5022};            // holder and list
inline constexpr CEventType EVT_ENTRY_ACTIVATED{5023};              // holder
inline constexpr CEventType EVT_PAGE_ADDED{5024};                   // holder; page node
inline constexpr CEventType EVT_PAGE_REMOVED{5025};                 // holder; page node
inline constexpr CEventType EVT_TOOLBARS_BUILT{5026};               // none
inline constexpr CEventType EVT_LAYOUT_1{5027};                     // none
inline constexpr CEventType EVT_LAYOUT_2{5028};                     // none
inline constexpr CEventType EVT_SIDE_PAGE_SELECTED{5029};           // page id
inline constexpr CEventType EVT_PLAYER_ENTRY_SELECTED{5030};        // entry id
inline constexpr CEventType EVT_STYLE_APPLIED{5031};                // item index; style record
inline constexpr CEventType EVT_CAMERA_TRANSITION_DONE{5032};       // service value
inline constexpr CEventType EVT_VIDEO_EXPORT_FAILED{5033};          // 0

// Why a view changed (argument of EVT_VIEW_CHANGED).
constexpr int VIEW_CHANGE_MODE_COMMAND = 0x01;
constexpr int VIEW_CHANGE_DIRECTION = 0x02;  // also a finished player, a page command, a tool's own event
constexpr int VIEW_CHANGE_CAMERA = 0x04;
constexpr int VIEW_CHANGE_EXTENTS = 0x08;
constexpr int VIEW_CHANGE_CODE_COMMAND = 0x10;
constexpr int VIEW_CHANGE_VALUE = 0x40;
constexpr int VIEW_CHANGE_ENTRY_SWITCH = 0x80;
