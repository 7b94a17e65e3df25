#include "gui/widget/GUIText.h"

#include "gui/widget/ElementRef.h"

#include <algorithm>

namespace UI
{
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
    if (!(Format & TextWrap))
    {
        rect.Right = rect.Left + float(GetLayout().GetWidth());
    }
    SetRect(rect);
}

void GUIText::AddSegment(const TextSegment& segment)
{
    Segments.push_back(segment);
    Rules.Names = true;
    Renew();
}

TextSegment* GUIText::GetSegment(size_t index)
{
    return index < Segments.size() ? &Segments[index] : nullptr;
}

void GUIText::ClearSegments()
{
    Segments.clear();
    Renew();
}

const TextSegment* GUIText::GetHoveredSegment() const
{
    return FindSegment(HoveredLink);
}

std::u16string GUIText::GetHoverText() const
{
    return GetHoveredSegment() ? std::u16string(GetLayout().GetLinkData(HoveredLink)) : u"";
}

GUIRect GUIText::GetHoverRect() const
{
    const std::vector<TextRun>& runs = GetLayout().Runs;
    auto run = GetHoveredSegment() ? std::ranges::find(runs, HoveredLink, &TextRun::Link) : runs.end();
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
        HoverSegment(event, FindSegmentAt(event.GetPoint()));
    }
    else if (event.Is(GUINotice::Left) && event.Element == this)
    {
        IsPressed = false;
        HoverSegment(event, -1);
    }
    if (self && Font && event.Is(MouseAction::LeftUp) && std::exchange(IsPressed, false))
    {
        FireScriptEvent(ScriptEvent::TextSelect);
        return !self || Notify(GUINotice::TextClicked, event);
    }
    if (self && Font && event.Is(MouseAction::Moved))
    {
        Notify(GUINotice::TextMoved, event);
    }
    return !self || Deliver(event);
}

int32_t GUIText::FindSegmentAt(GUIPoint point) const
{
    for (const TextRun& run : GetLayout().Runs)
    {
        if (FindSegment(run.Link) && GetRunPlace(run).Contains(point - GetRect().GetPosition()))
        {
            return run.Link;
        }
    }
    return -1;
}

void GUIText::HoverSegment(const GUIEvent& event, int32_t link)
{
    if (link == HoveredLink)
    {
        return;
    }
    ElementRef self(*this);
    if (link < 0) // whoever hears it can still ask which one it was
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
    Renew(link);
    if (link >= 0)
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
    const Source source{Font, Format & TextWrap ? int32_t(GetTextPlace(LocalRect).GetWidth()) : 0};
    if (source == LaidOut)
    {
        return Layout;
    }
    LaidOut = source;
    if (!Font)
    {
        Layout = {};
        return Layout;
    }
    LayOutText(Text, Rules, *Font, source.Width, Layout);
    for (TextRun& run : Layout.Runs)
    {
        if (std::optional<ColorRecord> color = run.Link < 0 ? std::nullopt : GetLinkColor(run.Link))
        {
            run.Color = color;
        }
    }
    return Layout;
}

void GUIText::Renew(int32_t hoveredLink)
{
    HoveredLink = hoveredLink;
    LaidOut = std::nullopt;
    Auto();
    Changed();
}

GUIRect GUIText::GetRunPlace(const TextRun& run) const
{
    return GetRunRect(GetLayout(), run, GetTextPlace(LocalRect.MovedTo({})), Format);
}

const TextSegment* GUIText::FindSegment(int32_t link) const
{
    const TextLayout& layout = GetLayout();
    if (size_t(link) >= layout.Links.size())
    {
        return nullptr;
    }
    std::u16string_view name = layout.GetLinkData(link);
    auto isMeant = [&](const TextSegment& segment) {
        return std::ranges::all_of(segment.Keys,
                                   [&](const std::u16string& key) { return name.find(key) != name.npos; });
    };
    auto segment = std::ranges::find_if(Segments, isMeant);
    return segment == Segments.end() ? nullptr : &*segment;
}

std::optional<ColorRecord> GUIText::GetLinkColor(int32_t link) const
{
    const TextSegment* segment = link == HoveredLink ? FindSegment(link) : nullptr;
    return segment ? std::optional(segment->Color) : std::nullopt;
}
}
