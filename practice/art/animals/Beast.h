#pragma once

#include "practice/art/animals/Animals.h"

#include <array>

// Animals on four legs: they share their bones and the way in which fur, jaws and eyes are made. Prowl.h moves them.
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
    Seat, // of a rider: no skin hangs on it
    Count
};

// Where the joints are at rest; those of the legs on the left side.
struct Plan
{
    glm::vec3 Rump, Back, Breast, Neck, Skull, Jaw, Tail, Brush;
    std::array<glm::vec3, 3> Front, Hind;
    float Size = 1, Head = 1;
};
std::vector<Joint> MakeJoints(const Plan& plan);
uint32_t Mirror(uint32_t joint);

// All in one, with one texture.
Part Assemble(const char* name, uint32_t width, const std::vector<std::vector<Lump>>& groups);

Holds Hang(const std::vector<Joint>& joints, std::vector<uint32_t> bones, float soft);
// From the hip to the sole.
Net CoverLeg(const std::vector<Joint>& joints, uint32_t upper, float radius, uint32_t rows, uint32_t columns);

using Painter = std::function<void(const glm::vec3& point, const glm::vec3& normal, Tone& tone)>;

// Where a mouth opens: the lower jaw lies there against the muzzle, and turns around its hinge.
struct Mouth
{
    glm::vec3 Hinge, Chin;
    float Radius;   // of the lower jaw at its hinge
    float Fang = 0; // length of two teeth
};
Lump MakeJaw(const Mouth& mouth, uint32_t bone, const Painter& paint);
// For what of the muzzle looks down on the jaw.
void PaintPalate(const Mouth& mouth, const glm::vec3& point, const glm::vec3& normal, Tone& tone);

// Soft waves around an axis at that height.
float Shag(const glm::vec3& point, float axis);
// Rises and falls along the body: a border that adds it ends in points.
float Tuft(const glm::vec3& point, float length);
// `at` counts from the middle of the eye, which is larger than life, since it is seen from afar. The upper lid lies at
// the height `lid`, in sizes of the eye.
void PaintEye(const glm::vec2& at, float size, const glm::vec3& iris, Tone& tone, float lid = 0.88f);
}
