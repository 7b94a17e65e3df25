/*
 * Turns the server's records about drops into objects on the ground, and the player's wish for
 * them into requests. OnDrop makes each thing through Show, and OnRelease lights it later if it
 * was not his to take at first. WalkToPickUp and PickUp lead into Wanted, whose first entry is the
 * one asked for; SlowTick removes it when Patience runs out, and AskForNext goes on to the next.
 * Answers do not move that queue: OnPicked only tells the player and the listeners.
 */
#include "logic/drop/CDropManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Color.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/activity/AddictionSystem.h"
#include "logic/drop/DropConfig.h"
#include "logic/drop/DropMode.h"
#include "logic/team/TeamLogic.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/deportment/WalkCloseState.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/FloatText.h"
#include "logic/world/object/GameObjectManager.h"
#include "records/PropertyRecords.h"
#include "Show/object/HVObject.h"

// Of the player, or somebody of his team.
static std::u16string GetMateName(uint32_t object)
{
    const TeamMember* mate = TeamLogic::Instance().FindMemberInView(object);
    // An empty name means a stranger, and TellPicked chooses its text by that.
    return object == GetMainPlayer().GetId() ? GetMainPlayer().GetName() : mate ? mate->Name : u"";
}

// Where a team shares what it finds, it hears who has got it.
static void TellPicked(const PickAnswer& answer)
{
    const ThingHead* head = GetHead(answer.Thing);
    const std::u16string thing = ThingAttributeManager::Instance().GetThingName(head ? head->Id : 0);
    const std::u16string picker = GetMateName(answer.Picker), receiver = GetMateName(answer.Receiver);
    const TeamLogic& team = TeamLogic::Instance();
    // A team that shares by rule hears both names, and needs both to be known. Else the player's
    // own gain is told without a name, a mate's with it, and a stranger's not at all.
    if (team.HasTeam() && team.GetTeamInfo().Pick != TeamPick::Free && !picker.empty() && !receiver.empty())
    {
        TellPlayer("PickDrop", {{u"{%PickPlayer}", picker}, {u"{%Owner}", receiver}, {u"{%ThingName}", thing}});
    }
    else if (answer.Receiver == GetMainPlayer().GetId())
    {
        TellPlayer("PickDropSelf", {{u"{%ThingName}", thing}});
    }
    else if (!receiver.empty())
    {
        TellPlayer("PickDropFree", {{u"{%PickPlayer}", receiver}, {u"{%ThingName}", thing}});
    }
}

void CDropManager::SetUp()
{
    DropConfig::Instance(); // read now, and not in the middle of a fight
    DropMode::Instance();
    Receive(&CDropManager::OnDrop);
    Receive(&CDropManager::OnRelease);
    Receive(&CDropManager::OnPicked);
    Receive(&CDropManager::OnExperience);
    TargetGameObjectManager::Instance().AddListener(this);
}

void CDropManager::OnDrop(const DropNotice& notice)
{
    if (AddictionSystem::Instance().GetPlayInfo() >= PlayStage::Tired)
    {
        return; // nothing of it is for him
    }
    // Kept as a reference, not a pointer: Show adds objects, listeners may end others meanwhile,
    // and each thing looks the dropper up anew.
    const ObjectRef dropper(GameObjectManager::Instance().FindObject(notice.Dropper));
    if (!notice.Things.empty())
    {
        EffectManager::Instance().CreateEffect({DropConfig::Instance().GetDropEffectFile(), EffectKind::Follow},
                                               {notice.Dropper});
    }
    for (const DroppedThing& thing : notice.Things)
    {
        Show(thing, dropper, notice.CanPick);
    }
}

void CDropManager::Show(const DroppedThing& thing, const ObjectRef& dropper, bool canPick)
{
    auto* drop = GameObjectManager::Instance().Obtain<DropObject>(thing.Id);
    if (!drop)
    {
        return;
    }
    const ObjectRef added(drop);
    // Name and place must be there before Add, whose listeners may look at them or even end the
    // object; after Add only the reference tells whether drop still lives.
    drop->Arrive(thing);
    GameObjectManager::Instance().Add(*drop);
    if (!added.Find())
    {
        return; // a listener has ended it
    }
    if (const GameObject* from = dropper.Find())
    {
        // Without a model it flies from the dropper's own position; without a dropper it simply
        // lies at its place.
        const float height = from->GetModel() ? from->GetModel()->GetBodyHeight() : 0;
        drop->TossTo(from->GetPosition() + glm::vec3(0, height, 0), thing.Position);
    }
    drop->SetHighlight(canPick);
}

void CDropManager::OnRelease(const DropRelease& release)
{
    if (auto* drop = GameObjectManager::Instance().Find<DropObject>(release.Object))
    {
        drop->SetHighlight(true);
    }
}

void CDropManager::WalkToPickUp(uint32_t drop)
{
    // The walk aims closer than the reach, so that he does not stop just short: at 3.1 away he
    // walks to within 2.5, at 2.9 he picks up at once.
    constexpr float reach = 3, close = 2.5f;
    Player& player = GetMainPlayer();
    const auto* thing = GameObjectManager::Instance().Find<DropObject>(drop);
    if (!thing || !ObjectWalk::Instance().CanMainPlayerWalk())
    {
        return;
    }
    if (GetGroundDistance(*thing, player) <= reach)
    {
        PickUp(drop);
        return;
    }
    // The walk keeps the id and not the pointer, as the thing may be gone on arrival; PickUp looks
    // again.
    const Ref<DeportmentState> walk(
        new WalkCloseState(thing->GetGroundPosition(), close, [drop] { Instance().PickUp(drop); }));
    if (player.MayTake(walk->GetType()))
    {
        player.SetDeportment(walk);
    }
}

void CDropManager::PickUp(uint32_t drop)
{
    if (AddictionSystem::Instance().GetPlayInfo() >= PlayStage::Tired)
    {
        GetPlayerNotices().ShowMessage(GetMessageText("Addiction_Drop"), IPlayerNotices::Line);
        return;
    }
    const ObjectRef thing(GameObjectManager::Instance().Find<DropObject>(drop));
    if (!thing.Find() || std::ranges::find(Wanted, thing) != Wanted.end())
    {
        return;
    }
    Wanted.push_back(thing);
    // Only a queue that was empty asks at once. Otherwise the first one's pause still runs, and
    // SlowTick goes on: of three things wanted together, the requests leave at about 0, 500 and
    // 1000 ms.
    if (Wanted.size() == 1)
    {
        AskForNext();
    }
}

void CDropManager::SlowTick()
{
    if (!Wanted.empty() && Patience.IsTimeUp())
    {
        // The first one leaves whether or not an answer has come, so a lost answer cannot block
        // the rest.
        Wanted.pop_front();
        AskForNext();
    }
}

// But not for those that somebody has taken by now, and for none once the player may not act.
void CDropManager::AskForNext()
{
    while (!Wanted.empty() && (!Wanted.front().Find() || !ObjectWalk::Instance().CanMainPlayerWalk()))
    {
        Wanted.pop_front();
    }
    if (Wanted.empty())
    {
        return;
    }
    constexpr int32_t pause = 500;
    Patience.Start(pause);
    SendRecord(PickRequest{Wanted.front().Find()->GetId()});
}

void CDropManager::OnPicked(const PickAnswer& answer)
{
    switch (answer.Result)
    {
    case PickResult::Done: TellPicked(answer); break;
    case PickResult::BagFull: TellPlayerAnyway("NBagFull"); break;
    case PickResult::QuestBagFull: TellPlayerAnyway("QBagFull"); break;
    default: TellPlayerAnyway("DropError"); break;
    }
    // Listeners hear of failures too.
    Listeners.Notify([&](IDropEvent& listener) { listener.OnPickResult(answer.Result, answer.Receiver); });
}

void CDropManager::OnExperience(const ExperienceGain& gain)
{
    if (gain.Gain <= 0 || gain.IsOfOthers)
    {
        return;
    }
    constexpr size_t lightGreen = 4;
    const std::u16string number = Format(u"%d", gain.Gain);
    ShowFloatText(GetMainPlayer(), GetMessageText("GetEXP") + u"+" + number, FloatTextLane::Rising,
                  GetColorByIndex(lightGreen));
    TellPlayer("GetEXPInfo", {{u"{%Exp}", number}});
}
