/*
 * Finds which object the mouse means and keeps the player's target. Choose ranks the objects below
 * the mouse by the same rules for hovering and for clicks. Hovered and Target are references that
 * are looked up again when used, as the object may be gone by then. SetTarget tells the listeners
 * of a change, and SlowTick drops a target that is gone or out of reach.
 */
#include "logic/world/control/TargetGameObjectManager.h"

#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/Output.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/object/HVObject.h"

#include <algorithm>
#include <climits>
#include <optional>

namespace
{
// Of several objects below the mouse, the one with the lowest rank is meant.
struct PickRule
{
    int Rank, RankOfFoe;                     // of whom the player may fight
    std::optional<GuardedAction> Guard = {}; // while something blocks it, the mouse misses them
};
// GetRank returns this for what cannot be meant at all, and Choose starts one below it.
constexpr int Never = INT_MAX;
// Indexed by GameObjectType, so the rows must follow its order. A monster he may fight has 4 and
// loses to a dropped thing with 2; an NPC with 1 beats both.
constexpr PickRule PickRules[GameObjectTypeCount] = {
    {5, 5},                             // the player himself
    {5, 2},                             // another one
    {7, 4, GuardedAction::PickMonster}, // a monster
    {7, 4, GuardedAction::PickMonster}, // a boss
    {1, 1, GuardedAction::PickNPC},     // an NPC
    {2, 2, GuardedAction::PickDrop},    // what somebody has dropped
    {Never, Never},                     // an artifact
    {6, 6, GuardedAction::PickPet},     // the player's pet
    {6, 3, GuardedAction::PickPet},     // another one's
};

bool IsInReach(const GameObject& object)
{
    constexpr float reach = 30;
    return GetGroundDistance(object, GetMainPlayer()) <= reach;
}

int GetRank(const GameObject& object)
{
    const PickRule& rule = PickRules[size_t(object.GetType())];
    if (rule.Guard && !BehaviorMutexRegistry::Instance().GetList(*rule.Guard).IsEmpty())
    {
        // This reaches further than the mouse: CanSelect refuses such an object too, so SelectNext
        // passes it over.
        return Never;
    }
    return CanAttack(object) ? rule.RankOfFoe : rule.Rank;
}

// Null when none of them can be meant. Of equals it is the last one.
GameObject* Choose(std::span<const uint32_t> objects)
{
    GameObject* chosen = nullptr;
    int best = Never - 1;
    for (uint32_t id : objects)
    {
        GameObject* object = GameObjectManager::Instance().FindObject(id);
        const int rank = object ? GetRank(*object) : Never;
        // Ranks 4, 2, 2 give the third object. An object of rank Never is not taken, nor an id
        // that finds nothing.
        if (rank <= best)
        {
            chosen = object;
            best = rank;
        }
    }
    return chosen;
}

// Nobody selects from afar.
bool CanSelect(const GameObject& object)
{
    return GetRank(object) != Never && IsInReach(object);
}

// Neither things nor the player himself.
bool IsEnemyOrFriend(const GameObject& object, bool isEnemy)
{
    using enum GameObjectType;
    const GameObjectType type = object.GetType();
    return isEnemy ? CanAttack(object) : IsFriendly(object) && type != Player && type != DropObject;
}

void Highlight(const ObjectRef& object, bool highlighted)
{
    // The object or its model may be gone since it was hovered; then there is nothing to change.
    const GameObject* found = object.Find();
    HVObject* model = found ? found->GetModel() : nullptr;
    if (model)
    {
        highlighted ? model->UseHighlightMaterial() : model->UseNormalMaterial();
    }
}
}

void TargetGameObjectManager::SetUp()
{
    ShowLayerEventList::Instance().Add(this);
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("Common.SelEnemy", [] { Instance().SelectNext(true); });
    scripts.Bind("Common.SelFriend", [] { Instance().SelectNext(false); });
    scripts.Bind("Common.GetPlayerTargetID",
                 []
                 {
                     const GameObject* target = Instance().GetTargetObject();
                     // Scripts get 0 when there is no target.
                     return target ? target->GetId() : 0;
                 });
}

void TargetGameObjectManager::SlowTick()
{
    const GameObject* target = GetTargetObject();
    // Measures just the distance: a guard that blocks the type later leaves the target selected.
    if (!target || !IsInReach(*target))
    {
        ClearTarget();
    }
}

uint32_t TargetGameObjectManager::GetPickedObjectID() const
{
    const GameObject* object = Hovered.Find();
    return object ? object->GetId() : NoObject;
}

void TargetGameObjectManager::SelectTarget(GameObject* object)
{
    // What cannot be selected clears the target, unlike a click on something out of reach, which
    // leaves it.
    SetTarget(object && CanSelect(*object) ? object : nullptr);
}

bool TargetGameObjectManager::SelectNext(bool isEnemy)
{
    std::vector<GameObject*> near;
    GameObjectManager::Instance().ForEach(
        [&](GameObject& object)
        {
            if (IsEnemyOrFriend(object, isEnemy) && CanSelect(object))
            {
                near.push_back(&object);
            }
        });
    if (near.empty())
    {
        return false;
    }
    const auto current = std::ranges::find(near, GetTargetObject());
    // With A, B, C near, B leads to C, and C leads round to A. A target outside the list, or none,
    // also gives A.
    const bool isLast = current == near.end() || current + 1 == near.end();
    SelectTarget(isLast ? near.front() : current[1]);
    return true;
}

void TargetGameObjectManager::SetTarget(const GameObject* object)
{
    const ObjectRef next(object);
    // Selecting the same one again is silent here; OnMouseObjects reports a second click itself.
    if (next == Target)
    {
        return;
    }
    // Set before the listeners hear of it, so that they find the new target when they ask.
    Target = next;
    if (object)
    {
        PrintLine("On pick game object, ID: %u", object->GetId());
    }
    Listeners.Notify([](TargetGameObjectEvent& listener) { listener.OnTargetChanged(); });
}

void TargetGameObjectManager::OnMouseObjects(MouseButton button, std::span<const uint32_t> objects, const glm::vec3&)
{
    const bool isPress = button == MouseButton::LeftDown || button == MouseButton::RightDown;
    const GameObject* object = isPress ? Choose(objects) : nullptr;
    if (!object)
    {
        return;
    }
    // A left press does not select a dropped thing but offers it to the listeners, at whatever
    // distance.
    if (button == MouseButton::LeftDown && object->GetType() == GameObjectType::DropObject)
    {
        Listeners.Notify([drop = object->GetId()](TargetGameObjectEvent& listener)
                         { listener.OnPickCollectable(drop); });
    }
    else if (object == GetTargetObject())
    {
        Listeners.Notify([](TargetGameObjectEvent& listener) { listener.OnTargetClickedAgain(); });
    }
    else if (IsInReach(*object))
    {
        SetTarget(object);
    }
}

void TargetGameObjectManager::OnHoverObjectsChanged(std::span<const uint32_t> objects)
{
    // Back to normal first: when the same object stays hovered, it must end up highlighted.
    Highlight(Hovered, false);
    Hovered = ObjectRef(Choose(objects));
    Highlight(Hovered, true);
}
