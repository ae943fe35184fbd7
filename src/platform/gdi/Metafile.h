// Recordings: the form of a device context that keeps what is drawn, and what it becomes when it is closed.
#pragma once

#include <mutex>

#include "platform/gdi/DeviceContext.h"

class CRecordingContext : public CDeviceContext {
public:
    // device: whose resolution counts. frame: in 0.01 mm; null for what is drawn.
    CRecordingContext(const CDeviceTraits& device, const RECT* frame);
    ~CRecordingContext() override;

    int GetCaps(int index) const override { return m_device.GetCaps(index); }
    bool IsExact() const override { return true; }
    double GetPixelSize() const override { return 1; }
    // Everything that was drawn so far.
    cairo_surface_t* FinishRecording();
    const std::optional<RECT>& GetFrame() const { return m_frame; }

protected:
    cairo_surface_t* GetSurface() override { return m_recording; }

private:
    const CDeviceTraits m_device;
    const std::optional<RECT> m_frame;
    cairo_surface_t* const m_recording;
};

// Never changes once it is made; several threads may play it.
class CMetafile : public CGdiObject {
public:
    static constexpr EKind kKind = EKind::Metafile;
    explicit CMetafile(CRecordingContext& context);
    ~CMetafile() override;

    const ENHMETAHEADER& GetHeader() const { return m_header; }
    // The frame fills the rectangle, which is in the target's pixels.
    void Play(CDeviceContext& target, const RECT& rect) const;

private:
    void PlayOnPixels(cairo_t* cairo, const RECT& device) const;

    cairo_surface_t* const m_recording;
    ENHMETAHEADER m_header{};
    double m_left = 0, m_top = 0, m_width = 1, m_height = 1;  // the frame in recorded pixels
    mutable std::mutex m_lock;                                // cairo builds an index while it plays
};
