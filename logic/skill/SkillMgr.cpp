/*
 * Holds the player's skills together: what he has learned, whether he can use a skill now, the
 * request to the server, and what comes back from it. A use goes from UseSkill through TryToUse,
 * which hands special skills to their script and the others to Check and then Send. The server's
 * messages come in through the handlers that SetUp registers, and are shown by the functions of
 * PlaySkill.h. The plain attack takes a way of its own: Attack remembers it, and Step tries it
 * again when it is due.
 */
#include "logic/skill/SkillMgr.h"

#include "core/config/ClientConfig.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/skill/PlaySkill.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/world/deportment/StallDeportment.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectManager.h"

using enum SkillUse;

namespace
{
constexpr int32_t RequestInterval = 200; // milliseconds

// How much of a cool-down is left.
float GetFraction(uint32_t coolDown, float milliseconds)
{
    const auto left = float(coolDown == 0 ? 0 : CDConfiguration::Instance().GetRemaining(coolDown));
    return left < milliseconds ? left / milliseconds : float(left != 0);
}
}

void SkillMgr::SetUp()
{
    const std::string settings = ClientConfig::Instance().GetSysSettingsPath();
    const std::string texts = ClientConfig::Instance().GetLocalizationPath() + "Text/";
    // All three go into one table, so skills of players, pets and monsters are found by the same
    // lookups.
    for (const char* name : {"Skill/Skill.xml", "Pet/PetAttackSkill.xml", "Skill/MonsterSkill.xml"})
    {
        XMLBase file;
        file.Load(settings + name);
        Skills.LoadSkills(file);
    }
    Skills.LoadSpecialSkills(settings + "Skill/SpecialSkill.xml");
    Descriptions.Load(texts + "SkillDescription.xml");
    Descriptions.Load(texts + "PetSkillDescription.xml");
    // Has to come after the skills are loaded, since the table tells which skill is the plain
    // attack of his calling.
    Learn(GetAttackSkillId(), 1);

    Receive(&SkillMgr::OnSkillUpdate);
    Receive(&SkillMgr::OnStart);
    Receive(&SkillMgr::OnCast);
    Receive(&SkillMgr::OnHitReport);
    Receive(&SkillMgr::OnLevelGained);
    Receive(&SkillMgr::OnSkillList);
    TargetGameObjectManager::Instance().AddListener(this);
}

const SpecialSkill* SkillMgr::FindSpecialSkill(uint16_t skill) const
{
    // A special skill that he has not learned is treated as if there were none.
    return Learned.GetSpecial().contains(skill) ? Skills.FindSpecial(skill) : nullptr;
}

const VirtualSkill* SkillMgr::FindSkillConfig(uint16_t skill, uint8_t level) const
{
    const SpecialSkill* special = FindSpecialSkill(skill);
    // The cast is needed because the two branches point to different derived types.
    return special ? static_cast<const VirtualSkill*>(special) : Skills.FindEntry(skill, level);
}

std::u16string SkillMgr::FormatSkillDescription(uint16_t skill, uint8_t level) const
{
    std::u16string text = Descriptions.Find(skill, level).Description;
    // Without an entry for that level, the placeholders stay in the text.
    if (const std::optional<SkillConfig> config = GetSkillConfig(skill, level))
    {
        constexpr float sumError = 0.001f; // 0.29 as a sum of levels shall not be 28 %
        // The percentage is cut off, not rounded: 0.297 is shown as 29 %.
        text = ReplaceAll(text, u"{%Power1}", Format(u"%.0f%%", std::trunc(config->Power1[0] * 100 + sumError)));
        text = ReplaceAll(text, u"{%Power2}", Format(u"%u", config->Power2[0]));
        text = ReplaceAll(text, u"{%Power3}", Format(u"%u", config->Power3[0]));
    }
    return text;
}

const std::vector<uint16_t>& SkillMgr::GetClassSkills() const
{
    return Skills.GetClassSkills(GetMainPlayer().GetLook().Job);
}

uint16_t SkillMgr::GetAttackSkillId() const
{
    return Skills.GetAttackSkill(GetMainPlayer().GetLook().Job);
}

void SkillMgr::Learn(uint32_t player, std::span<const KnownSkill> skills)
{
    if (player != GetMainPlayer().GetId())
    {
        return;
    }
    for (const KnownSkill& entry : skills)
    {
        Learn(entry.Skill, entry.Level);
        // The cool-down comes in seconds; a 0 leaves one that is running here as it is.
        if (entry.CoolDown != 0)
        {
            CDConfiguration::Instance().StartSeconds(CDConfiguration::FirstOfSkill + entry.Skill, entry.CoolDown);
        }
    }
}

void SkillMgr::OnSkillList(const SkillList& list)
{
    if (list.Player != GetMainPlayer().GetId())
    {
        return;
    }
    Learn(list.Player, list.Skills);
    Learn(GetAttackSkillId(), 1);
    // The plain attack is put in by hand, so that it counts as listed even if the server does not
    // name it.
    std::set<uint16_t> listed = {GetAttackSkillId()};
    std::ranges::transform(list.Skills, std::inserter(listed, listed.end()), &KnownSkill::Skill);
    Learned.KeepLearned(listed);
}

float SkillMgr::GetSkillCDFraction(uint16_t skill, uint8_t level) const
{
    const SpecialSkill* special = FindSpecialSkill(skill);
    // A special skill has no cool-down of its own but that of SharedCD; with 0 there, only the
    // shared types below count.
    const uint16_t own = special ? special->SharedCD : skill;
    const SkillConfig* timed = Skills.FindEntry(own, level);
    const VirtualSkill* config = FindSkillConfig(skill, level);
    if (!config)
    {
        return 0;
    }
    // Without an entry for that level the total is unknown and given as 0, so the fraction is 1
    // for as long as the cool-down runs.
    float most =
        own == 0 ? 0 : GetFraction(CDConfiguration::FirstOfSkill + own, timed ? float(timed->CDTime) * 1000 : 0);
    for (uint32_t shared : {config->PublicCDType, config->HomogeneousCDType})
    {
        most = std::max(most, GetFraction(shared, float(CDConfiguration::Instance().GetConfigTime(shared))));
    }
    // The longest one by fraction counts: with 0.25 of its own and 0.5 of a shared one, the result
    // is 0.5. So 0 means that none of them is running.
    return most;
}

SkillUse SkillMgr::UseSkill(uint16_t skill, const SkillAim& aim)
{
    const SkillUse use = TryToUse(skill, aim);
    // A plain attack that still cools down is no failure, as Check has already told it to go on;
    // the player reads nothing then.
    const bool goesOn = use == CoolsDown && skill == GetAttackSkillId();
    if (aim.IsTold && !goesOn && use != Sent && use != WalksCloser)
    {
        TellPlayer(Format("Skill_%u", uint8_t(use)));
    }
    return use;
}

SkillUse SkillMgr::TryToUse(uint16_t skill, const SkillAim& aim)
{
    // These lists block a single skill; the one that blocks all of them is asked in Check.
    const BehaviorMutexList* blocks = FindMapValue(BlockLists, skill);
    if (blocks && !blocks->IsEmpty())
    {
        return Blocked;
    }
    // Special skills leave here, so neither the tests in Check nor the pause between requests
    // apply to them.
    if (Learned.GetSpecial().contains(skill))
    {
        const SpecialSkill* special = FindSpecialSkill(skill);
        return special ? UseSpecialSkill(*special) : Unknown;
    }
    SkillRequest request = {.Skill = skill};
    const SkillUse use = Check(aim, request);
    if (use == Sent)
    {
        // Send may hold the request back during its pause; the answer is Sent all the same.
        Send(request);
    }
    return use;
}

SkillUse SkillMgr::UseSpecialSkill(const SpecialSkill& skill)
{
    if (!skill.CanBeDrag)
    {
        return Unknown;
    }
    // Special skills have no levels, so the skill whose cool-down they share is looked up at level
    // 1.
    if (GetSkillCDFraction(skill.Id, 1) != 0)
    {
        return CoolsDown;
    }
    LuaSystem::Instance().Call(std::string(skill.ClientScript), skill.Id); // a copy: scripts may end everything
    return Sent;
}

// Of several reasons against it, the player hears the first one.
SkillUse SkillMgr::Check(const SkillAim& aim, SkillRequest& request)
{
    if (!BehaviorMutexRegistry::Instance().GetList(GuardedAction::UseSkill).IsEmpty())
    {
        return Blocked;
    }
    const bool isAttack = request.Skill == GetAttackSkillId();
    // A target given by the caller goes before the one that the player has selected.
    request.Target = aim.Target ? aim.Target : TargetGameObjectManager::Instance().GetTargetObject();
    request.Level = GetSkillLevel(request.Skill);
    if (isAttack)
    {
        // This comes before the tests, whose results then let the attack go on, stop or rest.
        Attack.Begin(request.Target);
    }
    if (Precheckers.NotifyUntil([&](const ISkillPrechecker& checker)
                                { return checker.IsForbidden(request.Skill, request.Level); }))
    {
        return Vetoed;
    }
    // Level 0 means that he has not learned it; then it can only come with something he wears.
    if (request.Level == 0)
    {
        return CheckWorn(request);
    }
    const std::optional<SkillConfig> skill = GetSkillConfig(request.Skill, request.Level);
    if (!skill)
    {
        return Unknown;
    }
    if (const SkillUse use = CheckPlayer(*skill, request); use != Sent)
    {
        return use;
    }
    if (const SkillUse use = CheckTime(request); use != Sent)
    {
        if (isAttack)
        {
            Attack.GoOn(); // as soon as it can begin
        }
        if (isAttack && use == CoolsDown)
        {
            // The result is left out on purpose: the answer stays CoolsDown.
            CheckReach(*skill, aim, request); // meanwhile he goes there
        }
        return use;
    }
    const SkillUse use = CheckReach(*skill, aim, request);
    if (use == WalksCloser)
    {
        Attack.Stop(); // another blow would keep him here
    }
    else if (isAttack && use == Sent)
    {
        Attack.Rest();
    }
    return use;
}

// A skill that comes with what he wears is for himself, at any time.
SkillUse SkillMgr::CheckWorn(SkillRequest& request) const
{
    const SkillConfig* skill = Skills.FindEntry(request.Skill, 1);
    if (!skill || !skill->EquipFlag)
    {
        return Unknown;
    }
    Player& player = GetMainPlayer();
    // The whole request is written anew, so a target or place that was aimed at does not count.
    // The level is 1, because GetSkillLevel gave 0.
    request = {request.Skill, 1, &player, player.GetGroundPosition()};
    return Sent;
}

// Whether he only has to wait.
SkillUse SkillMgr::CheckTime(const SkillRequest& request) const
{
    const SkillUse use = Learned.CheckUse(request.Skill);
    // Cool-downs are asked only when Learned has no objection, so its reason goes first.
    return use == Sent && GetSkillCDFraction(request.Skill, request.Level) != 0 ? CoolsDown : use;
}

void SkillMgr::Send(const SkillRequest& request)
{
    // Requests keep 200 milliseconds apart: of two key presses 150 milliseconds apart, the second
    // is dropped. A plain attack is not lost, since it is marked to go on and Step tries it again.
    if (!RequestPause.IsTimeUp())
    {
        if (request.Skill == GetAttackSkillId())
        {
            Attack.GoOn();
        }
        return;
    }
    RequestPause.Start(RequestInterval);
    const Player& player = GetMainPlayer();
    SendRecord(UseSkillRequest{.Player = player.GetId(),
                               .Target = request.Target ? request.Target->GetId() : UseSkillRequest::Nobody,
                               .Skill = request.Skill,
                               .Level = request.Level,
                               .Place = player.GetGroundPosition(),
                               .Aim = request.Place});
}

void SkillMgr::Step()
{
    if (GameObject* target = Attack.TakeDue())
    {
        // UseSkill may start the pause anew in Send, so the state from before is put back
        // afterwards. If the pause was still running, Send has sent nothing and let the attack go
        // on.
        const CMSTimer pause = RequestPause;
        UseSkill(GetAttackSkillId(), {.Target = target});
        RequestPause = pause; // it is no press of a key, and the next one shall not get lost for it
    }
}

void SkillMgr::OnTargetClickedAgain()
{
    using enum GameObjectType;
    const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject();
    const bool isKeeper = target && IsAtStall(*target) && !CanAttack(*target);
    if (target && !isKeeper && target->GetType() != Player && target->GetType() != NPC && target->GetType() != Pet)
    {
        // Unlike the blows from Step, this one is the player's own wish: he walks there if he has
        // to, and reads why it does not work.
        UseSkill(GetAttackSkillId(), {.WalksCloser = true, .IsTold = true});
    }
}

void SkillMgr::OnStart(const SkillStart& start)
{
    // The message names one target and no hits, so listeners that OnCast tells about it get an
    // empty list of those met.
    const SkillCast cast = {.Caster = start.Caster,
                            .Targets = {start.Target},
                            .Skill = start.Skill,
                            .Level = start.Level,
                            .Place = start.Place};
    start.TakesEffect ? OnCast(cast) : BeginSkill(Skills, cast);
}

void SkillMgr::OnCast(const SkillCast& cast)
{
    GameObject* caster = PlaySkill(Skills, cast);
    // Without a living caster or a known skill there is nothing to tell the listeners.
    if (!caster)
    {
        return;
    }
    if (caster->GetType() == GameObjectType::Player && cast.Skill == GetAttackSkillId())
    {
        Attack.GoOn();
        Attack.Rest();
    }
    // There is one id for each hit, in their order, so somebody who is hit twice is in it twice.
    std::vector<uint32_t> met;
    std::ranges::transform(cast.Hits, std::back_inserter(met), &HitRecord::Target);
    Listeners.Notify([&](ISkillEvent& listener) { listener.OnSkillCast(*caster, cast.Skill, met); });
}

void SkillMgr::OnHitReport(const HitReport& report)
{
    // These hits belong to no cast, so OnSkillCast is not called for them.
    ShowHits(Skills, report);
}
