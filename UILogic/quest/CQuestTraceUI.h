#pragma once

#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/quest/QstManager.h"
#include "UILogic/window/LayoutWindow.h"

// The panel at the side: what the player is after, in pages. A click on a line leads to whom or what he seeks. Without a
// quest it is not seen.
class CQuestTraceUI final : public GameManager, public LayoutWindow, public IQuestEvent, public Singleton<CQuestTraceUI>
{
public:
    void SetUp() override;

    // Null when it is not on the page that is shown.
    UI::IGUIElement* FindLink(uint32_t quest, QuestSpot spot) const;

private:
    void OnQuestStateChanged(uint32_t, QuestState) override { RefreshLater(); }
    void OnQuestTargetChanged(uint32_t, size_t) override { RefreshLater(); }
    void OnQuestListLoaded() override { RefreshLater(); }

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void Refresh() override;

    void ShowPage(size_t page);
    void FoldList(bool isFolded);
    void FitPlate();
    void FollowLine(UI::GUIEvent click);
    void AddQuest(const QuestEntry& entry);
    void AddLine(const std::u16string& text, uint32_t quest, float indent, const char* linkColour);

    UI::ElementRef<> Plate;
    UI::ElementRef<UI::GUIListBox> Rows;
    UI::ElementRef<UI::GUITabBar> Tabs;
    size_t Page = 0;
};
