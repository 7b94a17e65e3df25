#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

// What others want of the player: he is asked one after the other. Whom he has blocked he does not hear, and nobody
// asks him the same again and again.
class Petitions
{
public:
    struct Petition
    {
        uint32_t Asker;  // his role
        std::string Key; // of its text
        std::u16string Text;
    };
    // The answer comes later. False when the player cannot be asked now, or does not want to be: he reads who it was,
    // or nothing.
    bool Ask(const Petition& petition, std::function<void(bool accepts)> answer);
    // Nobody waits for the answer any more.
    void Withdraw();

private:
    using Wish = std::pair<uint32_t, std::string>; // who asks, and the key: he may call himself and his team anything

    std::weak_ptr<const Wish> Asked;        // as long as the question is kept
    std::map<Wish, CountDownTimer> Refused; // of late
};
