#include "UILogic/cell/ContainerCommands.h"

#include "core/message/AskPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/cell/ItemCounterUI.h"

namespace
{
// By the time he has answered, another thing may lie there.
uint64_t GetThingNumber(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    return thing ? thing->GetNumber() : 0;
}

void Move(const HandSource& source, const HandTarget& target)
{
    const ThingPlace from = source.GetPlace(), to = target.GetPlace();
    if (from == to)
    {
        return;
    }
    if (!source.IsSplit)
    {
        ShowDragError(ThingContainers::Instance().RequestMove(from, to));
        return;
    }
    const auto split = [=, thing = GetThingNumber(from)](uint32_t count)
    {
        if (thing == GetThingNumber(from))
        {
            ShowDragError(ThingContainers::Instance().RequestSplit(from, to, count));
        }
    };
    ItemCounterUI::Instance().Open(source.Count - 1, split);
}

void ThrowAway(const HandSource& source, const HandTarget&)
{
    const ThingPlace place = source.GetPlace();
    const auto destroy = [=, thing = GetThingNumber(place)]
    {
        if (thing == GetThingNumber(place))
        {
            ShowDragError(ThingContainers::Instance().RequestDestroy(place));
        }
    };
    AskPlayer(GetMessageText("DelItem"), destroy);
}
}

void AddContainerCommands(HandKind container)
{
    HandShow::Instance().AddCommand(container, container, Move);
    HandShow::Instance().AddCommand(container, HandKind::Ground, ThrowAway);
}

void ShowDragError(ThingResult result)
{
    switch (result)
    {
    case ThingResult::WrongCount: return InformPlayer(GetMessageText("eBE_SplitNumErr"));
    case ThingResult::CannotMerge: return InformPlayer(GetMessageText("eBE_CannotMerge"));
    default: return;
    }
}
