#include "practice/server/Guides.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "practice/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Quests.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <bit>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Chains[] = {1, 4, 39, 52}; // of "RookieGuide.xml"
constexpr uint32_t CaveActivity = 1;          // of "Activities.xml"

// Where the map leads that one can buy here, and what lies there.
constexpr uint32_t TreasureMap = 8103, Shovel = 8104, Treasure = 8130;
constexpr glm::vec2 TreasurePlace(-27, -24);
enum DigResult : uint8_t
{
    Impossible = 0,
    Elsewhere = 1,
    Found = 7 // games have words for what is below
};
}

PracticeGuides::PracticeGuides(PracticeField& field) : PracticeArea(field)
{
    On(27501, &PracticeGuides::OnStepReached);
    On(22271, &PracticeGuides::GiveGift);
    On(28800, &PracticeGuides::TellCounts);
    On(22321, &PracticeGuides::OnDoublingBegun);
    On(22322, &PracticeGuides::OnDoublingPaused);
    On(29000, &PracticeGuides::Dig);
    const XMLBase table = ReadPracticeTable("Thing/RookieGiftConfig.xml");
    for (const XMLRow& row : table.GetRows())
    {
        uint32_t number = 0;
        row.Read("GiftNumber", number);
        Gift& gift = Gifts[number];
        row.Read("Time", gift.Seconds);
        row.Read("Money", gift.Money);
        row.Read("NormalThing", gift.Things);
        constexpr const char* callings[] = {"WarriorThing", "ArcherThing", "WizardThing", "BardThing"};
        for (size_t i = 0; i < gift.ClassThings.size(); ++i)
        {
            row.Read(callings[i], gift.ClassThings[i]);
        }
    }
}

PracticeGuides::Progress& PracticeGuides::GetProgress()
{
    return All[Field.GetRole()];
}

void PracticeGuides::OnPlayerCame()
{
    PracticeRecord record(27500);
    record.At(4).Write(uint32_t(std::size(Chains)));
    size_t offset = 8;
    for (const uint32_t chain : Chains)
    {
        record.At(offset).Write(chain);
        record.At(offset + 4).Write(GetProgress().Chains[chain]);
        offset += 8;
    }
    record.At(offset);
    Field.Tell(std::move(record));
    TellGift();
    TellDoubled();
}

void PracticeGuides::OnStepReached(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    const auto chain = reader.Read<uint32_t>();
    GetProgress().Chains[chain] = reader.Read<uint8_t>();
}

void PracticeGuides::TellGift()
{
    Progress& progress = GetProgress();
    const Gift* gift = FindMapValue(Gifts, progress.Gift);
    if (gift && progress.GiftTime == 0)
    {
        progress.GiftTime = Field.GetServer().GetTime() + 1000 * gift->Seconds;
    }
    PracticeRecord record(22270);
    record.At(4).Write(uint8_t(gift != nullptr));
    record.At(8).Write(progress.Gift);
    record.At(12).Write(GetSecondsUntil(progress.GiftTime));
    Field.Tell(std::move(record));
}

void PracticeGuides::GiveGift(const NetMessage&)
{
    Progress& progress = GetProgress();
    const Gift* gift = FindMapValue(Gifts, progress.Gift);
    bool isGiven = false;
    if (gift && progress.GiftTime <= Field.GetServer().GetTime())
    {
        std::vector<int32_t> things = gift->Things;
        const auto calling = size_t(std::countr_zero(Field.GetPlayer().Look.Job));
        const std::vector<int32_t>& own = gift->ClassThings.at(calling);
        things.insert(things.end(), own.begin(), own.end());
        isGiven = Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().MakeRewards(things));
    }
    PracticeRecord answer(22271);
    answer.At(4).Write(uint8_t(isGiven));
    Field.Tell(std::move(answer));
    if (isGiven)
    {
        Field.Get<PracticePurse>().Earn(Currency::Money, gift->Money);
        ++progress.Gift;
        progress.GiftTime = 0;
        TellGift();
    }
}

// How often he has taken part. Nobody holds the others here.
void PracticeGuides::TellCounts(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    const auto count = std::min<uint32_t>(reader.Read<uint32_t>(), 250);
    PracticeRecord record(28801);
    record.At(4).Write(count);
    for (uint32_t i = 0; i < count; ++i)
    {
        const auto activity = reader.Read<uint32_t>();
        record.At(8 + 8 * i).Write(activity);
        record.At(12 + 8 * i).Write(activity == CaveActivity ? GetProgress().Caves : uint16_t());
    }
    record.At(8 + 8 * count);
    Field.Tell(std::move(record));
}

uint32_t PracticeGuides::GetSecondsUntil(uint64_t time) const
{
    const uint64_t now = Field.GetServer().GetTime();
    return uint32_t((std::max(time, now) - now + 999) / 1000);
}

uint32_t PracticeGuides::GetDoubledLeft()
{
    const Progress& progress = GetProgress();
    return progress.DoubledUntil == 0 ? progress.Doubled : GetSecondsUntil(progress.DoubledUntil);
}

void PracticeGuides::SetDoubled(bool isDoubled)
{
    Progress& progress = GetProgress();
    progress.Doubled = GetDoubledLeft();
    progress.DoubledUntil =
        isDoubled && progress.Doubled != 0 ? Field.GetServer().GetTime() + 1000 * progress.Doubled : 0;
    TellDoubled();
}

// And again each minute while it is on.
void PracticeGuides::TellDoubled()
{
    Progress& progress = GetProgress();
    const uint32_t left = GetDoubledLeft();
    if (progress.DoubledUntil != 0 && left == 0)
    {
        Field.Tell(PracticeRecord(22323));
        return SetDoubled(false);
    }
    const bool isOn = progress.DoubledUntil != 0;
    PracticeRecord record(22320);
    record.At(4).Write(uint8_t(isOn));
    record.At(8).Write(left);
    record.At(12).Write(uint32_t());
    Field.Tell(std::move(record));
    const uint32_t news = ++progress.DoubledNews;
    if (isOn)
    {
        Field.Later(1000 * std::min(left, 60u),
                    [this, role = Field.GetRole(), news]
                    {
                        if (Field.GetRole() == role && GetProgress().DoubledNews == news)
                        {
                            TellDoubled();
                        }
                    });
    }
}

void PracticeGuides::Dig(const NetMessage& request)
{
    constexpr float reach = 5;
    const ThingPlace place{ContainerType::NormalBag, request.GetReader().Read<int32_t>()};
    PracticeHero& player = Field.GetPlayer();
    const ThingAttribute* map = Field.Get<PracticeThings>().GetTable().Find(player.Belongings.Find(place));
    const bool isThere = player.Map == MeadowPlaces::Map && glm::distance(player.Place, TreasurePlace) <= reach;
    DigResult result = Impossible;
    if (map && map->Id == TreasureMap && Field.Get<PracticeThings>().Count(Shovel) != 0 && !player.Strength.IsDead())
    {
        result = !isThere                                                                                  ? Elsewhere
                 : Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(Treasure)) ? Found
                                                                                                           : Impossible;
    }
    if (result == Found)
    {
        Field.Get<PracticeThings>().TakeOut(place, 1);
        Field.Get<PracticeQuests>().TellNote(PracticeQuests::TreasureFound);
    }
    PracticeRecord answer(29001);
    answer.At(4).Write(result);
    Field.Tell(std::move(answer));
}
