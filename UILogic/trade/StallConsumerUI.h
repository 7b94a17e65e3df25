/*
 * Ties the general StallWindow to the visited stall: GetData supplies its goods, the stall events
 * show, hide and redraw the window, and Question asks for the count.
 */
#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "UILogic/trade/StallQuestion.h"
#include "UILogic/trade/StallWindow.h"

// The stall of somebody else, in which the player buys.
class StallConsumerUI final : public GameManager, public StallWindow, public Singleton<StallConsumerUI>
{
public:
    StallConsumerUI() : StallWindow(455000) {}
    void SetUp() override;

private:
    const StallData& GetData() const override;
    bool OnClick(int32_t id) override;
    void OnHidden() override;
    void Refresh() override;
    void OnCellClick(int32_t id, bool rightButton) override;
    void OnStallVisited(bool isOpen) override;
    void OnVisitedStallChanged() override { RefreshLater(); }
    void OnStallNamed(uint32_t owner) override;

    void AskCount();

    // Goes with the window, and at each click on a cell.
    StallQuestion Question;
};
