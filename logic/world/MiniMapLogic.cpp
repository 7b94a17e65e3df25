#include "logic/world/MiniMapLogic.h"

#include "core/config/UserFlags.h"
#include "logic/object/GameObjectManager.h"
#include "logic/world/ObjectWalk.h"

#include <glm/geometric.hpp>

constexpr char OptionsFile[] = "MinMap.dat";

void MiniMapLogic::SetUp()
{
    ReadUserFlags(OptionsFile, Options);
}

void MiniMapLogic::Release()
{
    WriteUserFlags(OptionsFile, Options);
}

std::vector<MiniMapObject> MiniMapLogic::GetObjects() const
{
    using enum GameObjectType;
    GameObjectManager& objects = GameObjectManager::Instance();
    const glm::vec2 middle = objects.GetMainPlayer().GetGroundPosition();
    std::vector<MiniMapObject> found;
    for (GameObjectType type : {Monster, Boss, NPC, ProxyPlayer})
    {
        objects.ForEach(type,
                        [&](const GameObject& object)
                        {
                            const glm::vec2 offset = (object.GetGroundPosition() - middle) * PointsPerUnit;
                            found.push_back({object.GetId(), type, offset});
                        });
    }
    return found;
}

bool MiniMapLogic::WalkToPoint(const glm::vec2& offset, float radius) const
{
    if (glm::length(offset) >= radius)
    {
        return false;
    }
    const glm::vec2 way = offset / (PointsPerUnit * Zoom);
    ObjectWalk::Instance().WalkTo(GameObjectManager::Instance().GetMainPlayer().GetGroundPosition() + way);
    return true;
}
