/*
 * Draws the cube into a multisampled framebuffer of its own and then resolves that into the
 * framebuffer the caller had bound. Draw runs the frame: Fit supplies buffers of the right size,
 * then come background, camera, light and the turned faces, and at the end the blit. The order
 * counts, because each step relies on the matrices and switches left by the one before. Except for
 * Turn, everything needs a current OpenGL context. The macro must stand before the GL headers,
 * which declare the framebuffer functions only when it is set.
 */
#define GL_GLEXT_PROTOTYPES
#include "showcase/Cube.h"

#include <GL/glext.h>

#include <algorithm>
#include <cmath>

namespace {

constexpr int kSamples = 4;

// A corner is normal ± right ± up, which gives a cube with edges of length 2 around the origin.
// right x up must equal normal, so that the corners run counter-clockwise seen from outside.
struct CFace {
    float normal[3], right[3], up[3];
    float colour[3];
};
constexpr CFace kFaces[] = {
    {{0, 0, 1}, {1, 0, 0}, {0, 1, 0}, {0.16F, 0.45F, 0.92F}},
    {{0, 0, -1}, {-1, 0, 0}, {0, 1, 0}, {0.16F, 0.45F, 0.92F}},
    {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}, {0.98F, 0.62F, 0.16F}},
    {{-1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {0.98F, 0.62F, 0.16F}},
    {{0, 1, 0}, {1, 0, 0}, {0, 0, -1}, {0.25F, 0.72F, 0.47F}},
    {{0, -1, 0}, {1, 0, 0}, {0, 0, 1}, {0.25F, 0.72F, 0.47F}},
};

// With identity matrices the square from -1 to 1 covers the whole view, so no colour clear is
// needed. Light and depth test are still on from the last frame; with the depth test off the
// square also writes no depth that could hide the cube.
void DrawBackground() {
    glDisable(GL_LIGHTING);
    glDisable(GL_DEPTH_TEST);
    glMatrixMode(GL_PROJECTION);
    glLoadIdentity();
    glMatrixMode(GL_MODELVIEW);
    glLoadIdentity();
    glBegin(GL_QUADS);
    glColor3f(0.80F, 0.84F, 0.90F);
    glVertex2f(-1, -1);
    glVertex2f(1, -1);
    glColor3f(0.96F, 0.97F, 0.99F);
    glVertex2f(1, 1);
    glVertex2f(-1, 1);
    glEnd();
}

void SetCamera(int width, int height) {
    const double side = std::tan(15 * M_PI / 180);  // half the angle of view
    const double aspect = double(width) / height;
    glMatrixMode(GL_PROJECTION);
    glLoadIdentity();
    // The shorter side always spans 30 degrees. At 800 x 400 the half width is 0.536 and the half
    // height 0.268; at 400 x 800 they swap.
    glFrustum(-side * std::max(aspect, 1.0), side * std::max(aspect, 1.0), -side / std::min(aspect, 1.0),
              side / std::min(aspect, 1.0), 1, 40);
    glMatrixMode(GL_MODELVIEW);
    glLoadIdentity();
    // At distance 8 the view has a radius of about 2.07 around the origin, and the corners lie
    // 1.73 away, so the cube fits at any turn.
    glTranslatef(0, 0, -8);
}

void SetLight() {
    const GLfloat place[] = {3, 6, 8, 0}, ambient[] = {0.35F, 0.35F, 0.38F, 1},
                  shine[] = {0.25F, 0.25F, 0.25F, 1};
    glEnable(GL_LIGHTING);
    glEnable(GL_LIGHT0);
    glEnable(GL_NORMALIZE);
    glEnable(GL_COLOR_MATERIAL);
    glColorMaterial(GL_FRONT, GL_AMBIENT_AND_DIFFUSE);
    // The fourth value 0 makes this a direction. It is fixed with the matrix of this moment,
    // before the cube is rotated, so the light stays put while the cube turns.
    glLightfv(GL_LIGHT0, GL_POSITION, place);
    glLightModelfv(GL_LIGHT_MODEL_AMBIENT, ambient);
    glMaterialfv(GL_FRONT, GL_SPECULAR, shine);
    glMaterialf(GL_FRONT, GL_SHININESS, 30);
}

}  // namespace

void CCube::Turn(float aroundX, float aroundY) {
    // The tilt stops at straight up and down; the other angle wraps, so -32 - 330 becomes -2.
    m_aroundX = std::clamp(m_aroundX + aroundX, -90.0F, 90.0F);
    m_aroundY = std::fmod(m_aroundY + aroundY, 360.0F);
}

// Keeps the buffers while the size is unchanged. Otherwise the same names get new storage, with
// equal sample counts, as the framebuffer requires.
void CCube::Fit(int width, int height) {
    if (m_framebuffer && width == m_width && height == m_height)
        return;
    m_width = width;
    m_height = height;
    if (!m_framebuffer) {
        glGenFramebuffers(1, &m_framebuffer);
        glGenRenderbuffers(1, &m_colour);
        glGenRenderbuffers(1, &m_depth);
    }
    glBindRenderbuffer(GL_RENDERBUFFER, m_colour);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, GL_RGBA8, width, height);
    glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, GL_DEPTH_COMPONENT24, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_colour);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, m_depth);
}

void CCube::Draw(int width, int height) {
    GLint target = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &target);
    Fit(width, height);
    // Fit may have returned early without binding anything.
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glViewport(0, 0, width, height);
    glClear(GL_DEPTH_BUFFER_BIT);
    DrawBackground();
    SetCamera(width, height);
    SetLight();
    glEnable(GL_DEPTH_TEST);
    // The last rotation applies to the points first: the cube spins about its own upright axis and
    // is then tilted.
    glRotatef(m_aroundX, 1, 0, 0);
    glRotatef(m_aroundY, 0, 1, 0);
    glBegin(GL_QUADS);
    for (const CFace& face : kFaces) {
        glColor3fv(face.colour);
        glNormal3fv(face.normal);
        for (const auto& corner : {std::pair{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
            float point[3];
            for (int i = 0; i < 3; ++i)
                point[i] = face.normal[i] + face.right[i] * corner.first + face.up[i] * corner.second;
            glVertex3fv(point);
        }
    }
    glEnd();
    // Only the drawing side changes, so the samples are still read from the own framebuffer.
    // Resolving them needs source and target rectangles of equal size.
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<GLuint>(target));
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(target));
}
