/*
 * Moves the texts that rise from a head, in fixed steps. ImageTextGroup hands each text to one of
 * three stacks or to a track, and Update runs as many steps as the frame has, which may be none. A
 * stack goes from Rising to MakingRoom to ZoomingIn and back, for one new text at a time, while a
 * track moves all of its texts at once. Each step first keeps the old state in Before, from which
 * GetSeen mixes what is seen. Up is negative, so heights are negated places.
 */
#include "UILogic/headtext/ImageTextGroup.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr float RisePerStep = 2 * float(FrameInfo::StepTime) / 22.2222f;
constexpr float TopOfStack = 150;
constexpr float LargeScale = 2;
constexpr size_t MostTexts = 20;
}

void ImageTextStack::Add(ImageText text)
{
    if (Pending.size() < MostTexts) // else it would come much too late
    {
        Pending.push_back(std::move(text));
        // Has an effect only while the stack is Rising; otherwise Step fetches the text later.
        BeginNext();
    }
}

void ImageTextStack::BeginNext()
{
    constexpr int32_t steps = 10;
    if (Current != Phase::Rising || Pending.empty())
    {
        return;
    }
    // The foot of the newest text tells how much is free: at 25, a text 40 high lacks 15. The
    // speed then falls from 2 * 15 / 10 = 3 to 0.
    const float height = Shown.empty() ? TopOfStack : -Shown.back().Now.Place.Y;
    RoomLacking = std::trunc(std::max(Pending.front().Size.Y - height, 0.0f));
    Motion = {2 * RoomLacking / float(steps), 0, steps};
    Current = Phase::MakingRoom;
}

void ImageTextStack::Step()
{
    for (ImageText& text : Shown)
    {
        text.Before = text.Now;
    }
    switch (Current)
    {
    case Phase::Rising:
        Lift(RisePerStep);
        BeginNext();
        break;
    case Phase::MakingRoom: MakeRoom(); break;
    case Phase::ZoomingIn: ZoomIn(); break;
    }
    FadeTop();
}

void ImageTextStack::Lift(float height)
{
    for (ImageText& text : Shown)
    {
        text.Now.Place.Y -= height;
    }
}

void ImageTextStack::MakeRoom()
{
    const float height = Motion.Step();
    Lift(height);
    // Cut to whole pixels, so this can end before the ten steps: of 15, the first step lifts 2.85
    // and leaves 12.
    RoomLacking = std::trunc(RoomLacking - height);
    if (RoomLacking <= 0 || Motion.IsOver())
    {
        // It stays in Pending until now, so GetLoad counts it and front() is valid throughout this
        // phase.
        Shown.push_back(std::move(Pending.front()));
        Pending.erase(Pending.begin());
        Motion = {0.9f, 1.3f, 5};
        Current = Phase::ZoomingIn;
    }
}

void ImageTextStack::ZoomIn()
{
    const float scale = Motion.Step();
    ImageText& newest = Shown.back();
    // Here Motion yields the scale itself: 0.94, 1.02, 1.1, 1.18. Its last step returns 0, so the
    // end has to be set to 1.
    newest.Now.Scale = Motion.IsOver() ? 1 : scale;
    // At scale 1.1 a text 40 high lifts the older ones by 4. At 0.94 they sink a little.
    const float growth = newest.Size.Y * (newest.Now.Scale - 1);
    Lift(growth);
    newest.Now.Place.Y += growth; // it stays itself
    if (Motion.IsOver())
    {
        Current = Phase::Rising;
    }
}

void ImageTextStack::FadeTop()
{
    constexpr float fade = 40;
    if (Shown.empty() || -Shown.front().Now.Place.Y <= TopOfStack)
    {
        return;
    }
    float& alpha = Shown.front().Now.Alpha;
    if (alpha == 0)
    {
        Shown.erase(Shown.begin());
        return;
    }
    // From 255 it falls by 40 a step to 55, then straight to 0. The text goes one step later, so
    // that last change can still be seen.
    alpha = alpha < 2 * fade ? 0 : alpha - fade;
}

size_t ImageTextStack::GetLoad() const
{
    // It is 0 only when nothing waits and the stack is Rising; a last text that still zooms in
    // counts as 1.
    return Pending.empty() ? Current != Phase::Rising : Pending.size();
}

float ImageTextStack::GetWidth() const
{
    constexpr float emptyWidth = 50;
    float width = 0;
    for (const ImageText& text : Shown)
    {
        width = std::max(width, text.Size.X);
    }
    return Shown.empty() ? emptyWidth : width;
}

void ImageTextTrack::Add(ImageText text)
{
    constexpr float distance = 300, hugeScale = 4;
    constexpr int32_t slideSteps = 6, zoomSteps = 3;
    if (Entries.size() >= MostTexts)
    {
        Entries.erase(Entries.begin());
    }
    if (Kind == Way::Slide)
    {
        // The steps to the left are about 91.7, 75, 58.3, 41.7, 25 and 0.
        Entries.push_back({std::move(text), {2 * distance / float(slideSteps), 0, slideSteps}});
        return;
    }
    // Both are set, or a frame before the first step would mix from scale 1.
    text.Now.Scale = text.Before.Scale = hugeScale;
    Entries.push_back({std::move(text), {hugeScale, LargeScale, zoomSteps}});
}

void ImageTextTrack::Step()
{
    constexpr uint32_t rest = 2000 / FrameInfo::StepTime;
    constexpr float fade = 5;
    std::erase_if(Entries, [](const Entry& entry) { return entry.Text.Now.Alpha == 0; });
    for (Entry& entry : Entries)
    {
        ImageText::State& now = entry.Text.Now;
        entry.Text.Before = now;
        if (entry.Motion.IsOver())
        {
            // After its rest a text loses 5 a step, so 255 takes 51 steps.
            now.Alpha = ++entry.StepsRested >= rest ? std::max(now.Alpha - fade, 0.0f) : now.Alpha;
            continue;
        }
        const float change = entry.Motion.Step();
        if (Kind == Way::Slide)
        {
            now.Place.X -= change;
        }
        else
        {
            now.Scale = entry.Motion.IsOver() ? LargeScale : change;
        }
    }
}

void ImageTextGroup::Add(ImageText text, FloatTextLane lane)
{
    switch (lane)
    {
    case FloatTextLane::Rising: ChooseStack().Add(std::move(text)); break;
    case FloatTextLane::Sliding: Sliding.Add(std::move(text)); break;
    case FloatTextLane::Zooming: Zooming.Add(std::move(text)); break;
    }
}

// The one in the middle, or else the less busy one beside it.
ImageTextStack& ImageTextGroup::ChooseStack()
{
    auto rank = [this](StackPlace stack)
    { return std::pair(Stacks[stack].GetLoad(), Stacks[stack].GetShown().size()); };
    // The middle one is taken as soon as its load is 0, even if older texts still rise there. On a
    // tie it is the left one.
    return Stacks[Stacks[Middle].GetLoad() == 0 ? Middle : rank(Left) <= rank(Right) ? Left : Right];
}

void ImageTextGroup::Update()
{
    for (uint32_t step = 0; step < CurrentFrame.Steps; ++step)
    {
        std::ranges::for_each(Stacks, &ImageTextStack::Step);
        Sliding.Step();
        Zooming.Step();
    }
}

bool ImageTextGroup::IsEmpty() const
{
    return std::ranges::all_of(Stacks, &ImageTextStack::IsEmpty) && Sliding.IsEmpty() && Zooming.IsEmpty();
}

UI::GUIPoint ImageTextGroup::GetCorner(StackPlace stack) const
{
    constexpr float gap = 10, drop = 10;
    if (stack == Middle)
    {
        return {};
    }
    // With 60 in the middle and an empty side, which counts as 50, this is 55 + 10 = 65.
    const float distance = (Stacks[Middle].GetWidth() + Stacks[stack].GetWidth()) / 2 + gap;
    return {std::trunc(stack == Left ? -distance : distance), drop};
}
