#pragma once

#include "gui/widget/ElementRef.h"
#include "logic/object/ObjectRef.h"
#include "UILogic/cell/CoolDownIcon.h"

// The good and bad states of somebody, as icons in an area of a layout: up to ten good ones, then up to ten bad ones.
class ObjectStatusGroupUI
{
public:
    // The player's own tell their time below; others are small, and a sweep tells it.
    enum class Kind
    {
        Own,
        Target
    };
    ObjectStatusGroupUI() = default;
    ObjectStatusGroupUI(UI::ElementRef<> area, Kind kind);

    // In each slow tick. Null for nobody.
    void Update(const GameObject* object);

    // What happens in the window. True when it was for an icon.
    bool OnEvent(const UI::GUIEvent& event);
};
