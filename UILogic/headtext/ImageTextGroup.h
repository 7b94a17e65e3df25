#pragma once

#include "logic/world/effect/FloatText.h"
#include "UILogic/headtext/ImageText.h"

#include <array>
#include <vector>

// Texts that rise one after the other. A new one pushes those up that are in its way and jumps into view; then all of
// them rise, and fade high above the head.
class ImageTextStack
{
public:
    void Add(ImageText text);
    void Step();

    // How busy it is.
    size_t GetLoad() const;
    // Of the widest one; some room when there is none.
    float GetWidth() const;
    bool IsEmpty() const { return Shown.empty() && Pending.empty(); }
    const std::vector<ImageText>& GetShown() const { return Shown; }

private:
    enum class Phase
    {
        Rising,
        MakingRoom,
        ZoomingIn // the newest one
    };

    void BeginNext();
    void MakeRoom();
    void ZoomIn();
    void Lift(float height);
    void FadeTop();

    std::vector<ImageText> Shown, Pending; // the newest one last
    Phase Current = Phase::Rising;
    AccelerationPosPolicy Motion;
    float RoomLacking = 0;
};

// Texts that all go their way at once, stay there for a while and fade.
class ImageTextTrack
{
public:
    enum class Way
    {
        Slide, // to the left
        Zoom   // from very large to large
    };
    explicit ImageTextTrack(Way way) : Kind(way) {}

    void Add(ImageText text);
    void Step();
    bool IsEmpty() const { return Entries.empty(); }

    template <typename Call>
    void ForEach(Call call) const
    {
        std::ranges::for_each(Entries, call, &Entry::Text);
    }

private:
    struct Entry
    {
        ImageText Text;
        AccelerationPosPolicy Motion;
        uint32_t StepsRested = 0;
    };

    Way Kind;
    std::vector<Entry> Entries; // the oldest one first
};

// All that rises from one head.
class ImageTextGroup
{
public:
    void Add(ImageText text, FloatTextLane lane);
    // In each frame.
    void Update();
    bool IsEmpty() const;

    // Calls `call` for what is seen in this frame: each text with its state, and its place counts from the head.
    template <typename Call>
    void ForEach(Call call) const;

private:
    enum StackPlace
    {
        Middle,
        Left,
        Right
    };
    ImageTextStack& ChooseStack();
    UI::GUIPoint GetCorner(StackPlace stack) const;

    std::array<ImageTextStack, 3> Stacks;
    ImageTextTrack Sliding{ImageTextTrack::Way::Slide}, Zooming{ImageTextTrack::Way::Zoom};
};

template <typename Call>
void ImageTextGroup::ForEach(Call call) const
{
    auto show = [&](const ImageText& text, UI::GUIPoint from) { call(text, text.GetSeen(from)); };
    for (StackPlace stack : {Middle, Left, Right})
    {
        const UI::GUIPoint corner = GetCorner(stack);
        for (const ImageText& text : Stacks[stack].GetShown())
        {
            show(text, corner);
        }
    }
    Sliding.ForEach([&](const ImageText& text) { show(text, {}); });
    Zooming.ForEach([&](const ImageText& text) { show(text, {100, 0}); });
}
