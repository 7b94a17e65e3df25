#include "UILogic/service/EnlargeThingContainerUI.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"
#include "UILogic/MoneyTexts.h"

#include <algorithm>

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
    GetManager().AddListener(this);
}

ContainerType EnlargeThingContainerUI::GetContainer()
{
    return IsOpen(EnlargeWork::Bag) ? ContainerType::NormalBag : ContainerType::NormalStorage;
}

void EnlargeThingContainerUI::OnWorkOpened()
{
    const bool isBag = IsOpen(EnlargeWork::Bag);
    Choice->SetVisible(IsOpen(EnlargeWork::StorageChoice));
    Find("BagNote")->SetVisible(isBag);
    Find("StorageNote")->SetVisible(!isBag);
    if (isBag || IsOpen(EnlargeWork::Storage))
    {
        SetNumber(1);
        Show();
    }
    else
    {
        Hide();
    }
}

void EnlargeThingContainerUI::OnHidden()
{
    if (IsOpen(EnlargeWork::Bag) || IsOpen(EnlargeWork::Storage))
    {
        GetManager().Close();
    }
}

void EnlargeThingContainerUI::OnWorkChanged()
{
    Find(BuyButton)->SetEnable(!GetManager().IsWaiting());
    ShowPrice();
}

uint32_t EnlargeThingContainerUI::GetNumber() const
{
    const int64_t number = ParseNumber<int64_t>(WideToUtf8(Find("NumEditBox")->GetText())).value_or(0);
    return uint32_t(std::clamp<int64_t>(number, 0, UINT16_MAX));
}

// One at least, and no more than there are.
void EnlargeThingContainerUI::SetNumber(uint32_t number)
{
    const uint32_t most = std::max(EnlargeThingContainerMgr::GetClosedSlots(GetContainer()), 1u);
    Find("NumEditBox")->SetText(Format(u"%u", std::clamp(number, 1u, most)));
    ShowPrice();
}

void EnlargeThingContainerUI::ShowPrice()
{
    MoneyTexts{{Find("GoldText"), Find("SilverText"), Find("BronzeText")}}.Show(
        GetManager().GetCost(GetContainer(), GetNumber()));
}

bool EnlargeThingContainerUI::OnClick(int32_t id)
{
    switch (id)
    {
    case More: SetNumber(GetNumber() + 1); return true;
    case Fewer: SetNumber(std::max(GetNumber(), 1u) - 1); return true;
    case BuyButton: GetManager().RequestSlots(GetContainer(), GetNumber()); return true;
    case CancelButton: Hide(); return true;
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
    // By its cross, or by the Escape key.
    if (event.Is(UI::GUINotice::Hidden) && event.Element == Choice.Get() && IsOpen(EnlargeWork::StorageChoice))
    {
        GetManager().Close();
    }
    return false;
}
