/*
 * Asks how an egg shall hatch and keeps the egg and a nest locked while the question is open.
 * OpenFor takes the locks, OnClick hands them to the request, and OnHidden drops whatever is left,
 * so a cancel needs no code of its own.
 */
#include "UILogic/pet/PetHatchUI.h"

#include "logic/pet/PetSysManager.h"
#include "UILogic/cell/ThingCell.h"

constexpr int32_t WindowId = 415000, NestButton = 415001, HatchButton = 415002, EggCell = 415003, NestCell = 415004,
                  NoNest = 415005, CancelButton = 415006;

namespace
{
// The last one in the bag.
ThingLock TakeNest()
{
    std::optional<ThingPlace> nest;
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing(
            [&](const ThingPlace& place, const Thing& thing)
            {
                const Item* item = thing.AsItem();
                if (item && item->GetItemType() == ItemType::PetNest && !item->IsLocked())
                {
                    // Each match replaces the one before. Locked nests are passed over.
                    nest = place;
                }
            });
    return nest ? ThingLock(*nest, ThingLockState::Pet) : ThingLock();
}
}

void PetHatchUI::SetUp()
{
    Open("PetMessageBoxUI.xml", WindowId);
    Cells.Add(Find(EggCell));
    Cells.Add(Find(NestCell));
}

void PetHatchUI::OpenFor(const ThingPlace& egg)
{
    // Both are let go before new ones are taken: TakeNest skips locked nests, so one still held
    // from an earlier opening would not be found.
    Egg = {};
    Nest = {};
    Egg = ThingLock(egg, ThingLockState::Pet);
    if (Egg)
    {
        Nest = TakeNest();
        Find(NoNest)->SetVisible(!Nest);
        Find(NestButton)->SetEnable(bool(Nest));
        Cells.RefreshAll();
        Show();
    }
}

void PetHatchUI::OnHidden()
{
    Egg = {};
    Nest = {};
}

CellView PetHatchUI::GetCell(int32_t id) const
{
    const std::optional<ThingPlace> place = (id == EggCell ? Egg : Nest).GetPlace();
    CellView view = ShowThing(place ? FindThing(*place) : nullptr);
    view.IsCovered = false; // it is held for this
    return view;
}

bool PetHatchUI::OnClick(int32_t id)
{
    if (id == HatchButton)
    {
        // Only the egg goes along; the nest stays in its member until OnHidden drops it.
        PetSysManager::Instance().RequestHatch(std::move(Egg));
    }
    else if (id == NestButton && Nest)
    {
        PetSysManager::Instance().RequestHatch(std::move(Egg), std::move(Nest));
    }
    else if (id != CancelButton)
    {
        // The nest button without a nest ends here too, and the window stays open.
        return false;
    }
    Hide();
    return true;
}
