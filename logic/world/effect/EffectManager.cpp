/*
 * Plays chains of effects, each under one number that the display knows too. CreateEffectChain
 * stores the chain and PlayNext starts its first effect that can be shown. When the display
 * reports an end, OnEffectFinished calls PlayNext again, and the entry goes once nothing is left.
 * The display gets a pointer to the entry for its sound events, so entries must keep their
 * addresses, as those of a std::map do.
 */
#include "logic/world/effect/EffectManager.h"

#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "Show/sound/SystemSoundManager.h"

#include <algorithm>

namespace
{
// The effect as the display takes it. Nothing for a kind that there is not.
std::optional<HVEffectDesc> Describe(const Effect& effect, const EffectPlace& place)
{
    // A Cycle of -5 plays once just like -1, 0 goes on without end, and 3 repeats for three
    // seconds.
    const bool isOnce = effect.Cycle < 0; // a table may have any number, and nothing would end that one
    const EffectMotion follow = isOnce ? EffectMotion::FollowOnce : EffectMotion::FollowLooping;
    HVEffectDesc look = {.Motion = follow, .Source = place.Source, .ShakesCamera = place.ShakesCamera};
    switch (effect.Kind)
    {
    case EffectKind::Follow: look.Height = place.Position.y; return look;
    case EffectKind::FollowTarget: look.Source = place.Target; return look;
    case EffectKind::Screen:
        look.Motion = EffectMotion::ScreenOnce;
        look.Source = GetMainPlayer().GetId();
        return look;
    case EffectKind::Fly:
        look.Motion = EffectMotion::Fly;
        look.Target = place.Target;
        look.Scale = effect.Scale;
        return look;
    case EffectKind::FlyBack:
        look.Motion = EffectMotion::Fly;
        look.Source = place.Target;
        look.Target = place.Source;
        look.Scale = effect.Scale;
        return look;
    case EffectKind::Stand:
        look.Motion = isOnce ? EffectMotion::StandOnce : EffectMotion::StandLooping;
        look.Position = place.Position;
        look.Height = place.Position.y;
        look.Scale = effect.Scale;
        return look;
    }
    // Reached with a number from a table that is no EffectKind; PlayNext then goes on to the next
    // effect.
    return {};
}
}

uint32_t EffectManager::CreateEffectChain(std::vector<Effect> chain, const EffectPlace& place)
{
    chain.erase(std::ranges::find(chain, std::string(), &Effect::File), chain.end());
    // PlayNext takes from the back, which is cheap for a vector: A, B, C is stored as C, B, A.
    std::ranges::reverse(chain);
    const uint32_t number = ++LastNumber;
    Playing& playing = Effects[number];
    playing.Left = std::move(chain);
    playing.Place = place;
    if (!PlayNext(number, playing))
    {
        Effects.erase(number);
        return 0;
    }
    return number;
}

bool EffectManager::PlayNext(uint32_t number, Playing& playing)
{
    while (!playing.Left.empty())
    {
        const Effect effect = std::move(playing.Left.back());
        playing.Left.pop_back();
        const std::optional<HVEffectDesc> look = Describe(effect, playing.Place);
        if (look && GraphicsManager::Instance().GetEffects().CreateEffect(number, effect.File, *look, &playing))
        {
            // With a Cycle of 3 the end lies 3000 ms ahead. Zero means no set end, and SlowTick
            // passes over it.
            playing.End = effect.Cycle > 0 ? Clock::Milliseconds() + 1000u * uint32_t(effect.Cycle) : 0;
            return true;
        }
    }
    return false;
}

void EffectManager::SetHeight(uint32_t effect, float height)
{
    GraphicsManager::Instance().GetEffects().SetHeight(effect, height);
}

void EffectManager::StopEffect(uint32_t effect)
{
    // The entry goes first, so that a report of this end finds nothing and does not start the rest
    // of the chain.
    if (Effects.erase(effect) != 0)
    {
        GraphicsManager::Instance().GetEffects().StopEffect(effect);
    }
}

void EffectManager::OnEffectFinished(uint32_t effect, uint32_t)
{
    const auto found = Effects.find(effect);
    if (found != Effects.end() && !PlayNext(effect, found->second))
    {
        Effects.erase(found);
    }
}

void EffectManager::SlowTick()
{
    const uint64_t now = Clock::Milliseconds();
    for (auto& [number, playing] : Effects)
    {
        if (playing.End != 0 && now >= playing.End)
        {
            // Only the display is told. The manager's own StopEffect would drop the rest of the
            // chain and erase from the map during this loop.
            GraphicsManager::Instance().GetEffects().StopEffect(number); // its end comes with the next frame
        }
    }
}

void EffectManager::Release()
{
    while (!Effects.empty())
    {
        // Each call erases the entry, so the loop takes the new first one every time instead of
        // keeping an iterator.
        StopEffect(Effects.begin()->first);
    }
}

void EffectManager::Playing::OnSoundEvent(uint32_t, uint32_t, uint32_t)
{
    if (Place.Sound != 0)
    {
        SystemSoundManager::Instance().PlaySound(Place.Sound);
    }
}
