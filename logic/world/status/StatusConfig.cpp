/*
 * Loads Status.xml on construction into records by id, each with its levels. ReadLevel gathers
 * what one level does, and a change of look is read either as parts or as a whole model, which
 * StatusLevel::ChangeLook later applies to an object's description. Records don't change after
 * loading, so pointers to them and their levels stay good as long as the config does.
 */
#include "logic/world/status/StatusConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "Show/object/RoleAvatarConfig.h"

#include <algorithm>

namespace
{
std::vector<Effect> ReadEffects(const XMLRow& row)
{
    constexpr const char* files[] = {"EffectFile1", "EffectFile2", "EffectFile3", "EffectFile4"};
    std::vector<int32_t> kinds, cycles;
    row.Read("TrackType", kinds);
    row.Read("TimeOrSpeed", cycles);
    kinds.resize(std::min(kinds.size(), std::size(files)));
    // Missing cycles become 0 and surplus ones go, so that both lists have one length. Six kinds
    // with two cycles give four effects, the last two with cycle 0.
    cycles.resize(kinds.size());
    std::vector<Effect> effects;
    for (size_t i = 0; i < kinds.size(); ++i)
    {
        std::string file;
        row.Read(files[i], file);
        effects.push_back({.File = file, .Kind = EffectKind(kinds[i]), .Cycle = int8_t(cycles[i])});
    }
    return effects;
}

StatusLevel ReadLevel(const XMLRow& row)
{
    StatusLevel level;
    row.Read("StatusKind", level.Kinds);
    row.Read("Note", level.Note);
    row.Read("Time", level.Time);
    row.Read("ManifestID", level.Series);
    level.Effects = ReadEffects(row);
    row.Read("IsAvatarChange", level.ChangesLook);
    row.Read("NameHeight", level.NameHeight);
    bool changesParts = false;
    row.Read("IsAvatar", changesParts);
    if (level.ChangesLook && changesParts)
    {
        ReadAvatarParts(row, level.Parts);
    }
    else if (level.ChangesLook)
    {
        row.Read("Model", level.Model);
    }
    return level;
}

// Two numbers, or none.
void ReadPoint(const XMLRow& row, const char* name, std::array<float, 2>& point)
{
    std::vector<float> numbers;
    // With fewer than two numbers the point keeps what it had; those beyond two are ignored.
    if (row.Read(name, numbers) && numbers.size() >= point.size())
    {
        std::copy_n(numbers.begin(), point.size(), point.begin());
    }
}
}

void StatusLevel::ChangeLook(HVObjectDesc& look) const
{
    constexpr uint32_t wholeModel = 5;
    if (!Model.empty())
    {
        // Starts from defaults, so nothing of the old look but its ObjectClass survives.
        HVObjectDesc other;
        other.Kind = HVObjectDesc::NormalModel;
        other.SubKind = wholeModel;
        other.ObjectClass = look.ObjectClass;
        other.ModelFile = Model;
        other.NameHeight = NameHeight;
        other.BodyHeight = NameHeight / 2;
        look = other;
        return;
    }
    for (size_t i = 0; i < Parts.size(); ++i)
    {
        // Id and Level are chosen apart: a part with Id 7 and Level 0 gives 7 at the level that he
        // had.
        look.Parts[i].Id = Parts[i].Id != 0 ? Parts[i].Id : look.Parts[i].Id;
        look.Parts[i].Level = Parts[i].Level != 0 ? Parts[i].Level : look.Parts[i].Level;
    }
}

const StatusLevel& StatusRecord::GetLevel(uint8_t level) const
{
    // Levels count from 1. Of three, 0 gives the first and 9 the third; an empty list would leave
    // no valid range to clamp to.
    return Levels[std::clamp<size_t>(level, 1, Levels.size()) - 1];
}

StatusConfig::StatusConfig()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Status.xml");
    for (const XMLRow list : table.GetRows("Statuses"))
    {
        for (const XMLRow row : list.GetRows("Status"))
        {
            StatusRecord status;
            row.Read("ID", status.Id);
            row.Read("Name", status.Name);
            row.Read("Style", status.IsHelpful);
            row.Read("ClickCancel", status.CanBeCancelled);
            row.Read("SpecialFlag", status.SpecialFlag);
            row.Read("FilePathName", status.IconFile);
            ReadPoint(row, "IconSize", status.IconSize);
            for (const XMLRow level : row.GetRows("OverlapEffect"))
            {
                status.Levels.push_back(ReadLevel(level));
            }
            // GetLevel needs at least one level, so a status without one is left out.
            if (!status.Levels.empty())
            {
                Statuses.insert_or_assign(status.Id, std::move(status));
            }
        }
    }
}

const StatusRecord* StatusConfig::FindStatus(uint16_t status) const
{
    return FindMapValue(Statuses, status);
}
