#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "Lib_Base/Inc/Register.h"
#include "Show/effect/GameMdlAnimInstance.h"
#include "Show/ShowLayerEvent.h"

// How an effect moves. What loops goes on until somebody stops it or its source is gone; the others end by themselves.
enum class EffectMotion : uint32_t
{
    Fly = 1,           // straight from the source to the target
    FollowLooping = 2, // where the source is, and turned as it is
    StandLooping = 3,  // turned as the source was at its start, as with the two that follow
    FollowOnce = 4,    // where the source is
    StandOnce = 5,     // always on the ground
    FlyInArc = 6,      // as if thrown
    ScreenLooping = 9, // before the camera, behind the interface
    ScreenOnce = 10    // over the interface
};

// Plays the sounds of effects. One that ends hears no more.
class CHVEffectSoundEventPolicy : public virtual ListenerBase
{
public:
    virtual void OnSoundEvent(uint32_t /*sound*/, uint32_t /*source*/, uint32_t /*target*/) {}

protected:
    ~CHVEffectSoundEventPolicy() = default;
};

// What an effect is made from.
struct HVEffectDesc
{
    EffectMotion Motion;
    uint32_t Source; // an effect ends with the object that it comes from
    uint32_t Target = ShowLayerEvent::NoObject;
    glm::vec3 Position{0.0f}; // of one that stands; on a map it does so on the ground
    float Height = 0.0f;      // above that place, or above the feet of whom it follows
    float Scale = 1.0f;
    bool ShakesCamera = true;
};

// An effect file that plays in the world or before it. Figures may be made anew meanwhile: it knows them by their ids.
class HVEffect final : public PoolBase<HVEffect, 64>
{
public:
    // The source is there, and the file outlives the effect. Nothing is shown when the stage is null.
    HVEffect(uint32_t id, const EffFile& file, const HVEffectDesc& description, const EffectStage* stage,
             CHVEffectSoundEventPolicy* sounds);

    uint32_t GetId() const { return Id; }
    uint32_t GetSource() const { return Desc.Source; }

    // Once in a frame. Whoever hears its sounds may stop it.
    void Update(uint32_t elapsedMilliseconds);
    void SetHeight(float height) { Desc.Height = height; }
    void Stop() { Over = true; }
    bool IsOver() const { return Over; }

private:
    // False when it has come to its end.
    bool Move(uint32_t elapsedMilliseconds);
    bool Fly(uint32_t elapsedMilliseconds);
    void FlyTo(const glm::vec3& goal, float steps);
    void TellEvents();

    const uint32_t Id;
    HVEffectDesc Desc;
    Register<CHVEffectSoundEventPolicy> Sounds;
    GameMdlAnimInstance Animation;
    glm::vec3 Position;
    glm::quat Orientation;
    float Climb; // of a thrown one, in a step
    bool Over = false;
};
