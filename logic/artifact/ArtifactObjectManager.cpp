/*
 * Gives a player's soul a companion object in the world and removes it when the player goes. The
 * companion's id is computed from the player's, so no table of pairs is kept: notices, skills and
 * removals all find it by the same sum.
 */
#include "logic/artifact/ArtifactObjectManager.h"

#include "logic/artifact/ArtifactConfig.h"
#include "logic/world/deportment/OncePerformState.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
// Far from the ids that the server gives.
uint32_t GetCompanionId(uint32_t player)
{
    // Player 25 gets 4,000,000,025. The sum fits for ids up to 294,967,295 and wraps round above
    // that.
    return player + 4'000'000'000u;
}
}

void ArtifactObjectManager::SetUp()
{
    Receive(&ArtifactObjectManager::OnCompanion);
    Receive(&ArtifactObjectManager::OnSkill);
    MapManager::Instance().AddListener(this);
}

Artifact* ArtifactObjectManager::FindCompanion(uint32_t player) const
{
    return GameObjectManager::Instance().Find<Artifact>(GetCompanionId(player));
}

void ArtifactObjectManager::OnCompanion(const CompanionNotice& notice)
{
    GameObjectManager& objects = GameObjectManager::Instance();
    const auto* owner = objects.Find<PlayerObject>(notice.Owner);
    const bool isThere = owner && notice.Soul != 0 && notice.Level != 0;
    // A missing owner, soul 0 and level 0 all mean the same: the companion goes. A notice for an
    // absent player is not kept for later.
    if (!isThere)
    {
        OnObjectRemoved(notice.Owner);
    }
    else if (Artifact* companion = objects.Obtain<Artifact>(GetCompanionId(notice.Owner)))
    {
        // Owner, soul and level are set before the companion enters the world.
        companion->Accompany(*owner, notice.Soul, notice.Level);
        objects.Add(*companion);
    }
}

void ArtifactObjectManager::OnSkill(const CompanionSkill& skill)
{
    Artifact* companion = FindCompanion(skill.Owner);
    const ManifestConfig* manifest = ArtifactConfig::Instance().FindManifest(skill.Skill, skill.Level);
    const std::optional<ObjectAction> action = manifest ? FindAction(manifest->Action) : std::nullopt;
    if (companion && action)
    {
        companion->SetDeportment(Ref(new OncePerformState({.Walking = action, .Standing = action})));
        EffectManager::Instance().CreateEffect({manifest->Effect, EffectKind::Follow}, {companion->GetId()});
    }
}

void ArtifactObjectManager::OnObjectRemoved(uint32_t object)
{
    // This is told of objects that have no companion too, hence the look first.
    if (FindCompanion(object))
    {
        GameObjectManager::Instance().RemoveObject(GetCompanionId(object));
    }
}
