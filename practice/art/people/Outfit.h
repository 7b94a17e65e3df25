#pragma once

#include "practice/art/people/Acting.h"

#include <optional>

// What heroes wear and hold who do the same work, each piece in a file of its own. Their bones stand at the same
// places, so men and women share all but the clothes.
struct Outfit
{
    Part Clothes, Gloves, Shoes;
    Part Weapon;                    // around its grip, pointing forwards
    std::optional<Part> Shield{};   // the same for the left hand
    std::optional<Part> Shoulder{}; // the left one, around its joint
    std::optional<Part> Back{};     // around a point between the shoulders, on the clothes
    std::optional<Part> Finery{};   // in place of the clothes
};

// Hands without gloves: not far from the skin of any face.
inline const Tone BareHands = MakeSkin({0.86f, 0.66f, 0.52f});

Outfit DressWarrior(const Body& body);
Outfit DressBowman(const Body& body);
Outfit DressMage(const Body& body);
Outfit DressPoet(const Body& body);
