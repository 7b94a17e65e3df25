/*
 * Moves an effect through the world and plays its animation there. Each Update works out the new
 * position with Move, places the models, advances their time and then tells the events that fell
 * due. Source and target are looked up by id every time, so an object that was made anew is found
 * again. An effect is over when it is stopped, its animation has run out or Move returns false.
 */
#include "Show/effect/HVEffect.h"

#include "core/config/FrameInfo.h"
#include "Show/GraphicsManager.h"

#include <glm/geometric.hpp>

using namespace QZ3D;

namespace
{
// Flights are measured in steps of the game.
constexpr float FlightSpeed = 0.64f, FirstClimb = 1.2f;

// Flights loop as well, because their end comes from reaching the target and not from the file.
bool Loops(EffectMotion motion)
{
    return motion != EffectMotion::FollowOnce && motion != EffectMotion::StandOnce &&
           motion != EffectMotion::ScreenOnce;
}

glm::vec3 GetMiddle(const HVObject& object)
{
    return object.GetPosition() + glm::vec3(0.0f, object.GetBodyHeight(), 0.0f);
}
}

// Desc has to be declared before Animation, which is built from it. The source is used without a
// check, so the caller must have found it.
HVEffect::HVEffect(uint32_t id, const EffFile& file, const HVEffectDesc& description, const EffectStage* stage,
                   CHVEffectSoundEventPolicy* sounds)
    : Id(id), Desc(description), Animation(file, stage, Loops(Desc.Motion), Desc.Scale), Climb(FirstClimb)
{
    if (sounds)
    {
        Sounds.Add(sounds);
    }
    const GraphicsManager& view = GraphicsManager::Instance();
    const HVObject& source = *view.FindObject(Desc.Source);
    Position = GetMiddle(source);
    Orientation = source.GetOrientation();
    if (Desc.Motion == EffectMotion::StandLooping || Desc.Motion == EffectMotion::StandOnce)
    {
        Position = Desc.Position;
        Position.y = view.IsMapLoaded() ? view.GetTerrainHeight(Position.x, Position.z) : Position.y;
        // Only the looping kind is raised by Height; the other one ignores it.
        Position.y += Desc.Motion == EffectMotion::StandLooping ? Desc.Height : 0.0f;
    }
    // With no time elapsed this sets the start of those that follow or stand before the camera,
    // and turns a flight towards its target without moving it.
    Move(0);
    Animation.Place(Position, Orientation);
}

void HVEffect::Update(uint32_t elapsedMilliseconds)
{
    // The animation is asked before it advances, so its last frame is still shown and its last
    // events are told in the frame where it runs out. Once over, nothing moves.
    Over = Over || Animation.IsOver() || !Move(elapsedMilliseconds);
    if (!Over)
    {
        Animation.Place(Position, Orientation);
        Animation.Advance(elapsedMilliseconds);
        TellEvents();
    }
}

bool HVEffect::Move(uint32_t elapsedMilliseconds)
{
    const HVObject* source = GraphicsManager::Instance().FindObject(Desc.Source);
    if (!source)
    {
        return false;
    }
    switch (Desc.Motion)
    {
    case EffectMotion::Fly:
    case EffectMotion::FlyInArc: return Fly(elapsedMilliseconds);
    case EffectMotion::FollowLooping: Orientation = source->GetOrientation(); [[fallthrough]];
    case EffectMotion::FollowOnce: Position = source->GetPosition() + glm::vec3(0.0f, Desc.Height, 0.0f); return true;
    case EffectMotion::StandLooping:
    case EffectMotion::StandOnce: return true;
    case EffectMotion::ScreenLooping:
    case EffectMotion::ScreenOnce:
    {
        constexpr float distance = 25.0f;
        const qzCamera& camera = GraphicsManager::Instance().GetCamera().GetCamera();
        Position = camera.GetPosition() + distance * camera.GetLook();
        Orientation = IdentityRotation;
        return true;
    }
    }
    // A motion without a case ends at the first Update.
    return false;
}

bool HVEffect::Fly(uint32_t elapsedMilliseconds)
{
    constexpr float reach = 0.2f;
    const HVObject* target = GraphicsManager::Instance().FindObject(Desc.Target);
    // Without a target the way is zero, so the flight ends where it is.
    const glm::vec3 goal = target ? GetMiddle(*target) : Position, way = goal - Position;
    if (!(glm::length(way) >= reach))
    {
        return false;
    }
    // A way along -z gives half a turn plus half a turn, which leaves the model as it is; along +z
    // it is turned round by half.
    Orientation = MakeAxisRotation(AxisY, std::atan2(way.x, way.z) + TwoPi / 2); // models look along -z
    constexpr float longest = 0.5f;
    // 1.3 steps are flown as 0.5, 0.5 and 0.3.
    for (float left = float(elapsedMilliseconds) / float(FrameInfo::StepTime); left > 0.0f; left -= longest)
    {
        FlyTo(goal, std::min(left, longest));
    }
    return true;
}

// For a short time, so that the way is the same at any frame rate.
void HVEffect::FlyTo(const glm::vec3& goal, float steps)
{
    const glm::vec3 way = goal - Position;
    const float stepsLeft = glm::length(way) / FlightSpeed;
    // Also true when the goal is already reached, which keeps the division below from dividing by
    // zero.
    if (!(stepsLeft > steps))
    {
        Position = goal;
        return;
    }
    glm::vec3 speed = way / stepsLeft;
    if (Desc.Motion == EffectMotion::FlyInArc)
    {
        // For a goal at the same height, 10 steps away, with Climb at 1.2: pull is -0.24. A part
        // of 0.5 steps then rises at 1.14, the mean speed over that part, and leaves Climb at
        // 1.08.
        const float pull = 2.0f * (speed.y - Climb) / stepsLeft; // brings it to the goal's height in time
        speed.y = Climb + 0.5f * pull * steps;
        Climb += pull * steps;
    }
    Position += speed * steps;
}

void HVEffect::TellEvents()
{
    // Over is read again before each event, because a listener may have stopped the effect; the
    // remaining events are then not told.
    while (const EffFile::Event* event = Over ? nullptr : Animation.TakeEvent())
    {
        if (event->Shakes && Desc.ShakesCamera)
        {
            constexpr uint32_t steps = 8;
            constexpr float amplitude = 0.05f;
            GraphicsManager::Instance().GetCamera().StartCameraShake(steps, amplitude);
        }
        if (event->Sound != 0)
        {
            Sounds.Notify([&](CHVEffectSoundEventPolicy& sounds)
                          { sounds.OnSoundEvent(event->Sound, Desc.Source, Desc.Target); });
        }
    }
}
