#pragma once

#include "logic/thing/AttributeBlock.h"
#include "records/ObjectRecords.h"
#include "records/PKRecords.h"

#include <glm/vec2.hpp>
#include <map>

class PracticeField;

// How far everybody walks in each step of the game.
constexpr float WalkSpeed = 0.09f;

// Their numbers in Status.xml.
namespace PracticeStatus
{
enum Id : uint16_t
{
    Poison = 1,
    Shield = 2,
    Frozen = 3,
    WolfShape = 4,
    Mist = 5,
    Awake = 6
};
}

// The strength of somebody in a fight. Without any HP, he takes no part in one.
struct PracticeStrength
{
    static constexpr uint32_t MaxSP = 100, MaxEnergy = 100;

    explicit PracticeStrength(uint8_t level = 0, uint32_t maxHP = 0, uint32_t maxMP = 0)
        : Level(level), MaxHP(maxHP), HP(maxHP), MaxMP(maxMP), MP(maxMP)
    {
    }
    void Pass(auto& fields) { fields(Level, MaxHP, HP, MaxMP, MP, SP, Energy); } // no status lasts until tomorrow
    bool IsDead() const { return HP == 0 && MaxHP != 0; }

    uint8_t Level;
    uint32_t MaxHP, HP;
    uint32_t MaxMP, MP;
    uint32_t SP = MaxSP;
    uint32_t Energy = 60;                  // of a player, for work on his things
    std::map<uint16_t, uint64_t> Statuses; // and when they end
    AttributeBlock Gains;                  // by what he wears; the maxima have theirs
};

// Somebody or something else in the world. With a way, it walks from one place to the next, and from the last
// to the first. Times are those of the server.
class PracticeFigure
{
public:
    PracticeFigure(uint32_t id, const glm::vec2& place, const glm::vec2& lookedAt);
    virtual ~PracticeFigure() = default;

    // It comes into view.
    virtual void TellArrival(PracticeField& field) const = 0;

    // A figure that stands is one step before its goal, and takes it in view: so it looks where it should.
    glm::vec2 GetPlace(uint64_t time) const;
    const glm::vec2& GetGoal() const { return Goal; }
    uint64_t GetArrivalTime() const { return End; }
    float GetDirection() const;

    // From its goal to the next one of its way, or to another, as soon as it is there.
    void WalkOn(uint64_t time);
    void WalkTo(const glm::vec2& place, uint64_t time);
    void Halt(uint64_t time); // where it is

    const uint32_t Id;
    uint16_t Map = 1;
    bool IsPresent = true;
    std::vector<glm::vec2> Way;
    uint32_t Rest = 0;  // milliseconds at each of its places
    uint32_t Walk = 0;  // the number of its present one
    uint32_t Enemy = 0; // whom it hunts, in place of its way
    PracticeStrength Strength;

private:
    glm::vec2 Start, Goal;
    uint64_t Begin = 0, End = 0;
    size_t Next = 0; // of its way: where it goes, or stands
};

// The looks of its type stand in the tables of the map.
class PracticeNPC final : public PracticeFigure
{
public:
    PracticeNPC(uint32_t type, const glm::vec2& place, const glm::vec2& lookedAt);
    void TellArrival(PracticeField& field) const override;

private:
    uint32_t Type;
};

class PracticeMonster final : public PracticeFigure
{
public:
    // As MonsterType.xml of the maps has them.
    enum Species : uint32_t
    {
        YoungWolf = 1,
        Wolf = 2,
        Boar = 3,
        OldBoar = 4,
        CaveWolf = 5
    };
    struct Kind
    {
        uint32_t Type;
        uint8_t Level;
        uint32_t MaxHP;

        bool IsWolf() const { return Type <= Wolf || Type == CaveWolf; }
        // MonsterType.xml calls them fierce.
        bool AttacksFirst() const { return Type == Wolf || Type == CaveWolf; }
    };
    PracticeMonster(uint32_t id, const Kind& kind, const glm::vec2& place);
    void TellArrival(PracticeField& field) const override;
    MonsterArrival DescribeArrival(uint64_t time) const;

    const Kind Like;
    const glm::vec2 Home;
    uint64_t NextBite = 0;
};

// The terms on which players fight each other.
struct PracticePK
{
    void Pass(auto& fields) { fields(Mode, Value, Flag); }

    PKMode Mode = PKMode::Peace;
    uint16_t Value = 0;
    bool Flag = false;
};

// Another player.
class PracticePerson final : public PracticeFigure
{
public:
    PracticePerson(uint32_t id, RoleRecord role, const glm::vec2& place, const glm::vec2& lookedAt);
    void TellArrival(PracticeField& field) const override;
    PlayerArrival DescribeArrival(uint64_t time) const;

    const uint32_t RoleId; // for good, while others may get the id of the object
    RoleRecord Role;
    PracticePK PK;
};

void WriteParts(ByteWriter& writer, const AvatarParts& parts);
