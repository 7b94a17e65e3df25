/*
 * Keeps a child text element over each layout run that belongs to a link, so that the usual hit
 * test and hovering work for links. PlaceLinks matches elements to runs after SetText and again
 * before a hit test, since the lines may have moved in between. Hovering a child makes the layout
 * anew, and that asks GetLinkColor for the colours.
 */
#include "gui/widget/GUIRichText.h"

#include "gui/widget/GUIManager.h"
#include "platform/Text.h"

#include <charconv>

namespace UI
{
namespace
{
// -1 for anything but digits, and for what does not fit.
int32_t ToId(std::string_view data)
{
    // "12" gives 12; "12a" ends too early and gives -1; "-5" is read in full and raised to -1.
    int32_t id = -1;
    auto [end, error] = std::from_chars(data.data(), data.data() + data.size(), id);
    return error == std::errc() && end == data.data() + data.size() ? std::max(id, -1) : -1;
}
}

void GUIRichText::SetText(std::u16string_view text)
{
    GUIText::SetText(text);
    PlaceLinks();
}

void GUIRichText::SetLinkColors(const ColorRecord& normal, const ColorRecord& hovered)
{
    LinkColor = normal;
    LinkHoverColor = hovered;
    Renew();
}

void GUIRichText::SetLinkLook(LinkLook look)
{
    Look = std::move(look);
    Renew();
}

IGUIElement* GUIRichText::HitTest(GUIPoint point)
{
    if (IsVisible() && LocalRect.Contains(point)) // whatever has changed its lines since
    {
        PlaceLinks();
    }
    return GUIText::HitTest(point);
}

bool GUIRichText::OnEvent(const GUIEvent& event)
{
    // The notice is from a link element. Link colours are stored in the layout, so it has to be
    // made anew to show or drop the hover colour.
    if (event.Element != this && (event.Is(GUINotice::Hovered) || event.Is(GUINotice::Left)))
    {
        Renew();
    }
    return GUIText::OnEvent(event);
}

std::optional<ColorRecord> GUIRichText::GetLinkColor(int32_t link) const
{
    const IGUIElement* hovered = GUIManager::Instance().GetHoverElement();
    // A link broken over two lines has two elements with the same user id, so hovering one colours
    // both.
    bool isHovered = hovered && hovered->GetParent() == this && hovered->GetUserID() == link;
    return isHovered ? LinkHoverColor : Look ? Look(GetLayout().GetLinkData(link)) : LinkColor;
}

void GUIRichText::PlaceLinks()
{
    size_t count = 0;
    for (const TextRun& run : GetLayout().Runs)
    {
        if (run.Link < 0)
        {
            continue;
        }
        Links.resize(std::max(Links.size(), count + 1));
        ElementRef<GUIText>& element = Links[count++];
        if (!element)
        {
            element = GUIManager::Instance().AddText({}, this);
            element->SetCanHover(true);
        }
        GUIText& link = *element;
        std::string data = WideToUtf8(GetLayout().GetLinkData(run.Link));
        link.SetRect(GetRunPlace(run));
        link.SetFont(Font);
        link.SetName(data);
        link.SetID(ToId(data));
        link.SetUserID(run.Link);
    }
    // With five elements from before and three link runs now, the last two are closed.
    for (; Links.size() > count; Links.pop_back())
    {
        Links.back()->Close();
    }
}
}
