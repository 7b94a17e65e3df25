/*
 * Finds the check for a request by its identifier and runs it. The table is built from a list of
 * record types, and each entry points to RequestInspection::FindFaults made for that type, so the
 * fields to check come from the record's own Pass and are not repeated here. The entries are plain
 * functions without state: a call builds a fresh inspection, and nothing is carried from one
 * request to the next. A request whose identifier is not in the table is refused without a look at
 * its content.
 */
#include "practice/server/RequestKinds.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "records/ActivityRecords.h"
#include "records/ArtifactRecords.h"
#include "records/AuctionRecords.h"
#include "records/AutomationRecords.h"
#include "records/BuildingRecords.h"
#include "records/ChatRecord.h"
#include "records/ContainerRecords.h"
#include "records/DeathRecords.h"
#include "records/DropRecords.h"
#include "records/GoodsRecords.h"
#include "records/GuideRecords.h"
#include "records/MoneyRecords.h"
#include "records/MountRecords.h"
#include "records/ObjectRecords.h"
#include "records/PetRecords.h"
#include "records/PKRecords.h"
#include "records/PropertyRecords.h"
#include "records/QuestRecords.h"
#include "records/RelationRecords.h"
#include "records/RepetitionRecords.h"
#include "records/ServiceRecords.h"
#include "records/SessionRecords.h"
#include "records/ShortcutRecords.h"
#include "records/SkillRecords.h"
#include "records/StallRecords.h"
#include "records/StatusRecords.h"
#include "records/TalkRecords.h"
#include "records/TeamRecords.h"
#include "records/ThingUseRecords.h"
#include "records/TradeRecords.h"
#include "records/UnionRecords.h"
#include "records/WorldRecords.h"

#include <map>

namespace
{
using RequestCheck = std::vector<std::string> (*)(const NetMessage& request, const KnownIds& isKnown);

// Makes the table from types alone. A type in the list needs an Identifier that can be used
// without an object, a default constructor and a Pass that accepts an inspection, because
// FindFaults makes an empty record and lets it list its fields. If one of these is missing, the
// program does not compile.
template <typename... Kinds>
std::map<uint16_t, RequestCheck> List()
{
    // The pack unfolds into one pair for each type. Identifiers must differ: a map keeps the first
    // pair with a key and drops later ones silently, so the second record would be checked by the
    // fields of the first. Apart from that, the order of the types does not matter.
    return {{Kinds::Identifier, RequestInspection::FindFaults<Kinds>}...};
}

// All records that games send. A new one joins here.
const std::map<uint16_t, RequestCheck> Checks = List<
    // The way into the world, and what keeps the player there
    LoginRequest, LineChoice, GameServerAnswer, GameServerLogin, CreateRoleRequest, DeleteRoleRequest,
    EnterWorldRequest, KeepAlive, LineListRequest, LineChangeRequest, LineLogin,
    // The world
    LineEntryAnswer, MapReadyRequest,
    // Trade
    TradeRequest, TradeReply, CancelTradeRequest, LockTradeRequest, ConfirmTradeRequest, OfferThingRequest,
    TakeThingBackRequest, OfferMoneyRequest, OfferPetRequest, TakePetBackRequest,
    // Stalls
    OpenStallRequest, CloseStallRequest, PutIntoStallRequest, TakeFromStallRequest, StallPriceRequest,
    RenameStallRequest, BuyFromStallRequest, VisitStallRequest,
    // Shops, malls and the auction
    ShopGoodsRequest, ShopVersionRequest, ShopBuyRequest, ShopSellRequest, BuyBackRequest, MallVersionRequest,
    MallGoodsRequest, MallBuyRequest, ConversionRequest, AuctionSaleRequest, AuctionBuyRequest, AuctionStopRequest,
    RetrieveLotRequest, CollectMoneyRequest, AuctionSearchRequest, AuctionPageRequest,
    // Quests and guides
    TalkRequest, MenuRequest, QuestOfferRequest, AcceptQuestRequest, SubmitQuestRequest, GiveUpQuestRequest,
    QuestListRequest, QuestTalk, GuideStepRequest, RookieGiftRequest, BeginDoubleExpRequest, StopDoubleExpRequest,
    ActivityRequest, DigRequest,
    // Things, and what is done with them
    DestroyRequest, MoveRequest, ExchangeRequest, SplitRequest, MergeRequest, TidyRequest, TransferRequest,
    MoveMoneyRequest, UseRequest, EquipRequest, OpenBoxRequest, BoxText, PickRequest, ShortcutNotice,
    // Work on them
    StrengthenRequest, RaiseLimitRequest, ImportEnergyRequest, ExportEnergyRequest, SetGemRequest, RemoveGemRequest,
    DrillRequest, RenewSoulRequest, ExtendGemRequest, BlendRequest, AppraiseRequest, ReelRequest, MendRequest,
    MendAllRequest, ReadMapRequest, EnlargeRequest, UseSackRequest, MapChangeBegun, MapChangeEnded, PrologueEnded,
    WalkReport, RevivalRequest, LevelUpRequest, UseSkillRequest, BreakChantRequest, LearnSkillRequest,
    SpecialSkillRequest, CancelStatusRequest, PKModeRequest, ChatMessage, ChatFilterRequest, ChatLinksRequest,
    SetRelationStateRequest, SetSignatureRequest, RelationRequest, RelationAnswer, RelationRemoval, ConsortiaRequest,
    WriteWordsRequest, ConsortiaMemberLeft, ConsortiaChairmanChange, ConsortiaDutyChange, ConsortiaFounding,
    ConsortiaInvitation, ConsortiaInvitationAnswer, ConsortiaApplication, ConsortiaApplicationAnswer, ShrineOwnerChange,
    ShrineStepDown, ShrineCandidatesRequest, ShrineRenewalRequest, UpgradeOrder, BuildOrder, HurryOrder,
    OrderCancellation, SiteOrder, UnionRequest, UnionGuildLeft, UnionFounding, UnionApplication, UnionApplicationAnswer,
    UnionInvitation, UnionInvitationAnswer,
    // Teams
    CreateTeamRequest, RenameTeamRequest, LeaveTeamRequest, TransferLeaderRequest, KickMemberRequest, CommonModeRequest,
    PickModeRequest, TeamApplication, ApplicantAnswerRequest, TeamInvitation, ForgetApplicantsRequest, FollowRequest,
    FollowAnswer, StopFollowingRequest,
    // Pets
    CatchPetRequest, HatchPetRequest, ReleasePetRequest, CallPetOutRequest, DismissPetRequest, AssignPetPointsRequest,
    RenamePetRequest, BeginPetActivityRequest, EndPetActivityRequest, FeedPetRequest, TeachPetRequest,
    LockPetSkillRequest, PetSkillRequest, RefinePetRequest,
    // Mounts, automation and instances
    StrengthenMountRequest, EquipMountRequest, AbandonMountRequest, AutoFightState, AutoFightOptions,
    BattleHelpSettings, BattleHelpServiceRequest, RepetitionRequest,
    // The artifact
    InlaySoulRequest, RemoveSoulRequest, RaiseHoleRequest>();
}

// The table is filled while the static objects of this file are set up, so this must not be called
// from the set-up of static objects elsewhere, which may run earlier. An empty isKnown is allowed
// and goes on to the inspection, which then accepts ids without asking.
std::vector<std::string> FindFaults(const NetMessage& request, const KnownIds& isKnown)
{
    const RequestCheck* check = FindMapValue(Checks, request.GetIdentifier());
    // An unknown request gives one fault and not an empty list, since an empty list means that
    // nothing is wrong. The vector is spelled out because a bare list in braces cannot be a branch
    // of the conditional operator.
    return check ? (*check)(request, isKnown) : std::vector<std::string>{"no game sends it"};
}
