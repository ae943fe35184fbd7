// A camera on its way between items, views and lists. Copied by value; changing it changes no item.
#pragma once

#include "libs/geometry/Matrix4.h"
#include "libs/store/StoreItem.h"

// Holds its own copy of a camera, so a later change of the item shows only after another Refresh.
// Getters and setters work on that copy.
class CItemRecordBase {
public:
    CItemRecordBase() = default;  // not valid
    // The camera of an item.
    explicit CItemRecordBase(int itemId) { Refresh(itemId); }
    explicit CItemRecordBase(const CViewCamera& camera) : m_camera(camera) {}

    // The constructor that takes an id drops this answer; ask IsValid after it.
    bool Refresh(int itemId);
    bool IsValid() const { return m_camera.IsValid(); }

    // The references point into this record: they see later changes by the setters and must not
    // outlive it.
    const CVector3& GetEye() const { return m_camera.eye; }
    const CVector3& GetTarget() const { return m_camera.target; }
    const CVector3& GetUp() const { return m_camera.up; }
    float GetWidth() const { return m_camera.width; }
    float GetHeight() const { return m_camera.height; }
    void GetText(CTextString* out) const { *out = m_camera.projection; }
    const CViewCamera& GetCamera() const { return m_camera; }

    void SetEye(const CVector3& eye) { m_camera.eye = eye; }
    void SetTarget(const CVector3& target) { m_camera.target = target; }
    void SetUp(const CVector3& up) { m_camera.up = up; }
    void SetExtents(float width, float height) {
        m_camera.width = width;
        m_camera.height = height;
    }
    void SetProjection(const CTextString& name) { m_camera.projection = name; }
    void SetCamera(const CViewCamera& camera) { m_camera = camera; }

    // Runs from the target to the eye, and GetDirection the other way. Neither is normalised, so
    // the length is the distance between the two.
    CVector3 GetEyeOffset() const { return m_camera.eye - m_camera.target; }
    CVector3 GetDirection() const { return m_camera.target - m_camera.eye; }

    // Compares the cameras alone; records that differ in m_flags or m_fromView are still equal.
    bool operator==(const CItemRecordBase& other) const { return m_camera == other.m_camera; }

    DWORD m_flags = 0;
    bool m_fromView = false;

protected:
    CViewCamera m_camera;
};
