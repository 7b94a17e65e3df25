#pragma once

#include "gui/widget/ElementRef.h"
#include "logic/world/object/ObjectRef.h"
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
    ObjectStatusGroupUI(UI::ElementRef<> area, Kind kind) : Area(area), HasTimes(kind == Kind::Own) {}

    // In each slow tick. Null for nobody.
    void Update(const GameObject* object);

    // The tooltip of an icon. Empty for any other element.
    std::u16string GetHint(const UI::IGUIElement& element) const;
    // The player wants to be rid of what the icon shows. Only some of his own good states can be ended.
    void Cancel(const UI::IGUIElement& element) const;

private:
    struct Icon
    {
        UI::ElementRef<> Button, Frame, Picture, Time;
        CoolDownIcon Sweep;
        const StatusRecord* Shown = nullptr;
    };

    const char* GetLook() const { return HasTimes ? "T_StatusIcon_Normal" : "T_StatusIcon_Small"; }
    Icon Make(size_t index) const;
    void Show(Icon& icon, const Status& status) const;
    void ShowTime(Icon& icon, const Status& status) const;
    static void Clear(Icon& icon);
    const Status* FindStatus(const UI::IGUIElement& element) const;

    UI::ElementRef<> Area;
    bool HasTimes = false;
    ObjectRef Owner;
    std::array<Icon, 20> Icons; // each is made when it is needed for the first time
};
