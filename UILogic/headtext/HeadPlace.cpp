/*
 * Takes an object's place on the screen and works out from its distance how faint the things over
 * its head are.
 */
#include "UILogic/headtext/HeadPlace.h"

#include "logic/world/object/GameObject.h"
#include "Show/GraphicsManager.h"

#include <glm/geometric.hpp>

std::optional<HeadPlace> FindHeadPlace(const GameObject& object)
{
    const HVObject* model = object.GetModel();
    const std::optional<glm::vec2> point = model ? model->GetScreenPosition() : std::nullopt;
    if (!point)
    {
        return {};
    }
    constexpr float clear = 5, fade = 35, faintest = 0.5f; // clear so far behind the player
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    const float distance = glm::distance(camera.GetCamera().GetPosition(), model->GetPosition());
    const float behind = distance - camera.GetControl().GetDistance();
    // At 22.5 behind the player it is 1 - 17.5 / 35 = 0.5 and falls no further; in front of him it
    // stays 1.
    return HeadPlace{{point->x, point->y}, distance, std::clamp(1 - (behind - clear) / fade, faintest, 1.0f)};
}
