#pragma once

#include "gui/widget/GUIListBox.h"

#include <string>
#include <vector>

// A list of texts in columns that follows what it shows: the chosen row stays chosen wherever it is then, and the list
// where the player has scrolled to. Only rows that have changed are written anew.
class RowTable
{
public:
    struct Column
    {
        int32_t Left, Right; // from the row's left edge
    };
    struct Row
    {
        uint32_t Id; // whom or what it shows
        std::vector<std::u16string> Texts;
        bool IsGrey = false;
        bool operator==(const Row&) const = default;
    };

    RowTable() = default;
    // A template says the font.
    RowTable(UI::ElementRef<UI::GUIListBox> list, std::vector<Column> columns,
             std::string_view font = "T_ChatHistoryFont")
        : List(list), Columns(std::move(columns)), Font(font)
    {
    }
    // As wide as templates of texts.
    static std::vector<Column> GetColumns(std::initializer_list<std::string_view> looks);

    void Show(std::vector<Row> rows);
    // The player has chosen another row with it.
    bool IsChoice(const UI::GUIEvent& event) const
    {
        return event.Is(UI::GUINotice::RowClicked) && event.Element->GetParent() == List.Get();
    }
    // Null while none is chosen.
    const Row* GetChosen() const;
    uint32_t GetChosenId() const; // 0 while none is
    void Choose(uint32_t id) { List->ActiveList(List->FindRow(int32_t(id))); }

private:
    void Write(size_t index, const Row& row) const;

    UI::ElementRef<UI::GUIListBox> List;
    std::vector<Column> Columns;
    std::string Font;
    std::vector<Row> Rows;
};
