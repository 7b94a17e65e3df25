#pragma once

#include "practice/land/Angles.h"

#include <cstdint>

// The same numbers on every machine, so that the practice world always looks the same.
class PracticeRandom
{
public:
    explicit PracticeRandom(uint32_t seed) : State(seed * 0x9E3779B9u + 0x7F4A7C15u) {}

    uint32_t Next()
    {
        State = State * 1664525u + 1013904223u;
        uint32_t mixed = (State ^ State >> 16) * 0x7FEB352Du;
        return mixed ^ mixed >> 15;
    }

    // From low up to high.
    float Between(float low, float high) { return low + (high - low) * float(Next() >> 8) / float(1 << 24); }

    // A point of that rectangle.
    glm::vec2 Within(const glm::vec2& low, const glm::vec2& high)
    {
        float x = Between(low.x, high.x);
        return {x, Between(low.y, high.y)};
    }

    glm::vec2 Direction() { return GetDirection(Between(0, TwoPi)); }

private:
    uint32_t State;
};
