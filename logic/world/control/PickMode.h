#pragma once

#include "core/message/MessageObserver.h"
#include "gui/input/TakenPress.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/control/CursorManager.h"
#include "records/ThingPlace.h"

#include <functional>
#include <optional>

class GameObject;
namespace UI
{
class IGUIElement;
}

// A window that shows the player's things in widgets.
class IThingShow : public virtual ListenerBase
{
public:
    // Where the thing lies that the widget shows; nothing for any other widget.
    virtual std::optional<ThingPlace> FindShownThing(const UI::IGUIElement& widget) = 0;

protected:
    ~IThingShow() = default;
};

// The player chooses something with the mouse: a thing to be mended, or whom to trade with. A left click on what is
// meant chooses it, any other click nothing; it does nothing else, and ends the mode.
class PickMode final : public MessageObserver, public Singleton<PickMode>
{
public:
    using OnThing = std::function<void(const ThingPlace& thing)>;
    using OnObject = std::function<void(GameObject& object)>;

    // Each ends the one before. What the function holds lives as long as the mode.
    void Begin(GameCursor cursor, OnThing onThing) { Begin(cursor, std::move(onThing), {}); }
    void Begin(GameCursor cursor, OnObject onObject) { Begin(cursor, {}, std::move(onObject)); }
    void End() { Choice = {}; }

    bool IsOn() const { return Choice.Thing || Choice.Object; }
    GameCursor GetCursor() const { return Cursor; }

    void AddThingShow(IThingShow* show) { Shows.Add(show); }

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    // One of them is there while the mode is on.
    struct Wanted
    {
        OnThing Thing;
        OnObject Object;
    };

    void Begin(GameCursor cursor, OnThing onThing, OnObject onObject);
    void Choose(const Wanted& wanted, intptr_t position);

    GameCursor Cursor{};
    Wanted Choice;
    TakenPress Press; // that has ended the mode
    Register<IThingShow> Shows;
};
