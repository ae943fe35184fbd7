// Ids of everything in the resource library: texts, dialogs and their controls, menus, bars and pictures. Plain numbers,
// since resource scripts include this file too. Each kind of resource counts on its own, so a text and a picture may have
// one number. What a text says stands in resources/Texts.rc.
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
#define IDS_NEWS_ADDRESS 0x401                // a click on the banner of the status bar opens it; empty: nothing happens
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
