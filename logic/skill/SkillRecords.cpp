#include "logic/skill/SkillRecords.h"

static std::vector<ReceivedHit> ReadHits(ByteReader& reader)
{
    constexpr size_t size = 13;
    std::vector<ReceivedHit> hits;
    for (auto left = reader.Read<uint8_t>(); left > 0 && reader.Left() >= size; --left)
    {
        ReceivedHit& hit = hits.emplace_back();
        hit.Manifest = reader.Read<uint8_t>();
        hit.Target = reader.Read<uint32_t>();
        hit.What = reader.Read<SkillHit::Kind>();
        reader.Skip(1);
        hit.DamageType = reader.Read<uint8_t>();
        hit.Value = reader.Read<int32_t>();
        hit.Dies = reader.Read<bool>();
    }
    return hits;
}

SkillCastNotice::SkillCastNotice(ByteReader& reader)
{
    reader.Skip(4);
    Caster = reader.Read<uint32_t>();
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
    Targets.resize(5);
    reader.ReadInto(std::span(Targets));
    Targets.resize(std::min<size_t>(count, Targets.size()));
    Skill = reader.Read<uint16_t>();
    Level = reader.Read<uint8_t>();
    Place = ReadGroundPlace(reader);
    Hits = ReadHits(reader);
}

HitReport::HitReport(ByteReader& reader)
{
    reader.Skip(4);
    Attacker = reader.Read<uint32_t>();
    Skill = reader.Read<uint16_t>();
    Hits = ReadHits(reader);
}

SkillNotice::SkillNotice(ByteReader& reader)
{
    constexpr size_t size = 5;
    reader.Skip(4);
    Player = reader.Read<uint32_t>();
    for (auto left = reader.Read<uint16_t>(); left > 0 && reader.Left() >= size; --left)
    {
        Entry& entry = Skills.emplace_back();
        entry.Skill = reader.Read<uint16_t>();
        entry.Level = reader.Read<uint8_t>();
        entry.CoolDown = reader.Read<uint16_t>();
    }
}
