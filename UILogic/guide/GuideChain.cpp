/*
 * Runs one guide chain. The constructor pairs the chain's records with kinds, and from then on the
 * steps are polled: Advance passes those that are done, Point shows the current one by a tip, an
 * arrow or a pop-up, and OnUIEvent reacts when the player uses the widget that a step waits for.
 * All of them work on Current, the first step not yet passed, and on Shown, the entry that the tip
 * or arrow belongs to. Steps is filled only in the constructor, so Shown can point into it.
 */
#include "UILogic/guide/GuideChain.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "gui/widget/GUIManager.h"
#include "records/GuideRecords.h"
#include "UILogic/guide/RookieGuidePopupWin.h"

using Pointer = GuideKind::Pointer;

namespace
{
// On the screen, and not behind another window.
bool IsSeen(const UI::ElementRef<>& target)
{
    if (!target || !target->IsOnScreen())
    {
        return false;
    }
    UI::GUIManager& screen = UI::GUIManager::Instance();
    const UI::GUIRect place = target->GetRect();
    // Tests the middle of the widget. Only top-level windows are compared, so a neighbour in the
    // same window does not count as covering it.
    UI::IGUIElement* top = screen.HitTest({(place.Left + place.Right) / 2, (place.Top + place.Bottom) / 2});
    return !top || top == &screen || &top->GetTopLevel() == &target->GetTopLevel();
}
}

GuideChain::GuideChain(uint32_t id, const GuideChainRecord& record, uint32_t firstStep) : Id(id)
{
    const bool isQuest = record.Module == "Quest";
    const std::span<const GuideKind> kinds = GetGuideKinds(id);
    const size_t count = record.Steps.size();
    for (size_t i = 0; i < count; ++i)
    {
        const GuideStepRecord& step = record.Steps[i];
        // Kinds are matched from the end: with 5 records and 3 kinds, records 0 and 1 get none,
        // and record 2 (left = 3) gets kinds[0].
        const size_t left = count - i; // the last kind is for the last step
        const GuideKind* kind = isQuest                ? FindQuestGuideKind(step.Type)
                                : left <= kinds.size() ? &kinds[kinds.size() - left]
                                                       : nullptr;
        if (kind)
        {
            // Counts only the steps that are kept. If records 0 and 1 are left out and firstStep
            // is 3, Current becomes 1, which is record 3.
            Current += i < firstStep;
            Steps.push_back({uint32_t(i),
                             kind,
                             {.Record = step,
                              .Quest = record.BindID ? record.BindID : record.Steps.front().BindID,
                              .NextType = left > 1 ? record.Steps[i + 1].Type : 0}});
        }
    }
    if (!IsOver())
    {
        Report(Steps[Current].Index);
    }
}

// The server knows how far he is, and begins there the next time. It does so at the first step anyway.
void GuideChain::Report(uint32_t step) const
{
    if (step != 0)
    {
        SendRecord(GuideStepRequest{Id, step});
    }
}

void GuideChain::Finish()
{
    PointNowhere();
    // Reports use record numbers, not positions in Steps. After a last step with index 4, the
    // server gets 5.
    const uint32_t finished = Steps[Current++].Index;
    Report(IsOver() ? finished + 1 : Steps[Current].Index);
}

void GuideChain::Advance()
{
    while (!IsOver() && HasPassed(Steps[Current]))
    {
        Finish();
    }
}

void GuideChain::ClosePopUp() const
{
    // The pop-up window is shared by all chains, so it is hidden only if this chain's current step
    // has opened it.
    if (!IsOver() && Steps[Current].Step.HasPopUp)
    {
        RookieGuidePopupWin::Instance().Hide();
    }
}

void GuideChain::Follow()
{
    Tip.Follow();
    Arrow.Follow();
}

bool GuideChain::HasPassed(Entry& entry) const
{
    const bool isDone = entry.Kind->IsDone && entry.Kind->IsDone(entry.Step);
    if (isDone)
    {
        ClosePopUp(); // nobody has to read it any more
    }
    // The window is also hidden before the step has opened it, hence the test of HasPopUp first.
    return isDone || (entry.Step.HasPopUp && !RookieGuidePopupWin::Instance().IsShown());
}

void GuideChain::Point()
{
    auto& [index, kind, step] = Steps[Current];
    if (kind->How == Pointer::PopUp)
    {
        // A kind that names a notice waits for that click before its pop-up may open.
        const bool isDue =
            (kind->Ends == UI::GUINotice::None || step.WasClicked) && (!kind->IsDue || kind->IsDue(step));
        // Open refuses while another pop-up is up; HasPopUp then stays false, and the next call of
        // Point tries again.
        step.HasPopUp =
            step.HasPopUp || (isDue && RookieGuidePopupWin::Instance().Open(step.Record.StringParam, step.Record.Tips));
        return;
    }
    // After he has closed the window, or given the quest up, the player is led there again: by the last step that has
    // something to point at.
    for (size_t i = Current + 1; i-- > 0;)
    {
        Entry& entry = Steps[i];
        // Kinds of the other two sorts may have no Target function, so it is not called for them.
        const bool points = entry.Kind->How == Pointer::Tip || entry.Kind->How == Pointer::Arrow;
        const UI::ElementRef<> target = points ? entry.Kind->Target(entry.Step) : UI::ElementRef<>();
        if (IsSeen(target))
        {
            return PointAt(entry, *target);
        }
    }
    PointNowhere();
}

void GuideChain::PointAt(Entry& entry, UI::IGUIElement& target)
{
    // The message goes out only when the mark changes to another entry, not at each call.
    if (Shown != &entry)
    {
        PointNowhere();
        Shown = &entry;
        if (entry.Kind->How == Pointer::Arrow && !entry.Step.Record.Tips.empty())
        {
            GetPlayerNotices().ShowMessage(entry.Step.Record.Tips, IPlayerNotices::Line); // it has no words of its own
        }
    }
    entry.Kind->How == Pointer::Tip ? Tip.Show(entry.Step.Record.Tips, target) : Arrow.Attach(target);
}

void GuideChain::PointNowhere()
{
    Tip.Hide();
    Arrow.Stop();
    Shown = nullptr;
}

bool GuideChain::IsAnswer(Entry& entry, const UI::GUIEvent& event)
{
    const bool mayEnd = entry.Kind->Ends != UI::GUINotice::None && event.Is(entry.Kind->Ends);
    const UI::ElementRef<> target = mayEnd ? entry.Kind->Target(entry.Step) : UI::ElementRef<>();
    return target && event.Element->IsInside(*target);
}

void GuideChain::OnUIEvent(const UI::GUIEvent& event)
{
    // Both answers are taken before anything changes, because Finish clears Shown and moves
    // Current.
    const bool answersShown = Shown && IsAnswer(*Shown, event); // he may have been led there again
    const bool answersCurrent = !IsOver() && IsAnswer(Steps[Current], event);
    if (answersShown)
    {
        Shown->Step.WasClicked = true;
    }
    if (answersCurrent)
    {
        Steps[Current].Step.WasClicked = true;
        // For a pop-up step the click only makes the pop-up due; Point opens it later.
        Steps[Current].Kind->How == Pointer::PopUp ? void() : Finish();
    }
}
