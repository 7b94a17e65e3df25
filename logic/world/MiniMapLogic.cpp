#include "logic/world/MiniMapLogic.h"

#include "core/config/ClientConfig.h"
#include "logic/object/GameObjectManager.h"
#include "logic/world/ObjectWalk.h"
#include "platform/Files.h"

#include <glm/geometric.hpp>

static std::string GetOptionsFile()
{
    return ClientConfig::Instance().GetUserSettingsPath() + "MinMap.dat";
}

void MiniMapLogic::SetUp()
{
    const auto content = Files::Read(GetOptionsFile());
    if (content && content->size() == OptionCount)
    {
        std::ranges::transform(*content, Options.begin(), [](std::byte option) { return option != std::byte(); });
    }
}

void MiniMapLogic::Release()
{
    Files::Write(GetOptionsFile(), std::as_bytes(std::span(Options)));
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
