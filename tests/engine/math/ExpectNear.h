/*
 * Compares two vectors by distance and prints both on failure.
 */
#pragma once

#include <glm/geometric.hpp>
#include <glm/vec3.hpp>
#include <gtest/gtest.h>

inline void ExpectNear(const glm::vec3& actual, const glm::vec3& expected, float tolerance = 1e-5f)
{
    /* Strictly less, so a NaN in either vector fails. */
    EXPECT_LT(glm::distance(actual, expected), tolerance)
        << actual.x << ", " << actual.y << ", " << actual.z << " in place of " << expected.x << ", " << expected.y
        << ", " << expected.z;
}
