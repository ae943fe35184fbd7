// A view of the scene: a window, a camera item and a content item, drawn with OpenGL.
//
// Nothing is drawn twice: a change in the store, a new camera or another size marks the view, and the next Draw
// draws what differs. All operations belong to the viewer thread that owns the window, except AbortDrawing.
#pragma once

#include <memory>
#include <vector>

#include "libs/display/PickEngine.h"
#include "libs/display/RenderRequest.h"
#include "platform/kernel/Types.h"

class CFileRecordBase;
class CPickHighlight;
class CRenderModeBase;
class CStoreImage;
class CViewScene;
struct CPixelRect;
class CViewCamera;

struct CDrawStatistics {
    float seconds = 0;
    int triangles = 0;  // drawn as they are
    int coarse = 0;     // items drawn with their coarse copy
    int boxes = 0;      // items drawn as boxes, or left out
};

class CStoreViewBase {
public:
    // What a view is made of. Ids are -1 where there is none.
    struct CParts {
        CFileRecordBase* document = nullptr;
        HWND window = nullptr;      // none: the view draws into memory only
        int viewItem = -1;          // quality, background and statistics are kept there
        int controlItem = -1;       // its camera is the view's camera
        int contentItem = -1;       // what the window shows
        int modelItem = -1;         // the main object of the document
        bool isAnimated = false;
        CPickHighlight* highlight = nullptr;
    };

    explicit CStoreViewBase(const CParts& parts);
    virtual ~CStoreViewBase();
    CStoreViewBase(const CStoreViewBase&) = delete;
    CStoreViewBase& operator=(const CStoreViewBase&) = delete;

    // The view of the calling thread that shows or holds an item; null for none.
    static CStoreViewBase* Find(int itemId);
    // The one that a person works with, or the only one.
    static CStoreViewBase* GetActive();
    void MakeActive();

    // Takes a window, also another one after a change of display. False where OpenGL cannot be used.
    bool Attach(HWND window);
    // Makes ready what the first picture needs, on a thread of its own, while a file is still being read.
    void Start();

    // Draws what has changed and shows it. Asks the interrupt callback often; a frame that was stopped marks
    // the view again.
    virtual void Draw();
    // Marks all of the view; the window is painted at its next chance.
    void Invalidate();
    bool NeedsDraw() const;
    // The callback may call AbortDrawing.
    void SetInterruptCallback(void (*callback)(void*), void* argument);
    void AbortDrawing();

    // Codes: 0x64 (0, width, height, 0) is the size of the window in pixels; 6 (left, right, bottom, top) is the
    // part of it that the model uses, from -1 to 1.
    void SetRectValue(int code, float a, float b, float c, float d);
    int GetWidth() const;
    int GetHeight() const;

    // While the view moves, a frame draws what fits into its time.
    void SetMoving(bool isMoving);
    // The share of the rest that such a frame draws, 0 to 1; 0 is a full frame.
    void SetProgressiveFraction(float fraction);
    // Set while drawing, when a reduced frame left out too much.
    bool NeedsFullRedraw() const;
    void ClearNeedsFullRedraw();
    // 1 to 200: items below so many pixels may be drawn as boxes.
    void SetDetailLevel(int level);
    const CDrawStatistics& GetStatistics() const;

    // Colours from 0 to 1. The last value is not used.
    void SetBackground(float red, float green, float blue, float unused = 0);
    // Top, then bottom.
    void SetGradient(float red, float green, float blue, float red2, float green2, float blue2, float unused = 0);

    // In place of both; null for none.
    void SetBackgroundImage(std::shared_ptr<CStoreImage> image);

    // The camera of the control item.
    void SetCamera(const CViewCamera& camera);
    bool GetCamera(CViewCamera* camera) const;
    // Looks at everything that is shown, from the same side.
    void FitCamera();

    // What is shown at a point, nearest first, or in a rectangle: touched by it, or sticking out of it. View
    // coordinates: -1 to 1, right and up.
    void PickPoint(float x, float y, const CPickFilter& filter, std::vector<CPickHit>* hits);
    void PickRect(float x, float y, float x2, float y2, bool sticksOut, const CPickFilter& filter,
                  std::vector<CPickHit>* hits);
    // How the view shows points of the world; for conversions between coordinates.
    const CProjection& GetProjection();

    // Whoever draws items in a mode of their own. Not owned; null for none.
    void SetRenderMode(CRenderModeBase* mode, const wchar_t* name);
    // While a request runs: what is drawn. Null otherwise.
    const CDrawnObject* GetDrawnObject() const;

    // Draws once more with four samples a pixel. A view with a window does it by itself when it has rested.
    void Refine();
    // The view at any size, in tiles where the size is large: rows from the top, bytes blue, green, red, 255. False when
    // it was stopped or cannot be drawn.
    bool DrawToPixels(int width, int height, std::vector<uint32_t>* pixels);
    // The same of another item, seen by the camera of control, or from a side that shows all of it.
    bool DrawItemToPixels(int content, int control, int width, int height, std::vector<uint32_t>* pixels);
    // What the view shows now.
    bool ReadPixels(std::vector<uint32_t>* pixels) const;

    CFileRecordBase* GetDocument() const { return m_parts.document; }
    int GetViewItem() const { return m_parts.viewItem; }
    int GetControlItem() const { return m_parts.controlItem; }
    int GetContentItem() const { return m_parts.contentItem; }
    int GetModelItem() const { return m_parts.modelItem; }
    bool IsAnimated() const { return m_parts.isAnimated; }
    void SetAnimated(bool isAnimated) { m_parts.isAnimated = isAnimated; }
    CPickHighlight* GetHighlight() const { return m_parts.highlight; }

private:
    struct CState;
    struct CDrawingScope;

    // False when it was stopped.
    bool DrawPixels(const CPixelRect& rect, bool isAll, unsigned target);
    bool DrawSceneToPixels(CViewScene& scene, int width, int height, std::vector<uint32_t>* pixels);
    void RefineLater();
    void PublishStatistics() const;

    CParts m_parts;
    std::unique_ptr<CState> m_state;
};
