/*
 * Turns the server's messages about an instance into a countdown and texts for the player. OnSync,
 * OnExclusion and OnClosing lead to Begin, which sets the state and starts the timer; SlowTick
 * then calls Tell when the number of seconds has changed. Tell shows the notices of the last
 * minute, informs the listeners and clears the state at zero. Results, prompts and progress leave
 * the countdown alone.
 */
#include "logic/automation/RepetitionLogic.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
constexpr char16_t Green[] = u"|cff00ff00", DarkGreen[] = u"|cff008800", Red[] = u"|cffff0000";
}

void RepetitionLogic::SetUp()
{
    using Self = RepetitionLogic;
    Receive(&Self::OnExclusion);
    Receive(&Self::OnClosing);
    Receive(&Self::OnSync);
    Receive(&Self::OnResult);
    Receive(&Self::OnPrompt);
    Receive(&Self::OnProgress);
}

std::u16string RepetitionLogic::GetText(RepetitionState state)
{
    // The state is the index, so the keys must keep the order of RepetitionState.
    constexpr const char* keys[] = {"", "Rep_ResidualTime", "Rep_LeaveTeamTime", "Rep_WaitResetTime",
                                    "Rep_AllLeaveTime"};
    return state == RepetitionState::None ? u"" : GetMessageText(keys[size_t(state)]);
}

void RepetitionLogic::OnSync(const RepetitionSync& sync)
{
    using enum RepetitionSync::State;
    Begin(sync.Now == Runs    ? RepetitionState::Running
          : sync.Now == Waits ? RepetitionState::AwaitsReset
                              : RepetitionState::None,
          sync.Seconds);
}

void RepetitionLogic::Begin(RepetitionState state, uint32_t seconds)
{
    State = state;
    LogSys("Instance: state %u, %u seconds", uint32_t(state), seconds);
    Remaining.Start(state == RepetitionState::None ? 0 : int32_t(std::min<uint32_t>(seconds, INT32_MAX)));
    // Tells at once, because SlowTick is silent without a state and listeners would never hear
    // that the countdown was ended.
    Tell(uint32_t(Remaining.GetRemaining()));
}

void RepetitionLogic::SlowTick()
{
    const auto seconds = uint32_t(Remaining.GetRemaining());
    if (State != RepetitionState::None && seconds != Told)
    {
        Tell(seconds);
    }
}

// In the last minute he reads every few seconds how many are left, wherever he looks.
void RepetitionLogic::Tell(uint32_t seconds)
{
    constexpr uint32_t lastMinute = 60, pause = 5;
    Told = seconds;
    // At zero the stored state is cleared, but the local copy keeps the old one. The last notice
    // can thus still name what ran out, while listeners get None.
    const RepetitionState state = seconds == 0 ? std::exchange(State, RepetitionState::None) : State;
    // Notices come at 60, 55 and so on down to 0. If no tick sees a multiple of 5, that notice is
    // left out.
    if (state != RepetitionState::None && seconds <= lastMinute && seconds % pause == 0)
    {
        GetPlayerNotices().ShowMessage(Red + GetText(state) + Format(u"%u", seconds), IPlayerNotices::Line);
    }
    Listeners.Notify([=, now = State](IRepetitionEvent& listener) { listener.OnRepetitionTime(now, seconds); });
}

void RepetitionLogic::OnResult(const RepetitionResult& result)
{
    const std::u16string text =
        result.IsComplete ? Green + GetMessageText("Rep_Complete") : Red + GetMessageText("Rep_Fail");
    GetPlayerNotices().ShowMessage(text);
}

void RepetitionLogic::OnPrompt(const RepetitionPrompt& prompt)
{
    constexpr uint8_t known[] = {1, 2, 3, 4, 5, 21, 22, 23, 30, 31, 32};
    constexpr uint8_t twofold = 31; // goes on in the next text
    if (std::ranges::count(known, prompt.Code) != 0)
    {
        TellPlayerAnyway(Format("Rep_Prompt_%u", prompt.Code));
    }
    // Code 31 shows the texts 31 and 32, one after the other; code 32 shows just its own.
    if (prompt.Code == twofold)
    {
        TellPlayerAnyway(Format("Rep_Prompt_%u", twofold + 1));
    }
}

void RepetitionLogic::OnProgress(const RepetitionProgress& progress)
{
    const std::u16string text = GetMessageText("Rep_CurProgress") + Format(u"%u/%u", progress.Count, progress.Total);
    const bool hasColor = text.starts_with(u"|c"); // that of the content
    // The added color is for the notice only; listeners get the text without it.
    GetPlayerNotices().ShowMessage(hasColor ? text : DarkGreen + text, IPlayerNotices::Line);
    Listeners.Notify([&](IRepetitionEvent& listener) { listener.OnRepetitionProgress(text); });
}

void RepetitionLogic::RequestActivate()
{
    const TeamLogic& team = TeamLogic::Instance();
    if (team.IsLeader())
    {
        SendRecord(RepetitionRequest{.Leader = GetMainPlayer().GetRoleId(), .Team = team.GetTeamInfo().Id});
    }
}
