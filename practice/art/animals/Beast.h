#pragma once

#include "practice/art/animals/Animals.h"
#include "practice/art/people/Acting.h"

#include <array>

// Animals on four legs: they share bones, gaits and the way in which fur is painted.
namespace Beast
{
enum : uint32_t
{
    Rump,
    Back,
    Breast,
    Neck,
    Skull,
    Jaw,
    UpperR, // front legs
    LowerR,
    PawR,
    UpperL,
    LowerL,
    PawL,
    ThighR, // hind legs
    ShinR,
    FootR,
    ThighL,
    ShinL,
    FootL,
    Tail,
    Brush,
    Seat, // no skin hangs on it
    Count
};

// Where the joints are at rest; those of the legs on the left side.
struct Plan
{
    glm::vec3 Rump, Back, Breast, Neck, Skull, Jaw, Tail, Brush;
    std::array<glm::vec3, 3> Front, Hind;
    float FrontBend = 1, HindBend = 1; // the middle of the leg points backwards, or forwards with -1
    float Size = 1, Head = 1;
};
std::vector<Joint> MakeJoints(const Plan& plan);
uint32_t Mirror(uint32_t joint);
Holds Hang(const std::vector<Joint>& joints, std::vector<uint32_t> bones, float soft);
Holds HangOn(uint32_t bone);

struct Gait
{
    float Seconds, Stride, Lift;
    float Ground;                // the share of the time that a foot stands
    std::array<float, 4> Delays; // of the legs: right front, left front, right hind, left hind
    float Heave, Rock, Sway;     // of the back: up; degrees up and down, to the sides
    float Neck, Nod;             // degrees forwards
};
// The tail swings by so many degrees.
Action Move(const Creature& beast, const Plan& plan, const Gait& gait, float tail);
struct Rest
{
    float Neck = 0, Look = 12, Tail = 10; // degrees
};
Action Stand(const Creature& beast, const Plan& plan, const Rest& rest);
Action Bite(const Creature& beast, const Plan& plan, float leap); // crouches, and leaps so high or only tosses its head
Action Hurt(const Creature& beast, const Plan& plan);
Action Die(const Creature& beast, const Plan& plan); // falls onto its side

// Soft waves around an axis at that height.
float Shag(const glm::vec3& point, float axis);
// Rises and falls along the body: a border that adds it ends in points.
float Tuft(const glm::vec3& point, float length);
// `at` counts from the middle of the eye. It is larger than life, since it is seen from afar.
// The upper lid lies at that height, in sizes of the eye.
void PaintEye(const glm::vec2& at, float size, const glm::vec3& iris, Tone& tone, float lid = 0.88f);
}
