#include "UILogic/cell/HandUI.h"

#include "core/message/MessageBox.h"
#include "gui/input/PreUIMessage.h"
#include "gui/widget/GUIManager.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "UILogic/cell/ItemCounterUI.h"
#include "UILogic/cell/ShowIcon.h"

void HandUI::SetUp()
{
    constexpr int32_t topLayer = 3;
    Open("HandUI.xml", "HandWin")->SetLayer(topLayer);
    const UI::ElementRef<> hand = Find("Hand");
    Picture = TakePicture(*hand);
    for (const UI::ElementRef<>& part : {GetWindow(), hand, Picture}) // the pointer means what lies below
    {
        part->SetCanHover(false);
    }
    HandShow::BeginAnew().AddListener(this);
    ThingContainers::Instance().AddListener(this);
    PreUIMessage::Instance().Add(this);
}

void HandUI::OnHandChanged()
{
    const HandShow& hand = HandShow::Instance();
    if (!hand.IsHolding())
    {
        Hide();
        return;
    }
    ItemCounterUI::Instance().Hide(); // he does something else now
    ShowIcon(*Picture, hand.GetSource().Icon, hand.GetSource().IconRect);
    Show();
}

void HandUI::OnSlotChanged(const ThingPlace& place)
{
    HandShow& hand = HandShow::Instance();
    const HandSource& held = hand.GetSource();
    const Thing* thing = FindThing(place);
    if (held.GetPlace() == place && (!thing || thing->IsLocked() || thing->GetNumber() != held.Thing))
    {
        hand.Clear();
    }
}

void HandUI::Follow(UI::GUIPoint pointer)
{
    const UI::GUIRect& place = GetWindow()->GetLocalRect();
    GetWindow()->SetPosition(UI::Floor(pointer - UI::GUIPoint{place.GetWidth() / 2, place.GetHeight() / 2}));
}

bool HandUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if (message == WM_KEYUP && wParam == VK_ESCAPE && HandShow::Instance().IsHolding())
    {
        HandShow::Instance().Clear();
        return true;
    }
    const UI::GUIPoint pointer{float(LowWord(lParam)), float(HighWord(lParam))};
    if (message == WM_MOUSEMOVE)
    {
        Follow(pointer);
    }
    return TakenPress::IsPress(message) ? Press.Begin(message, UsePress(message, pointer)) : Press.Owns(message);
}

// True when it means what he carries, and not what is there.
bool HandUI::UsePress(uint32_t message, UI::GUIPoint pointer)
{
    HandShow& hand = HandShow::Instance();
    if (hand.IsHolding() && message == WM_RBUTTONDOWN)
    {
        hand.Clear();
        return true;
    }
    if (GetMessageBox().IsVisible() && Clock::Milliseconds() - DropTime < DoubleClickTime)
    {
        return true; // the second click of two does not answer what the first one has led to
    }
    UI::GUIManager& screen = UI::GUIManager::Instance();
    const bool isOnGround = hand.IsHolding() && message == WM_LBUTTONDOWN && screen.HitTest(pointer) == &screen;
    if (isOnGround)
    {
        DropTime = Clock::Milliseconds();
        hand.Drop({HandKind::Ground});
    }
    return isOnGround;
}
