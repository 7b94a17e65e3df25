/*
 * Ties quest marks to NPCs by listening to the map and to the quests. Events that name an NPC
 * touch his mark alone, the others lead to a check of all NPCs. SetUp registers for both kinds of
 * events, and Update follows the camera.
 */
#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/quest/QstManager.h"
#include "logic/world/map/IMapEvent.h"

// The marks over the heads of NPCs who have to do with a quest.
class QuestNPCManager final : public GameManager,
                              public IMapEvent,
                              public IQuestEvent,
                              public Singleton<QuestNPCManager>
{
public:
    void SetUp() override;
    void Update() override;
    void Release() override { Marks.clear(); }

private:
    void OnObjectAdded(uint32_t object) override;
    // Stops the effect too, which would otherwise go on without an entry in Marks that leads to
    // it.
    void OnObjectRemoved(uint32_t object) override { RemoveMark(object); }
    void OnNPCQuestsChanged(uint32_t npc) override { UpdateMark(npc); }
    void OnQuestStateChanged(uint32_t, QuestState) override { UpdateAll(); }
    void OnQuestListUpdated() override { UpdateAll(); }
    void OnQuestListLoaded() override { UpdateAll(); }

    void UpdateMark(uint32_t npc);
    void UpdateAll();
    void RemoveMark(uint32_t npc);

    struct Mark
    {
        QuestMark Kind;
        uint32_t Effect; // of EffectManager
    };
    std::map<uint32_t, Mark> Marks; // by NPC
};
