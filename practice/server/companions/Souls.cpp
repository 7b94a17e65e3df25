#include "practice/server/companions/Souls.h"

#include "logic/thing/ContainerRecords.h"
#include "practice/server/Field.h"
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

void Write(ByteWriter& writer, const ArtifactHole& hole)
{
    writer.Write(hole.IsOpen);
    writer.WriteZeros(1);
    writer.Write(hole.Level);
    writer.Write(hole.Soul);
    writer.Write(hole.SoulValue);
}

// Which parts of its soul's value a hole gives at its level to somebody of that calling.
std::array<float, SoulGainCount> ReadGains(uint32_t calling, uint32_t hole, uint32_t level)
{
    constexpr const char* columns[] = {"MaxHP",    "MaxMP",   "MinAttack",    "MaxAttack", "MinMagic",
                                       "MaxMagic", "Defense", "MagicDefense", "CritAppend"};
    const std::pair<const char*, uint32_t> way[] = {{"ClassID", calling}, {"Pos", hole}, {"Lv", level}};
    const XMLBase table = ReadPracticeTable("Artifact/Artifact.xml");
    std::vector<XMLRow> rows = table.GetRows("HoleDefine");
    for (const auto& [column, wanted] : way)
    {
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

ThingPlace ReadPlace(const NetMessage& request, size_t offset)
{
    ByteReader reader = request.GetReader(offset);
    const auto container = reader.Read<ContainerType>();
    return {container, reader.Read<uint8_t>()};
}
}

PracticeSouls::PracticeSouls(PracticeField& field) : PracticeArea(field)
{
    On(28602, &PracticeSouls::Inlay);
    On(28603, &PracticeSouls::Remove);
    On(28604, &PracticeSouls::Raise);
}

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
    PracticeRecord record(ArtifactNotice::Identifier);
    ByteWriter& writer = record.At(4);
    std::ranges::for_each(holes, [&writer](const ArtifactHole& hole) { Write(writer, hole); });
    Field.Tell(std::move(record));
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
    return skill == FoxSkill && main.Soul == FoxSoul ? uint8_t(main.Level) : 0;
}

void PracticeSouls::OnSkillUsed(uint16_t skill)
{
    if (const uint8_t level = GetSkillLevel(skill))
    {
        PracticeRecord record(28606);
        record.At(4).Write(Field.GetPlayerId());
        record.At(8).Write(skill);
        record.At(10).Write(level);
        record.At(12);
        Field.Tell(std::move(record));
    }
}

uint32_t PracticeSouls::GetPrice(uint32_t soul, const char* column)
{
    return ReadPracticeNumber("Artifact/ArtifactThing.xml", "ThingID", soul, column);
}

void PracticeSouls::TellCompanion(uint32_t player, const ArtifactHole& main)
{
    PracticeRecord record(28605);
    record.At(4).Write(player);
    record.At(8).Write(main.Soul);
    record.At(12).Write(uint32_t(main.Level));
    Field.Tell(std::move(record));
}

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
    PracticeRecord gains(ArtifactGains::Identifier);
    ByteWriter& writer = gains.At(4);
    std::ranges::for_each(sums, [&writer](uint32_t sum) { writer.Write(sum); });
    Field.Tell(std::move(gains));
    PracticeRecord number(ArtifactPower::Identifier);
    number.At(4).Write(power);
    Field.Tell(std::move(number));
}

void PracticeSouls::TellHole(uint16_t index)
{
    const ArtifactHole& hole = GetHoles()[index];
    PracticeRecord record(ArtifactHoleChange::Identifier);
    record.At(4).Write(index);
    Write(record.At(8), hole);
    Field.Tell(std::move(record));
    TellGains();
    if (index == 0)
    {
        TellCompanion(Field.GetPlayerId(), hole);
    }
}

// The answers name what the game has locked.
void PracticeSouls::Inlay(const NetMessage& request)
{
    const auto index = request.GetReader(6).Read<uint16_t>();
    if (index >= ArtifactHoleCount)
    {
        return;
    }
    const ThingPlace soul = ReadPlace(request, 8), aid = ReadPlace(request, 10);
    ArtifactHole& hole = GetHoles()[index];
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(soul);
    const auto* item = std::get_if<ItemRecord>(thing);
    const bool isDone = item && hole.IsOpen && hole.Soul == 0 &&
                        Field.Get<PracticePurse>().Pay(Currency::Money, GetPrice(item->Id, "InlayMoney"));
    if (isDone)
    {
        hole.Soul = item->Id;
        hole.SoulValue = FirstValue + ValuePerLevel * hole.Level;
        Field.Get<PracticeThings>().TakeOut(soul, 1);
        if (aid.Container != ContainerType::None)
        {
            Field.Get<PracticeThings>().TakeOut(aid, 1);
        }
    }
    PracticeRecord record(28602);
    record.At(4).Write(true);
    record.At(5).Write(isDone);
    record.At(6).Write(index);
    WritePlace(record.At(8), soul);
    WritePlace(record.At(10), aid);
    Field.Tell(std::move(record));
    TellHole(index);
}

// Without shears, it is lost.
void PracticeSouls::Remove(const NetMessage& request)
{
    const auto index = request.GetReader(6).Read<uint16_t>();
    if (index >= ArtifactHoleCount)
    {
        return;
    }
    const bool hasShears = request.GetReader(8).Read<uint8_t>() != 0;
    ArtifactHole& hole = GetHoles()[index];
    const bool isDone =
        hole.Soul != 0 && Field.Get<PracticePurse>().Pay(Currency::Money, GetPrice(hole.Soul, "PickMoney"));
    const ThingPlace shears = ReadPlace(request, 9);
    if (isDone && hasShears)
    {
        Field.Get<PracticeThings>().TakeOut(shears, 1);
        Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(hole.Soul));
    }
    if (isDone)
    {
        hole.Soul = hole.SoulValue = 0;
    }
    PracticeRecord record(28603);
    record.At(4).Write(isDone);
    record.At(6).Write(index);
    record.At(8).Write(hasShears);
    WritePlace(record.At(9), shears);
    record.At(12);
    Field.Tell(std::move(record));
    TellHole(index);
}

void PracticeSouls::Raise(const NetMessage& request)
{
    const auto index = request.GetReader(6).Read<uint16_t>();
    if (index >= ArtifactHoleCount)
    {
        return;
    }
    const ThingPlace stone = ReadPlace(request, 8);
    ArtifactHole& hole = GetHoles()[index];
    const bool isDone = hole.IsOpen && Field.Get<PracticePurse>().Pay(Currency::Money, LevelPrice * (hole.Level + 1u));
    if (isDone)
    {
        Field.Get<PracticeThings>().TakeOut(stone, 1);
        ++hole.Level;
        hole.SoulValue += hole.Soul != 0 ? ValuePerLevel : 0;
    }
    PracticeRecord record(28604);
    record.At(4).Write(isDone);
    record.At(6).Write(index);
    WritePlace(record.At(8), stone);
    record.At(12);
    Field.Tell(std::move(record));
    TellHole(index);
}
