/*
 * Listens to the events of QstManager and turns them into messages. The handlers are private, as
 * they are meant to be called through IQuestEvent; SetUp has to run before any event arrives.
 */
#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/quest/QstManager.h"

// Tells the player what becomes of his quests.
class CQuestInfoTips final : public GameManager, public IQuestEvent, public Singleton<CQuestInfoTips>
{
public:
    void SetUp() override { QstManager::Instance().AddListener(this); }

private:
    void OnQuestStateChanged(uint32_t quest, QuestState before) override;
    void OnQuestTargetChanged(uint32_t quest, size_t target) override;
    void OnQuestRequestFailed(uint8_t reason, uint32_t quest) override;
    void OnQuestSubmitted(uint32_t quest, uint32_t choice) override;
};
