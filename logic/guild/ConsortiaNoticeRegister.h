#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"

#include <string>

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

// Somebody waits for the player's word.
struct ConsortiaNotice
{
    enum class Kind : uint8_t // in the order of their texts, "COE_" with that number
    {
        Application,      // of somebody who would like to join the player's guild
        Invitation,       // into a guild
        UnionApplication, // of a guild that would like to join the player's alliance
        UnionInvitation,  // into an alliance
        NameGuild,        // an NPC, who founds it then
        NameUnion
    };
    Kind What;
    uint32_t Asker;        // the role of who asks, or the NPC
    uint32_t Id = 0;       // of that guild or alliance
    std::u16string Name{}; // of whom or what the text speaks
};

class IConsortiaNoticeEvent : public virtual ListenerBase
{
public:
    // Whatever there is to know of guilds, alliances, members and buildings.
    virtual void OnConsortiaDataChanged() {}
    // Of the player's own wish. The name is that of whom or what it was about.
    virtual void OnConsortiaResult(ConsortiaResult, const std::u16string& /*name*/) {}
    virtual void OnConsortiaNotice(const ConsortiaNotice&) {}
    // What has happened in the player's guild, in words.
    virtual void OnConsortiaNews(const std::u16string&) {}

protected:
    ~IConsortiaNoticeEvent() = default;
};

// Through which the windows hear of guilds.
class ConsortiaNoticeRegister final : public Singleton<ConsortiaNoticeRegister>
{
public:
    void AddListener(IConsortiaNoticeEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IConsortiaNoticeEvent* listener) { Listeners.Remove(listener); }

    void NotifyDataChanged();
    void NotifyResult(ConsortiaResult result, const std::u16string& name = {});
    void NotifyNotice(const ConsortiaNotice& notice);
    void NotifyNews(const std::u16string& news);

private:
    Register<IConsortiaNoticeEvent> Listeners;
};

// For a wish that has been checked: whoever cannot do it reads why. True when nothing is in its way.
inline bool IsPossible(ConsortiaResult checked, ConsortiaResult success, const std::u16string& name = {})
{
    if (checked != success)
    {
        ConsortiaNoticeRegister::Instance().NotifyResult(checked, name);
    }
    return checked == success;
}
