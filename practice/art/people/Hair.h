#pragma once

#include "practice/art/people/Head.h"

// The hair of heroes, with what they wear on it. It takes its colour from the vertices.
constexpr uint32_t HairStyles = 6;
constexpr uint32_t HoodStyle = 6;              // covers all but a fringe
Part MakeHeroHair(bool woman, uint32_t style); // from 1
