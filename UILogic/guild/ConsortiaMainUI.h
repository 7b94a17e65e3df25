/*
 * Puts the guild window together from its tabs, the list of buildings and the questions about
 * wishes, which it owns as members. SetUp prepares them and has to run before the window is shown.
 * News of changed data merely asks for a refresh.
 */
#pragma once

#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/guild/ConsortiaConfirmUI.h"
#include "UILogic/guild/ConsortiaTabs.h"
#include "UILogic/guild/SubBuildingListUI.h"

// The player's guild with its village, its members, other guilds and alliances. Who founds one at an NPC names it here.
class ConsortiaMainUI final : public GameManager,
                              public LayoutWindow,
                              public IConsortiaNoticeEvent,
                              public Singleton<ConsortiaMainUI>
{
public:
    void SetUp() override;

    // Opens the list directly, without a picture of the village being clicked.
    void ShowAllBuildings() { Buildings.ShowKinds(SubBuildingListUI::AllKinds); }

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override;
    void Refresh() override;
    void ShowTabs();
    void OnConsortiaDataChanged() override { RefreshLater(); }
    void OnConsortiaNotice(const ConsortiaNotice& notice) override;
    void OnConsortiaNews(const std::u16string& news) override;

    // Found in SetUp, and needed by OnShown and ShowTabs.
    UI::ElementRef<UI::GUITabBar> Tabs;
    ConsortiaMemberTab Members;
    ConsortiaGuildTab Guilds;
    ConsortiaUnionTab Unions;
    ConsortiaConfirmUI Confirm;
    SubBuildingListUI Buildings;
};
