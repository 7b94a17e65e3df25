#pragma once

#include "gui/widget/GUIEvent.h"
#include "Lib_Base/Inc/Register.h"

class LayoutWindow;

// Sees what happens in a window before all others.
class IUIEventIntercepter : public virtual ListenerBase
{
public:
    // True keeps it from everybody else, the window included.
    virtual bool Intercept(LayoutWindow& window, const UI::GUIEvent& event) = 0;

protected:
    ~IUIEventIntercepter() = default;
};

// Hears what happens in a window, before the window acts.
class IUIEventListener : public virtual ListenerBase
{
public:
    virtual void OnUIEvent(LayoutWindow& window, const UI::GUIEvent& event) = 0;

protected:
    ~IUIEventListener() = default;
};
