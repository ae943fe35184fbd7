// Everything that drawing offers on one sheet: marks, boxes, edges, texts, shapes, icons and a recording in two sizes.
#include <cwchar>
#include <iterator>

#include "platform/gdi/ImageList.h"
#include "platform/gdi/Look.h"
#include "platform/user/User.h"
#include "showcase/Page.h"

namespace {

using look::EGlyph;

// The class name ties the registration in CreateDrawingPage to the window made right after it.
constexpr wchar_t kClass[] = L"ShowcaseDrawing";
constexpr int kLeft = 24, kLabel = 130;

// Draws from top to bottom, one row for each subject.
class CSheet {
public:
    // Text is drawn with a transparent background, so it does not blot out the boxes beneath it.
    // The rows count on the GUI font chosen here, and a row that selects another font puts this
    // one back at its end.
    explicit CSheet(HDC dc) : m_dc(dc) {
        SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
        SetBkMode(dc, TRANSPARENT);
    }

    // The order of the calls is the order on the sheet, since each row starts where the one before
    // it left m_next. With the heights given to Begin, the rows start at 20, 56, 92, 128, 224,
    // 298, 350 and 394.
    void Draw() {
        DrawMarks();
        DrawButtons();
        DrawEdges();
        DrawFonts();
        DrawParagraphs();
        DrawShapes();
        DrawIcons();
        DrawRecording();
    }

private:
    // Opens a row and must come before its first Place. The title goes into the left column, m_x
    // and m_y move to the row's first free spot, and m_next is set for the row after it: the first
    // row starts at 20, is 24 high and leaves m_next at 20 + 24 + 12 = 56. The height is only
    // reserved, nothing is clipped to it.
    void Begin(const wchar_t* title, int height) {
        SetTextColor(m_dc, look::kTextSoft);
        RECT rect{kLeft, m_next, kLabel, m_next + 24};
        DrawTextW(m_dc, title, -1, &rect, DT_SINGLELINE | DT_VCENTER);
        SetTextColor(m_dc, look::kText);
        m_x = kLabel;
        m_y = m_next;
        m_next += height + 12;
    }
    // Hands out the next box to the right in the current row and moves on by its width and the
    // gap. At the start of a row, Place(76, 24) gives 130 to 206, and the next box begins at 216.
    // Nothing wraps, so a row has to fit the page's width.
    RECT Place(int width, int height, int gap = 10) {
        const RECT rect{m_x, m_y, m_x + width, m_y + height};
        m_x += width + gap;
        return rect;
    }

    void DrawMarks() {
        Begin(L"Marks", 24);
        // The loop goes through the values up to More, so a glyph added behind More in the
        // enumeration would not show up here until this bound is changed.
        for (int glyph = 0; glyph <= static_cast<int>(EGlyph::More); ++glyph) {
            const RECT rect = Place(24, 24);
            look::RoundBox(m_dc, rect, look::kSurface, look::kBorder);
            look::Glyph(m_dc, rect, static_cast<EGlyph>(glyph), look::kText);
        }
    }

    void DrawButtons() {
        Begin(L"Buttons", 24);
        // The type of a braced list is taken from its entries, which must agree, hence 0u. State 0
        // is the button at rest, and it is also the one that gets the focus ring.
        for (const UINT state : {0u, DFCS_HOT, DFCS_PUSHED, DFCS_INACTIVE}) {
            RECT rect = Place(76, 24);
            DrawFrameControl(m_dc, &rect, DFC_BUTTON, DFCS_BUTTONPUSH | state);
            // DrawFrameControl paints the button's face but no caption, so the grey of an inactive
            // button's text has to be chosen here.
            SetTextColor(m_dc, state == DFCS_INACTIVE ? look::kTextOff : look::kText);
            DrawTextW(m_dc, L"&Apply", -1, &rect, DT_SINGLELINE | DT_VCENTER | DT_CENTER);
            if (!state)
                look::FocusRing(m_dc, rect);
        }
        // Nine small marks follow the four buttons in the same row: the three kinds at rest, then
        // checked, then checked and inactive.
        for (const UINT state : {0u, DFCS_CHECKED, DFCS_INACTIVE | DFCS_CHECKED})
            for (const UINT kind : {DFCS_BUTTONCHECK, DFCS_BUTTON3STATE, DFCS_BUTTONRADIO}) {
                RECT rect = Place(14, 24, 8);
                DrawFrameControl(m_dc, &rect, DFC_BUTTON, kind | state);
            }
    }

    void DrawEdges() {
        Begin(L"Edges", 24);
        for (const UINT edge : {EDGE_RAISED, EDGE_SUNKEN, EDGE_ETCHED, BDR_SUNKENOUTER}) {
            RECT rect = Place(76, 24);
            DrawEdge(m_dc, &rect, edge, BF_RECT);
        }
        const RECT focus = Place(76, 24);
        DrawFocusRect(m_dc, &focus);
    }

    void DrawFonts() {
        Begin(L"Fonts", 84);
        // Each line takes its font height and 7 more: 18 + 19 + 20 + 23 = 80, which fits the 84
        // reserved above. A further size needs a larger number there.
        for (const int height : {11, 12, 13, 16}) {
            for (const LONG weight : {FW_NORMAL, FW_BOLD}) {
                // A negative height asks for the size of the characters themselves, a positive one
                // would include the leading above them.
                LOGFONTW font{-height, 0, 0, 0, weight};
                const HFONT handle = CreateFontIndirectW(&font);
                SelectObject(m_dc, handle);
                constexpr wchar_t text[] = L"Section plane 12.5 mm \u00E4\u00F6\u00FC \u0416\u03B1";
                // Both weights share a line, the bold one 310 pixels further right. The text's
                // array counts its closing zero, which must not be drawn, hence the 1 taken off
                // the length.
                TextOutW(m_dc, m_x + (weight == FW_BOLD ? 310 : 0), m_y, text,
                         static_cast<int>(std::size(text)) - 1);
                DeleteObject(handle);
            }
            // Moves down inside the row. The next row is not affected, because Begin takes its top
            // from m_next.
            m_y += height + 7;
        }
        SelectObject(m_dc, GetStockObject(DEFAULT_GUI_FONT));
    }

    void DrawParagraphs() {
        Begin(L"Texts", 62);
        RECT rect = Place(220, 62, 20);
        DrawTextW(m_dc,
                  L"A longer text is broken between its words, and the words that are too long for their "
                  L"line stay whole.",
                  -1, &rect, DT_WORDBREAK);
        // The second column holds two lines in boxes of the same size, the path 20 below the name.
        // The name loses its end when it is too wide, while the path is shortened in its middle,
        // so that the file name stays readable.
        rect = Place(150, 20, 20);
        DrawTextW(m_dc, L"The name of a very long part", -1, &rect, DT_SINGLELINE | DT_END_ELLIPSIS);
        OffsetRect(&rect, 0, 20);
        DrawTextW(m_dc, L"\\home\\ann\\documents\\parts\\gear.stl", -1, &rect,
                  DT_SINGLELINE | DT_PATH_ELLIPSIS);
        LOGFONTW font{-12};
        // The escapement counts tenths of a degree, counterclockwise, so 200 is 20 degrees. The
        // text climbs from its starting point, which is why it starts 40 below the top of the row.
        font.lfEscapement = 200;
        const HFONT slanted = CreateFontIndirectW(&font);
        SelectObject(m_dc, slanted);
        TextOutW(m_dc, m_x, m_y + 40, L"Slanted by 20 degrees", 21);
        // The slanted font has to leave the device context before it can be deleted.
        SelectObject(m_dc, GetStockObject(DEFAULT_GUI_FONT));
        DeleteObject(slanted);
    }

    void DrawShapes() {
        Begin(L"Shapes", 40);
        const HPEN thin = CreatePen(PS_SOLID, 1, look::kAccent),
                   thick = CreatePen(PS_SOLID, 3, look::kAccent);
        const HBRUSH hatch = CreateHatchBrush(HS_BDIAGONAL, look::kTextSoft);
        // One pass for each pen, with the same five shapes: the thin pen goes with the hatched
        // filling, the thick one with the plain window colour.
        for (const HPEN pen : {thin, thick}) {
            SelectObject(m_dc, pen);
            SelectObject(m_dc, pen == thin ? hatch : GetSysColorBrush(COLOR_WINDOW));
            RECT r = Place(50, 40);
            Rectangle(m_dc, r.left, r.top, r.right, r.bottom);
            r = Place(50, 40);
            RoundRect(m_dc, r.left, r.top, r.right, r.bottom, 16, 16);
            r = Place(40, 40);
            Ellipse(m_dc, r.left, r.top, r.right, r.bottom);
            r = Place(40, 40);
            // The two points after the box give the directions of the cuts. The arc runs
            // counterclockwise from the upper right corner to the upper left one, so the piece
            // drawn is the top quarter.
            Pie(m_dc, r.left, r.top, r.right, r.bottom, r.right, r.top, r.left, r.top);
            r = Place(40, 40);
            // Polygon draws through the points it is given, whereas the right and bottom of a box
            // lie just outside it. The 1 taken off keeps the triangle within the same 40 pixels as
            // its neighbours.
            const POINT corners[] = {
                {r.left, r.bottom - 1}, {r.left + 20, r.top}, {r.right - 1, r.bottom - 1}};
            Polygon(m_dc, corners, 3);
        }
        // Stock objects take the place of the pen and brush in use, so that the three made here
        // are free to be deleted. The system colour brush is not among them, as it belongs to the
        // system.
        SelectObject(m_dc, GetStockObject(BLACK_PEN));
        SelectObject(m_dc, GetStockObject(WHITE_BRUSH));
        // Pens and brushes have different handle types, and the list needs one type for its
        // entries.
        for (const HGDIOBJ object : {HGDIOBJ{thin}, HGDIOBJ{thick}, HGDIOBJ{hatch}})
            DeleteObject(object);
    }

    void DrawIcons() {
        Begin(L"Icons", 32);
        // Collects the icons at 24 pixels while they are drawn at 32 and 16, for the disabled
        // versions that follow in the same row.
        const HIMAGELIST images = ImageList_Create(24, 24, ILC_COLOR32, 0, 0);
        for (const LPCWSTR id : {IDI_APPLICATION, IDI_ERROR, IDI_QUESTION, IDI_WARNING, IDI_INFORMATION}) {
            const HICON icon = LoadIconW(nullptr, id);
            const RECT large = Place(32, 32), small = Place(16, 32, 16);
            DrawIcon(m_dc, large.left, large.top, icon);
            // The 8 centres a 16 pixel icon in a row of 32. The 4 further down does the same for
            // the images of 24.
            DrawIconEx(m_dc, small.left, small.top + 8, icon, 16, 16, 0, nullptr, DI_NORMAL);
            ImageList_AddIcon(images, icon);
        }
        // Goes by what the list really holds, so an icon that could not be added leaves no gap.
        for (int i = 0; i < ImageList_GetImageCount(images); ++i) {
            const RECT rect = Place(24, 32);
            ImageList_DrawDisabled(images, i, m_dc, rect.left, rect.top + 4);
        }
        ImageList_Destroy(images);
    }

    // The same drawing, large and small.
    void DrawRecording() {
        Begin(L"Recording", 150);
        // The frame of a metafile is given in hundredths of a millimetre: 297 by 210 mm.
        const RECT frame{0, 0, 29700, 21000};
        const HDC dc = CreateEnhMetaFileW(m_dc, nullptr, &frame, nullptr);
        // An inch has 2540 hundredths of a millimetre, so this turns the frame into pixels of the
        // recording. At 96 pixels per inch it comes to 1123 by 794.
        const int width = MulDiv(frame.right, GetDeviceCaps(dc, LOGPIXELSX), 2540);
        const int height = MulDiv(frame.bottom, GetDeviceCaps(dc, LOGPIXELSY), 2540);
        const LOGFONTW font{-40};
        const HFONT title = CreateFontIndirectW(&font);
        SelectObject(dc, title);
        SetBkMode(dc, TRANSPARENT);
        Rectangle(dc, 0, 0, width - 1, height - 1);
        RECT rect{40, 40, width - 40, 120};
        DrawTextW(dc, L"A page in landscape", -1, &rect, DT_SINGLELINE);
        // Each ellipse lies 40 further in at the sides and 20 further in at top and bottom, so the
        // eight are nested.
        for (int i = 0; i < 8; ++i)
            Ellipse(dc, 60 + i * 40, 180 + i * 20, width - 60 - i * 40, height - 60 - i * 20);
        // Closing ends the recording and uses up its device context. What remains is the metafile,
        // which is played below and then has to be deleted here.
        const HENHMETAFILE page = CloseEnhMetaFile(dc);
        for (const int tall : {150, 75}) {
            // The width follows from the height in the proportions of the page: at 96 pixels per
            // inch 150 * 1123 / 794 gives 212, and 75 gives 106. The multiplication comes first,
            // because width / height in whole numbers would be 1.
            const RECT place = Place(tall * width / height, tall, 20);
            PlayEnhMetaFile(m_dc, page, &place);
        }
        DeleteEnhMetaFile(page);
        DeleteObject(title);
    }

    // Borrowed from the caller, who ends the painting.
    const HDC m_dc;
    // m_x and m_y are the next free spot in the current row, m_next is the top of the row after
    // it.
    int m_x = 0, m_y = 0, m_next = 20;
};

LRESULT CALLBACK DrawingProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_PAINT)
        return DefWindowProcW(window, message, wParam, lParam);
    PAINTSTRUCT paint;
    // A new sheet for each painting, so the rows begin at the top again. It is gone by the end of
    // this statement, before EndPaint takes the device context back.
    CSheet(BeginPaint(window, &paint)).Draw();
    EndPaint(window, &paint);
    return 0;
}

HWND CreateDrawingPage(HWND parent) {
    WNDCLASSEXW info{};
    info.lpfnWndProc = DrawingProcedure;
    info.lpszClassName = kClass;
    info.hbrBackground = GetSysColorBrush(COLOR_3DFACE);
    info.hCursor = LoadCursorW(nullptr, IDC_ARROW);
    RegisterClassExW(&info);
    return CreateWindowExW(0, kClass, L"", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, parent, nullptr, nullptr,
                           nullptr);
}

// Built before main runs. The constructor enters the page in the showcase's list, where 80 puts it
// behind the pages with smaller places.
const CPage page(L"Drawing", 80, CreateDrawingPage);

}  // namespace
