/*
 * Gathers what the small map shows around the player and converts between places on the ground and
 * offsets from the map's middle. GetObjects builds a new list on each call from the objects in
 * view and the quest list, filtered by the options that SetUp reads and Release writes back.
 * GetOffset and FindPlace undo each other and share PointsPerUnit and Zoom; a click goes through
 * FindPlace before WalkToPoint starts the walk.
 */
#include "logic/minimap/MiniMapLogic.h"

#include "core/config/UserFlags.h"
#include "logic/quest/QstManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr char OptionsFile[] = "MinMap.dat";

// Those whom the player does not see yet, each once: one who awaits him may have another quest for him, too.
void AddAwaited(std::vector<MiniMapObject>& found)
{
    const GameObjectInfoRegistry& registry = GameObjectInfoRegistry::Instance();
    // Starts with the NPCs in view, because GetObjects lists those from the objects themselves and
    // they would otherwise appear twice.
    std::vector<uint32_t> known; // types
    GameObjectManager::Instance().ForEach(GameObjectType::NPC, [&](const GameObject& npc)
                                          { known.push_back(static_cast<const NPC&>(npc).GetTypeId()); });
    const auto add = [&](QuestState state, QuestPlace QuestRecord::*role, QuestMark mark)
    {
        for (const QuestEntry& entry : QstManager::Instance().GetQuests())
        {
            const QuestPlace& place = entry.Quest->*role;
            if (entry.State != state || place.Map != MapManager::Instance().GetCurMapID())
            {
                continue;
            }
            // An unknown name gives -1, which turns into 4294967295 here; a type without a record
            // is dropped by the test of info below.
            const auto type = uint32_t(registry.FindNPCTypeByName(place.Name));
            const CfgNPCInfo* info = registry.FindNPCInfo(type);
            if (info && std::ranges::find(known, type) == known.end())
            {
                known.push_back(type);
                found.push_back({GameObjectType::NPC, mark, place.Position, &info->ShownName});
            }
        }
    };
    // This has to run first: an NPC with a quest to complete and another to accept is then already
    // known in the second call, and keeps the Completable mark.
    add(QuestState::Completable, &QuestRecord::Responder, QuestMark::Completable);
    add(QuestState::Acceptable, &QuestRecord::Giver, QuestMark::Acceptable);
}

MiniMapObject::Mate FindMate(const ProxyPlayer& player)
{
    const TeamMember* mate = TeamLogic::Instance().FindMember(player.GetRoleId());
    return !mate                                                      ? MiniMapObject::Mate::None
           : mate->Role == TeamLogic::Instance().GetTeamInfo().Leader ? MiniMapObject::Mate::Leader
                                                                      : MiniMapObject::Mate::Member;
}
}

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
    // Bosses have no option of their own and follow that of the monsters. The order of the rows is
    // the order in the result.
    constexpr std::pair<GameObjectType, Option> groups[] = {{GameObjectType::Monster, Option::Monsters},
                                                            {GameObjectType::Boss, Option::Monsters},
                                                            {GameObjectType::NPC, Option::NPCs}};
    GameObjectManager& objects = GameObjectManager::Instance();
    std::vector<MiniMapObject> found;
    // Only a first estimate: awaited NPCs are not among the objects, so the list may still grow
    // beyond it.
    found.reserve(objects.GetCount());
    for (const auto& [type, option] : groups)
    {
        if (!GetOption(option))
        {
            continue;
        }
        const bool isNPC = type == GameObjectType::NPC;
        if (isNPC)
        {
            AddAwaited(found);
        }
        objects.ForEach(type,
                        [&](const GameObject& object)
                        {
                            const QuestMark quest =
                                isNPC ? QstManager::Instance().GetNPCQuestMark(object.GetId()) : QuestMark::None;
                            found.push_back({type, quest, object.GetGroundPosition(), &object.GetName()});
                        });
    }
    // Showing all others includes the team. With OtherPlayers off and TeamMembers on, only mates
    // pass the test below; with OtherPlayers on, mates appear even if TeamMembers is off.
    const bool showsOthers = GetOption(Option::OtherPlayers), showsTeam = showsOthers || GetOption(Option::TeamMembers);
    objects.ForEach(GameObjectType::ProxyPlayer,
                    [&](const GameObject& player)
                    {
                        const MiniMapObject::Mate mate = FindMate(static_cast<const ProxyPlayer&>(player));
                        if (mate == MiniMapObject::Mate::None ? showsOthers : showsTeam)
                        {
                            found.push_back({GameObjectType::ProxyPlayer, QuestMark::None, player.GetGroundPosition(),
                                             &player.GetName(), mate});
                        }
                    });
    return found;
}

glm::vec2 MiniMapLogic::GetOffset(const glm::vec2& place) const
{
    // At zoom 1, a place 10 units further along x and y than the player gives 9.0625, -9.0625: y
    // changes its sign because it grows downwards on the screen.
    return (place - GetMainPlayer().GetGroundPosition()) * PointsPerUnit * Zoom;
}

std::optional<glm::vec2> MiniMapLogic::FindPlace(const glm::vec2& offset, float radius) const
{
    // The rim itself counts as outside: with a radius of 80, the offset 48, 64 has a length of
    // exactly 80 and finds nothing.
    if (glm::length(offset) >= radius)
    {
        return std::nullopt;
    }
    // The reverse of GetOffset, so 9.0625, -9.0625 at zoom 1 leads back to 10, 10 from the player.
    // The division needs a zoom other than 0.
    return GetMainPlayer().GetGroundPosition() + offset / (PointsPerUnit * Zoom);
}

bool MiniMapLogic::WalkToPoint(const glm::vec2& offset, float radius) const
{
    const std::optional<glm::vec2> place = FindPlace(offset, radius);
    if (place)
    {
        ObjectWalk::Instance().LeadTo(*place);
    }
    // Tells whether the click was on the map, not whether the walk gets there.
    return place.has_value();
}
