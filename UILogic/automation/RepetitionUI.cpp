#include "UILogic/automation/RepetitionUI.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/social/team/TeamLogic.h"

void RepetitionUI::SetUp()
{
    Open("RepetitionUI.xml", "RepMainWnd");
    RepetitionLogic::Instance().AddListener(this);
}

void RepetitionUI::OnRepetitionTime(RepetitionState state, uint32_t seconds)
{
    constexpr uint32_t minute = 60;
    constexpr float rim = 6;
    if (state == RepetitionState::None)
    {
        return Hide();
    }
    const std::u16string colour = seconds >= minute ? u"|cff00ff00" : u"|cffff0000";
    Find("RemainTimeText")
        ->SetText(colour + RepetitionLogic::GetText(state) + Format(u"%u", seconds / minute) +
                  GetMessageText("Minute") + Format(u"%u", seconds % minute) + GetMessageText("Second"));
    const UI::ElementRef<> button = Find("ActivateBn");
    button->SetVisible(TeamLogic::Instance().IsLeader());
    UI::GUIRect place = GetWindow()->GetLocalRect();
    place.Bottom = place.Top + (button->IsVisible() ? button->GetLocalRect().Bottom + rim : button->GetLocalRect().Top);
    GetWindow()->SetRect(place);
    if (!IsShown())
    {
        Show();
    }
}

bool RepetitionUI::OnClick(int32_t)
{
    RepetitionLogic::Instance().RequestActivate();
    return true;
}
