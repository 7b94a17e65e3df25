/*
 * Fills the first tooltip page for a skill of the player or of a pet. Each FillTooltip looks the
 * skill up first and returns its pages empty if it is unknown. After that they share the parts:
 * AddHead for name and picture, AddUse for what a use costs and does, AddCosts for what a level
 * costs. Costs and conditions are compared with what the player has at that moment, so the page
 * holds only for the time when it is made.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingContainers.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/tooltip/ThingTooltip.h"
#include "UILogic/tooltip/TooltipData.h"

namespace
{
std::u16string Mark(bool isMet, const std::u16string& text)
{
    // A condition is shown whether it is met or not; only the colour in front of it tells which.
    return (isMet ? TooltipColour::Met : TooltipColour::Lacking) + text;
}

// Nothing for 0.
std::u16string Count(uint32_t number, const char* unit)
{
    return number == 0 ? u"" : Format(u"%u", number) + GetMessageText(unit);
}

std::u16string DescribeChant(uint32_t seconds)
{
    // Zero parts vanish through Count: 90 seconds give a minute and 30 seconds, 60 give the minute
    // alone.
    return seconds == 0
               ? GetMessageText("SspndInstantaneous")
               : Count(seconds / 60, "Minute") + Count(seconds % 60, "Second") + GetMessageText("SspndIntonateTime");
}

// The costs and effects of each use.
void AddUse(TooltipPage& page, const SkillConfig& skill, uint8_t level)
{
    // Each line pairs two values, left and right. A value of 0 leaves its side empty without
    // moving the other.
    page.Add(TooltipLine{Count(skill.MP, "SspndMana"), Count(skill.Distance, "SspndDistance")});
    page.Add(TooltipLine{DescribeChant(skill.IntonateTime), Count(skill.CDTime, "SspndCD")});
    page.Add(TooltipLine{Count(skill.SP, "SspndFury"),
                         skill.ArtifactLevel == 0 ? u""
                                                  : GetMessageText("SspndArtifactLevel") +
                                                        GetMessageText(Format("SspndAL_%u", skill.ArtifactLevel))});
    if (skill.EquipRequest > 0)
    {
        // The condition is met as soon as slot 0 of the worn things holds something.
        constexpr ThingPlace weapon = {ContainerType::Worn, 0};
        page.Add(TooltipLine{Mark(FindThing(weapon) != nullptr, GetMessageText("SspndNeedWeapon"))});
    }
    page.Add(TooltipLine{SkillMgr::Instance().FormatSkillDescription(skill.Id, level)});
}

void AddCosts(TooltipPage& page, const SkillConfig& skill, Currency paidWith)
{
    if (skill.UpgradeExp > 0)
    {
        // Even for a pet's skill, the experience compared is that of the main player.
        page.Add(TooltipLine{Mark(GetMainPlayer().GetExp() >= skill.UpgradeExp,
                                  GetMessageText("SspndNeedExp") + Format(u"%u", skill.UpgradeExp))});
    }
    if (skill.UpgradeSilver > 0)
    {
        // The same currency decides whether the player can pay and which coins the price shows, so
        // colour and pictures agree.
        const bool canPay = CurrencyManager::Instance().CanPay(skill.UpgradeSilver, paidWith);
        // The amount is written right after this label, so the colour from Mark stands in front of
        // both.
        page.Add(TooltipPrice{skill.UpgradeSilver, paidWith == Currency::BindMoney,
                              Mark(canPay, GetMessageText("SspndNeedMoney"))});
    }
    if (skill.UpgradeRes > 0)
    {
        const auto thing = uint32_t(skill.UpgradeRes);
        // One such thing in the bag is enough, so no number is shown.
        page.Add(
            TooltipLine{Mark(BagManage::Instance().CountThings(thing) != 0,
                             GetMessageText("SspndNeedRes") + ThingAttributeManager::Instance().GetThingName(thing))});
    }
}

// The conditions for learning that level.
void AddLesson(TooltipPage& page, const SkillConfig& skill)
{
    // A rank of 0 sets no condition and gives no line.
    if (skill.PrefixRank > 0)
    {
        page.Add(TooltipLine{Mark(GetMainPlayer().GetLevel() >= skill.PrefixRank,
                                  GetMessageText("SspndLvLimit") + Format(u"%u", skill.PrefixRank))});
    }
    // Lessons take bound money where that can be used; the costs in AddCosts then follow that
    // choice.
    const bool isBound = CurrencyManager::Instance().CanUseBindMoney(PaymentMode::Lessons);
    AddCosts(page, skill, isBound ? Currency::BindMoney : Currency::Money);
}

void AddHead(TooltipPage& page, const VirtualSkill& skill, const std::u16string& text)
{
    page.Add(TooltipTitle{SkillMgr::Instance().GetSkillName(skill.Id)});
    page.Add(TooltipSeparator());
    page.Add(TooltipIcon{skill.IconFile, skill.GetIconRect(), {text}});
}

TooltipPage DescribeSkill(const SkillTip& tip, const SkillConfig& first)
{
    const SkillMgr& skills = SkillMgr::Instance();
    const uint8_t level = skills.GetSkillLevel(tip.Skill);
    TooltipPage page;
    // The head uses the first level's data, because a skill not yet learned has no level of its
    // own to look up.
    AddHead(page, first, GetMessageText("Team_TeamerLv") + Format(u"%u/%u", level, first.MaxLevels));
    // Without data for the present level, the page goes straight from the head to the next level.
    if (const std::optional<SkillConfig> learned = skills.GetSkillConfig(tip.Skill, level))
    {
        page.Add(TooltipSeparator());
        AddUse(page, *learned, level);
        page.Add(TooltipLine{tip.IsShort ? u"" : GetMessageText("SspndDrag")});
    }
    const auto above = uint8_t(level + 1);
    const std::optional<SkillConfig> next = skills.GetSkillConfig(tip.Skill, above);
    // Data for a higher level is not enough: at 5 of 5, level 6 is left out even if the table has
    // it. A short tip leaves out this part too.
    if (next && above <= first.MaxLevels && !tip.IsShort)
    {
        page.Add(TooltipSeparator());
        // At level 0 the next level is the first, so the heading for a following level would
        // mislead.
        page.Add(TooltipLine{level > 0 ? GetMessageText("SspndNextLv") : u""});
        AddUse(page, *next, above);
        page.Add(TooltipSeparator());
        AddLesson(page, *next);
    }
    return page;
}
}

TooltipPages FillTooltip(const SkillTip& tip)
{
    const SkillMgr& skills = SkillMgr::Instance();
    TooltipPages pages;
    // Special skills are tried first and need no level data. Their description stands beside the
    // picture, where other skills show their level.
    if (const SpecialSkill* special = skills.FindSpecialSkill(tip.Skill))
    {
        AddHead(pages[0], *special, skills.FormatSkillDescription(tip.Skill, 1));
        if (!tip.IsShort)
        {
            pages[0].Add(TooltipSeparator());
            pages[0].Add(TooltipLine{GetMessageText("SspndDrag")});
        }
    }
    else if (const std::optional<SkillConfig> first = skills.GetSkillConfig(tip.Skill, 1))
    {
        pages[0] = DescribeSkill(tip, *first);
    }
    return pages;
}

TooltipPages FillTooltip(const PetSkillTip& tip)
{
    const SkillMgr& skills = SkillMgr::Instance();
    // The level comes from the tip and not from the player's skills, and data for exactly this
    // level has to exist.
    const std::optional<SkillConfig> known = skills.GetSkillConfig(tip.Skill, tip.Level);
    TooltipPages pages;
    if (!known)
    {
        return pages;
    }
    AddHead(pages[0], *known, GetMessageText("Team_TeamerLv") + Format(u"%u/%u", tip.Level, known->MaxLevels));
    pages[0].Add(TooltipSeparator());
    AddUse(pages[0], *known, tip.Level);
    const auto above = uint8_t(tip.Level + 1);
    const std::optional<SkillConfig> next = skills.GetSkillConfig(tip.Skill, above);
    if (next && above <= known->MaxLevels && !tip.IsShort)
    {
        pages[0].Add(TooltipSeparator());
        pages[0].Add(TooltipLine{GetMessageText("SspndNextLv")});
        AddUse(pages[0], *next, above);
        // Called directly and not through AddLesson, so a pet's skill shows no required level, and
        // its price is in unbound money.
        AddCosts(pages[0], *next, Currency::Money);
    }
    return pages;
}
