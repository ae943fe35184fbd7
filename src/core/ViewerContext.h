// Asks the running viewer about its items, and changes them: one wide interface, keyed by names. It is a second face of
// the scene; what libs/store/StoreItem.h writes is read here, and the other way round.
//
// Ask GetViewerContext at each use and never keep the pointer. Operations marked "enters" make another item current until
// Redraw leaves it again; each thread has its own current item. They enter a level also when there is no such item.
#pragma once

#include "libs/geometry/Matrix4.h"
#include "libs/store/Scene.h"

class CStoreImage;

class CViewerContext {
public:
    virtual ~CViewerContext() = default;

    // --- Current item and walks ---
    virtual void SelectItem(int id) = 0;                          // enters
    virtual void SelectItemByName(const CTextString& path) = 0;   // enters
    virtual int GetItemIdByName(const CTextString& path) = 0;     // enters; -1 when unknown
    virtual int LookUpItemId(const CTextString& path) = 0;
    virtual void SwitchToName(const CTextString& name) = 0;       // enters the sub-item, made when it is missing
    virtual int GetNamedItemId(const CTextString& name) = 0;      // enters; -1 when there is none
    virtual void SelectNamedItem(const CTextString& name, int id) = 0;  // the view that is being painted; enters nothing
    // Leaves what was entered last. Nothing is painted here.
    virtual void Redraw() = 0;
    virtual void BeginItemWalk(const CTextString& kind) = 0;
    virtual bool NextItem(CTextString* path) = 0;
    virtual void CountWalkItems(int* count) = 0;
    virtual void EndItemWalk() = 0;
    virtual void BeginNamedQuery(const CTextString& kind, const CTextString& name) = 0;
    virtual bool NextNamedQueryResult(CTextString* name, int* id) = 0;
    virtual void EndNamedQuery() = 0;
    virtual void BeginNameWalk() = 0;  // names that were taken
    virtual bool NextName(CTextString* name) = 0;
    virtual void EndNameWalk() = 0;
    virtual void TakeKnownName(const CTextString& name) = 0;
    virtual int GetItemPage(int id) = 0;  // the item directly above; -1 at the top
    virtual bool FindNamedObjectOfKind(const CTextString& name, const CTextString& kind) = 0;
    virtual int CreateItem(const CTextString& kind) = 0;
    virtual int CreateItemFromText(double x, double y, double z, const CTextString& text, int width, int height,
                                   const CStoreImage* image) = 0;
    virtual void DeleteNamedObject(const CTextString& name) = 0;
    virtual void ResetItemById(int id) = 0;                    // deletes it
    virtual void ApplyNamedText(const CTextString& name) = 0;  // deletes the stored item of that name
    virtual int CreateViewHandle(int id) = 0;                  // the view shows that item, until the handle is released
    virtual void ReleaseViewHandle(int handle) = 0;

    // --- Names, stored texts, states ---
    virtual void GetItemNameById(int id, CTextString* path) = 0;
    virtual void GetObjectNameById(int id, CTextString* path) = 0;  // of a reference: what it refers to
    virtual void GetItemKindName(int id, CTextString* kind) = 0;
    // Field n of a text with separators; -1 is the last one, -2 the last but one.
    virtual void ResolveTypeText(const CTextString& text, const CTextString& separator, int n, CTextString* out) = 0;
    // Whether the current item has an own setting of that name; the reads below are then about it.
    virtual const CSceneObject* FindNamedObject(const CTextString& name) = 0;
    virtual void GetFoundObjectText(CTextString* text) = 0;
    virtual void GetObjectInt(int* value) = 0;
    virtual void GetObjectText(CTextString* text) = 0;  // all stored texts: "name=value;name=value"
    virtual void ApplyNamedItemState(const CTextString& text) = 0;  // stores a name, or "name=value;name=value"
    virtual void GetCurrentItemNamedText(const CTextString& name, CTextString* text) = 0;
    virtual void RemoveNamedValue(const CTextString& name) = 0;
    virtual void SetNamedValue(const CTextString& state) = 0;  // the display state
    virtual void SetNamedValue(const CTextString& name, const CTextString& value) = 0;
    virtual int GetNamedNumber(int id, const CTextString& name) = 0;
    virtual void CommitItemSettings() = 0;                        // takes the display state away
    virtual void ApplyViewSetting(const CTextString& flag) = 0;   // adds a flag
    virtual void ApplyItemSetting(const CTextString& flag) = 0;   // takes it away
    virtual void EndItemStateChange() = 0;                        // takes the own placement away
    virtual void ClearNamedMode(const CTextString& name) = 0;     // takes one own style value away
    virtual void ResetItemChange() = 0;                           // all of them
    virtual intptr_t FindRegisteredObject(int id, uint32_t tag) = 0;
    virtual void RenameNamedObject(const CTextString& name, const CTextString& newName) = 0;

    // --- Camera of the current item ---
    virtual void SetNamedCamera(const float eye[3], const float target[3], const float up[3], double width, double height,
                                const CTextString& projection) = 0;
    virtual bool ReadCamera(float eye[3], float target[3], float up[3], double* width, double* height,
                            CTextString* projection) = 0;
    virtual void GetEyePosition(float* x, float* y, float* z) = 0;
    virtual void GetTarget(float* x, float* y, float* z) = 0;
    virtual void GetExtents(double* width, double* height) = 0;
    virtual void GetProjectionName(CTextString* name) = 0;
    virtual void SetCameraEye(double x, double y, double z) = 0;
    virtual void SetCameraTarget(double x, double y, double z) = 0;
    virtual void SetCameraUp(double x, double y, double z) = 0;
    virtual void SetCameraSize(double width, double height) = 0;
    virtual void ApplyViewName(const CTextString& projection) = 0;
    virtual void ApplyViewPair(double aboutUp, double aboutRight) = 0;  // turns the camera about its target, in radians
    virtual void ApplyViewScalar(double angle) = 0;                     // rolls it
    virtual void ApplyViewOffset(double x, double y, double z) = 0;     // moves eye and target: right, up, forward
    virtual float GetViewAngle() = 0;

    // --- Geometry ---
    // Names of spaces as in libs/store/FixedNames.h. reference: an item's path, or the empty text.
    virtual void ConvertPoint(const CTextString& reference, const CTextString& source, const float in[3],
                              const CTextString& target, float out[3]) = 0;
    virtual void Normalize(const float in[3], float out[3]) = 0;
    virtual float VectorLength(const float vector[3]) = 0;
    virtual double Dot(const float a[3], const float b[3]) = 0;
    virtual void CrossProduct(const float a[3], const float b[3], float out[3]) = 0;
    virtual void MultiplyMatrix(const float a[16], const float b[16], float out[16]) = 0;  // first a, then b
    virtual void InvertMatrix(const float in[16], float out[16]) = 0;
    virtual void TransformPoints(int count, const float* in, const float matrix[16], float* out) = 0;
    virtual void MakeRotation(const float axis[3], double angle, float out[16]) = 0;
    virtual void GetObjectBox(int id, float low[3], float high[3]) = 0;
    virtual void GetCurrentPlacement(float matrix[16]) = 0;
    virtual void GetObjectPlacement(float matrix[16]) = 0;  // found by FindNamedObject
    virtual void GetObjectMatrix(float matrix[16]) = 0;     // with the placements above it
    virtual void SetItemMatrix(const float matrix[16]) = 0;
    virtual void MoveSelectedItem(double x, double y, double z) = 0;
    virtual void ScaleItem(double x, double y, double z) = 0;

    // --- What lies under a point ---
    virtual void SetQueryScope(const CTextString& name) = 0;
    virtual void SetQueryFilter(const CTextString& kinds) = 0;  // separated by blanks; empty: all
    virtual void SetQueryMode(const CTextString& name) = 0;     // of the current item: QUERY_FACES ...
    // x and y from -1 to 1, y up. Answers the number of hits, nearest first.
    virtual int QueryAtPoint(const CTextString& name, const CTextString& name2, const CTextString& name3, double x,
                             double y) = 0;
    virtual int QueryInBox(double x1, double y1, double x2, double y2) = 0;
    virtual bool NextQueryHit() = 0;
    virtual void GetQueryHit(int* id, int* vertex, int* index, int* count) = 0;
    virtual void GetQueryHitPoints(float points[6]) = 0;  // the eye's side of the ray, then the hit
    virtual void GetHitItemCount(int* count) = 0;
    virtual void GetHitItems(int* count, int* ids) = 0;  // from the hit thing outwards

    // --- Meshes: three floats a vertex; the count 3 and three numbers a triangle ---
    virtual void GetMeshSize(int id, int* vertices, int* indices) = 0;
    virtual void GetMeshArrays(int id, int* vertexCount, float* vertices, int* indexCount, int* indices) = 0;

    // --- Lines and colours of the current item ---
    virtual void SetPolyline(int count, const float* points, int widthCount, const float* widths,
                             const CTextString& style) = 0;
    virtual void AddLineSegment(double x1, double y1, double z1, double x2, double y2, double z2) = 0;
    virtual void SetNamedItemColour(const CTextString& name, const CTextString& type, double r, double g, double b) = 0;
    virtual void SetItemLineWidth(double width) = 0;
    virtual void SetItemLinePattern(const CTextString& pattern) = 0;
    virtual void SetCurrentItemText(const CTextString& text) = 0;
    // Draws now. False when there is no view.
    virtual bool RenderView(int id, CStoreImage* image, int width, int height) = 0;
    // Style values, "colour=1 0 0;transparency=0.5". Nothing else is understood: the text may come from a document.
    virtual void ExecuteText(const CTextString& text) = 0;
    // Display settings of a view: "detail=40".
    virtual void ApplyFormattedSetting(const CTextString& text) = 0;

    // --- Locking and long work ---
    virtual void Lock() = 0;  // may be taken again by its owner; not held while a menu, box or drag runs
    virtual void Unlock() = 0;
    virtual void BeginLongOperation() = 0;
    virtual void EndLongOperation() = 0;
    virtual bool IsBusy() = 0;
    virtual void CancelItemOperation(int id) = 0;  // the view of that item stops drawing soon
    virtual void ResetDocumentState() = 0;
    virtual void ReleaseResources() = 0;

    virtual void GetTime(float* seconds) = 0;  // steady, the same for all that moves
    virtual CTextString ResolveDocumentName(const CTextString& reference) = 0;
    virtual CTextString CleanText(const CTextString& text) = 0;  // fit for a menu

    // Goes over to the context that takes this one's place.
    int32_t m_carried = 0;
};

constexpr const char* QUERY_FACES = "faces";
constexpr const char* QUERY_LINES = "lines";
constexpr const char* QUERY_POINTS = "points";
constexpr const char* QUERY_ALL = "all";
constexpr const char* KEY_QUERY_MODE = "queryMode";

// Holds the lock of the calling thread's context for the time of a block. Without a viewer it holds nothing.
class CContextLock {
public:
    CContextLock();
    ~CContextLock() {
        if (m_context)
            m_context->Unlock();
    }
    CContextLock(const CContextLock&) = delete;
    CContextLock& operator=(const CContextLock&) = delete;

private:
    CViewerContext* m_context;
};
