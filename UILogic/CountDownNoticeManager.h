#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <string>
#include <vector>

// Tells the player again and again how long it takes until something happens.
class CountDownNoticeManager final : public GameManager, public Singleton<CountDownNoticeManager>
{
public:
    // Both in seconds. In the text, "{%time}" gives way to those that are left.
    void Add(std::u16string text, int32_t total, int32_t interval);

    void SlowTick() override;
    void Release() override { Notices.clear(); }

private:
    struct TimedNotice
    {
        std::u16string Text;
        int32_t Interval;
        int32_t Next; // it is shown with so many seconds left, or fewer
        CountDownTimer Time;
    };
    std::vector<TimedNotice> Notices;
};
