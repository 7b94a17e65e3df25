#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/TimeTools.h"

#include <deque>
#include <string>

struct Announcement
{
    int64_t Time; // the server's
    std::u16string Text;
};

class IAnnouncementEvent : public virtual ListenerBase
{
public:
    virtual void OnAnnouncementChanged() = 0;

protected:
    ~IAnnouncementEvent() = default;
};

// All that has been announced since the game began.
class AnnouncementList final : public Singleton<AnnouncementList>
{
public:
    void AddListener(IAnnouncementEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IAnnouncementEvent* listener) { Listeners.Remove(listener); }

    void Add(std::u16string text)
    {
        All.push_front({TimeTools::GetServerTime(), std::move(text)});
        Listeners.Notify([](IAnnouncementEvent& listener) { listener.OnAnnouncementChanged(); });
    }

    size_t GetCount() const { return All.size(); }
    // 0 is the newest one; null when there are not so many.
    const Announcement* GetNewest(size_t index) const { return index < All.size() ? &All[index] : nullptr; }

private:
    std::deque<Announcement> All;
    Register<IAnnouncementEvent> Listeners;
};
