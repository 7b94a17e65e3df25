#pragma once

#include "Lib_Base/Inc/Register.h"

#include <cstdint>
#include <glm/vec3.hpp>
#include <span>

// Events of the map that the player is on. MapManager tells of them.
class IMapEvent : public virtual ListenerBase
{
public:
    virtual void OnMapUnloading() {} // another one is about to be loaded
    // It is there, and the player stands on it, alone. Then, listener by listener, that he has entered it.
    virtual void OnMapLoaded(const glm::vec3& /*place*/) {}
    virtual void OnMapEntered() {}
    virtual void OnMainPlayerLed() {} // a map or a link leads him somewhere
    virtual void OnLineChanged(uint8_t /*line*/) {}

    virtual void OnObjectAdded(uint32_t /*object*/) {} // again when the server describes it anew
    virtual void OnObjectRemoved(uint32_t /*object*/) {}

    // Every 20 ms: the player has taken a step, and then all others who have.
    virtual void OnMainPlayerStep() {}
    virtual void OnObjectSteps(std::span<const uint32_t> /*objects*/) {}
    // Somebody looks in another direction.
    virtual void OnMainPlayerMoved() {}
    virtual void OnPlayerMoved(uint32_t /*player*/) {}

    // The player turns the camera, or it looks elsewhere.
    virtual void OnCameraRotated() {}
    virtual void OnCameraTargetMoved() {}

protected:
    ~IMapEvent() = default;
};
