/*
 * Loads the series that describe how skills look, and plays them for the casts that come in. SetUp
 * fills the table by id; Play makes a running series from an entry, the scene and the hits, and
 * keeps it if its first step does not end it. Step then moves the running ones on and drops those
 * that are over.
 */
#include "logic/skill/SkillManifestConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/skill/SkillManifestSeries.h"

namespace
{
SkillStep ReadStep(const XMLRow& row)
{
    using enum SkillStep::Kind;
    constexpr std::pair<std::string_view, SkillStep::Kind> kinds[] = {
        {"Effect", Effect}, {"Damage", Damage}, {"Hit", Hit}};
    constexpr const char* actions[] = {"Walk", "Stand", "WalkWeapon", "StandWeapon"};
    constexpr const char* sounds[] = {"SoundMale", "SoundFemale", "SoundGiant", "SoundElf"};

    SkillStep step;
    const auto kind = std::ranges::find(kinds, row.GetName(), &std::pair<std::string_view, SkillStep::Kind>::first);
    // A row with any other name is an action of the caster.
    step.What = kind != std::end(kinds) ? kind->second : Action;
    row.Read("DelayMS", step.Delay);
    row.Read("GroupEnd", step.EndsGroup);
    row.Read("UseCrit", step.ChangesByCritical);
    // Actions and sounds are read in pairs by the same index, so both lists need the same length.
    for (size_t i = 0; i < std::size(actions); ++i)
    {
        row.Read(actions[i], step.Actions[i]);
        row.Read(sounds[i], step.Sounds[i]);
    }
    row.Read("File", step.Files);
    row.Read("TrackType", step.EffectKinds);
    row.Read("Time", step.Cycles);
    row.Read("GiantScale", step.GiantScales);
    return step;
}

SkillSeries ReadSeries(const XMLRow& row)
{
    SkillSeries series;
    for (const XMLRow group : row.GetRows())
    {
        SkillGroup& read = series.emplace_back();
        group.Read("Random", read.Variants);
        std::ranges::transform(group.GetRows(), std::back_inserter(read.Steps), ReadStep);
    }
    return series;
}
}

// Defaulted here, where SkillManifestSeries is a complete type, as deleting the running series
// requires.
SkillManifestConfig::SkillManifestConfig() = default;
SkillManifestConfig::~SkillManifestConfig() = default;

void SkillManifestConfig::SetUp()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Skill/SkillManifest.xml");
    for (const XMLRow row : file.GetRows("Crit"))
    {
        // With several such rows the last one stays; it is handed to each series that is played.
        Critical = ReadStep(row);
    }
    for (const XMLRow row : file.GetRows("ManifestSeries"))
    {
        uint32_t id = 0;
        row.Read("ID", id);
        Table.insert_or_assign(id, ReadSeries(row));
    }
}

void SkillManifestConfig::Play(uint32_t series, const SkillScene& scene, std::span<const SkillHit> hits)
{
    constexpr size_t most = 1000; // a skill a second of each player in a full square
    static const SkillSeries hitsAlone = {
        {.Steps = {{.What = SkillStep::Kind::Hit}, {.What = SkillStep::Kind::Damage}}}};
    const SkillSeries* known = FindMapValue(Table, series);
    if (!known)
    {
        return;
    }
    // When 1000 are already playing, a further one shows only its hits and numbers, without action
    // or effects, so that no damage goes unseen.
    auto playing =
        std::make_unique<SkillManifestSeries>(Playing.size() < most ? *known : hitsAlone, Critical, scene, hits);
    // The first step is taken at once; a series that is over with it is not kept.
    if (playing->Step())
    {
        Playing.push_back(std::move(playing));
    }
}

void SkillManifestConfig::Step()
{
    // The index and the size are read anew each time, because a series that begins during a step
    // can make the vector move its elements, which would break iterators.
    for (size_t i = 0; i < Playing.size(); ++i) // others may begin meanwhile
    {
        if (!Playing[i]->Step())
        {
            Playing[i].reset();
        }
    }
    // The finished ones are only emptied in the loop and removed here, so that no index shifts
    // while it runs.
    std::erase(Playing, nullptr);
}

void SkillManifestConfig::Release()
{
    Playing.clear();
    Table.clear();
}
