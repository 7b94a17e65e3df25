#pragma once

#include "records/ConsortiaRecords.h"

enum class ConsortiaAction
{
    InviteMember,
    AnswerApplication,
    KickMember,
    WriteNotice, // for the members
    Build,       // also upgrades and cancelled orders
    WriteDeclaration,
    ChangeDuty,
    ChangeChairman,
    ChooseOwner, // of a building
    FoundUnion,
    JoinUnion,
    LeaveUnion,
    LeadUnion, // if it is that of his guild
    WriteUnionNotice,
};

// The lowest duty in the guild that allows an action.
constexpr ConsortiaDuty GetLeastDuty(ConsortiaAction action)
{
    using enum ConsortiaAction;
    switch (action)
    {
    case InviteMember:
    case AnswerApplication:
    case KickMember:
    case WriteNotice:
    case Build: return ConsortiaDuty::ViceChairman;
    case WriteDeclaration:
    case ChangeDuty:
    case ChangeChairman:
    case ChooseOwner:
    case FoundUnion:
    case JoinUnion:
    case LeaveUnion:
    case LeadUnion:
    case WriteUnionNotice: return ConsortiaDuty::Chairman;
    }
    return ConsortiaDuty::Chairman;
}
