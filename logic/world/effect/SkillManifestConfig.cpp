/*
 * Reads the skill table and keeps the series that are playing. Play builds a series that refers to
 * its table entry and to Critical, steps it once at once, and keeps it if something is left; Step
 * then drives those kept and drops the finished ones.
 */
#include "logic/world/effect/SkillManifestConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/SkillManifestSeries.h"

SkillManifestConfig::SkillManifestConfig() = default;
SkillManifestConfig::~SkillManifestConfig() = default;

void SkillManifestConfig::SetUp()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Skill/SkillManifest.xml");
    for (const XMLRow& row : file.GetRows("Crit"))
    {
        Critical = ReadSkillStep(row);
        if (std::string_view time; !row.Read("Time", time))
        {
            Critical.Cycles[0] = Effect::Once; // other steps go on without one
        }
    }
    Table = ReadSkillSeries(file);
}

void SkillManifestConfig::Play(uint32_t series, const SkillScene& scene, std::span<const SkillHit> hits)
{
    constexpr size_t most = 1000; // a skill a second of each player in a full square
    // Static, because a series keeps only a reference to its groups.
    static const SkillSeries hitsAlone = {
        {.Steps = {{.What = SkillStep::Kind::Hit}, {.What = SkillStep::Kind::Damage}}}};
    const SkillSeries* known = FindMapValue(Table, series);
    if (!known)
    {
        return;
    }
    auto playing =
        std::make_unique<SkillManifestSeries>(Playing.size() < most ? *known : hitsAlone, Critical, scene, hits);
    if (playing->Step())
    {
        Playing.push_back(std::move(playing));
    }
}

void SkillManifestConfig::Step()
{
    // Finished series leave an empty pointer until the loop is over, so that no index shifts while
    // Play may add to the end.
    for (size_t i = 0; i < Playing.size(); ++i) // others may begin meanwhile
    {
        if (!Playing[i]->Step())
        {
            Playing[i].reset();
        }
    }
    std::erase(Playing, nullptr);
}

void SkillManifestConfig::Release()
{
    // The series go first, as they refer to entries of Table.
    Playing.clear();
    Table.clear();
}
