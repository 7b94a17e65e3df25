#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "logic/trade/TradeManager.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/TextColumn.h"

// Tells in the window of a trade what has happened in it, line by line. The things in it show how they were then.
class TradeRecordUI final : public GameManager, public LayoutWindow, public ITradeEvent, public Singleton<TradeRecordUI>
{
public:
    void SetUp() override;

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnTradeOpened(bool) override { RefreshLater(); }
    void OnTradeChanged() override { RefreshLater(); }
    void Refresh() override;

    UI::ElementRef<UI::GUIContainer> Area;
    TextColumn Lines;
};
