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
};

struct Key
{
    float At; // seconds
    Pose Posture;
};

// What a role does with its hands while it stands and walks.
struct Carry
{
    glm::vec3 HandR, HandL, AimR{0.0f}, AimL{0.0f};
    float SwingR = 1, SwingL = 1; // of the arms while walking
    bool Shoots = false;
    enum
    {
        Fights,
        Bows,
        Waves
    } Greeting = Fights; // villagers greet when they are spoken to: the game plays the stroke for it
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
    Shoot = 7,
    Sit = 10,
    Chant = 12,
    RideOn = 13, // while the mount walks
    Ride = 14,
    Walk = 15,
    Hit = 22,
    Count = 28
};

// With the skirt on the knees; hair follows when the actions are finished.
Puppet Apply(const Body& body, const Pose& pose);
std::vector<Action> MakeActions(const Body& body, const Carry& carry);
}
