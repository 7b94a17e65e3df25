/*
 * Keeps a layout of the text and answers from it what is drawn, how large it is and what is under
 * the pointer. GetLayout makes it anew by itself when the font or the wrap width differs; other
 * changes must go through Renew. Segments are patterns: a piece of the layout reacts when one of
 * them fits. Pointer events go through FindPieceAt to HoverPiece, and since a script or notice may
 * end the element, an ElementRef tells whether to go on.
 */
#include "gui/widget/GUIText.h"

#include "gui/widget/ElementRef.h"

#include <algorithm>

namespace UI
{
namespace
{
// As keys know it, and those who ask for it.
std::u16string WithMarks(std::u16string_view piece)
{
    // The piece "red door" becomes "&red door&": the keys "door" and "&red door&" are in it, but
    // "&door&" is not.
    return u'&' + std::u16string(piece) + u'&';
}
}

void GUIText::SetText(std::u16string_view text)
{
    if (text != Text)
    {
        IGUIElement::SetText(text);
        Renew();
    }
}

void GUIText::SetFont(const GUIFont* font)
{
    // No Renew is needed, as GetLayout compares the font; only the size must follow.
    IGUIElement::SetFont(font);
    Auto();
}

void GUIText::SetRules(const TextRules& rules)
{
    Rules = rules;
    Renew();
}

void GUIText::AppendLine(std::u16string_view text)
{
    SetText((Text.empty() ? u"" : Text + u'\n').append(text));
}

void GUIText::AppendColoredLine(std::u16string_view text, const ColorRecord& color)
{
    AppendLine(text);
    SetFontColor(color);
}

void GUIText::RemoveFirstLine()
{
    size_t end = Text.find(u'\n');
    if (end != Text.npos)
    {
        SetText(std::u16string(Text, end + 1));
    }
}

int32_t GUIText::GetLineCount() const
{
    return int32_t(GetLayout().LineWidths.size());
}

int32_t GUIText::LineAt(GUIPoint point) const
{
    GUIPoint inside = point - GetRect().GetPosition();
    for (const TextRun& run : GetLayout().Runs)
    {
        GUIRect place = GetRunPlace(run);
        // Only the height is compared with the run, so a point beside a short line still finds it.
        if (place.Top <= inside.Y && inside.Y < place.Bottom && GetRect().Contains(point))
        {
            return int32_t(run.Line);
        }
    }
    return -1;
}

int32_t GUIText::GetTextHeight() const
{
    return GetLayout().GetHeight();
}

bool GUIText::IsCut() const
{
    // True only with TextCutAtEdge set and TextWrap not set.
    return (Format & (TextCutAtEdge | TextWrap)) == TextCutAtEdge &&
           float(GetLayout().GetWidth()) > GetTextPlace(LocalRect).GetWidth();
}

void GUIText::Auto()
{
    if (!IsAuto || !Font)
    {
        return;
    }
    GUIRect rect = LocalRect;
    rect.Bottom = rect.Top + float(GetTextHeight());
    // A wrapped text keeps its width, because its height was worked out from it.
    if (!(Format & TextWrap))
    {
        rect.Right = rect.Left + float(GetLayout().GetWidth());
    }
    SetRect(rect);
}

void GUIText::AddSegment(const TextSegment& segment)
{
    Segments.push_back(segment);
    Rules.Segments = true;
    Renew();
}

TextSegment* GUIText::GetSegment(size_t index)
{
    // Points into the vector, so it is good only until segments are added or cleared. A colour
    // changed through it shows once the layout is made again.
    return index < Segments.size() ? &Segments[index] : nullptr;
}

void GUIText::ClearSegments()
{
    Segments.clear();
    Renew();
}

const TextSegment* GUIText::GetHoveredSegment() const
{
    return FindSegment(HoveredPiece);
}

std::u16string GUIText::GetHoverText() const
{
    return GetHoveredSegment() ? WithMarks(GetLayout().GetSegment(HoveredPiece)) : u"";
}

GUIRect GUIText::GetHoverRect() const
{
    const std::vector<TextRun>& runs = GetLayout().Runs;
    // If the piece has several runs, the place of the first one is given.
    auto run = GetHoveredSegment() ? std::ranges::find(runs, HoveredPiece, &TextRun::Segment) : runs.end();
    return run == runs.end() ? GetRect() : GetRunPlace(*run).MovedBy(GetRect().GetPosition());
}

bool GUIText::OnEvent(const GUIEvent& event)
{
    if (event.Is(MouseAction::LeftDown))
    {
        IsPressed = true;
        return true;
    }
    ElementRef self(*this);
    if (event.Is(MouseAction::Moved) || event.Is(MouseAction::LeftUp))
    {
        HoverPiece(event, FindPieceAt(event.GetPoint()));
    }
    else if (event.Is(GUINotice::Left) && event.Element == this)
    {
        IsPressed = false;
        HoverPiece(event, -1);
    }
    // The exchange clears the press as it reads it, so a release without a press before it is no
    // click.
    if (self && Font && event.Is(MouseAction::LeftUp) && std::exchange(IsPressed, false))
    {
        FireScriptEvent(ScriptEvent::TextSelect);
        // An element that has ended counts as having dealt with the event.
        return !self || Notify(GUINotice::TextClicked, event);
    }
    if (self && Font && event.Is(MouseAction::Moved))
    {
        Notify(GUINotice::TextMoved, event);
    }
    return !self || Deliver(event);
}

int32_t GUIText::FindPieceAt(GUIPoint point) const
{
    for (const TextRun& run : GetLayout().Runs)
    {
        if (GetRunPlace(run).Contains(point - GetRect().GetPosition()) && FindSegment(run.Segment))
        {
            return run.Segment;
        }
    }
    return -1;
}

void GUIText::HoverPiece(const GUIEvent& event, int32_t piece)
{
    // Going straight from piece 2 to piece 5 sends no leaving events, only the hovering of 5.
    if (piece == HoveredPiece)
    {
        return;
    }
    ElementRef self(*this);
    if (piece < 0) // whoever hears it can still ask which one it was
    {
        FireScriptEvent(ScriptEvent::TextLeft);
        if (self)
        {
            Notify(GUINotice::SegmentLeft, event);
        }
    }
    if (!self)
    {
        return;
    }
    // For a piece that is entered the events come after this, so that GetHoverText already tells
    // the new one.
    Renew(piece);
    if (piece >= 0)
    {
        FireScriptEvent(ScriptEvent::TextHovered);
        if (self)
        {
            Notify(GUINotice::SegmentHovered, event);
        }
    }
}

void GUIText::DrawWords(const View& view, const TextLook& look) const
{
    DrawLayout(view.Canvas, GetLayout(), *Font, view.Place, Format, look, view.Clip);
}

const TextLayout& GUIText::GetLayout() const
{
    // Width 0 stands for no wrapping, so resizing an unwrapped text does not lay it out again.
    const Source source{Font, Format & TextWrap ? int32_t(GetTextPlace(LocalRect).GetWidth()) : 0};
    if (source == LaidOut)
    {
        return Layout;
    }
    // Noted before the work is done, because GetHoveredSegment and GetLinkColor below may ask for
    // the layout again and would otherwise start it over without end. They must come after
    // LayOutText, whose result they read.
    LaidOut = source;
    if (!Font)
    {
        Layout = {};
        return Layout;
    }
    LayOutText(Text, Rules, *Font, source.Width, Layout);
    const TextSegment* hovered = GetHoveredSegment();
    for (TextRun& run : Layout.Runs)
    {
        if (std::optional<ColorRecord> color = run.Link < 0 ? std::nullopt : GetLinkColor(run.Link))
        {
            run.Color = color;
        }
        // Comes after the link's colour and so wins over it.
        if (hovered && run.Segment == HoveredPiece)
        {
            run.Color = hovered->Color;
        }
    }
    return Layout;
}

void GUIText::Renew(int32_t hoveredPiece)
{
    // A piece number means something only in its own layout, so it is forgotten unless the caller
    // gives one. The old layout has to be dropped before Auto measures the text.
    HoveredPiece = hoveredPiece;
    LaidOut = std::nullopt;
    Auto();
    Changed();
}

GUIRect GUIText::GetRunPlace(const TextRun& run) const
{
    // Measured from the element's own corner; callers take GetRect's position off the pointer or
    // add it to the result.
    return GetRunRect(GetLayout(), run, GetTextPlace(LocalRect.MovedTo({})), Format);
}

const TextSegment* GUIText::FindSegment(int32_t piece) const
{
    const TextLayout& layout = GetLayout();
    // Also catches -1, which turns into a huge size_t.
    if (size_t(piece) >= layout.Segments.size())
    {
        return nullptr;
    }
    const std::u16string words = WithMarks(layout.GetSegment(piece));
    auto isMeant = [&](const TextSegment& segment) {
        // The keys may stand in any order. A segment without keys fits every piece, and of several
        // that fit, the first one added wins.
        return std::ranges::all_of(segment.Keys,
                                   [&](const std::u16string& key) { return words.find(key) != words.npos; });
    };
    auto segment = std::ranges::find_if(Segments, isMeant);
    return segment == Segments.end() ? nullptr : &*segment;
}
}
