/*
 * Keeps the entities in a map for lookup by name and in Walk, a packed list in the order of names,
 * for the passes over all of them. A change that would break that order only marks Walk as stale,
 * and InOrder rebuilds it at its next use. Destroyed entities leave a null in Walk and wait in
 * Ended until AdvanceEntities frees them.
 */
#include "engine/scene/qzSceneManager.h"

#include "engine/scene/qzCamera.h"

namespace QZ3D
{
qzEntity* qzSceneManager::CreateEntity(uint32_t name, gfxMesh* mesh)
{
    auto [place, isNew] = Entities.try_emplace(name);
    if (!isNew)
    {
        return nullptr;
    }
    place->second = std::make_unique<qzEntity>(mesh, name);
    // With 5 and 9 present, 12 can be appended, but 7 belongs in between and makes the walk stale
    // until it is rebuilt.
    WalkIsWhole = WalkIsWhole && std::next(place) == Entities.end(); // most names are the highest yet
    if (WalkIsWhole)
    {
        AddToWalk(*place->second);
    }
    return place->second.get();
}

bool qzSceneManager::DestroyEntity(uint32_t name)
{
    auto found = Entities.find(name);
    if (found == Entities.end())
    {
        return false;
    }
    found->second->LeaveScene();
    // A stale walk is rebuilt before it is read, and an entity created meanwhile has no place in
    // it.
    if (WalkIsWhole)
    {
        Walk[found->second->PlaceInScene] = nullptr;
    }
    Ended.push_back(std::move(found->second));
    Entities.erase(found);
    return true;
}

qzEntity* qzSceneManager::GetEntity(uint32_t name) const
{
    auto found = Entities.find(name);
    return found == Entities.end() ? nullptr : found->second.get();
}

uint32_t qzSceneManager::FindFreeName()
{
    while (GetEntity(NextName) || RootNode.GetChild(NextName))
    {
        ++NextName;
    }
    return NextName++;
}

qzEntity& qzSceneManager::PlaceEntity(gfxMesh* mesh)
{
    const uint32_t name = FindFreeName();
    // FindFreeName has ruled out an entity of this name, so the pointer is not null.
    qzEntity& entity = *CreateEntity(name, mesh);
    RootNode.CreateChild(name)->AttachObject(entity);
    return entity;
}

void qzSceneManager::RemoveEntity(const qzEntity& entity)
{
    const uint32_t name = entity.GetName();
    // The entity goes first, so that it is detached while its node still exists.
    DestroyEntity(name);
    RootNode.DestroyChild(name);
}

void qzSceneManager::AddToWalk(qzEntity& entity)
{
    entity.PlaceInScene = Walk.size();
    Walk.push_back(&entity);
}

// The map is for looking up; a walk over its nodes in every frame would mostly wait for memory.
const std::vector<qzEntity*>& qzSceneManager::InOrder()
{
    // Nulls pile up as entities end. With 100 left, the 201st place brings a rebuild.
    if (!WalkIsWhole || Walk.size() > 2 * Entities.size())
    {
        Walk.clear();
        for (const auto& [name, entity] : Entities)
        {
            AddToWalk(*entity);
        }
        WalkIsWhole = true;
    }
    return Walk;
}

void qzSceneManager::AdvanceEntities(uint32_t milliseconds)
{
    // Ends the life of what was destroyed since the last call; a list from an earlier CullEntities
    // must not be used beyond this point.
    Ended.clear();
    for (qzEntity* entity : InOrder())
    {
        if (entity && entity->Visible)
        {
            entity->AdvanceControllers(milliseconds);
        }
    }
}

static bool IsInView(const qzEntity& entity, const Frustum& planes)
{
    if (!entity.CullEnable)
    {
        return true;
    }
    qzNode* node = entity.GetAttachedNode();
    if (!node)
    {
        return false;
    }
    // One at a damaged place would lie under every click, and take the shadows of all others away.
    const qzBoundingBox& bounds = node->GetWorldBounds();
    // A NaN or infinite side carries over into the sum, so one call tests all three.
    const glm::vec3 size = bounds.Max - bounds.Min;
    return IsInReach(size.x + size.y + size.z) && planes.Test(bounds) != FrustumTest::Outside;
}

const std::vector<qzEntity*>& qzSceneManager::CullEntities(const qzCamera& camera)
{
    // The list is shared by all calls: culling for a second camera overwrites the result of the
    // first.
    Visible.clear();
    const Frustum& planes = camera.GetFrustum();
    const std::vector<qzEntity*>& entities = InOrder();
    for (size_t i = 0; i < entities.size(); ++i)
    {
        FetchAhead(entities, i);
        qzEntity* entity = entities[i];
        if (entity && entity->Visible && IsInView(*entity, planes))
        {
            Visible.push_back(entity);
        }
    }
    return Visible;
}
}
