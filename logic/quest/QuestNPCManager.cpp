/*
 * Shows an effect over each NPC that has a quest mark. QstManager decides which mark is due,
 * UpdateMark compares it with the one noted in Marks and replaces the effect only if needed, and
 * RemoveMark stops and forgets it. SetUp must run before changes of map or quests are heard.
 */
#include "logic/quest/QuestNPCManager.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/object/HVObject.h"

namespace
{
constexpr float HeightOverName = 1.5f;

const char* GetEffectFile(QuestMark mark)
{
    switch (mark)
    {
    case QuestMark::Acceptable: return "t_renwugantanhao_00.eff";
    case QuestMark::Completable: return "t_renwuwenhao_00.eff";
    case QuestMark::InProgress: return "t_renwuwenhaohuise_00.eff";
    case QuestMark::None: return "";
    }
    return "";
}
}

void QuestNPCManager::SetUp()
{
    MapManager::Instance().AddListener(this);
    QstManager::Instance().AddListener(this);
}

// He may be taller than before.
void QuestNPCManager::OnObjectAdded(uint32_t object)
{
    // Without this UpdateMark would find the right mark playing and keep its old height.
    RemoveMark(object);
    UpdateMark(object);
}

void QuestNPCManager::UpdateAll()
{
    GameObjectManager::Instance().ForEach(GameObjectType::NPC,
                                          [this](const GameObject& npc) { UpdateMark(npc.GetId()); });
}

// One that stays right goes on: nobody sees it begin anew.
void QuestNPCManager::UpdateMark(uint32_t npc)
{
    const NPC* found = GameObjectManager::Instance().FindNPC(npc);
    const HVObject* model = found ? found->GetModel() : nullptr;
    const QuestMark kind = model ? QstManager::Instance().GetNPCQuestMark(npc) : QuestMark::None;
    const Mark* shown = FindMapValue(Marks, npc);
    // No mark noted and none due also ends here. A right mark whose effect no longer plays is made
    // anew.
    if ((shown ? shown->Kind : QuestMark::None) == kind &&
        (!shown || EffectManager::Instance().IsPlaying(shown->Effect)))
    {
        return;
    }
    RemoveMark(npc);
    if (kind != QuestMark::None)
    {
        const float height = model->GetNameHeight() + HeightOverName;
        const Effect effect = {.File = GetEffectFile(kind), .Kind = EffectKind::Follow, .Cycle = Effect::Endless};
        Marks[npc] = {kind,
                      EffectManager::Instance().CreateEffect(effect, {.Source = npc, .Position = {0, height, 0}})};
    }
}

void QuestNPCManager::RemoveMark(uint32_t npc)
{
    if (const Mark* mark = FindMapValue(Marks, npc))
    {
        // Must come before the erasure, since mark points into Marks.
        EffectManager::Instance().StopEffect(mark->Effect);
        Marks.erase(npc);
    }
}
