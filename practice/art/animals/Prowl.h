#pragma once

#include "practice/art/animals/Beast.h"
#include "practice/art/people/Acting.h" // the game's numbers of the actions

// How beasts move. The same postures fit all of them: lengths are in heights of the rump, and feet reach for points.
namespace Beast
{
// Points are to its left, up, forwards; turns are degrees forwards, to the left, leant to the left.
struct Posture
{
    glm::vec3 Hips{0.0f};
    glm::vec3 Rump{0.0f}, Back{0.0f}, Neck{0.0f}, Skull{0.0f}, Tail{0.0f}, Brush{0.0f};
    float Jaw = 0;                   // degrees that it is open
    float Limp = 0;                  // 0: the feet stay on the ground; 1: they go where the body takes them
    std::array<glm::vec3, 4> Feet{}; // from their places at rest: right front, left front, right hind, left hind
};
struct Moment
{
    float At; // seconds
    Beast::Posture Posture;
};
Action Play(const std::vector<Joint>& joints, const std::vector<Moment>& keys);

struct Gait
{
    float Speed;                 // units a second: then its feet stand still on the ground
    float Seconds, Ground;       // of one round, and the share of it that a foot stands
    float Lift;                  // of the feet
    std::array<float, 4> Delays; // of the legs, in the order of Posture
    float Heave, Rock, Sway;     // of the back: up; degrees up and down, to the sides
    float Neck, Nod;             // degrees forwards
    float Tail;                  // degrees that it swings
};
Action Move(const std::vector<Joint>& joints, const Gait& gait);

// What is its own in how it stands: degrees.
struct Manner
{
    float Neck = 0, Look = 12, Tail = 10;
};
Posture Stand(const Manner& manner);
Action Breathe(const std::vector<Joint>& joints, const Manner& manner);
Action Threaten(const std::vector<Joint>& joints, const Manner& manner); // ready for a fight
std::vector<Moment> Bite(const Manner& manner);
std::vector<Moment> Flinch(const Manner& manner);
std::vector<Moment> Fall(const Manner& manner, float thick); // dead, onto its side; half as thick as that
}
