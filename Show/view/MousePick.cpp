/*
 * Finds the display objects and the ground under the mouse and reports them to the listeners of
 * the view. Movement updates the hovered objects; a button sends the one object that is meant,
 * then the whole list. Objects are kept as id and life together, so that one that has ended is not
 * mistaken for a later one with the same id.
 */
#include "Show/view/MousePick.h"

#include "core/config/ClientConfig.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/terrain/TerrainMap.h"
#include "platform/Clock.h"
#include "Show/object/HVObject.h"
#include "Show/object/HVObjectTable.h"

using namespace QZ3D;

// In a greater crowd, all stays as it was before the mouse came there.
constexpr size_t MostHovered = 50;

MousePick::MousePick(const HVObjectTable& objects, qzRenderQueue& queue, const qzCamera& camera,
                     const TerrainMap& terrain)
    : Objects(objects), Queue(queue), Camera(camera), Terrain(terrain)
{
}

glm::vec3 MousePick::ScreenToWorld(Window::Point position) const
{
    const ClientConfig& screen = ClientConfig::Instance();
    const qzRay ray = Camera.GetPickRay(float(screen.GetScreenWidth()), float(screen.GetScreenHeight()),
                                        float(position.X), float(position.Y));
    return PickTerrain(Terrain, ray, Camera.GetFar()).value_or(glm::vec3(0.0f));
}

void MousePick::OnMouseMove(Window::Point position)
{
    std::vector<Seen> seen = Pick(position);
    if (seen.size() <= MostHovered)
    {
        SetHovered(std::move(seen));
    }
}

void MousePick::OnMouseButton(MouseButton button, Window::Point position)
{
    // Every button value before LeftUp counts as a press, so the enumeration must keep that order.
    const bool isPress = button < MouseButton::LeftUp;
    const std::vector<Seen> seen =
        isPress ? PickForPress({int(button), position, Clock::Milliseconds()}) : Pick(position);
    // The last one found was drawn last, and is taken as the one that is meant.
    const Seen meant = seen.empty() ? Nobody : seen.back();
    const glm::vec3 ground = ScreenToWorld(position);
    ShowLayerEventList& listeners = ShowLayerEventList::Instance();
    listeners.Notify([&](ShowLayerEvent& listener) { listener.OnMouseObject(button, GetId(meant), ground); });
    listeners.Notify([&](ShowLayerEvent& listener) { listener.OnMouseObjects(button, ListIds(seen), ground); });
}

// Who clicks twice means the same ones, also when the view has moved in between.
std::vector<MousePick::Seen> MousePick::PickForPress(const MousePress& press)
{
    std::erase_if(Pressed, [this](const Seen& seen) { return !IsThere(seen); });
    // The exchange stores the new press and hands back the former one, so a third press is
    // compared with the second. If nobody from the former press is left, the repeated one picks
    // anew.
    if (!std::exchange(Press, press).IsRepeatedBy(press) || Pressed.empty())
    {
        Pressed = Pick(press.Place);
    }
    return Pressed;
}

void MousePick::ForgetEnded()
{
    auto hasEnded = [this](const Seen& seen) { return !IsThere(seen); };
    if (std::ranges::any_of(Hovered, hasEnded))
    {
        std::vector<Seen> present = Hovered;
        std::erase_if(present, hasEnded);
        // Goes through SetHovered, so that the listeners hear of the loss.
        SetHovered(std::move(present));
    }
}

// In the order in which they are drawn. Of a rider, the mouse may meet himself and his mount.
std::vector<MousePick::Seen> MousePick::Pick(Window::Point position) const
{
    const ClientConfig& screen = ClientConfig::Instance();
    PickQuery query{Camera, uint32_t(screen.GetScreenWidth()), uint32_t(screen.GetScreenHeight()), {}};
    PickEntities(query, Queue, position.X, position.Y);
    std::vector<Seen> found;
    for (const qzEntity* entity : query.Hits)
    {
        if (const HVObject* object = Objects.FindByEntity(*entity))
        {
            const Seen seen{object->GetId(), object->GetLife()};
            // An object that is met again moves to the back: hits on A, B, A give B, A, so its
            // latest place in the drawing order counts.
            std::erase(found, seen);
            found.push_back(seen);
        }
    }
    return found;
}

uint32_t MousePick::GetId(const Seen& seen) const
{
    const HVObject* object = Objects.Find(seen.Id);
    return object && object->GetLife() == seen.Life ? seen.Id : ShowLayerEvent::NoObject;
}

std::vector<uint32_t> MousePick::ListIds(const std::vector<Seen>& seen) const
{
    std::vector<uint32_t> ids;
    std::ranges::transform(seen, std::back_inserter(ids), [this](const Seen& each) { return GetId(each); });
    std::erase(ids, ShowLayerEvent::NoObject);
    return ids;
}

void MousePick::SetHovered(std::vector<Seen> next)
{
    // Hovered changes before anyone is told, so a listener that causes another change starts from
    // the new list.
    const std::vector<Seen> before = std::exchange(Hovered, next);
    auto isMissingIn = [](const std::vector<Seen>& list)
    { return [&list](const Seen& seen) { return std::ranges::find(list, seen) == list.end(); }; };
    std::vector<Seen> arrived;
    std::ranges::copy_if(next, std::back_inserter(arrived), isMissingIn(before));
    // Only who is there counts: a mere change of order is stored, but not reported.
    if (arrived.empty() && std::ranges::none_of(before, isMissingIn(next)))
    {
        return;
    }
    if (next.empty())
    {
        // When nothing is left below the mouse, there is one call without an object for each
        // former one: three before give three calls.
        arrived.assign(before.size(), Nobody);
    }
    ShowLayerEventList& listeners = ShowLayerEventList::Instance();
    for (const Seen& seen : arrived)
    {
        listeners.Notify([&](ShowLayerEvent& listener) { listener.OnHoverObject(GetId(seen)); });
    }
    listeners.Notify([&](ShowLayerEvent& listener) { listener.OnHoverObjectsChanged(ListIds(next)); });
}
