/*
 * Shows the player's own double time, the given time and their sum, and sends his wish to start or
 * stop it. Scripts open the window, and changes reported by the manager lead to a later refresh.
 */
#include "UILogic/activity/DoubleExpUI.h"

#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"

constexpr int32_t WindowId = 363100, OwnTime = 363101, GivenTime = 363102, TotalTime = 363103, StartButton = 363104,
                  StopButton = 363105;

void DoubleExpUI::SetUp()
{
    Open("DoubleExpUI.xml", WindowId);
    DoubleExpManager::Instance().AddListener(this);
    for (const char* function : {"UIShow.ShowDoubleExpUI", "DoubleExpScript.showUI"})
    {
        LuaSystem::Instance().Bind(function, [] { Instance().Toggle(); });
    }
    RefreshLater();
}

// A minute that has begun counts whole.
void DoubleExpUI::Refresh()
{
    const DoubleExpManager& time = DoubleExpManager::Instance();
    // Rounds up: 60 seconds are 1 minute, 61 are 2, and 0 stays 0. The total is rounded by itself,
    // so 61 and 61 seconds show as 2 and 2 but together as 3.
    const auto show = [this](int32_t text, uint64_t seconds)
    { Find(text)->SetText(Format(u"%u", (seconds + 59) / 60) + GetMessageText("Minute")); };
    show(OwnTime, time.GetUserTime());
    show(GivenTime, time.GetSystemTime());
    show(TotalTime, uint64_t(time.GetUserTime()) + time.GetSystemTime());
    Find(StartButton)->SetEnable(!time.IsOn());
    Find(StopButton)->SetEnable(time.IsOn());
}

void DoubleExpUI::OnDoubleExpUsedUp()
{
    TellPlayer("DE_NoTimeClose");
}

bool DoubleExpUI::OnClick(int32_t id)
{
    // The request is made within the condition; the message appears only when the manager turns it
    // down.
    if (id == StartButton && !DoubleExpManager::Instance().RequestStart())
    {
        TellPlayer("DE_NoTime");
    }
    if (id == StopButton)
    {
        DoubleExpManager::Instance().RequestStop();
    }
    return id == StartButton || id == StopButton;
}
