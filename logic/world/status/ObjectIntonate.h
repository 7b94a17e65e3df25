#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "logic/world/deportment/DeportmentState.h"

// Whether an object chants. What ends a chant is the server's word, not its time.
class ObjectIntonate
{
public:
    explicit ObjectIntonate(GameObject& owner) : Owner(owner) {}

    // A chant of that number in Intonate.xml. Nothing happens while it chants, and for a skill that takes no time.
    void Start(uint32_t chant, uint8_t seconds);
    bool IsIntoning() const { return Time.IsStarted(); }
    // From 1 down to 0.
    float GetPartLeft() const;

    void Finish(); // the skill takes effect, or the server stops it
    void Break();  // something else comes in between; the server hears of it from the player

private:
    GameObject& Owner;
    CMSTimer Time;
    Ref<DeportmentState> State; // null while something that matters more keeps it from standing and chanting
};
