/*
 * Takes a number of crystals, shows the money they yield and hands the number to the conversion
 * manager. Typing, a new balance and a failed conversion lead to Refresh, which sets the limit,
 * the texts and the button together from the current state.
 */
#include "UILogic/trade/CurrencyConversionUI.h"

#include "platform/VirtualKeys.h"
#include "UILogic/window/MoneyTexts.h"

constexpr int32_t ConvertButton = 1015001, CancelButton = 1015002, NumberEdit = 1015003, HeldText = 1015004,
                  RateText = 1015011, RateGold = 1015012, YieldGold = 1015021; // silver and copper follow

void CurrencyConversionUI::SetUp()
{
    Open("CurrencyConversionUI.xml", "CurrencyConversionMainWnd");
    Number.Open(Find<UI::GUIEdit>(NumberEdit), *this);
    SetCloseButtons({CancelButton});
    // One crystal against its rate. Both are written here once; Refresh does not touch them.
    Find(RateText)->SetText(u"1");
    MoneyTexts{FindAll(RateGold, 3)}.Show(CurrencyConversionMgr::Instance().GetRate());
    CurrencyManager::Instance().AddListener(this);
    CurrencyConversionMgr::Instance().AddListener(this);
    Refresh();
}

void CurrencyConversionUI::OnShown()
{
    Number.Begin();
    Refresh();
}

// He cannot mean more crystals than he has.
void CurrencyConversionUI::Refresh()
{
    const CurrencyConversionMgr& conversion = CurrencyConversionMgr::Instance();
    const uint32_t held = CurrencyManager::Instance().Get(Currency::Crystal);
    // Comes first, because the yield and the button below read the number after it.
    Number.Limit(held);
    Find(HeldText)->SetText(Format(u"%u", held));
    MoneyTexts{FindAll(YieldGold, 3)}.Show(conversion.GetYield(Number.Get()));
    Find(ConvertButton)->SetEnable(Number.Get() != 0 && !conversion.IsWaiting());
    if (conversion.IsWaiting())
    {
        // Each refresh asks for the next one while the wait lasts, so the button can come back
        // without a call of OnConverted.
        RefreshLater(); // the answer may never come
    }
}

void CurrencyConversionUI::Convert()
{
    CurrencyConversionMgr::Instance().Convert(Number.Get());
    Refresh();
}

bool CurrencyConversionUI::OnClick(int32_t id)
{
    if (id == ConvertButton)
    {
        Convert();
    }
    return id == ConvertButton;
}

bool CurrencyConversionUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TextChanged))
    {
        Refresh();
    }
    if (event.IsRelease(VK_RETURN))
    {
        Convert();
    }
    return false;
}
