#include "logic/skill/SkillMgr.h"

#include "core/config/ClientConfig.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/bag/BagManage.h"
#include "logic/skill/PlaySkill.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/deportment/StallDeportment.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectManager.h"

using enum SkillUse;

namespace
{
constexpr int32_t RequestInterval = 200, AttackInterval = 500, LessonPatience = 5000; // milliseconds

// How much of a cool-down is left.
float GetFraction(uint32_t coolDown, float milliseconds)
{
    const auto left = float(coolDown == 0 ? 0 : CDConfiguration::Instance().GetRemaining(coolDown));
    return left < milliseconds ? left / milliseconds : float(left != 0);
}
}

SkillUse LearnSkillSource::CheckUse(uint16_t) const
{
    return GetMainPlayer().GetStatusManager().CannotUseSkills() ? CannotUseSkills : Sent;
}

void SkillMgr::SetUp()
{
    const std::string settings = ClientConfig::Instance().GetSysSettingsPath();
    const std::string texts = ClientConfig::Instance().GetLocalizationPath() + "Text/";
    for (const char* name : {"Skill/Skill.xml", "Pet/PetAttackSkill.xml", "Skill/MonsterSkill.xml"})
    {
        XMLBase file;
        file.Load(settings + name);
        Skills.LoadSkills(file);
    }
    Skills.LoadSpecialSkills(settings + "Skill/SpecialSkill.xml");
    Descriptions.Load(texts + "SkillDescription.xml");
    Descriptions.Load(texts + "PetSkillDescription.xml");
    AddLearnedSkill(GetAttackSkillId(), 1, Lessons);

    Receive(&SkillMgr::OnSkillUpdate);
    Receive(&SkillMgr::OnCastNotice);
    Receive(&SkillMgr::OnEffectNotice);
    Receive(&SkillMgr::OnHitReport);
    Receive(&SkillMgr::OnLevelGained);
    Receive(&SkillMgr::OnSkillList);
    TargetGameObjectManager::Instance().AddListener(this);
}

const SpecialSkill* SkillMgr::FindSpecialSkill(uint16_t skill) const
{
    return SpecialSkills.contains(skill) ? Skills.FindSpecial(skill) : nullptr;
}

const VirtualSkill* SkillMgr::FindSkillConfig(uint16_t skill, uint8_t level) const
{
    const SpecialSkill* special = FindSpecialSkill(skill);
    return special ? static_cast<const VirtualSkill*>(special) : Skills.FindEntry(skill, level);
}

std::u16string SkillMgr::FormatSkillDescription(uint16_t skill, uint8_t level) const
{
    std::u16string text = Descriptions.Find(skill, level).Description;
    if (const std::optional<SkillConfig> config = GetSkillConfig(skill, level))
    {
        constexpr float sumError = 0.001f; // 0.29 as a sum of levels shall not be 28 %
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

uint8_t SkillMgr::GetSkillLevel(uint16_t skill) const
{
    const LearnedSkill* learned = FindMapValue(Learned, skill);
    return learned ? learned->Level : SpecialSkills.contains(skill);
}

bool SkillMgr::AddLearnedSkill(uint16_t skill, uint8_t level, const ISkillSource& source)
{
    LearnedSkill& learned = Learned.try_emplace(skill, LearnedSkill{0, &source}).first->second;
    if (learned.Source != &source)
    {
        return false;
    }
    if (std::exchange(learned.Level, level) != level)
    {
        Listeners.Notify([=](ISkillEvent& listener) { listener.OnSkillLearned(skill, level); });
    }
    return true;
}

template <typename Condition>
void SkillMgr::Forget(Condition condition)
{
    std::vector<uint16_t> forgotten;
    for (const auto& [skill, learned] : Learned)
    {
        if (condition(skill, learned))
        {
            forgotten.push_back(skill);
        }
    }
    for (uint16_t skill : forgotten)
    {
        Learned.erase(skill);
        Listeners.Notify([=](ISkillEvent& listener) { listener.OnSkillLearned(skill, 0); });
    }
}

void SkillMgr::RemoveSkillsOfSource(const ISkillSource& source)
{
    Forget([&](uint16_t, const LearnedSkill& learned) { return learned.Source == &source; });
}

void SkillMgr::AddSpecialSkill(uint16_t skill)
{
    if (SpecialSkills.insert(skill).second)
    {
        Listeners.Notify([=](ISkillEvent& listener) { listener.OnSkillLearned(skill, 1); });
    }
}

void SkillMgr::Learn(const SkillNotice& notice)
{
    if (notice.Player != GetMainPlayer().GetId())
    {
        return;
    }
    for (const SkillNotice::Entry& entry : notice.Skills)
    {
        AddLearnedSkill(entry.Skill, entry.Level, Lessons);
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
    Learn(list);
    AddLearnedSkill(GetAttackSkillId(), 1, Lessons);
    std::set<uint16_t> listed = {GetAttackSkillId()};
    std::ranges::transform(list.Skills, std::inserter(listed, listed.end()), &SkillNotice::Entry::Skill);
    Forget([&](uint16_t skill, const LearnedSkill& learned)
           { return learned.Source == &Lessons && !listed.contains(skill); });
}

float SkillMgr::GetSkillCDFraction(uint16_t skill, uint8_t level) const
{
    const SpecialSkill* special = FindSpecialSkill(skill);
    const uint16_t own = special ? special->SharedCD : skill;
    const SkillConfig* timed = Skills.FindEntry(own, level);
    const VirtualSkill* config = FindSkillConfig(skill, level);
    if (!config)
    {
        return 0;
    }
    float most =
        own == 0 ? 0 : GetFraction(CDConfiguration::FirstOfSkill + own, timed ? float(timed->CDTime) * 1000 : 0);
    for (uint32_t shared : {config->PublicCDType, config->HomogeneousCDType})
    {
        most = std::max(most, GetFraction(shared, float(CDConfiguration::Instance().GetConfigTime(shared))));
    }
    return most;
}

SkillUse SkillMgr::UseSkill(uint16_t skill, const SkillAim& aim)
{
    const SkillUse use = TryToUse(skill, aim);
    const bool goesOn = use == CoolsDown && skill == GetAttackSkillId();
    if (aim.IsTold && !goesOn && use != Sent && use != WalksCloser)
    {
        TellPlayer(Format("Skill_%u", uint8_t(use)));
    }
    return use;
}

SkillUse SkillMgr::TryToUse(uint16_t skill, const SkillAim& aim)
{
    const BehaviorMutexList* blocks = FindMapValue(BlockLists, skill);
    if (blocks && !blocks->IsEmpty())
    {
        return Blocked;
    }
    if (SpecialSkills.contains(skill))
    {
        const SpecialSkill* special = FindSpecialSkill(skill);
        return special ? UseSpecialSkill(*special) : Unknown;
    }
    SkillRequest request = {.Skill = skill};
    const SkillUse use = Check(aim, request);
    if (use == Sent)
    {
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
    request.Target = aim.Target ? aim.Target : TargetGameObjectManager::Instance().GetTargetObject();
    request.Level = GetSkillLevel(request.Skill);
    if (isAttack)
    {
        AttackTarget = ObjectRef(request.Target);
        AttackPending = false;
    }
    if (Precheckers.NotifyUntil([&](const ISkillPrechecker& checker)
                                { return checker.IsForbidden(request.Skill, request.Level); }))
    {
        return Vetoed;
    }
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
        AttackPending |= isAttack; // it begins as soon as it can
        if (isAttack && use == CoolsDown)
        {
            CheckReach(*skill, aim, request); // meanwhile he goes there
        }
        return use;
    }
    const SkillUse use = CheckReach(*skill, aim, request);
    if (use == WalksCloser)
    {
        AttackPending = false; // another blow would keep him here
    }
    else if (isAttack && use == Sent)
    {
        AttackPause.Start(AttackInterval);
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
    request = {request.Skill, 1, &player, player.GetGroundPosition()};
    return Sent;
}

// Whether he only has to wait.
SkillUse SkillMgr::CheckTime(const SkillRequest& request) const
{
    const SkillUse use = Learned.at(request.Skill).Source->CheckUse(request.Skill);
    return use == Sent && GetSkillCDFraction(request.Skill, request.Level) != 0 ? CoolsDown : use;
}

void SkillMgr::Send(const SkillRequest& request)
{
    if (!RequestPause.IsTimeUp())
    {
        AttackPending |= request.Skill == GetAttackSkillId();
        return;
    }
    RequestPause.Start(RequestInterval);
    const Player& player = GetMainPlayer();
    SendRecord(SkillCastNotice::Identifier, player.GetId(),
               request.Target ? request.Target->GetId() : ShowLayerEvent::NoObject, request.Skill, request.Level,
               Gap{1}, player.GetPosition().x, player.GetPosition().z, request.Place.x, request.Place.y);
}

void SkillMgr::Step()
{
    if (!AttackPending || !AttackPause.IsTimeUp())
    {
        return;
    }
    if (GameObject* target = AttackTarget.Find())
    {
        const CMSTimer pause = RequestPause;
        UseSkill(GetAttackSkillId(), {.Target = target});
        RequestPause = pause; // it is no press of a key, and the next one shall not get lost for it
    }
    else
    {
        AttackPending = false; // another one is not meant
    }
}

void SkillMgr::OnTargetClickedAgain()
{
    using enum GameObjectType;
    const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject();
    const bool isKeeper = target && IsAtStall(*target) && !CanAttack(*target);
    if (target && !isKeeper && target->GetType() != Player && target->GetType() != NPC && target->GetType() != Pet)
    {
        UseSkill(GetAttackSkillId(), {.WalksCloser = true, .IsTold = true});
    }
}

void SkillMgr::OnCastNotice(const SkillCastNotice& notice)
{
    if (notice.TakesEffect)
    {
        TakeEffect(notice);
    }
    else
    {
        BeginSkill(Skills, notice);
    }
}

void SkillMgr::TakeEffect(const SkillCast& cast)
{
    GameObject* caster = PlaySkill(Skills, cast);
    if (!caster)
    {
        return;
    }
    if (caster->GetType() == GameObjectType::Player && cast.Skill == GetAttackSkillId())
    {
        AttackPending = true;
        AttackPause.Start(AttackInterval);
    }
    std::vector<uint32_t> met;
    std::ranges::transform(cast.Hits, std::back_inserter(met), &SkillHit::Target);
    Listeners.Notify([&](ISkillEvent& listener) { listener.OnSkillCast(*caster, cast.Skill, met); });
}

void SkillMgr::OnHitReport(const HitReport& report)
{
    ShowHits(Skills, report);
}

SkillLevelUp SkillMgr::CanLevelUp(uint16_t skill) const
{
    using enum SkillLevelUp;
    const Player& player = GetMainPlayer();
    const RoleLook& look = player.GetLook();
    const auto next = uint8_t(GetSkillLevel(skill) + 1);
    const std::optional<SkillConfig> config = GetSkillConfig(skill, next);
    if (skill == GetAttackSkillId())
    {
        return PlainAttack;
    }
    if (!config)
    {
        return NoMoreLevels;
    }
    if (config->PrefixId != -1 && GetSkillLevel(uint16_t(config->PrefixId)) < next)
    {
        return NeedsOtherSkill;
    }
    if (player.GetHP() == 0)
    {
        return NotAllowed;
    }
    if (player.GetLevel() < config->PrefixRank)
    {
        return SkillLevelUp::LevelTooLow;
    }
    if (!(look.Sex & config->SexBind) || !(look.Job & config->Class) || !(look.Race & config->Race))
    {
        return NotAllowed;
    }
    if (!CurrencyManager::Instance().CanPay(config->UpgradeSilver, PaymentMode::Lessons))
    {
        return NotEnoughMoney;
    }
    if (player.GetExp() < config->UpgradeExp)
    {
        return NotEnoughExp;
    }
    if (config->MaxLevels < next)
    {
        return NotAllowed;
    }
    const bool hasThing =
        config->UpgradeRes <= 0 || BagManage::Instance().CountThings(uint32_t(config->UpgradeRes)) != 0;
    return hasThing ? Allowed : NeedsThing;
}

SkillLevelUp SkillMgr::RequestLevelUp(uint16_t skill, bool isTold)
{
    const SkillLevelUp result = CanLevelUp(skill);
    if (result != SkillLevelUp::Allowed)
    {
        if (isTold)
        {
            TellPlayer(Format("Learn_%u", uint8_t(result)));
        }
        return result;
    }
    if (Wish& wish = Wishes[skill]; wish.Pause.IsTimeUp())
    {
        wish.Level = uint8_t(GetSkillLevel(skill) + 1);
        wish.Pause.Start(LessonPatience);
        SendRecord(SkillLevelGained::Identifier, skill);
    }
    return result;
}

void SkillMgr::OnLevelGained(const SkillLevelGained& gained)
{
    const uint8_t known = GetSkillLevel(gained.Skill);
    const auto wish = Wishes.extract(gained.Skill);
    const bool isTold = wish && wish.mapped().Level == known; // a list may have come before the answer
    const auto level = uint8_t(known + !isTold);
    const std::optional<SkillConfig> config = GetSkillConfig(gained.Skill, level);
    if (!config || !AddLearnedSkill(gained.Skill, level, Lessons))
    {
        return;
    }
    Player& player = GetMainPlayer();
    player.Change(ObjectProperty::Exp, player.GetExp() - std::min(player.GetExp(), config->UpgradeExp));
    const Coins price = SplitMoney(config->UpgradeSilver);
    TellPlayer("Learn_0", {{u"{%skill}", GetSkillName(gained.Skill)},
                           {u"{%level}", Format(u"%u", level)},
                           {u"{%gold}", Format(u"%u", price.Gold)},
                           {u"{%silver}", Format(u"%u", price.Silver)},
                           {u"{%bronze}", Format(u"%u", price.Copper)}});
}
