#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/guild/BuildingWindow.h"
#include "UILogic/guild/CAttrributeBuild.h"

// One window for each kind of building, and one for all shrines.
class BuildingWindowRegistry final : public GameManager, public Singleton<BuildingWindowRegistry>
{
public:
    void SetUp() override;
    void OpenFor(const BuildingId& building);
    void HideAll();

private:
    std::array<BuildingWindow, 10> Windows;
    CAttrributeBuild Shrine;
};
