#pragma once

#include "records/LoginRecords.h"

// Something happens to an object, and the record says no more than which one it is.
template <uint16_t Record>
struct ObjectNotice
{
    static constexpr uint16_t Identifier = Record;
    void Pass(auto& fields) { fields(Object); }

    uint32_t Object = 0;
};

// The player enters the world.
struct WorldEntry
{
    static constexpr uint16_t Identifier = 10006;
    void Pass(auto& fields) { fields(PlayerId, RoleId, As::Place{Place}, Map, Parts, IsPrologue); }

    uint32_t PlayerId = 0; // another one on each map and line
    uint32_t RoleId = 0;   // for good
    glm::vec3 Place{};
    uint16_t Map = 0;
    AvatarParts Parts{};
    bool IsPrologue = false;
};

// He is on another line.
struct LineEntry
{
    static constexpr uint16_t Identifier = 10007;
    void Pass(auto& fields) { fields(Unused{2}, Token); }

    LoginTicket Token{}; // for the answer
};

struct LineEntryAnswer
{
    static constexpr uint16_t Identifier = 10008;
    void Pass(auto& fields) { fields(Unused{2}, Token, Unused{1}); }

    LoginTicket Token{};
};

// The game shows the map, and asks for all that stands there.
struct MapReadyRequest
{
    static constexpr uint16_t Identifier = 10009;
    void Pass(auto& fields) { fields(As::OwnObject(PlayerId)); }

    uint16_t PlayerId = 0; // its lower half
};

// The game has begun to load the map, and is done with all that belongs to that.
struct MapChangeBegun
{
    static constexpr uint16_t Identifier = 10050;
    void Pass(auto&) {}
};
struct MapChangeEnded
{
    static constexpr uint16_t Identifier = 10051;
    void Pass(auto&) {}
};

// What he has lived through in the prologue is over. The game says the same once he has seen it.
struct PrologueEnded
{
    static constexpr uint16_t Identifier = 10011;
    void Pass(auto&) {}
};

// He stands somewhere else, on this map or another one.
struct MapPlacement
{
    static constexpr uint16_t Identifier = 15008;
    void Pass(auto& fields) { fields(Unused{4}, As::Place{Place}, Unused{2}, Map); }

    glm::vec3 Place{};
    uint16_t Map = 0;
};

// The same, under another id.
struct MapTransfer
{
    static constexpr uint16_t Identifier = 10508;
    void Pass(auto& fields) { fields(PlayerId, Map, Unused{2}, As::Ground{Place}); }

    uint32_t PlayerId = 0;
    uint16_t Map = 0;
    glm::vec2 Place{}; // x and z
};
