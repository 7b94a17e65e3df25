/*
 * Keeps the artifact holes of each role and works out what the souls in them give. Requests to
 * inlay, remove and raise check the hole's number first, change the hole only once the price is
 * paid, then answer and end in TellHole, which sends the hole and the sums anew. A request that
 * fails after the first check takes the same way without the change. The first hole counts for
 * more than the others: its soul is told as the companion and can bring a skill.
 */
#include "practice/server/companions/Souls.h"

#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
constexpr uint32_t FoxSoul = 8220;
constexpr uint16_t FoxSkill = 2101;
constexpr uint32_t LevelPrice = 100;                    // of a hole, for each of its levels
constexpr uint32_t FirstValue = 50, ValuePerLevel = 10; // of a soul

// Which parts of its soul's value a hole gives at its level to somebody of that calling.
std::array<float, SoulGainCount> ReadGains(uint32_t calling, uint32_t hole, uint32_t level)
{
    // In the order of the gains that ArtifactGains carries, since an index into this list is also
    // the index of the sum in TellGains.
    constexpr const char* columns[] = {"MaxHP",    "MaxMP",   "MinAttack",    "MaxAttack", "MinMagic",
                                       "MaxMagic", "Defense", "MagicDefense", "CritAppend"};
    // The rows are nested: callings hold holes, and holes hold levels. Each round of the loop goes
    // one step down into the first row left and keeps the children with the wanted number, so the
    // order of these three must follow the table.
    const std::pair<const char*, uint32_t> way[] = {{"ClassID", calling}, {"Pos", hole}, {"Lv", level}};
    const XMLBase table = ReadPracticeTable("Artifact/Artifact.xml");
    std::vector<XMLRow> rows = table.GetRows("HoleDefine");
    for (const auto& [column, wanted] : way)
    {
        // Once nothing matches, the list stays empty to the end, and all gains stay 0.
        rows = rows.empty() ? rows : rows.front().GetRows();
        std::erase_if(rows,
                      [column = column, wanted = wanted](const XMLRow& row)
                      {
                          uint32_t number = 0;
                          return !row.Read(column, number) || number != wanted;
                      });
    }
    std::array<float, SoulGainCount> gains{};
    for (size_t i = 0; i < gains.size() && !rows.empty(); ++i)
    {
        rows.front().Read(columns[i], gains[i]);
    }
    return gains;
}
}

PracticeSouls::PracticeSouls(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeSouls::Inlay);
    On(&PracticeSouls::Remove);
    On(&PracticeSouls::Raise);
    field.GetMemory().KeepOfRoles("souls", Holes);
}

// The first call for a role makes its holes and opens two of them at level 1. Later calls return
// the same holes, so changes through the reference last.
ArtifactHoles& PracticeSouls::GetHoles()
{
    const auto [found, isNew] = Holes.try_emplace(Field.GetRole());
    if (isNew)
    {
        for (size_t i = 0; i < 2; ++i)
        {
            found->second[i].IsOpen = true;
            found->second[i].Level = 1;
        }
    }
    return found->second;
}

void PracticeSouls::OnPlayerCame()
{
    const ArtifactHoles& holes = GetHoles();
    Field.Tell(ArtifactNotice{holes});
    TellGains();
    TellCompanion(Field.GetPlayerId(), holes[0]);
    if (Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Lin))
    {
        ArtifactHole main;
        main.Soul = FoxSoul;
        main.Level = 1;
        TellCompanion(MeadowPeople::Lin, main);
    }
}

uint8_t PracticeSouls::GetSkillLevel(uint16_t skill)
{
    const ArtifactHole& main = GetHoles()[0];
    // Only the first hole counts. With the fox's soul in it at level 3, skill 2101 has level 3;
    // any other skill or soul gives 0.
    return skill == FoxSkill && main.Soul == FoxSoul ? uint8_t(main.Level) : 0;
}

void PracticeSouls::OnSkillUsed(uint16_t skill)
{
    if (const uint8_t level = GetSkillLevel(skill))
    {
        Field.Tell(CompanionSkill{Field.GetPlayerId(), skill, level});
    }
}

uint32_t PracticeSouls::GetPrice(uint32_t soul, const char* column)
{
    return ReadPracticeNumber("Artifact/ArtifactThing.xml", "ThingID", soul, column);
}

void PracticeSouls::TellCompanion(uint32_t player, const ArtifactHole& main)
{
    Field.Tell(CompanionNotice{player, main.Soul, main.Level});
}

// Sums up all holes from the start, so it can be called after any change. An empty hole has a soul
// value of 0 and adds nothing.
void PracticeSouls::TellGains()
{
    uint32_t power = 0;
    std::array<uint32_t, SoulGainCount> sums{};
    for (uint32_t i = 0; const ArtifactHole& hole : GetHoles())
    {
        power += hole.SoulValue;
        const auto parts = ReadGains(Field.GetPlayer().Look.Job, i++, hole.Level);
        std::ranges::transform(sums, parts, sums.begin(),
                               [&hole](uint32_t sum, float part)
                               { return sum + uint32_t(part * float(hole.SoulValue)); });
    }
    Field.Tell(ArtifactGains{sums});
    Field.Tell(ArtifactPower{power});
}

void PracticeSouls::TellHole(uint16_t index)
{
    const ArtifactHole& hole = GetHoles()[index];
    Field.Tell(ArtifactHoleChange{index, hole});
    TellGains();
    if (index == 0)
    {
        TellCompanion(Field.GetPlayerId(), hole);
    }
}

// The answers name what the game has locked.
void PracticeSouls::Inlay(const InlaySoulRequest& request)
{
    if (request.Hole >= ArtifactHoleCount)
    {
        return;
    }
    ArtifactHole& hole = GetHoles()[request.Hole];
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(request.Soul);
    const auto* item = std::get_if<ItemRecord>(thing);
    // Pay stands last, so that no money goes when the thing is missing or no item, or the hole is
    // closed or taken. A null thing is fine here, as get_if turns it into a null item.
    const bool isDone = item && hole.IsOpen && hole.Soul == 0 &&
                        Field.Get<PracticePurse>().Pay(Currency::Money, GetPrice(item->Id, "InlayMoney"));
    if (isDone)
    {
        // The item belongs to the player's things, so its number is copied before TakeOut changes
        // them.
        hole.Soul = item->Id;
        // A filled hole is worth 50 and 10 for each level: 60 at level 1. Raise keeps to this sum
        // by adding 10 for each level.
        hole.SoulValue = FirstValue + ValuePerLevel * hole.Level;
        Field.Get<PracticeThings>().TakeOut(request.Soul, 1);
        if (request.Aid.Container != ContainerType::None)
        {
            Field.Get<PracticeThings>().TakeOut(request.Aid, 1);
        }
    }
    Field.Tell(SoulInlaid{true, isDone, request.Hole, request.Soul, request.Aid});
    TellHole(request.Hole);
}

// Without shears, it is lost.
void PracticeSouls::Remove(const RemoveSoulRequest& request)
{
    if (request.Hole >= ArtifactHoleCount)
    {
        return;
    }
    ArtifactHole& hole = GetHoles()[request.Hole];
    const bool isDone =
        hole.Soul != 0 && Field.Get<PracticePurse>().Pay(Currency::Money, GetPrice(hole.Soul, "PickMoney"));
    if (isDone && request.HasAid)
    {
        Field.Get<PracticeThings>().TakeOut(request.Aid, 1);
        // Has to come before the hole is cleared below, because the new item is made from the
        // number that is still in it.
        Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(hole.Soul));
    }
    if (isDone)
    {
        hole.Soul = hole.SoulValue = 0;
    }
    Field.Tell(SoulRemoved{isDone, request.Hole, request.HasAid, request.Aid});
    TellHole(request.Hole);
}

void PracticeSouls::Raise(const RaiseHoleRequest& request)
{
    if (request.Hole >= ArtifactHoleCount)
    {
        return;
    }
    ArtifactHole& hole = GetHoles()[request.Hole];
    // The price follows the level to be reached: from 1 to 2 it is 100 * 2 = 200.
    const bool isDone = hole.IsOpen && Field.Get<PracticePurse>().Pay(Currency::Money, LevelPrice * (hole.Level + 1u));
    if (isDone)
    {
        Field.Get<PracticeThings>().TakeOut(request.Stone, 1);
        ++hole.Level;
        // An empty hole keeps the value 0. Its new level counts when a soul is put in, as Inlay
        // works out the value from the level.
        hole.SoulValue += hole.Soul != 0 ? ValuePerLevel : 0;
    }
    Field.Tell(HoleRaised{isDone, request.Hole, request.Stone});
    TellHole(request.Hole);
}
