#pragma once

#include "practice/art/animals/Beast.h"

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
Action Play(const std::vector<Joint>& joints, const std::vector<Moment>& moments);

// How it walks, or gallops when its back rocks.
struct Gait
{
    float Speed;              // units a second: then its feet stand still on the ground
    float Seconds, Ground;    // of one round, and the share of it that a foot stands
    float Lift, Heave;        // of the feet and of the back
    float Rock = 0, Sway = 0; // of the back: degrees up and down, and to the sides
    float Neck = 0, Nod = 0;  // degrees forwards
    float Tail = 10;          // degrees that it swings
};
// What is its own in how it stands and falls.
struct Manner
{
    float Neck, Look, Tail; // degrees: forwards; to the sides
    float Thick;            // half of its width
    float Fury = 1;         // 0: it only stands up to others; 1: it crouches and bares its teeth
};
Posture Stand(const Manner& manner);

// It stands, walks, runs, threatens, bites, flinches and dies, each with the game's number. The others are left to add.
std::vector<Action> MakeActions(const std::vector<Joint>& joints, const Manner& manner, const Gait& run,
                                const Gait& walk);
}
