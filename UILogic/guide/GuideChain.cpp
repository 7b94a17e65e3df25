#include "UILogic/guide/GuideChain.h"

#include "core/message/SendRecord.h"
#include "gui/widget/GUIEvent.h"
#include "UILogic/guide/RookieGuidePopupWin.h"

GuideChain::GuideChain(uint32_t id, const GuideChainRecord& record, uint32_t firstStep) : Id(id)
{
    const bool isQuest = record.Module == "Quest";
    const std::span<const std::string_view> names = GetGuideKindNames(id);
    const size_t count = record.Steps.size();
    for (size_t i = firstStep; i < count; ++i)
    {
        const GuideStepRecord& step = record.Steps[i];
        const size_t left = count - i; // the last kind is for the last step
        const GuideKind* kind = isQuest                ? FindQuestGuideKind(step.Type)
                                : left <= names.size() ? &GetGuideKind(names[names.size() - left])
                                                       : nullptr;
        if (kind)
        {
            Steps.push_back({uint32_t(i), kind, {.Record = step, .Quest = isQuest ? record.BindID : step.BindID}});
        }
    }
    if (!Steps.empty())
    {
        Report(Steps.front().Index);
    }
}

// The server knows how far he is, and begins there the next time. It does so at the first step anyway.
void GuideChain::Report(uint32_t step) const
{
    if (step != 0)
    {
        SendRecord(27501, Id, step);
    }
}

void GuideChain::Finish()
{
    Tip.Hide();
    Arrow.Stop();
    const uint32_t finished = Steps.front().Index;
    Steps.pop_front();
    Report(Steps.empty() ? finished + 1 : Steps.front().Index);
}

void GuideChain::Tick()
{
    while (!Steps.empty() && HasPassed(Steps.front()))
    {
        Finish();
    }
    if (!Steps.empty())
    {
        Point(Steps.front());
    }
}

bool GuideChain::HasPassed(Entry& entry)
{
    return entry.Step.HasPopUp ? !RookieGuidePopupWin::Instance().IsShown()
                               : entry.Kind->IsDone && entry.Kind->IsDone(entry.Step);
}

void GuideChain::Point(Entry& entry)
{
    const GuideKind& kind = *entry.Kind;
    GuideStep& step = entry.Step;
    if (kind.How == GuideKind::Pointer::PopUp)
    {
        const bool isDue = (kind.Ends == UI::GUINotice::None || step.WasClicked) && (!kind.IsDue || kind.IsDue(step));
        step.HasPopUp =
            step.HasPopUp || (isDue && RookieGuidePopupWin::Instance().Open(step.Record.StringParam, step.Record.Tips));
        return;
    }
    const UI::ElementRef<> target = kind.Target(step);
    const bool isSeen = target && target->IsOnScreen();
    if (kind.How == GuideKind::Pointer::Tip)
    {
        isSeen ? Tip.Show(step.Record.Tips, *target) : Tip.Hide();
    }
    else
    {
        isSeen ? Arrow.Attach(*target) : Arrow.Stop();
    }
}

void GuideChain::OnUIEvent(const UI::GUIEvent& event)
{
    if (Steps.empty() || Steps.front().Kind->Ends == UI::GUINotice::None || !event.Is(Steps.front().Kind->Ends))
    {
        return;
    }
    auto& [index, kind, step] = Steps.front();
    const UI::ElementRef<> target = kind->Target(step);
    if (!target || !event.Element->IsInside(*target))
    {
        return;
    }
    if (kind->How == GuideKind::Pointer::PopUp)
    {
        step.WasClicked = true;
    }
    else
    {
        Finish();
    }
}
