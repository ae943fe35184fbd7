// The look of items without a material: a soft light from above, one from the side, and a small shine.
#pragma once

#include "platform/gl/Egl.h"

struct CDrawItem;
struct CProjection;

// One compiled program, made at its first use.
class CPlainProgram {
public:
    enum EKind { kLarge, kSmall, kTextured, kColoured, kFlat, kSprite, kGradient, kCount };

    bool IsValid() const { return m_program != 0; }
    bool Make(EKind kind);
    void Free();
    void Use(const CProjection& projection);
    // Of kGradient: top, then bottom; three parts each.
    void SetGradient(const float* colours, int height, int firstRow);
    // What differs from item to item.
    void SetItem(const CDrawItem& item, const float* colour);

    // Places of the vertex attributes, the same in all programs.
    static constexpr GLuint kPosition = 0, kNormal = 1, kRow = 2, kTint = 5, kTexture = 6;

private:
    EKind m_kind = kLarge;
    GLuint m_program = 0;
    float m_viewRotation[9] = {};
    GLint m_clip = -1, m_view = -1, m_rows = -1, m_normals = -1, m_colour = -1, m_picture = -1, m_bottom = -1;
};
