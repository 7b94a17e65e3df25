#include "logic/shortcut/Shortcut.h"

#include "gui/widget/GUIManager.h"
#include "logic/bag/BagManage.h"
#include "logic/bag/UseItemManager.h"
#include "logic/skill/SkillMgr.h"

uint32_t Shortcut::GetCount() const
{
    switch (Kind)
    {
    case ShortcutKind::Thing: return BagManage::Instance().CountThings(Id, true);
    case ShortcutKind::Skill: return SkillMgr::Instance().GetSkillLevel(uint16_t(Id)) != 0;
    default: return 0;
    }
}

float Shortcut::GetCoolDown() const
{
    if (GetCount() == 0)
    {
        return 0;
    }
    if (Kind == ShortcutKind::Thing)
    {
        return UseItemManager::GetCoolDownFraction(Id);
    }
    const SkillMgr& skills = SkillMgr::Instance();
    return skills.GetSkillCDFraction(uint16_t(Id), skills.GetSkillLevel(uint16_t(Id)));
}

void Shortcut::Use() const
{
    if (GetCount() == 0)
    {
        return;
    }
    if (Kind == ShortcutKind::Thing)
    {
        BagManage::Instance().UseThingById(Id);
        return;
    }
    const bool isAtTarget = UI::GUIManager::Instance().IsMouseOverGUI();
    SkillMgr::Instance().UseSkill(uint16_t(Id), {.IsAtTarget = isAtTarget, .WalksCloser = true, .IsTold = true});
}
