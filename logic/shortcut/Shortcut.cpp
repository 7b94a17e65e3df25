/*
 * Answers for one place on the bar how many there are, how long it rests, and what happens on use.
 * The count comes first in both other functions: at 0 there is no cool-down and no use, which also
 * settles places of neither kind.
 */
#include "logic/shortcut/Shortcut.h"

#include "gui/widget/GUIManager.h"
#include "logic/bag/BagManage.h"
#include "logic/bag/UseItemManager.h"
#include "logic/skill/SkillMgr.h"

uint32_t GetShortcutCount(const Shortcut& shortcut)
{
    switch (shortcut.Kind)
    {
    case ShortcutKind::Thing: return BagManage::Instance().CountThings(shortcut.Id, true);
    // The comparison turns each level above 0 into a count of 1.
    case ShortcutKind::Skill: return SkillMgr::Instance().GetSkillLevel(uint16_t(shortcut.Id)) != 0;
    default: return 0;
    }
}

float GetShortcutCoolDown(const Shortcut& shortcut)
{
    if (GetShortcutCount(shortcut) == 0)
    {
        return 0;
    }
    if (shortcut.Kind == ShortcutKind::Thing)
    {
        return UseItemManager::GetCoolDownFraction(shortcut.Id);
    }
    const SkillMgr& skills = SkillMgr::Instance();
    // Only skills get here, since other kinds have a count of 0.
    return skills.GetSkillCDFraction(uint16_t(shortcut.Id), skills.GetSkillLevel(uint16_t(shortcut.Id)));
}

void UseShortcut(const Shortcut& shortcut)
{
    if (GetShortcutCount(shortcut) == 0)
    {
        return;
    }
    if (shortcut.Kind == ShortcutKind::Thing)
    {
        BagManage::Instance().UseThingById(shortcut.Id);
        return;
    }
    // While the pointer is on a window, there is no ground below it to aim at.
    const bool isAtTarget = UI::GUIManager::Instance().IsMouseOverGUI();
    SkillMgr::Instance().UseSkill(uint16_t(shortcut.Id),
                                  {.IsAtTarget = isAtTarget, .WalksCloser = true, .IsTold = true});
}
