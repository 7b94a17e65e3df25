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
    explicit TextColumn(UI::ElementRef<UI::GUIContainer> area) : Area(area) {}

    // All that it has put there goes.
    void Clear();

    // Wrapped, in the font and colour of a template. Links stand in it as {words|data}, coins as in GetMoneyText().
    void AddText(std::u16string_view text, std::string_view look, float indent = 0);
    // A widget of that template's size, to the right of the one before as long as there is room.
    UI::IGUIElement& AddWidget(std::string_view look);
    void Skip(float height) { Bottom += height; }

private:
    float GetRight() const;

    UI::ElementRef<UI::GUIContainer> Area;
    std::vector<UI::ElementRef<>> Content;
    float Bottom = 0;
    UI::GUIRect LastWidget; // in the row that ends at the bottom
};
