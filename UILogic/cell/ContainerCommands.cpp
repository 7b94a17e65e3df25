/*
 * Tells HandShow what a drop does for each pair of source and target, and sends the requests that
 * follow from it. Moving, splitting and destroying look for the thing again with FindSameThing,
 * because its slot can change while it is carried or a question is open. Splitting waits for a
 * number from ItemCounterUI and throwing away for the player's consent, so those requests go out
 * from a callback. ShowRefusal puts the reasons for a refusal into words.
 */
#include "UILogic/cell/ContainerCommands.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/EquipManage.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/window/ItemCounterUI.h"

namespace
{
void Move(const HandSource& source, const HandTarget& target)
{
    const ThingPlace from = source.GetPlace(), to = target.GetPlace();
    const Thing* thing = FindSameThing(source);
    // Back on its own slot, or no longer the thing he took: nothing is sent.
    if (!thing || from == to)
    {
        return;
    }
    if (!source.IsSplit)
    {
        ShowRefusal(ThingContainers::Instance().RequestMove(from, to), from.Container);
        return;
    }
    // Keeps a copy of the source and not the pointer to the thing, which may be gone by the time
    // he has entered a number.
    const auto split = [=](uint32_t count)
    {
        if (FindSameThing(source))
        {
            ShowRefusal(ThingContainers::Instance().RequestSplit(from, to, count), from.Container);
        }
    };
    if (!FindThing(to)) // or no number would do
    {
        // One has to stay behind: of 20 he can split off 19 at most.
        ItemCounterUI::Instance().Open(thing->GetCount() - 1u, split);
    }
}

void Destroy(const HandSource& source)
{
    const ThingPlace place = source.GetPlace();
    const ThingResult result =
        FindSameThing(source) ? ThingContainers::Instance().RequestDestroy(place) : ThingResult::NoSuchThing;
    ShowRefusal(result, place.Container);
    // ShowRefusal has no words for a thing that is gone, so he reads here that there was nothing
    // to destroy.
    if (result != ThingResult::Sent && result != ThingResult::CannotDestroy) // of which he has read
    {
        TellPlayer("DelItem_Nothing");
    }
}

// All of them go, however few he has meant to take. When there are more by the time of his answer, he is asked anew.
void ThrowAway(const HandSource& source, const HandTarget& ground)
{
    const Thing* thing = FindSameThing(source);
    if (!thing || !thing->GetAttributes().Destroy)
    {
        return Destroy(source); // he reads at once that it cannot be
    }
    const uint32_t count = thing->GetCount();
    // The count is the one he was asked about. Asked about 5, he is asked again if there are 8
    // now; with 3 left they are destroyed. If the thing is gone, Destroy tells him.
    const auto agree = [=]
    {
        const Thing* now = FindSameThing(source);
        now && now->GetCount() > count ? ThrowAway(source, ground) : Destroy(source);
    };
    const std::u16string words = thing->GetName() + (count > 1 ? Format(u" (%u)", count) : u"");
    AskPlayer(FillText("DelItem", {{u"{%ThingName}", words}}), agree);
}

void PutOn(const HandSource& source, const HandTarget& target)
{
    EquipManage::ShowEquipError(EquipManage::Instance().Equip(source.GetPlace(), target.Index));
}

void TakeOff(const HandSource& source, const HandTarget& target)
{
    EquipManage::ShowEquipError(EquipManage::Instance().Unequip(source.Index, target.Index));
}
}

void ShowRefusal(ThingResult result, ContainerType container)
{
    const char* why = result == ThingResult::WrongCount      ? "SplitNumErr"
                      : result == ThingResult::CannotStore   ? "CannotStorage"
                      : result == ThingResult::CannotDestroy ? "CannotDestroy"
                      : result == ThingResult::WrongBag      ? "CannotIntoNBag"
                                                             : nullptr;
    // Results without a text, such as Sent, pass in silence. The container chooses the prefix:
    // WrongCount in a storage reads "eSE_SplitNumErr", in a bag "eBE_SplitNumErr".
    if (why)
    {
        InformPlayer(GetMessageText(std::string(IsStorage(container) ? "eSE_" : "eBE_") + why));
    }
}

void AddContainerCommands(HandKind container)
{
    HandShow::Instance().AddCommand(container, container, Move);
    HandShow::Instance().AddCommand(container, HandKind::Ground, ThrowAway);
}

// Both functions are copied into several commands that outlive this call, so they must not refer
// to locals of the caller.
void AddSlotCommands(HandKind window, std::function<void(const ThingPlace& place, int32_t slot)> put,
                     std::function<void(int32_t slot)> remove)
{
    const auto drop = [put = std::move(put)](const HandSource& source, const HandTarget& target)
    {
        // The slot of the bag may hold something else by now. Taking out needs no such test here,
        // as it passes on just the slot's number.
        if (FindSameThing(source))
        {
            put(source.GetPlace(), target.Index);
        }
    };
    const auto take = [remove = std::move(remove)](const HandSource& source, const HandTarget&)
    { remove(source.Index); };
    for (HandKind bag : {HandKind::NormalBag, HandKind::QuestBag})
    {
        HandShow::Instance().AddCommand(bag, window, drop);
        HandShow::Instance().AddCommand(window, bag, take);
    }
    HandShow::Instance().AddCommand(window, HandKind::Ground, take);
}

// Only the normal bag is linked with what he wears; quest things get no command here.
void AddEquipCommands()
{
    HandShow::Instance().AddCommand(HandKind::NormalBag, HandKind::EquipmentShow, PutOn);
    HandShow::Instance().AddCommand(HandKind::EquipmentShow, HandKind::NormalBag, TakeOff);
}
