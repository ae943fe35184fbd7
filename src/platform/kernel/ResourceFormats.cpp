/*
 * Turns dialogs, menus, accelerators, toolbars and pictures into bytes and back. The Write
 * functions append fields to a CWriter; the Read functions go through ReadResource, which finds
 * the bytes and hands a CReader to a lambda. Fields carry no names or tags, so order and width
 * must be the same on both sides. The reader remembers a short input, which lets the lambdas read
 * on without testing each field.
 */
#include "platform/kernel/ResourceFormats.h"

#include <cstring>

#include "platform/kernel/Resources.h"
#include "platform/kernel/Utf8.h"

namespace {

// Collects the bytes of one resource. Each call returns the writer, so that fields can be chained
// in the order of the file.
class CWriter {
public:
    template <class T>
    CWriter& Number(T value) {
        // The width in the file is that of T. Where a caller names no type, changing the type of a
        // member changes the format.
        m_out.append(reinterpret_cast<const char*>(&value), sizeof(value));
        return *this;
    }
    // The length comes first, as 32 bits. For Text it counts UTF-8 bytes, not characters: Hi takes
    // 4 + 2 bytes.
    CWriter& Bytes(const std::string& bytes) {
        Number(static_cast<uint32_t>(bytes.size()));
        m_out += bytes;
        return *this;
    }
    CWriter& Text(const std::wstring& text) { return Bytes(ToUtf8(text)); }
    std::string Take() { return std::move(m_out); }

private:
    std::string m_out;
};

// Answers zeros and empty texts behind the end, and remembers that it did.
class CReader {
public:
    // Refers to the caller's bytes without copying them, so they must outlive the reader.
    CReader(const BYTE* data, size_t size) : m_at(data), m_end(data + size) {}

    template <class T>
    T Number() {
        T value{};
        // Compares with what is left instead of moving the pointer first, which could carry it
        // beyond the end. On failure the reader jumps to the end, so loops over HasMore stop.
        if (static_cast<size_t>(m_end - m_at) < sizeof(value)) {
            m_failed = true;
            m_at = m_end;
            return value;
        }
        // Copied because fields follow texts of any length and need not be aligned.
        std::memcpy(&value, m_at, sizeof(value));
        m_at += sizeof(value);
        return value;
    }
    std::string Bytes() { return Bytes(Number<uint32_t>()); }
    std::string Bytes(uint32_t size) {
        // Unlike Number, a failure here leaves the place where it is, so later numbers may still
        // find bytes. IsGood is what tells that the result is of no use.
        if (static_cast<size_t>(m_end - m_at) < size) {
            m_failed = true;
            return {};
        }
        const std::string bytes(reinterpret_cast<const char*>(m_at), size);
        m_at += size;
        return bytes;
    }
    std::wstring Text() { return FromUtf8(Bytes()); }
    bool IsGood() const { return !m_failed; }
    bool HasMore() const { return m_at < m_end; }

private:
    const BYTE *m_at, *m_end;
    bool m_failed = false;
};

// Writes the menu itself, then its items in the same form, each with its own items behind it. The
// count has 16 bits, so a menu holds at most 65535 items.
void WriteMenu(const CMenuTemplate& menu, CWriter& out) {
    out.Text(menu.text).Number(menu.id).Number(menu.flags).Number(static_cast<uint16_t>(menu.items.size()));
    for (const CMenuTemplate& item : menu.items)
        WriteMenu(item, out);
}

bool ReadMenu(CReader& in, CMenuTemplate* menu, int depth) {
    menu->text = in.Text();
    menu->id = in.Number<int32_t>();
    menu->flags = in.Number<UINT>();
    const auto count = in.Number<uint16_t>();
    // The depth limit keeps damaged data from exhausting the stack: a menu at depth 17 may still
    // be read, but not have items. The test of IsGood ends the loop early when the count promises
    // more than there is.
    for (int i = 0; i < count && in.IsGood(); ++i)
        if (depth > 16 || !ReadMenu(in, &menu->items.emplace_back(), depth + 1))
            return false;
    return in.IsGood();
}

// The id is a number carried in a pointer, as MAKEINTRESOURCEW makes it. The lambda answers for
// the content, IsGood for the length; both must hold. Bytes left over at the end are not an error.
template <class Read>
bool ReadResource(HMODULE module, LPCWSTR id, LPCWSTR type, const Read& read) {
    const BYTE* data;
    size_t size;
    if (!GetResourceBytes(module, static_cast<unsigned>(reinterpret_cast<uintptr_t>(id)), type, &data, &size))
        return false;
    CReader in(data, size);
    return read(in) && in.IsGood();
}

// PNG stores its numbers with the highest byte first: 00 00 01 00 is 256. Bytes beyond the end
// count as zero.
uint32_t ReadBigEndian(const std::string& bytes, size_t at) {
    uint32_t value = 0;
    for (size_t i = 0; i < 4; ++i)
        value = value << 8 | (at + i < bytes.size() ? static_cast<unsigned char>(bytes[at + i]) : 0);
    return value;
}

}  // namespace

std::string WriteDialogTemplate(const CDialogTemplate& dialog) {
    CWriter out;
    out.Text(dialog.title).Text(dialog.className).Text(dialog.fontFace).Number<int32_t>(dialog.fontSize);
    out.Number(dialog.menu).Number(dialog.style).Number(dialog.exStyle);
    // Places and sizes are kept in 16 bits with a sign, so they must lie between -32768 and 32767.
    out.Number<int16_t>(dialog.x).Number<int16_t>(dialog.y).Number<int16_t>(dialog.width).Number<int16_t>(dialog.height);
    out.Number(static_cast<uint16_t>(dialog.items.size()));
    for (const CDialogItemTemplate& item : dialog.items) {
        out.Text(item.className).Text(item.text).Number(item.id).Number(item.picture);
        out.Number(item.style).Number(item.exStyle);
        out.Number<int16_t>(item.x).Number<int16_t>(item.y).Number<int16_t>(item.width).Number<int16_t>(item.height);
    }
    return out.Take();
}

bool ReadDialogTemplate(HMODULE module, LPCWSTR id, CDialogTemplate* dialog) {
    *dialog = {};
    // A failed read can leave the dialog partly filled; the contents count only when the answer is
    // true.
    return ReadResource(module, id, RT_DIALOG, [&](CReader& in) {
        dialog->title = in.Text();
        dialog->className = in.Text();
        dialog->fontFace = in.Text();
        dialog->fontSize = in.Number<int32_t>();
        dialog->menu = in.Number<int32_t>();
        dialog->style = in.Number<DWORD>();
        dialog->exStyle = in.Number<DWORD>();
        // Serves the dialog and its items alike, since both keep the four numbers in the same
        // order.
        const auto place = [&](auto& record) {
            record.x = in.Number<int16_t>();
            record.y = in.Number<int16_t>();
            record.width = in.Number<int16_t>();
            record.height = in.Number<int16_t>();
        };
        place(*dialog);
        const auto count = in.Number<uint16_t>();
        for (int i = 0; i < count && in.IsGood(); ++i) {
            CDialogItemTemplate& item = dialog->items.emplace_back();
            item.className = in.Text();
            item.text = in.Text();
            item.id = in.Number<int32_t>();
            item.picture = in.Number<int32_t>();
            item.style = in.Number<DWORD>();
            item.exStyle = in.Number<DWORD>();
            place(item);
        }
        // A short input is still caught, as ReadResource asks IsGood afterwards.
        return true;
    });
}

std::string WriteMenuTemplate(const CMenuTemplate& menu) {
    CWriter out;
    WriteMenu(menu, out);
    return out.Take();
}

bool ReadMenuTemplate(HMODULE module, LPCWSTR id, CMenuTemplate* menu) {
    *menu = {};
    return ReadResource(module, id, RT_MENU, [&](CReader& in) { return ReadMenu(in, menu, 0); });
}

std::string WriteAccelerators(const std::vector<ACCEL>& accelerators) {
    CWriter out;
    // No count is written. An entry takes three 16-bit words, so three accelerators make 18 bytes,
    // and the reader goes on to the end.
    for (const ACCEL& accelerator : accelerators)
        out.Number<uint16_t>(accelerator.fVirt).Number(accelerator.key).Number(accelerator.cmd);
    return out.Take();
}

bool ReadAccelerators(HMODULE module, LPCWSTR id, std::vector<ACCEL>* accelerators) {
    accelerators->clear();
    return ReadResource(module, id, RT_ACCELERATOR, [&](CReader& in) {
        // An empty resource is a valid empty list. A remainder shorter than six bytes makes the
        // whole read fail.
        while (in.HasMore() && in.IsGood()) {
            const auto flags = static_cast<BYTE>(in.Number<uint16_t>());
            const auto key = in.Number<WORD>();
            accelerators->push_back({flags, key, in.Number<WORD>()});
        }
        return true;
    });
}

std::string WriteToolbarTemplate(const CToolbarTemplate& toolbar) {
    CWriter out;
    // The leading 1 is the version that ReadToolbarTemplate insists on. Four words come before the
    // commands, so two commands make 8 + 4 = 12 bytes.
    out.Number<uint16_t>(1).Number<uint16_t>(static_cast<uint16_t>(toolbar.width));
    out.Number(static_cast<uint16_t>(toolbar.height)).Number(static_cast<uint16_t>(toolbar.commands.size()));
    for (const WORD command : toolbar.commands)
        out.Number(command);
    return out.Take();
}

bool ReadToolbarTemplate(HMODULE module, LPCWSTR id, CToolbarTemplate* toolbar) {
    *toolbar = {};
    return ReadResource(module, id, RT_TOOLBAR, [&](CReader& in) {
        if (in.Number<uint16_t>() != 1)
            return false;
        toolbar->width = in.Number<uint16_t>();
        toolbar->height = in.Number<uint16_t>();
        const auto count = in.Number<uint16_t>();
        for (int i = 0; i < count && in.IsGood(); ++i)
            toolbar->commands.push_back(in.Number<WORD>());
        return true;
    });
}

// Each image: a bitmap header that says "PNG inside", then the file. The hot spot stands in its resolution fields.
std::string WritePicture(const CPictureTemplate& picture) {
    CWriter out;
    std::string all;
    for (const std::string& image : picture.images) {
        // In a PNG file the width stands at byte 16 and the height at byte 20, behind the
        // signature and the start of the first chunk. The fields written here add up to the 40
        // bytes that the first one states.
        out.Number<uint32_t>(40).Number(ReadBigEndian(image, 16)).Number(ReadBigEndian(image, 20));
        out.Number<uint16_t>(1).Number<uint16_t>(32).Number<uint32_t>(5).Number(static_cast<uint32_t>(image.size()));
        out.Number<int32_t>(picture.hotX).Number<int32_t>(picture.hotY).Number<uint32_t>(0).Number<uint32_t>(0);
        all += out.Take() + image;
        // Take has moved the text out, so the next image starts with a fresh writer.
        out = CWriter();
    }
    return all;
}

bool ReadPicture(HMODULE module, LPCWSTR id, LPCWSTR type, CPictureTemplate* picture) {
    *picture = {};
    return ReadResource(module, id, type, [&](CReader& in) {
        while (in.HasMore()) {
            // The header as ten 32-bit words. The two 16-bit fields share word 3, which puts the
            // format mark in word 4, the length of the image in word 5 and the hot spot in words 6
            // and 7.
            uint32_t header[10];
            for (uint32_t& word : header)
                word = in.Number<uint32_t>();
            if (!in.IsGood() || header[0] != 40 || header[4] != 5)
                return false;
            // WritePicture gives all images the same hot spot; if they differ, the last one
            // counts.
            picture->hotX = static_cast<int32_t>(header[6]);
            picture->hotY = static_cast<int32_t>(header[7]);
            picture->images.push_back(in.Bytes(header[5]));
        }
        // A resource without an image counts as a failure.
        return !picture->images.empty();
    });
}
