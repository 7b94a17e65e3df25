#pragma once

#include "Show/effect/HVEffect.h"

#include <memory>
#include <string>

// The effects that play in the world and before it. Listeners of the 3D view hear of each end, after the effect is
// gone. They, and those who play sounds, may create and stop any effects meanwhile.
class HVEffectManager
{
public:
    // From now on effects are shown: those of the world, and those before the camera that play once. The stages are
    // there until Clear().
    void StartShowing(const EffectStage& world, const EffectStage& screen);
    // Ends all, and nobody hears of it.
    void Clear();

    // Plays a file of the effect folder. The number is the caller's own for it. False, without an end to hear of, when
    // the file is missing or damaged, the source is not there, or too many play already. Without somebody who plays its
    // sounds it is silent.
    bool CreateEffect(uint32_t id, const std::string& file, const HVEffectDesc& description,
                      CHVEffectSoundEventPolicy* sounds = nullptr);
    // Above the feet of whom it follows, from now on. Nothing happens when it has ended.
    void SetHeight(uint32_t id, float height);
    // It ends with the next frame. Nothing happens when it has ended.
    void StopEffect(uint32_t id);

    // Once in a frame, after the objects have moved.
    void Update(uint32_t elapsedMilliseconds);

private:
    const EffectStage *World = nullptr, *Screen = nullptr;
    std::vector<std::unique_ptr<HVEffect>> Effects; // the oldest first
};
