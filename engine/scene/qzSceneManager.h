#pragma once

#include "engine/scene/node/qzSceneNode.h"
#include "engine/scene/qzEntity.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace QZ3D
{
class qzCamera;

// One scene: its entities and the tree of its nodes, both owned.
class qzSceneManager
{
public:
    explicit qzSceneManager(std::string name) : Name(std::move(name)) {}
    qzSceneManager(const qzSceneManager&) = delete;
    qzSceneManager& operator=(const qzSceneManager&) = delete;

    const std::string& GetName() const { return Name; }
    qzSceneNode& GetRootNode() { return RootNode; }

    // It hangs from no node yet. Null when the name is taken.
    qzEntity* CreateEntity(uint32_t name, gfxMesh* mesh);
    // It leaves everything at once, but its memory stays until the next frame: whoever walks over entities may go on.
    // False when there is none of that name.
    bool DestroyEntity(uint32_t name);
    qzEntity* GetEntity(uint32_t name) const;

    // A name that neither an entity nor a child of the root has, from this one on. Whoever chooses names takes smaller
    // ones.
    static constexpr uint32_t FirstFreeName = 0x80000000;
    uint32_t FindFreeName();
    // An entity on a node of its own, a child of the root. Both get the same free name.
    qzEntity& PlaceEntity(gfxMesh* mesh);
    // Ends such an entity together with its node.
    void RemoveEntity(const qzEntity& entity);

    // Once in a frame: lets the time of all visible entities run.
    void AdvanceEntities(uint32_t milliseconds);
    // What the camera sees, in the order of the names. Good until the next frame.
    const std::vector<qzEntity*>& CullEntities(const qzCamera& camera);

private:
    void AddToWalk(qzEntity& entity);
    const std::vector<qzEntity*>& InOrder();

    std::string Name;
    uint32_t NextName = FirstFreeName;
    qzSceneNode RootNode;
    std::map<uint32_t, std::unique_ptr<qzEntity>> Entities;
    std::vector<qzEntity*> Walk; // the same, packed for the frame; null for those that have ended
    bool WalkIsWhole = true;
    std::vector<qzEntity*> Visible;
    std::vector<std::unique_ptr<qzEntity>> Ended; // since the last frame
};
}
