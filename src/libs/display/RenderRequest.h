// One piece of geometry on its way to the screen, and the face of those who may draw it their own way.
#pragma once

#include "platform/kernel/Types.h"

class CDocumentHolder;

// A request whose mode name begins so is about the picture as a whole. There is one in each frame, before all items.
constexpr wchar_t RENDER_FRAME_PREFIX[] = L"frame";

struct CRenderRequest {
    int modelObject = -1;       // the main object of the document that is drawn
    COLORREF colour = 0;        // what the looks of the item give
    float strength = 1;         // 1 is solid, 0 invisible
    wchar_t modeName[128] = {}; // the rendering mode that the view asks for
    bool handled = false;       // set by Prepare
    float textureMatrix[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};  // the view's rotation
    float time = 0;             // seconds
    bool flag = false;
    CDocumentHolder* document = nullptr;  // when set, it says which document is meant
};

// What a request is about. Valid between Prepare and AfterDraw.
struct CDrawnObject {
    int geometry = -1;   // the object that holds the mesh
    int item = -1;       // the placed item nearest to it
    const int* path = nullptr;  // from the geometry up to the content item
    int pathLength = 0;
};

// Wraps every piece of geometry that a view draws: Prepare, BeforeDraw, the triangles, AfterDraw. A piece that
// Prepare leaves unhandled is drawn with the plain look; the other two are called all the same, so that they
// can save and restore what they touch.
class CRenderModeBase {
public:
    virtual ~CRenderModeBase() = default;

    // False while every item has the plain look: then nothing here is called at all.
    virtual bool IsNeeded() const { return true; }
    virtual void Prepare(CRenderRequest& request) = 0;
    virtual void BeforeDraw(CRenderRequest& request) = 0;
    virtual void AfterDraw(CRenderRequest& request) = 0;
};
