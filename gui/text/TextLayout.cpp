/*
 * Breaks marked text into lines, and measures and draws the result. ReadMarks gives pieces, with
 * the number of their paragraph in Line; LineBreaker turns them into runs whose Line, Left and
 * Width belong to the finished lines. AddLine fills a line piece by piece; when one does not fit
 * whole, BreakBack looks for the last good break and EndLine sets Next and Begin to it for the
 * next line. GetRunRect later places a run by the alignment, and DrawLayout draws it there. Pieces
 * and the layout of LayOutOnce are reused by later calls on the same thread.
 */
#include "gui/text/TextLayout.h"

#include "gui/draw/GUICanvas.h"
#include "gui/text/TextMarks.h"
#include "platform/Clock.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace UI
{
namespace
{
constexpr char16_t Ellipsis = u'…';
constexpr char16_t Object = u'\uFFFC'; // something that is never broken

// Blanks stay behind the edge, so that no line begins with one.
bool CanBreak(char16_t before, char16_t after)
{
    // Between the plain letters of a word this is false; units above 0x80, such as Chinese ones,
    // may be parted anywhere but before a blank. Object is above 0x80 too, so a line can break on
    // both sides of it.
    return (after != u' ') & ((before == u' ') | (before > 0x80) | (after > 0x80));
}

// Breaks what ReadMarks() has found.
class LineBreaker
{
public:
    LineBreaker(const std::vector<TextRun>& pieces, const TextRules& rules, const GUIFont& font, int32_t width,
                TextLayout& layout)
        : Pieces(pieces), Rules(rules), Font(font), Limit(width > 0 ? width : std::numeric_limits<int32_t>::max()),
          Layout(layout)
    {
        // Text and Pictures stay, as the pieces refer to them.
        Layout.Runs.clear();
        Layout.LineWidths.clear();
        Layout.LineBottoms.clear();
    }

    void BreakAll()
    {
        while (Next < Pieces.size())
        {
            // Asked before a line is made, so the ellipsis comes only when pieces are left over.
            if (Rules.MostLines != 0 && Layout.LineWidths.size() == Rules.MostLines)
            {
                AddEllipsis();
                return;
            }
            AddLine();
        }
    }

private:
    void AddLine()
    {
        First = Layout.Runs.size();
        uint32_t line = uint32_t(Layout.LineWidths.size()), paragraph = Pieces[Next].Line;
        Right = line == 0 ? 0 : Rules.Indent;
        for (; Next < Pieces.size() && Pieces[Next].Line == paragraph; ++Next)
        {
            TextRun& run = Layout.Runs.emplace_back(Pieces[Next]);
            // A piece that was broken goes on where the last line ended: cut at 12, the piece 0 to
            // 20 gives a second run from 12 to 20. Pieces that start later are not changed.
            run.Begin = std::max(run.Begin, Begin);
            run.Line = line;
            run.Left = Right;
            Fill(run);
            run.Width = Right - run.Left;
            // Fill has shortened the run, so the line is full. EndLine then sets Next, which is
            // why the loop is left without counting on.
            if (run.End != Pieces[Next].End)
            {
                BreakBack();
                break;
            }
        }
        // Blanks may hang over the edge and must not widen the line.
        Layout.LineWidths.push_back(std::min(Right, Limit));
        Layout.LineBottoms.push_back(Layout.GetHeight() + MeasureHeight());
    }

    // Asked after BreakBack, so a picture that went to the next line no longer counts.
    int32_t MeasureHeight() const
    {
        int32_t height = Font.GetLineHeight();
        for (size_t i = First; i < Layout.Runs.size(); ++i)
        {
            if (const int32_t picture = Layout.Runs[i].Picture; picture >= 0)
            {
                height = std::max(height, ToPixels(Layout.Pictures[picture].GetSize().Y));
            }
        }
        return height;
    }

    // Cuts off what does not fit. The first unit of a line always does, and so do blanks.
    void Fill(TextRun& run)
    {
        bool isFirst = Layout.Runs.size() == First + 1;
        int32_t whole = IsWhole(run) ? Measure(run) : 0;
        // An emptied run shows AddLine that the line is full. The first on a line is let through,
        // or it would be put off forever: a picture keeps its full width, a link that is too wide
        // is cut like other words.
        if (Right + whole > Limit && !isFirst)
        {
            run.End = run.Begin;
            return;
        }
        if (run.Picture >= 0)
        {
            Right += whole;
            return;
        }
        const char16_t* text = Layout.Text.data();
        const char16_t* unit = text + run.Begin;
        const char16_t* end = text + run.End;
        int32_t right = Right;
        // Takes one unit even beyond the limit. Without this, a width smaller than a letter would
        // make lines with nothing on them and BreakAll would never end.
        if (isFirst && unit != end)
        {
            right += Font.GetAdvance(*unit++);
        }
        for (int32_t next; unit != end && (next = right + Font.GetAdvance(*unit)) <= Limit; ++unit)
        {
            right = next;
        }
        for (; unit != end && *unit == u' '; ++unit)
        {
            right += Font.GetAdvance(u' ');
        }
        run.End = uint32_t(unit - text);
        Right = right;
    }

    // The line is full. Gives the next one the word that does not fit; one that is alone stays as it was cut.
    void BreakBack()
    {
        const std::vector<TextRun>& runs = Layout.Runs;
        // True when Fill emptied the run of a picture or a bracketed link; Object then stands for
        // what follows the break.
        bool isWholeNext = runs.back().End == Pieces[Next].Begin && IsWhole(Pieces[Next]);
        char16_t after = isWholeNext ? Object : Layout.Text[runs.back().End];
        for (size_t i = runs.size(); i-- > First;)
        {
            const TextRun& run = runs[i];
            bool isWhole = IsWhole(run);
            int32_t width = run.Width;
            for (uint32_t end = run.End; end > run.Begin;)
            {
                // In "one two three", cut after "th", this goes back over 'h' and 't' to the blank
                // and ends the line after 8 units. A whole run is passed in one step, so no break
                // is sought inside it.
                char16_t before = isWhole ? Object : Layout.Text[end - 1];
                if (CanBreak(before, after))
                {
                    EndLine(i, end, width);
                    return;
                }
                after = before;
                end = isWhole ? run.Begin : end - 1;
                width -= Font.GetAdvance(before);
            }
        }
        EndLine(runs.size() - 1, runs.back().End, runs.back().Width);
    }

    void EndLine(size_t lastRun, uint32_t end, int32_t width)
    {
        Next -= Layout.Runs.size() - 1 - lastRun; // each piece of the line has one run
        Layout.Runs.resize(lastRun + 1);
        TextRun& run = Layout.Runs.back();
        run.Width = width;
        run.End = end;
        Begin = end;
        // Moves on if the piece is used up; otherwise the next line takes the rest of it from
        // Begin.
        Next += end == Pieces[Next].End;

        // run.Width keeps the blanks at the end, but the line's width leaves them out, so that
        // they do not shift centred or right-aligned text.
        Right = run.Left + run.Width;
        while (end > run.Begin && Layout.Text[end - 1] == u' ')
        {
            Right -= Font.GetAdvance(Layout.Text[--end]);
        }
    }

    void AddEllipsis()
    {
        // With a limit of 100 and an ellipsis of 12, the words must end by 88.
        int32_t room = Limit - Font.GetAdvance(Ellipsis);
        std::vector<TextRun>& runs = Layout.Runs;
        // Drops runs that begin beyond the room, and pictures that end beyond it; the first run of
        // the line stays.
        while (runs.size() > First + 1 && runs.back().Left + (runs.back().Picture >= 0 ? runs.back().Width : 0) > room)
        {
            runs.pop_back();
        }
        TextRun run = runs.back();
        while (run.Picture < 0 && run.End > run.Begin &&
               (run.Left + run.Width > room || Layout.Text[run.End - 1] == u' '))
        {
            run.Width -= Font.GetAdvance(Layout.Text[--run.End]);
        }
        runs.back() = run;

        // The copy now becomes the run of the ellipsis: it keeps the line and colour of the words
        // before it, but belongs to no picture or link.
        run.Left += run.Width;
        run.Width = Font.GetAdvance(Ellipsis);
        run.Begin = uint32_t(Layout.Text.size());
        run.End = run.Begin + 1;
        run.Picture = run.Link = -1;
        Layout.Text += Ellipsis;
        runs.push_back(run);
        Layout.LineWidths.back() = run.Left + run.Width;
    }

    // Chat writes its links in brackets, and wants them on one line.
    bool IsWhole(const TextRun& run) const
    {
        return run.Picture >= 0 || (run.Link >= 0 && Layout.Text[run.Begin] == u'[');
    }

    int32_t Measure(const TextRun& run) const
    {
        if (run.Picture >= 0)
        {
            return ToPixels(Layout.Pictures[run.Picture].GetSize().X);
        }
        int32_t width = 0;
        for (char16_t unit : Layout.GetWords(run))
        {
            width += Font.GetAdvance(unit);
        }
        return width;
    }

    static int32_t ToPixels(float size) { return int32_t(std::ceil(size)); }

    const std::vector<TextRun>& Pieces;
    const TextRules& Rules;
    const GUIFont& Font;
    const int32_t Limit;
    TextLayout& Layout;
    size_t Next = 0;    // piece
    uint32_t Begin = 0; // of what no line has yet
    size_t First = 0;   // run of the line
    int32_t Right = 0;  // of what the line has
};

std::vector<TextRun>& Pieces()
{
    static thread_local std::vector<TextRun> pieces;
    return pieces;
}

// For texts that nobody keeps laid out.
const TextLayout& LayOutOnce(std::u16string_view text, const GUIFont& font, int32_t width)
{
    static thread_local TextLayout layout;
    LayOutText(text, {}, font, width, layout);
    return layout;
}

void DrawPicture(GUICanvas& canvas, const TextPicture& picture, const GUIRect& place, float alpha, const GUIRect& clip)
{
    const GUIPoint size = picture.GetSize();
    const GUIPoint corner = Floor({place.Left, place.Top + (place.GetHeight() - size.Y) / 2});
    const GUIRect shown = GUIRect::FromEdges(corner.X, corner.Y, corner.X + size.X, corner.Y + size.Y);
    if (!picture.Texture || shown.CutTo(clip).IsEmpty())
    {
        return;
    }
    GUIRect source = picture.Source;
    if (picture.Frames > 1 && picture.FrameTime > 0)
    {
        // With FrameTime 100 and 4 frames, 1350 ms is step 13 and frame 1, and the canvas is asked
        // to renew at 1400.
        const uint64_t step = Clock::Milliseconds() / picture.FrameTime;
        const auto frame = float(step % picture.Frames);
        source = source.MovedBy({picture.NextFrame.X * frame, picture.NextFrame.Y * frame});
        canvas.RenewAt((step + 1) * picture.FrameTime);
    }
    canvas.AddQuad(*picture.Texture, shown, source, {1, 1, 1, alpha}, clip);
}
}

void LayOutText(std::u16string_view text, const TextRules& rules, const GUIFont& font, int32_t width,
                TextLayout& layout)
{
    ReadMarks(text, rules, layout, Pieces());
    LineBreaker(Pieces(), rules, font, width, layout).BreakAll();
}

std::u16string GetPlainText(std::u16string_view text, const TextRules& rules)
{
    TextLayout layout;
    // LineBreaker is left out, so Line still counts paragraphs and the width of a widget puts no
    // breaks into the words.
    ReadMarks(text, rules, layout, layout.Runs);
    std::u16string words;
    uint32_t line = 0;
    for (const TextRun& run : layout.Runs)
    {
        if (run.Line != line)
        {
            words += u'\n';
            line = run.Line;
        }
        words += layout.GetWords(run);
    }
    return words;
}

int32_t TextLayout::GetWidth() const
{
    return LineWidths.empty() ? 0 : *std::ranges::max_element(LineWidths);
}

std::u16string GetLinkWords(std::u16string_view name)
{
    std::u16string words(name);
    std::erase_if(words, [](char16_t unit) { return unit == u'{' || unit == u'}'; });
    return words;
}

int32_t GetTextWidth(std::u16string_view text, const GUIFont& font)
{
    return LayOutOnce(text, font, 0).GetWidth();
}

int32_t GetTextHeight(std::u16string_view text, const GUIFont& font, int32_t width)
{
    return LayOutOnce(text, font, width).GetHeight();
}

GUIRect GetRunRect(const TextLayout& layout, const TextRun& run, const GUIRect& place, uint32_t format)
{
    const float bottom = float(layout.LineBottoms[run.Line]);
    const float lineTop = run.Line == 0 ? 0 : float(layout.LineBottoms[run.Line - 1]);
    float roomAside = place.GetWidth() - float(layout.LineWidths[run.Line]);
    float roomAbove = place.GetHeight() - float(layout.GetHeight());
    if (roomAbove < 0 && layout.LineWidths.size() > 1)
    {
        roomAbove = 0; // the beginning is what one wants to read
    }
    // A line that is too wide begins at the left edge when centred, but sticks out to the left
    // when aligned right.
    float left = format & TextRight ? roomAside : format & TextCentre ? std::max(roomAside / 2, 0.0f) : 0;
    // A single line that is too tall stays centred: 18 in a place of 14 starts 2 above it.
    float top = format & TextBottom ? roomAbove : format & TextMiddle ? roomAbove / 2 : 0;
    left += place.Left + float(run.Left);
    top += place.Top;
    return GUIRect::FromEdges(left, top + lineTop, left + float(run.Width), top + bottom);
}

void DrawLayout(GUICanvas& canvas, const TextLayout& layout, const GUIFont& font, const GUIRect& place, uint32_t format,
                const TextLook& look, const GUIRect& clip)
{
    TextLook runLook = look;
    const bool endsAtEdge = (format & (TextCutAtEdge | TextWrap)) == TextCutAtEdge;
    for (const TextRun& run : layout.Runs)
    {
        GUIRect rect = GetRunRect(layout, run, place, format);
        if (run.Picture >= 0)
        {
            DrawPicture(canvas, layout.Pictures[run.Picture], rect, look.Colour.Alpha, clip);
            continue;
        }
        rect.Top += std::floor((rect.GetHeight() - float(font.GetLineHeight())) / 2); // beside a tall picture
        std::u16string_view words = layout.GetWords(run);
        const float lineEnd = rect.Left - float(run.Left) + float(layout.LineWidths[run.Line]);
        const bool isLong = endsAtEdge && lineEnd > place.Right;
        // The same for all words of a line: a right edge at 100 and an ellipsis of 12 give 88.
        const float last = place.Right - float(isLong ? font.GetAdvance(Ellipsis) : 0);
        const bool isCut = isLong && rect.Right > last;
        while (isCut && rect.Right > last && !words.empty())
        {
            rect.Right -= float(font.GetAdvance(words.back()));
            words.remove_suffix(1);
        }
        runLook.Colour = run.Color.value_or(look.Colour);
        font.DrawLine(canvas, words, rect.GetPosition(), runLook, clip);
        // Runs that begin beyond last lose all their words and still end beyond it, so they draw
        // no second ellipsis.
        if (isCut && rect.Right <= last)
        {
            font.DrawLine(canvas, {&Ellipsis, 1}, {rect.Right, rect.Top}, runLook, clip);
        }
    }
}

void DrawText(GUICanvas& canvas, std::u16string_view text, const GUIFont& font, const GUIRect& place, uint32_t format,
              const TextLook& look, const GUIRect& clip)
{
    int32_t width = format & TextWrap ? int32_t(place.GetWidth()) : 0;
    DrawLayout(canvas, LayOutOnce(text, font, width), font, place, format, look, clip);
}
}
