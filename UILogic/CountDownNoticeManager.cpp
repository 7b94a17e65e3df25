/*
 * Holds a list of countdowns and, at each slow tick, shows those that are due, with the seconds
 * left in their text.
 */
#include "UILogic/CountDownNoticeManager.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"

void CountDownNoticeManager::Add(std::u16string text, int32_t total, int32_t interval)
{
    if (total >= 0)
    {
        // Next begins at the total, so the first tick already shows the notice.
        Notices.push_back({std::move(text), std::max(interval, 1), total, CountDownTimer()});
        Notices.back().Time.Start(total);
    }
}

void CountDownNoticeManager::SlowTick()
{
    for (TimedNotice& notice : Notices)
    {
        const int32_t left = notice.Time.GetRemaining();
        if (left <= notice.Next)
        {
            // Counted from what is left now, so a late tick skips what it missed: shown at 57 with
            // an interval of 10, it is next due at 47.
            notice.Next = left - notice.Interval;
            GetPlayerNotices().ShowMessage(ReplaceAll(notice.Text, u"{%time}", Format(u"%d", left)),
                                           IPlayerNotices::Line);
        }
    }
    std::erase_if(Notices, [](const TimedNotice& notice) { return notice.Time.IsTimeUp(); });
}
