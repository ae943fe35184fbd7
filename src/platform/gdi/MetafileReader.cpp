// Recordings that other programs have stored: a row of records, each with a number, its size and its fields.
// They are played on a recording of our own. Nothing in them is trusted.
#include <algorithm>
#include <cmath>
#include <cstring>
#include <string>
#include <vector>

#include "platform/gdi/Metafile.h"

namespace {

constexpr uint32_t kSignature = 0x464D4520;  // " EMF"
// Set in an object number, this bit means the rest is an index for GetStockObject: 0x80000007 asks
// for stock object 7.
constexpr uint32_t kStockObject = 0x80000000;
// Bounds two things: the slots of the object table and the depth of states kept by SaveDC records.
constexpr size_t kMostObjects = 0x10000;
constexpr uint32_t kLongestText = 0x1000;
// With at most 4096 units of text, the advances add up to no more than 4096 * 65536 = 2^28, which
// fits an INT.
constexpr int kWidestLetter = 0x10000;

// The numbers of the records that are played; all others are passed over.
enum : uint32_t {
    kHeader = 1,
    kPolyBezier = 2,
    kPolygon = 3,
    kPolyline = 4,
    kPolylineTo = 6,
    kPolyPolyline = 7,
    kPolyPolygon = 8,
    kSetWindowExtent = 9,
    kSetWindowOrigin = 10,
    kSetViewportExtent = 11,
    kSetViewportOrigin = 12,
    kEnd = 14,
    kSetPixel = 15,
    kSetMapMode = 17,
    kSetBkMode = 18,
    kSetPolyFillMode = 19,
    kSetTextAlign = 22,
    kSetTextColour = 24,
    kSetBkColour = 25,
    kMoveTo = 27,
    kExcludeClipRect = 29,
    kIntersectClipRect = 30,
    kSaveDC = 33,
    kRestoreDC = 34,
    kSetWorld = 35,
    kModifyWorld = 36,
    kSelectObject = 37,
    kCreatePen = 38,
    kCreateBrush = 39,
    kDeleteObject = 40,
    kEllipse = 42,
    kRectangle = 43,
    kRoundRect = 44,
    kArc = 45,
    kChord = 46,
    kPie = 47,
    kLineTo = 54,
    kBitBlt = 76,
    kStretchDIBits = 81,
    kCreateFont = 82,
    kTextOut = 84,
    kPolyBezier16 = 85,
    kPolygon16 = 86,
    kPolyline16 = 87,
    kPolylineTo16 = 89,
    kPolyPolyline16 = 90,
    kPolyPolygon16 = 91,
    kCreateExtendedPen = 95,
};

// One record. Reading past its end answers 0 and marks the whole recording as damaged.
class CRecord {
public:
    // Copies nothing: the bytes and the flag must outlive the record. The flag is a pointer so
    // that const methods can set it and all records of one recording share it.
    CRecord(const BYTE* data, size_t size, bool* damaged) : m_data(data), m_size(size), m_damaged(damaged) {}

    // The offset is compared first, because m_size - offset would wrap if it were larger. In a
    // record of 12 bytes, four bytes at 8 fit, while at 9 only three remain and the answer is 0.
    // The copy is made with memcpy since nothing guarantees that the data is aligned for T.
    template <class T>
    T Read(size_t offset) const {
        T value{};
        if (offset > m_size || m_size - offset < sizeof(T))
            *m_damaged = true;
        else
            std::memcpy(&value, m_data + offset, sizeof(T));
        return value;
    }
    // Places and sizes have at most 28 bits, so that sums of a few of them fit.
    LONG Int(size_t offset) const { return std::clamp(Read<LONG>(offset), -(1 << 27), 1 << 27); }
    // A part of the record, null when it does not lie inside.
    const BYTE* GetPart(size_t offset, size_t size) const {
        // Written without offset + size, which could wrap for numbers taken from the data. An
        // empty part that starts exactly at the end counts as inside.
        const bool inside = offset <= m_size && size <= m_size - offset;
        *m_damaged = *m_damaged || !inside;
        return inside ? m_data + offset : nullptr;
    }
    // The whole array is checked before memory is reserved, so an absurd count costs nothing and
    // gives an empty list. The count is widened first: 0x20000000 points of 8 bytes would come to
    // 0 in 32 bits. Small points are pairs of SHORT and need no clamping.
    std::vector<POINT> ReadPoints(size_t offset, uint32_t count, bool small) const {
        const size_t each = small ? 4 : 8;
        std::vector<POINT> points;
        if (!GetPart(offset, size_t{count} * each))
            return points;
        points.reserve(count);
        for (uint32_t i = 0; i < count; ++i, offset += each)
            points.push_back(small ? POINT{Read<SHORT>(offset), Read<SHORT>(offset + 2)}
                                   : POINT{Int(offset), Int(offset + 4)});
        return points;
    }

private:
    const BYTE* const m_data;
    const size_t m_size;
    bool* const m_damaged;
};

// Plays records one after another on a device context. m_dc and m_context name the same context:
// most records become ordinary GDI calls on the handle, while the world mapping and the number of
// saved states are reached directly. m_objects turns the object numbers of the recording into
// handles of our own; the player owns these, and an empty slot is null.
class CPlayer {
public:
    CPlayer(HDC dc, CDeviceContext& context, size_t objects)
        : m_dc(dc), m_context(context), m_objects(std::min(objects, kMostObjects)) {}
    // Recordings need not delete what they create, so whatever is still in the table goes here.
    ~CPlayer() {
        for (const HGDIOBJ object : m_objects)
            DeleteObject(object);
    }
    // A copy would delete the same handles a second time.
    CPlayer(const CPlayer&) = delete;
    CPlayer& operator=(const CPlayer&) = delete;

    void Play(uint32_t kind, const CRecord& r);

private:
    void Keep(uint32_t index, HGDIOBJ object);
    void SetWorld(const CRecord& r, bool modify);
    void PlayPoints(uint32_t kind, const CRecord& r);
    void PlayManyPoints(uint32_t kind, const CRecord& r);
    void PlayText(const CRecord& r);
    void PlayBits(const CRecord& r);
    void CreateFontFrom(const CRecord& r);

    const HDC m_dc;
    CDeviceContext& m_context;
    std::vector<HGDIOBJ> m_objects;
};

// Takes over the object in every case. A number outside the table deletes it at once, since no
// later record could select it; a number already in use frees its former object first. Passing
// null just empties the slot.
void CPlayer::Keep(uint32_t index, HGDIOBJ object) {
    if (index >= m_objects.size()) {
        DeleteObject(object);
        return;
    }
    DeleteObject(m_objects[index]);
    m_objects[index] = object;
}

// Turned and slanted drawings come out upright.
void CPlayer::SetWorld(const CRecord& r, bool modify) {
    // The floats at 12 and 16, which hold the turning and slanting part of the matrix, are not
    // read. A quarter turn has 0 for both factors and is therefore dropped by the check below,
    // leaving the mapping as it was.
    const CMapping given{r.Read<float>(8), r.Read<float>(20), r.Read<float>(24), r.Read<float>(28)};
    CMapping& world = m_context.state.world;
    // A record that sets the mapping has no mode field, so it gets 4, which ends in plain
    // replacement below.
    const uint32_t mode = modify ? r.Read<uint32_t>(32) : 4;
    // Handled before the numbers are checked, because a reset does not use them.
    if (mode == 1) {
        world = {};
        return;
    }
    // One NaN or infinity among the four makes the sum non-finite, so a single test covers them. A
    // factor of 0 would squeeze the drawing to nothing and could not be inverted.
    if (!std::isfinite(given.xFactor + given.yFactor + given.dx + given.dy) || !given.xFactor ||
        !given.yFactor)
        return;
    // Gives the mapping that applies first and next then. With factor 2 and shift 10 followed by
    // factor 3 and shift 5, the result is factor 6 and shift 10 * 3 + 5 = 35: 1 goes to 12 and
    // then to 41, just as 6 + 35.
    const auto combine = [](const CMapping& first, const CMapping& then) {
        return CMapping{first.xFactor * then.xFactor, first.yFactor * then.yFactor,
                        first.dx * then.xFactor + then.dx, first.dy * then.yFactor + then.dy};
    };
    // The order matters: mode 2 applies the given mapping before the present one, mode 3 after it.
    world = mode == 2 ? combine(given, world) : mode == 3 ? combine(world, given) : given;
}

void CPlayer::PlayPoints(uint32_t kind, const CRecord& r) {
    // Enough to tell the two forms apart, since Play sends only point records here and those with
    // 16-bit points are numbered from 85 on.
    const bool small = kind >= kPolyBezier16;
    const std::vector<POINT> points = r.ReadPoints(28, r.Read<uint32_t>(24), small);
    const int count = static_cast<int>(points.size());
    // Also reached when the points did not fit into the record; ReadPoints has then set the flag.
    if (!count)
        return;
    if (kind == kPolyBezier || kind == kPolyBezier16)
        PolyBezier(m_dc, points.data(), static_cast<DWORD>(count));
    else if (kind == kPolygon || kind == kPolygon16)
        Polygon(m_dc, points.data(), count);
    else if (kind == kPolyline || kind == kPolyline16)
        Polyline(m_dc, points.data(), count);
    else
        PolylineTo(m_dc, points.data(), count);
}

// The record holds the number of parts, the number of all points, one count for each part and then
// the points in one row. With 2 parts the counts lie at 32 and 36 and the points begin at 40.
void CPlayer::PlayManyPoints(uint32_t kind, const CRecord& r) {
    const uint32_t parts = r.Read<uint32_t>(24), all = r.Read<uint32_t>(28);
    // Must come before the loop: it limits the number of parts to what the record can really hold.
    if (!r.GetPart(32, size_t{parts} * 4))
        return;
    std::vector<int> counts;
    uint64_t sum = 0;
    for (uint32_t i = 0; i < parts; ++i) {
        const uint32_t count = r.Read<uint32_t>(32 + size_t{i} * 4);
        // Summed in 64 bits, as a 32-bit sum could wrap to a fitting total: 0xFFFFFFFF + 5 would
        // look like 4.
        sum += count;
        counts.push_back(static_cast<int>(std::min<uint32_t>(count, all)));
    }
    const std::vector<POINT> points = r.ReadPoints(32 + size_t{parts} * 4, all, kind >= kPolyBezier16);
    // The drawing calls walk through the points by these counts, so a larger sum would lead them
    // past the end of the array. Once the sum agrees, no count exceeds the total and the limit set
    // above has changed none. A mismatch skips this drawing but does not mark the recording as
    // damaged.
    if (sum != points.size())
        return;
    if (kind == kPolyPolygon || kind == kPolyPolygon16) {
        PolyPolygon(m_dc, points.data(), counts.data(), static_cast<int>(parts));
        return;
    }
    const POINT* next = points.data();
    for (const int count : counts) {
        Polyline(m_dc, next, count);
        next += count;
    }
}

void CPlayer::PlayText(const CRecord& r) {
    // Text beyond 4096 units is cut off. Both places count from the start of the record, not from
    // the end of its fixed fields.
    const uint32_t count = std::min(r.Read<uint32_t>(44), kLongestText), place = r.Read<uint32_t>(48),
                   advances = r.Read<uint32_t>(72);
    if (!r.GetPart(place, size_t{count} * 2))
        return;
    std::wstring text;
    std::vector<INT> widths;
    // A place of 0 means that the record brings no advances, and the font's own widths are used.
    const bool spaced = advances && r.GetPart(advances, size_t{count} * 4);
    for (uint32_t i = 0; i < count; ++i) {
        const wchar_t unit = r.Read<WORD>(place + size_t{i} * 2);
        const INT width =
            spaced ? std::clamp(r.Int(advances + size_t{i} * 4), -kWidestLetter, kWidestLetter) : 0;
        // The record stores UTF-16, while a wchar_t here holds a whole character, so two halves
        // are joined: D83D and DE00 give 0x10000 + (0x3D << 10) + 0x200 = 0x1F600. A joined
        // character is above 0xDBFF and cannot take in another half; a half without its partner
        // stays as it is.
        if (unit >= 0xDC00 && unit < 0xE000 && !text.empty() && text.back() >= 0xD800 &&
            text.back() < 0xDC00) {
            text.back() = 0x10000 + ((text.back() - 0xD800) << 10) + (unit - 0xDC00);
            // Each half has an advance of its own. Adding them keeps one width for each character
            // of text, as ExtTextOutW expects, and the following letters in place.
            widths.back() += width;
            continue;
        }
        text += unit;
        widths.push_back(width);
    }
    const RECT rect{r.Int(56), r.Int(60), r.Int(64), r.Int(68)};
    // Only these two options are passed on; the others are masked out.
    ExtTextOutW(m_dc, r.Int(36), r.Int(40), r.Read<uint32_t>(52) & (ETO_OPAQUE | ETO_CLIPPED), &rect,
                text.c_str(), static_cast<UINT>(text.size()), spaced ? widths.data() : nullptr);
}

// The sizes and places of header and bits are independent fields, so each part is checked before
// it is copied. A bitmap that FindPackedDibBits refuses is skipped, and the records after it are
// still played.
void CPlayer::PlayBits(const CRecord& r) {
    const uint32_t header = r.Read<uint32_t>(48), headerSize = r.Read<uint32_t>(52);
    const uint32_t bits = r.Read<uint32_t>(56), bitsSize = r.Read<uint32_t>(60);
    if (!r.GetPart(header, headerSize) || !r.GetPart(bits, bitsSize))
        return;
    // Header and bits in one block, as the check wants them.
    std::vector<BYTE> block(r.GetPart(header, headerSize), r.GetPart(header, headerSize) + headerSize);
    block.insert(block.end(), r.GetPart(bits, bitsSize), r.GetPart(bits, bitsSize) + bitsSize);
    const void* found = nullptr;
    // In the record the target's size comes last, at 72 and 76, behind the source rectangle. The
    // block has to live until the call returns, as the header is read from it.
    if (FindPackedDibBits(block.data(), block.size(), &found))
        StretchDIBits(m_dc, r.Int(24), r.Int(28), r.Int(72), r.Int(76), r.Int(32), r.Int(36), r.Int(40),
                      r.Int(44), found, reinterpret_cast<const BITMAPINFO*>(block.data()), DIB_RGB_COLORS,
                      r.Read<DWORD>(68));
}

void CPlayer::CreateFontFrom(const CRecord& r) {
    LOGFONTW font{r.Int(12), r.Int(16), r.Int(20), r.Int(24), r.Int(28)};
    font.lfItalic = r.Read<BYTE>(32);
    font.lfUnderline = r.Read<BYTE>(33);
    font.lfStrikeOut = r.Read<BYTE>(34);
    font.lfCharSet = r.Read<BYTE>(35);
    font.lfPitchAndFamily = r.Read<BYTE>(39);
    // Stops one short of the array, so the last unit keeps the 0 from the initialisation and the
    // name is always terminated.
    for (int i = 0; i < LF_FACESIZE - 1; ++i)
        font.lfFaceName[i] = r.Read<WORD>(40 + size_t(i) * 2);
    Keep(r.Read<uint32_t>(8), CreateFontIndirectW(&font));
}

void CPlayer::Play(uint32_t kind, const CRecord& r) {
    // Fields are counted after the 8 bytes of number and size: field 0 lies at 8, field 3 at 20.
    // Values come clamped, so colours, flags and object numbers are read with Read instead.
    const auto number = [&r](int field) { return r.Int(8 + size_t(field) * 4); };
    switch (kind) {
        case kPolyBezier:
        case kPolygon:
        case kPolyline:
        case kPolylineTo:
        case kPolyBezier16:
        case kPolygon16:
        case kPolyline16:
        case kPolylineTo16:
            return PlayPoints(kind, r);
        case kPolyPolyline:
        case kPolyPolygon:
        case kPolyPolyline16:
        case kPolyPolygon16:
            return PlayManyPoints(kind, r);
        case kSetWindowExtent:
            SetWindowExtEx(m_dc, number(0), number(1), nullptr);
            return;
        case kSetWindowOrigin:
            SetWindowOrgEx(m_dc, number(0), number(1), nullptr);
            return;
        case kSetViewportExtent:
            SetViewportExtEx(m_dc, number(0), number(1), nullptr);
            return;
        case kSetViewportOrigin:
            SetViewportOrgEx(m_dc, number(0), number(1), nullptr);
            return;
        case kSetPixel:
            SetPixel(m_dc, number(0), number(1), r.Read<COLORREF>(16));
            return;
        case kSetMapMode:
            SetMapMode(m_dc, number(0));
            return;
        case kSetBkMode:
            SetBkMode(m_dc, number(0));
            return;
        case kSetPolyFillMode:
            SetPolyFillMode(m_dc, number(0));
            return;
        case kSetTextAlign:
            SetTextAlign(m_dc, r.Read<UINT>(8));
            return;
        case kSetTextColour:
            SetTextColor(m_dc, r.Read<COLORREF>(8));
            return;
        case kSetBkColour:
            SetBkColor(m_dc, r.Read<COLORREF>(8));
            return;
        case kMoveTo:
            MoveToEx(m_dc, number(0), number(1), nullptr);
            return;
        case kLineTo:
            LineTo(m_dc, number(0), number(1));
            return;
        case kExcludeClipRect:
            ExcludeClipRect(m_dc, number(0), number(1), number(2), number(3));
            return;
        case kIntersectClipRect:
            IntersectClipRect(m_dc, number(0), number(1), number(2), number(3));
            return;
        case kSaveDC:
            // Keeps a recording full of SaveDC records from piling up states without limit.
            if (m_context.saved.size() < kMostObjects)
                SaveDC(m_dc);
            return;
        case kRestoreDC:
            RestoreDC(m_dc, number(0));
            return;
        case kSetWorld:
        case kModifyWorld:
            return SetWorld(r, kind == kModifyWorld);
        case kSelectObject:
        case kDeleteObject: {
            // Not read with Int, whose clamping would destroy the stock bit. A stock number is
            // larger than any table, so deleting one does nothing in Keep.
            const uint32_t index = r.Read<uint32_t>(8);
            if (kind == kDeleteObject)
                Keep(index, nullptr);
            else if (index & kStockObject)
                SelectObject(m_dc, GetStockObject(static_cast<int>(index & ~kStockObject)));
            else if (index < m_objects.size())
                SelectObject(m_dc, m_objects[index]);
            return;
        }
        case kCreatePen:
            // The width is a point whose y, at 20, is passed over; hence the colour at 24.
            Keep(r.Read<uint32_t>(8), CreatePen(number(1) & 0xF, number(2), r.Read<COLORREF>(24)));
            return;
        case kCreateExtendedPen:
            // The low four bits are the line style; above them stand the pen's type, caps and
            // joins. CreatePen would turn the full number into a solid pen, but 0x10001 masked to
            // 1 stays dashed.
            Keep(r.Read<uint32_t>(8), CreatePen(r.Int(28) & 0xF, r.Int(32), r.Read<COLORREF>(40)));
            return;
        case kCreateBrush: {
            const LOGBRUSH brush{r.Read<UINT>(12), r.Read<COLORREF>(16), r.Read<uint32_t>(20)};
            // CreateBrushIndirect takes the hatch field of a pattern brush for a bitmap handle. A
            // number from the recording must not be looked up as one of our handles, so the slot
            // is left empty.
            Keep(r.Read<uint32_t>(8), brush.lbStyle == BS_PATTERN ? nullptr : CreateBrushIndirect(&brush));
            return;
        }
        case kCreateFont:
            return CreateFontFrom(r);
        case kEllipse:
            Ellipse(m_dc, number(0), number(1), number(2), number(3));
            return;
        case kRectangle:
            Rectangle(m_dc, number(0), number(1), number(2), number(3));
            return;
        case kRoundRect:
            RoundRect(m_dc, number(0), number(1), number(2), number(3), number(4), number(5));
            return;
        case kArc:
        case kChord:
        case kPie: {
            // The three calls take the same arguments: the box, then the two points that limit the
            // curve.
            const auto draw = kind == kArc ? Arc : kind == kChord ? Chord : Pie;
            draw(m_dc, number(0), number(1), number(2), number(3), number(4), number(5), number(6),
                 number(7));
            return;
        }
        case kBitBlt:  // without bits of its own: a filled rectangle
            if (!r.Read<uint32_t>(84))
                PatBlt(m_dc, r.Int(24), r.Int(28), r.Int(32), r.Int(36), r.Read<DWORD>(40));
            return;
        case kStretchDIBits:
            return PlayBits(r);
        case kTextOut:
            return PlayText(r);
        default:
            return;
    }
}

}  // namespace

// Checks the header, then walks through the records and plays each on a new recording context,
// whose closing yields the metafile. The result is all or nothing: a read outside a record, a bad
// size or an absent end record gives null. With null bytes the header is empty, its signature
// reads as 0 and the function returns at once.
HENHMETAFILE SetEnhMetaFileBits(UINT size, const BYTE* bytes) {
    bool damaged = !bytes;
    const CRecord header(bytes, bytes ? size : 0, &damaged);
    if (header.Read<uint32_t>(0) != kHeader || header.Read<uint32_t>(40) != kSignature)
        return nullptr;
    const RECT frame = header.Read<RECT>(24);
    const SIZE device = header.Read<SIZE>(72), millimeters = header.Read<SIZE>(80);
    const size_t objects = header.Read<WORD>(56);
    // The width in millimetres is the divisor below, so it must not be 0.
    if (damaged || IsRectEmpty(&frame) || device.cx <= 0 || device.cy <= 0 || millimeters.cx <= 0)
        return nullptr;
    // Dots per inch: 1920 pixels on 508 mm give 1920 * 25.4 / 508 = 96. The limits keep odd
    // headers within a usable range.
    const double dots = std::clamp(device.cx * 25.4 / millimeters.cx, 10.0, 10000.0);
    const CDeviceTraits traits{DT_METAFILE, 32, device.cx, device.cy, static_cast<int>(std::lround(dots))};
    const auto context = std::make_shared<CRecordingContext>(traits, &frame);
    const auto dc = static_cast<HDC>(AddGdiObject(context));
    bool ended = false;
    {
        // The player has a scope of its own, so that its objects are deleted while the context is
        // still open.
        CPlayer player(dc, *context, objects);
        // Starts with the header record, which Play passes over. The place never goes beyond the
        // size, so the subtraction cannot wrap, and 8 bytes are the least a record needs.
        for (size_t place = 0; !damaged && !ended && size - place >= 8;) {
            uint32_t record[2];
            std::memcpy(record, bytes + place, sizeof record);
            // A size of 0 would keep the loop on the same record for ever, and one larger than the
            // rest would reach past the data. Leaving here means that no end was seen, so the
            // recording is refused below.
            if (record[1] < 8 || record[1] % 4 || record[1] > size - place)
                break;
            ended = record[0] == kEnd;
            player.Play(record[0], CRecord(bytes + place, record[1], &damaged));
            place += record[1];
        }
    }
    // Closed even after a failure, since this is what ends the context; a metafile that may not be
    // given out is deleted afterwards.
    const HENHMETAFILE metafile = CloseEnhMetaFile(dc);
    if (!damaged && ended)
        return metafile;
    DeleteEnhMetaFile(metafile);
    return nullptr;
}
