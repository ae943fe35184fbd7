// Every name that the scene and the document format give a meaning. Names compare exactly.
#pragma once

// --- Separators ---
constexpr const char* SEP_PATH = "/";    // between the parts of a path; never inside a name
constexpr const char* SEP_NUMBER = "#";  // between a kind and its number: "page#3"
constexpr const char* SEP_COPY = "_";    // before the counter of a copy: "part#12_1"
constexpr const char* PREFIX_VIEWER = "$";  // begins looks and names for links that the viewer adds
constexpr const char* NAME_UNNAMED = "*";  // stands for an object without a name in a path, with its id

// --- Display states, flags, layers ---
constexpr const char* STATE_HIDDEN = "off";
constexpr const char* STATE_SHOWN = "on";          // shown although something above is hidden
constexpr const char* STATE_HIGHLIGHT = "highlight";
constexpr const char* FLAG_EXCLUDED = "excluded";  // with STATE_HIDDEN: nothing below can be shown again
constexpr const char* FLAG_MARKER = "marker";      // of a look: wins over all ordinary ones
constexpr const char* FLAG_TRANSIENT = "transient";  // belongs to the viewer: not saved, not copied
constexpr const char* FLAG_NO_HIT = "noHit";       // drawn, but never under the pointer
constexpr const char* LAYER_BACK = "back";
constexpr const char* LAYER_MODEL = "model";
constexpr const char* LAYER_MARKER = "marker";
constexpr const char* LAYER_OVER = "over";  // in front of everything; in pixels of the window

// What FindNamedObject answers for settings of an item itself.
constexpr const char* OBJ_STATE = "state";
constexpr const char* OBJ_PLACEMENT = "placement";

// --- Style values ---
constexpr const char* STYLE_COLOUR = "colour";              // "r g b", 0 to 1
constexpr const char* STYLE_LINE_COLOUR = "lineColour";
constexpr const char* STYLE_TRANSPARENCY = "transparency";  // 0 solid, 1 invisible
constexpr const char* STYLE_LINE_WIDTH = "lineWidth";       // pixels
constexpr const char* STYLE_LINE_PATTERN = "linePattern";   // sixteen bits
constexpr const char* STYLE_EDGES = "edges";                // "1": edges are drawn
constexpr const char* STYLE_IMAGE = "image";                // name of an image of the document

// --- Projections ---
constexpr const char* PROJECTION_PARALLEL = "parallel";
constexpr const char* PROJECTION_PERSPECTIVE = "perspective";

// --- Spaces between which points are converted ---
constexpr const char* SPACE_WORLD = "world";    // the shown document
constexpr const char* SPACE_OBJECT = "object";  // the reference item's own
constexpr const char* SPACE_VIEW = "view";      // the window from -1 to 1, y up
constexpr const char* SPACE_WINDOW = "window";  // pixels from the lower left corner
constexpr const char* SPACE_PLANE = "plane";    // through the camera's target, in world lengths
constexpr const char* SPACE_CLIENT = "client";  // pixels from the upper left corner

// --- The top of the tree ---
constexpr const char* PATH_LOOKS = "/looks";  // targets of links; never drawn
constexpr const char* KIND_DOCUMENT = "doc";
constexpr const char* KIND_VIEW_ITEM = "view";
constexpr const char* CHILD_CONTENT = "content";  // of a view: all that its window shows; of a document: its items
constexpr const char* CHILD_CONTROL = "control";  // of a view's content: main camera, lights, clipping
constexpr const char* CHILD_CAMERA = "camera";

// --- Kinds of items in a document ---
constexpr const char* KIND_DEFINITION = "definition";
constexpr const char* KIND_BODY = "body";
constexpr const char* KIND_PART = "part";    // placed items, on every level
constexpr const char* KIND_SHAPE = "shape";  // references of a part to definitions
constexpr const char* KIND_CONFIGURATION = "configuration";
constexpr const char* KIND_PAGE = "page";
constexpr const char* KIND_VIEW = "view";
constexpr const char* KIND_VALUE = "value";
constexpr const char* KIND_ENTRY = "entry";
constexpr const char* KIND_GROUP = "group";
constexpr const char* KIND_REFERENCE = "ref";
constexpr const char* KIND_FACING = "facing";
constexpr const char* KIND_ANIMATION = "animation";
// Below an animation: the paths of its camera, and the items that it moves.
constexpr const char* KIND_CAMERA_PATH = "camerapath";
constexpr const char* KIND_KEYFRAME = "keyframe";
constexpr const char* KIND_ANIMATED_ITEM = "animated";
constexpr const char* KIND_TRANSLATION = "translation";
constexpr const char* KIND_MATRIX = "matrix";
constexpr const char* KIND_FADE = "fade";
constexpr const char* KIND_LINK = "link";
constexpr const char* KIND_IMAGE = "image";

// --- Containers in a document ---
constexpr const char* CHILD_DEFINITIONS = "definitions";
constexpr const char* CHILD_DEFINITION_REFERENCE = "reference";  // what was deleted and can come back; never saved
constexpr const char* CHILD_ITEMS = "items";
constexpr const char* CHILD_LIST = "list";
constexpr const char* CHILD_OWN = "own";  // definitions that only this item uses
constexpr const char* CHILD_VALUES = "values";
constexpr const char* CHILD_ELEMENTS = "elements";
constexpr const char* CHILD_VIEW_NODE = "viewnode";
constexpr const char* CHILD_ENTRIES = "entries";
constexpr const char* CHILD_MARKER = "marker";
constexpr const char* CHILD_FOLDER = "folder";
constexpr const char* CHILD_CONFIGURATIONS = "configurations";
constexpr const char* CHILD_PAGES = "pages";
constexpr const char* CHILD_STORED_VIEWS = "storedviews";
constexpr const char* CHILD_ORIENTATION = "orientation";
constexpr const char* CHILD_IMAGES = "images";  // below the main object; looks name them

// --- Texts of items ---
constexpr const char* KEY_NAME = "name";  // what a person reads
constexpr const char* KEY_TEXT = "text";
constexpr const char* KEY_ANNOTATION = "annotation";
constexpr const char* KEY_LINKED = "linked";
constexpr const char* KEY_SWITCH_1 = "shown";
constexpr const char* KEY_SWITCH_2 = "switchable";
constexpr const char* KEY_PAGE_SHARED = "shared";
constexpr const char* KEY_PAGE_SWITCH_2 = "pageSwitch";
constexpr const char* KEY_WIDTH = "width";  // of a page, in mm
constexpr const char* KEY_HEIGHT = "height";
constexpr const char* KEY_ORDER = "order";
constexpr const char* KEY_COUNT = "count";        // of stored views; each is named by its index
constexpr const char* KEY_VIEW_CODE = "viewCode";  // which standard view it is, or none
constexpr const char* KEY_NUMBER = "number";
constexpr const char* KEY_START = "start";  // of a step of an animation, in seconds
constexpr const char* KEY_DURATION = "duration";
constexpr const char* KEY_MATRIX = "matrix";  // sixteen numbers
constexpr const char* KEY_FROM = "from";      // red, green, blue, how solid, a flag
constexpr const char* KEY_TO = "to";
constexpr const char* KEY_X = "x";            // of a translation
constexpr const char* KEY_Y = "y";
constexpr const char* KEY_Z = "z";
constexpr const char* KEY_FIRST_TRANSFORM = "firstTransform";  // of a camera: nine numbers turn, three move, one scales
constexpr const char* KEY_SECOND_TRANSFORM = "secondTransform";
constexpr const char* KEY_TOGGLED_ON = "toggledOn";  // of an animation with two states: "1" shows its end
constexpr const char* KEY_TOGGLE_SHOWN = "toggleShown";  // "1": the document already looks that way
constexpr const char* KEY_EXPANDED = "expanded";
constexpr const char* KEY_LINK_FLAG = "hasLink";
constexpr const char* KEY_LINK_TEXT = "link";
constexpr const char* KEY_REFERENCE = "reference";
constexpr const char* KEY_PATH = "path";
constexpr const char* KEY_FIRST_ENTRY = "firstEntry";  // of a list of entries: names of those that are marked
constexpr const char* KEY_SECOND_ENTRY = "secondEntry";
constexpr const char* KEY_RECORD = "record";
constexpr const char* KEY_UNIT = "unit";  // metres for one unit of length
// Of a view item, after each frame: seconds, and how many triangles, coarse copies and boxes were drawn.
constexpr const char* KEY_FRAME_TIME = "frameTime";
constexpr const char* KEY_FRAME_TRIANGLES = "frameTriangles";
constexpr const char* KEY_FRAME_COARSE = "frameCoarse";
constexpr const char* KEY_FRAME_BOXES = "frameBoxes";
constexpr const char* VALUE_TRUE = "1";
constexpr const char* VALUE_FALSE = "0";

// --- Display entries below PATH_LOOKS ---
constexpr const char* LOOK_HOVER = "$hover";
constexpr const char* LOOK_SELECTION = "$selection";
constexpr const char* LOOK_MARKER = "$markerEntry";

// --- Entries of a document container ---
constexpr const char* ENTRY_MODEL = "doc/model";
constexpr const char* ENTRY_PATHS = "doc/paths.xml";
constexpr const char* ENTRY_ATTACHED = "doc/attached";
constexpr const char* ENTRY_ATTACHED_OLD = "doc/data";
constexpr const char* ENTRY_MATERIALS = "doc/materials.xml";
constexpr const char* ENTRY_SCENE = "doc/scene.xml";
constexpr const char* ENTRY_MAPPED = "doc/mapped.xml";
constexpr const char* ENTRY_RESOURCES = "res/";
