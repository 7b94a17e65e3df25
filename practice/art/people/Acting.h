#pragma once

#include "practice/art/people/Person.h"

// How somebody carries things and uses them.
struct Carry
{
    enum Manner
    {
        Slashes,
        Shoots, // with the bow in the left hand
        Casts,  // with a staff, upright in the right hand
        Bows,   // villagers greet when they are spoken to: the game plays the stroke for it
        Waves
    };
    Manner Use;
    glm::vec3 HandR, HandL, AimR{0.0f}, AimL{0.0f};
    float SwingR = 1, SwingL = 1; // of the arms while walking

    bool IsVillager() const { return Use >= Bows; }
};

// All with the game's numbers; villagers have only the few that they need.
std::vector<Action> MakeActions(const Body& body, const Carry& carry);
