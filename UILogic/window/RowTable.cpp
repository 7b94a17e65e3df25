/*
 * Compares new rows with a copy of those shown last and touches the list box only where they
 * differ. An item has the same index in the list as its row has in Rows, so both must grow and
 * shrink together.
 */
#include "UILogic/window/RowTable.h"

#include "gui/layout/UILoader.h"
#include "gui/widget/GUIText.h"
#include "UILogic/window/ListRow.h"

std::vector<RowTable::Column> RowTable::GetColumns(std::initializer_list<std::string_view> looks)
{
    std::vector<Column> columns;
    for (const std::string_view look : looks)
    {
        const UI::GUIRect& place = UILoader::Instance().GetTemplate(look).Rectangle;
        columns.push_back({int32_t(place.Left), int32_t(place.Right)});
    }
    return columns;
}

void RowTable::Show(std::vector<Row> rows)
{
    if (!List) // the layout does not have it
    {
        return;
    }
    // Remembered by id and before any change, because rows may move: if id 7 goes from the third
    // row to the first, Choose() below finds it there.
    const auto chosen = uint32_t(List->GetActiveId());
    while (Rows.size() > rows.size())
    {
        // Taking from the end leaves the indexes of the other items as they are.
        List->RemoveItem(int32_t(Rows.size()) - 1);
        Rows.pop_back();
    }
    for (size_t i = 0; i < rows.size(); ++i)
    {
        if (i == Rows.size())
        {
            UI::GUIListItem& item = AddRow(*List, Font, {});
            for (const Column& column : Columns)
            {
                AddCell(item, Font, {u"", column.Left, column.Right});
            }
            // An empty row stands for the new item, so the comparison below finds the difference
            // and has it written.
            Rows.emplace_back();
        }
        if (Rows[i] != rows[i])
        {
            Write(i, rows[i]);
        }
    }
    Rows = std::move(rows);
    Choose(chosen);
}

void RowTable::Write(size_t index, const Row& row) const
{
    constexpr ColorRecord yellow = ColorRecord::FromBytes(255, 255, 0), grey = ColorRecord::FromBytes(128, 128, 128);
    UI::GUIListItem* item = List->GetListItem(int32_t(index));
    // Choose() looks for this id, so it must follow the row's content and not its place.
    item->SetID(int32_t(row.Id));
    for (size_t column = 0; column < Columns.size(); ++column)
    {
        UI::IGUIElement* text = item->GetChild(int32_t(column));
        // A row with fewer texts than columns clears the rest, or the cells would keep those of
        // the row before.
        text->SetText(column < row.Texts.size() ? row.Texts[column] : u"");
        text->SetFontColor(row.IsGrey ? grey : yellow);
    }
}

const RowTable::Row* RowTable::GetChosen() const
{
    // A negative index becomes a huge number here, so one comparison covers both ends.
    const auto index = size_t(List->GetActiveList());
    return index < Rows.size() ? &Rows[index] : nullptr;
}

uint32_t RowTable::GetChosenId() const
{
    const Row* row = GetChosen();
    return row ? row->Id : 0;
}
