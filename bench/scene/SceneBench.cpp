// What the engine costs against the plainest program that could draw the same, in one run.

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <functional>

#include "libs/display/PickTree.h"
#include "libs/display/StoreViewBase.h"
#include "libs/foundation/Memory.h"
#include "libs/geometry/MeshNormals.h"
#include "libs/store/StoreItem.h"
#include "platform/gl/Egl.h"

namespace {

// Builds scenes in the store, draws them through a CStoreViewBase and prints the times next to
// goals and to a bare OpenGL program. CStage holds one document and one view; BenchItems fills it
// with many small items, BenchLarge with one big mesh. DrawBare draws the same triangles with the
// stage's own projection in a separate context, so the two times can be compared. The steps of a
// bench build on each other: a plain Draw often comes before a measurement so that only the change
// after it is timed.
constexpr int kWidth = 1000, kHeight = 800;

// The shortest round in milliseconds, since disturbances from outside only lengthen a run. With no
// rounds the result is 1e9.
double Measure(int rounds, const std::function<void()>& work) {
    double best = 1e9;
    for (int round = 0; round < rounds; ++round) {
        const auto start = std::chrono::steady_clock::now();
        work();
        best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

// The count is rounded down to a grid of twice as many columns as rows: 100 triangles give 5 rows,
// 10 columns and exactly 100, but 60 give 3 rows, 6 columns and 36. The bumps change the radius by
// at most 4 percent.
CMeshPointer MakeBall(size_t triangles, float radius) {
    const int rows = std::max(2, int(std::sqrt(double(triangles) / 4))), columns = rows * 2;
    CPageArray<float> points(size_t(rows + 1) * (columns + 1) * 3);
    // The points lie row after row, columns + 1 in each, and the indices below rely on this order.
    // The last column repeats the place of the first, so the cells there need no wrapping round.
    for (int row = 0, next = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const double a = M_PI * row / rows, b = 2 * M_PI * column / columns,
                         r = radius * (1 + 0.04 * std::sin(8 * a) * std::cos(8 * b));
            points[next++] = float(r * std::sin(a) * std::cos(b));
            points[next++] = float(r * std::sin(a) * std::sin(b));
            points[next++] = float(r * std::cos(a));
        }
    CPageArray<uint32_t> indices(size_t(rows) * columns * 6);
    uint32_t* next = indices.data();
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const uint32_t a = row * (columns + 1) + column, b = a + columns + 1;
            // Two triangles share the diagonal from a to b + 1 and run round in the same
            // direction.
            for (const uint32_t corner : {a, b, b + 1, a, b + 1, a + 1})
                *next++ = corner;
        }
    return MakeMesh(std::move(points), std::move(indices));
}

struct CStage {
    CStage()
        : document("/doc#1"), content("/view#1/content"), control("/view#1/content/control"), view(GetParts()) {
        // The view gets the same 1000 by 800 that DrawBare uses for its buffers, so both have
        // equally many pixels to fill.
        view.SetRectValue(0x64, 0, kWidth, kHeight, 0);
        document.AddReference(control, "shown");
    }
    // The stages that main makes one after another use the same paths, so each removes its items
    // before the next is made. This body runs before the members are destroyed, so the view object
    // still exists here.
    ~CStage() {
        CStoreItem("/view#1").Delete();
        document.Delete();
    }
    // Called while the constructor is still at work, so it may read only members that are made
    // before view.
    CStoreViewBase::CParts GetParts() const {
        CStoreViewBase::CParts parts;
        parts.contentItem = content.GetObject();
        parts.controlItem = control.GetObject();
        return parts;
    }
    double DrawAll(int rounds = 5) {
        return Measure(rounds, [&] {
            view.Invalidate();
            view.Draw();
        });
    }
    // The longest frame of a turn, after the first ones have found out how much fits into their time.
    double DrawTurning() {
        CViewCamera camera;
        view.GetCamera(&camera);
        // Each frame turns this first offset anew instead of the last one, so rounding errors do
        // not add up. At 0.05 radians a frame, the last of the 60 stands at 2.95, nearly half a
        // turn.
        const CVector3 back = camera.eye - camera.target;
        view.SetMoving(true);
        double longest = 0;
        for (int frame = 0; frame < 60; ++frame) {
            camera.eye = camera.target +
                         CMatrix4::FromRotation({0, 0, 1}, float(frame) * 0.05f).TransformDirection(back);
            view.SetCamera(camera);
            const double time = Measure(1, [&] { view.Draw(); });
            if (frame >= 5)
                longest = std::max(longest, time);
        }
        // Later frames must be measured as still ones again.
        view.SetMoving(false);
        return longest;
    }

    // The order matters: members are made in the order of their declaration, and view is built
    // from content and control.
    CStoreItem document, content, control;
    CStoreViewBase view;
};

// The same triangles, in one call, three vertices each.
double DrawBare(const CStage& stage, const std::vector<std::pair<CMeshPointer, CMatrix4>>& meshes) {
    struct CVertex {
        float position[3], normal[3];
    };
    // The projection of the view's present camera, so the camera must be set before DrawBare is
    // called.
    const CProjection& projection = const_cast<CStoreViewBase&>(stage.view).GetProjection();
    std::vector<CVertex> vertices;
    for (const auto& [mesh, matrix] : meshes)
        for (const uint32_t index : mesh->indices) {
            // The points are moved by the matrix here, so OpenGL needs no model matrix. The normal
            // is only scaled, 32767 becoming 1, and not turned; that is enough for the matrices
            // passed in, which are the identity and translations.
            const CMeshVertex& from = mesh->vertices[index];
            const CVector3 point = matrix.TransformPoint({from.position[0], from.position[1], from.position[2]});
            vertices.push_back({{point.x, point.y, point.z},
                                {from.normal[0] / 32767.0f, from.normal[1] / 32767.0f, from.normal[2] / 32767.0f}});
        }
    // The new context shares nothing with others. The one that was current is remembered, because
    // the view goes on drawing after this method.
    const EGLContext before = eglGetCurrentContext(), context = CreateEglContext(EGL_NO_CONTEXT);
    // Without a surface there is no default framebuffer to draw into, hence the framebuffer object
    // with its own colour and depth buffers.
    eglMakeCurrent(GetEglDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, context);
    GLuint framebuffer = 0, buffers[2], data = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glGenRenderbuffers(2, buffers);
    const GLenum formats[2] = {GL_RGBA8, GL_DEPTH24_STENCIL8}, places[2] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    for (int number = 0; number < 2; ++number) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffers[number]);
        glRenderbufferStorage(GL_RENDERBUFFER, formats[number], kWidth, kHeight);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, places[number], GL_RENDERBUFFER, buffers[number]);
    }
    glViewport(0, 0, kWidth, kHeight);
    glEnable(GL_DEPTH_TEST);
    const GLuint program = glCreateProgram();
    // The light direction has length 1, as 0.36² + 0.48² + 0.8² = 1, so the brightness runs from
    // 0.3 to 0.9. Taking the absolute value lights both sides of a triangle alike.
    const char* const texts[2] = {
        "#version 120\nvarying vec3 n;void main(){n=gl_NormalMatrix*gl_Normal;gl_Position=ftransform();}",
        "#version 120\nvarying vec3 n;void main(){vec3 m=normalize(n);float a=abs(dot(m,vec3(-0.36,0.48,0.8)));"
        "gl_FragColor=vec4(vec3(0.3+0.6*a),1.0);}"};
    for (int number = 0; number < 2; ++number) {
        const GLuint shader = glCreateShader(number ? GL_FRAGMENT_SHADER : GL_VERTEX_SHADER);
        glShaderSource(shader, 1, &texts[number], nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    glUseProgram(program);
    glMatrixMode(GL_PROJECTION);
    glLoadMatrixf(projection.clip);
    glGenBuffers(1, &data);
    glBindBuffer(GL_ARRAY_BUFFER, data);
    // The vertices are handed over before the clock starts, so the time holds the drawing but not
    // the gathering of the data.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(CVertex)), vertices.data(), GL_STATIC_DRAW);
    glVertexPointer(3, GL_FLOAT, sizeof(CVertex), nullptr);
    // The normal follows three floats of 4 bytes, so it starts at byte 12.
    glNormalPointer(GL_FLOAT, sizeof(CVertex), reinterpret_cast<void*>(12));
    glEnableClientState(GL_VERTEX_ARRAY);
    glEnableClientState(GL_NORMAL_ARRAY);
    const double time = Measure(5, [&] {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glDrawArrays(GL_TRIANGLES, 0, GLsizei(vertices.size()));
        // Waits until the picture is done; without it the clock could stop when the commands are
        // merely queued.
        glFinish();
    });
    eglMakeCurrent(GetEglDisplay(), EGL_NO_SURFACE, EGL_NO_SURFACE, before);
    // Buffers, program and framebuffer belong to this unshared context and go with it, so they are
    // not deleted one by one.
    eglDestroyContext(GetEglDisplay(), context);
    return time;
}

// From the moment a person does something to the end of the frame, at worst, for frames that are stopped at many places.
double StopFrames(CStoreViewBase& view, const std::function<void()>& draw, double length) {
    struct CStopper {
        CStoreViewBase& view;
        std::chrono::steady_clock::time_point when;
    } stopper{view, {}};
    // The callback has no captures and gets its state through the pointer. That state is a local
    // variable, so the callback must be taken out again before this method returns.
    view.SetInterruptCallback(
        [](void* argument) {
            const auto& stopper = *static_cast<CStopper*>(argument);
            if (std::chrono::steady_clock::now() >= stopper.when)
                stopper.view.AbortDrawing();
        },
        &stopper);
    double longest = 0;
    for (int part = 1; part < 20; ++part) {
        // The 19 deadlines lie evenly from 5 to 95 percent of length: with 100 ms, part 5 stops
        // the frame after 25 ms.
        stopper.when = std::chrono::steady_clock::now() +
                       std::chrono::microseconds(static_cast<long>(length * 1000 * part / 20));
        draw();
        // Counts from the deadline, not from the start of the frame. A frame that ends before its
        // deadline gives a negative time, which the maximum leaves out because longest starts at
        // 0.
        longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() -
                                                                              stopper.when).count());
    }
    view.SetInterruptCallback(nullptr, nullptr);
    return longest;
}

void BenchLarge(size_t triangles) {
    CStage stage;
    const CMeshPointer mesh = MakeBall(triangles, 50);
    stage.document.AddMesh(mesh);
    stage.view.FitCamera();
    // Timed apart from the later frames, as the first one may also have to prepare the mesh.
    const double first = Measure(1, [&] { stage.view.Draw(); });
    const double full = stage.DrawAll(), bare = DrawBare(stage, {{mesh, CMatrix4()}});
    // Each frame is invalidated so that there is a whole one to stop. Only 80 percent of the full
    // time is used, to keep the deadlines inside the frame: a full frame of 100 ms is stopped
    // between 4 and 76 ms.
    const double stopped = StopFrames(stage.view, [&] {
        stage.view.Invalidate();
        stage.view.Draw();
    }, full * 0.8);
    // The last stopped frame may have left the picture unfinished, so it is completed before
    // Refine is timed.
    stage.view.Draw();
    const double smooth = Measure(1, [&] { stage.view.Refine(); });
    // A small thing in front of the large one.
    const CStoreItem part = stage.document.AddChild("part#1");
    part.AddMesh(MakeBall(100, 1));
    CNodeTransform transform;
    part.GetTransform(&transform);
    // The bumps of the ball reach to 52 at most, and the part has a radius of about 1, so at 60
    // the two do not touch.
    transform.Translate({0, 0, 60});
    // Draws the new part once, so that the rounds below pay for the change of colour alone.
    stage.view.Draw();
    CNodeStyle style;
    part.GetStyle(&style);
    int next = 0;
    const double one = Measure(10, [&] {
        // The green value grows with each round, from 0.05 to 0.5, so no round sets a colour that
        // is already there.
        style.SetColour(1, float(++next) / 20, 0);
        stage.view.Draw();
    });
    const double moving = stage.DrawTurning();
    std::shared_ptr<const CPickTree> tree;
    const double made = Measure(1, [&] { tree = CPickTree::Get(mesh); });
    std::vector<CPickHit> hits;
    CPickFilter filter;
    filter.isNearestOnly = true;
    // One pick goes ahead untimed, so that work done only once does not fall into the average.
    stage.view.PickPoint(0, 0, filter, &hits);
    constexpr int kPicks = 10000;
    int found = 0;
    const double picks = Measure(3, [&] {
        // Set back in each round, so the share of hits comes from the last round and not from
        // three added up.
        found = 0;
        for (int pick = 0; pick < kPicks; ++pick) {
            // A grid of 100 by 100 points from -1 to 0.98: pick 250 lies at x = 50 / 50 - 1 = 0
            // and y = 2 / 50 - 1 = -0.96. The division pick / 100 must stay one of integers to
            // give the row.
            stage.view.PickPoint(float(pick % 100) / 50 - 1, float(pick / 100) / 50 - 1, filter, &hits);
            found += !hits.empty();
        }
    });
    std::printf("%zu triangles\n", mesh->GetTriangleCount());
    std::printf("  full frame %.0f ms, bare program %.0f ms: %.0f%%   (first frame %.0f ms)\n", full, bare,
                full / bare * 100, first);
    std::printf("  input ends a frame after %.0f ms at most   (goal: 10); a smooth one takes %.0f ms\n", stopped, smooth);
    std::printf("  a small item before it changed: %.1f ms   (goal: below 5)\n", one);
    std::printf("  longest moving frame %.0f ms   (goal: below 50)\n", moving);
    std::printf("  pick %.4f ms on average, %d%% hits   (goal: below 0.05); tree %.1f MB, waited %.0f ms\n",
                picks / kPicks, found * 100 / kPicks, double(tree->GetByteSize()) / (1 << 20), made);
}

void BenchItems() {
    CStage stage;
    std::vector<CMeshPointer> meshes;
    // Made before the clock starts. After rounding, the meshes have from 36 to 256 triangles, and
    // their radius of at most 0.416 keeps neighbours apart on a grid with steps of 1.
    for (int number = 0; number < 100; ++number)
        meshes.push_back(MakeBall(60 + size_t(number) * 2, 0.4f));
    std::vector<std::pair<CMeshPointer, CMatrix4>> all;
    std::vector<CStoreItem> items;
    const double made = Measure(1, [&] {
        std::vector<CStoreItem> definitions;
        const CStoreItem list = stage.document.GetChild("content/items/list"), kept = stage.document.GetChild("definitions");
        CDisplayState state;
        kept.GetDisplayState(&state);
        state.Set(STATE_HIDDEN);
        CNodeFlags flags;
        kept.GetNodeFlags(&flags);
        flags.Add(FLAG_EXCLUDED);
        for (int number = 0; number < 100; ++number) {
            definitions.push_back(kept.AddChild(CombineWithKeyText("definition#", number + 1)));
            definitions.back().AddMesh(meshes[number]);
        }
        for (int number = 0; number < 10000; ++number) {
            items.push_back(list.AddChild(CombineWithKeyText("part#", number + 1)));
            // Each layer holds 22 * 22 = 484 items, so 10000 fill 20 layers and part of another.
            // Item 1000 stands at (10, 1, 2).
            const CMatrix4 matrix = CMatrix4::FromTranslation(
                {float(number % 22), float(number / 22 % 22), float(number / 484)});
            CNodeTransform transform;
            items.back().GetTransform(&transform);
            transform.SetMatrix(matrix);
            // As 7 and 100 have no common factor, 100 items in a row use all 100 definitions once,
            // and neighbours get different shapes.
            definitions[number * 7 % 100].AddReference(items.back(), "shape#1");
            // The same choice of mesh and the same matrix go to DrawBare, so this line must keep
            // step with the one above.
            all.emplace_back(meshes[number * 7 % 100], matrix);
        }
    });
    stage.view.FitCamera();
    const double first = Measure(1, [&] { stage.view.Draw(); });
    const double full = stage.DrawAll(), bare = DrawBare(stage, all);
    const double moving = stage.DrawTurning();
    // Brings the picture up to date after the turn, so that the next measurement holds one changed
    // item only.
    stage.view.Draw();

    const CStoreItem look("/looks/bench#1");
    CNodeStyle style;
    look.GetStyle(&style);
    style.SetColour(1, 0.5f, 0);
    int next = 0;
    const double one = Measure(20, [&] {
        // Each round takes an item that has no link yet, from 9000 to 9019; linking the same one
        // again might change nothing.
        items[9000 + next++].AddLink(look);
        stage.view.Draw();
    });
    const double select = Measure(1, [&] {
        for (const CStoreItem& item : items)
            item.AddLink(look);
        stage.view.Draw();
    });
    // Depends on the step before, which linked all items: here all the links are taken away again
    // and the picture is drawn without them.
    const double clear = Measure(1, [&] {
        for (const CStoreItem& item : items)
            item.ClearContent(CStoreItem::EContent::Links);
        stage.view.Draw();
    });
    std::vector<CPickHit> hits;
    const double pick = Measure(5, [&] {
        // Covers the view with 25 rows of 40 points; the time is that of all 1000 together and is
        // divided when printed.
        for (int number = 0; number < 1000; ++number)
            stage.view.PickPoint(float(number % 40) / 20 - 1, float(number / 40) / 13 - 1, {}, &hits);
    });
    std::printf("10,000 items\n  made in %.0f ms, first drawn in %.0f ms, all selected in %.0f ms, cleared in %.0f ms   "
                "(goal: below 1000 each)\n", made, first, select, clear);
    // The allowance is a fifth more than the bare time plus 20 ms: a bare 50 ms allows 80 ms.
    std::printf("  full frame %.1f ms, one call %.1f ms: allowed %.1f ms\n", full, bare, bare * 1.2 + 20);
    std::printf("  longest moving frame %.0f ms   (goal: below 50)\n", moving);
    std::printf("  one item changed: %.1f ms   (goal: below 5)\n  pick %.4f ms\n", one, pick / 1000);
}

}  // namespace

// Each bench destroys its stage before the next begins, so two scenes never exist at once. Both
// large counts fit the grid of MakeBall exactly, with 500 and 1100 rows.
int main() {
    PrepareMemory();
    BenchItems();
    BenchLarge(1000000);
    BenchLarge(4840000);
}
