#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIRichText.h"

#include <string_view>
#include <vector>

// Fills an area of a window from top to bottom.
class TextColumn
{
public:
    TextColumn() = default;
    // Links stand in its texts as {words|data}. Those that do not lead anywhere are words like the others.
    explicit TextColumn(UI::ElementRef<UI::GUIContainer> area, bool linksLead = true) : Area(area), LinksLead(linksLead)
    {
    }

    // All that it has put there goes. What comes next is shown from where the player has scrolled to.
    void Clear();
    void ScrollToTop() { Area->ScrollToTop(); }

    // Wrapped, in the font and colour of a template. Coins stand in it as in GetMoneyText().
    UI::GUIRichText& AddText(std::u16string_view text, std::string_view look, float indent = 0);
    // A widget of that template's size, to the right of the one before as long as there is room. None without the
    // template.
    UI::ElementRef<> AddWidget(std::string_view look, float indent = 0);
    // A line across the area.
    void AddSeparator();
    void Skip(float height) { Bottom += height; }

private:
    float GetRight() const;

    UI::ElementRef<UI::GUIContainer> Area;
    bool LinksLead = true;
    std::vector<UI::ElementRef<>> Content;
    float Bottom = 0;
    UI::GUIRect LastWidget; // in the row that ends at the bottom
};
