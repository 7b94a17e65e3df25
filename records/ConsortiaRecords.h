#pragma once

#include "records/ResourceSet.h"
#include "records/RoleRecord.h"

#include <vector>

namespace As
{
// What players have written, in several lines and after its length in bytes. A bar would begin a colour or a link
// there, too: when it is read, it has none.
struct Lines
{
    void Read(ByteReader& bytes) const;
    void Write(ByteWriter& bytes) const;

    std::u16string& Value;
};

// A number that has less room in the record.
template <typename Field, typename Number>
struct NarrowField
{
    void Read(ByteReader& bytes) const { Value = Number(bytes.Read<Field>()); }
    void Write(ByteWriter& bytes) const { bytes.Write(Field(Value)); }

    Number& Value;
};
template <typename Field, typename Number>
NarrowField<Field, Number> Narrow(Number& value)
{
    return {value};
}
}

// What becomes of a wish about guilds and alliances: the game's own check finds the first ones of each group, and the
// server says others. The player reads the text "CR_" with that number.
enum class ConsortiaResult : uint8_t
{
    Founded = 0,
    LevelTooLow,
    FoundingItemMissing,
    FounderHasGuild,
    NameHasLines,
    NameForbidden,
    NameTaken,

    Invited = 20,
    InviterHasNoGuild,
    NobodyThere,
    GuildIsFull,
    MayNotInvite = 25,
    InvitationRefused,

    Applied = 40,
    ApplicantHasGuild,
    AppliedToFullGuild,
    ApplicationRefused = 44,

    UnionFounded = 50,
    UnionNeedsGuild,
    MayNotFoundUnion,
    EmbassyCannotFound,
    UnionItemMissing,
    FounderHasUnion,
    UnionNameHasLines,
    UnionNameForbidden,
    UnionNameTaken,

    GuildInvited = 70,
    HasNoUnion,
    DoesNotLeadUnion,
    GuildHasUnion,
    UnionIsFull,
    GuildInvitationRefused = 76,

    AppliedToUnion = 90,
    MayNotApplyToUnion,
    ApplicantHasUnion = 94,
    EmbassyCannotJoin,
    UnionApplicationRefused,

    UpgradeOrdered = 100,
    MayNotUpgrade,
    HighestLevel,
    UpgradeNeedsBuilding,
    UpgradeTooDear,
    NoPlaceToUpgrade,
    UpgradeItemMissing,
    IsUpgrading,

    BuildOrdered = 110,
    MayNotBuild,
    NeedsBuilding,
    TooDear,
    NoPlaceToBuild,
    BuildingItemMissing,
    NoMoreOfKind,
    BuilderHasNoGuild,

    Hurried = 120,
    HurryItemsMissing = 122,
    OrderCancelled = 130,
    MayNotCancel,
    PlaceOpened = 140,
    PlaceItemsMissing = 142,
    PlaceIsOpen,

    Written = 160,
    MayNotWrite,
    TextForbidden = 163,
    TextTooLong,

    ChairmanChanged = 170,
    MayNotChangeChairman,
    IsChairman,

    DutyChanged = 180,
    MayNotChangeDuty,
    ChairmanKeepsDuty,
    HasThatDuty,

    Left = 190,
    MayNotKick,
    ChairmanMustStay,
    CannotKickSelf,
    UnionMemberMustStay = 195,

    LeftUnion = 200,
    MayNotLeaveUnion,
    IsInNoUnion,
    UnionLeaderMustStay
};

// What somebody is in his guild.
enum class ConsortiaDuty : uint8_t
{
    None,
    Member,
    ViceChairman,
    Chairman
};

// A guild, as its list describes it. Ids of 0 are none.
struct ConsortiaRecord
{
    void Pass(auto& fields)
    {
        fields(Id, As::Name(Name), Union, As::Name(UnionName), As::Name(ChairmanName), Level,
               As::Narrow<uint8_t>(MemberCount), As::Narrow<uint8_t>(SeniorCount), Values, Resources);
    }

    uint32_t Id = 0;
    std::u16string Name{}, ChairmanName{};
    uint32_t Union = 0;
    std::u16string UnionName{};
    uint8_t Level = 0;
    uint32_t MemberCount = 0, SeniorCount = 0;
    std::array<uint32_t, 5> Values{}; // merit, honour, deeds, gifts and fame
    ResourceSet Resources{};
};

// One of the player's own guild.
struct ConsortiaMember : RoleRecord
{
    void Pass(auto& fields)
    {
        fields(Role, As::Name(Name), Level, Look.Job, Look.Race, Duty, As::Narrow<uint8_t>(Title), Gifts, Merit, Tasks,
               MostTasks, Unused{4}, IsPresent);
    }
    bool IsSenior() const { return Title >= 11; }

    uint32_t Role = 0;
    ConsortiaDuty Duty{};
    uint32_t Title = 0;
    uint32_t Gifts = 0, Merit = 0, Tasks = 0, MostTasks = 0;
    bool IsPresent = false;
};

// The player asks for news of a guild.
struct ConsortiaRequest
{
    static constexpr uint16_t Identifier = 24600;
    void Pass(auto& fields) { fields(As::Guild(Guild)); }

    uint32_t Guild = 0;
};

struct ConsortiaList
{
    static constexpr uint16_t Identifier = 24601;
    void Pass(auto& fields) { fields(As::Count<uint32_t>(Entries), Unused{1}, Entries); }

    std::vector<ConsortiaRecord> Entries{};
};

// What a player is in which guild.
struct PlayerConsortiaInfo
{
    static constexpr uint16_t Identifier = 24604;
    void Pass(auto& fields) { fields(Role, Guild, Duty, Title); }

    uint32_t Role = 0, Guild = 0;
    ConsortiaDuty Duty{};
    uint8_t Title = 1;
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
    void Pass(auto& fields) { fields(Id, As::OwnRole(Writer), As::Between(What, 0, 2), As::Lines{Text}); }

    uint32_t Id = 0; // of the guild or alliance
    uint32_t Writer = 0;
    Kind What{};
    std::u16string Text{};
};
struct WriteWordsRequest : ConsortiaWords
{
    void Pass(auto& fields)
    {
        ConsortiaWords::Pass(fields);
        fields(Unused{1});
    }
};

struct ConsortiaMemberList
{
    static constexpr uint16_t Identifier = 24607;
    void Pass(auto& fields) { fields(Guild, As::Count<uint32_t>(Entries), Unused{1}, Entries); }

    uint32_t Guild = 0;
    std::vector<ConsortiaMember> Entries{};
};

// One thing about a member is another one now.
struct ConsortiaMemberChange
{
    static constexpr uint16_t Identifier = 24608;
    enum class What : uint8_t
    {
        Level,
        Job,
        Race,
        Duty,
        Title,
        Gifts,
        Merit,
        Tasks,
        IsPresent = 9
    };
    void Pass(auto& fields) { fields(Guild, Role, Field, Unused{3}, New); }

    uint32_t Guild = 0, Role = 0;
    What Field{};
    uint32_t New = 0;
};

// The rest are wishes of a member, who may be the player, and come back as notices once they are fulfilled.

// He leaves, or sends another one away.
struct ConsortiaMemberLeft
{
    static constexpr uint16_t Identifier = 24612;
    void Pass(auto& fields) { fields(As::Guild(Guild), As::OwnRole(By), As::OtherRole(Role)); }

    uint32_t Guild = 0, By = 0, Role = 0;
};

struct ConsortiaChairmanChange
{
    static constexpr uint16_t Identifier = 24614;
    void Pass(auto& fields) { fields(As::Guild(Guild), As::OwnRole(Before), As::OtherRole(New), As::Name(Name)); }

    uint32_t Guild = 0, Before = 0, New = 0;
    std::u16string Name{}; // in the notice
};

struct ConsortiaDutyChange
{
    static constexpr uint16_t Identifier = 24615;
    void Pass(auto& fields)
    {
        fields(As::Guild(Guild), As::OwnRole(By), As::OtherRole(Role), As::Between(New, 1, 3), Unused{3});
    }

    uint32_t Guild = 0, By = 0, Role = 0;
    ConsortiaDuty New{};
};

// A guild or an alliance is founded, or not. The thing that it takes is free again then.
template <uint16_t Number>
struct FoundingRecord
{
    static constexpr uint16_t Identifier = Number;
    static constexpr int16_t NoSlot = -1;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(Founder), As::Npc(Npc), As::Slot(Slot, {uint64_t(NoSlot)}), As::OneOf(Given, {0}), Unused{1},
               As::Name(Name));
    }

    uint32_t Founder = 0, Npc = 0;
    int16_t Slot = NoSlot;
    ConsortiaResult Given{};
    std::u16string Name{};
};
using ConsortiaFounding = FoundingRecord<24618>;

// A member invites somebody. It comes back with the result, and reaches the other one.
struct ConsortiaInvitation
{
    static constexpr uint16_t Identifier = 24619;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(Inviter), As::Name(Name), As::Guild(Guild), As::OneOf(Given, {0}), Unused{3});
    }

    uint32_t Inviter = 0;
    std::u16string Name{}; // of whom he invites
    uint32_t Guild = 0;
    ConsortiaResult Given{};
};

struct ConsortiaInvitationAnswer
{
    static constexpr uint16_t Identifier = 24620;
    void Pass(auto& fields)
    {
        fields(As::OtherRole(Inviter), As::OwnRole(Invited), As::Name(Name), As::Guild(Guild),
               As::OneOf(Given, {uint64_t(ConsortiaResult::Invited), uint64_t(ConsortiaResult::InvitationRefused)}),
               Unused{3});
    }

    uint32_t Inviter = 0, Invited = 0;
    std::u16string Name{}; // of whom he has invited, in the notice
    uint32_t Guild = 0;
    ConsortiaResult Given{};
};

// The same for somebody who would like to join.
struct ConsortiaApplication
{
    static constexpr uint16_t Identifier = 24621;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(Applicant), As::Name(Name), As::Guild(Guild), As::OneOf(Given, {0}), Unused{3});
    }

    uint32_t Applicant = 0;
    std::u16string Name{};
    uint32_t Guild = 0;
    ConsortiaResult Given{};
};

struct ConsortiaApplicationAnswer
{
    static constexpr uint16_t Identifier = 24622;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(By), As::Name(Name), As::OtherRole(Applicant), As::Guild(Guild),
               As::OneOf(Given, {uint64_t(ConsortiaResult::Applied), uint64_t(ConsortiaResult::ApplicationRefused)}),
               Unused{3});
    }

    uint32_t By = 0; // a member of that name
    std::u16string Name{};
    uint32_t Applicant = 0, Guild = 0;
    ConsortiaResult Given{};
};

struct ConsortiaValues
{
    static constexpr uint16_t Identifier = 24637;
    void Pass(auto& fields) { fields(Guild, New); }

    uint32_t Guild = 0;
    std::array<uint32_t, 5> New{};
};

struct ConsortiaResources
{
    static constexpr uint16_t Identifier = 24638;
    void Pass(auto& fields) { fields(Guild, New); }

    uint32_t Guild = 0;
    ResourceSet New{};
};

struct ConsortiaEnded
{
    static constexpr uint16_t Identifier = 24639;
    void Pass(auto& fields) { fields(Guild); }

    uint32_t Guild = 0;
};
