#include "practice/server/companions/Helpers.h"

#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <cstdlib>

namespace
{
constexpr uint32_t MinuteCost = 1;
}

PracticeHelpers::PracticeHelpers(PracticeField& field) : PracticeArea(field)
{
    On(AutoFightState::Identifier, &PracticeHelpers::SetFighting);
    On(AutoFightOptions::Identifier, &PracticeHelpers::Keep);
    On(29600, &PracticeHelpers::Keep);
    On(29601, &PracticeHelpers::BeginService);
}

PracticeHelpers::Wishes& PracticeHelpers::GetWishes()
{
    return All[Field.GetRole()];
}

void PracticeHelpers::OnPlayerCame()
{
    PracticeRecord cost(AutoFightCost::Identifier);
    cost.At(4).Write(MinuteCost);
    Field.Tell(std::move(cost));
    GetWishes().Fight = 0;
    for (uint16_t kind : {AutoFightOptions::Identifier, uint16_t(29600)})
    {
        const std::vector<std::byte>& settings = GetWishes().Settings[kind];
        PracticeRecord record(kind);
        if (!settings.empty())
        {
            record.At(4).WriteBytes(settings);
        }
        else if (kind == AutoFightOptions::Identifier)
        {
            record.At(6).Write(uint8_t(1)); // with pauses, and back to the beginning
            record.At(7).Write(uint8_t(1));
            record.At(10).Write(AutoFightOptions::FarthestRadius);
            record.At(28).Write(uint16_t(0));
        }
        else
        {
            constexpr size_t rules = 6, size = 16;
            for (size_t rule = 0; rule < rules; ++rule)
            {
                record.At(8 + size * rule).Write(uint32_t(60'000)); // each minute, or below a half
                record.At(12 + size * rule).Write(uint32_t(50));
            }
            record.At(4 + size * rules);
        }
        Field.Tell(std::move(record));
    }
    TellService();
}

void PracticeHelpers::SetFighting(const NetMessage& request)
{
    SetFighting(request.GetReader().Read<uint8_t>() == 1);
}

void PracticeHelpers::Keep(const NetMessage& request)
{
    const auto settings = request.GetData().subspan(NetMessage::HeaderSize);
    GetWishes().Settings[request.GetIdentifier()].assign(settings.begin(), settings.end());
}

void PracticeHelpers::SetFighting(bool isFighting)
{
    Wishes& wishes = GetWishes();
    wishes.Fight = isFighting && wishes.Energy != 0 ? ++Fights : 0;
    PracticeRecord record(AutoFightState::Identifier);
    record.At(4).Write(uint8_t(wishes.Fight != 0));
    record.At(5).Write(uint8_t(0));
    Field.Tell(std::move(record));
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
                    wishes.Energy -= std::min(wishes.Energy, MinuteCost);
                    TellEnergy();
                    wishes.Energy == 0 ? SetFighting(false) : PayLater(fight);
                });
}

void PracticeHelpers::TellEnergy()
{
    Field.Get<PracticeFighters>().TellNumber(16005, Field.GetPlayerId(), GetWishes().Energy);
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

void PracticeHelpers::BeginService(const NetMessage& request)
{
    constexpr uint64_t hour = 3'600'000;
    const ThingPlace place = {ContainerType::NormalBag, request.GetReader().Read<int32_t>()};
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(place);
    const auto* item = thing ? std::get_if<ItemRecord>(thing) : nullptr;
    const ItemBaseAttribute* kind = item ? Field.Get<PracticeThings>().GetTable().FindItem(item->Id) : nullptr;
    if (kind && kind->Type == ItemType::BattleHelpTicket)
    {
        Field.Get<PracticeThings>().TakeOut(place, 1);
        uint64_t& end = GetWishes().ServiceEnd;
        end = std::max(end, Field.GetServer().GetTime()) + hour;
        TellService();
    }
}

void PracticeHelpers::TellService()
{
    const uint64_t now = Field.GetServer().GetTime(), end = GetWishes().ServiceEnd;
    PracticeRecord record(29602);
    record.At(4).Write(uint32_t(end > now));
    record.At(8).Write(uint32_t((std::max(end, now) - now) / 1000));
    Field.Tell(std::move(record));
    if (end > now)
    {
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
