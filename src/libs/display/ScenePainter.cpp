/*
 * Draws one frame of a draw list with OpenGL, limited to a wanted rectangle of pixels, and returns
 * false when it was stopped before the end. Paint finds where each item lies on the screen,
 * ChooseDetail fits the meshes into a triangle budget, and background and lights follow. The items
 * then go out sorted by camera, layer and transparency, through a render mode or the plain look,
 * and those reduced to boxes come last in one call. The steps share a small cache of the program,
 * projection and buffers in use; code that changes these behind the cache has to reset it, or
 * later items draw with the wrong state.
 */
#include "libs/display/ScenePainter.h"

#include <algorithm>
#include <cmath>

#include "libs/display/GlContext.h"
#include "libs/display/MeshBuffers.h"
#include "libs/display/PickTree.h"
#include "libs/display/PlainLook.h"
#include "libs/display/StoreViewBase.h"
#include "libs/display/Textures.h"
#include "libs/store/StoreImage.h"

namespace {

// A multiple of three, so cutting a mesh into such calls never splits a triangle: 60000 indices
// are 20000 triangles.
constexpr size_t kCallIndices = 60000;    // one call takes some milliseconds; input can end a frame after it
// With more boxes than this, PaintBoxes draws just one side of the small ones.
constexpr size_t kManyBoxes = 4000;
constexpr size_t kSmallIndices = 6000;    // below, changing uniforms would cost more than the triangles

// With several samples a pixel, hardly a triangle is dropped early. Software drivers keep all of them until the frame is
// finished, which may be some hundred megabytes.
constexpr int kCallsAtOnce = 6;

// While a buffer is bound, OpenGL reads a pointer argument as a distance in bytes from the start
// of that buffer.
const void* Offset(size_t bytes) {
    return reinterpret_cast<const void*>(bytes);
}

// Normals of stretched items need a matrix of their own.
bool IsStretched(const float* rows) {
    // Squared lengths of the three columns of the matrix, which are the item's axes after its
    // placement. The fourth column is the shift and does not count.
    float lengths[3];
    for (int axis = 0; axis < 3; ++axis)
        lengths[axis] = rows[axis] * rows[axis] + rows[4 + axis] * rows[4 + axis] + rows[8 + axis] * rows[8 + axis];
    // Doubling x alone gives 4, 1, 1, and 3 > 0.004 means stretched. Doubling all axes gives 4, 4,
    // 4, and the difference 0 passes as even.
    const auto [least, most] = std::minmax_element(lengths, lengths + 3);
    return *most - *least > *most * 0.001f;
}

}  // namespace

// Makes a program current for a projection and remembers both, so that runs of similar items skip
// the work. A program is built the first time it is asked for.
void CScenePainter::Use(int kind, const CProjection& projection) {
    CPlainProgram& program = m_share.programs[kind];
    // Projections are compared by address, not by content. One that is passed here must stay in
    // place and unchanged while the cache holds it.
    if (m_program == kind && m_projection == &projection)
        return;
    if (!program.IsValid())
        program.Make(static_cast<CPlainProgram::EKind>(kind));
    program.Use(projection);
    program.SetLightCount(m_lightCount);
    m_program = kind;
    m_projection = &projection;
}

// Fills the view with an image or a gradient. It does not go through Use, so m_program still holds
// -1 from Paint and the first item sets its program afresh.
void CScenePainter::PaintBackground(const CPaintOrder& order) {
    // The scissor set in Paint limits this to the wanted rectangle. Colour needs no clearing,
    // since the strip below covers the whole view.
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    const CPlainProgram::EKind kind = order.background ? CPlainProgram::kPicture : CPlainProgram::kGradient;
    CPlainProgram& program = m_share.programs[kind];
    if (!program.IsValid())
        program.Make(kind);
    // A picture size other than 0 means that this view is one tile of a larger picture. The
    // background is then laid out for the whole picture, and firstColumn and firstRow say where
    // the tile lies in it.
    const int height = order.pictureHeight ? order.pictureHeight : order.height,
              width = order.pictureWidth ? order.pictureWidth : order.width;
    if (order.background) {
        // It covers all of the view, and keeps its shape.
        const float own = float(order.background->GetWidth()) / float(order.background->GetHeight()),
                    shape = float(width) / float(height);
        // The part of the image that is seen, centred. An image of 200 x 100 in a view of 100 x
        // 100 has own = 2 and shape = 1, so partX = 0.5 and partY = 1: the columns from 0.25 to
        // 0.75 of the image fill the view.
        const float partX = std::min(1.0f, shape / own), partY = std::min(1.0f, own / shape);
        const float scaleX = partX / float(width), scaleY = partY / float(height);
        program.SetPicture(scaleX, scaleY, (1 - partX) / 2 + float(order.firstColumn) * scaleX,
                           (1 - partY) / 2 + float(order.firstRow) * scaleY);
        m_share.textures->Bind(order.background);
    } else {
        program.SetGradient(order.gradient, height, order.firstRow);
    }
    // Without the depth test nothing is written to the depth buffer either, so all items pass in
    // front of the background.
    glDisable(GL_DEPTH_TEST);
    // Corners of the whole cube in x and y, read straight from this array because no buffer is
    // bound. The normals are switched off since there are none here; Paint switches them on
    // afterwards.
    const float corners[12] = {-1, -1, 0, 1, -1, 0, -1, 1, 0, 1, 1, 0};
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glDisableVertexAttribArray(CPlainProgram::kNormal);
    glVertexAttribPointer(CPlainProgram::kPosition, 3, GL_FLOAT, GL_FALSE, 0, corners);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    glEnable(GL_DEPTH_TEST);
}

// The lights of the scene become those of OpenGL, where render modes read them too.
void CScenePainter::SetLights(const CDrawList& list, const CProjection& projection) {
    // -1 makes PaintMesh take the unlit programs. 0 is different: a scene with nothing but ambient
    // light still uses the lit ones.
    m_lightCount = list.lights.empty() ? -1 : 0;
    float ambient[4] = {0, 0, 0, 1};
    if (list.lights.empty()) {  // render modes see what the plain look has
        // The first two rows are directions, as their last number is 0; the third is the ambient
        // colour.
        const float ours[3][4] = {{-0.36f, 0.48f, 0.80f, 0}, {0.86f, 0.10f, 0.50f, 0}, {0.38f, 0.39f, 0.42f, 1}};
        const float colours[2][4] = {{0.62f, 0.61f, 0.58f, 1}, {0.15f, 0.16f, 0.19f, 1}};
        // OpenGL moves a light by the matrix that is current when its position is set. With the
        // identity, the numbers count as eye coordinates.
        glMatrixMode(GL_MODELVIEW);
        glLoadIdentity();
        for (GLenum light = 0; light < 2; ++light) {
            glLightfv(GL_LIGHT0 + light, GL_POSITION, ours[light]);
            glLightfv(GL_LIGHT0 + light, GL_DIFFUSE, colours[light]);
            glLightf(GL_LIGHT0 + light, GL_SPOT_CUTOFF, 180);
        }
        glLightModelfv(GL_LIGHT_MODEL_AMBIENT, ours[2]);
        return;
    }
    const CMatrix4 view(projection.view);
    glMatrixMode(GL_MODELVIEW);
    glLoadIdentity();
    for (const CDrawList::CLight& entry : list.lights) {
        const CSceneLight& light = entry.light;
        // Ambient lights take no slot of OpenGL; their colours are summed and set once at the end.
        if (light.kind == CSceneLight::Ambient) {
            for (int part = 0; part < 3; ++part)
                ambient[part] += light.colour[part];
            continue;
        }
        // OpenGL promises eight lights and no more. The loop goes on nevertheless, because ambient
        // lights further down the list still count.
        if (m_lightCount == 8)
            continue;
        const GLenum number = GL_LIGHT0 + GLenum(m_lightCount++);
        CVector3 place = light.position, direction = light.direction;
        // A light that follows the camera is given in eye coordinates already; others go from
        // their own space to the world and then to the eye.
        if (!light.followsCamera) {
            place = view.TransformPoint(entry.matrix.TransformPoint(place));
            direction = view.TransformDirection(entry.matrix.TransformDirection(direction));
        }
        direction.Normalize();
        const bool isFar = light.kind == CSceneLight::Directional;
        // A last number of 0 marks a light at infinity, and OpenGL wants the vector towards it,
        // hence the minus: light shining along (0, 0, -1) becomes (0, 0, 1, 0).
        const float position[4] = {isFar ? -direction.x : place.x, isFar ? -direction.y : place.y,
                                   isFar ? -direction.z : place.z, isFar ? 0.0f : 1.0f};
        const float colour[4] = {light.colour[0], light.colour[1], light.colour[2], 1};
        glLightfv(number, GL_POSITION, position);
        glLightfv(number, GL_DIFFUSE, colour);
        glLightfv(number, GL_SPOT_DIRECTION, &direction.x);
        // Radians to degrees: 0.5 becomes about 28.6. OpenGL accepts 0 to 90, or exactly 180 for a
        // light without a cone.
        glLightf(number, GL_SPOT_CUTOFF,
                 light.kind == CSceneLight::Spot ? std::clamp(light.angle * 57.29578f, 0.0f, 89.9f) : 180.0f);
    }
    glLightModelfv(GL_LIGHT_MODEL_AMBIENT, ambient);
}

// The largest items get what the budget holds, as they are or in their coarse copy; the rest become boxes.
void CScenePainter::ChooseDetail(const CDrawList& list, const CProjection& projection, const CPaintOrder& order) {
    // Cleared before any return, so that PaintBoxes never sees the boxes of an earlier frame.
    m_boxes.clear();
    m_details.assign(list.items.size(), EDetail::full);
    // A budget of 0 means no limit: everything keeps its full detail.
    if (order.budget == 0)
        return;
    // Counts what is on the screen, so m_rects must be filled before this method is called. If the
    // sum fits, nothing is reduced.
    size_t all = 0;
    for (size_t index = 0; index < list.items.size(); ++index)
        if (m_rects[index].isInside && list.items[index].mesh)
            all += list.items[index].mesh->GetTriangleCount();
    if (all <= order.budget)
        return;
    // Large ones first; of about equal size, those in front, which then hide others before they are drawn.
    struct CSize {
        // The power of two below the size in pixels: 70 and 120 both give 6, so the nearer of them
        // goes first, while 130 gives 7 and precedes both.
        int size;
        float depth;
        uint32_t index;
        bool operator<(const CSize& other) const {
            return size != other.size ? size > other.size : depth < other.depth;
        }
    };
    std::vector<CSize> sizes;
    sizes.reserve(list.items.size());
    for (uint32_t index = 0; index < list.items.size(); ++index) {
        const CDrawItem& item = list.items[index];
        const CRect& rect = m_rects[index];
        // Lines, points, sprites and the items on top of everything are not reduced; they stay at
        // full detail and take nothing from the budget here.
        if (!rect.isInside || item.kind != EDrawKind::mesh || item.layer == EDrawLayer::over)
            continue;
        // The longer side of the item's rectangle in pixels. Below order.smallest the item is left
        // out entirely, without even a box.
        const float size = std::max(rect.at[2] - rect.at[0], rect.at[3] - rect.at[1]);
        if (size < float(order.smallest))
            m_details[index] = EDetail::nothing;
        else
            sizes.push_back({std::ilogb(size), projection.GetDepth(item.low, item.high), index});
    }
    std::sort(sizes.begin(), sizes.end());
    // A box costs six triangles.
    size_t left = order.budget - std::min(order.budget / 2, sizes.size() * 6);
    // Room for boxes is set aside first, at most half of the budget: of 100000 triangles, 2000
    // items reserve 12000 and 10000 items reserve 50000. An item that does not fit does not end
    // the loop, so a smaller mesh after it can still be drawn in full.
    for (const CSize& entry : sizes) {
        const uint32_t index = entry.index;
        const CDrawItem& item = list.items[index];
        const size_t count = item.mesh->GetTriangleCount();
        if (count <= left) {
            left -= count;
            continue;
        }
        // May be null, and then the item becomes a box.
        const CMeshPointer coarse = CMeshBuffers::GetCoarse(item.mesh);
        // One large model is shown in any case.
        if (coarse && (coarse->GetTriangleCount() <= left || &entry == &sizes.front())) {
            // The first item may cost more than is left. The minimum keeps the unsigned number
            // from wrapping round to a huge budget; it ends at 0 instead.
            left -= std::min(left, coarse->GetTriangleCount());
            m_details[index] = EDetail::coarse;
        } else {
            m_details[index] = EDetail::box;
            m_boxes.push_back(index);
        }
    }
}

// Draws only those triangles of a large mesh that can change one of the wanted pixels. False when all have to be drawn.
bool CScenePainter::PaintPart(const CDrawItem& item, const CMeshPointer& mesh, const CMeshPlace& place,
                              const CProjection& projection) {
    // Used when just a part of the view is redrawn: a tree over the triangles finds the ranges
    // that reach into the wanted rectangle.
    const int* rect = m_order->rect;
    // Worth it when the rectangle is narrower or lower than half of the view: 400 of 1000 pixels
    // counts as a part, since 800 < 1000.
    const bool isPart = (rect[2] - rect[0]) * 2 < m_order->width || (rect[3] - rect[1]) * 2 < m_order->height;
    std::vector<std::pair<size_t, size_t>> ranges;
    // Decides whether the search goes into a box of the tree. The box is taken to the world and
    // then to pixels, with a margin of one pixel on each side against rounding.
    const auto enter = [&](const CTreeBox& box) {
        float low[3], high[3], pixels[4];
        item.ToWorld(box.low, box.high, low, high);
        return projection.GetRect(low, high, pixels) && pixels[2] + 1 >= float(rect[0]) &&
               pixels[3] + 1 >= float(rect[1]) && pixels[0] - 1 <= float(rect[2]) && pixels[1] - 1 <= float(rect[3]);
    };
    // Meshes that fit into one call are not searched. When this returns false, nothing has been
    // drawn and PaintMesh draws the whole mesh.
    if (!isPart || place.indexCount <= kCallIndices || !CPickTree::Get(mesh)->FindRanges(*mesh, enter, &ranges))
        return false;
    std::vector<GLsizei> counts;
    std::vector<const void*> offsets;
    // Ranges count triangles, buffers count indices. With firstIndex = 300, the range from 10 to
    // 15 becomes 15 indices that begin at byte (300 + 30) * 4 = 1320.
    for (const auto& [first, end] : ranges) {
        counts.push_back(static_cast<GLsizei>((end - first) * 3));
        offsets.push_back(Offset((place.firstIndex + first * 3) * sizeof(uint32_t)));
        m_statistics->triangles += static_cast<int>(end - first);
    }
    // All ranges go out in one call, so unlike the loop in PaintMesh this cannot be stopped
    // halfway.
    glMultiDrawElements(GL_TRIANGLES, counts.data(), GL_UNSIGNED_INT, offsets.data(),
                        static_cast<GLsizei>(counts.size()));
    return true;
}

// Draws the faces of one mesh, either the item's own or its coarse copy. False means that drawing
// was stopped between two calls and the frame is incomplete.
bool CScenePainter::PaintMesh(const CDrawItem& item, const CMeshPointer& mesh, const CProjection& projection) {
    const CMeshPlace& place = m_share.meshes->Get(mesh);
    const bool isTextured = item.image && place.textureCoordinates;
    // The order of the cases matters. Colours at the vertices count only without an image, and an
    // image only with texture coordinates; an item whose image lacks them is drawn in its plain
    // colour by one of the last two.
    const int kind = place.colours && !item.image                                  ? CPlainProgram::kColoured
                     : isTextured                                                  ? CPlainProgram::kTextured
                     : place.indexCount <= kSmallIndices && !IsStretched(item.rows) ? CPlainProgram::kSmall
                                                                                   : CPlainProgram::kLarge;
    // Lit programs lie kLit places after their unlit partners, so both sets must keep the same
    // order.
    const int program = m_lightCount >= 0 ? kind + CPlainProgram::kLit : kind;
    Use(program, projection);
    m_share.programs[program].SetItem(item, item.colour);
    // Neighbours in the list often share a buffer, and then the attributes still point to the
    // right place. Whoever points them elsewhere has to set m_vertices to 0.
    if (m_vertices != place.vertices) {
        glBindBuffer(GL_ARRAY_BUFFER, place.vertices);
        glVertexAttribPointer(CPlainProgram::kPosition, 3, GL_FLOAT, GL_FALSE, sizeof(CMeshVertex), nullptr);
        // The normal follows the three floats of the position, 12 bytes in. Its shorts are scaled
        // to the range from -1 to 1.
        glVertexAttribPointer(CPlainProgram::kNormal, 3, GL_SHORT, GL_TRUE, sizeof(CMeshVertex), Offset(12));
        m_vertices = place.vertices;
    }
    if (m_indices != place.indices) {
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, place.indices);
        m_indices = place.indices;
    }
    if (kind == CPlainProgram::kColoured) {
        glBindBuffer(GL_ARRAY_BUFFER, place.colours);
        glEnableVertexAttribArray(CPlainProgram::kTint);
        glVertexAttribPointer(CPlainProgram::kTint, 4, GL_UNSIGNED_BYTE, GL_TRUE, 0, nullptr);
    } else if (kind == CPlainProgram::kTextured) {
        m_share.textures->Bind(item.image);
        glBindBuffer(GL_ARRAY_BUFFER, place.textureCoordinates);
        glEnableVertexAttribArray(CPlainProgram::kTexture);
        glVertexAttribPointer(CPlainProgram::kTexture, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
    }
    bool isWhole = true;
    if (!PaintPart(item, mesh, place, projection)) {
        for (size_t first = 0; first < place.indexCount && isWhole; first += kCallIndices) {
            const size_t count = std::min(kCallIndices, place.indexCount - first);
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                           Offset((place.firstIndex + first) * sizeof(uint32_t)));
            // m_calls runs on from mesh to mesh, so many small meshes lead to a glFinish just as
            // one large mesh does.
            if (m_order->isSmooth && ++m_calls % kCallsAtOnce == 0)
                glFinish();
            // Meshes of a single call do not ask here; Paint adds them up and asks after a number
            // of them.
            isWhole = place.indexCount <= kCallIndices || !IsStopped();
        }
        m_statistics->triangles += static_cast<int>(place.indexCount / 3);
    }
    // An array left on would be read by the next draw too, although it belongs to this mesh.
    glDisableVertexAttribArray(CPlainProgram::kTexture);
    if (kind == CPlainProgram::kColoured)
        glDisableVertexAttribArray(CPlainProgram::kTint);
    return isWhole;
}

// Chooses the way to draw by the kind of the item. Only faces can be stopped midway; sprites,
// lines and points always report a complete item.
bool CScenePainter::PaintItem(const CDrawItem& item, EDetail detail, const CProjection& projection) {
    if (item.kind == EDrawKind::sprite) {
        PaintSprite(item, projection);
        return true;
    }
    if (item.kind != EDrawKind::mesh) {
        PaintLines(item, item.mesh, item.colour, projection);
        return true;
    }
    // The copy may be null here, and then the full mesh is drawn.
    const CMeshPointer coarse = detail == EDetail::coarse ? CMeshBuffers::GetCoarse(item.mesh) : nullptr;
    // The edges are made from the full mesh and would not lie on the faces of a coarse copy, so
    // that goes without them.
    const CMeshPointer edges = item.hasEdges && !coarse ? CMeshBuffers::GetEdges(item.mesh) : nullptr;
    m_statistics->coarse += coarse != nullptr;
    if (!edges)
        return PaintMesh(item, coarse ? coarse : item.mesh, projection);
    // The faces lie a little behind their edges.
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Pushes the faces back by their slope plus the smallest step of depth. Together with
    // GL_LEQUAL this lets the edges win where both lie at the same place.
    glPolygonOffset(1, 1);
    const bool isWhole = PaintMesh(item, item.mesh, projection);
    glDisable(GL_POLYGON_OFFSET_FILL);
    // Edges have a colour of their own but share the item's opacity, so both fade together.
    const float colour[4] = {item.lineColour[0], item.lineColour[1], item.lineColour[2], item.colour[3]};
    PaintLines(item, edges, colour, projection);
    return isWhole;
}

// Draws edges, lines and points in one flat colour. The mesh is passed apart from the item,
// because edges belong to an item whose own mesh holds faces.
void CScenePainter::PaintLines(const CDrawItem& item, const CMeshPointer& lines, const float* colour,
                               const CProjection& projection) {
    const CMeshPlace& place = m_share.meshes->Get(lines);
    Use(CPlainProgram::kFlat, projection);
    m_share.programs[CPlainProgram::kFlat].SetItem(item, colour);
    // Binds without asking the cache but records the result, so a mesh in the same buffers can
    // follow without binding again.
    glBindBuffer(GL_ARRAY_BUFFER, place.vertices);
    glVertexAttribPointer(CPlainProgram::kPosition, 3, GL_FLOAT, GL_FALSE, sizeof(CMeshVertex), nullptr);
    glVertexAttribPointer(CPlainProgram::kNormal, 3, GL_SHORT, GL_TRUE, sizeof(CMeshVertex), Offset(12));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, place.indices);
    m_vertices = place.vertices;
    m_indices = place.indices;
    // 0xFFFF has all 16 bits set, which is an unbroken line and needs no stipple.
    const bool isPoints = item.kind == EDrawKind::points, hasPattern = !isPoints && item.pattern != 0xFFFF;
    if (isPoints)
        glPointSize(std::max(item.size * m_order->pixelScale, 1.0f));
    else
        glLineWidth(std::max(item.size * m_order->pixelScale, 0.5f));
    if (hasPattern) {
        glEnable(GL_LINE_STIPPLE);
        // Each bit of the pattern covers this many pixels, so that dashes grow with the picture.
        // The cut to a whole number would turn a scale of 0.5 into 0, hence the minimum of 1.
        glLineStipple(std::max(1, int(m_order->pixelScale)), item.pattern);
    }
    glDrawElements(isPoints ? GL_POINTS : GL_LINES, static_cast<GLsizei>(place.indexCount), GL_UNSIGNED_INT,
                   Offset(place.firstIndex * sizeof(uint32_t)));
    if (hasPattern)
        glDisable(GL_LINE_STIPPLE);
}

// Upright in the window, as deep as its place, one pixel of the image on one of the window.
void CScenePainter::PaintSprite(const CDrawItem& item, const CProjection& projection) {
    // An identity, as entries 0, 5, 10 and 15 are 1: sprite corners are computed in the cube
    // already. It is static because Use keeps its address beyond this call.
    static const CProjection kWindow = [] {
        CProjection window;
        for (int entry = 0; entry < 16; ++entry)
            window.clip[entry] = window.view[entry] = entry % 5 == 0;
        return window;
    }();
    // The item's place as a row times the clip matrix, one column for each result.
    float middle[4];
    for (int column = 0; column < 4; ++column) {
        const float* m = projection.clip + column;
        middle[column] = item.low[0] * m[0] + item.low[1] * m[4] + item.low[2] * m[8] + m[12];
    }
    // At or behind the eye; the division would mirror the sprite to the wrong side or fail.
    if (middle[3] <= 0)
        return;
    // The cube is 2 wide, so this is half the sprite's width: 32 pixels in a window of 800 give
    // 0.04 to each side, which is 16 pixels.
    const float x = middle[0] / middle[3], y = middle[1] / middle[3], z = middle[2] / middle[3],
                width = item.spriteWidth * m_order->pixelScale / float(projection.width),
                height = item.spriteHeight * m_order->pixelScale / float(projection.height);
    const float corners[4][5] = {{x - width, y - height, z, 0, 0}, {x + width, y - height, z, 1, 0},
                                 {x - width, y + height, z, 0, 1}, {x + width, y + height, z, 1, 1}};
    Use(CPlainProgram::kSprite, kWindow);
    // The corners are in their final place, so the item's own matrix must not move them again.
    CDrawItem plain;
    m_share.programs[CPlainProgram::kSprite].SetItem(plain, item.colour);
    m_share.textures->Bind(item.image);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glDisableVertexAttribArray(CPlainProgram::kNormal);
    glEnableVertexAttribArray(CPlainProgram::kTexture);
    glVertexAttribPointer(CPlainProgram::kPosition, 3, GL_FLOAT, GL_FALSE, sizeof corners[0], corners);
    glVertexAttribPointer(CPlainProgram::kTexture, 2, GL_FLOAT, GL_FALSE, sizeof corners[0], &corners[0][3]);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    glDisableVertexAttribArray(CPlainProgram::kTexture);
    glEnableVertexAttribArray(CPlainProgram::kNormal);
    // The position attribute now points to a local array that is about to vanish; the next mesh
    // has to set it again. The index buffer was not touched and stays cached.
    m_vertices = 0;
}

// Offers a mesh to the render mode and falls back to PaintItem when Prepare leaves it unhandled.
// BeforeDraw and AfterDraw enclose the drawing in both cases.
bool CScenePainter::PaintThroughMode(const CDrawList& list, const CDrawItem& item, EDetail detail,
                                     const CProjection& projection) {
    m_path = list.GetPath(item);
    // Holds a pointer into m_path, so m_path must not change until m_drawn is cleared at the end.
    // The second entry of the path is the nearest item above the geometry, or -1 if there is none.
    m_drawn = {item.object, m_path.size() > 1 ? m_path[1] : -1, m_path.data(), static_cast<int>(m_path.size())};
    CRenderRequest request = m_order->request;
    const auto part = [&](int index) { return static_cast<COLORREF>(std::lrint(item.colour[index] * 255)); };
    // COLORREF keeps red in the lowest byte: (1, 0.5, 0) becomes 255 | 128 << 8, which is
    // 0x0080FF.
    request.colour = part(0) | part(1) << 8 | part(2) << 16;
    request.strength = item.colour[3];
    m_order->mode->Prepare(request);
    m_order->mode->BeforeDraw(request);
    bool isWhole = true;
    if (request.handled) {
        // The mode has its own program; it reads the usual attributes and the fixed matrices.
        glMatrixMode(GL_PROJECTION);
        glLoadMatrixf(projection.lens);
        glMatrixMode(GL_MODELVIEW);
        const float* r = item.rows;
        // The item's three rows of four, turned into the order for points as rows: the shift r[3],
        // r[7], r[11] comes to the end. Multiplying by the view on the right applies the item
        // first, then the camera.
        const float matrix[16] = {r[0], r[4], r[8], 0, r[1], r[5], r[9], 0, r[2], r[6], r[10], 0, r[3], r[7], r[11], 1};
        glLoadMatrixf((CMatrix4(matrix) * CMatrix4(projection.view)).m);
        const CMeshPlace& place = m_share.meshes->Get(item.mesh);
        // The plain look's numbered attributes and the fixed arrays are switched separately. These
        // go off here and on again below, as the items that follow rely on them.
        glDisableVertexAttribArray(CPlainProgram::kPosition);
        glDisableVertexAttribArray(CPlainProgram::kNormal);
        glBindBuffer(GL_ARRAY_BUFFER, place.vertices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, place.indices);
        glEnableClientState(GL_VERTEX_ARRAY);
        glEnableClientState(GL_NORMAL_ARRAY);
        glVertexPointer(3, GL_FLOAT, sizeof(CMeshVertex), nullptr);
        glNormalPointer(GL_SHORT, sizeof(CMeshVertex), Offset(12));
        for (size_t first = 0; first < place.indexCount && isWhole; first += kCallIndices) {
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(std::min(kCallIndices, place.indexCount - first)),
                           GL_UNSIGNED_INT, Offset((place.firstIndex + first) * sizeof(uint32_t)));
            // Asks after every call, even for a short mesh, since a mode's own program may take
            // far longer than the plain one.
            isWhole = !IsStopped();
        }
        glDisableClientState(GL_VERTEX_ARRAY);
        glDisableClientState(GL_NORMAL_ARRAY);
        glEnableVertexAttribArray(CPlainProgram::kPosition);
        glEnableVertexAttribArray(CPlainProgram::kNormal);
    }
    // It may have changed what is bound, and what is used.
    m_vertices = m_indices = 0;
    m_program = -1;
    if (!request.handled)
        isWhole = PaintItem(item, detail, projection);
    m_order->mode->AfterDraw(request);
    // AfterDraw may have restored another program, so the next Use must not trust the cache.
    m_program = -1;
    m_drawn = {};
    return isWhole;
}

// All small things of a moving frame in one call: the three sides of each box that face the viewer.
void CScenePainter::PaintBoxes(const CDrawList& list, const std::vector<CProjection>& projections) {
    struct CCorner {
        float position[3];
        int16_t normal[4];
        uint8_t colour[4];
    };
    std::vector<CCorner> corners;
    // The boxes share one projection, that of the first camera; items of other cameras are skipped
    // below.
    const CProjection& projection = projections[0];
    // Finds the axis along which the camera looks most: forward (0.3, -0.9, 0.2) gives 1.
    int front = 0;
    for (int axis = 1; axis < 3; ++axis)
        if (std::fabs(projection.forward[axis]) > std::fabs(projection.forward[front]))
            front = axis;
    m_statistics->boxes = static_cast<int>(m_boxes.size());
    // Three sides with four corners each.
    corners.reserve(m_boxes.size() * 12);
    for (const uint32_t index : m_boxes) {
        const CDrawItem& item = list.items[index];
        if (item.camera != 0)
            continue;
        CCorner corner = {};
        for (int part = 0; part < 4; ++part)
            corner.colour[part] = static_cast<uint8_t>(std::lrint(item.colour[part] * 255));
        // Of thousands of small ones the side in front is enough.
        const float* rect = m_rects[index].at;
        // Among 5000 boxes, one of 20 pixels gets a single side, while one of 50 pixels still gets
        // three.
        const bool isOneSided = m_boxes.size() > kManyBoxes && std::max(rect[2] - rect[0], rect[3] - rect[1]) < 40;
        for (int axis = 0; axis < 3; ++axis) {
            if (isOneSided && axis != front)
                continue;
            // Picks the nearer of two opposite sides. In a perspective that depends on where the
            // eye is relative to the middle of the box; otherwise the direction alone decides:
            // looking along -z shows the high z side.
            const bool isHigh = projection.isPerspective
                                    ? projection.eye[axis] > (item.low[axis] + item.high[axis]) / 2
                                    : projection.forward[axis] < 0;
            const int second = (axis + 1) % 3, third = (axis + 2) % 3;
            std::fill_n(corner.normal, 4, int16_t(0));
            corner.normal[axis] = isHigh ? 32767 : -32767;
            corner.position[axis] = isHigh ? item.high[axis] : item.low[axis];
            // Bit 1 selects the second axis and bit 2 the third. The order 0, 1, 3, 2 walks round
            // the side; 0, 1, 2, 3 would cross over in the middle.
            for (const int place : {0, 1, 3, 2}) {
                corner.position[second] = place & 1 ? item.high[second] : item.low[second];
                corner.position[third] = place & 2 ? item.high[third] : item.low[third];
                corners.push_back(corner);
            }
        }
    }
    if (corners.empty())
        return;
    Use(CPlainProgram::kColoured, projection);
    // Each corner carries its own colour, so the item's is plain white. Positions are in the world
    // already and need no item matrix.
    const float white[4] = {1, 1, 1, 1};
    m_share.programs[CPlainProgram::kColoured].SetItem(CDrawItem(), white);
    // The attributes point into the vector itself, which must not grow between here and the draw.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glEnableVertexAttribArray(CPlainProgram::kTint);
    glVertexAttribPointer(CPlainProgram::kPosition, 3, GL_FLOAT, GL_FALSE, sizeof(CCorner), corners[0].position);
    glVertexAttribPointer(CPlainProgram::kNormal, 3, GL_SHORT, GL_TRUE, sizeof(CCorner), corners[0].normal);
    glVertexAttribPointer(CPlainProgram::kTint, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(CCorner), corners[0].colour);
    glDrawArrays(GL_QUADS, 0, static_cast<GLsizei>(corners.size()));
    glDisableVertexAttribArray(CPlainProgram::kTint);
    m_vertices = 0;
}

// Draws the whole frame. There must be at least one projection, and item.camera must be a valid
// index into them. The order and statistics are kept by pointer and used only during this call.
bool CScenePainter::Paint(const CDrawList& list, const std::vector<CProjection>& projections, const CPaintOrder& order,
                          CDrawStatistics* statistics) {
    m_order = &order;
    m_statistics = statistics;
    *statistics = {};
    // Nothing is known about the state that OpenGL was left in, so the cache starts empty.
    m_program = -1;
    m_projection = nullptr;
    m_vertices = m_indices = 0;
    // Items on top of everything use the last projection, whatever camera they name.
    const auto getProjection = [&](const CDrawItem& item) -> const CProjection& {
        return item.layer == EDrawLayer::over ? projections.back() : projections[item.camera];
    };
    m_rects.resize(list.items.size());
    for (size_t index = 0; index < list.items.size(); ++index) {
        const CDrawItem& item = list.items[index];
        CRect& rect = m_rects[index];
        rect.isInside = getProjection(item).GetRect(item.low, item.high, rect.at);
        // Lines and points reach beyond their box by half their thickness. Size 4 at a scale of 2
        // gives 4 + 1 = 5 pixels.
        const float border = item.kind == EDrawKind::mesh ? 1 : item.size * order.pixelScale / 2 + 1;
        rect.isInside = rect.isInside && rect.at[2] + border >= float(order.rect[0]) &&
                        rect.at[3] + border >= float(order.rect[1]) && rect.at[0] - border <= float(order.rect[2]) &&
                        rect.at[1] - border <= float(order.rect[3]);
    }
    // Reads the rectangles filled just above.
    ChooseDetail(list, projections[0], order);

    glViewport(0, 0, order.width, order.height);
    glEnable(GL_SCISSOR_TEST);
    glScissor(order.rect[0], order.rect[1], order.rect[2] - order.rect[0], order.rect[3] - order.rect[1]);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    // Has to be on before the background is painted, because glClear leaves the depth alone while
    // writing it is off.
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glEnableVertexAttribArray(CPlainProgram::kPosition);
    PaintBackground(order);
    SetLights(list, projections[0]);
    glEnableVertexAttribArray(CPlainProgram::kNormal);

    // Camera by camera, layer by layer; within them solid things in the order of the scene.
    struct CPlace {
        // Sort key: camera, then layer, then solid before see-through. Solid items keep depth 0
        // and so fall back to their index; see-through ones go from far to near, as blending
        // needs.
        uint32_t group;
        float depth;
        uint32_t index;
        bool operator<(const CPlace& other) const {
            return group != other.group   ? group < other.group
                   : depth != other.depth ? depth > other.depth
                                          : index < other.index;
        }
    };
    std::vector<CPlace> places;
    places.reserve(list.items.size());
    bool isSorted = true;
    for (uint32_t index = 0; index < list.items.size(); ++index) {
        const CDrawItem& item = list.items[index];
        // Boxes are drawn at the end by PaintBoxes, and items of opacity 0 would change nothing.
        if (!m_rects[index].isInside || m_details[index] >= EDetail::box || item.colour[3] <= 0)
            continue;
        const bool isOver = item.layer == EDrawLayer::over;
        const bool isSolid = item.IsSolid();
        // Camera 1, layer value 2, see-through gives 16 + 4 + 1 = 21. Layer values must stay below
        // 8 to fit into the 16 places of a camera. 0x10000 puts the items on top after every
        // camera with a smaller number.
        CPlace place{(isOver ? 0x10000u : item.camera) * 16u + static_cast<uint32_t>(item.layer) * 2 + !isSolid, 0, index};
        if (!isSolid) {
            const CProjection& projection = getProjection(item);
            place.depth = projection.GetDepth(item.low, item.high);
        }
        // Lists often arrive in order, and then the sort is saved.
        isSorted = isSorted && (places.empty() || places.back() < place);
        places.push_back(place);
    }
    if (!isSorted)
        std::sort(places.begin(), places.end());

    const bool hasMode = order.mode && order.mode->IsNeeded();
    if (hasMode) {  // its own part of the picture, before any item
        CRenderRequest request = order.request;
        // Puts the prefix before the mode's name. Its size of 6 includes the closing zero: 5
        // characters are copied, then up to 122 of the name, and the last of the 128 places is set
        // to zero. A longer name is cut.
        std::copy_n(RENDER_FRAME_PREFIX, std::size(RENDER_FRAME_PREFIX) - 1, request.modeName);
        std::copy_n(order.request.modeName, std::size(request.modeName) - std::size(RENDER_FRAME_PREFIX),
                    request.modeName + std::size(RENDER_FRAME_PREFIX) - 1);
        request.modeName[std::size(request.modeName) - 1] = 0;
        order.mode->Prepare(request);
        order.mode->BeforeDraw(request);
        order.mode->AfterDraw(request);
    }
    bool isWhole = true;
    // Group 0 matches the state set above, blending off and depth written, so its items need no
    // switch.
    uint32_t group = 0;
    size_t sinceAsked = 0;
    const CProjection* viewport = nullptr;
    for (const CPlace& place : places) {
        const CDrawItem& item = list.items[place.index];
        const CProjection& projection = getProjection(item);
        if (place.group != group) {
            // Odd groups are see-through. They are tested against the depth of solid things but
            // write none, so they do not hide one another.
            if (place.group % 2)
                glEnable(GL_BLEND);
            else
                glDisable(GL_BLEND);
            glDepthMask(place.group % 2 ? GL_FALSE : GL_TRUE);
            if (place.group / 16 != group / 16) {  // another camera has a depth of its own
                glDepthMask(GL_TRUE);
                glClear(GL_DEPTH_BUFFER_BIT);
                glDepthMask(place.group % 2 ? GL_FALSE : GL_TRUE);
            }
            group = place.group;
        }
        if (viewport != &projection) {
            glViewport(projection.left, projection.bottom, projection.width, projection.height);
            viewport = &projection;
        }
        isWhole = hasMode && item.kind == EDrawKind::mesh ? PaintThroughMode(list, item, m_details[place.index], projection)
                                                          : PaintItem(item, m_details[place.index], projection);
        // Adds up the work since the last question; an item without a mesh counts as 100. Meshes
        // of 1100 indices lead to a question after the 55th, at 60500.
        sinceAsked += item.mesh ? item.mesh->indices.size() : 100;
        if (isWhole && sinceAsked > kCallIndices) {
            sinceAsked = 0;
            isWhole = !IsStopped();
        }
        if (!isWhole)
            break;
    }
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    if (isWhole && order.budget > 0) {
        // The loop may have ended with another camera's viewport, while the boxes belong to the
        // first.
        glViewport(projections[0].left, projections[0].bottom, projections[0].width, projections[0].height);
        PaintBoxes(list, projections);
    }
    // Arrays, buffers and program are released, so that later drawing with fixed functions does
    // not read from them.
    glDisableVertexAttribArray(CPlainProgram::kPosition);
    glDisableVertexAttribArray(CPlainProgram::kNormal);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glUseProgram(0);
    glDisable(GL_SCISSOR_TEST);
    return isWhole;
}
