/*
 * Turns the bytes of the server's skill records into structs whose reads follow the order of the
 * record field by field, so one read moved or left out shifts what comes after it.
 */
#include "logic/skill/SkillRecords.h"

#include "records/ReadList.h"

static ReceivedHit ReadHit(ByteReader& reader)
{
    ReceivedHit hit;
    hit.Manifest = reader.Read<uint8_t>();
    hit.Target = reader.Read<uint32_t>();
    hit.What = reader.Read<SkillHit::Kind>();
    reader.Skip(1);
    hit.DamageType = reader.Read<uint8_t>();
    hit.Value = reader.Read<int32_t>();
    hit.Dies = reader.Read<bool>();
    return hit;
}

SkillCastNotice::SkillCastNotice(ByteReader& reader)
{
    reader.Skip(4);
    Caster = reader.Read<uint32_t>();
    // One target stands in this record and no hits, so Hits stays empty.
    Targets = {reader.Read<uint32_t>()};
    Skill = reader.Read<uint16_t>();
    Level = reader.Read<uint8_t>();
    TakesEffect = reader.Read<bool>();
    reader.Skip(8); // where the caster is
    Place = ReadGroundPlace(reader);
}

SkillEffectNotice::SkillEffectNotice(ByteReader& reader)
{
    reader.Skip(4);
    Caster = reader.Read<uint32_t>();
    const auto count = reader.Read<uint8_t>();
    // Five ids are in the record whatever the count says, so they are read first and cut
    // afterwards: a count of 2 keeps the first two, a count of 9 keeps five.
    Targets.resize(5);
    reader.ReadInto(std::span(Targets));
    Targets.resize(std::min<size_t>(count, Targets.size()));
    Skill = reader.Read<uint16_t>();
    Level = reader.Read<uint8_t>();
    Place = ReadGroundPlace(reader);
    Hits = ReadList(reader, reader.Read<uint8_t>(), ReadHit);
}

HitReport::HitReport(ByteReader& reader)
{
    reader.Skip(4);
    Attacker = reader.Read<uint32_t>();
    Skill = reader.Read<uint16_t>();
    // The count is an argument and is therefore read before ReadList takes the first hit.
    Hits = ReadList(reader, reader.Read<uint8_t>(), ReadHit);
}

SkillNotice::SkillNotice(ByteReader& reader)
{
    reader.Skip(4);
    Player = reader.Read<uint32_t>();
    Skills = ReadList(reader, reader.Read<uint16_t>(),
                      [](ByteReader& skill)
                      {
                          Entry entry;
                          skill.ReadAll(entry.Skill, entry.Level, entry.CoolDown);
                          return entry;
                      });
}
