#include "practice/server/RequestKinds.h"

#include "records/TeamRecords.h"
#include "records/WorldRecords.h"

template <typename... Kinds>
static std::map<uint16_t, RequestCheck> List()
{
    return {{Kinds::Identifier, RequestInspection::FindFaults<Kinds>}...};
}

const std::map<uint16_t, RequestCheck> RequestChecks = List<
    // The world
    LineEntryAnswer, MapReadyRequest,
    // Teams
    CreateTeamRequest, RenameTeamRequest, LeaveTeamRequest, TransferLeaderRequest, KickMemberRequest, CommonModeRequest,
    PickModeRequest, TeamApplication, ApplicantAnswerRequest, TeamInvitation, ForgetApplicantsRequest, FollowRequest,
    FollowAnswer, StopFollowingRequest>();
