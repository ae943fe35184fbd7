/*
 * Builds the shader programs that draw plain items, backgrounds and pictures, and feeds them their
 * uniforms. One pair of shader texts is compiled into several variants by the defines of each
 * kind. Make has to come first, then Use with a projection, then SetItem for each item, because
 * SetItem sets values in the program in use and takes the view rotation that Use keeps.
 * SetGradient and SetPicture select their program themselves.
 */
#include "libs/display/PlainLook.h"

#include <cmath>
#include <cstdio>
#include <string>

#include "libs/display/DrawList.h"
#include "libs/display/Projection.h"

namespace {

// Large meshes keep what is the same for all their vertices in uniforms. Thousands of small ones change it too often
// for that: for them it travels as vertex attributes that stay the same, which costs a quarter.
const char* const kVertexText = R"(
attribute vec3 position;
uniform mat4 clip;
#ifndef FLAT
attribute vec3 normal;
uniform mat3 view;
varying vec3 direction;
#endif
#ifdef LIT
uniform mat4 eye;
varying vec3 place3;
#endif
#ifdef SMALL
attribute vec4 row0, row1, row2, tint;
varying vec4 shade;
#else
uniform vec4 rows[3];
#ifndef FLAT
uniform mat3 normals;
#endif
#define row0 rows[0]
#define row1 rows[1]
#define row2 rows[2]
#endif
#ifdef COLOURED
attribute vec4 tint;
varying vec4 shade;
#endif
#ifdef TEXTURED
attribute vec2 texture;
varying vec2 place;
#endif

void main() {
    vec4 point = vec4(position, 1.0);
    gl_Position = clip * vec4(dot(row0, point), dot(row1, point), dot(row2, point), 1.0);
#ifdef SMALL
    direction = view * vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));
#elif !defined(FLAT)
    direction = normals * normal;
#endif
#ifdef LIT
    place3 = (eye * vec4(dot(row0, point), dot(row1, point), dot(row2, point), 1.0)).xyz;
#endif
#if defined(SMALL) || defined(COLOURED)
    shade = tint;
#endif
#ifdef TEXTURED
    place = texture;
#endif
}
)";

// The normal is in eye space and is turned towards the viewer, so both sides of a face are lit.
// The shine is squared four times and once more at the end, which makes the 32nd power: a cosine
// of 0.9 leaves about 0.03, before the factor 0.13. With LIT the OpenGL lights are summed instead;
// the loop has a fixed end of 8 and tests the count inside. A light without a cone has a cutoff of
// 180 degrees, whose cosine of -1 skips the cone test.
const char* const kFragmentText = R"(
#ifndef FLAT
varying vec3 direction;
#endif
#if defined(SMALL) || defined(COLOURED)
varying vec4 shade;
#endif
#ifndef SMALL
uniform vec4 colour;
#endif
#ifdef TEXTURED
varying vec2 place;
uniform sampler2D picture;
#endif

#ifdef LIT
varying vec3 place3;
uniform int lightCount;

vec3 shine(int number, vec3 n) {
    vec4 source = gl_LightSource[number].position;
    vec3 way = normalize(source.xyz - place3 * source.w);
    float strength = max(dot(n, way), 0.0);
    if (gl_LightSource[number].spotCosCutoff > 0.0 &&
        dot(-way, gl_LightSource[number].spotDirection) < gl_LightSource[number].spotCosCutoff)
        strength = 0.0;
    return strength * gl_LightSource[number].diffuse.rgb;
}
#endif

void main() {
#ifdef SMALL
    vec4 base = shade;
#elif defined(COLOURED)
    vec4 base = shade * colour;
#elif defined(TEXTURED)
    vec4 base = texture2D(picture, place) * colour;
#else
    vec4 base = colour;
#endif
#ifdef FLAT
    gl_FragColor = base;
#else
    vec3 n = normalize(direction);
    n = n.z < 0.0 ? -n : n;
#ifdef LIT
    vec3 sum = gl_LightModel.ambient.rgb;
    for (int number = 0; number < 8; ++number)
        if (number < lightCount)
            sum += shine(number, n);
    gl_FragColor = vec4(base.rgb * sum, base.a);
#else
    float key = max(dot(n, vec3(-0.36, 0.48, 0.80)), 0.0);
    float side = max(dot(n, vec3(0.86, 0.10, 0.50)), 0.0);
    float shine = max(dot(n, vec3(-0.19, 0.25, 0.95)), 0.0);
    shine *= shine;
    shine *= shine;
    shine *= shine;
    shine *= shine;
    vec3 light = vec3(0.37, 0.38, 0.41) + (0.09 * n.y) + key * vec3(0.62, 0.61, 0.58) + side * vec3(0.15, 0.16, 0.19);
    gl_FragColor = vec4(base.rgb * light + 0.13 * shine * shine, base.a);
#endif
#endif
}
)";

// The positions are taken as clip coordinates, so corners at -1 and 1 fill the viewport whatever
// the camera.
const char* const kBackgroundVertexText = R"(
attribute vec3 position;
void main() {
    gl_Position = vec4(position, 1.0);
}
)";

// colour.a holds 1 / height and bottom.a the first row, so that a part can be drawn with the
// gradient of the whole: with height 200 and first row 50, y 50 is halfway up.
const char* const kBackgroundFragmentText = R"(
uniform vec4 colour, bottom;
void main() {
    gl_FragColor = mix(bottom, colour, (gl_FragCoord.y + bottom.a) * colour.a);
}
)";

const char* const kPictureFragmentText = R"(
uniform vec4 colour;
uniform sampler2D picture;
void main() {
    gl_FragColor = vec4(texture2D(picture, gl_FragCoord.xy * colour.xy + colour.zw).rgb, 1.0);
}
)";

// In the order of EKind. From kLit on the first four repeat with LIT, so that kLit plus a kind is
// its lit variant: kLit + kSmall is 9, LIT with SMALL.
const char* const kDefines[CPlainProgram::kCount] = {"", "#define SMALL\n", "#define TEXTURED\n", "#define COLOURED\n",
                                                    "#define FLAT\n", "#define FLAT\n#define TEXTURED\n", "", "", "#define LIT\n",
                                                    "#define LIT\n#define SMALL\n", "#define LIT\n#define TEXTURED\n",
                                                    "#define LIT\n#define COLOURED\n"};

GLuint Compile(GLenum kind, const char* defines, const char* text) {
    // GLSL wants the version before the defines. A text that does not compile shows up in Make, as
    // the link then fails.
    const std::string all = std::string("#version 120\n") + defines + text;
    const char* source = all.c_str();
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    return shader;
}

}  // namespace

bool CPlainProgram::Make(EKind kind) {
    m_kind = kind;
    const GLuint program = glCreateProgram();
    for (const GLenum type : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const bool isVertex = type == GL_VERTEX_SHADER;
        const char* text = kind == kGradient  ? (isVertex ? kBackgroundVertexText : kBackgroundFragmentText)
                           : kind == kPicture ? (isVertex ? kBackgroundVertexText : kPictureFragmentText)
                                              : (isVertex ? kVertexText : kFragmentText);
        const GLuint shader = Compile(type, kDefines[kind], text);
        glAttachShader(program, shader);
        glDeleteShader(shader);  // lives on in the program
    }
    // Places take effect at the next link, so they are bound before it. Names that a variant does
    // not have do no harm.
    glBindAttribLocation(program, kPosition, "position");
    glBindAttribLocation(program, kNormal, "normal");
    glBindAttribLocation(program, kRow, "row0");
    glBindAttribLocation(program, kRow + 1, "row1");
    glBindAttribLocation(program, kRow + 2, "row2");
    glBindAttribLocation(program, kTint, "tint");
    glBindAttribLocation(program, kTexture, "texture");
    glLinkProgram(program);
    GLint isLinked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        char report[1024] = "";
        glGetProgramInfoLog(program, sizeof report, nullptr, report);
        std::fprintf(stderr, "The plain look cannot be used: %s\n", report);
        glDeleteProgram(program);
        return false;
    }
    m_program = program;
    // A uniform that a variant lacks gives -1, and OpenGL ignores a value set there.
    m_clip = glGetUniformLocation(program, "clip");
    m_view = glGetUniformLocation(program, "view");
    m_rows = glGetUniformLocation(program, "rows");
    m_normals = glGetUniformLocation(program, "normals");
    m_colour = glGetUniformLocation(program, "colour");
    m_picture = glGetUniformLocation(program, "picture");
    m_bottom = glGetUniformLocation(program, "bottom");
    m_eye = glGetUniformLocation(program, "eye");
    m_lightCount = glGetUniformLocation(program, "lightCount");
    return true;
}

void CPlainProgram::Free() {
    glDeleteProgram(m_program);
    m_program = 0;
}

void CPlainProgram::Use(const CProjection& projection) {
    glUseProgram(m_program);
    glUniformMatrix4fv(m_clip, 1, GL_FALSE, projection.clip);
    const float* v = projection.view;
    // The upper left 3 by 3 of a matrix stored by columns: entries 3 to 5 come from 4 to 6.
    for (int entry = 0; entry < 9; ++entry)
        m_viewRotation[entry] = v[entry / 3 * 4 + entry % 3];
    if (m_view >= 0)
        glUniformMatrix3fv(m_view, 1, GL_FALSE, m_viewRotation);
    if (m_eye >= 0)
        glUniformMatrix4fv(m_eye, 1, GL_FALSE, projection.view);
    if (m_picture >= 0)
        glUniform1i(m_picture, 0);
}

void CPlainProgram::SetGradient(const float* colours, int height, int firstRow) {
    glUseProgram(m_program);
    glUniform4f(m_colour, colours[0], colours[1], colours[2], 1 / float(height));
    glUniform4f(m_bottom, colours[3], colours[4], colours[5], float(firstRow));
}

void CPlainProgram::SetPicture(float scaleX, float scaleY, float x, float y) {
    glUseProgram(m_program);
    glUniform4f(m_colour, scaleX, scaleY, x, y);
    glUniform1i(m_picture, 0);
}

void CPlainProgram::SetLightCount(int count) {
    // Goes to the program in use, so Use must come first. Variants without LIT have no such
    // uniform.
    if (m_lightCount >= 0)
        glUniform1i(m_lightCount, count);
}

void CPlainProgram::SetItem(const CDrawItem& item, const float* colour) {
    const float* r = item.rows;
    // These attributes hold one value for all vertices as long as no array is enabled at their
    // places.
    if (m_kind == kSmall || m_kind == kLit + kSmall) {
        glVertexAttrib4fv(kRow, r);
        glVertexAttrib4fv(kRow + 1, r + 4);
        glVertexAttrib4fv(kRow + 2, r + 8);
        glVertexAttrib4fv(kTint, colour);
        return;
    }
    glUniform4fv(m_rows, 3, r);
    glUniform4fv(m_colour, 1, colour);
    if (m_normals < 0)
        return;
    // Normals turn with the matrix of cofactors, so that they stay upright where an item is stretched.
    const float cofactors[9] = {r[5] * r[10] - r[6] * r[9], r[6] * r[8] - r[4] * r[10], r[4] * r[9] - r[5] * r[8],
                                r[9] * r[2] - r[10] * r[1], r[10] * r[0] - r[8] * r[2], r[8] * r[1] - r[9] * r[0],
                                r[1] * r[6] - r[2] * r[5], r[2] * r[4] - r[0] * r[6], r[0] * r[5] - r[1] * r[4]};
    // For an item stretched by 2 along x the cofactors are 1, 2 and 2 on the diagonal, so a normal
    // (1, 1, 0) becomes (1, 2, 0), upright on the stretched slope. The shader normalizes, so only
    // the direction matters; dividing by the largest entry keeps very small and very large items
    // within range. An item squashed to a line or a point gives zeros.
    float most = 0;
    for (const float value : cofactors)
        most = std::max(most, std::fabs(value));
    float normals[9];
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) {
            float sum = 0;
            // View rotation times cofactors: the first is stored by columns, the second by rows,
            // and the result by columns, so that OpenGL need not transpose it.
            for (int inner = 0; inner < 3; ++inner)
                sum += m_viewRotation[inner * 3 + row] * cofactors[inner * 3 + column];
            normals[column * 3 + row] = most > 0 ? sum / most : 0;
        }
    glUniformMatrix3fv(m_normals, 1, GL_FALSE, normals);
}
