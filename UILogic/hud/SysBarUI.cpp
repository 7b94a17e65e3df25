/*
 * Runs a bar of two rows of buttons, each of which calls a script function by name. One table ties
 * a widget id to its hint and its function, and clicks, hints and the enabled state are all read
 * from it. SetUp opens the windows and binds the script function that toggles this bar together
 * with BottomBarUI; Refresh asks the script system which functions exist.
 */
#include "UILogic/hud/SysBarUI.h"

#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/hud/BottomBarUI.h"

#include <algorithm>

namespace
{
constexpr int32_t FirstRow = 442001, SecondRow = 442051;

struct SystemButton
{
    int32_t Id;
    const char *Hint, *Function;
};
constexpr SystemButton Buttons[] = {
    {FirstRow, "SysBar_Role", "UIShow.ShowPerAttrib"},      {442002, "SysBar_Skill", "UIShow.ShowSkillPanel"},
    {442003, "SysBar_Art", "UIShow.ShowArtifactUI"},        {442004, "SysBar_Consortia", "UIShow.ShowConsortiaUI"},
    {442005, "SysBar_Trade", "UIShow.QuickTrade"},          {442006, "SysBar_Pet", "UIShow.ShowPetMainUI"},
    {SecondRow, "SysBar_Bag", "UIShow.ShowBagUI"},          {442052, "SysBar_Task", "UIShow.ShowQuestInfo"},
    {442053, "SysBar_Friend", "UIShow.ShowRelationUI"},     {442054, "SysBar_Team", "UIShow.ShowTeamUI"},
    {442055, "SysBar_AutoFight", "UIShow.ShowAutoFightUI"}, {442056, "SysBar_System", "UIShow.ShowSysOptionUI"},
};

const SystemButton* FindButton(int32_t id)
{
    const auto found = std::ranges::find(Buttons, id, &SystemButton::Id);
    // An id outside the table gives null, which OnClick reports as not handled and GetHint turns
    // into an empty hint.
    return found == std::end(Buttons) ? nullptr : &*found;
}
}

void SysBarUI::SetUp()
{
    Open("SysBarUI.xml", "SysBarL");
    for (int32_t row : {FirstRow, SecondRow})
    {
        // The id of its first button stands for the whole row, here and when the window is looked
        // up.
        OpenBeside("SysBarUI.xml", row);
        Fasten(Find(row)->GetWindow());
    }
    Show();
    LuaSystem::Instance().Bind("UIShow.ShowBottomUI",
                               []
                               {
                                   Instance().Toggle();
                                   BottomBarUI::Instance().Toggle();
                               });
    RefreshLater(); // when all windows are there
}

float SysBarUI::GetLeft() const
{
    return std::min(Find(FirstRow)->GetWindow().GetRect().Left, Find(SecondRow)->GetWindow().GetRect().Left);
}

void SysBarUI::Refresh()
{
    for (const SystemButton& button : Buttons)
    {
        // The answer holds for this moment only: a function bound later leaves its button off
        // until the next Refresh.
        Find(button.Id)->SetEnable(LuaSystem::Instance().HasFunction(button.Function));
    }
}

bool SysBarUI::OnClick(int32_t id)
{
    const SystemButton* button = FindButton(id);
    if (button)
    {
        LuaSystem::Instance().Call(button->Function);
    }
    return button != nullptr;
}

std::u16string SysBarUI::GetHint(const UI::IGUIElement& element) const
{
    const SystemButton* button = FindButton(element.GetID());
    return button ? GetMessageText(button->Hint) : u"";
}
