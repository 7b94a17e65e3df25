#include "logic/shortcut/Shortcut.h"

#include "logic/skill/SkillMgr.h"
#include "logic/thing/BagManage.h"
#include "logic/thing/UseItemManager.h"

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
    if (Kind == ShortcutKind::Skill)
    {
        const SkillMgr& skills = SkillMgr::Instance();
        return skills.GetSkillCDFraction(uint16_t(Id), skills.GetSkillLevel(uint16_t(Id)));
    }
    const std::vector<ThingPlace> things =
        Kind == ShortcutKind::Thing ? BagManage::Instance().FindThings(Id, true) : std::vector<ThingPlace>();
    return things.empty() ? 0 : UseItemManager::GetCoolDownFraction(*FindThing(things.front()));
}

void Shortcut::Use(ShortcutPress press) const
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
    const SkillAim aim = {.IsAtTarget = press == ShortcutPress::Mouse, .WalksCloser = true, .IsTold = true};
    SkillMgr::Instance().UseSkill(uint16_t(Id), aim);
}
