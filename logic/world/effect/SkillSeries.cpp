/*
 * Turns the rows of the skill table into series, groups and steps, three levels that follow the
 * nesting of the file. ReadSkillStep also serves alone, for the row of critical hits.
 */
#include "logic/world/effect/SkillSeries.h"

#include "Lib_Base/Inc/XMLBase.h"

SkillStep ReadSkillStep(const XMLRow& row)
{
    using enum SkillStep::Kind;
    constexpr std::pair<std::string_view, SkillStep::Kind> kinds[] = {
        {"Effect", Effect}, {"Damage", Damage}, {"Hit", Hit}};
    constexpr const char* actions[] = {"Walk", "Stand", "WalkWeapon", "StandWeapon"};
    constexpr const char* sounds[] = {"SoundMale", "SoundFemale", "SoundGiant", "SoundElf"};

    SkillStep step;
    const auto kind = std::ranges::find(kinds, row.GetName(), &std::pair<std::string_view, SkillStep::Kind>::first);
    // A row whose name is none of the three above is taken as an action of the caster.
    step.What = kind != std::end(kinds) ? kind->second : Action;
    row.Read("DelayMS", step.Delay);
    row.Read("GroupEnd", step.EndsGroup);
    row.Read("UseCrit", step.ChangesByCritical);
    // One loop serves both lists, as each has four names. Their order is the meaning of the index:
    // PlayAction takes Actions[1] for standing, and GetSound takes Sounds[1] for women.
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

static SkillSeries ReadSeries(const XMLRow& row)
{
    SkillSeries series;
    for (const XMLRow& group : row.GetRows())
    {
        SkillGroup& read = series.emplace_back();
        group.Read("Random", read.Variants);
        std::ranges::transform(group.GetRows(), std::back_inserter(read.Steps), ReadSkillStep);
    }
    return series;
}

std::map<uint32_t, SkillSeries> ReadSkillSeries(const XMLBase& file)
{
    std::map<uint32_t, SkillSeries> all;
    for (const XMLRow& row : file.GetRows("ManifestSeries"))
    {
        uint32_t id = 0;
        row.Read("ID", id);
        // Of two series with the same number, the later one holds.
        all.insert_or_assign(id, ReadSeries(row));
    }
    return all;
}
