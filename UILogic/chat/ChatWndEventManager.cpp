#include "UILogic/chat/ChatWndEventManager.h"

#include "gui/input/UIWindowsMessage.h"
#include "gui/text/TextLayout.h"
#include "logic/drag/HandShow.h"
#include "logic/pet/PetSysManager.h"
#include "logic/world/map/MapManager.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatLinks.h"
#include "UILogic/chat/P2PChatUI.h"
#include "UILogic/pet/PetSysMainUI.h"

void ChatWndEventManager::SetUp()
{
    ItemBagsUI::Instance().AddIntercepter(this);
    PetSysMainUI::Instance().AddIntercepter(this);
    ShowLayerEventList::Instance().Add(this);
    ChatInWinUI::Instance().AddListener(this);
    P2PChatUI::Instance().AddListener(this);
}

void ChatWndEventManager::OnUIEvent(LayoutWindow& window, const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::FocusGot))
    {
        WritesPrivately = &window == &P2PChatUI::Instance();
    }
}

// Private lines have no links. The words alone stand there: what is meant for one is not for all.
void ChatWndEventManager::Insert(const std::u16string& words, const ChatField& data) const
{
    if (WritesPrivately && P2PChatUI::Instance().IsShown())
    {
        P2PChatUI::Instance().InsertWords(UI::GetPlainText(words));
    }
    else
    {
        ChatInWinUI::Instance().InsertLink(words, data);
    }
}

// Whatever he has clicked in the bag, it does nothing else. What he carries he may lay down. A pet is chosen as well.
bool ChatWndEventManager::Intercept(LayoutWindow& window, const UI::GUIEvent& event)
{
    if (&window == &PetSysMainUI::Instance())
    {
        const bool isRow = event.Is(UI::GUINotice::RowClicked) || event.Is(UI::GUINotice::RowClickedAgain);
        const PetData* pet =
            isRow && event.Shift ? PetSysManager::Instance().FindPet(uint32_t(event.Element->GetID())) : nullptr;
        if (pet)
        {
            Insert(ChatUIHoverPet::MakeLinkText(*pet), ChatUIHoverPet::GetLinkData(*pet));
        }
        return false;
    }
    if (!event.Is(UI::GUINotice::Clicked) || !event.Shift || HandShow::Instance().IsHolding())
    {
        return false;
    }
    if (const Thing* thing = ItemBagsUI::Instance().FindThingIn(event.Element->GetID()))
    {
        Insert(ChatUIHoverThing::MakeLinkText(*thing), ChatUIHoverThing::GetLinkData(*thing));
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
        Insert(ChatUIHoverWalk::MakeLinkText(place), ChatUIHoverWalk::GetLinkData(place));
    }
}
