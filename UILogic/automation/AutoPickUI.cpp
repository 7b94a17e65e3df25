/*
 * Shows the settings of AutoPickLogic as check boxes and writes each change straight back, so the
 * window has no state of its own and nothing to confirm.
 */
#include "UILogic/automation/AutoPickUI.h"

#include "gui/widget/GUICheckBox.h"
#include "logic/automation/AutoPickLogic.h"

namespace
{
constexpr int32_t FirstKindBox = 280101, PickBox = 280121, PickLabel = 280122, KindsLabel = 280123;
}

void AutoPickUI::SetUp()
{
    Open("BattleHelpUI.xml", "AutoPickTab", Placing::AsDrawn);
    SetHints({{PickBox, "AutoPickOpenCheckBox"},
              {PickLabel, "AutoPickOpenCheckBox"},
              {KindsLabel, "GUIID_AutoPickFilterText"}});
}

void AutoPickUI::Refresh()
{
    const AutoPickLogic& pick = AutoPickLogic::Instance();
    Find<UI::GUICheckBox>(PickBox)->SetChecked(pick.IsPickEnabled());
    for (uint8_t kind = 1; kind <= AutoPickLogic::KindCount; ++kind)
    {
        // Kinds count from 1, so box 280101 is kind 1. A checked box leaves its kind out. More
        // than 20 kinds would run into PickBox.
        Find<UI::GUICheckBox>(FirstKindBox + kind - 1)->SetChecked(pick.IsKindExcluded(kind));
    }
}

bool AutoPickUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    const auto* box = event.Is(UI::GUINotice::Checked) ? UI::As<UI::GUICheckBox>(event.Element) : nullptr;
    if (!box)
    {
        return false;
    }
    AutoPickLogic& pick = AutoPickLogic::Instance();
    // The way back: box 280103 gives kind 3. Any box other than PickBox is taken for a kind.
    box->GetID() == PickBox ? pick.SetPickEnabled(box->IsChecked())
                            : pick.SetKindExcluded(uint8_t(box->GetID() - FirstKindBox + 1), box->IsChecked());
    return true;
}
