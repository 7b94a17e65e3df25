/*
 * Keeps one endless effect over each NPC that has a quest mark, and replaces it when the mark
 * changes. Events about objects and quests end in UpdateMark, which compares what QstManager says
 * now with what Marks remembers. Update runs apart from that and only corrects the heights,
 * because these depend on the camera.
 */
#include "UILogic/headtext/QuestNPCManager.h"

#include "core/config/ClientConfig.h"
#include "engine/math/Transform.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/GraphicsManager.h"
#include "UILogic/headtext/GameObjectInfoManager.h"

#include <algorithm>

using namespace QZ3D;

namespace
{
// Over his feet, and right above his name: that is as large in the picture wherever he stands.
float GetMarkHeight(const NPC& npc, const HVObject& model)
{
    constexpr float usual = 1.5f, most = 6;
    const glm::mat4& view = GraphicsManager::Instance().GetCamera().GetCamera().GetViewProjMatrix();
    const glm::vec3 head = model.GetPosition() + glm::vec3(0, model.GetNameHeight(), 0);
    // The view goes from -1 to 1 over the screen's height, hence the half. If one unit upwards
    // makes a difference of 0.2 on a screen 1000 pixels high, a unit is 100 pixels, and a name 50
    // pixels high takes 0.5 units.
    const float unit = (TransformCoord(head + AxisY, view).y - TransformCoord(head, view).y) / 2 *
                       float(ClientConfig::Instance().GetScreenHeight()); // in pixels; not above 0 behind the camera
    const float name = unit > 0 ? GameObjectInfoManager::Instance().GetHeight(npc) / unit : usual;
    return model.GetNameHeight() + std::min(name, most);
}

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
    // UpdateMark leaves a mark alone that is still right and playing, so it has to go first to be
    // made anew for the present model.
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
    // Without an NPC or his model the kind is None, so below both pointers are valid whenever a
    // mark is created.
    const QuestMark kind = model ? QstManager::Instance().GetNPCQuestMark(npc) : QuestMark::None;
    const Mark* shown = FindMapValue(Marks, npc);
    // Nothing to do if no mark is wanted and none is shown, or if the right one still plays. One
    // whose effect has ended is created again, though its kind is the same.
    if ((shown ? shown->Kind : QuestMark::None) == kind &&
        (!shown || EffectManager::Instance().IsPlaying(shown->Effect)))
    {
        return;
    }
    RemoveMark(npc);
    if (kind != QuestMark::None)
    {
        const float height = GetMarkHeight(*found, *model);
        const Effect effect = {.File = GetEffectFile(kind), .Kind = EffectKind::Follow, .Cycle = Effect::Endless};
        Marks[npc] = {kind,
                      EffectManager::Instance().CreateEffect(effect, {.Source = npc, .Position = {0, height, 0}})};
    }
}

void QuestNPCManager::Update()
{
    for (const auto& [npc, mark] : Marks)
    {
        const NPC* found = GameObjectManager::Instance().FindNPC(npc);
        if (const HVObject* model = found ? found->GetModel() : nullptr)
        {
            EffectManager::Instance().SetHeight(mark.Effect, GetMarkHeight(*found, *model));
        }
    }
}

void QuestNPCManager::RemoveMark(uint32_t npc)
{
    if (const Mark* mark = FindMapValue(Marks, npc))
    {
        // The effect is stopped before the entry goes, as mark points into the map.
        EffectManager::Instance().StopEffect(mark->Effect);
        Marks.erase(npc);
    }
}
