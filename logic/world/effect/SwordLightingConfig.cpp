/*
 * Maps job, race, sex and action to an effect file, and lets that effect follow the player who
 * performs the action.
 */
#include "logic/world/effect/SwordLightingConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/NestedRows.h"
#include "logic/world/object/PlayerObject.h"

void SwordLightingConfig::SetUp()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Skill/SwordLighting.xml");
    for (const auto& [row, numbers] : GetNestedRows(file, {"Class", "Race", "Sex"}))
    {
        // The numbers come in the order of the names above, and Play must build its key in the
        // same order.
        const auto& [job, race, sex] = numbers;
        uint32_t action = 0;
        if (row.Read("Action", action))
        {
            row.Read("Lighting", Effects[{job, race, sex, action}]);
        }
    }
}

void SwordLightingConfig::Play(const GameObject& player, ObjectAction action) const
{
    const auto* who = dynamic_cast<const PlayerObject*>(&player);
    const RoleLook look = who ? who->GetLook() : RoleLook();
    // All four must match: an entry for {1, 2, 1, 5} is not found with {1, 2, 2, 5}, and then
    // nothing is shown.
    if (const std::string* file = FindMapValue(Effects, Key{look.Job, look.Race, look.Sex, uint32_t(action)}))
    {
        EffectManager::Instance().CreateEffect({.File = *file, .Kind = EffectKind::Follow}, {.Source = player.GetId()});
    }
}
