/*
 * Decides whether an item can be used, starts its use and follows up when the server answers.
 * UseItem goes through TryToUse, which applies the fixed rules of CheckCanUse, then asks the
 * registered checks, then lets Start choose between the server, a script and the reel function. A
 * use that the server was asked for keeps its place locked until OnAnswer or OnUsed frees it.
 * Cooldowns are started in OnUsed and not when the request leaves, so a refused use costs no
 * waiting time.
 */
#include "logic/bag/UseItemManager.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

using enum ItemUse;

namespace
{
// 0 for those that it does not have.
std::array<uint32_t, 3> GetCoolDowns(const ItemBaseAttribute& item)
{
    return {item.CDType1, item.CDType2, ThingAttributeManager::GetOwnCoolDown(item)};
}

// Job, race and sex are compared as bits: the player passes when his bit is among those of the
// item. With an item mask of 5, the bits 1 and 4 pass and 2 does not; a mask of 0 lets nobody
// pass.
ItemUse CheckPlayer(const Player& player, const ItemBaseAttribute& item)
{
    if (player.GetLevel() < item.PlayLv)
    {
        return LevelTooLow;
    }
    if (!(player.GetLook().Job & item.CharacterClass))
    {
        return WrongClass;
    }
    if (!(player.GetLook().Race & item.Race))
    {
        return WrongRace;
    }
    return player.GetLook().Sex & item.Sex ? Sent : WrongSex;
}

// The item needs some numbers to be full, and others not.
ItemUse CheckHealth(const Player& player, uint32_t limits)
{
    const bool isHPFull = player.GetHP() >= player.GetMaxHP(), isMPFull = player.GetMP() >= player.GetMaxMP(),
               isSPFull = player.GetSP() >= player.GetMaxSP();
    // Each row holds a bit of the limits, the condition that refuses, and the answer. The first
    // row that applies wins, so the order decides what the player reads: with limits of 12 and
    // both HP and MP full, he gets HPIsFull. With 12, one full number is enough to refuse.
    const std::tuple<uint32_t, bool, ItemUse> refusals[] = {{1, !isHPFull, NeedsFullHP},
                                                            {2, !isMPFull, NeedsFullMP},
                                                            {4, isHPFull, HPIsFull},
                                                            {8, isMPFull, MPIsFull},
                                                            {16, isSPFull, SPIsFull}};
    const auto found = std::ranges::find_if(refusals, [&](const auto& refusal)
                                            { return (std::get<0>(refusal) & limits) && std::get<1>(refusal); });
    return found == std::end(refusals) ? Sent : std::get<2>(*found);
}

// The server decides what it does.
bool AskServer(const ThingPlace& place)
{
    return ThingContainers::Instance().Ask(UseRequest{place}, ThingLockState::Use, {place});
}

// A function of the content, which gets the item's place.
bool CallScript(const ThingPlace& place, std::string function)
{
    if (!function.empty())
    {
        LuaSystem::Instance().Call(function, int32_t(place.Container), place.Slot);
    }
    // Tells whether there was a function to call, not how the call went.
    return !function.empty();
}

}

void UseItemManager::SetUp()
{
    Receive(&UseItemManager::OnAnswer);
    Receive(&UseItemManager::OnUsed);
}

ItemUse UseItemManager::CheckCanUse(const ThingPlace& place) const
{
    const Player& player = GetMainPlayer();
    const Thing* thing = FindThing(place);
    const Item* item = thing ? thing->AsItem() : nullptr;
    // Comes before the look at the item, so a dead player gets Dead even for an empty place.
    if (player.GetHP() == 0)
    {
        return Dead;
    }
    if (!item || item->IsLocked())
    {
        return Impossible;
    }
    if (!item->IsUsable())
    {
        return NotUsable;
    }
    const ItemBaseAttribute& attributes = item->GetAttributes();
    // A cooldown of 0 means that the item has none in that position, so it is not looked up. One
    // that still runs is enough to refuse.
    if (std::ranges::any_of(GetCoolDowns(attributes), [](uint32_t coolDown)
                            { return coolDown != 0 && CDConfiguration::Instance().GetRemaining(coolDown) != 0; }))
    {
        return CoolsDown;
    }
    if (const ItemUse use = CheckPlayer(player, attributes); use != Sent)
    {
        return use;
    }
    if (const ItemUse use = CheckHealth(player, attributes.UseSpecialLimit); use != Sent)
    {
        return use;
    }
    // The last rule depends on no item: while anything is listed against using items, the use is
    // Impossible.
    return BehaviorMutexRegistry::Instance().GetList(GuardedAction::UseItem).IsEmpty() ? Sent : Impossible;
}

ItemUse UseItemManager::UseItem(const ThingPlace& place)
{
    const ItemUse use = TryToUse(place);
    // Relies on the order of the values: 1 to 12 have a text, so WrongSex shows
    // "ItemUseErrorMsg_7", while Vetoed and Impossible stay silent here. A new refusal with a text
    // has to be numbered below Vetoed.
    if (use != Sent && use < Vetoed)
    {
        TellPlayer(Format("ItemUseErrorMsg_%u", uint8_t(use)));
    }
    return use;
}

ItemUse UseItemManager::TryToUse(const ThingPlace& place)
{
    if (const ItemUse use = CheckCanUse(place); use != Sent)
    {
        return use;
    }
    // CheckCanUse gives Sent only when an item lies there, so neither pointer is null.
    const Item& item = *FindThing(place)->AsItem();
    // The answer is turned round, because here true stands for a veto, and a single one is enough.
    if (Checks.NotifyUntil([&](IUseItemCheck& check) { return !check.CanUseItem(item); }))
    {
        return Vetoed;
    }
    return Start(place, item.GetAttributes()) ? Sent : Impossible;
}

bool UseItemManager::Start(const ThingPlace& place, const ItemBaseAttribute& item)
{
    switch (item.ItemUseType)
    {
    case 0:
    case 2:
    case 4: return AskServer(place);
    case 1:
    case 5: return CallScript(place, item.ClientScript);
    // Until SetReelUse has been called there is no function, and the use fails as Impossible.
    case 3: return BeginReel && BeginReel(place);
    default: return false;
    }
}

float UseItemManager::GetCoolDownFraction(uint32_t thing)
{
    float most = 0;
    if (const ItemBaseAttribute* item = ThingAttributeManager::Instance().FindItemAttribute(thing))
    {
        const CDConfiguration& times = CDConfiguration::Instance();
        for (uint32_t coolDown : GetCoolDowns(*item))
        {
            // A cooldown without a configured time counts as 0, which also avoids a division by
            // zero. With 3000 left of 12000 and 5000 left of 10000, the fractions are 0.25 and
            // 0.5, and the result is 0.5.
            const uint32_t whole = times.GetConfigTime(coolDown), left = whole ? times.GetRemaining(coolDown) : 0;
            most = std::max(most, whole ? std::min(float(left) / float(whole), 1.0f) : 0);
        }
    }
    return most;
}

void UseItemManager::OnAnswer(const ItemUseAnswer& answer)
{
    // An answer that is not the final one leaves the lock in place.
    if (answer.IsOver)
    {
        ThingContainers::Instance().Free(answer.Place, ThingLockState::Use);
    }
}

void UseItemManager::OnUsed(const ItemUsed& used)
{
    // Done before the attributes are looked up, so the place is freed even when the item's id is
    // unknown.
    ThingContainers::Instance().Free(used.Place, ThingLockState::Use);
    if (const ItemBaseAttribute* item = ThingAttributeManager::Instance().FindItemAttribute(used.Thing))
    {
        for (uint32_t coolDown : GetCoolDowns(*item))
        {
            if (coolDown != 0)
            {
                CDConfiguration::Instance().StartConfigured(coolDown);
            }
        }
    }
    // Comes last, so that listeners who ask for the cooldown find it already started.
    Listeners.Notify([&](IUseItemEvent& listener) { listener.OnItemUsed(used.Thing); });
}
