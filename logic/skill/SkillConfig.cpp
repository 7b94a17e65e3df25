/*
 * Reads the skills of the content from XML into maps by id, and answers what a skill is at a given
 * level. A skill row gives the values for its nested rows, and each of these changes what differs
 * for its own range of levels. Lookups find the entry whose range holds the level; Get then adds
 * the gain of each level above the lowest one to a copy, so the loaded entries stay as they are.
 * The rows of the callings, in the same file, give the skill lists and the plain attacks by job.
 */
#include "logic/skill/SkillConfig.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <algorithm>

namespace
{
// Both kinds of skills begin with these values, so LoadSkills, by way of ReadSkill, and
// LoadSpecialSkills share this.
void ReadCommon(const XMLRow& row, VirtualSkill& skill)
{
    row.Read("ID", skill.Id);
    row.Read("FilePathName", skill.IconFile);
    row.Read("IconPos", skill.IconPos);
    row.Read("IconSize", skill.IconSize);
    row.Read("PublicCDType", skill.PublicCDType);
    row.Read("HomogeneousCDType", skill.HomogeneousCDType);
}

// Values that the row does not have stay as they are.
void ReadSkill(const XMLRow& row, SkillConfig& skill)
{
    ReadCommon(row, skill);
    row.Read("MaxLevels", skill.MaxLevels);
    row.Read("LowerLevel", skill.LowerLevel);
    row.Read("UpperLevel", skill.UpperLevel);

    row.Read("Target", skill.Target);
    row.Read("UseLevel", skill.UseLevel);
    row.Read("MP", skill.MP);
    row.Read("SP", skill.SP);
    row.Read("CDTime", skill.CDTime);
    row.Read("Intonate", skill.Intonate);
    row.Read("IntonateTime", skill.IntonateTime);
    row.Read("Distance", skill.Distance);
    row.Read("Angle", skill.Angle);
    row.Read("Range", skill.Range);
    row.Read("Style", skill.Style);
    row.Read("Auto", skill.Auto);
    row.Read("Passive", skill.Passive);
    row.Read("EquipFlag", skill.EquipFlag);
    row.Read("EquipRequest", skill.EquipRequest);
    row.Read("ArtifactLevel", skill.ArtifactLevel);
    row.Read("ManifestID", skill.ManifestIds);

    row.Read("PrefixRank", skill.PrefixRank);
    row.Read("Class", skill.Class);
    row.Read("Race", skill.Race);
    row.Read("SexBind", skill.SexBind);
    row.Read("PrefixID", skill.PrefixId);
    row.Read("UpgradeExp", skill.UpgradeExp);
    row.Read("UpgradeSilver", skill.UpgradeSilver);
    row.Read("UpgradeRes", skill.UpgradeRes);

    row.Read("Power1", skill.Power1);
    row.Read("Power2", skill.Power2);
    row.Read("Power3", skill.Power3);
    row.Read("Increase1", skill.Increase1);
    row.Read("Increase2", skill.Increase2);
    row.Read("Increase3", skill.Increase3);
    row.Read("MPIncrease", skill.MPIncrease);
    row.Read("ExpIncrease", skill.ExpIncrease);
    row.Read("SilverIncrease", skill.SilverIncrease);
}

// Adds the increases once per level, place by place: a power of 10 with an increase of 3 becomes
// 16 for 2 levels. With 0 levels nothing changes.
template <typename Number>
void Raise(std::array<Number, 10>& powers, const std::array<Number, 10>& increases, uint32_t levels)
{
    for (size_t i = 0; i < powers.size(); ++i)
    {
        powers[i] += Number(levels) * increases[i];
    }
}
}

void SkillTable::LoadSkills(const XMLBase& file)
{
    for (const XMLRow& row : file.GetRows())
    {
        // The same file also holds the rows of the callings, which are read further below.
        if (row.GetName() != "Skill" && row.GetName() != "skill")
        {
            continue;
        }
        SkillConfig skill;
        ReadSkill(row, skill);
        const std::vector<XMLRow> entries = row.GetRows();
        for (const XMLRow& entry : entries)
        {
            // Each entry starts from the values of the outer row, not from those of the entry
            // before it.
            SkillConfig atLevels = skill;
            ReadSkill(entry, atLevels);
            // Entries are added to those that an earlier file gave for the same id; where ranges
            // overlap, FindEntry takes the one that was read first.
            Skills[skill.Id].push_back(std::move(atLevels));
        }
        // A row without nested entries is itself the only entry, with its own range of levels.
        if (entries.empty())
        {
            Skills[skill.Id].push_back(std::move(skill));
        }
    }
    // A job is a single bit, so that it can be tested against the Class mask of a skill. The rows
    // are named after it: "Class1", "Class2", "Class4" and "Class8".
    for (uint8_t job : {1, 2, 4, 8})
    {
        for (const XMLRow& skills : file.GetRows(Format("Class%u", job)))
        {
            for (const XMLRow& skill : skills.GetRows())
            {
                uint16_t id = 0;
                skill.Read("ID", id);
                ClassSkills[job].push_back(id);
                if (skill.GetName() == "Attack")
                {
                    AttackSkills[job] = id;
                }
            }
        }
    }
}

void SkillTable::LoadSpecialSkills(const std::string& path)
{
    XMLBase file;
    file.Load(path);
    for (const XMLRow& row : file.GetRows())
    {
        SpecialSkill skill;
        ReadCommon(row, skill);
        row.Read("CanBeDrag", skill.CanBeDrag);
        row.Read("Sequence", skill.Sequence);
        row.Read("SharedCD", skill.SharedCD);
        row.Read("ClientScript", skill.ClientScript);
        // A later row with the same id replaces the earlier one, unlike the entries in Skills.
        SpecialSkills[skill.Id] = std::move(skill);
    }
}

const SkillConfig* SkillTable::FindEntry(uint16_t skill, uint8_t level) const
{
    const std::vector<SkillConfig>* entries = FindMapValue(Skills, skill);
    if (!entries || level == 0)
    {
        return nullptr;
    }
    // Both ends belong to the range: an entry from 3 to 5 answers for 3, 4 and 5.
    const auto entry = std::ranges::find_if(*entries, [=](const SkillConfig& each)
                                            { return each.LowerLevel <= level && level <= each.UpperLevel; });
    return entry == entries->end() ? nullptr : &*entry;
}

std::optional<SkillConfig> SkillTable::Get(uint16_t skill, uint8_t level) const
{
    const SkillConfig* entry = FindEntry(skill, level);
    if (!entry)
    {
        return {};
    }
    SkillConfig config = *entry;
    // FindEntry only gives entries whose LowerLevel is at most the level, so this does not go
    // below 0. With LowerLevel 3, MP 20 and MPIncrease 5, level 5 is 2 levels up and costs 30 MP.
    const uint32_t levels = level - config.LowerLevel;
    Raise(config.Power1, config.Increase1, levels);
    Raise(config.Power2, config.Increase2, levels);
    Raise(config.Power3, config.Increase3, levels);
    config.MP += levels * config.MPIncrease;
    config.UpgradeExp += levels * config.ExpIncrease;
    config.UpgradeSilver += levels * config.SilverIncrease;
    return config;
}

const SpecialSkill* SkillTable::FindSpecial(uint16_t skill) const
{
    return FindMapValue(SpecialSkills, skill);
}

const std::vector<uint16_t>& SkillTable::GetClassSkills(uint8_t job) const
{
    // Static, because the caller gets a reference that has to outlive this call.
    static const std::vector<uint16_t> none;
    const std::vector<uint16_t>* skills = FindMapValue(ClassSkills, job);
    return skills ? *skills : none;
}

uint16_t SkillTable::GetAttackSkill(uint8_t job) const
{
    const uint16_t* skill = FindMapValue(AttackSkills, job);
    return skill ? *skill : 0;
}

bool SkillTable::IsAttackSkill(uint16_t skill) const
{
    return std::ranges::any_of(AttackSkills, [=](const auto& attack) { return attack.second == skill; });
}
