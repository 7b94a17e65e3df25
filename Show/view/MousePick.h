#pragma once

#include "engine/scene/view/PickQuery.h"
#include "platform/MousePress.h"
#include "Show/ShowLayerEvent.h"

#include <vector>

class HVObjectTable;
namespace QZ3D
{
class TerrainMap;
}

// What the mouse means in the 3D view: the display objects below it, and the ground. Listeners of the view hear of
// both. Positions are in the picture.
class MousePick
{
public:
    // All four outlive it.
    MousePick(const HVObjectTable& objects, QZ3D::qzRenderQueue& queue, const QZ3D::qzCamera& camera,
              const QZ3D::TerrainMap& terrain);

    // The ground there; 0, 0, 0 where there is none.
    glm::vec3 ScreenToWorld(Window::Point position) const;

    void OnMouseMove(Window::Point position);
    void OnMouseLeave() { SetHovered({}); }
    void OnMouseButton(MouseButton button, Window::Point position);
    // Once in a frame: an object that has ended is not below a resting mouse either.
    void ForgetEnded();

private:
    // An object, and no other one that takes its id later.
    struct Seen
    {
        uint32_t Id;
        uint64_t Life;

        bool operator==(const Seen&) const = default;
    };
    static constexpr Seen Nobody{ShowLayerEvent::NoObject, 0};

    std::vector<Seen> Pick(Window::Point position) const;
    std::vector<Seen> PickForPress(const MousePress& press);
    bool IsThere(const Seen& seen) const { return GetId(seen) != ShowLayerEvent::NoObject; }
    // Asked anew for each listener: the one before may have ended an object.
    uint32_t GetId(const Seen& seen) const;
    std::vector<uint32_t> ListIds(const std::vector<Seen>& seen) const;
    void SetHovered(std::vector<Seen> next);

    const HVObjectTable& Objects;
    QZ3D::qzRenderQueue& Queue;
    const QZ3D::qzCamera& Camera;
    const QZ3D::TerrainMap& Terrain;
    std::vector<Seen> Hovered;
    MousePress Press; // the latest, and whom it met
    std::vector<Seen> Pressed;
};
