// A picture in memory, with colour and opacity for each pixel. The first row is the top one.
#pragma once

#include <vector>

#include "libs/foundation/TextString.h"

class CStoreImage {
public:
    CStoreImage() = default;
    // All pixels are clear. Without data when the size makes no sense.
    CStoreImage(int width, int height);

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }
    bool HasData() const { return !m_pixels.empty(); }
    const CTextString& GetName() const { return m_name; }
    void SetName(const CTextString& name) { m_name = name; }

    // Four bytes a pixel: red, green, blue, opacity; not multiplied.
    const BYTE* GetPixels() const { return m_pixels.data(); }
    BYTE* GetPixels() { return m_pixels.data(); }
    // opacity 0 is clear. Nothing outside.
    void SetPixel(int x, int y, COLORREF colour, BYTE opacity = 255);
    COLORREF GetPixel(int x, int y, BYTE* opacity = nullptr) const;
    void MakeClear(COLORREF colour);  // every pixel of that colour

    void Resize(int width, int height);
    // Any format that the system can read. False, and no data, when it cannot.
    bool Load(const CTextString& path);
    bool LoadFromMemory(const BYTE* bytes, size_t size);
    // PNG, or JPEG or BMP by the ending.
    bool Save(const CTextString& path) const;

private:
    int m_width = 0, m_height = 0;
    std::vector<BYTE> m_pixels;
    CTextString m_name;
};
