/*
 * Gives the objects around the main player as offsets for the small map, and turns a point on that
 * map back into a place to walk to. The player is the middle in both directions. The options
 * decide which groups are listed; they are read in SetUp and written back in Release.
 */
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
    // Bosses have no option of their own and go with the monsters.
    constexpr std::pair<GameObjectType, Option> groups[] = {{GameObjectType::Monster, Option::Monsters},
                                                            {GameObjectType::Boss, Option::Monsters},
                                                            {GameObjectType::NPC, Option::NPCs},
                                                            {GameObjectType::ProxyPlayer, Option::OtherPlayers}};
    GameObjectManager& objects = GameObjectManager::Instance();
    const glm::vec2 middle = objects.GetMainPlayer().GetGroundPosition();
    std::vector<MiniMapObject> found;
    for (const auto& [type, option] : groups)
    {
        if (!GetOption(option))
        {
            continue;
        }
        objects.ForEach(type,
                        [&](const GameObject& object)
                        {
                            const glm::vec2 offset = (object.GetGroundPosition() - middle) * PointsPerUnit;
                            found.push_back({object.GetId(), type, offset});
                        });
    }
    return found;
}

std::optional<glm::vec2> MiniMapLogic::FindPlace(const glm::vec2& offset, float radius) const
{
    // The map is round, and its very edge already counts as outside.
    if (glm::length(offset) >= radius)
    {
        return std::nullopt;
    }
    // With 2 points per unit and a zoom of 2, an offset of 40 points is 10 units from the player.
    return GetMainPlayer().GetGroundPosition() + offset / (PointsPerUnit * Zoom);
}

bool MiniMapLogic::WalkToPoint(const glm::vec2& offset, float radius) const
{
    const std::optional<glm::vec2> place = FindPlace(offset, radius);
    if (place)
    {
        ObjectWalk::Instance().WalkTo(*place);
    }
    // True says that the point lies on the map, not that a walk has begun.
    return place.has_value();
}
