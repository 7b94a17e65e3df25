#pragma once

#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUITabBar.h"
#include "gui/widget/GUITree.h"
#include "logic/trade/AuctionManager.h"
#include "UILogic/service/WorkWindow.h"
#include "UILogic/window/BalanceTexts.h"

// The auction: what others sell, page by page, what the player sells, and the way to sell something.
class AuctionMainUI final : public GameManager, public WorkWindow, public Singleton<AuctionMainUI>
{
public:
    void SetUp() override;

private:
    // Lots in rows, as the player sees them: what he chooses is one of these, whatever has come since.
    struct LotRows
    {
        const AuctionLot* GetChosen() const; // null without one
        const AuctionLot* AskChosen() const; // tells the player then
        // The row that he had chosen, if it is still there and offers the same; -1 without one.
        int32_t Take(std::vector<AuctionLot> lots);

        UI::ElementRef<UI::GUIListBox> List;
        std::vector<AuctionLot> Lots;
    };

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override;
    void OnHidden() override;
    void Refresh() override;

    void ShowFound();
    void ShowOwn();
    void ShowOwnAction();
    void ShowSale();
    void ShowTotal();
    bool ShowTip(UI::IGUIElement* pointed) const; // false when it is on no lot

    void ChooseKind(UI::GUITreeNode& kind);
    void Search(AuctionColumn order);
    void Sell();
    void Buy();
    void TakeBack();
    void CollectMoney();
    void StepCount(int32_t by);
    void ToggleMenu(UI::IGUIElement& menu, int32_t text);
    void Choose(int32_t entry);
    void CloseMenus();

    BalanceTexts Balances;
    UI::ElementRef<> GradeMenu, DurationMenu;
    UI::ElementRef<UI::GUITabBar> Tabs;
    UI::ElementRef<UI::GUITree> Kinds;
    LotRows Found, Own;
    AuctionColumn OwnOrder = AuctionColumn::None;
    uint8_t Grade = 0, Direction = 1; // of the search
    AuctionSale Sale;
    MoneyTexts Unit, Total;
};
