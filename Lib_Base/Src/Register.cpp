#include "Lib_Base/Inc/Register.h"

#include <algorithm>
#include <utility>

AnyRegister::~AnyRegister()
{
    for (const Entry& entry : Entries)
    {
        Leave(entry);
    }
}

bool AnyRegister::Add(void* listener, ListenerBase* base)
{
    auto found = std::ranges::find(Entries, listener, &Entry::Who);
    if (found == Entries.end())
    {
        Entries.push_back({listener, base, true});
        base->Joined.push_back(this);
        return true;
    }
    // One that left during this walk takes its old place, or a listener that leaves and returns in each call would be
    // called for ever.
    return !std::exchange(found->Active, true);
}

void AnyRegister::Remove(const void* listener)
{
    if (auto found = std::ranges::find(Entries, listener, &Entry::Who); found != Entries.end())
    {
        found->Active = false;
        HasGaps = true;
        CleanUp();
    }
}

void AnyRegister::Clear()
{
    for (Entry& entry : Entries)
    {
        entry.Active = false;
    }
    HasGaps = true;
    CleanUp();
}

bool AnyRegister::Contains(const void* listener) const
{
    return std::ranges::any_of(Entries, [&](const Entry& entry) { return entry.Who == listener && entry.Active; });
}

size_t AnyRegister::GetCount() const
{
    return HasGaps ? std::ranges::count(Entries, true, &Entry::Active) : Entries.size();
}

// The listener may be no more than its base by now.
void AnyRegister::RemoveBase(const ListenerBase* listener)
{
    std::ranges::find(Entries, listener, &Entry::Base)->Active = false;
    HasGaps = true;
    CleanUp();
}

// Another one may soon live at its address.
void AnyRegister::Forget(const ListenerBase* listener)
{
    *std::ranges::find(Entries, listener, &Entry::Base) = {};
}

void AnyRegister::Leave(const Entry& entry)
{
    if (entry.Base)
    {
        std::erase(entry.Base->Joined, this);
    }
}

// Only after the outermost walk: the others still count on the places.
void AnyRegister::CleanUp()
{
    if (Walks == 0 && HasGaps)
    {
        std::erase_if(Entries, [this](const Entry& entry) { return !entry.Active && (Leave(entry), true); });
        HasGaps = false;
    }
}

void ListenerBase::StopListening()
{
    for (AnyRegister* each : std::vector(Joined))
    {
        each->RemoveBase(this);
    }
}

ListenerBase::~ListenerBase()
{
    StopListening();
    for (AnyRegister* each : Joined) // those that are walked now
    {
        each->Forget(this);
    }
}
