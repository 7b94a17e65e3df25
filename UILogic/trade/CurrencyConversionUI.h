/*
 * Declares the window that stands between the player's number and the conversion manager, and that
 * listens to the balance as well as to the conversion.
 */
#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/CurrencyConversionMgr.h"
#include "UILogic/window/CountEdit.h"
#include "UILogic/window/LayoutWindow.h"

// Asks how many crystals become money, and shows how much that is.
class CurrencyConversionUI final : public GameManager,
                                   public LayoutWindow,
                                   public ICurrencyEvent,
                                   public ICurrencyConversionEvent,
                                   public Singleton<CurrencyConversionUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override;
    void Refresh() override;
    void OnBalanceChanged(Currency) override { Refresh(); }
    // Success closes the window. After a failure it stays open with the number, and Refresh
    // decides anew whether the button can be used.
    void OnConverted(bool isDone) override { isDone ? Hide() : Refresh(); }

    void Convert();

    CountEdit Number;
};
