#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "records/ChatRecord.h"
#include "Show/ShowLayerEvent.h"
#include "UILogic/window/WindowEvents.h"

// Shift and a click put a thing of the bag, a pet or a place of the map into the line that the player writes.
class ChatWndEventManager final : public IUIEventIntercepter,
                                  public IUIEventListener,
                                  public ShowLayerEvent,
                                  public Singleton<ChatWndEventManager>
{
public:
    void SetUp();

private:
    bool Intercept(LayoutWindow& window, const UI::GUIEvent& event) override;
    void OnUIEvent(LayoutWindow& window, const UI::GUIEvent& event) override;
    void OnMouseObjects(MouseButton button, std::span<const uint32_t> objects, const glm::vec3& ground) override;

    void Insert(const std::u16string& words, const ChatField& data) const;

    bool WritesPrivately = false; // or has done so last: the click has taken the line from him
};
