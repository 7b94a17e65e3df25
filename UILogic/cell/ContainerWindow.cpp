#include "UILogic/cell/ContainerWindow.h"

#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/cell/ThingCell.h"

void ContainerWindow::AddCells(int32_t first, int32_t count)
{
    First = first;
    Count = count;
    Cells.Add(FindAll(first, count));
    ThingContainers::Instance().AddListener(this);
}

UI::ElementRef<> ContainerWindow::FindCell(const ThingPlace& place) const
{
    int32_t cell = First;
    while (cell < First + Count && GetPlace(cell) != place)
    {
        ++cell;
    }
    return Cells.Find(cell);
}

const Thing* ContainerWindow::FindThingIn(int32_t cell) const
{
    return First <= cell && cell < First + Count ? FindThing(GetPlace(cell)) : nullptr;
}

CellView ContainerWindow::GetCell(int32_t id) const
{
    const ThingPlace place = GetPlace(id);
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
    return {HandKind(place.Container), place.Slot};
}

void ContainerWindow::OnSlotChanged(const ThingPlace& place)
{
    if (const UI::ElementRef<> cell = FindCell(place))
    {
        Cells.Refresh(cell->GetID());
    }
}
