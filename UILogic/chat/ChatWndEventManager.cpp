#include "UILogic/chat/ChatWndEventManager.h"

#include "gui/input/UIWindowsMessage.h"
#include "logic/drag/HandShow.h"
#include "logic/world/MapManager.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatLinks.h"
#include "UILogic/ItemBagsUI.h"

void ChatWndEventManager::SetUp()
{
    ItemBagsUI::Instance().AddIntercepter(this);
    ShowLayerEventList::Instance().Add(this);
}

// Whatever he has clicked in the bag, it does nothing else. What he carries he may lay down.
bool ChatWndEventManager::Intercept(LayoutWindow&, const UI::GUIEvent& event)
{
    if (!event.Is(UI::GUINotice::Clicked) || !event.Shift || HandShow::Instance().IsHolding())
    {
        return false;
    }
    if (const Thing* thing = ItemBagsUI::Instance().FindThingIn(event.Element->GetID()))
    {
        ChatInWinUI::Instance().InsertLink(ChatUIHoverThing::MakeLinkText(*thing),
                                           ChatUIHoverThing::GetLinkData(*thing));
    }
    return true;
}

// The press counts: the release of one on a window comes here, too.
void ChatWndEventManager::OnMouseObjects(MouseButton button, std::span<const uint32_t>, const glm::vec3& ground)
{
    const bool isGround = ground != glm::vec3(0.0f); // and not the sky
    if (button == MouseButton::LeftDown && isGround && UIWindowsMessage::Instance().GetLastEvent().Shift)
    {
        const ChatUIHoverWalk::Place place{MapManager::Instance().GetCurMapID(), int32_t(ground.x), int32_t(ground.z)};
        ChatInWinUI::Instance().InsertLink(ChatUIHoverWalk::MakeLinkText(place), ChatUIHoverWalk::GetLinkData(place));
    }
}
