#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <span>

// What people have levelled and trodden. Points are x, height and z. Where the ground changes, it does so from cell to
// cell: straight and diagonal lines stay smooth there.
struct Way
{
    std::span<const glm::vec3> Line;
    float HalfWidth;
};

// From 0 to 1 between the two limits.
float Rise(float value, float low, float high);

// The height of the ground once that way lies in it.
float Level(const Way& way, const glm::vec2& position, float height);
// How far inside of the nearest one a position lies; below 0 outside.
float GetPathOf(std::span<const Way> ways, const glm::vec2& position);
