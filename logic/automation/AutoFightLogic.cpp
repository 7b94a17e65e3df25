/*
 * Fights for the player from SlowTick, one action at a time. Start only asks the server and
 * OnState switches the fight on, while Stop switches it off first and tells the server afterwards.
 * A tick checks whether he may go on, refills energy, drops a foe he makes no headway against, and
 * then chooses a target for a skill or the plain attack. SetRunning resets the foe, those given up
 * and the anchor. AutoPickLogic measures from the same anchor and radius, and the fight waits
 * while it is not idle.
 */
#include "logic/automation/AutoFightLogic.h"

#include "core/message/NetClient.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "logic/automation/AutoPickLogic.h"
#include "logic/skill/SkillMgr.h"
#include "logic/skill/WalkCloseToAttackState.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/deportment/StallDeportment.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>
#include <glm/geometric.hpp>

// Skills that follow each other faster are left out, and a way that there is not takes the longest to look for.
static constexpr int32_t ActionTime = 250, WayTime = 2000;

void AutoFightLogic::SetUp()
{
    Receive(&AutoFightLogic::OnState);
    Receive(&AutoFightLogic::OnCost);
    Receive(&AutoFightLogic::OnOptions);
    Receive(&AutoFightLogic::OnDeath);
    MapManager::Instance().AddListener(this);
}

void AutoFightLogic::Release()
{
    // Key lies in this list while the fight runs, and left there it would go on blocking the
    // following of the team.
    BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam).Remove(Key);
}

// Something else may have begun after he has asked for it.
bool AutoFightLogic::MayFight()
{
    const Player& player = GetMainPlayer();
    // This asks the AutoFight list. The fight's own key lies in the FollowTeam list, so it does
    // not block itself.
    return BehaviorMutexRegistry::Instance().GetList(GuardedAction::AutoFight).IsEmpty() && player.CanAct() &&
           !IsAtStall(player) && !MapManager::Instance().IsChangingMap();
}

// He picks something up, trades with somebody who would lose him, or something has befallen him.
bool AutoFightLogic::IsHeldUp()
{
    const StatusManager& statuses = GetMainPlayer().GetStatusManager();
    // These only suspend the fight for a tick, whereas a refusal by MayFight ends it.
    return !AutoPickLogic::Instance().IsIdle() || TradeManager::Instance().IsOpen() || statuses.CannotAct() ||
           statuses.CannotUseSkills();
}

void AutoFightLogic::Start()
{
    constexpr uint32_t refusedLevel = 10;
    // Level 10 itself is still refused; 11 is the first that may.
    if (GetMainPlayer().GetLevel() <= refusedLevel)
    {
        TellPlayer("AF_LevelDown");
    }
    else if (!MayFight())
    {
        TellPlayer("AF_NotNow");
    }
    else
    {
        SendRecord(AutoFightState{true});
    }
}

// At once, whatever the server says.
void AutoFightLogic::Stop()
{
    // Death, a map change and a tick can each call this, and only the first call while running
    // sends a record.
    if (Running)
    {
        SetRunning(false);
        SendRecord(AutoFightState{false});
    }
}

void AutoFightLogic::OnState(const AutoFightState& state)
{
    SetRunning(state.IsRunning);
    // He is told only when the energy is used up; any other end by the server passes without
    // words.
    if (!Running && GetMainPlayer().Get(ObjectProperty::Gauge) == 0)
    {
        TellPlayer("AF_NotEnoughEnergy");
    }
}

void AutoFightLogic::SetRunning(bool isRunning)
{
    BehaviorMutexList& follows = BehaviorMutexRegistry::Instance().GetList(GuardedAction::FollowTeam);
    isRunning ? follows.Add(Key) : follows.Remove(Key);
    Running = isRunning;
    if (isRunning)
    {
        ObjectWalk::Instance().StopWalk(GetMainPlayer()); // he may follow the cursor, and would do so for ever
    }
    Present = Opponent();
    GivenUp.clear();
    Anchor = GetMainPlayer().GetGroundPosition();
    TellChanged();
}

void AutoFightLogic::TellChanged()
{
    Listeners.Notify([](IAutoFightEvent& listener) { listener.OnAutoFightChanged(); });
}

void AutoFightLogic::OnCost(const AutoFightCost& cost)
{
    MinuteCost = cost.Energy;
    TellChanged();
}

uint32_t AutoFightLogic::GetMinutesLeft() const
{
    // Until a cost has arrived there is nothing to divide by. Whole minutes count: 95 energy at 10
    // a minute gives 9.
    return MinuteCost == 0 ? 0 : GetMainPlayer().Get(ObjectProperty::Gauge) / MinuteCost;
}

void AutoFightLogic::OnOptions(const AutoFightOptions& options)
{
    // The old options are kept aside because the item may have to be taken over from them.
    const AutoFightOptions before = std::exchange(Options, options);
    // A radius of 0 passes this unchanged, and GetRadius reads it as the farthest.
    Options.Radius = std::min(options.Radius, AutoFightOptions::FarthestRadius);
    if (Options.EnergyItem == 0 && !before.HasShortItem())
    {
        Options.EnergyItem = before.EnergyItem; // the server does not know of it
    }
    TellChanged();
}

void AutoFightLogic::SetOptions(const AutoFightOptions& options)
{
    if (options == Options)
    {
        return;
    }
    // This and the next comparison need the old options, so Options is replaced only after them.
    // Switching the return on or off makes his present place the anchor.
    if (options.ReturnsToAnchor != Options.ReturnsToAnchor)
    {
        Anchor = GetMainPlayer().GetGroundPosition();
    }
    if (options.Skills != Options.Skills || options.Intervals != Options.Intervals)
    {
        // A timer belongs to a slot and not to a skill, so a new skill would otherwise inherit the
        // wait of the old one.
        Intervals.fill(CMSTimer()); // those of before no longer count
    }
    Options = options;
    SendRecord(Options);
    TellChanged();
}

void AutoFightLogic::SetSkill(size_t slot, uint16_t skill)
{
    const SkillMgr& skills = SkillMgr::Instance();
    if (skills.IsClassAttackSkill(skill))
    {
        return TellPlayer("AF_MustBeSkill");
    }
    if (slot < Options.Skills.size() && (skill == 0 || skills.GetLearnedSkillConfig(skill)))
    {
        // A copy is changed, since SetOptions compares it with Options and sends nothing when both
        // are equal.
        AutoFightOptions options = Options;
        // This keeps each skill in one slot. If 7 is in slot 1 and is set into slot 3, slot 1
        // becomes 0 and slot 3 gets 7. For skill 0 it changes nothing.
        std::ranges::replace(options.Skills, skill, uint16_t(0));
        options.Skills[slot] = skill;
        SetOptions(options);
    }
}

void AutoFightLogic::SetItem(uint32_t thing)
{
    const ItemBaseAttribute* item = ThingAttributeManager::Instance().FindItemAttribute(thing);
    // 0 clears the item and needs no check; an unknown thing is refused like one of the wrong
    // type.
    if (thing != 0 && (!item || item->Type != ItemType::FightEnergy))
    {
        return TellPlayer("AF_MustBeEnergyItem");
    }
    AutoFightOptions options = Options;
    options.EnergyItem = thing;
    SetOptions(options);
}

void AutoFightLogic::OnDeath(const DeathNotice& notice)
{
    if (notice.Object == GetMainPlayer().GetId())
    {
        Stop();
    }
}

// To whom he is on the way with a blow; null for nobody.
static GameObject* FindPursued()
{
    const auto* walk = dynamic_cast<const WalkCloseToAttackState*>(GetMainPlayer().GetCurrentDeportment());
    return walk ? walk->GetTarget() : nullptr;
}

// Whatever the player does himself comes first: he walks, picks something up, or sits down behind a stall.
void AutoFightLogic::SlowTick()
{
    if (!Running)
    {
        return;
    }
    const bool isConnected = NetClient::Instance().GetState() == NetClient::State::Connected;
    if (!isConnected || !MayFight())
    {
        return Stop();
    }
    // Before the check for being held up, so that energy is refilled also while he picks up or
    // trades.
    RefillEnergy();
    if (IsHeldUp())
    {
        Present = Opponent(); // whose fault it is not
        return;
    }
    // A pursuit has to be judged before the return for being on the way, as Fight is not reached
    // while he runs.
    GameObject* pursued = FindPursued();
    if (pursued && !MakesProgress(*pursued)) // he would run after it for ever
    {
        GiveUp(*pursued);
        ObjectWalk::Instance().StopWalk(GetMainPlayer());
    }
    if (GetMainPlayer().IsOnTheWay() || !Pause.IsTimeUp())
    {
        return;
    }
    // Set before the action, because Fight and ReturnToAnchor may replace it with the longer
    // WayTime.
    Pause.Start(ActionTime);
    if (GameObject* target = ChooseTarget())
    {
        Fight(*target);
    }
    else if (Options.ReturnsToAnchor)
    {
        ReturnToAnchor();
    }
}

// The one that the player has selected, as long as he can fight it; else the nearest.
GameObject* AutoFightLogic::ChooseTarget()
{
    TargetGameObjectManager& targets = TargetGameObjectManager::Instance();
    GameObject* selected = targets.GetTargetObject();
    // The radius is not asked for a selected foe, so the player can send him farther out.
    if (selected && IsWorthFighting(*selected))
    {
        return selected;
    }
    if (!Options.ReturnsToAnchor)
    {
        // Without a return the anchor moves along with him, and the radius counts from where he
        // stands.
        Anchor = GetMainPlayer().GetGroundPosition();
    }
    GameObject* nearest = FindNearestFoe();
    if (nearest) // else he may look at whom he likes
    {
        // Once selected, this foe is found by the first branch on later ticks, so he stays with it
        // instead of changing to whichever is nearest.
        targets.SelectTarget(nearest);
    }
    return nearest;
}

bool AutoFightLogic::IsWorthFighting(const GameObject& object) const
{
    const ObjectRef foe(&object);
    return CanAttack(object) && std::ranges::none_of(GivenUp, [&](const Unreachable& each)
                                                     { return each.Foe == foe && !each.Time.IsTimeUp(); });
}

GameObject* AutoFightLogic::FindNearestFoe() const
{
    auto isWanted = [this](const GameObject& foe)
    { return glm::distance(foe.GetGroundPosition(), Anchor) <= GetRadius() && IsWorthFighting(foe); };
    return GameObjectManager::Instance().FindNearest({GameObjectType::Monster, GameObjectType::Boss}, isWanted);
}

void AutoFightLogic::Fight(GameObject& target)
{
    // This also catches a foe that he reaches but whose health does not fall.
    if (!MakesProgress(target))
    {
        return GiveUp(target);
    }
    if (!Options.UsesSkills || !UseSkills(target))
    {
        SkillMgr& skills = SkillMgr::Instance();
        const SkillUse use = skills.UseSkill(skills.GetAttackSkillId(), {.Target = &target, .WalksCloser = true});
        if (use == SkillUse::TooFar)
        {
            // The next search for a way waits 2000 ms instead of 250.
            Pause.Start(WayTime);
        }
    }
}

// He comes nearer, or it loses health.
bool AutoFightLogic::MakesProgress(const GameObject& target)
{
    constexpr int32_t patience = 10'000;
    constexpr float step = 1;
    const ObjectRef foe(&target);
    const float distance = GetGroundDistance(target, GetMainPlayer());
    // A new foe, lost health or more than one step gained starts the patience afresh. From a
    // distance of 12, 11.5 is not enough, but 10.9 is, and the next gain is then measured from
    // 10.9.
    if (Present.Foe != foe || target.GetHP() < Present.HP || distance < Present.Distance - step)
    {
        Present = {foe, 0, distance, CMSTimer()};
        Present.Patience.Start(patience);
    }
    // Taken on each call, so health is compared with the last look and not with the lowest: a foe
    // that heals from 80 to 90 and drops to 85 counts as progress.
    Present.HP = target.GetHP();
    return !Present.Patience.IsTimeUp();
}

// He looks for others, and tries it again later.
void AutoFightLogic::GiveUp(const GameObject& target)
{
    constexpr int32_t pause = 30'000;
    // Entries that have run out or whose foe is gone are dropped here, which keeps the list short.
    std::erase_if(GivenUp, [](const Unreachable& each) { return each.Time.IsTimeUp() || !each.Foe.Find(); });
    GivenUp.push_back({ObjectRef(&target), CMSTimer(pause)});
    GivenUp.back().Time.Restart();
    // With no present foe, a later try starts with full patience.
    Present = Opponent();
}

// The first one that he can use now.
bool AutoFightLogic::UseSkills(GameObject& target)
{
    SkillMgr& skills = SkillMgr::Instance();
    // The order of the slots is the order of preference.
    for (size_t i = 0; i < Options.Skills.size(); ++i)
    {
        const uint16_t skill = Options.Skills[i];
        if (skills.GetSkillLevel(skill) == 0 || (Options.UsesIntervals && !Intervals[i].IsTimeUp()))
        {
            continue;
        }
        const SkillUse use = skills.UseSkill(skill, {.Target = &target, .WalksCloser = true});
        if (use == SkillUse::Sent || use == SkillUse::WalksCloser) // and uses it there
        {
            Intervals[i].Start(Options.Intervals[i]);
            return true;
        }
        // He is busy with a chant, so the plain attack must not follow. The interval does not
        // start, as this skill was not used.
        if (use == SkillUse::Chants)
        {
            return true;
        }
    }
    // Fight now falls back to the plain attack.
    return false;
}

void AutoFightLogic::ReturnToAnchor()
{
    constexpr float near = 1;
    // Within a distance of 1 he counts as returned, which keeps him from walking on the spot.
    if (glm::distance(GetMainPlayer().GetGroundPosition(), Anchor) > near && !ObjectWalk::Instance().WalkTo(Anchor))
    {
        Pause.Start(WayTime);
    }
}

void AutoFightLogic::RefillEnergy()
{
    if (Options.UsesEnergyItem && GetMainPlayer().Get(ObjectProperty::Gauge) < Options.EnergyThreshold)
    {
        EnergyItem.Use(Options.EnergyItem);
    }
}
