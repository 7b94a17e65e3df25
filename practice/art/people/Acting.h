#pragma once

#include "practice/art/people/Person.h"

// How a person stands, in a way that fits people of every size: limbs reach for points, and bend as they must. Points
// are out to their own side, up, forwards; turns are degrees forwards, to the left, leant to the left.
struct Pose
{
    glm::vec3 Hips{0.0f}; // left, up, forwards
    glm::vec3 HipTurn{0.0f};
    glm::vec3 Spine{0.0f}; // shared by waist and chest
    glm::vec3 Look{0.0f};
    glm::vec3 HandR{0.16f, -0.95f, 0.10f}, HandL{0.16f, -0.95f, 0.10f}; // from the shoulder, in lengths of the arm
    glm::vec3 AimR{0.0f}, AimL{0.0f};   // where a held thing points; zero: as the arm has it
    glm::vec3 FootR{0.0f}, FootL{0.0f}; // from where it stands at rest
    glm::vec2 Toes{0.0f};               // right, left: degrees down
    glm::vec2 Elbows{0.3f};             // right, left: how far they point outwards
    float Hem = 1;                      // how much of a robe hangs below the knees
    float Draw = 0;                     // above a half: the right hand has an arrow on the string
};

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

namespace Acting
{
enum Name : uint32_t // the game's numbers
{
    Run = 0,
    Idle = 1,
    Fidget = 2, // after a while
    Die = 3,
    Rise = 4,
    Ready = 5,
    Strike = 6,
    Strike3 = 7,
    Strike2 = 8,
    Strike4 = 9,
    Sit = 10, // behind goods for sale
    Triumph = 11,
    Chant = 12,
    RideOn = 13, // while the mount walks
    Ride = 14,
    Walk = 15, // with empty hands, like the next two
    Stand = 16,
    Guard = 17,
    RunStrike = 18,
    RunStrike2 = 19,
    RunStrike3 = 20,
    Gather = 21,
    Hit = 22,
    Cast = 23,
    Cast2 = 24,
    Bless = 25,
    Bless2 = 26,
    Jump = 27,
    Count = 28
};

// With the skirt on the knees; hair follows when the actions are finished.
Puppet Apply(const Body& body, const Pose& pose);
std::vector<Action> MakeActions(const Body& body, const Carry& carry);
}
