/*
 * Holds what both stall windows share: cells, the chosen slot, and the prices of one and of all.
 * The derived class supplies the goods through GetData and its own first widget id, from which the
 * others are counted. A click goes through OnCellClick to Choose, which redraws at once.
 */
#include "UILogic/trade/StallWindow.h"

#include "UILogic/trade/StallQuestion.h"
#include "UILogic/window/MoneyTexts.h"

namespace
{
constexpr int32_t FirstCell = 20, GoldOfOne = 101, GoldOfAll = 104, UnusedPanel = 111; // silver and copper follow
}

void StallWindow::Open(std::string_view layout)
{
    LayoutWindow::Open(layout, First);
    // Only the cells for things; a window that shows pets calls AddPetCells after this.
    Cells.Add(FindAll(First + FirstCell, StallData::FirstPet));
    FindOptional(First + UnusedPanel)->SetVisible(false);
    StallManager::Instance().AddListener(this);
}

void StallWindow::AddPetCells()
{
    for (int32_t cell = StallData::FirstPet; cell < StallData::CellCount; ++cell)
    {
        Cells.Add(FindOptional(First + FirstCell + cell));
    }
}

int32_t StallWindow::GetSlot(int32_t cell) const
{
    // With First at 450000, the widget 450023 is slot 3.
    return cell - First - FirstCell;
}

// The count is that of things for sale, not of those in the bag, and nothing covers the picture.
CellView StallWindow::GetCell(int32_t id) const
{
    const StallEntry* entry = GetData().Get(GetSlot(id));
    CellView view = entry ? ShowStallEntry(*entry) : CellView();
    view.Count = entry ? entry->Count : 0;
    view.IsCovered = false;
    // The choice may rest on an empty slot, which is not marked.
    view.IsChosen = entry && GetSlot(id) == Chosen;
    return view;
}

void StallWindow::OnCellClick(int32_t id, bool)
{
    Choose(GetSlot(id));
}

void StallWindow::Choose(int32_t slot)
{
    Chosen = slot;
    // Refresh is virtual, so the buttons of the derived window follow the choice too.
    Refresh();
}

void StallWindow::Refresh()
{
    Cells.RefreshAll();
    const StallEntry* entry = GetChosen();
    const MoneyTexts one{FindAll(First + GoldOfOne, 3)}, all{FindAll(First + GoldOfAll, 3)};
    if (entry)
    {
        one.Show(entry->Price);
        all.Show(entry->GetTotal(entry->Count));
    }
    else
    {
        one.Clear();
        all.Clear();
    }
}
