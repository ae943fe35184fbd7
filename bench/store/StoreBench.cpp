// How long documents take to be saved and opened, beside copying the same bytes into a file and back.
#include <chrono>
#include <cmath>
#include <cstdio>

#include "libs/foundation/Memory.h"
#include "libs/geometry/MeshNormals.h"
#include "libs/store/ContainerStore.h"
#include "libs/store/DocumentFile.h"
#include "libs/store/ModelWriter.h"
#include "platform/kernel/Files.h"

namespace {

// The answer is in milliseconds with fractions. The steady clock is not moved by changes to the
// system time, and whatever runs inside the call counts, printing an error too.
template <class What>
double Measure(const What& what) {
    const auto start = std::chrono::steady_clock::now();
    what();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Builds a wavy grid of side by side points with two triangles for each cell: 708 points a side
// give 707 * 707 * 2 = 999,698 triangles. The side must be at least 1, as side - 1 is unsigned and
// would wrap at 0.
CMeshPointer MakeHills(uint32_t side) {
    CPageArray<float> points(size_t(side) * side * 3);
    CPageArray<uint32_t> indices(size_t(side - 1) * (side - 1) * 6);
    uint32_t* next = indices.data();
    for (uint32_t y = 0; y < side; ++y)
        for (uint32_t x = 0; x < side; ++x) {
            const uint32_t at = y * side + x;
            points[at * 3] = float(x);
            points[at * 3 + 1] = std::sin(float(x) * 0.05f) * std::cos(float(y) * 0.07f) * 20;
            points[at * 3 + 2] = float(y);
            // The last column and the last row begin no cell. Without this test the corners would
            // name points outside the grid, and next would run past the end of the indices.
            if (x + 1 < side && y + 1 < side)
                for (const uint32_t corner : {at, at + side, at + 1, at + 1, at + side, at + side + 1})
                    *next++ = corner;
        }
    return MakeMesh(std::move(points), std::move(indices));
}

void Bench(const char* name, const CStoreItem& main) {
    const CTextString path = L"/tmp/bench_store.vd2";
    std::vector<BYTE> model;
    CTextString message;
    const double written = Measure([&] { CModelWriter(main).Write(&model); });
    // Taken before the model is moved into the container below. The plain copy writes these bytes,
    // and the report needs their size.
    const std::string raw(model.begin(), model.end());
    std::string back;
    const double saved = Measure([&] {
        CContainerStore container;
        if (!container.BeginWrite(path) || !container.WriteStream(ENTRY_MODEL, std::move(model)) ||
            !container.Commit())
            std::printf("%s\n", container.GetError().GetNarrowText());
    });
    const CStoreItem copy = CStoreItem("/").AddChild("doc#1");
    const double opened = Measure([&] {
        if (!ReadDocumentFile(path, copy, nullptr, &message))
            std::printf("%s\n", message.GetNarrowText());
    });
    // Deleted outside the measured call, so that the time for opening holds no clearing up.
    copy.Delete();
    std::string file;
    // Must come before the plain copy, which writes to the same path. The size of the saved file
    // is all that is used of it.
    ReadWholeFile(path.GetString(), &file);
    const double copied = Measure([&] {
        WriteWholeFile(path.GetString(), raw);
        ReadWholeFile(path.GetString(), &back);
    });
    DeleteFileW(path.GetText());
    std::printf(
        "%s: stream of %.1f MB in %.0f ms, saved in %.0f ms as %.1f MB, opened in %.0f ms; a plain copy "
        "takes %.0f ms\n",
        name, double(raw.size()) / 1e6, written, saved, double(file.size()) / 1e6, opened, copied);
}

}  // namespace

int main() {
    PrepareMemory();
    for (const uint32_t side : {708u, 1556u}) {  // 1,000,000 and 4,840,000 triangles
        const CStoreItem main = CStoreItem("/").AddChild("doc#1");
        main.AddChild("body#1").AddMesh(MakeHills(side));
        Bench(side == 708 ? "1,000,000 triangles" : "4,840,000 triangles", main);
        main.Delete();
    }
    // Here one small mesh of 9 * 9 * 2 = 162 triangles is shared by 10,000 parts, so the work lies
    // in the items with their names, transforms and references, and hardly in geometry.
    const CStoreItem main = CStoreItem("/").AddChild("doc#1"), definition = main.AddChild("definition#1");
    definition.AddMesh(MakeHills(10));
    const CStoreItem list = main.GetChild("content/items/list");
    for (int number = 1; number <= 10000; ++number) {
        const CStoreItem part = list.AddChild(CombineWithKeyText("part#", number));
        CAttributeSet texts;
        part.GetAttributes(&texts);
        texts.SetValue(KEY_NAME, CombineWithKeyText("Part ", number));
        CNodeTransform transform;
        part.GetTransform(&transform);
        transform.Translate({float(number), 0, 0});
        definition.AddReference(part, "shape#1");
    }
    Bench("10,000 items", main);
    main.Delete();
    return 0;
}
