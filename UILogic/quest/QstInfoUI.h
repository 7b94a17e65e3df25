#pragma once

#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/quest/QuestPage.h"
#include "UILogic/window/LayoutWindow.h"

#include <array>

// The player's quest book: what he has accepted, and what he can accept, by map. One of each list is open beside it.
class QstInfoUI final : public GameManager, public LayoutWindow, public IQuestEvent, public Singleton<QstInfoUI>
{
public:
    void SetUp() override;

    // In the list where it stands; null when it is in none.
    UI::IGUIElement* FindQuestRow(uint32_t quest) const;

private:
    struct Tab
    {
        UI::ElementRef<UI::GUIListBox> Rows;
        QuestPage Page;
    };

    void OnQuestStateChanged(uint32_t, QuestState) override { RefreshLater(); }
    void OnQuestTargetChanged(uint32_t, size_t) override { RefreshLater(); }
    void OnQuestListUpdated() override { RefreshLater(); }
    void OnQuestListLoaded() override { RefreshLater(); }

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override;
    void Refresh() override;

    void FillList(Tab& tab, bool isAccepted);
    void ShowChosen(Tab& tab);

    std::array<Tab, 2> Tabs; // accepted, and those he can accept
    UI::ElementRef<UI::GUITabBar> Pages;
    UI::ElementRef<UI::GUICheckBox> OnlyHere;
    UI::ElementRef<> Count;
};
