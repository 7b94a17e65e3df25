#pragma once

#include "practice/land/Angles.h"
#include "practice/land/Random.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <initializer_list>

// How the pictures of effects are drawn: flat colours with a dark rim, which show on bright stone and on grass.
using glm::vec2, glm::vec3, glm::vec4;

inline constexpr vec3 White(1), Ivory(1.0f, 0.96f, 0.80f), Gold(1.0f, 0.78f, 0.28f), Orange(0.98f, 0.48f, 0.12f),
    Lacquer(0.72f, 0.20f, 0.11f), Amber(0.48f, 0.24f, 0.05f), Night(0.20f, 0.09f, 0.05f), Tile(0.27f, 0.50f, 0.50f),
    Rose(1.0f, 0.74f, 0.80f), Leaf(0.56f, 0.80f, 0.26f), Moss(0.20f, 0.38f, 0.10f);

inline vec4 Shine(float strength)
{
    return vec4(vec3(glm::clamp(strength, 0.0f, 1.0f)), 1);
}

// The colours from the edge inwards, each from that depth on. Outside, nothing is seen.
struct Layer
{
    float Depth;
    vec3 Colour;
    float Alpha = 1;
};
vec4 Fill(float depth, std::initializer_list<Layer> layers);

// A line of light on a soft ground of its own, for places at that distance from its middle.
vec4 Draw(float distance, float width);

float ToLine(const vec2& place, const vec2& from, const vec2& to);
