#pragma once

#include "logic/guild/Consortia.h"
#include "logic/guild/ConsortiaNoticeRegister.h"
#include "records/ReadList.h"
#include "records/ReadName.h"

// Of guilds, or of alliances.
template <uint16_t Number, typename Entry>
struct ConsortiaEntries
{
    static constexpr uint16_t Identifier = Number;
    explicit ConsortiaEntries(ByteReader& reader)
    {
        reader.Skip(4);
        const auto count = reader.Read<uint32_t>();
        reader.Skip(1);
        Entries = ReadList<Entry>(reader, count);
    }
    std::vector<Entry> Entries;
};
using ConsortiaList = ConsortiaEntries<24601, Consortia>;

// What a player is in which guild.
struct PlayerConsortiaInfo
{
    static constexpr uint16_t Identifier = 24604;
    explicit PlayerConsortiaInfo(ByteReader& reader);
    uint32_t Role, Guild;
    std::u16string GuildName{}; // once it is known
};

// Words that a guild or an alliance has written.
struct ConsortiaWords
{
    static constexpr uint16_t Identifier = 24605;
    static constexpr size_t MostText = 999;
    enum class Kind : uint8_t
    {
        Notice, // for the members
        Declaration,
        UnionNotice
    };
    explicit ConsortiaWords(ByteReader& reader);
    uint32_t Id; // of the guild or alliance
    Kind What;
    std::u16string Text;
};
// Those that the player has written, for one of them.
void SendConsortiaWords(uint32_t id, ConsortiaWords::Kind kind, const std::u16string& text);

struct ConsortiaMemberList
{
    static constexpr uint16_t Identifier = 24607;
    explicit ConsortiaMemberList(ByteReader& reader)
    {
        reader.Skip(4);
        Guild = reader.Read<uint32_t>();
        const auto count = reader.Read<uint32_t>();
        reader.Skip(1);
        Entries = ReadList<ConsortiaMember>(reader, count);
    }
    uint32_t Guild;
    std::vector<ConsortiaMember> Entries;
};

// One thing about a member is another one now.
struct ConsortiaMemberChange
{
    static constexpr uint16_t Identifier = 24608;
    explicit ConsortiaMemberChange(ByteReader& reader);
    void ApplyTo(ConsortiaMember& member) const;
    uint32_t Guild, Role;
    uint8_t Field;
    uint32_t New;
};

struct ConsortiaMemberLeft
{
    static constexpr uint16_t Identifier = 24612;
    explicit ConsortiaMemberLeft(ByteReader& reader);
    uint32_t Guild, Role;
};

struct ConsortiaChairmanChange
{
    static constexpr uint16_t Identifier = 24614;
    explicit ConsortiaChairmanChange(ByteReader& reader);
    uint32_t Guild, Before, New;
    std::u16string Name;
};

struct ConsortiaDutyChange
{
    static constexpr uint16_t Identifier = 24615;
    explicit ConsortiaDutyChange(ByteReader& reader);
    uint32_t Guild, Role;
    ConsortiaDuty New;
};

// A guild or an alliance is founded, or not. The thing that it takes is free again.
template <uint16_t Number>
struct ConsortiaFounded
{
    static constexpr uint16_t Identifier = Number;
    explicit ConsortiaFounded(ByteReader& reader)
    {
        reader.Skip(4);
        Founder = reader.Read<uint32_t>();
        reader.Skip(4);
        Slot = reader.Read<int16_t>();
        Given = reader.Read<ConsortiaResult>();
        reader.Skip(1);
        Name = ReadName(reader, Consortia::NameUnits);
    }
    uint32_t Founder;
    int16_t Slot;
    ConsortiaResult Given;
    std::u16string Name;
};

// The player invites somebody, or is invited.
struct ConsortiaInvitation
{
    static constexpr uint16_t Identifier = 24619;
    explicit ConsortiaInvitation(ByteReader& reader);
    uint32_t Inviter, Guild;
    std::u16string Name;   // of whom he invites
    ConsortiaResult Given; // when it is the player's own
};

struct ConsortiaInvitationAnswer
{
    static constexpr uint16_t Identifier = 24620;
    explicit ConsortiaInvitationAnswer(ByteReader& reader);
    std::u16string Name; // of whom somebody has invited
    ConsortiaResult Given;
};

// The player would like to join a guild, or somebody his.
struct ConsortiaApplication
{
    static constexpr uint16_t Identifier = 24621;
    explicit ConsortiaApplication(ByteReader& reader);
    uint32_t Applicant, Guild;
    std::u16string Name;
    ConsortiaResult Given; // when it is the player's own
};

struct ConsortiaApplicationAnswer
{
    static constexpr uint16_t Identifier = 24622;
    explicit ConsortiaApplicationAnswer(ByteReader& reader);
    uint32_t Applicant, Guild;
    ConsortiaResult Given;
};

struct ConsortiaValues
{
    static constexpr uint16_t Identifier = 24637;
    explicit ConsortiaValues(ByteReader& reader)
    {
        reader.Skip(4);
        Guild = reader.Read<uint32_t>();
        reader.ReadInto(std::span<uint32_t>(New));
    }
    uint32_t Guild;
    std::array<uint32_t, 5> New{};
};

struct ConsortiaResources
{
    static constexpr uint16_t Identifier = 24638;
    explicit ConsortiaResources(ByteReader& reader)
    {
        reader.Skip(4);
        Guild = reader.Read<uint32_t>();
        reader.ReadInto(std::span<uint32_t>(New));
    }
    uint32_t Guild;
    ResourceSet New{};
};

struct ConsortiaEnded
{
    static constexpr uint16_t Identifier = 24639;
    explicit ConsortiaEnded(ByteReader& reader)
    {
        reader.Skip(4);
        Guild = reader.Read<uint32_t>();
    }
    uint32_t Guild;
};
