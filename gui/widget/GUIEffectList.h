#pragma once

#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/Register.h"
#include "Show/effect/GameMdlAnimInstance.h"

namespace UI
{
// Hears when the effect on a widget has ended.
class IGUIEffectEvent : public virtual ListenerBase
{
public:
    virtual void OnEffectFinished(IGUIElement& element) = 0;

protected:
    ~IGUIEffectEvent() = default;
};

// The effects that play on widgets, one on each. They end with the widget, and when it or its window is hidden.
class GUIEffectList
{
public:
    // Plays the effect that the widget names, from its beginning, in place of an older one.
    void Bind(IGUIElement& element, float scale, bool loop);
    // Nobody hears of it.
    void Unbind(const IGUIElement& element);

    bool IsEmpty() const { return Effects.empty(); }
    // Once in a frame, before the windows are drawn.
    void Update(uint32_t elapsedMilliseconds);
    // Those on widgets of that top-level element, above what the queue has already.
    void Show(const IGUIElement& window, QZ3D::qzOverlayFlushQueue& queue);

    Register<IGUIEffectEvent> Listeners;

private:
    struct Effect
    {
        ElementRef<> Element;
        std::unique_ptr<GameMdlAnimInstance> Animation;
    };

    std::vector<Effect> Effects;
};
}
