/*
 * Connects cells with slots of containers by way of the derived window's GetPlace. Showing,
 * carrying and dropping go from the cell to its place. A change in a slot goes the other way:
 * FindCell tries the ids from AddCells, and a slot that no cell shows at present is passed over.
 */
#include "UILogic/cell/ContainerWindow.h"

#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/cell/ThingCell.h"

void ContainerWindow::AddCells(int32_t first, int32_t count)
{
    for (int32_t cell = first; cell < first + count; ++cell)
    {
        Shown.push_back(cell);
    }
    Cells.Add(FindAll(first, count));
    ThingContainers::Instance().AddListener(this);
}

UI::ElementRef<> ContainerWindow::FindCell(const ThingPlace& place) const
{
    const auto cell = std::ranges::find(Shown, place, [this](int32_t each) { return GetPlace(each); });
    return cell == Shown.end() ? UI::ElementRef<>() : Cells.Find(*cell);
}

const Thing* ContainerWindow::FindThingIn(int32_t cell) const
{
    // GetPlace would make a meaningless slot out of the id of another widget, so the id is checked
    // first.
    return std::ranges::count(Shown, cell) ? FindThing(GetPlace(cell)) : nullptr;
}

CellView ContainerWindow::GetCell(int32_t id) const
{
    const ThingPlace place = GetPlace(id);
    // With 20 slots, slot 19 shows its content, and from slot 20 on there is a lock with a text.
    if (place.Slot < ThingContainers::Instance().Get(place.Container).GetSlotCount())
    {
        return ShowThing(FindThing(place));
    }
    return {.IsClosed = true, .Tip = GetMessageText(IsStorage(place.Container) ? "Storage_Lock" : "Bag_Lock")};
}

HandSource ContainerWindow::GetHandSource(int32_t id) const
{
    return TakeThing(GetPlace(id));
}

HandTarget ContainerWindow::GetHandTarget(int32_t id) const
{
    const ThingPlace place = GetPlace(id);
    // The cast needs the same number for a container in both enums.
    return {HandKind(place.Container), place.Slot};
}

void ContainerWindow::OnSlotChanged(const ThingPlace& place)
{
    if (const UI::ElementRef<> cell = FindCell(place))
    {
        Cells.Refresh(cell->GetID());
    }
}
