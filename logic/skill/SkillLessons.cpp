/*
 * Decides whether the player can have the next level of a skill, asks the server for it, and books
 * it when it is granted. Request sends only what Check allows, and remembers the wished level;
 * Take removes that wish and uses it to tell which level has been granted.
 */
#include "logic/skill/SkillLessons.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/bag/BagManage.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"

// The first test that fails gives the reason, so their order decides what the player reads.
SkillLevelUp SkillLessons::Check(uint16_t skill) const
{
    using enum SkillLevelUp;
    const SkillMgr& skills = SkillMgr::Instance();
    const Player& player = GetMainPlayer();
    const RoleLook& look = player.GetLook();
    const auto next = uint8_t(skills.GetSkillLevel(skill) + 1);
    const std::optional<SkillConfig> config = skills.GetSkillConfig(skill, next);
    if (skill == skills.GetAttackSkillId())
    {
        return PlainAttack;
    }
    if (!config)
    {
        return NoMoreLevels;
    }
    // The other skill has to have reached the level that is wanted here: for level 3 of this one,
    // it needs level 3 too.
    if (config->PrefixId != -1 && skills.GetSkillLevel(uint16_t(config->PrefixId)) < next)
    {
        return NeedsOtherSkill;
    }
    if (player.GetHP() == 0)
    {
        return NotAllowed;
    }
    if (player.GetLevel() < config->PrefixRank)
    {
        return LevelTooLow;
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
    // Both 0 and -1 mean that no thing is needed.
    const bool hasThing =
        config->UpgradeRes <= 0 || BagManage::Instance().CountThings(uint32_t(config->UpgradeRes)) != 0;
    return hasThing ? Allowed : NeedsThing;
}

// Until the server has answered, or for some seconds, another wish for the same skill is left out: it would cost him
// one more level.
SkillLevelUp SkillLessons::Request(uint16_t skill, bool isTold)
{
    constexpr int32_t patience = 5000;
    const SkillLevelUp result = Check(skill);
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
        // Take compares this with the known level when the answer comes.
        wish.Level = uint8_t(SkillMgr::Instance().GetSkillLevel(skill) + 1);
        wish.Pause.Start(patience);
        SendRecord(LearnSkillRequest{skill});
    }
    // This is Allowed even when the pause has held the request back.
    return result;
}

void SkillLessons::Take(uint16_t skill)
{
    SkillMgr& skills = SkillMgr::Instance();
    const uint8_t known = skills.GetSkillLevel(skill);
    // Taking the wish out also ends its pause, so the next level can be asked for at once.
    const auto wish = Wishes.extract(skill);
    const bool isTold = wish && wish.mapped().Level == known; // a list may have come before the answer
    // With level 3 known and 4 wished, this is 4. When a list has already raised the known level
    // to 4, it equals the wish, and the level stays 4 instead of becoming 5.
    const auto level = uint8_t(known + !isTold);
    const std::optional<SkillConfig> config = skills.GetSkillConfig(skill, level);
    if (!config || !skills.Learn(skill, level))
    {
        return;
    }
    Player& player = GetMainPlayer();
    // The cost is capped at what he has, as unsigned numbers would wrap: 100 less a cost of 120
    // leaves 0.
    player.Change(ObjectProperty::Exp, player.GetExp() - std::min(player.GetExp(), config->UpgradeExp));
    const Coins price = SplitMoney(config->UpgradeSilver);
    TellPlayer("Learn_0", {{u"{%skill}", skills.GetSkillName(skill)},
                           {u"{%level}", Format(u"%u", level)},
                           {u"{%gold}", Format(u"%u", price.Gold)},
                           {u"{%silver}", Format(u"%u", price.Silver)},
                           {u"{%bronze}", Format(u"%u", price.Copper)}});
}
