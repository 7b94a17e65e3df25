#pragma once

#include "records/RoleRecord.h"

#include <glm/ext/vector_uint2_sized.hpp>
#include <vector>

// The lists on which the player has others.
enum class RelationKind : uint8_t
{
    Friend,
    Blocked,
    Foe,
    Recent // with whom he has talked of late
};
constexpr size_t RelationKindCount = 4;

// How somebody wants to be seen.
enum class RelationState : uint8_t
{
    Here,
    Hidden,
    Away,
    Busy
};

// Somebody on one of the lists, by his role: he keeps that on all maps and lines.
struct RelationRecord
{
    static constexpr size_t SignatureUnits = 50; // in all records
    void Pass(auto& fields)
    {
        fields(Role, Kind, Unused{1}, As::Name(Name), Level, Look.Job, Look.Race, Look.Sex, Look.Face, State,
               As::Name(Signature, SignatureUnits), Friendliness, Line, Unused{1}, Map);
    }
    bool IsOnline() const { return Line != 0; }

    uint32_t Role = 0;
    RelationKind Kind{};
    std::u16string Name{};
    uint8_t Level = 0;
    RoleLook Look{};
    RelationState State{};
    std::u16string Signature{};
    uint32_t Friendliness = 0;
    uint8_t Line = 0; // 0: he is away
    uint16_t Map = 0;
};

// All lists, with the state and the words that the player himself has chosen.
struct RelationList
{
    static constexpr uint16_t Identifier = 20900;
    void Pass(auto& fields)
    {
        fields(Unused{4}, OwnState, Unused{1}, As::Name(OwnSignature, RelationRecord::SignatureUnits),
               As::Count<uint8_t>(Relations), Unused{1}, Relations);
    }

    RelationState OwnState{};
    std::u16string OwnSignature{};
    std::vector<RelationRecord> Relations{};
};

struct RelationAddition
{
    static constexpr uint16_t Identifier = 20913;
    void Pass(auto& fields) { fields(Unused{4}, New); }

    RelationRecord New;
};

// A role, and one thing about him that has changed.
template <uint16_t Number, typename Value>
struct RelationNotice
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{4}, Role, New); }

    uint32_t Role = 0;
    Value New{};
};
using RelationLineNotice = RelationNotice<20902, uint8_t>;
using RelationLevelNotice = RelationNotice<20903, uint8_t>;
using RelationMapNotice = RelationNotice<20904, uint16_t>;
using RelationStateNotice = RelationNotice<20905, RelationState>;

// The same for words.
template <uint16_t Number>
struct RelationWords
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{4}, Role, As::LastName(New, RelationRecord::SignatureUnits)); }

    uint32_t Role = 0;
    std::u16string New{};
};
using RelationSignature = RelationWords<20906>;
using RelationGuild = RelationWords<20914>;
using RelationTeam = RelationWords<20915>;

struct RelationFriendliness
{
    static constexpr uint16_t Identifier = 20907;
    void Pass(auto& fields) { fields(Unused{4}, Role, Kind, Unused{3}, New); }

    uint32_t Role = 0;
    RelationKind Kind{};
    uint32_t New = 0;
};

// Where a foe was seen.
struct RelationPlace
{
    static constexpr uint16_t Identifier = 20909;
    void Pass(auto& fields) { fields(Unused{4}, Role, Place.x, Place.y); }

    uint32_t Role = 0;
    glm::u16vec2 Place{};
};

struct SetRelationStateRequest
{
    static constexpr uint16_t Identifier = 20905;
    void Pass(auto& fields) { fields(As::OwnRole(Role), Unused{4}, As::Between(New, 0, 3), Unused{3}); }

    uint32_t Role = 0;
    RelationState New{};
};

struct SetSignatureRequest
{
    static constexpr uint16_t Identifier = 20906;
    void Pass(auto& fields) { fields(As::OwnRole(Role), Unused{4}, As::Text(New, RelationRecord::SignatureUnits)); }

    uint32_t Role = 0;
    std::u16string New{};
};

// Somebody wants another one on one of his lists.
struct RelationRequest
{
    static constexpr uint16_t Identifier = 20910;
    void Pass(auto& fields)
    {
        fields(As::Name(Asker), As::Name(Asked), As::Between(Kind, 0, 3), Unused{3}, As::OwnRole(AskerRole));
    }

    std::u16string Asker{}, Asked{};
    RelationKind Kind{};
    uint32_t AskerRole = 0;
};

// What became of it.
struct RelationAnswer
{
    static constexpr uint16_t Identifier = 20911;
    enum class Result : uint8_t
    {
        Accepted = 1,
        Refused,
        TargetOffline, // from here on, the server says it
        IsListed,
        IsBlocked,
        IsFoe,
        HasBlockedPlayer,
        IsFoeOfPlayer,
        OwnListFull,
        OtherListFull
    };
    void Pass(auto& fields)
    {
        fields(As::Name(Asker), As::Name(Asked), As::Between(Kind, 0, 3), Unused{3}, As::OtherRole(AskerRole),
               As::OneOf(Given, {1, 2}), Unused{3});
    }

    std::u16string Asker{}, Asked{};
    RelationKind Kind{};
    uint32_t AskerRole = 0;
    Result Given = Result::Accepted;
};

// Somebody leaves a list, by the player's wish, which comes back as the notice.
struct RelationRemoval
{
    static constexpr uint16_t Identifier = 20912;
    void Pass(auto& fields) { fields(As::OwnRole(Owner), As::OtherRole(Role), As::Between(Kind, 0, 3), Unused{3}); }

    uint32_t Owner = 0, Role = 0;
    RelationKind Kind{};
};
