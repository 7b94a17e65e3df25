/*
 * Plays one skill from its table entry. The constructor turns ids into references and queues the
 * steps of the first group, each with the time it is due. Step begins what is due, drops what is
 * over, and queues the next group when a dropped step is marked EndsGroup. Caster and targets are
 * looked up again whenever a step begins, so the rest goes on without those who have left.
 */
#include "logic/world/effect/SkillManifestSeries.h"

#include "Lib_Base/Inc/TimeTools.h"
#include "logic/world/deportment/OncePerformState.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/FightInfoConfig.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
constexpr uint8_t Giant = 2, Elf = 4, Woman = 2;

// Of a caster who looks so.
uint32_t GetSound(const SkillStep& step, uint32_t variant, const RoleLook& look)
{
    // The index follows the order of SkillStep::Sounds: men 0, women 1, giants 2, elves 3. Race is
    // tested before sex, so a giant woman has voice 2.
    const size_t voice = look.Race == Giant ? 2 : look.Race == Elf ? 3 : look.Sex == Woman ? 1 : 0;
    return Choose(step.Sounds[voice], variant);
}

ObjectRef Refer(uint32_t object)
{
    return ObjectRef(GameObjectManager::Instance().FindObject(object));
}
}

SkillManifestSeries::SkillManifestSeries(const SkillSeries& series, const SkillStep& critical, const SkillScene& scene,
                                         std::span<const SkillHit> hits)
    : Series(series), Critical(critical), Aim(scene.Aim), Chance(uint64_t(TimeTools::GetServerTime())),
      Caster(Refer(scene.Caster)), Target(Refer(scene.Target))
{
    for (const SkillHit& hit : hits)
    {
        Hits.push_back({hit, Refer(hit.Target)});
    }
    BeginGroup();
}

// Called by the constructor and then for each dropped step that ends its group. After a group in
// which no step does so, or which has no steps, the later groups are not played.
void SkillManifestSeries::BeginGroup()
{
    if (NextGroup == Series.size())
    {
        return;
    }
    const SkillGroup& group = Series[NextGroup++];
    // With a Chance of 1007 and 3 variants this is 1007 % 3 = 2, the third one; Choose then goes
    // back to an earlier value if the third is empty. The lower bound of 1 keeps a count of 0 from
    // dividing by zero.
    const auto variant = uint32_t(Chance % std::max(group.Variants, 1u));
    for (const SkillStep& step : group.Steps)
    {
        // Points into the table, which must therefore not change while the series plays. A step
        // with a delay of 300 queued at 5000 is due at 5300.
        Steps.push_back({&step, variant, Clock::Milliseconds() + step.Delay});
    }
}

bool SkillManifestSeries::Step()
{
    // The index stays where it is after an erase, since the next step has moved there. A group
    // added at the end is reached in the same pass, so its steps without delay begin at once.
    for (size_t i = 0; i < Steps.size();) // the next group joins them
    {
        if (Steps[i].Start != 0 && Clock::Milliseconds() >= Steps[i].Start)
        {
            // 0 marks the step as begun, so that later passes only ask whether it is over.
            Steps[i].Start = 0;
            Begin(Steps[i]);
        }
        if (!IsOver(Steps[i]))
        {
            ++i;
            continue;
        }
        // Read before the erase, which destroys this entry.
        const bool endsGroup = Steps[i].Step->EndsGroup;
        Steps.erase(Steps.begin() + ptrdiff_t(i));
        if (endsGroup)
        {
            BeginGroup();
        }
    }
    return !Steps.empty();
}

bool SkillManifestSeries::IsOver(const Running& running) const
{
    // A step that still waits for its time is not over. Once begun, it lasts while its action has
    // an owner or its effect plays.
    return running.Start == 0 && !(running.Action && running.Action->GetOwner()) &&
           !EffectManager::Instance().IsPlaying(running.Effect);
}

void SkillManifestSeries::Begin(Running& running)
{
    switch (running.Step->What)
    {
    case SkillStep::Kind::Action: running.Action = PlayAction(*running.Step, running.Variant); return;
    case SkillStep::Kind::Effect: running.Effect = PlayEffect(*running.Step, running.Variant); return;
    case SkillStep::Kind::Damage: ShowNumbers(); return;
    case SkillStep::Kind::Hit: ShowHits(); return;
    }
}

Ref<DeportmentState> SkillManifestSeries::PlayAction(const SkillStep& step, uint32_t variant) const
{
    const auto choose = [&](size_t manner)
    {
        const uint16_t number = Choose(step.Actions[manner], variant);
        // Number 0 means that the table names no action for this manner.
        return number != 0 ? FindAction(number) : std::nullopt;
    };
    const PerformedActions actions = {
        .Walking = choose(0), .Standing = choose(1), .ArmedWalking = choose(2), .ArmedStanding = choose(3)};
    // Made even if the caster has left or may not take it; then it is returned without having been
    // given to him.
    const Ref<DeportmentState> action(new OncePerformState(actions));
    GameObject* caster = Caster.Find();
    if (caster && caster->MayTake(action->GetType()))
    {
        caster->SetDeportment(action);
    }
    return action;
}

// Only the player's own are heard and shake the picture.
uint32_t SkillManifestSeries::PlayEffect(const SkillStep& step, uint32_t variant) const
{
    const GameObject* caster = Caster.Find();
    if (!caster)
    {
        return 0;
    }
    const auto* player = dynamic_cast<const PlayerObject*>(caster);
    const RoleLook look = player ? player->GetLook() : RoleLook();
    const bool isOwn = caster->GetType() == GameObjectType::Player;
    // The first critical hit decides: if the step allows it, both the effect and its target come
    // from that hit instead of from the step and the series.
    const auto critical =
        std::ranges::find(Hits, SkillHit::Kind::Critical, [](const Meeting& met) { return met.Hit.What; });
    const bool isCritical = step.ChangesByCritical && critical != Hits.end();
    const SkillStep& shown = isCritical ? Critical : step;
    const GameObject* target = (isCritical ? critical->Target : Target).Find();
    const Effect effect = {.File = Choose(shown.Files, variant),
                           .Kind = EffectKind(Choose(shown.EffectKinds, variant)),
                           .Cycle = Choose(shown.Cycles, variant),
                           .Scale = look.Race == Giant ? Choose(shown.GiantScales, variant) : 1.0f};
    const uint32_t shownSound = GetSound(shown, variant, look); // a critical hit may have none of its own
    const uint32_t sound = shownSound != 0 ? shownSound : GetSound(step, variant, look);
    return EffectManager::Instance().CreateEffect(effect,
                                                  {.Source = caster->GetId(),
                                                   .Target = target ? target->GetId() : ShowLayerEvent::NoObject,
                                                   .Position = {Aim.x, 0, Aim.z},
                                                   .Sound = isOwn ? sound : 0,
                                                   .ShakesCamera = isOwn});
}

void SkillManifestSeries::ShowHits() const
{
    for (const Meeting& met : Hits)
    {
        // A miss is treated like a target that has left: nobody reacts.
        GameObject* target = met.Hit.What != SkillHit::Kind::Missed ? met.Target.Find() : nullptr;
        if (target && met.Hit.Dies && target->GetType() != GameObjectType::Player) // whose death is told by itself
        {
            // Only for others: the player himself goes to the branch below even when the hit kills
            // him.
            GameObjectDeadHandler::Instance().MakeDead(*target);
        }
        else if (target)
        {
            OncePerformState::BeHit(*target);
        }
    }
}

// Those of fights between others would hide the player's own.
void SkillManifestSeries::ShowNumbers() const
{
    auto isOwn = [](const GameObject& object)
    { return object.GetType() == GameObjectType::Player || object.GetType() == GameObjectType::Pet; };
    for (const Meeting& met : Hits)
    {
        const GameObject *caster = Caster.Find(), *target = met.Target.Find();
        // Both must still be there, and one of them must be the player or a pet. Misses are passed
        // on too, unlike in ShowHits.
        if (caster && target && (isOwn(*caster) || isOwn(*target)))
        {
            FightInfoConfig::Instance().ShowHit(caster, *target, met.Hit);
        }
    }
}
