// Changes the camera of a view. Setters with execute = true take effect at once, so that the picture follows the mouse;
// the others when the command is run.
#pragma once

#include "core/Command.h"
#include "libs/support/ItemRecord.h"

class CModelViewHost;

class CItemRecordCommand : public CCommand {
public:
    // Begins with the camera as it is.
    explicit CItemRecordCommand(CModelViewHost* view);

    const CItemRecordBase& GetRecord() const { return m_record; }
    void SetEye(const CVector3& eye, bool execute);
    void SetTarget(const CVector3& target, bool execute);
    void SetUp(const CVector3& up, bool execute);
    void SetExtents(float width, float height, bool execute);
    void SetProjection(const CTextString& projection, bool execute);
    void SetCamera(const CViewCamera& camera, bool execute);
    // Turns the camera about its target: about its up and its right direction, then rolls it. In radians.
    void RotateView(float aboutUp, float aboutRight, float roll, bool execute);
    // Moves eye and target in the view plane, in world lengths.
    void OffsetView(float right, float up, bool execute);

    void Execute() override;

private:
    enum EChange { Eye = 2, Target = 4, Up = 8, Extents = 0x10, Projection = 0x20 };
    void Change(int what, bool execute) {
        m_changes |= what;
        if (execute)
            Execute();
    }

    CModelViewHost* m_view;
    CItemRecordBase m_record;
    int m_changes = 0;
};
