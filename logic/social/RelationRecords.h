#pragma once

#include "records/ReadName.h"
#include "records/RoleRecord.h"

#include <algorithm>
#include <glm/ext/vector_uint2_sized.hpp>
#include <optional>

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

// What comes later than he does, or never.
struct RelationDetails
{
    std::u16string GuildName, TeamName;
    std::optional<glm::u16vec2> Place; // where a foe was seen
    bool IsUnread = false;             // he has said something that the player has not looked at
};

// Somebody on one of the lists, by his role: he keeps that on all maps and lines.
struct Relation : RelationDetails
{
    Relation() = default;
    explicit Relation(ByteReader& reader);
    static constexpr size_t NameUnits = 32, SignatureUnits = 50; // in all records
    bool IsOnline() const { return Line != 0; }

    uint32_t Role = 0;
    RelationKind Kind{};
    std::u16string Name;
    uint8_t Level = 0;
    RoleLook Look;
    RelationState State{};
    std::u16string Signature;
    uint32_t Friendliness = 0;
    uint8_t Line = 0; // 0: he is away
    uint16_t Map = 0;
};

// All lists, with the state and the words that the player himself has chosen.
struct RelationList
{
    static constexpr uint16_t Identifier = 20900;
    explicit RelationList(ByteReader& reader);
    RelationState OwnState;
    std::u16string OwnSignature;
    std::vector<Relation> Relations;
};

// A role, and one thing about him that has changed.
template <uint16_t Number, typename Value>
struct RelationNotice
{
    static constexpr uint16_t Identifier = Number;
    explicit RelationNotice(ByteReader& reader)
    {
        reader.Skip(8);
        Role = reader.Read<uint32_t>();
        New = reader.Read<Value>();
    }
    uint32_t Role;
    Value New;
};
using RelationLineNotice = RelationNotice<20902, uint8_t>;
using RelationLevelNotice = RelationNotice<20903, uint8_t>;
using RelationMapNotice = RelationNotice<20904, uint16_t>;
using RelationStateNotice = RelationNotice<20905, RelationState>;
using RelationRemoval = RelationNotice<20912, RelationKind>;

// The same for words.
template <uint16_t Number>
struct RelationWords
{
    static constexpr uint16_t Identifier = Number;
    explicit RelationWords(ByteReader& reader)
    {
        reader.Skip(8);
        Role = reader.Read<uint32_t>();
        New = ReadName(reader, std::min(reader.Left() / sizeof(char16_t), Relation::SignatureUnits));
    }
    uint32_t Role;
    std::u16string New;
};
using RelationSignature = RelationWords<20906>;
using RelationGuild = RelationWords<20914>;
using RelationTeam = RelationWords<20915>;

struct RelationFriendliness
{
    static constexpr uint16_t Identifier = 20907;
    explicit RelationFriendliness(ByteReader& reader);
    uint32_t Role;
    RelationKind Kind;
    uint32_t New;
};

struct RelationPlace
{
    static constexpr uint16_t Identifier = 20909;
    explicit RelationPlace(ByteReader& reader);
    uint32_t Role;
    glm::u16vec2 Place;
};

// Somebody wants the player on one of his lists.
struct RelationRequest
{
    static constexpr uint16_t Identifier = 20910;
    explicit RelationRequest(ByteReader& reader);
    std::u16string Asker, Asked;
    RelationKind Kind;
    uint32_t AskerRole;
};

// What became of the player's own wish.
struct RelationAnswer
{
    static constexpr uint16_t Identifier = 20911;
    enum class Result : uint8_t
    {
        Accepted = 1,
        Refused,
        TargetOffline,
        IsListed,
        IsBlocked,
        IsFoe,
        HasBlockedPlayer,
        IsFoeOfPlayer,
        OwnListFull,
        OtherListFull
    };
    explicit RelationAnswer(ByteReader& reader);
    std::u16string Asked;
    RelationKind Kind;
    Result Given;
};

struct RelationAddition
{
    static constexpr uint16_t Identifier = 20913;
    explicit RelationAddition(ByteReader& reader)
    {
        reader.Skip(8);
        New = Relation(reader);
    }
    Relation New;
};
