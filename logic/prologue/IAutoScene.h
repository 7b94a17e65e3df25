#pragma once

#include <cstdint>

// One step of a scripted scene.
class IAutoScene
{
public:
    virtual ~IAutoScene() = default;

    virtual void Start() = 0;
    virtual void Stop() {} // also before it has come to its end
    virtual bool IsRunning() const = 0;

    virtual void SlowTick() {} // more than 50 ms apart
    virtual void Update() {}   // every frame
    virtual void Step() {}     // every 20 ms
    virtual void OnWindowMessage(uint32_t /*message*/) {}
};
