#pragma once

#include "gui/widget/GUIListBox.h"

#include <initializer_list>
#include <optional>
#include <string_view>

// A text in a row, between two places that count from the row's left edge.
struct RowCell
{
    std::u16string_view Text;
    int32_t Left, Right;
    std::optional<ColorRecord> Color = {}; // otherwise that of the template for its font
};

// Adds a row. A template says the font of its texts; all rows are lit alike. The id says whom or what it shows: the
// list gives it back for the chosen row (GetActiveId), and finds the row by it (FindRow).
UI::GUIListItem& AddRow(UI::GUIListBox& list, std::string_view font, std::initializer_list<RowCell> cells,
                        int32_t id = -1);

// One more text for such a row.
void AddCell(UI::GUIListItem& row, std::string_view font, const RowCell& cell);

// The texts of a row that has no room for all of them, or of a cut text that the pointer can be on; empty otherwise,
// and for other widgets.
std::u16string GetCutTexts(const UI::IGUIElement& row);
