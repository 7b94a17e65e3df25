/*
 * Sells places through two windows: one with a number and a price, for bag or storage, and one
 * that offers a sack or money. EnlargeThingContainerMgr decides which is due, and OnWorkOpened
 * shows and hides them to match. Clicks become requests to the manager, and a window that the
 * player closes is reported back to it.
 */
#include "UILogic/service/EnlargeThingContainerUI.h"

#include "gui/widget/GUIManager.h"
#include "platform/VirtualKeys.h"
#include "UILogic/window/MoneyTexts.h"

namespace
{
constexpr int32_t CancelButton = 902002, More = 902004, Fewer = 902005, BuyButton = 903001, SackButton = 903101,
                  PayButton = 903102;

EnlargeThingContainerMgr& GetManager()
{
    return EnlargeThingContainerMgr::Instance();
}

bool IsOpen(EnlargeWork window)
{
    return GetManager().GetWindow() == int32_t(window);
}
}

void EnlargeThingContainerUI::SetUp()
{
    Open("EnlargeThingContainerUI.xml", "EnlargeThingContainerUI");
    Choice = Open("EnlargeStorageUI.xml", "EnlargeStorageUI");
    Number.Open(Find<UI::GUIEdit>("NumEditBox"), *this);
    SetCloseButtons({CancelButton});
    GetManager().AddListener(this);
}

// Whatever is not the bag counts as storage, even while the choice is open.
ContainerType EnlargeThingContainerUI::GetContainer()
{
    return IsOpen(EnlargeWork::Bag) ? ContainerType::NormalBag : ContainerType::NormalStorage;
}

void EnlargeThingContainerUI::OnWorkOpened()
{
    const bool isBag = IsOpen(EnlargeWork::Bag);
    Choice->SetVisible(IsOpen(EnlargeWork::StorageChoice));
    UI::GUIManager::Instance().Top(*Choice); // the storage itself may be shown
    Find("BagNote")->SetVisible(isBag);
    Find("StorageNote")->SetVisible(!isBag);
    if (isBag || IsOpen(EnlargeWork::Storage))
    {
        Show();
        // Before the price, which is worked out from this number.
        Number.Begin();
        ShowPrice();
    }
    else
    {
        Hide();
    }
}

void EnlargeThingContainerUI::OnHidden()
{
    // When OnWorkOpened hides the window, the manager has already moved on, for example to the
    // choice. Closing without this test would end that work.
    if (IsOpen(EnlargeWork::Bag) || IsOpen(EnlargeWork::Storage))
    {
        GetManager().Close();
    }
}

void EnlargeThingContainerUI::OnWorkChanged()
{
    // No second purchase by this button while the first awaits its answer.
    Find(BuyButton)->SetEnable(!GetManager().IsWaiting());
    ShowPrice();
}

// Of as many as there are to buy, at most.
void EnlargeThingContainerUI::ShowPrice()
{
    Number.Limit(EnlargeThingContainerMgr::GetClosedSlots(GetContainer()));
    MoneyTexts{{Find("GoldText"), Find("SilverText"), Find("BronzeText")}}.Show(
        GetManager().GetCost(GetContainer(), Number.Get()));
}

bool EnlargeThingContainerUI::OnClick(int32_t id)
{
    switch (id)
    {
    case More:
    case Fewer:
        Number.Step(id == More ? 1 : -1);
        ShowPrice();
        return true;
    case BuyButton: GetManager().RequestSlots(GetContainer(), Number.Get()); return true;
    case SackButton: GetManager().RequestStorageByItem(); return true;
    case PayButton: GetManager().ShowStorage(); return true;
    default: return false;
    }
}

bool EnlargeThingContainerUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TextChanged))
    {
        ShowPrice();
    }
    if (event.IsRelease(VK_RETURN))
    {
        OnClick(BuyButton);
    }
    // By its cross, or by the Escape key.
    if (event.Is(UI::GUINotice::Hidden) && event.Element == Choice.Get() && IsOpen(EnlargeWork::StorageChoice))
    {
        // The choice is not the main window, so its hiding is caught here. The test of the state
        // keeps this from closing the storage work that follows it.
        GetManager().Close();
    }
    return false;
}
