#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

class ListenerBase;

// What registers of all kinds have in common: compiled once, for there are hundreds of kinds.
class AnyRegister
{
public:
    AnyRegister(const AnyRegister&) = delete;
    AnyRegister& operator=(const AnyRegister&) = delete;

    void Clear();
    bool IsEmpty() const { return GetCount() == 0; }
    size_t GetCount() const;

protected:
    AnyRegister() = default;
    ~AnyRegister();

    bool Add(void* listener, ListenerBase* base);
    void Remove(const void* listener);
    bool Contains(const void* listener) const;

    // While one of these lives, nobody loses his place.
    class Walking
    {
    public:
        explicit Walking(AnyRegister& walked) : Walked(walked) { ++Walked.Walks; }
        ~Walking()
        {
            --Walked.Walks;
            Walked.CleanUp();
        }
        Walking(const Walking&) = delete;
        Walking& operator=(const Walking&) = delete;

    private:
        AnyRegister& Walked;
    };

    struct Entry
    {
        void* Who; // null once it has ended
        ListenerBase* Base;
        bool Active;
    };
    std::vector<Entry> Entries;

private:
    friend class ListenerBase;

    void RemoveBase(const ListenerBase* listener);
    void Forget(const ListenerBase* listener); // one that was removed
    void Leave(const Entry& entry);
    void CleanUp();

    uint32_t Walks = 0;
    bool HasGaps = false;
};

// Virtual base of those who listen: whoever listens to several things has one list of registers, and leaves them all
// when he ends.
class ListenerBase
{
public:
    // Leaves them now; who registers again listens again.
    void StopListening();

protected:
    ListenerBase() = default;
    ListenerBase(const ListenerBase&) {} // a copy listens to nobody
    ListenerBase& operator=(const ListenerBase&) { return *this; }
    ~ListenerBase();

private:
    friend class AnyRegister;
    std::vector<AnyRegister*> Joined; // those with an entry for this one
};

// Non-owning listeners, called in the order of their registration. A listener may remove itself or others and add
// new ones inside its call: the removed are skipped from then on, the new ones are reached in the same walk.
template <typename Listener>
class Register : public AnyRegister
{
public:
    // False when it is registered already.
    bool Add(Listener* listener)
    {
        static_assert(
            !requires(ListenerBase * base) { static_cast<Listener*>(base); }, "ListenerBase has to be a virtual base");
        return AnyRegister::Add(listener, listener);
    }
    void Remove(Listener* listener) { AnyRegister::Remove(listener); }
    bool Contains(const Listener* listener) const { return AnyRegister::Contains(listener); }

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
    template <typename Call>
    bool Walk(Call& call, size_t end)
    {
        Walking walking(*this);
        for (size_t i = 0; i < end && i < Entries.size(); ++i)
        {
            if (Entries[i].Active && call(*static_cast<Listener*>(Entries[i].Who)))
            {
                return true;
            }
        }
        return false;
    }
};
