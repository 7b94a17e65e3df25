#pragma once

#include "practice/art/people/Head.h"

#include <array>
#include <span>

// What players choose for their role.
const std::array<Face, 6>& GetFaces(bool woman);

// Hair with what is worn on it. It takes its colour from the vertices.
constexpr uint32_t HairStyles = 7, HoodStyle = 6, HelmetStyle = 7; // from 1; nobody is born with a helmet
Part MakeHeroHair(bool woman, uint32_t style);
Lump MakeStrawHat();                                // without hair
std::span<const glm::vec3> GetDyes(uint32_t style); // a hood has only one, and so has a helmet
