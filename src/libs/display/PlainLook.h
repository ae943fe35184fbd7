// The look of items without a material: a soft light from above, one from the side, and a small shine.
#pragma once

#include "platform/gl/Egl.h"

struct CDrawItem;
struct CProjection;

// One compiled program, made at its first use. From kLit on: the first four with the lights of the scene, as OpenGL holds
// them, in place of our own.
class CPlainProgram {
public:
    enum EKind { kLarge, kSmall, kTextured, kColoured, kFlat, kSprite, kGradient, kPicture, kLit, kCount = kLit + 4 };

    bool IsValid() const { return m_program != 0; }
    bool Make(EKind kind);
    void Free();
    void Use(const CProjection& projection);
    // Of kGradient: top, then bottom; three parts each.
    void SetGradient(const float* colours, int height, int firstRow);
    // Of kPicture: from pixels of the window to the picture, which goes from 0 to 1.
    void SetPicture(float scaleX, float scaleY, float x, float y);
    void SetLightCount(int count);
    // What differs from item to item.
    void SetItem(const CDrawItem& item, const float* colour);

    // Places of the vertex attributes, the same in all programs.
    static constexpr GLuint kPosition = 0, kNormal = 1, kRow = 2, kTint = 5, kTexture = 6;

private:
    EKind m_kind = kLarge;
    GLuint m_program = 0;
    float m_viewRotation[9] = {};
    GLint m_clip = -1, m_view = -1, m_rows = -1, m_normals = -1, m_colour = -1, m_picture = -1, m_bottom = -1, m_eye = -1, m_lightCount = -1;
};
