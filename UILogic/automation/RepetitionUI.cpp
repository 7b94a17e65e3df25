/*
 * Shows the time left as RepetitionLogic reports it. The first report opens the window and the
 * state None closes it; a click on the button goes back as a request.
 */
#include "UILogic/automation/RepetitionUI.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/team/TeamLogic.h"

void RepetitionUI::SetUp()
{
    Open("RepetitionUI.xml", "RepMainWnd");
    RepetitionLogic::Instance().AddListener(this);
}

void RepetitionUI::OnRepetitionTime(RepetitionState state, uint32_t seconds)
{
    constexpr uint32_t minute = 60;
    if (state == RepetitionState::None)
    {
        OnRepetitionProgress(u""); // the next one begins with nothing
        return Hide();
    }
    // Green from one minute on, red below: 75 seconds are shown as 1 and 15 in green, 59 as 0 and
    // 59 in red.
    const std::u16string colour = seconds >= minute ? u"|cff00ff00" : u"|cffff0000";
    Find("RemainTimeText")
        ->SetText(colour + RepetitionLogic::GetText(state) + Format(u"%u", seconds / minute) +
                  GetMessageText("Minute") + Format(u"%u", seconds % minute) + GetMessageText("Second"));
    // Asked with each report, so the button follows a change of leader.
    Find("ActivateBn")->SetVisible(TeamLogic::Instance().IsLeader());
    if (!IsShown())
    {
        Show();
    }
}

bool RepetitionUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    const bool isButton = event.Is(UI::GUINotice::Clicked) && event.Element == Find("ActivateBn").Get();
    if (isButton)
    {
        RepetitionLogic::Instance().RequestActivate();
    }
    return isButton;
}
