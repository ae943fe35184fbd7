// What a model stream holds: a mark, then the frames of RecordStream.h. Codes that nobody knows are skipped. Objects are
// numbered in the order in which they come; number 1 is the main object of the document.
#pragma once

#include "libs/store/FixedNames.h"
#include "platform/kernel/Types.h"

constexpr BYTE MODEL_MARK[7] = {'v', 'd', 'm', 'o', 'd', '1', '\n'};
constexpr int MODEL_VERSION = 1;
constexpr int MODEL_DEEPEST = 200;             // levels of objects, also through references
constexpr double MODEL_MOST_DRAWN = 10000000;  // objects, each counted once for every place where it is shown
constexpr size_t MODEL_PIECE = 60000;  // bytes of a mesh in one record, so that a download is drawn early

// Answers of those who take or give a stream in pieces.
enum EStreamState { STREAM_MORE = 0, STREAM_FAILED = 1, STREAM_COMPLETE = 6, STREAM_AGAIN = 7 };

enum EModelRecord : BYTE {
    RECORD_HEADER = 1,  // version
    RECORD_OBJECT,      // number, owner's number, ESceneKind, name
    RECORD_MATRIX,      // sixteen floats
    RECORD_TEXTS,       // count, pairs of key and text
    RECORD_LOOK,        // state, layer, label; flags, names, style values, options, each with its count
    RECORD_MESH,        // vertices, points, indices; 1: texture coordinates, 2: colours
    RECORD_MESH_PIECE,  // the next bytes of the arrays of CMesh, which follow each other
    RECORD_POINTS,      // a list: name, points
    RECORD_CAMERA,      // eye, target, up, width, height, rectangle, projection
    RECORD_IMAGE,       // name, width, height, pixels
    RECORD_SPRITE,      // position, width, height
    RECORD_LIGHT,       // kind, moves with the camera, colour, position, direction, angle
    RECORD_TARGET,      // a reference's number, its target's
    RECORD_LINK,        // an object's number, its look's, name
    RECORD_END,
    RECORD_SAME_MESH,  // the number of an earlier object of the same kind, whose mesh this one shares
    // All above belong to the last object. These belong to others than the store.
    RECORD_CONTROL = 0x42,
    RECORD_STATE = 0x5B,
    RECORD_IMPORT = 0x69,
    RECORD_VIEW_STATE = 0x74,
    RECORD_SKIPPED = 0x7D,
};

constexpr const char* STYLE_NAMES[] = {STYLE_COLOUR,     STYLE_LINE_COLOUR,  STYLE_TRANSPARENCY,
                                       STYLE_LINE_WIDTH, STYLE_LINE_PATTERN, STYLE_EDGES,
                                       STYLE_IMAGE};
