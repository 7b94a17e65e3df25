#pragma once

#include "logic/activity/RookieGiftManager.h"
#include "logic/world/map/IMapEvent.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// The present that waits for a new player. He may make its window small: it grows once, when he can have it.
class RookieGiftUI final : public GameManager,
                           public LayoutWindow,
                           public ICellOwner,
                           public IRookieGiftEvent,
                           public IMapEvent,
                           public Singleton<RookieGiftUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    void OnGiftChanged() override;
    void OnGiftCountDown(uint32_t seconds) override;
    void OnGiftGiven() override;
    void OnMapLoaded(const glm::vec3&) override { ShowWindows(); }

    CellView GetCell(int32_t id) const override;
    void ShowWindows();

    UI::ElementRef<> Big, Small;
    bool IsSmall = false, IsReady = false;
    CellGroup Cells{*this};
};
