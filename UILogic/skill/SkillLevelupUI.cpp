/*
 * Shows what the next level of one skill takes, and requests it when the player agrees. The skill
 * is all that is kept; level, needs and colours are worked out anew by each Refresh(), so the
 * window can be refreshed at any time while it is shown.
 */
#include "UILogic/skill/SkillLevelupUI.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/BagManage.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/tooltip/ThingTooltip.h"
#include "UILogic/window/MoneyTexts.h"

namespace
{
constexpr int32_t WindowId = 120400, Question = 120401, LevelText = 120402, ExpText = 120403, GoldText = 120404,
                  ThingText = 120407, LearnButton = 120408, CancelButton = 120409, OtherCancelButton = 120410;

std::u16string Mark(bool isMet, const std::u16string& text)
{
    return (isMet ? TooltipColour::Plain : TooltipColour::Lacking) + text;
}

std::u16string DescribeThing(int32_t thing)
{
    // Tested while the number still has its sign: 0 or less stands for no thing, and the casts
    // below would make a negative one huge.
    if (thing <= 0)
    {
        return GetMessageText("SkillLevelupNoNeedItem");
    }
    // One in the bag is enough, as only a count of 0 is marked as lacking.
    return Mark(BagManage::Instance().CountThings(uint32_t(thing)) != 0,
                ThingAttributeManager::Instance().GetThingName(uint32_t(thing)));
}
}

void SkillLevelupUI::SetUp()
{
    Open("SkillUI.xml", WindowId);
    CloseWithEscape();
    SetCloseButtons({CancelButton, OtherCancelButton});
}

void SkillLevelupUI::Ask(uint16_t skill)
{
    Skill = skill;
    // Shown first, because Refresh() hides the window again if there is no next level. The other
    // way round it would stay open with nothing to ask.
    Show();
    Refresh();
}

void SkillLevelupUI::Refresh()
{
    const SkillMgr& skills = SkillMgr::Instance();
    // A skill not yet learned has level 0, so its lesson is that of level 1.
    const auto level = uint8_t(skills.GetSkillLevel(Skill) + 1);
    const std::optional<SkillConfig> lesson = skills.GetSkillConfig(Skill, level);
    if (!lesson)
    {
        Hide();
        return;
    }
    const Player& player = GetMainPlayer();
    Find(Question)->SetText(
        FillText("SkillLevelupInfo", {{u"{%name}", skills.GetSkillName(Skill)}, {u"{%level}", Format(u"%u", level)}}));
    Find(LevelText)->SetText(Mark(player.GetLevel() >= lesson->PrefixRank, Format(u"%u", lesson->PrefixRank)));
    Find(ExpText)->SetText(Mark(player.GetExp() >= lesson->UpgradeExp, Format(u"%u", lesson->UpgradeExp)));
    MoneyTexts{FindAll(GoldText, 3)}.Show(lesson->UpgradeSilver);
    Find(ThingText)->SetText(DescribeThing(lesson->UpgradeRes));
}

bool SkillLevelupUI::OnClick(int32_t id)
{
    if (id == LearnButton)
    {
        Hide();
        SkillMgr::Instance().RequestLevelUp(Skill, true);
    }
    return id == LearnButton;
}
