#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIText.h"

namespace UI
{
// A text with links, written as {words|data}. Each link has an element over its words that takes the pointer, on each
// line it stands on: its name is the data, its id the data as a number, or -1. Windows get its hovering, leaving and
// clicks (TextClicked).
class GUIRichText final : public GUIText
{
public:
    GUIRichText() { Rules.Links = true; }

    GUIElementType GetType() const override { return GUIElementType::RichText; }

    void SetText(std::u16string_view text) override;
    void SetLinkColors(const ColorRecord& normal, const ColorRecord& hovered);
    // By what a link leads to, while the pointer is elsewhere.
    using LinkLook = std::function<ColorRecord(std::u16string_view data)>;
    void SetLinkLook(LinkLook look);

    IGUIElement* HitTest(GUIPoint point) override;
    bool OnEvent(const GUIEvent& event) override;

private:
    std::optional<ColorRecord> GetLinkColor(int32_t link) const override;
    void PlaceLinks();

    ColorRecord LinkColor = ColorRecord::FromBytes(55, 110, 245), LinkHoverColor{1, 0.5f, 0, 1};
    LinkLook Look;
    std::vector<ElementRef<GUIText>> Links; // the user id is the number of the link
};
}
