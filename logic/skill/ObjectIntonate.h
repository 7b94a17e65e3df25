#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"

class GameObject;

// Whether an object chants. What ends a chant is the server's word, not its time.
class ObjectIntonate
{
public:
    explicit ObjectIntonate(GameObject& owner) : Owner(owner) {}

    // A chant of that number in Intonate.xml. Nothing happens while it chants, and for a skill that takes no time.
    void Start(uint32_t /*chant*/, uint8_t /*seconds*/) {}
    bool IsIntoning() const { return Intoning; }
    void Finish() {} // the skill takes effect
    void Break() {}  // the player moves; the server hears of it
    void Stop() {}   // the server says so

private:
    [[maybe_unused]] GameObject& Owner;
    CMSTimer Time;
    bool Intoning = false;
};
