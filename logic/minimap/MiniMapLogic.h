#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/GameObjectType.h"

#include <array>
#include <glm/vec2.hpp>
#include <optional>
#include <string>
#include <vector>

enum class QuestMark;

// Somebody on the small map.
struct MiniMapObject
{
    GameObjectType Type;
    QuestMark Quest; // of an NPC
    glm::vec2 Place;
    const std::u16string* Name; // until somebody comes or leaves
    enum class Mate
    {
        None,
        Member,
        Leader
    };
    Mate Team = Mate::None; // what he is in the player's
};

// What the small map around the player shows, and the walk that a click on it begins. Its window gives it the mouse.
class MiniMapLogic final : public GameManager, public Singleton<MiniMapLogic>
{
public:
    static constexpr glm::vec2 PointsPerUnit{0.90625f, -0.90625f}; // on every map: north is above

    // What the player wants to see, in the order of his "MinMap.dat".
    enum class Option
    {
        TeamMembers,
        Unused,
        OtherPlayers,
        NPCs,
        Monsters
    };
    static constexpr size_t OptionCount = 5;

    void SetUp() override;
    void Release() override;

    bool GetOption(Option option) const { return Options[size_t(option)]; }
    void SetOption(Option option, bool shown) { Options[size_t(option)] = shown; }

    float GetZoom() const { return Zoom; }
    void SetZoom(float zoom) { Zoom = zoom; }

    // Monsters, bosses, NPCs and players, in this order, as far as he wants to see them. An NPC of this map who has a
    // quest for the player, or awaits him, is there before he comes into view.
    std::vector<MiniMapObject> GetObjects() const;

    // How far from its middle the round map shows it.
    glm::vec2 GetOffset(const glm::vec2& place) const;
    // What the round map shows so far from its middle. Nothing outside.
    std::optional<glm::vec2> FindPlace(const glm::vec2& offset, float radius) const;
    // After a click there. False outside.
    bool WalkToPoint(const glm::vec2& offset, float radius) const;

private:
    std::array<bool, OptionCount> Options{true, true, true, true, true};
    float Zoom = 1.0f;
};
