#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/quest/NpcVisit.h"
#include "UILogic/LayoutWindow.h"
#include "UILogic/quest/QuestPage.h"

// One quest that an NPC or a thing offers, or that an NPC takes back.
class QstViewUI final : public GameManager,
                        public LayoutWindow,
                        public IQuestEvent,
                        public INPCTalkEvent,
                        public Singleton<QstViewUI>
{
public:
    void SetUp() override;

private:
    void OnQuestOffered(uint32_t npc, uint32_t quest) override;
    void OnQuestOfferedByItem(const ThingPlace& item, uint32_t quest) override;
    void OnQuestTalkTarget(uint32_t npc, uint32_t quest) override;
    void OnQuestStateChanged(uint32_t quest, QuestState before) override;
    void OnTalk(const NPCTalk&) override { Hide(); }
    void OnTalkClose() override { Hide(); }

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Page.OnEvent(event); }
    void OnHidden() override;

    void ShowQuest(uint32_t quest);
    void Accept();
    void Complete();

    QuestPage Page;
    NpcVisit Visit{[this] { Hide(); }};
    ThingLock Item; // that offers the quest
};
