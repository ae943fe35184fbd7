// The calls that draw and measure text.
#include <algorithm>
#include <cstdint>
#include <cwchar>

#include "platform/gdi/Blit.h"
#include "platform/gdi/TextPainter.h"

namespace {

// Draws and measures text for a device context. Each call looks up the context, builds a
// CTextPainter for its current font and mapping, and works in the caller's units, leaving shaping,
// line breaking and glyph drawing to the painter. DrawTextW first turns its input into a
// CShownText and then lays out lines that are views into it, while ExtTextOutW places a single run
// by the alignment and position kept in the context. Clipping is done by saving and restoring the
// context's state around the drawing.
constexpr int kTabCharacters = 8;

// A text as it is shown: without the ampersands that mark letters, tabs as blanks.
struct CShownText {
    std::wstring own;  // only when it differs from what was given
    // Points either into the caller's text or into own, so both must outlive the lines cut from
    // it.
    std::wstring_view text;
    const wchar_t* mark = nullptr;  // the marked letter, in text

    // Copies only if there is something to replace. With prefixes on, "&File" becomes "File" with
    // the mark on F, and "&&" becomes a plain ampersand.
    CShownText(std::wstring_view given, UINT format) : text(given) {
        const bool prefixes = !(format & DT_NOPREFIX) && given.find(L'&') != std::wstring_view::npos;
        const bool tabs = (format & DT_EXPANDTABS) && given.find(L'\t') != std::wstring_view::npos;
        if (!prefixes && !tabs)
            return;
        size_t marked = std::wstring::npos, lineStart = 0;
        for (size_t i = 0; i < given.size(); ++i) {
            if (prefixes && given[i] == L'&') {
                // An ampersand at the very end marks nothing and is dropped.
                if (++i == given.size())
                    break;
                // A later mark overwrites an earlier one, so the last one wins.
                if (given[i] != L'&')
                    marked = own.size();
            }
            if (tabs && given[i] == L'\t') {
                // Fills up to the next multiple of eight, counted from the start of the line:
                // after 3 characters a tab becomes 5 blanks, after 8 it becomes 8.
                own.append(kTabCharacters - (own.size() - lineStart) % kTabCharacters, L' ');
                continue;
            }
            own.push_back(given[i]);
            if (given[i] == L'\n')
                lineStart = own.size();
        }
        // Taken only now that own is complete, since growing it could move its characters.
        text = own;
        // Without a marked letter, marked is still npos and fails the comparison. DT_HIDEPREFIX
        // removes the ampersands but shows no mark.
        if (marked < own.size() && !(format & DT_HIDEPREFIX))
            mark = own.data() + marked;
    }
    // A copy's text and mark would still point into the own of the first object.
    CShownText(const CShownText&) = delete;
    CShownText& operator=(const CShownText&) = delete;
};

// Clips to a rectangle while it lives.
class CTextClip {
public:
    CTextClip(HDC dc, const RECT& rect) : m_dc(dc), m_state(SaveDC(dc)) {
        IntersectClipRect(dc, rect.left, rect.top, rect.right, rect.bottom);
    }
    // Restores the whole saved state, not just the clip, so a change to the context that must last
    // has to be made before this object is created.
    ~CTextClip() { RestoreDC(m_dc, m_state); }
    CTextClip(const CTextClip&) = delete;
    CTextClip& operator=(const CTextClip&) = delete;

private:
    HDC m_dc;
    int m_state;
};

void FillBehind(CDeviceContext& context, const RECT& units) {
    CombineWithBrush(context, context.GetMapping().ToPixels(units), PATCOPY,
                     CBrush(BS_SOLID, context.state.backColour));
}

// Draws the lines from top downwards. Lines must be views into shown.text, because the marked
// letter is found by its address.
void DrawLines(CDeviceContext& context, const CTextPainter& painter, const CShownText& shown,
               const std::vector<std::wstring_view>& lines, const RECT& rect, int top, UINT format) {
    const int width = rect.right - rect.left;
    const bool shorten = format & (DT_END_ELLIPSIS | DT_WORD_ELLIPSIS | DT_PATH_ELLIPSIS);
    for (size_t i = 0; i < lines.size(); ++i, top += painter.GetLineHeight()) {
        std::wstring_view line = lines[i];
        std::shared_ptr<const CTextRun> run = painter.Shape(line);
        std::wstring shortened;
        if (shorten && painter.ToUnits(run->GetWidth()) > width) {
            // A rectangle with negative width is treated as having no room.
            shortened = painter.Shorten(line, std::max(width, 0), format & DT_PATH_ELLIPSIS);
            run = painter.Shape(shortened);
        }
        const int wide = painter.ToUnits(run->GetWidth());
        // DT_RIGHT wins over DT_CENTER. Centring a line of 40 in a width of 100 that starts at 10
        // gives x = 40.
        const int x = format & DT_RIGHT    ? rect.right - wide
                      : format & DT_CENTER ? rect.left + (width - wide) / 2
                                           : rect.left;
        int mark = -1;
        if (shown.mark && shown.mark >= line.data() && shown.mark < line.data() + line.size()) {
            mark = static_cast<int>(shown.mark - line.data());
            // After shortening, the mark stays only if the same letter is still at the same index;
            // otherwise the line would go under the ellipsis or a letter of the tail.
            if (!shortened.empty() &&
                (mark >= static_cast<int>(shortened.size()) || shortened[mark] != line[mark]))
                mark = -1;
        }
        if (context.state.backMode == OPAQUE)
            FillBehind(context, {x, top, x + wide, top + painter.GetLineHeight()});
        painter.Draw(*run, x, top, mark);
    }
}

}  // namespace

// Returns the distance from the top of rect to the end of the last line, or 0 on failure. With
// DT_CALCRECT it only resizes rect and draws nothing.
int DrawTextW(HDC dc, LPCWSTR text, int length, RECT* rect, UINT format) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !text || !rect)
        return 0;
    // A negative length means that the text ends at its null character.
    const CShownText shown({text, length < 0 ? std::wcslen(text) : static_cast<size_t>(length)}, format);
    const CTextPainter painter(*context);
    const int width = rect->right - rect->left;
    std::vector<std::wstring_view> lines;
    if (format & DT_SINGLELINE)
        lines.push_back(shown.text);
    else
        lines = painter.BreakLines(shown.text, format & DT_WORDBREAK ? std::max(width, 1) : 0,
                                   format & DT_EDITCONTROL);
    const int height = painter.GetLineHeight() * static_cast<int>(lines.size());

    int widest = 0;
    for (const std::wstring_view line : lines)
        widest = std::max(widest, painter.GetWidth(line));
    if (format & DT_CALCRECT) {
        rect->right = rect->left + widest;
        rect->bottom = rect->top + height;
        return height;
    }
    int top = rect->top;
    if (format & DT_SINGLELINE) {
        // Negative if the text is taller than rect; centring then lets it stick out at both ends.
        // A room of 5 puts 3 above and 2 below.
        const int room = rect->bottom - rect->top - height;
        // Half a pixel goes to the top: most letters have more above their middle than below.
        top += format & DT_BOTTOM ? room : format & DT_VCENTER ? (room + (room > 0)) / 2 : 0;
    }
    // The state is saved and clipped only if something could stick out. widest comes from the full
    // lines, so text that will be shortened still takes the clipped way.
    const bool fits = widest <= width && top >= rect->top && top + height <= rect->bottom;
    if (fits || (format & DT_NOCLIP)) {
        DrawLines(*context, painter, shown, lines, *rect, top, format);
    } else {
        const CTextClip clip(dc, *rect);
        DrawLines(*context, painter, shown, lines, *rect, top, format);
    }
    return top + height - rect->top;
}

BOOL TextOutW(HDC dc, int x, int y, LPCWSTR text, int length) {
    return length >= 0 && ExtTextOutW(dc, x, y, 0, nullptr, text, static_cast<UINT>(length), nullptr);
}

// Advances, if given, hold one step per character in the caller's units and replace the measured
// widths, both for alignment and for placing.
BOOL ExtTextOutW(HDC dc, int x, int y, UINT options, const RECT* rect, LPCWSTR text, UINT length,
                 const INT* advances) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || (!text && length) || (!rect && (options & (ETO_OPAQUE | ETO_CLIPPED))))
        return FALSE;
    if (options & ETO_OPAQUE)
        FillBehind(*context, *rect);
    // An empty text with ETO_OPAQUE is a plain way to fill a rectangle, so it succeeds here.
    if (!length)
        return TRUE;

    CDrawingState& state = context->state;
    const CTextPainter painter(*context);
    const std::shared_ptr<const CTextRun> run = painter.Shape({text, length});
    int width = painter.ToUnits(run->GetWidth());
    if (advances) {
        width = 0;
        for (UINT i = 0; i < length; ++i)
            width += advances[i];
    }
    if (state.textAlign & TA_UPDATECP) {
        x = state.position.x;
        y = state.position.y;
    }
    // TA_CENTER contains the bit of TA_RIGHT, and TA_BASELINE that of TA_BOTTOM, so each serves as
    // the mask of its group and the results must be compared whole.
    const UINT horizontal = state.textAlign & TA_CENTER, vertical = state.textAlign & TA_BASELINE;
    const int left = horizontal == TA_CENTER ? x - width / 2 : horizontal == TA_RIGHT ? x - width : x;
    const int top = vertical == TA_BASELINE ? y - painter.GetAscent()
                    : vertical == TA_BOTTOM ? y - painter.GetLineHeight()
                                            : y;
    // Must come before the clip is set: restoring the state at the end would otherwise undo the
    // move. Centred text leaves the position where it was.
    if ((state.textAlign & TA_UPDATECP) && horizontal != TA_CENTER)
        state.position.x += horizontal == TA_RIGHT ? -width : width;

    // Lives until the function returns, so it covers the background and both ways of drawing.
    std::optional<CTextClip> clip;
    if (options & ETO_CLIPPED)
        clip.emplace(dc, *rect);
    // ETO_OPAQUE has already filled its rectangle, and for slanted text an upright box would not
    // match the letters.
    if (context->state.backMode == OPAQUE && !(options & ETO_OPAQUE) &&
        !context->state.font.object->log.lfEscapement)
        FillBehind(*context, {left, top, left + width, top + painter.GetLineHeight()});
    if (!advances) {
        painter.Draw(*run, left, top);
        return TRUE;
    }
    // Each character is shaped alone, so its neighbours have no influence on its form or place.
    int place = left;
    for (UINT i = 0; i < length; ++i) {
        painter.Draw(*painter.Shape({text + i, 1}), place, top);
        place += advances[i];
    }
    return TRUE;
}

BOOL GetTextExtentPoint32W(HDC dc, LPCWSTR text, int length, SIZE* size) {
    // Without fit the maximum width of 0 is not looked at.
    return GetTextExtentExPointW(dc, text, length, 0, nullptr, nullptr, size);
}

// The size is that of the whole text, even if fit stops earlier. Entries of ends beyond the last
// fitting character are not written.
BOOL GetTextExtentExPointW(HDC dc, LPCWSTR text, int length, int maxWidth, int* fit, int* ends, SIZE* size) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || (!text && length) || length < 0)
        return FALSE;
    const CTextPainter painter(*context);
    const std::shared_ptr<const CTextRun> run = painter.Shape({text, static_cast<size_t>(length)});
    if (size)
        *size = {painter.ToUnits(run->GetWidth()), painter.GetLineHeight()};
    int count = 0;
    double end = 0;
    for (const CTextRun::CPlace& place : run->GetPlaces()) {
        // The sum stays unrounded, so rounding errors do not pile up: three widths of 5.2 at
        // factor 1 end at 6, 11 and 16, and a maximum of 11 fits two.
        end += place.width;
        if (fit && painter.ToUnits(end) > maxWidth)
            break;
        if (ends)
            ends[count] = painter.ToUnits(end);
        ++count;
    }
    if (fit)
        *fit = count;
    return TRUE;
}

BOOL GetTextMetricsW(HDC dc, TEXTMETRICW* metrics) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context || !metrics)
        return FALSE;
    const CTextPainter painter(*context);
    const LOGFONTW& font = context->state.font.object->log;
    *metrics = {};
    metrics->tmHeight = painter.GetLineHeight();
    metrics->tmAscent = painter.GetAscent();
    // Taken as the difference, so that ascent and descent add up to the height despite rounding.
    metrics->tmDescent = metrics->tmHeight - metrics->tmAscent;
    // A negative lfHeight asks for a letter height without leading: -12 in a line of 15 leaves 3.
    metrics->tmInternalLeading = font.lfHeight < 0 ? std::max(0, metrics->tmHeight + font.lfHeight) : 0;
    metrics->tmAveCharWidth = painter.ToUnits(painter.GetMeasures().averageWidth);
    metrics->tmMaxCharWidth = painter.ToUnits(painter.GetMeasures().widest);
    metrics->tmWeight = font.lfWeight ? font.lfWeight : FW_NORMAL;
    metrics->tmDigitizedAspectX = context->GetCaps(LOGPIXELSX);
    metrics->tmDigitizedAspectY = context->GetCaps(LOGPIXELSY);
    metrics->tmFirstChar = L' ';
    metrics->tmLastChar = 0xFFFD;
    metrics->tmDefaultChar = metrics->tmBreakChar = L' ';
    metrics->tmItalic = font.lfItalic;
    metrics->tmUnderlined = font.lfUnderline;
    metrics->tmStruckOut = font.lfStrikeOut;
    metrics->tmPitchAndFamily = font.lfPitchAndFamily;
    metrics->tmCharSet = font.lfCharSet;
    return TRUE;
}

// Counts include the closing null. A name of 9 letters with size 5 is cut to 4 letters and returns
// 5; a null face asks for the size needed.
int GetTextFaceW(HDC dc, int size, LPWSTR face) {
    const std::shared_ptr<CDeviceContext> context = FindContext(dc);
    if (!context)
        return 0;
    const std::wstring name = GetFontFace(*context->state.font.object);
    const int needed = static_cast<int>(name.size()) + 1;
    if (!face)
        return needed;
    if (size <= 0)
        return 0;
    const int count = std::min(size - 1, needed - 1);
    std::copy_n(name.begin(), count, face);
    face[count] = 0;
    return count + 1;
}

int MulDiv(int a, int b, int c) {
    if (!c)
        return -1;
    // In 64 bits neither the product nor the added half can overflow. Half the divisor is added
    // away from zero, so 7 * 3 / 2 gives 11 and -7 * 3 / 2 gives -11.
    const int64_t product = int64_t{a} * b, half = std::abs(int64_t{c}) / 2;
    const int64_t result = (product < 0 ? product - half : product + half) / c;
    // -1 reports an overflow or a zero divisor, but can also be a true result.
    return result > INT32_MAX || result < INT32_MIN ? -1 : static_cast<int>(result);
}
