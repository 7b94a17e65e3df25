/*
 * Reads the gifts from two tables, follows which one the server has ready, and counts down to it.
 * OnState sets the gift and its time, SlowTick tells the listeners of both, RequestDraw asks for
 * the gift once the time is over, and OnAnswer closes the request. Gift points into Gifts, so that
 * map must not be filled anew while a gift is set. While the timer Answer runs, the countdown is
 * silent and no second request goes out.
 */
#include "logic/activity/RookieGiftManager.h"

#include "core/config/ClientConfig.h"
#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/thing/ThingContainers.h"
#include "logic/thing/ThingInfo.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
// The n-th row of the texts belongs to the n-th gift.
std::map<uint32_t, RookieGiftRecord> ReadGifts(const std::vector<XMLRow>& rows, const std::vector<XMLRow>& texts)
{
    constexpr const char* callings[] = {"WarriorThing", "ArcherThing", "WizardThing", "BardThing"};
    std::map<uint32_t, RookieGiftRecord> gifts;
    // The tables are matched by position alone, so a row put into one needs its partner at the
    // same place in the other. Rows beyond the shorter table are left out.
    for (size_t i = 0; i < std::min(rows.size(), texts.size()); ++i)
    {
        uint32_t number = 0;
        rows[i].Read("GiftNumber", number);
        const auto [added, isNew] = gifts.try_emplace(number);
        // Of two rows with the same number the first one stays. A row without a number has made an
        // entry 0 by now, which is erased at the end.
        if (number == 0 || !isNew)
        {
            LogSys("RookieGiftConfig.xml has gift %u twice, or without a number", number);
            continue;
        }
        RookieGiftRecord& gift = added->second;
        rows[i].Read("Texture", gift.Texture);
        rows[i].Read("Icon", gift.Icon);
        rows[i].Read("Money", gift.Money);
        rows[i].Read("BindMoney", gift.BindMoney);
        rows[i].Read("Exp", gift.Exp);
        rows[i].Read("EquipEnergy", gift.EquipEnergy);
        const auto readThings = [&](const char* name, std::vector<int32_t>& things)
        {
            rows[i].Read(name, things);
            // GetThings looks these numbers up again and expects to find each of them, so unknown
            // ones have to go here.
            const auto isUnknown = [=](int32_t thing)
            {
                const bool isKnown = ThingInfo::Instance().Find(uint32_t(thing));
                if (!isKnown)
                {
                    LogSys("Gift %u has a thing %d that ThingInfo.xml does not", number, thing);
                }
                return !isKnown;
            };
            std::erase_if(things, isUnknown);
        };
        readThings("NormalThing", gift.NormalThing);
        for (size_t calling = 0; calling < gift.ClassThings.size(); ++calling)
        {
            readThings(callings[calling], gift.ClassThings[calling]);
        }
        texts[i].Read("GiftName", gift.GiftName);
        texts[i].Read("Message", gift.Message);
        texts[i].Read("OverMessage", gift.OverMessage);
    }
    gifts.erase(0);
    return gifts;
}
}

void RookieGiftManager::SetUp()
{
    Receive(&RookieGiftManager::OnState);
    Receive(&RookieGiftManager::OnAnswer);
    XMLBase table, texts;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Thing/RookieGiftConfig.xml");
    texts.Load(ClientConfig::Instance().GetLocalizationPath() + "Text/RookieGiftText.xml");
    Gifts = ReadGifts(table.GetRows(), texts.GetRows());
}

void RookieGiftManager::OnState(const RookieGiftState& state)
{
    // The timer takes a signed number; without the limit a count above INT32_MAX would turn
    // negative in the cast.
    Time.Start(int32_t(std::min<uint32_t>(state.Seconds, INT32_MAX)));
    // So that the seconds are told again after each state, even when the number is the same as
    // before.
    Told.reset();
    // Also null when the table has no gift of that number.
    SetGift(state.IsWaiting ? FindMapValue(Gifts, state.Number) : nullptr);
}

void RookieGiftManager::SetGift(const RookieGiftRecord* gift)
{
    // For the same record nothing is new, and a request that is under way goes on waiting. Another
    // gift, or none, ends that wait.
    if (std::exchange(Gift, gift) != gift) // the server tells of the same one on each map
    {
        Answer.Stop();
        IsNew = true;
    }
}

// However many gifts come until then, one of them is told of, and at once with its time.
void RookieGiftManager::SlowTick()
{
    // Cleared before the listeners are called, so that a change that comes during the call is told
    // on the next tick.
    if (std::exchange(IsNew, false))
    {
        Listeners.Notify([](IRookieGiftEvent& listener) { listener.OnGiftChanged(); });
    }
    const uint32_t seconds = uint32_t(Time.GetRemaining());
    // Told keeps the last count, so several ticks within one second tell of it once. When a
    // request gets no answer in time, the 0 is told again, as RequestDraw has reset Told.
    if (Gift && Answer.IsTimeUp() && Told != seconds)
    {
        Told = seconds;
        Listeners.Notify([=](IRookieGiftEvent& listener) { listener.OnGiftCountDown(seconds); });
    }
}

std::vector<const Thing*> RookieGiftManager::GetThings() const
{
    std::vector<const Thing*> things;
    const auto add = [&](const std::vector<int32_t>& numbers)
    {
        std::ranges::transform(numbers, std::back_inserter(things),
                               [](int32_t number) { return ThingInfo::Instance().Find(uint32_t(number)); });
    };
    if (Gift)
    {
        add(Gift->NormalThing);
        for (size_t calling = 0; calling < Gift->ClassThings.size(); ++calling)
        {
            // Job has one bit for each calling: 1, 2, 4 and 8 belong to the lists 0 to 3. A Job of
            // 4 adds ClassThings[2], which was read from "WizardThing".
            if (GetMainPlayer().GetLook().Job == 1 << calling)
            {
                add(Gift->ClassThings[calling]);
            }
        }
    }
    return things;
}

void RookieGiftManager::RequestDraw()
{
    if (!Gift || !Time.IsTimeUp() || !Answer.IsTimeUp())
    {
        return;
    }
    // Done before the bag is looked at, so that after a full bag, a refusal or a missing answer
    // SlowTick tells the 0 again and the player can have another try.
    Told.reset();
    // One free slot for each thing on the list, also when the same one is on it twice. Money and
    // experience do not count.
    if (ThingContainers::Instance().Get(ContainerType::NormalBag).GetFreeSlotCount() < int32_t(GetThings().size()))
    {
        TellPlayer("RG_drawNoBagSpace");
        return;
    }
    Answer.Start(LongestAnswer);
    SendRecord(RookieGiftRequest());
}

void RookieGiftManager::OnAnswer(const RookieGiftAnswer& answer)
{
    if (!Answer.IsStarted())
    {
        return; // what came twice is not about the next one
    }
    Answer.Stop();
    if (!answer.IsGiven)
    {
        TellPlayer("RG_drawFail");
        return;
    }
    // Told before the gift is taken away, because the listeners may still read it through
    // GetGift(). That it is gone they hear from the next SlowTick.
    Listeners.Notify([](IRookieGiftEvent& listener) { listener.OnGiftGiven(); });
    SetGift(nullptr);
}
