#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <deque>
#include <string>

struct Announcement
{
    int32_t Number; // the first one is 1
    int64_t Time;   // the server's
    std::u16string Text;
};

class IAnnouncementEvent : public virtual ListenerBase
{
public:
    virtual void OnAnnouncementChanged() = 0;

protected:
    ~IAnnouncementEvent() = default;
};

// What has been announced since the game began. Servers may go on for ever: only the latest are kept, and of a long one
// its beginning.
class AnnouncementList final : public Singleton<AnnouncementList>
{
public:
    static constexpr size_t MostKept = 200, MostLetters = 1000;

    void AddListener(IAnnouncementEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IAnnouncementEvent* listener) { Listeners.Remove(listener); }

    void Add(std::u16string_view text);

    size_t GetCount() const { return All.size(); }
    // 0 is the newest one; null when there are not so many.
    const Announcement* GetNewest(size_t index) const { return index < All.size() ? &All[index] : nullptr; }

    // Of those that are kept.
    size_t CountUnread() const;
    void MarkRead() { LastRead = Last; }

private:
    std::deque<Announcement> All;
    int32_t Last = 0, LastRead = 0; // numbers
    Register<IAnnouncementEvent> Listeners;
};
