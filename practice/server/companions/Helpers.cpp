/*
 * Runs the automatic fighting and the paid battle help of each role. Requests change the Wishes of
 * the present role, and the game is told the outcome. Both depend on timers that are not called
 * back: each carries the number of its fight or the end of its service, and does nothing once that
 * has changed. The wishes are kept in the memory by role.
 */
#include "practice/server/companions/Helpers.h"

#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/things/Things.h"
#include "records/PropertyRecords.h"

#include <algorithm>
#include <cstdlib>

namespace
{
constexpr uint32_t MinuteCost = 1;
}

PracticeHelpers::PracticeHelpers(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeHelpers::OnFightWanted);
    On(&PracticeHelpers::KeepOptions);
    On(&PracticeHelpers::KeepRules);
    On(&PracticeHelpers::BeginService);
    field.GetMemory().KeepOfRoles("helpers", All);
}

// He has had nothing of the service meanwhile, but a rest.
void PracticeHelpers::OnRemembered(uint64_t asleep)
{
    for (auto& [role, wishes] : All)
    {
        constexpr uint64_t minute = 60'000;
        // The end moves along with the sleep, so the time that was left stays the same. Energy
        // grows by one for each full minute: 150 seconds give 2.
        wishes.ServiceEnd += asleep;
        wishes.Energy = uint32_t(std::min<uint64_t>(wishes.Energy + asleep / minute, MostEnergy));
    }
}

// Each minute, or below a half.
PracticeHelpers::Wishes& PracticeHelpers::GetWishes()
{
    const auto [found, isNew] = All.try_emplace(Field.GetRole());
    if (isNew)
    {
        found->second.Rules.fill({.Interval = 60'000, .Percent = 50});
    }
    return found->second;
}

void PracticeHelpers::OnPlayerCame()
{
    Field.Tell(AutoFightCost{MinuteCost});
    // A payment still waiting from before finds another number and stops.
    GetWishes().Fight = 0;
    Field.Tell(GetWishes().Options);
    Field.Tell(BattleHelpSettings{GetWishes().Rules});
    TellService();
}

void PracticeHelpers::SetFighting(bool isFighting)
{
    Wishes& wishes = GetWishes();
    // Each start gets a new number, so the payments of a fight that was stopped and begun again
    // within the minute do not go on beside the new ones. Without energy there is no start.
    wishes.Fight = isFighting && wishes.Energy != 0 ? ++Fights : 0;
    Field.Tell(AutoFightState{wishes.Fight != 0});
    if (wishes.Fight != 0)
    {
        PayLater(wishes.Fight);
    }
}

void PracticeHelpers::PayLater(uint32_t fight)
{
    constexpr uint32_t minute = 60'000;
    Field.Later(minute,
                [this, fight]
                {
                    Wishes& wishes = GetWishes();
                    if (wishes.Fight != fight)
                    {
                        return;
                    }
                    // Never below nothing: the number is unsigned and would wrap.
                    wishes.Energy -= std::min(wishes.Energy, MinuteCost);
                    TellEnergy();
                    wishes.Energy == 0 ? SetFighting(false) : PayLater(fight);
                });
}

void PracticeHelpers::TellEnergy()
{
    Field.TellOnMap(GaugeChange{Field.GetPlayerId(), GetWishes().Energy});
}

void PracticeHelpers::Eat(const ItemBaseAttribute& kind)
{
    if (kind.Type == ItemType::FightEnergy)
    {
        uint32_t& energy = GetWishes().Energy;
        energy = std::min(energy + uint32_t(std::atoi(kind.SpecialValue.c_str())), MostEnergy);
        TellEnergy();
    }
}

void PracticeHelpers::BeginService(const BattleHelpServiceRequest& request)
{
    constexpr uint64_t hour = 3'600'000;
    const ThingPlace place = {ContainerType::NormalBag, int32_t(request.Ticket)};
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(place);
    const auto* item = thing ? std::get_if<ItemRecord>(thing) : nullptr;
    const ItemBaseAttribute* kind = item ? Field.Get<PracticeThings>().GetTable().FindItem(item->Id) : nullptr;
    if (kind && kind->Type == ItemType::BattleHelpTicket)
    {
        Field.Get<PracticeThings>().TakeOut(place, 1);
        uint64_t& end = GetWishes().ServiceEnd;
        // A ticket lengthens a service that still runs, 20 minutes becoming 80, and one that is
        // over starts from now.
        end = std::max(end, Field.GetServer().GetTime()) + hour;
        TellService();
    }
}

void PracticeHelpers::TellService()
{
    const uint64_t now = Field.GetServer().GetTime(), end = GetWishes().ServiceEnd;
    Field.Tell(BattleHelpService{.IsOn = end > now, .Seconds = uint32_t((std::max(end, now) - now) / 1000)});
    if (end > now)
    {
        // Tells the game again when the time is up. Another ticket moves the end, and then this
        // timer leaves it to the later one.
        Field.Later(uint32_t(end - now),
                    [this, end]
                    {
                        if (GetWishes().ServiceEnd == end)
                        {
                            TellService();
                        }
                    });
    }
}
