#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

// Non-owning listeners, called in the order of their registration. A listener may remove itself or others and add
// new ones inside its call: the removed are skipped from then on, the new ones are reached in the same walk.
template <typename Listener>
class Register
{
public:
    // False when it is registered already.
    bool Add(Listener* listener)
    {
        if (Contains(listener))
        {
            return false;
        }
        Listeners.push_back(listener);
        return true;
    }

    void Remove(Listener* listener)
    {
        auto found = std::find(Listeners.begin(), Listeners.end(), listener);
        if (found == Listeners.end())
        {
            return;
        }
        *found = nullptr;
        HasGaps = true;
        CleanUp();
    }

    bool Contains(Listener* listener) const
    {
        return std::find(Listeners.begin(), Listeners.end(), listener) != Listeners.end();
    }

    bool IsEmpty() const { return GetCount() == 0; }
    size_t GetCount() const
    {
        return Listeners.size() - (HasGaps ? std::count(Listeners.begin(), Listeners.end(), nullptr) : 0);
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
        return Walk(call, Listeners.size());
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
        ++Walks;
        bool taken = false;
        for (size_t i = 0; i < std::min(end, Listeners.size()) && !taken; ++i)
        {
            taken = Listeners[i] && call(*Listeners[i]);
        }
        --Walks;
        CleanUp();
        return taken;
    }

    void CleanUp()
    {
        if (Walks == 0 && HasGaps)
        {
            std::erase(Listeners, nullptr);
            HasGaps = false;
        }
    }

    std::vector<Listener*> Listeners;
    uint32_t Walks = 0;
    bool HasGaps = false;
};
