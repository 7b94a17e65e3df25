/*
 * Keeps announcements with the newest in front and counts the unread ones by their running
 * numbers, not by a mark on each.
 */
#include "logic/chat/AnnouncementList.h"

#include "Lib_Base/Inc/TimeTools.h"

#include <algorithm>

void AnnouncementList::Add(std::u16string_view text)
{
    if (text.empty())
    {
        return;
    }
    std::u16string kept(text.substr(0, MostLetters));
    kept += text.size() > MostLetters ? u"…" : u"";
    All.push_front({++Last, TimeTools::GetServerTime(), std::move(kept)});
    if (All.size() > MostKept)
    {
        All.pop_back();
    }
    Listeners.Notify([](IAnnouncementEvent& listener) { listener.OnAnnouncementChanged(); });
}

size_t AnnouncementList::CountUnread() const
{
    // Unread ones may have been dropped: with Last at 250 and LastRead at 0, 200 are left to read.
    return std::min(size_t(Last - LastRead), All.size());
}
