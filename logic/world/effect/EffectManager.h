#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Show/GraphicsManager.h"

#include <map>

// How the tables of the game say that an effect moves. EffectMotion, which the display goes by, counts otherwise.
enum class EffectKind : uint8_t
{
    Follow = 1,       // where the source is
    Fly = 2,          // from the source to the target
    FlyBack = 3,      // from the target to the source
    FollowTarget = 4, // where the target is
    Stand = 5,        // at a place
    Screen = 8        // over the whole picture
};

// One effect of a table.
struct Effect
{
    static constexpr int8_t Once = -1, Endless = 0;

    std::string File;
    EffectKind Kind;
    int8_t Cycle = Once; // or how many seconds it goes on, again and again, when it follows or stands
    float Scale = 1;     // of one that flies or stands
};

// Between whom it plays, and where.
struct EffectPlace
{
    uint32_t Source;
    uint32_t Target = ShowLayerEvent::NoObject;
    glm::vec3 Position{0.0f}; // of one that stands; its height is that above the ground, or above the source
    uint32_t Sound = 0;       // for the moment that the file has for it
    bool ShakesCamera = true;
};

// The effects that skills, statuses and the like play in the world. Everybody knows them by their numbers; who plays
// them and whom they follow may leave at any time.
class EffectManager final : public GameManager, public ShowLayerEvent, public Singleton<EffectManager>
{
public:
    // Begins at once. 0 when there is nothing to be seen.
    uint32_t CreateEffect(const Effect& effect, const EffectPlace& place) { return CreateEffectChain({effect}, place); }
    // One after the other, under one number. Those that cannot be shown are left out; one without a file ends the
    // chain.
    uint32_t CreateEffectChain(std::vector<Effect> chain, const EffectPlace& place);
    // All of its chain. Nothing happens when it has ended.
    void StopEffect(uint32_t effect);
    // Above the feet of whom it follows, from now on.
    void SetHeight(uint32_t effect, float height);
    bool IsPlaying(uint32_t effect) const { return Effects.contains(effect); }

    void SetUp() override { ShowLayerEventList::Instance().Add(this); }
    void SlowTick() override;
    void Release() override;

private:
    struct Playing final : CHVEffectSoundEventPolicy
    {
        void OnSoundEvent(uint32_t, uint32_t, uint32_t) override;

        std::vector<Effect> Left; // the next one last
        EffectPlace Place;
        uint64_t End = 0; // of one that goes on for some seconds
    };

    bool PlayNext(uint32_t number, Playing& playing);
    void OnEffectFinished(uint32_t effect, uint32_t source) override;

    std::map<uint32_t, Playing> Effects;
    uint32_t LastNumber = 0;
};
