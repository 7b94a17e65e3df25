/*
 * Keeps for each role the steps of the guides, the gift he waits for, his doubled time and how
 * often he took part in activities today, and lets him dig for treasure. Requests come in through
 * the handlers that the constructor registers; all but digging work on the Progress of the present
 * role. Moments are in milliseconds of the server, while the client hears of seconds left.
 */
#include "practice/server/Guides.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "platform/Clock.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/Quests.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <bit>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Chains[] = {1, 4, 39, 52}; // of "RookieGuide.xml"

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

PracticeGuides::PracticeGuides(PracticeField& field)
    : PracticeArea(field), Activities(ReadActivities(ReadPracticeTable("Activities.xml")))
{
    On(&PracticeGuides::OnStepReached);
    On(&PracticeGuides::GiveGift);
    On(&PracticeGuides::TellCounts);
    On(&PracticeGuides::OnDoublingBegun);
    On(&PracticeGuides::OnDoublingPaused);
    On(&PracticeGuides::Dig);
    field.GetMemory().KeepOfRoles("guides", All);
    const XMLBase table = ReadPracticeTable("Thing/RookieGiftConfig.xml");
    for (const XMLRow& row : table.GetRows())
    {
        uint32_t number = 0;
        row.Read("GiftNumber", number);
        Gift& gift = Gifts[number];
        row.Read("Time", gift.Seconds);
        row.Read("Money", gift.Money);
        row.Read("NormalThing", gift.Things);
        // The order is that of the bits in Look.Job, since GiveGift() takes the number of the bit
        // as index into ClassThings.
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

// Nobody has fought meanwhile.
void PracticeGuides::OnRemembered(uint64_t asleep)
{
    for (auto& [role, progress] : All)
    {
        // Moving the end leaves him as many seconds as before. A 0 must stay 0, or doubling that
        // is off would seem on.
        progress.DoubledUntil += progress.DoubledUntil != 0 ? asleep : 0;
    }
}

void PracticeGuides::OnPlayerCame()
{
    GuideList list;
    for (const uint32_t chain : Chains)
    {
        list.Chains.push_back({chain, GetProgress().Chains[chain]});
    }
    Field.Tell(std::move(list));
    TellGift();
    TellDoubled();
}

void PracticeGuides::OnStepReached(const GuideStepRequest& request)
{
    GetProgress().Chains[request.Chain] = uint8_t(request.Step);
}

void PracticeGuides::TellGift()
{
    Progress& progress = GetProgress();
    const Gift* gift = FindMapValue(Gifts, progress.Gift);
    if (gift && progress.GiftTime == 0)
    {
        // Only the first telling starts the wait, so coming to another map does not start it
        // again.
        progress.GiftTime = Field.GetServer().GetTime() + 1000 * gift->Seconds;
    }
    Field.Tell(RookieGiftState{gift != nullptr, progress.Gift, GetSecondsUntil(progress.GiftTime)});
}

void PracticeGuides::GiveGift(const RookieGiftRequest&)
{
    Progress& progress = GetProgress();
    const Gift* gift = FindMapValue(Gifts, progress.Gift);
    bool isGiven = false;
    if (gift && progress.GiftTime <= Field.GetServer().GetTime())
    {
        std::vector<int32_t> things = gift->Things;
        // A Job of 4 gives 2, the third list. For no bit, or one beyond the fourth, at() throws.
        const auto calling = size_t(std::countr_zero(Field.GetPlayer().Look.Job));
        const std::vector<int32_t>& own = gift->ClassThings.at(calling);
        things.insert(things.end(), own.begin(), own.end());
        isGiven = Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().MakeRewards(things));
    }
    Field.Tell(RookieGiftAnswer{isGiven});
    // Only after the things have been given does he get the money and move to the next gift;
    // otherwise he can ask again. The 0 lets TellGift() start the next wait.
    if (isGiven)
    {
        Field.Get<PracticePurse>().Earn(Currency::Money, gift->Money);
        ++progress.Gift;
        progress.GiftTime = 0;
        TellGift();
    }
}

void PracticeGuides::TellCounts(const ActivityRequest& request)
{
    ActivityCounts counts;
    for (const uint32_t activity : request.Activities)
    {
        counts.Counts.push_back({activity, CountToday(PracticeActivity(activity))});
    }
    Field.Tell(std::move(counts));
}

bool PracticeGuides::IsOpen(PracticeActivity activity) const
{
    return GetActivity(activity).IsOpenAt(Field.GetServer().GetCalendarTime());
}

// A day begins in the morning: a night is one of them.
std::map<uint32_t, uint16_t>& PracticeGuides::GetTakenToday()
{
    constexpr int64_t morning = 6 * 3600;
    // Six hours are taken off before the date is read: 03:00 on 10 January becomes 21:00 on the
    // 9th, so tm_yday is 8.
    const int32_t today = Clock::LocalTime(Field.GetServer().GetCalendarTime() - morning).value_or(tm()).tm_yday;
    Progress& progress = GetProgress();
    // No timer clears the counts: the first call on a new day does, so they must be reached
    // through here.
    if (std::exchange(progress.Day, today) != today)
    {
        progress.Activities.clear();
    }
    return progress.Activities;
}

uint16_t PracticeGuides::CountToday(PracticeActivity activity)
{
    return GetTakenToday()[uint32_t(activity)];
}

// Who begins it anew may do so for nothing.
void PracticeGuides::OnTakenPart(PracticeActivity activity)
{
    const auto& [total, reward] = std::tie(GetActivity(activity).Total, GetActivity(activity).Reward);
    uint16_t& taken = GetTakenToday()[uint32_t(activity)];
    // A Total of 0 sets no limit. With 2, the third time ends here, neither counted nor rewarded.
    if (total != 0 && taken >= total)
    {
        return;
    }
    ++taken;
    const bool isGiven = Field.Get<PracticeThings>().Give(
        Field.Get<PracticeThings>().GetTable().MakeRewards({reward.begin(), reward.end()}));
    Field.Get<PracticeQuests>().TellNote(isGiven ? PracticeQuests::LookIntoBag : PracticeQuests::NoRoomForReward);
}

uint32_t PracticeGuides::GetSecondsUntil(uint64_t time) const
{
    const uint64_t now = Field.GetServer().GetTime();
    // Rounded up, so 1500 ms are 2 seconds. Without max(), a past time would wrap around below
    // zero.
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
    // What is left must be read before DoubledUntil changes, as GetDoubledLeft() goes by it. Begun
    // with 600 at time 10000, it ends at 610000; paused at 70000, it leaves 540.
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
    // GetFightFactor() goes by DoubledUntil alone, so time that has run out must set it to 0.
    // SetDoubled(false) calls this method again, which then finds it off and plans no further
    // call.
    if (progress.DoubledUntil != 0 && left == 0)
    {
        Field.Tell(DoubleExpUsedUp());
        return SetDoubled(false);
    }
    const bool isOn = progress.DoubledUntil != 0;
    Field.Tell(DoubleExpState{.IsOn = isOn, .UserSeconds = int32_t(left)});
    // Each telling makes the calls still waiting from earlier ones void, so that beginning and
    // pausing in turn leaves one chain of them.
    const uint32_t news = ++progress.DoubledNews;
    if (isOn)
    {
        // With 90 seconds left, the next call comes after 60, the one after it 30 later.
        Field.Later(1000 * std::min(left, 60u),
                    [this, role = Field.GetRole(), news]
                    {
                        // GetProgress() is that of the present role, whose number could be the
                        // same by chance, so the role is compared first.
                        if (Field.GetRole() == role && GetProgress().DoubledNews == news)
                        {
                            TellDoubled();
                        }
                    });
    }
}

void PracticeGuides::Dig(const DigRequest& request)
{
    constexpr float reach = 5;
    const ThingPlace place{ContainerType::NormalBag, int32_t(request.Slot)};
    PracticeHero& player = Field.GetPlayer();
    const ThingAttribute* map = Field.Get<PracticeThings>().GetTable().Find(player.Belongings.Find(place));
    const bool isThere = player.Map == MeadowPlaces::Map && glm::distance(player.Place, TreasurePlace) <= reach;
    DigResult result = Impossible;
    if (map && map->Id == TreasureMap && Field.Get<PracticeThings>().Count(Shovel) != 0 && !player.Strength.IsDead())
    {
        // The treasure is given before the map is taken: if Give() fails, the result is Impossible
        // and he keeps the map. At the wrong place, Give() is not reached. The shovel must be
        // there but is not used up.
        result = !isThere                                                                                  ? Elsewhere
                 : Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(Treasure)) ? Found
                                                                                                           : Impossible;
    }
    if (result == Found)
    {
        Field.Get<PracticeThings>().TakeOut(place, 1);
        Field.Get<PracticeQuests>().TellNote(PracticeQuests::TreasureFound);
    }
    Field.Tell(DigAnswer{result});
}
