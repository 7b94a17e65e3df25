/*
 * Keeps the effects that play over widgets, moves them on and hands them to the queue of a window.
 * Bind starts one, Update advances it or takes it out, and Show places those of one window in the
 * scene before the camera. Widgets are held by references that turn empty when they are gone, so
 * each use asks first.
 */
#include "gui/widget/GUIEffectList.h"

#include "engine/scene/render/ScenePipeline.h"
#include "gui/widget/GUIManager.h"
#include "Show/asset/IDXResourceManager.h"
#include "Show/GraphicsManager.h"

using namespace QZ3D;

namespace UI
{
void GUIEffectList::Bind(IGUIElement& element, float scale, bool loop)
{
    // Comes before the tests below, so a widget whose effect cannot be found ends up with none.
    Unbind(element);
    ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    const std::string& name = element.GetEffectName();
    const EffFile* file = pipeline && !name.empty() ? IDXResourceManager::Instance().GetEffect(name) : nullptr;
    if (!file)
    {
        return;
    }
    static constexpr float noFog = 0.0f;
    qzRenderQueue& queue = *pipeline->GetQueue("ui_system_effect");
    const EffectStage stage{{pipeline->GetScene(), pipeline->GetCamera(), noFog, queue}, queue};
    // Widgets keep their size in a larger picture, and effects nearly so.
    const float width = GUIManager::Instance().GetLocalRect().GetWidth(), shrinking = (width + 800.0f) / (2.0f * width);
    // At a width of 800 the factor is 1600 / 1600 = 1, at 1600 it is 2400 / 3200 = 0.75: half the
    // effect keeps its size, half shrinks with the width.
    Effects.push_back({element, std::make_unique<GameMdlAnimInstance>(*file, &stage, loop, shrinking * scale)});
}

void GUIEffectList::Unbind(const IGUIElement& element)
{
    std::erase_if(Effects, [&](const auto& effect) { return effect.Element.Get() == &element; });
}

void GUIEffectList::Update(uint32_t elapsedMilliseconds)
{
    // Listeners are told only after the removal, since one that calls Bind or Unbind would change
    // the list while it is walked.
    std::vector<ElementRef<>> ended;
    std::erase_if(Effects,
                  [&](const auto& effect)
                  {
                      IGUIElement* element = effect.Element.Get();
                      const bool goesOn = element && element->IsVisible() && element->GetTopLevel().IsVisible() &&
                                          !effect.Animation->IsOver();
                      if (goesOn)
                      {
                          effect.Animation->Advance(elapsedMilliseconds);
                      }
                      else if (element)
                      {
                          // Only widgets that still exist are noted; for a destroyed one nobody is
                          // told.
                          ended.push_back(element);
                      }
                      return !goesOn;
                  });
    for (const ElementRef<>& element : ended) // listeners may close each other's widgets
    {
        Listeners.NotifyUntil([&](IGUIEffectEvent& listener)
                              { return !element || (listener.OnEffectFinished(*element), false); });
    }
}

void GUIEffectList::Show(const IGUIElement& window, qzOverlayFlushQueue& queue)
{
    constexpr float depth = 25.0f; // before the camera
    const qzCamera& camera = GraphicsManager::Instance().GetCamera().GetCamera();
    const GUIRect screen = GUIManager::Instance().GetLocalRect();
    for (const auto& [element, animation] : Effects)
    {
        if (element && element->IsInside(window) && element->IsOnScreen())
        {
            const GUIRect place = element->GetRect();
            const qzRay ray = camera.GetPickRay(screen.GetWidth(), screen.GetHeight(),
                                                (place.Left + place.Right) / 2.0f, (place.Top + place.Bottom) / 2.0f);
            // The effect stands on the line of sight through the middle of the widget, so it
            // appears over it.
            animation->Place(ray.Origin + depth * ray.Direction, IdentityRotation);
            animation->HandTo(queue);
        }
    }
}
}
