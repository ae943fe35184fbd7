// The context of a viewer thread, standing on the scene.
#pragma once

#include <atomic>
#include <functional>
#include <set>

#include "core/ViewerContext.h"
#include "libs/display/PickEngine.h"
#include "libs/store/StoreItem.h"
#include "platform/kernel/Kernel.h"

// Gives the viewer one object through which to reach items, the camera, matrices, pick queries and
// meshes. Many calls name no target: the camera and placement methods work on the item that is
// current at that moment, so the selection has to come first. Two results live on between calls.
// One is the object last found, read by GetObjectPlacement and GetObjectMatrix; the other is the
// hit list, which a query replaces and the hit getters read at one shared position.
class CStoreViewBase;

// Cannot be copied, since std::atomic has no copy constructor; hand it on by pointer or reference.
class CSceneContext final : public CViewerContext {
public:
    CSceneContext();
    ~CSceneContext() override;

    void SelectItem(int id) override;
    void SelectItemByName(const CTextString& path) override;
    int GetItemIdByName(const CTextString& path) override;
    int LookUpItemId(const CTextString& path) override;
    void SwitchToName(const CTextString& name) override;
    int GetNamedItemId(const CTextString& name) override;
    void SelectNamedItem(const CTextString& name, int id) override;
    void Redraw() override;
    void BeginItemWalk(const CTextString& kind) override;
    bool NextItem(CTextString* path) override;
    void CountWalkItems(int* count) override;
    void EndItemWalk() override;
    void BeginNamedQuery(const CTextString& kind, const CTextString& name) override;
    bool NextNamedQueryResult(CTextString* name, int* id) override;
    void EndNamedQuery() override;
    void BeginNameWalk() override;
    bool NextName(CTextString* name) override;
    void EndNameWalk() override;
    void TakeKnownName(const CTextString& name) override;
    int GetItemPage(int id) override;
    bool FindNamedObjectOfKind(const CTextString& name, const CTextString& kind) override;
    int CreateItem(const CTextString& kind) override;
    int CreateItemFromText(double x, double y, double z, const CTextString& text, int width, int height,
                           const CStoreImage* image) override;
    void DeleteNamedObject(const CTextString& name) override;
    void ResetItemById(int id) override;
    void ApplyNamedText(const CTextString& name) override;
    int CreateViewHandle(int id) override;
    void ReleaseViewHandle(int handle) override;

    void GetItemNameById(int id, CTextString* path) override;
    void GetObjectNameById(int id, CTextString* path) override;
    void GetItemKindName(int id, CTextString* kind) override;
    void ResolveTypeText(const CTextString& text, const CTextString& separator, int n, CTextString* out) override;
    const CSceneObject* FindNamedObject(const CTextString& name) override;
    void GetFoundObjectText(CTextString* text) override;
    void GetObjectInt(int* value) override;
    void GetObjectText(CTextString* text) override;
    void ApplyNamedItemState(const CTextString& text) override;
    void GetCurrentItemNamedText(const CTextString& name, CTextString* text) override;
    void RemoveNamedValue(const CTextString& name) override;
    void SetNamedValue(const CTextString& state) override;
    void SetNamedValue(const CTextString& name, const CTextString& value) override;
    int GetNamedNumber(int id, const CTextString& name) override;
    void CommitItemSettings() override;
    void ApplyViewSetting(const CTextString& flag) override;
    void ApplyItemSetting(const CTextString& flag) override;
    void EndItemStateChange() override;
    void ClearNamedMode(const CTextString& name) override;
    void ResetItemChange() override;
    intptr_t FindRegisteredObject(int id, uint32_t tag) override;
    void RenameNamedObject(const CTextString& name, const CTextString& newName) override;

    void SetNamedCamera(const float eye[3], const float target[3], const float up[3], double width, double height,
                        const CTextString& projection) override;
    bool ReadCamera(float eye[3], float target[3], float up[3], double* width, double* height,
                    CTextString* projection) override;
    void GetEyePosition(float* x, float* y, float* z) override;
    void GetTarget(float* x, float* y, float* z) override;
    void GetExtents(double* width, double* height) override;
    void GetProjectionName(CTextString* name) override;
    void SetCameraEye(double x, double y, double z) override;
    void SetCameraTarget(double x, double y, double z) override;
    void SetCameraUp(double x, double y, double z) override;
    void SetCameraSize(double width, double height) override;
    void ApplyViewName(const CTextString& projection) override;
    void ApplyViewPair(double aboutUp, double aboutRight) override;
    void ApplyViewScalar(double angle) override;
    void ApplyViewOffset(double x, double y, double z) override;
    float GetViewAngle() override;

    void ConvertPoint(const CTextString& reference, const CTextString& source, const float in[3], const CTextString& target,
                      float out[3]) override;
    void Normalize(const float in[3], float out[3]) override;
    float VectorLength(const float vector[3]) override;
    double Dot(const float a[3], const float b[3]) override;
    void CrossProduct(const float a[3], const float b[3], float out[3]) override;
    void MultiplyMatrix(const float a[16], const float b[16], float out[16]) override;
    void InvertMatrix(const float in[16], float out[16]) override;
    void TransformPoints(int count, const float* in, const float matrix[16], float* out) override;
    void MakeRotation(const float axis[3], double angle, float out[16]) override;
    void GetObjectBox(int id, float low[3], float high[3]) override;
    void GetCurrentPlacement(float matrix[16]) override;
    void GetObjectPlacement(float matrix[16]) override;
    void GetObjectMatrix(float matrix[16]) override;
    void SetItemMatrix(const float matrix[16]) override;
    void MoveSelectedItem(double x, double y, double z) override;
    void ScaleItem(double x, double y, double z) override;

    void SetQueryScope(const CTextString& name) override;
    void SetQueryFilter(const CTextString& kinds) override;
    void SetQueryMode(const CTextString& name) override;
    // Returns the number of hits kept. The first one is current straight away, so read it before
    // calling NextQueryHit; a loop that advances first would skip it.
    int QueryAtPoint(const CTextString& name, const CTextString& name2, const CTextString& name3, double x,
                     double y) override;
    int QueryInBox(double x1, double y1, double x2, double y2) override;
    bool NextQueryHit() override;
    void GetQueryHit(int* id, int* vertex, int* index, int* count) override;
    void GetQueryHitPoints(float points[6]) override;
    void GetHitItemCount(int* count) override;
    // On entry count is the room in ids, on return the number of ids written.
    void GetHitItems(int* count, int* ids) override;

    void GetMeshSize(int id, int* vertices, int* indices) override;
    // Call GetMeshSize first, then provide three floats for each vertex and one int for each
    // index. Both counts go in as room and come back as what was filled.
    void GetMeshArrays(int id, int* vertexCount, float* vertices, int* indexCount, int* indices) override;

    void SetPolyline(int count, const float* points, int widthCount, const float* widths, const CTextString& style) override;
    void AddLineSegment(double x1, double y1, double z1, double x2, double y2, double z2) override;
    void SetNamedItemColour(const CTextString& name, const CTextString& type, double r, double g, double b) override;
    void SetItemLineWidth(double width) override;
    void SetItemLinePattern(const CTextString& pattern) override;
    void SetCurrentItemText(const CTextString& text) override;
    bool RenderView(int id, CStoreImage* image, int width, int height) override;
    void ExecuteText(const CTextString& text) override;
    void ApplyFormattedSetting(const CTextString& text) override;

    // The owning thread may enter a critical section again, and each Lock needs its own Unlock.
    // The camera, query and mesh methods do not enter it themselves, so a sequence such as a query
    // and the reading of its hits has to be held together by the caller.
    void Lock() override { EnterCriticalSection(&m_lock); }
    void Unlock() override { LeaveCriticalSection(&m_lock); }
    // Counted rather than flagged, so operations may nest or overlap: after two begins and one end
    // the count is 1 and IsBusy still returns true. Every begin needs exactly one end, or the
    // count never returns to zero.
    void BeginLongOperation() override { ++m_longOperations; }
    void EndLongOperation() override { --m_longOperations; }
    bool IsBusy() override { return m_longOperations > 0; }
    void CancelItemOperation(int id) override;
    void ResetDocumentState() override;
    // Releasing is the same step as resetting, so whatever is added to ResetDocumentState also
    // runs here.
    void ReleaseResources() override { ResetDocumentState(); }

    void GetTime(float* seconds) override;
    CTextString ResolveDocumentName(const CTextString& reference) override;
    CTextString CleanText(const CTextString& text) override;

private:
    CStoreItem GetCurrent() const;
    // May return null when no view is found, so callers test the result.
    CStoreViewBase* FindView() const;
    // The pointer given to change refers to a local camera and must not be kept after the call.
    void ChangeCamera(const std::function<void(CViewCamera*)>& change);
    // Takes the list by value so that callers can move theirs in; returns how many hits are left
    // after filtering.
    int KeepHits(std::vector<CPickHit> hits);
    CPickFilter GetPickFilter() const;

    mutable CRITICAL_SECTION m_lock;
    std::atomic<int> m_longOperations{0};
    // Second choice of FindView, after the view of the current item; -1 until an item is set.
    int m_paintedItem = -1;
    std::set<CTextString> m_knownNames;
    std::vector<CTextString> m_nameWalk;  // what is left of it

    // Stays at item -1 until a search has stored something, so the getters that use it depend on
    // an earlier FindNamedObject.
    struct CFound {  // by FindNamedObject
        int item = -1;
        CTextString text;
    };
    CFound m_found;

    // The filter is a list of kind names separated by spaces, split anew by KeepHits for each
    // query. Changing it leaves hits already held as they are.
    CTextString m_queryScope, m_queryFilter;
    std::vector<CPickHit> m_hits;
    // Index of the current hit in m_hits. It is 0 for an empty list too, so compare it with the
    // size before using it.
    size_t m_hit = 0;
};
