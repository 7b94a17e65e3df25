/*
 * Turns a shortcut into the view of a cell. Its kind chooses the table to look in, that of the
 * things or that of the skills; then the count is added and decides about the cover. An unknown
 * kind or id gives a view without an icon.
 */
#include "UILogic/cell/ShortcutCell.h"

#include "logic/bag/BagManage.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/ThingAttributeManager.h"

namespace
{
CellView ShowAnyThing(uint32_t thing)
{
    const ThingAttribute* attributes = ThingAttributeManager::Instance().FindThingAttribute(thing);
    if (!attributes)
    {
        return {};
    }
    // The first place found gives the tip a real thing; without one, the tip has only the name
    // from the table.
    const std::vector<ThingPlace> things = BagManage::Instance().FindThings(thing, true);
    return {.Icon = attributes->Texture,
            .IconRect = attributes->Icon,
            .Tip = things.empty() ? TooltipData(attributes->Name) : TooltipData(FindThing(things.front()))};
}

CellView ShowSkill(uint16_t skill)
{
    const VirtualSkill* config = SkillMgr::Instance().FindSkillConfig(skill, 1);
    return config ? CellView{.Icon = config->IconFile,
                             .IconRect = config->GetIconRect(),
                             .Tip = SkillTip{.Skill = skill, .IsShort = true}}
                  : CellView();
}
}

CellView ShowShortcut(const Shortcut& shortcut)
{
    CellView view = shortcut.Kind == ShortcutKind::Thing   ? ShowAnyThing(shortcut.Id)
                    : shortcut.Kind == ShortcutKind::Skill ? ShowSkill(uint16_t(shortcut.Id))
                                                           : CellView();
    view.Count = GetShortcutCount(shortcut);
    // The icon is asked for as well, or a view with nothing in it would get a cover when its count
    // is 0.
    view.IsCovered = view.Count == 0 && !view.Icon.empty();
    return view;
}
