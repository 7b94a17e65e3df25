#pragma once

#include "practice/art/Land.h"

#include <array>

// The wolves' cave, where people once dug for jade: a hall, and a gallery in the west through which daylight falls.
// Positions are x and z.
namespace CaveLand
{
float GetHeight(const glm::vec2& position);
float GetInside(const glm::vec2& position); // of the hall
float GetPath(const glm::vec2& position);
glm::vec3 GetLight(const glm::vec3& place, const glm::vec3& normal);

constexpr float FireHeight = 1.5f, JadeHeight = 0.9f;
constexpr std::array<glm::vec2, 6> Fires = {
    {{-13, 5.8f}, {-6, -10.2f}, {6.5f, -10}, {14.6f, -2}, {9, 9.2f}, {-3.6f, 11}}};
constexpr std::array<glm::vec2, 4> Jade = {{{0.6f, -11.6f}, {14.2f, 5.4f}, {2.8f, 11.9f}, {-11.6f, -7.8f}}};
constexpr glm::vec2 Daylight(-18.4f, -3);

constexpr Land Shape{GetHeight, GetHeight, [](const glm::vec2&) { return -50.0f; },
                     GetInside, GetPath,   [](const glm::vec2&) { return -1e9f; },
                     GetLight};
}
