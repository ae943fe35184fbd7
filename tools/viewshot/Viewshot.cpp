// viewshot [--quick | --window] FILE OUT.png [WIDTH HEIGHT]: a picture of a model. A quick one has one sample a pixel, as
// the first picture in a window; the last way shows it in one.
#include <cairo.h>
#include <sys/resource.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "libs/conversion/Importer.h"
#include "libs/display/StoreViewBase.h"
#include "libs/foundation/Memory.h"
#include "libs/store/DocumentFile.h"
#include "libs/store/StoreItem.h"
#include "platform/user/User.h"

namespace {

// WS_POPUP leaves out border and title bar, so the area to draw in is the full width by height.
HWND OpenWindow(int width, int height) {
    WNDCLASSEXW entry{};
    entry.cbSize = sizeof entry;
    entry.style = CS_OWNDC;
    entry.lpfnWndProc = DefWindowProcW;
    entry.lpszClassName = L"Viewshot";
    RegisterClassExW(&entry);
    return CreateWindowExW(0, L"Viewshot", L"viewshot", WS_POPUP | WS_VISIBLE, 0, 0, width, height, nullptr, nullptr,
                           nullptr, nullptr);
}

}  // namespace

int main(int count, char** arguments) {
    PrepareMemory();
    const bool hasWindow = count > 1 && std::strcmp(arguments[1], "--window") == 0;
    // A window implies a quick picture, so --window also skips the refining below.
    const bool isQuick = hasWindow || (count > 1 && std::strcmp(arguments[1], "--quick") == 0);
    // Drops the option by counting the bool as 0 or 1, so that FILE is arguments[1] either way:
    // "--quick a b 640 480" goes from a count of 6 to 5.
    count -= isQuick;
    arguments += isQuick;
    if (count != 3 && count != 5) {
        std::fprintf(stderr, "usage: viewshot [--quick | --window] FILE OUT.png [WIDTH HEIGHT]\n");
        return 2;
    }
    const int width = count == 5 ? std::atoi(arguments[3]) : 1000, height = count == 5 ? std::atoi(arguments[4]) : 800;
    const auto start = std::chrono::steady_clock::now();
    // Times are counted from start, not from the last report. The memory is the peak so far, which
    // the system gives in kilobytes, so it can't fall from one report to the next.
    const auto report = [&](const char* what) {
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        std::printf("%-12s after %5.0f ms, with %ld MB at most\n", what, time.count(), usage.ru_maxrss / 1024);
    };

    const CStoreItem document("/doc#1"), content("/view#1/content"), control("/view#1/content/control");
    CStoreViewBase::CParts parts;
    parts.viewItem = CStoreItem("/view#1").GetObject();
    parts.contentItem = content.GetObject();
    parts.controlItem = control.GetObject();
    parts.modelItem = document.GetObject();
    if (hasWindow)
        parts.window = OpenWindow(width, height);
    // The view has to be set up and started before the import, because the preview callback draws
    // with it while the file is still being read.
    CStoreViewBase view(parts);
    view.SetRectValue(0x64, 0, float(width), float(height), 0);
    view.Start();
    CTextString message;
    CImportOptions options;
    CStoreItem preview;
    // Runs inside ImportModel, so a document file, which is read without these options, gets no
    // preview. The item is kept outside the lambda for its removal after reading.
    options.preview = [&](CMeshPointer mesh, char up) {
        preview = control.AddChild("preview");
        preview.AddMesh(std::move(mesh));
        CNodeTransform transform;
        preview.GetTransform(&transform);
        if (up == 'z')
            transform.Rotate({1, 0, 0}, -90);
        view.FitCamera();
        view.Draw();
        report("preview");
    };
    const bool isRead = IsDocumentFile(arguments[1]) ? ReadDocumentFile(arguments[1], document, nullptr, &message)
                                                  : ImportModel(arguments[1], document, options, &message);
    // The preview goes before the model is linked under the same control item, or both would be
    // there for the final picture.
    preview.Delete();
    if (!isRead) {
        std::fprintf(stderr, "%s\n", message.GetNarrowText());
        return 1;
    }
    report("read");
    document.AddReference(control, "shown");
    // Fits again, as the camera may still be set for the preview's mesh.
    view.FitCamera();
    view.Draw();
    report("drawn");
    std::printf("%d triangles in %.0f ms\n", view.GetStatistics().triangles, double(view.GetStatistics().seconds * 1000));
    if (!isQuick) {
        view.Refine();
        report("smooth");
    }
    std::vector<uint32_t> pixels;
    if (!view.ReadPixels(&pixels)) {
        std::fprintf(stderr, "There is no picture.\n");
        return 1;
    }
    // The surface borrows the vector's memory, so pixels must outlive it. A row is width * 4
    // bytes, one uint32_t a pixel, and RGB24 ignores the top byte, so the PNG has no transparency.
    cairo_surface_t* surface = cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                                                   CAIRO_FORMAT_RGB24, width, height, width * 4);
    // A surface that couldn't be created reports its error here too, so this one status covers
    // both steps.
    const cairo_status_t status = cairo_surface_write_to_png(surface, arguments[2]);
    cairo_surface_destroy(surface);
    return status == CAIRO_STATUS_SUCCESS ? 0 : 1;
}
