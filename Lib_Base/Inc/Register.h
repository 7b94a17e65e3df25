#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

class AnyRegister
{
public:
    virtual void RemoveBase(const class ListenerBase* listener) = 0;
    virtual void Forget(const ListenerBase* listener) = 0; // one that was removed

protected:
    ~AnyRegister() = default;
};

// Virtual base of those who listen: whoever listens to several things has one list of registers, and leaves them all
// when he ends.
class ListenerBase
{
public:
    // Leaves them now; who registers again listens again.
    void StopListening()
    {
        for (AnyRegister* each : std::vector(Joined))
        {
            each->RemoveBase(this);
        }
    }

protected:
    ListenerBase() = default;
    ListenerBase(const ListenerBase&) {} // a copy listens to nobody
    ListenerBase& operator=(const ListenerBase&) { return *this; }
    ~ListenerBase()
    {
        StopListening();
        for (AnyRegister* each : Joined) // those that are walked now
        {
            each->Forget(this);
        }
    }

private:
    template <typename Listener>
    friend class Register;
    std::vector<AnyRegister*> Joined; // those with an entry for this one
};

// Non-owning listeners, called in the order of their registration. A listener may remove itself or others and add
// new ones inside its call: the removed are skipped from then on, the new ones are reached in the same walk.
template <typename Listener>
class Register : public AnyRegister
{
public:
    Register() = default;
    Register(const Register&) = delete;
    Register& operator=(const Register&) = delete;
    ~Register()
    {
        for (const Entry& entry : Entries)
        {
            Leave(entry);
        }
    }

    // False when it is registered already.
    bool Add(Listener* listener)
    {
        static_assert(
            !requires(ListenerBase * base) { static_cast<Listener*>(base); }, "ListenerBase has to be a virtual base");
        auto found = Find(listener);
        if (found == Entries.end())
        {
            Entries.push_back({listener, listener, true});
            GetJoined(listener).push_back(this);
            return true;
        }
        // One that left during this walk takes its old place, or a listener that leaves and returns in each call would
        // be called for ever.
        return !std::exchange(found->Active, true);
    }

    void Remove(Listener* listener)
    {
        if (auto found = Find(listener); found != Entries.end())
        {
            found->Active = false;
            HasGaps = true;
            CleanUp();
        }
    }

    void Clear()
    {
        for (Entry& entry : Entries)
        {
            entry.Active = false;
        }
        HasGaps = true;
        CleanUp();
    }

    bool Contains(const Listener* listener) const
    {
        return std::any_of(Entries.begin(), Entries.end(),
                           [&](const Entry& entry) { return entry.Who == listener && entry.Active; });
    }

    bool IsEmpty() const { return GetCount() == 0; }
    size_t GetCount() const
    {
        auto isActive = [](const Entry& entry) { return entry.Active; };
        return HasGaps ? std::count_if(Entries.begin(), Entries.end(), isActive) : Entries.size();
    }

    // Calls `call` for each listener until one answers true.
    template <typename Call>
    bool NotifyUntil(Call call)
    {
        return Walk(call, SIZE_MAX);
    }

    // The same, but who joins during the walk is not reached in it.
    template <typename Call>
    bool NotifyPresentUntil(Call call)
    {
        return Walk(call, Entries.size());
    }

    template <typename Call>
    void Notify(Call call)
    {
        NotifyUntil(
            [&](Listener& listener)
            {
                call(listener);
                return false;
            });
    }

private:
    struct Entry
    {
        Listener* Who; // null once it has ended
        ListenerBase* Base;
        bool Active;
    };

    static std::vector<AnyRegister*>& GetJoined(ListenerBase* listener) { return listener->Joined; }

    void Leave(const Entry& entry)
    {
        if (entry.Base)
        {
            std::erase(GetJoined(entry.Base), this);
        }
    }

    // The listener may be no more than its base by now.
    void RemoveBase(const ListenerBase* listener) override
    {
        std::ranges::find(Entries, listener, &Entry::Base)->Active = false;
        HasGaps = true;
        CleanUp();
    }

    // Another one may soon live at its address.
    void Forget(const ListenerBase* listener) override { *std::ranges::find(Entries, listener, &Entry::Base) = {}; }

    auto Find(const Listener* listener)
    {
        return std::find_if(Entries.begin(), Entries.end(), [&](const Entry& entry) { return entry.Who == listener; });
    }

    template <typename Call>
    bool Walk(Call& call, size_t end)
    {
        ++Walks;
        bool taken = false;
        for (size_t i = 0; i < std::min(end, Entries.size()) && !taken; ++i)
        {
            taken = Entries[i].Active && call(*Entries[i].Who);
        }
        --Walks;
        CleanUp();
        return taken;
    }

    // Only after the outermost walk: the others still count on the places.
    void CleanUp()
    {
        if (Walks == 0 && HasGaps)
        {
            std::erase_if(Entries, [this](const Entry& entry) { return !entry.Active && (Leave(entry), true); });
            HasGaps = false;
        }
    }

    std::vector<Entry> Entries;
    uint32_t Walks = 0;
    bool HasGaps = false;
};
