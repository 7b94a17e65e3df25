#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/talk/NpcVisit.h"
#include "UILogic/quest/QuestPage.h"
#include "UILogic/window/LayoutWindow.h"

// One quest that an NPC or a thing offers, or that an NPC takes back. It closes when something becomes of the quest.
class QstViewUI final : public GameManager,
                        public LayoutWindow,
                        public IQuestEvent,
                        public INPCTalkEvent,
                        public IMapEvent,
                        public Singleton<QstViewUI>
{
public:
    void SetUp() override;

    uint32_t GetQuest() const { return Page.GetQuest(); } // 0 for none

private:
    void OnQuestOffered(uint32_t npc, uint32_t quest) override;
    void OnQuestOfferedByItem(const ThingPlace& item, uint32_t quest) override;
    void OnQuestTalkTarget(uint32_t npc, uint32_t quest) override;
    void OnQuestStateChanged(uint32_t, QuestState) override { RefreshLater(); }
    void OnQuestTargetChanged(uint32_t, size_t) override { RefreshLater(); }
    void OnQuestListUpdated() override { RefreshLater(); }
    void OnTalk(const NPCTalk&) override { Hide(); }
    void OnTalkClose() override { Hide(); }
    void OnMapUnloading() override { Hide(); }
    void OnLineChanged(uint8_t) override { Hide(); }

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Page.OnEvent(event); }
    void OnHidden() override;
    void Refresh() override;

    void ShowPage(uint32_t quest);
    void Accept();
    void Complete();

    QuestPage Page;
    QuestState State = QuestState::None; // of the quest, when it was opened
    NpcVisit Visit{[this] { Hide(); }};
    ThingLock Item; // that offers the quest
};
