#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ThingPlace.h"

class IPetEvent : public virtual ListenerBase
{
public:
    // The player has other pets now, or something of one is different: its numbers, its skills, what it is at.
    virtual void OnPetsChanged() {}
    // One has come out, or went back.
    virtual void OnPetCalled(uint32_t /*pet*/) {}
    // He wants to hatch the egg that lies there.
    virtual void OnHatchingWanted(const ThingPlace& /*egg*/) {}

protected:
    ~IPetEvent() = default;
};

// Tells windows and scripts of the player's pets.
class PetEventHub final : public Register<IPetEvent>, public Singleton<PetEventHub>
{
public:
    void NotifyChanged()
    {
        Notify([](IPetEvent& listener) { listener.OnPetsChanged(); });
    }
    void NotifyCalled(uint32_t pet)
    {
        Notify([=](IPetEvent& listener) { listener.OnPetCalled(pet); });
        NotifyChanged();
    }
    void NotifyHatchingWanted(const ThingPlace& egg)
    {
        Notify([&](IPetEvent& listener) { listener.OnHatchingWanted(egg); });
    }
};
