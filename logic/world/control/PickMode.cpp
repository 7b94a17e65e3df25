/*
 * Waits for one press of a mouse button and turns it into a choice. Begin stores the functions and
 * starts listening ahead of the widgets; the next press empties Choice, and a left one goes on to
 * Choose, which looks among the widgets or in the world.
 */
#include "logic/world/control/PickMode.h"

#include "gui/input/PreUIMessage.h"
#include "gui/widget/GUIManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/GraphicsManager.h"

// The one that a click would mean.
static GameObject* FindObjectAt(Window::Point position)
{
    GraphicsManager::Instance().OnMouseMove(position); // which may be newer than the last frame
    return GameObjectManager::Instance().FindObject(TargetGameObjectManager::Instance().GetPickedObjectID());
}

void PickMode::Begin(GameCursor cursor, OnThing onThing, OnObject onObject)
{
    Cursor = cursor;
    Choice = {std::move(onThing), std::move(onObject)};
    PreUIMessage::Instance().Add(this);
}

bool PickMode::OnWindowMessage(uint32_t message, uintptr_t, intptr_t lParam)
{
    // The release that belongs to a taken press is taken too, although the mode is over by then.
    if (!TakenPress::IsPress(message))
    {
        return Press.Owns(message);
    }
    const bool isOn = IsOn();
    const Wanted wanted = std::exchange(Choice, {}); // it may begin another one
    Press.Begin(message, isOn);
    if (isOn && message == WM_LBUTTONDOWN)
    {
        Choose(wanted, lParam);
    }
    return isOn;
}

void PickMode::Choose(const Wanted& wanted, intptr_t position)
{
    const UI::GUIManager& interface = UI::GUIManager::Instance();
    if (!interface.IsMouseOverGUI())
    {
        GameObject* object = wanted.Object ? FindObjectAt({LowWord(position), HighWord(position)}) : nullptr;
        if (object)
        {
            wanted.Object(*object);
        }
        return;
    }
    std::optional<ThingPlace> place;
    // The first window that knows the widget settles the place, and the rest are not asked.
    Shows.NotifyUntil(
        [&](IThingShow& show)
        {
            place = show.FindShownThing(*interface.GetHoverElement());
            return place.has_value();
        });
    if (wanted.Thing && place)
    {
        wanted.Thing(*place);
    }
}
