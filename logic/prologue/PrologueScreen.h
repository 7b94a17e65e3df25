#pragma once

#include "Lib_Base/Inc/Register.h"

#include <utility>

class PrologueScreen;

class IPrologueEvent : public virtual ListenerBase
{
public:
    virtual void OnPrologueScreenChanged(const PrologueScreen& screen) = 0;

protected:
    ~IPrologueEvent() = default;
};

// The veils that the scenes of the prologue lay over the picture: from 0, which is nothing, to 1.
class PrologueScreen
{
public:
    static constexpr float Dark = 0.75f; // as a scene has it

    void AddListener(IPrologueEvent* listener) { Listeners.Add(listener); }

    float GetDarkness() const { return Darkness; }
    void SetDarkness(float darkness) { Set(Darkness, darkness); }

    // A picture that tells what is going on, and whether he is asked for a key.
    float GetPicture() const { return Picture; }
    void SetPicture(float picture) { Set(Picture, picture); }
    bool AwaitsKey() const { return KeyAwaited; }
    void AwaitKey(bool isAwaited) { Set(KeyAwaited, isAwaited); }

private:
    template <typename Value>
    void Set(Value& value, Value wanted)
    {
        if (std::exchange(value, wanted) != wanted)
        {
            Listeners.Notify([this](IPrologueEvent& listener) { listener.OnPrologueScreenChanged(*this); });
        }
    }

    float Darkness = 0, Picture = 0;
    bool KeyAwaited = false;
    Register<IPrologueEvent> Listeners;
};
