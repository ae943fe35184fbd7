// Command ids: what menus, toolbars, keys and buttons send. Plain numbers, since resource scripts include this file
// too. The frame gets a command first; what it does not own goes to the active document window, and from there to
// the view. Each id has one meaning; new ids take 0x80A0 to 0x80FF.
#pragma once


// File, window and standard ids
#define CMD_FILE_OPEN 0xE101                // open dialog
#define CMD_FILE_CLOSE 0xE102               // close this document
#define CMD_FILE_SAVE 0xE103
#define CMD_FILE_SAVE_AS 0xE104
#define CMD_FILE_PRINT_SETUP 0xE106
#define CMD_FILE_PRINT 0xE107
#define CMD_FILE_MRU_FIRST 0xE110           // sixteen ids, one for each recent file
#define CMD_FILE_MRU_LAST 0xE11F
#define CMD_EDIT_COPY 0xE122
#define CMD_WINDOW_ARRANGE 0xE131
#define CMD_WINDOW_CASCADE 0xE132
#define CMD_WINDOW_TILE_HORZ 0xE133
#define CMD_APP_ABOUT 0xE140
#define CMD_APP_EXIT 0xE141
#define CMD_PANE_CLOSE 0xE152               // close button of a pane header
#define CMD_VIEW_STATUS_BAR 0xE801
#define CMD_WINDOW_LIST_FIRST 0xFF00        // first child window of the document client

// Frame
#define CMD_BUTTON_LABELS 0x8004            // labels on toolbar buttons on or off
#define CMD_SHOW_REFERENCE_A 0x801B         // help
#define CMD_SHOW_REFERENCE_B 0x8064         // help
#define CMD_TOGGLE_DOCUMENT_TOOLBAR 0x8021
#define CMD_OPTIONS 0x8027
#define CMD_TOGGLE_SETTINGS_PANEL 0x8028    // the overview popup
#define CMD_WINDOW_CLOSE 0x802F
#define CMD_WINDOW_NEXT 0x8030
#define CMD_WINDOW_PREVIOUS 0x8031
#define CMD_WINDOW_CLOSE_ALL 0x8032
#define CMD_LAYOUT_MODE_1 0x8054            // single view
#define CMD_LAYOUT_MODE_2 0x8055            // split layout
#define CMD_LAYOUT_MODE_3 0x8056            // automatic
#define CMD_CHECK_FOR_UPDATES 0x8071
#define CMD_FILE_OPEN_WITH_OPTIONS 0x8072
#define CMD_NEW_WINDOW_FOR_DOCUMENT 0x8075
#define CMD_VIEW_STATE_RESET 0xF254
#define CMD_VIEW_STATE_INIT 0xF255
#define CMD_VIEW_STATE_RESTORE 0xF256
#define CMD_VIEW_STATE_ITEM 0xF257

// View
#define CMD_SEND_DOCUMENT 0x8003            // send by mail
#define CMD_VIEW_RESET 0x8006               // fit the view
#define CMD_TOOL_BOX_ZOOM 0x8007
#define CMD_TOOL_ZOOM 0x8008
#define CMD_TOOL_ROTATE 0x8009
#define CMD_TOOL_PAN 0x800A
#define CMD_MANIPULATOR 0x800B              // item manipulator on or off
#define CMD_PLACE_SELECTED_VIEW 0x800C
#define CMD_TOUR_PLAY 0x800E                // tour of the stored views
#define CMD_TOUR_STOP 0x800F
#define CMD_TOUR_FORWARD 0x8010
#define CMD_TOUR_BACKWARD 0x8011
#define CMD_VIEW_MODE 0x8012                // view mode 2 or 3
#define CMD_VIEW_MODE_DETAIL 0x8013
#define CMD_POP_ALL_TOOLS 0x8016
#define CMD_HIDE_SELECTED 0x8019
#define CMD_SHOW_SELECTED 0x801A
#define CMD_DOCUMENT_PASSWORD 0x8023
#define CMD_OPEN_IN_VIEW 0x8025
#define CMD_VIEW_TRANSITION 0x8033          // fly to the current target
#define CMD_STANDARD_VIEW_1 0x8039          // front
#define CMD_STANDARD_VIEW_2 0x803A          // back
#define CMD_STANDARD_VIEW_3 0x803B          // left
#define CMD_STANDARD_VIEW_4 0x803C          // right
#define CMD_STANDARD_VIEW_5 0x803D          // top
#define CMD_STANDARD_VIEW_6 0x803E          // bottom
#define CMD_STANDARD_VIEW_7 0x803F          // isometric
#define CMD_STANDARD_VIEW_8 0x8040          // of the selection
#define CMD_BOX_ITEM 0x8042
#define CMD_DIALOG_710 0x8043
#define CMD_OPEN_LINK 0x8044
#define CMD_TOUR_TO_PICKED 0x8046
#define CMD_SHOW_ONLY_SELECTED 0x8047
#define CMD_SHOW_ALL 0x8049
#define CMD_SEE_THROUGH_ON 0x804B
#define CMD_SEE_THROUGH_OFF 0x804D
#define CMD_MEASURE_REPORT 0x8050
#define CMD_SHOW_VIEW_LIST 0x8052
#define CMD_PROJECTION 0x805A
#define CMD_DOCUMENT_VIEW_SWITCH 0x8070
#define CMD_OPEN_REFERENCE 0xF253
#define CMD_PAGE_FIRST 40000                // one id for each page, at most 101
#define CMD_PAGE_LAST 40100

// View, with an argument in lParam
#define CMD_PICK_COMMAND 0x801D             // parameter of the pick-command tool
#define CMD_VIEW_STATE_VALUE 0x8020         // value
#define CMD_LOAD_FILE 0x8022                // heap block with a BSTR path; the view frees both
#define CMD_FIRE_A 0x802A                   // argument of the event
#define CMD_GET_FILE_RECORD 0x802D          // out pointer: file record of a document of pages, else null
#define CMD_OPEN_PATH 0x804F                // const CTextString*, or null
#define CMD_FIRE_B 0x8078                   // argument of the event
#define CMD_FIRE_C 0x807E                   // argument of the event
#define CMD_SET_HOLDER_NUMBER 0x8E95        // wide text with a number

// Panes
#define CMD_ACTIVATE_PAGE 0x8017
#define CMD_DELETE_NODE 0x8026
#define CMD_COLLAPSE_BRANCHES 0x8041
#define CMD_PAGE_PART_1 0x8048
#define CMD_PAGE_PART_2 0x804A
#define CMD_PAGE_PART_3 0x804C
#define CMD_PANE_OPTIONS 0x804E
#define CMD_LIST_STORE 0x8065
#define CMD_LIST_BACK 0x8066
#define CMD_LIST_RESET_ORDER 0x8067
#define CMD_LIST_DOWN 0x8068
#define CMD_LIST_UP 0x8069
#define CMD_LIST_APPLY_ON_CLICK 0x806A
#define CMD_TOGGLE_SIDE_PANE 0x8076         // also the id of its button
#define CMD_ENTRY_OWN_ITEM 0xF233
#define CMD_ENTRY_DELETE_ALL 0xF237
#define CMD_ENTRY_DELETE 0xF238
#define CMD_PAGE_THUMBNAIL 0xF230           // one id for all; the control keeps its page
#define CMD_LINE_WIDTH_FIRST 0x84D0         // eight widths
#define CMD_LINE_WIDTH_LAST 0x84D7
#define CMD_OVERVIEW_CLOSE 0x802E
#define CMD_OVERVIEW_DOCUMENT_FIRST 40200   // one id for each open document

// Ranges
#define CMD_BAR_VISIBLE_FIRST 0x8DCC        // one id for each bar
#define CMD_BAR_VISIBLE_LAST 0x8E94
#define CMD_CLIENT_FIRST 45000              // ids of client bars and menus, handed out in order
#define CMD_CLIENT_LAST 50000
