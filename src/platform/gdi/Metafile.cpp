/*
 * Records drawing on a cairo recording surface and plays it back scaled into a rectangle.
 * CreateEnhMetaFileW hands out a recording context that takes its measures from the reference
 * context or the screen; CloseEnhMetaFile removes that handle and turns the recording into a
 * CMetafile, whose constructor works out bounds and frame. Play stretches the frame over the
 * target rectangle. A target with pixels gets it in bands that are drawn enlarged and then
 * averaged by Reduce, any other target gets the recording itself as a cairo source.
 */
#include "platform/gdi/Metafile.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/gdi/Bitmap.h"

namespace {

constexpr double kPerInch = 2540;  // 0.01 mm
constexpr int kFiner = 4;          // on a screen letters get places between the pixels
constexpr int kBandPixels = 1 << 20;

// Without limits, cairo gets lost when it plays a drawing of more than a million pixels.
constexpr cairo_rectangle_t kLargest{-100000, -100000, 200000, 200000};

// A band that was drawn kFiner times as large in each direction.
void Reduce(const uint32_t* fine, int width, int height, uint32_t* out, size_t outStride) {
    const size_t stride = size_t(width) * kFiner;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Splitting the pixel leaves 16 bits for each byte's sum. Sixteen bytes add up to 4080
            // at most, so no sum runs into its neighbour.
            uint32_t even = 0, odd = 0;  // two bytes in each word
            for (int row = 0; row < kFiner; ++row)
                for (int column = 0; column < kFiner; ++column) {
                    const uint32_t pixel =
                        fine[(size_t(y) * kFiner + row) * stride + size_t(x) * kFiner + column];
                    even += pixel & 0xFF00FF;
                    odd += pixel >> 8 & 0xFF00FF;
                }
            static_assert(kFiner * kFiner == 16);
            // Adding 8 to each half before the division by 16 rounds to the nearest: a sum of 24
            // gives 32 >> 4 = 2. The mask removes the bits that the shift moves from the upper
            // half into the lower.
            out[y * outStride + x] = ((even + 0x80008) >> 4 & 0xFF00FF) | ((odd + 0x80008) >> 4 & 0xFF00FF)
                                                                              << 8;
        }
}

// 0.01 mm are coarse: what lies near a whole pixel was meant as one.
double ToRecordedPixels(LONG place, double unitsPerPixel) {
    // The tolerance is one unit of 0.01 mm. At 96 dots per inch a pixel is about 26.46 units: 2646
    // is 100.006 pixels and becomes 100, while 2650 is over four units off and stays near 100.16.
    const double pixels = place / unitsPerPixel, whole = std::round(pixels);
    return std::abs(pixels - whole) * unitsPerPixel <= 1 ? whole : pixels;
}

}  // namespace

CRecordingContext::CRecordingContext(const CDeviceTraits& device, const RECT* frame)
    : m_device(device),
      m_frame(frame ? std::optional(*frame) : std::nullopt),
      m_recording(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, &kLargest)) {}

CRecordingContext::~CRecordingContext() {
    DropCairo();
    cairo_surface_destroy(m_recording);
}

// What is still being joined has to reach the recording before anyone reads it. The surface
// remains the context's; whoever keeps it longer takes a reference, as CMetafile does.
cairo_surface_t* CRecordingContext::FinishRecording() {
    PaintJoined();
    return m_recording;
}

CMetafile::CMetafile(CRecordingContext& context)
    : CGdiObject(kKind), m_recording(cairo_surface_reference(context.FinishRecording())) {
    const double xUnits = kPerInch / context.GetCaps(LOGPIXELSX),
                 yUnits = kPerInch / context.GetCaps(LOGPIXELSY);
    double x, y, width, height;
    cairo_recording_surface_ink_extents(m_recording, &x, &y, &width, &height);
    // The limit of 1e9 keeps the value inside a LONG.
    const auto round = [](double value) {
        return static_cast<LONG>(std::lround(std::clamp<double>(value, -1e9, 1e9)));
    };
    // Rounded outwards so that no ink is lost: from 0.3 to 9.2 becomes 0 to 10.
    m_header.rclBounds = {round(std::floor(x)), round(std::floor(y)), round(std::ceil(x + width)),
                          round(std::ceil(y + height))};
    // A frame from the caller wins over the ink. Without one the inked area is converted: at 96
    // dots per inch, 100 pixels become 2646 units.
    m_header.rclFrame = context.GetFrame().value_or(RECT{
        round(x * xUnits), round(y * yUnits), round((x + width) * xUnits), round((y + height) * yUnits)});
    m_header.szlDevice = {context.GetCaps(HORZRES), context.GetCaps(VERTRES)};
    m_header.szlMillimeters = {context.GetCaps(HORZSIZE), context.GetCaps(VERTSIZE)};
    const RECT& edges = m_header.rclFrame;
    m_left = ToRecordedPixels(edges.left, xUnits);
    m_top = ToRecordedPixels(edges.top, yUnits);
    // Never below 1, because playing divides by these sizes and an empty recording has none.
    m_width = std::max(1.0, ToRecordedPixels(edges.right, xUnits) - m_left);
    m_height = std::max(1.0, ToRecordedPixels(edges.bottom, yUnits) - m_top);
}

CMetafile::~CMetafile() {
    cairo_surface_destroy(m_recording);
}

void CMetafile::Play(CDeviceContext& target, const RECT& rect) const {
    cairo_t* cairo = target.BeginCairo();
    if (!cairo || IsRectEmpty(&rect))
        return;
    {
        // The inner block ends the lock before Drawn is called. A message served there may play
        // this metafile again, which would wait for a lock that its own thread holds.
        const std::lock_guard lock(m_lock);
        cairo_save(cairo);
        if (target.GetPixels()) {
            // PlayOnPixels works in device pixels, so the context's own transformation must not
            // apply a second time.
            cairo_identity_matrix(cairo);
            PlayOnPixels(cairo, target.ToDevice(rect));
        } else {
            cairo_translate(cairo, rect.left, rect.top);
            cairo_scale(cairo, (rect.right - rect.left) / m_width, (rect.bottom - rect.top) / m_height);
            cairo_set_source_surface(cairo, m_recording, -m_left, -m_top);
            cairo_paint(cairo);
        }
        cairo_restore(cairo);
        cairo_set_source_rgb(cairo, 0, 0, 0);
    }
    target.Drawn(rect);  // may serve messages
}

void CMetafile::PlayOnPixels(cairo_t* cairo, const RECT& device) const {
    double x1, y1, x2, y2;
    // Only the visible part of the target is computed, which keeps a strongly enlarged picture
    // cheap when little of it shows.
    cairo_clip_extents(cairo, &x1, &y1, &x2, &y2);
    const RECT clip{static_cast<LONG>(std::floor(x1)), static_cast<LONG>(std::floor(y1)),
                    static_cast<LONG>(std::ceil(x2)), static_cast<LONG>(std::ceil(y2))};
    RECT part;
    if (!IntersectRect(&part, &clip, &device))
        return;
    const int width = part.right - part.left;
    // Limits the memory of a band: at width 1000 each row needs 16000 fine pixels, so a band has
    // 65 rows. Beyond a width of 65536 the division gives 0, hence at least one row.
    const int rows = std::max(1, kBandPixels / (width * kFiner * kFiner));
    std::vector<uint32_t> fine, band(size_t(width) * rows);
    for (int top = part.top; top < part.bottom; top += rows) {
        const int height = std::min(rows, part.bottom - top);
        // Cleared for each band, since the recording is painted over what is there and would mix
        // with the band before.
        fine.assign(size_t(width) * height * kFiner * kFiner, 0);
        cairo_surface_t* surface = CreateSharedSurface(
            {fine.data(), width * kFiner, height * kFiner, ptrdiff_t{width} * kFiner}, CAIRO_FORMAT_ARGB32);
        cairo_t* large = cairo_create(surface);
        // Cairo applies the last transformation first: the recording is stretched to the target's
        // size, moved to its place within the band, then enlarged by kFiner. The shift therefore
        // counts in target pixels.
        cairo_scale(large, kFiner, kFiner);
        cairo_translate(large, device.left - part.left, device.top - top);
        cairo_scale(large, (device.right - device.left) / m_width, (device.bottom - device.top) / m_height);
        cairo_set_source_surface(large, m_recording, -m_left, -m_top);
        cairo_paint(large);
        cairo_destroy(large);
        // Cairo may hold back drawing; the flush brings it into memory before Reduce reads it.
        cairo_surface_flush(surface);
        Reduce(fine.data(), width, height, band.data(), width);
        cairo_surface_destroy(surface);

        surface = CreateSharedSurface({band.data(), width, height, width}, CAIRO_FORMAT_ARGB32);
        cairo_set_source_surface(cairo, surface, part.left, top);
        cairo_rectangle(cairo, part.left, top, width, height);
        cairo_fill(cairo);
        // Replacing the source releases the band's surface. It is then finished, because the next
        // round writes to the same memory.
        cairo_set_source_rgb(cairo, 0, 0, 0);
        cairo_surface_finish(surface);
        cairo_surface_destroy(surface);
    }
}

HDC CreateEnhMetaFileW(HDC reference, LPCWSTR file, const RECT* frame, LPCWSTR) {
    const std::shared_ptr<CDeviceContext> context = FindContext(reference);
    // Recordings live in memory only, so a file name is refused. A null reference means the
    // screen, but one that is not a known context is an error.
    if (file || (reference && !context) || (frame && IsRectEmpty(frame)))
        return nullptr;
    const auto ask = [&](int index) { return context ? context->GetCaps(index) : GetScreenCaps(index); };
    const CDeviceTraits device{DT_METAFILE, ask(BITSPIXEL), ask(HORZRES), ask(VERTRES), ask(LOGPIXELSX)};
    return static_cast<HDC>(AddGdiObject(std::make_shared<CRecordingContext>(device, frame)));
}

HENHMETAFILE CloseEnhMetaFile(HDC dc) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    // Any other kind of context is left untouched and gives null.
    auto* recording = dynamic_cast<CRecordingContext*>(context.get());
    if (!recording)
        return nullptr;
    // The handle is gone from here on, but the local pointer keeps the recording alive until the
    // metafile has taken its reference.
    RemoveGdiObject(dc);
    return static_cast<HENHMETAFILE>(AddGdiObject(std::make_shared<CMetafile>(*recording)));
}

BOOL DeleteEnhMetaFile(HENHMETAFILE metafile) {
    // The lookup makes sure that a handle of another kind is not removed.
    return FindGdi<CMetafile>(metafile) && RemoveGdiObject(metafile);
}

HENHMETAFILE CopyEnhMetaFileW(HENHMETAFILE metafile, LPCWSTR file) {
    // A second handle of the same recording, which never changes.
    return file ? nullptr : static_cast<HENHMETAFILE>(AddGdiObject(FindGdi<CMetafile>(metafile)));
}

BOOL PlayEnhMetaFile(HDC dc, HENHMETAFILE metafile, const RECT* rect) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    const std::shared_ptr<CMetafile> found = FindGdi<CMetafile>(metafile);
    if (!context || !found || !rect)
        return FALSE;
    // An empty rectangle draws nothing, yet the answer is still TRUE.
    found->Play(*context, context->GetMapping().ToPixels(*rect));
    return TRUE;
}

UINT GetEnhMetaFileHeader(HENHMETAFILE metafile, UINT size, ENHMETAHEADER* header) {
    const std::shared_ptr<CMetafile> found = FindGdi<CMetafile>(metafile);
    // Without a header the call only asks for the size, and the size argument is ignored. A buffer
    // that is too small gets nothing and the answer is 0.
    if (!found || (header && size < sizeof(ENHMETAHEADER)))
        return 0;
    if (header)
        *header = found->GetHeader();
    return sizeof(ENHMETAHEADER);
}
