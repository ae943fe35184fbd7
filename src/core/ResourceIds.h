// Ids of everything in the resource library: texts, dialogs and their controls, menus, bars and pictures.
// Plain numbers, since resource scripts include this file too. Each kind of resource counts on its own, so a
// text and a picture may have one number. What a text says stands in resources/Texts.rc.
#pragma once

// Program, frame and status bar
#define IDR_FRAME 0x80
#define IDS_PROGRAM_NAME 0x12D
#define IDS_FATAL_ERROR 0x38E
#define IDS_FATAL_ERROR_CAPTION 0x38D
#define IDS_READY 0xE001
#define IDS_OPENING 0x400                     // the path follows
#define IDS_READ_ONLY_MARK 0xEFDC             // in captions, behind the name
#define IDS_TIP_SAVABLE 0x20D
#define IDS_TIP_READ_ONLY 0x21F
#define IDS_TIP_NO_PASSWORD 0x220
#define IDS_TIP_PASSWORD 0x221
#define IDS_TIP_NEWS 0xF251
#define IDS_NEWS_ADDRESS 0x401                // a click on the banner opens it; empty: nothing happens
#define IDS_LOADING_FILES 0x19E
#define IDS_DRAWING 0x133
#define IDS_CHANGING_VIEW 0x402
#define IDS_HELP_SYSTEM_FIRST 0xEF00          // help of the system menu: one id for each command, in order
#define IDS_HELP_WINDOW_LIST 0xEF1F
#define IDS_HELP_RECENT_FILE 0xEFDA

// Messages about opening
#define IDS_FILE_DAMAGED 0x1F5
#define IDS_FILE_TYPE_UNKNOWN 0x207
#define IDS_FILE_MISSING 0x213                // path
#define IDS_ALREADY_OPEN 0x21D                // name
#define IDS_NO_RIGHT_TO_OPEN 0x1F7
#define IDS_MODULE_NOT_LOADED 0x2C7           // path
#define IDS_PARTS_NOT_SHOWN 0x403

// Messages about saving, sending and passwords
#define IDS_SAVE_CHANGES 0x1FB                // name
#define IDS_SAVE_TEMPORARY 0x216              // name
#define IDS_FILE_IN_USE 0x1FC                 // path
#define IDS_FILE_READ_ONLY 0x1FE
#define IDS_FILE_CHANGED 0x21A
#define IDS_NOT_SAVED 0x1F6
#define IDS_SAVE_NORMAL_STATE 0xF23B
#define IDS_SAVED_PAGE_NOTE 0x219             // address
#define IDS_SEND_PREPARING 0x203
#define IDS_SEND_SENDING 0x204
#define IDS_SEND_FAILED 0x205
#define IDS_MAIL_SUBJECT_BEFORE 0x2CC         // the document's name stands between the two
#define IDS_MAIL_SUBJECT_AFTER 0x2CD
#define IDS_MAIL_TEXT_BEFORE 0x2CE            // and here too
#define IDS_MAIL_TEXT_AFTER 0x2CF
#define IDS_PASSWORDS_DIFFER 0xF240
#define IDS_PASSWORD_ENDS_WITH_BLANK 0xF241
#define IDS_PASSWORD_TOO_LONG 0xF242

// Messages about options, updates, printing and video
#define IDS_RESET_OPTIONS 0xEFDB
#define IDS_AFTER_NEXT_START 0xF246
#define IDS_UPDATE_NEEDS_ADMINISTRATOR 0xF24B
#define IDS_UPDATE_FOUND 0xF249               // version
#define IDS_UPDATE_CAPTION 0xF24A
#define IDS_UPDATE_NONE 0xF24D
#define IDS_NO_PRINTER 0x2C9
#define IDS_PRINT_CAPTION 0x2CA
#define IDS_PRINT_PAGE_OF 0x214
#define IDS_PRINTING_PAGE 0x404
#define IDS_PAGE_PRINTED 0x405
#define IDS_PRINT_STOPPED 0x406               // printer
#define IDS_VIDEO_NOT_WRITTEN 0x407           // path
#define IDS_SCALE 0x259                       // label of a printed page: paper and model
#define IDS_SCALE_FITTED 0x2C6
#define IDS_SCALE_PART 0x2C5
#define IDS_PRINT_SETTINGS_CHANGED 0xF23F
#define IDS_NUMBER_ABOVE_ZERO 0x34D
#define IDS_NUMBER_OUT_OF_RANGE 0x353

// Messages about pages, views and stored items
#define IDS_DELETE_CAPTION 0x201
#define IDS_DELETE_LAST_VIEW 0x208
#define IDS_DELETE_PAGE_WITH_VIEWS 0x217
#define IDS_PAGE_NOT_DELETED 0x258            // name
#define IDS_DELETE_STORED_ITEM 0xF239
#define IDS_DELETE_STORED_ITEMS 0xF23A

// Entries of menus that are built when they open
#define IDS_ENTRY_PAGES 0x20A
#define IDS_ENTRY_DOCUMENTS 0x20B
#define IDS_ENTRY_CLOSE 0x20C
#define IDS_OVERVIEW 0x202
#define IDS_ENTRY_GO_TO_VIEW 0x21E
#define IDS_ENTRY_SHOW_ALL 0x224
#define IDS_ENTRY_SHOW_ONLY 0x222
#define IDS_ENTRY_HIDE 0x19A
#define IDS_ENTRY_SHOW 0x19B
#define IDS_ENTRY_TRANSPARENT 0x225
#define IDS_ENTRY_OPAQUE 0x226
#define IDS_ENTRY_DELETE_PARTS 0x38B
#define IDS_ENTRY_DELETE_CONFIGURATION 0x38A
#define IDS_ENTRY_DELETE_PAGE 0x19D
#define IDS_ENTRY_SHOW_MODEL 0x38C
#define IDS_ENTRY_REPORT_PART 0xF258
#define IDS_ENTRY_REPORT_ASSEMBLY 0xF259
#define IDS_ENTRY_COLLAPSE_ALL 0x20F
#define IDS_ENTRY_GO_TO_PAGE 0x199
#define IDS_ENTRY_DELETE 0x1FF
#define IDS_ENTRY_BACK 0xF234

// Labels below the buttons, one for each button
#define IDS_LABELS_STANDARD 0x195
#define IDS_LABELS_TOOLS 0x197
#define IDS_LABELS_VIEWS 0x198
#define IDS_LABELS_MODEL 0x20E
#define IDS_LABELS_PAGE_TREE 0x239
#define IDS_LABELS_STORED_ITEMS 0xF235
#define IDS_LABELS_LIST 0xF23E
#define IDS_MODEL_BAR_NAME 0x19C              // in the menu of the bars

// File filters: pairs of description and pattern
#define IDS_FILTER_SUPPORTED 0x1A8            // only the description; the pattern is joined from all readers
#define IDS_FILTER_DOCUMENTS 0x1A5            // IDS_FILTER_MODELS follows without a separator
#define IDS_FILTER_PAGES 0xEFDD
#define IDS_FILTER_MODELS 0xEFDE
#define IDS_FILTER_MODEL_VIEWS 0xEFDF
#define IDS_FILTER_OTHER 0x212
#define IDS_FILTER_OPEN_HERE 0x210
#define IDS_FILTER_OPEN_HERE_ALL 0x211
#define IDS_FILTER_PROGRAM 0x1AE

// Side pages, panes and names that are made up
#define IDS_PANE_MODEL 0x192
#define IDS_PANE_PAGES 0x193
#define IDS_PANE_THUMBNAILS 0xEFE0
#define IDS_PANE_PLAYERS 0x194
#define IDS_PANE_STORED_ITEMS 0xF232
#define IDS_PANE_FOLDERS 0x19F
#define IDS_PANE_VIEWS 0x2B6
#define IDS_PANE_SWITCHES 0xF247
#define IDS_COLUMN_NAME 0xF248
#define IDS_SHOW_CONTROLS 0xF25A
#define IDS_NAME_FOLDER 0x136
#define IDS_NAME_MEMBER 0x137
#define IDS_NAME_MEMBER_1 0x138
#define IDS_NAME_MEMBER_2 0x139
#define IDS_NAME_PAGE 0x200
#define IDS_VIEW_FRONT 0x408
#define IDS_VIEW_BACK 0x409
#define IDS_VIEW_LEFT 0x40A
#define IDS_VIEW_RIGHT 0x40B
#define IDS_VIEW_TOP 0x40C
#define IDS_VIEW_BOTTOM 0x40D
#define IDS_VIEW_ISOMETRIC 0x40E
#define IDS_ROW_NOTE_BEFORE 0x40F             // around the second name of a row
#define IDS_ROW_NOTE_AFTER 0x410
#define IDS_NAME_UNTITLED 0x411

// Dialogs and property pages
#define IDS_OPTIONS_CAPTION 0x21C
#define IDS_OPTIONS_DEFAULTS 0x21B
#define IDS_TIP_DETECT_DISPLAY 0x811D
#define IDS_TIP_FIRST_COLOUR 0x8118
#define IDS_TIP_LINE_WIDTH 0x8119
#define IDS_TIP_FONT 0x811A
#define IDS_TIP_SECOND_COLOUR 0xF231
#define IDS_FONT_BOLD 0x811B
#define IDS_FONT_ITALIC 0x811C
#define IDS_MEASURE_DENSITY 0x25A
#define IDS_MEASURE_MASS 0x263
#define IDS_MEASURE_VOLUME 0x264
#define IDS_MEASURE_AREA 0x276
#define IDS_MEASURE_NAME 0x2E9
#define IDS_MEASURE_NO_NAME 0x2EA
#define IDS_MORE_INFORMATION_ADDRESS 0x2C8    // an address with %s; empty: the dialog's own
#define IDS_PRINT_BUTTON 0x34E
#define IDS_APPLY_SCALE_BUTTON 0x34F
#define IDS_SCALE_FIXED 0x350
#define IDS_TIP_NO_MOUSE_MODE 0x13E
#define IDS_TIP_MOVE_PICTURE 0x13D
#define IDS_TIP_PRINTED_AREA 0x13F
#define IDS_TIP_ZOOM_PICTURE 0x140
#define IDS_SCALE_LABEL 0x135
#define IDS_PRINT_MORE 0x2B4
#define IDS_TIP_PRINT_MORE 0x352
#define IDS_PROPERTIES_DOCUMENT 0x357
#define IDS_PROPERTIES_OPTIONS 0x356
#define IDS_PROPERTIES_COLOURS 0x358
#define IDS_PROPERTIES_CAPTION 0x412
#define IDS_PRINTING_CAPTION 0x413
#define IDS_ABOUT_TEXT 0x414
#define IDS_DESIGN_MODE 0x415

// Units: one id for each row of the unit table, unless something else is said
#define IDS_UNIT_LENGTH_FIRST 0x294           // rows 0 to 7
#define IDS_UNIT_LENGTH_FOOT 0x29C            // row 9
#define IDS_UNIT_LENGTH_INCH 0x29D            // row 8
#define IDS_UNIT_MASS_LARGE 0x2A8             // rows 0 to 2
#define IDS_UNIT_MASS_SMALL 0x2A9             // rows 3 and 4
#define IDS_UNIT_MASS_METRE 0x2AB             // row 5
#define IDS_UNIT_MASS_POUND 0x2AC             // rows 6 to 10
#define IDS_UNIT_SYSTEM_FIRST 0x277
#define IDS_UNIT_CHOICE_FIRST 0x282           // the same names in the list of the measure dialog
#define IDS_UNITS_CAPTION 0x2B2
#define IDS_UNITS_VALUES 0x2B3

// Common ids: the menu, keys, icon and title of one window class have the same number
#define IDR_DOCUMENT 0x12E

// Bars: the buttons, and their pictures for menus
#define IDR_BAR_STANDARD 0x12D
#define IDR_BAR_TOOLS 0x131
#define IDR_BAR_VIEWS 0x132
#define IDR_BAR_MODEL 0x176
#define IDR_BAR_PAGE_TREE 0x189
#define IDR_BAR_STORED_ITEMS 0x18D
#define IDR_BAR_LIST 0x1CA

#define IDR_VIEW_MENU 0x173                   // context menu of the view

// Large pictures of the buttons
#define IDB_STANDARD_LARGE 0x1A4
#define IDB_TOOLS_LARGE 0x1B6
#define IDB_VIEWS_LARGE 0x1B5
#define IDB_MODEL_LARGE 0x1B4
#define IDB_PAGE_TREE_LARGE 0x1C3
#define IDB_LIST_LARGE 0x1CF
#define IDB_PRINT_MODES 0x3C2                 // no mode, move, area, zoom: each normal and pressed

// Pictures of rows, 16 x 18
#define IDB_MODEL_ROWS 0x142
#define IDB_PAGE_ROWS 0x140
#define IDB_STORED_ITEM_ROWS 0x18C
#define IDB_PLAYER_ROWS 0x3E2

// Pictures of tabs
#define IDB_TAB_MODEL 0x3DF
#define IDB_TAB_MODEL_SELECTED 0x3D5
#define IDB_TAB_LIST 0x3E0
#define IDB_TAB_LIST_SELECTED 0x3E1
#define IDB_TAB_THUMBNAILS 0x3DB
#define IDB_TAB_THUMBNAILS_SELECTED 0x3D6
#define IDB_TAB_SWITCHES 0x3DD
#define IDB_TAB_SWITCHES_SELECTED 0x3D8
#define IDB_TAB_STORED_ITEMS 0x3DA
#define IDB_TAB_STORED_ITEMS_SELECTED 0x3D4
#define IDB_TAB_VIEWS 0x3D9
#define IDB_TAB_VIEWS_SELECTED 0x3DC
#define IDB_TAB_FOLDERS 0x3F1
#define IDB_TAB_FOLDERS_SELECTED 0x3F2
#define IDB_TAB_PAGES 0x3D7
#define IDB_TAB_PAGES_SELECTED 0x3DE
#define IDB_UNFOLD 0x3CC                      // on the fold button of a folded pane
#define IDB_FOLD 0x3CD

// Single pictures
#define IDB_EMPTY_AREA 0x1A8                  // where no document is open
#define IDB_EMPTY_AREA_PLAIN 0x3F5
#define IDB_PIN 0x3F4                         // marker in the scene
#define IDB_LINE_WIDTH_FIRST 0x14A            // eight widths
#define IDB_LINE_WIDTHS 0x152
#define IDB_FONT 0x157

// Icons
#define IDI_OVERVIEW 0xC9
#define IDI_PAGES 0x3B7
#define IDI_MODEL 0x3B6
#define IDI_MODEL_VIEW 0x3B8
#define IDI_SAVABLE 0x180
#define IDI_READ_ONLY 0x181
#define IDI_NO_PASSWORD 0x182
#define IDI_PASSWORD 0x183
#define IDI_BANNER 0x1D4                      // in the status bar
#define IDI_NOTE 0x3E5

// Cursors
#define IDC_CURSOR_MOVE 0x136
#define IDC_CURSOR_ROTATE 0x137
#define IDC_CURSOR_BOX_ZOOM 0x138
#define IDC_CURSOR_ZOOM 0x139
#define IDC_CURSOR_LINK 0xCD
#define IDC_CURSOR_PLACE_VIEW 0xCE
#define IDC_CURSOR_MOVE_VIEW 0xD3
#define IDC_CURSOR_HANDLE 0x16E
#define IDC_CURSOR_CHOOSE_ITEM 0x43F
#define IDC_CURSOR_PAGE 0x713

// Dialogs, each with its controls. A number means one thing in one dialog only.
#define IDD_FILE_NOT_OPENED 0x1C9
#define IDC_MORE_INFORMATION 0x43B

#define IDD_ABOUT 0x16F
#define IDC_ABOUT_TEXT 0x455

#define IDD_NOTE 0x1E5
#define IDC_NOTE_TITLE 0x3E8
#define IDC_NOTE_TEXT 0x3E9

#define IDD_MEASURE 0x193
#define IDC_MEASURE_UNIT 0x41E
#define IDC_MEASURE_DECIMALS 0x41F
#define IDC_MEASURE_REPORT 0x420

#define IDD_PASSWORD 0x1DF
#define IDC_PASSWORD_PROTECT 0x449
#define IDC_PASSWORD 0x445
#define IDC_PASSWORD_REPEAT 0x446

#define IDD_SEND 0x172
#define IDC_SEND_FILE 0x407
#define IDC_SEND_COPY 0x408
#define IDC_SEND_HELP 0x167

#define IDD_SEND_STATE 0x168
#define IDC_SEND_STATE 0x171

// Side panes
#define IDD_LIST_PANE 0x65
#define IDC_LIST 0x42D
#define IDC_LIST_CHECK 0x4BC                  // only the player list shows it

#define IDD_TREE_PANE 0x18B
#define IDC_TREE 0x41A

#define IDD_SWITCH_PANE 0xBC0

// Options: general
#define IDD_OPTIONS_GENERAL 0x17A
#define IDC_COLOUR_HIGHLIGHT 0x423
#define IDC_COLOUR_BACKGROUND 0x43E
#define IDC_COLOUR_AROUND_PAGES 0x43F
#define IDC_OWN_BACKGROUND 0x400
#define IDC_GRADIENT 0x41D                    // needs the own background
#define IDC_OWN_AROUND_PAGES 0x41E
#define IDC_EXTENDED_DISPLAY 0x3FE
#define IDC_DISPLAY_FAST 0x488
#define IDC_DISPLAY_COMPATIBLE 0x4AE
#define IDC_DETECT_DISPLAY 0x4B0
#define IDC_ANIMATE_VIEW 0x3FD
#define IDC_APPLY_TO_OPEN 0x447
#define IDC_REPORT_USAGE 0x3FF
#define IDC_ADDITIONAL_MODULE 0x47E
#define IDC_LOOK_FOR_UPDATES 0x401
#define IDC_SHOW_NEWS 0x402
#define IDC_FOLDER 0x48C
#define IDC_BROWSE_FOLDER 0x48D
#define IDC_LINK_1 0x4AF
#define IDC_LINK_2 0x4AA

// Options: style. The rectangle (160, 125) to (230, 150), in pixels, shows the line.
#define IDD_OPTIONS_STYLE 0x17F
#define IDC_STYLE_COLOUR_1 0x423
#define IDC_STYLE_COLOUR_2 0x440
#define IDC_STYLE_WIDTH 0x3EB
#define IDC_STYLE_FONT 0x3EF
#define IDC_STYLE_FONT_NAME 0x3EE
#define IDC_STYLE_FILLED 0x413
#define IDC_STYLE_TEXT_1 0x3F3
#define IDC_STYLE_TEXT_2 0x3F5
#define IDC_STYLE_TEXT_3 0x3F6
#define IDC_STYLE_TARGET 0x419
#define IDC_STYLE_ITEM_AND_NEW 0x416
#define IDC_STYLE_ITEM 0x417
#define IDC_STYLE_NEW 0x418

// Options: stored items
#define IDD_OPTIONS_STORED_ITEMS 0x18F
#define IDC_SHOW_STORED_ITEMS 0x41B
#define IDC_NUMBER_STORED_ITEMS 0x41C

// Options: folders
#define IDD_OPTIONS_FOLDERS 0x712
#define IDC_DEFAULT_PROGRAM 0x442
#define IDC_PROGRAM_FILE 0x444
#define IDC_BROWSE_PROGRAM 0x423
#define IDC_FOLDERS_1 0x46A
#define IDC_FOLDERS_2 0x46B
#define IDC_ADD_FOLDER 0x46C
#define IDC_CHANGE_FOLDER 0x470
#define IDC_REMOVE_FOLDER 0x46D
#define IDC_FOLDER_UP 0x46E
#define IDC_FOLDER_DOWN 0x46F

// Print. The printer, the pages and the copies have the ids of the system's print dialog.
#define IDD_PRINT 0x3C2
#define IDC_PRINT_FIT_VIEW 0x44E
#define IDC_PRINT_FIT_MODEL 0x6A7
#define IDC_PRINT_FIXED_SCALE 0x43D
#define IDC_PRINT_SCALE_PAPER 0x4CF
#define IDC_PRINT_SCALE_MODEL 0x4D0
#define IDC_PRINT_SCALE_LABEL 0x4D5
#define IDC_PRINT_COLOUR 0x48A
#define IDC_PRINT_GREY 0x6A5
#define IDC_PRINT_BACKGROUND 0x6A4
#define IDC_PRINT_LABELS 0x6A6
#define IDC_PRINT_VALUES 0x4A9
#define IDC_PRINT_PREVIEW 0x3F0
#define IDC_PRINT_NO_MODE 0x4C9
#define IDC_PRINT_MOVE 0x4CC
#define IDC_PRINT_AREA 0x4CD
#define IDC_PRINT_ZOOM 0x4CA
#define IDC_PRINT_READOUT_1 0x433
#define IDC_PRINT_READOUT_2 0x430
#define IDC_PRINT_READOUT_3 0x8AE
#define IDC_PRINT_READOUT_4 0x4D2
#define IDC_PRINT_ZOOM_ARROWS 0x4C2
#define IDC_PRINT_MORE 0x4C8
#define IDC_PRINT_HELP 0x423

// Page setup. All but the check box has the ids of the system's page setup.
#define IDD_PAGE_SETUP 0x3BE
#define IDC_SMALLEST_MARGINS 0x47D

#define IDD_PRINTED_AREA 0x3BF
#define IDC_AREA_SCALE_PAPER 0x490
#define IDC_AREA_SCALE_MODEL 0x48E
#define IDC_AREA_HINT 0x493

#define IDD_PRINT_VALUES 0x3C3
#define IDC_VALUES_ALL 0x496
#define IDC_VALUES_DOCUMENT 0x497
#define IDC_VALUES_ALL_FIRST 0x498            // eight numbers in a row
#define IDC_VALUES_DOCUMENT_1 0x4A0
#define IDC_VALUES_DOCUMENT_2 0x4A1
#define IDC_VALUES_DOCUMENT_3 0x4A2
#define IDC_VALUES_DOCUMENT_4 0x4A4           // from here on in a row
#define IDC_VALUES_HELP 0x495

#define IDD_PRINTING 0x19E
#define IDC_PRINTING_DOCUMENT 0xBBB
#define IDC_PRINTING_DEVICE 0xBBC
#define IDC_PRINTING_PORT 0xBBD
#define IDC_PRINTING_PAGE 0xBBE

// Choice of the display mode
#define IDD_DISPLAY_MODE 0x3ED
#define IDC_MODE_DETECT 0x424
#define IDC_MODE_STOP 0x423
#define IDC_MODE_TITLE 0x4B7
#define IDC_MODE_HINT 0x4B9
#define IDC_MODE_PANEL 0x4B8
#define IDC_MODE_OFF 0x4B3
#define IDC_MODE_FAST 0x4B2
#define IDC_MODE_COMPATIBLE 0x4B1
#define IDC_MODE_OFF_FOUND 0x4B6
#define IDC_MODE_FAST_FOUND 0x4B4
#define IDC_MODE_COMPATIBLE_FOUND 0x4B5
#define IDC_MODE_IDLE 0x4BA
#define IDC_MODE_RUNNING 0x4BB

// Property pages of the control
#define IDD_PROPERTIES_DOCUMENT 0xBBF
#define IDC_PROPERTY_PATH 0xBC1
#define IDC_PROPERTY_BROWSE 0xBC2

#define IDD_PROPERTIES_COLOURS 0xBBA          // its controls are those of the general options

#define IDD_PROPERTIES_OPTIONS 0x3BD          // a check box for each bit
#define IDC_BIT_0001 0xBC3
#define IDC_BIT_0002 0xBC4
#define IDC_BIT_0008 0xBC6
#define IDC_BIT_0010 0xBC7
#define IDC_BIT_0020 0xBC8
#define IDC_BIT_0040 0xBC9
#define IDC_BIT_0080 0xBCA
#define IDC_BIT_2000 0xBCB
#define IDC_BIT_4000 0xBCC
#define IDC_BIT_1000 0xBCD
#define IDC_BIT_0400 0xBCE
#define IDC_BIT_0100 0xBCF
#define IDC_BIT_0200 0xBD0
#define IDC_BIT_0800 0xBD1

// Windows that the program makes without a template
#define IDW_SIDE_REBAR 0x66
#define IDW_SIDE_TABS 0x67
#define IDW_MODEL_BAR 0x68
#define IDW_PROGRESS 0x6A
#define IDW_DOCUMENT_TABS 0x6F
#define IDW_NOTE_POPUP 0x76
#define IDW_NOTE_BUTTON 0x77
#define IDW_REBAR 0xE800
#define IDW_STATUS_BAR 0xE801                 // size grips as well
#define IDW_MDI_CLIENT 0xE900
#define IDW_BAND_FIRST 0xEB00
#define IDW_DOCUMENT_FIRST 0xFF00
