#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <glm/vec3.hpp>
#include <span>
#include <string>

struct HVObjectDesc;

enum class MouseButton
{
    LeftDown,
    RightDown,
    LeftUp,
    RightUp
};

// What the 3D view tells the rules of the game. Displayed objects go by their ids; lists of them are good during the
// call.
class ShowLayerEvent : public virtual ListenerBase
{
public:
    static constexpr uint32_t NoObject = 0xFFFFFFFF;

    // A click: where it meets the ground, the object that was meant, or NoObject, and all that lie under the cursor.
    virtual void OnMouseObject(MouseButton, uint32_t /*object*/, const glm::vec3& /*ground*/) {}
    virtual void OnMouseObjects(MouseButton, std::span<const uint32_t> /*objects*/, const glm::vec3& /*ground*/) {}

    // An object came under the cursor, or with NoObject left it; then all that are there now.
    virtual void OnHoverObject(uint32_t /*object*/) {}
    virtual void OnHoverObjectsChanged(std::span<const uint32_t> /*objects*/) {}

    virtual void OnCameraTargetMoved() {}
    virtual void OnCameraDistanceChanged() {}
    virtual void OnCameraRotated() {}

    // Before anything of the object is loaded. Who changes the description changes what is loaded. The object may not
    // end meanwhile.
    virtual void OnObjectCreated(HVObjectDesc&, uint32_t /*object*/) {}
    // The model is not there, and another stands in for it.
    virtual void OnModelRequested(const std::string& /*name*/, uint32_t /*object*/) {}
    virtual void OnEffectFinished(uint32_t /*effect*/, uint32_t /*source*/) {}

protected:
    ~ShowLayerEvent() = default;
};

class ShowLayerEventList final : public Register<ShowLayerEvent>, public Singleton<ShowLayerEventList>
{
};
