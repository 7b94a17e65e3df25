#pragma once

#include "core/config/FrameInfo.h"
#include "gui/draw/GUIRect.h"

#include <cstdint>
#include <string>

// A number or word that rises from a head.
struct ImageText
{
    struct State
    {
        UI::GUIPoint Place; // of the middle of its foot
        float Scale = 1;
        float Alpha = 255;
    };

    std::u16string Text;
    uint32_t Color;    // 0xAARRGGBB
    UI::GUIPoint Size; // before it is scaled

    // After the latest step and before it. Places count from where it begins.
    State Now = {}, Before = {};

    // It is seen on the way between the two, as those are below it.
    State GetSeen(UI::GUIPoint begin) const
    {
        auto mix = [](float from, float to) { return from + (to - from) * CurrentFrame.StepPart; };
        return {{begin.X + mix(Before.Place.X, Now.Place.X), begin.Y + mix(Before.Place.Y, Now.Place.Y)},
                mix(Before.Scale, Now.Scale),
                mix(Before.Alpha, Now.Alpha)};
    }
};

// A speed that changes evenly from one value to another, in so many steps.
class AccelerationPosPolicy
{
public:
    AccelerationPosPolicy() = default;
    AccelerationPosPolicy(float from, float to, int32_t steps)
        : Speed(from), Change((to - from) / float(steps)), StepsLeft(steps)
    {
    }

    // What the next step adds; 0 with the last one and from then on.
    float Step()
    {
        if (StepsLeft == 0 || --StepsLeft == 0)
        {
            return 0;
        }
        Speed += Change;
        return Speed - Change / 2;
    }
    bool IsOver() const { return StepsLeft == 0; }

private:
    float Speed = 0, Change = 0;
    int32_t StepsLeft = 0;
};
