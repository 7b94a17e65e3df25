#pragma once

#include "logic/activity/DoubleExpManager.h"
#include "UILogic/window/LayoutWindow.h"

// How much time the player has in which fights count twice. He begins and stops it here.
class DoubleExpUI final : public GameManager, public LayoutWindow, public IDoubleExpEvent, public Singleton<DoubleExpUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    void Refresh() override;
    void OnDoubleExpChanged() override { RefreshLater(); }
    void OnDoubleExpUsedUp() override;
};
