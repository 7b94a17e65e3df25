#include "engine/math/Transform.h"
#include "tests/engine/math/ExpectNear.h"

using namespace QZ3D;

namespace
{
glm::mat4 Moved(float x, float y, float z)
{
    return ComposeMatrix({.Translation = {x, y, z}});
}
}

// Everything here comes out differently when rows and columns, or the order of a product, are mixed up.
TEST(Transform, AppliesTheFirstFactorFirst)
{
    glm::quat aboutY = MakeAxisRotation({0, 2, 0}, HalfPi); // z turns to x, x to -z
    glm::quat aboutX = MakeAxisRotation(AxisX, HalfPi);     // y turns to z, z to -y
    ExpectNear(RotateVector(aboutY, AxisZ), AxisX);
    ExpectNear(RotateVector(Multiply(aboutY, aboutX), AxisX), AxisY);
    ExpectNear(RotateVector(Multiply(aboutX, aboutY), AxisX), -AxisZ);

    glm::mat4 turned = ComposeMatrix({.Rotation = aboutY});
    ExpectNear(TransformCoord({0, 0, 1}, Multiply(turned, Moved(5, 0, 0))), {6, 0, 0});
    ExpectNear(TransformCoord({0, 0, 1}, Multiply(Moved(5, 0, 0), turned)), {1, 0, -5});
    EXPECT_EQ(Moved(7, 8, 9)[3], glm::vec4(7, 8, 9, 1));
}

TEST(Transform, RollsThenPitchesThenYaws)
{
    ExpectNear(RotateVector(MakeYawPitchRoll(HalfPi, 0, 0), AxisZ), AxisX);
    ExpectNear(RotateVector(MakeYawPitchRoll(0, HalfPi, 0), AxisY), AxisZ);
    ExpectNear(RotateVector(MakeYawPitchRoll(0, 0, HalfPi), AxisX), AxisY);
    // x rolls to y, pitches to z, yaws to x
    ExpectNear(RotateVector(MakeYawPitchRoll(HalfPi, HalfPi, HalfPi), AxisX), AxisX);
}

TEST(Transform, SeesTheWorldThroughACamera)
{
    // At (10, 2, 0), looking along x: what lies 5 ahead and 1 to the left, that is at larger z.
    glm::mat4 view = BuildViewMatrix({10, 2, 0}, -AxisZ, AxisY, AxisX);
    ExpectNear(TransformCoord({15, 2, 1}, view), {-1, 0, 5});

    // A point on the edge of a right angle of view, halfway between near and far in depth.
    glm::mat4 projection = glm::perspectiveLH_ZO(HalfPi, 2.0f, 1.0f, 3.0f);
    ExpectNear(TransformCoord({4, 2, 2}, projection), {1, 1, 0.75f});
}

TEST(Transform, TakesAMatrixApart)
{
    for (const glm::vec3& scale : {glm::vec3(2, 3, 4), glm::vec3(-2, 3, 4), glm::vec3(2, 3, -4)})
    {
        glm::mat4 matrix =
            ComposeMatrix({.Scale = scale, .Rotation = MakeYawPitchRoll(1, 2, 3), .Translation = {5, 6, 7}});
        auto parts = DecomposeMatrix(matrix);
        ASSERT_TRUE(parts);
        ExpectNear(glm::abs(parts->Scale), glm::abs(scale));
        for (const glm::vec3& point : {AxisX, AxisY, AxisZ})
        {
            ExpectNear(TransformCoord(point, ComposeMatrix(*parts)), TransformCoord(point, matrix));
        }
    }
    EXPECT_FALSE(DecomposeMatrix(ComposeMatrix({.Scale = {1, 0, 1}})));
}

TEST(Transform, KeepsAVectorWithoutLength)
{
    ExpectNear(Normalize({0, 0, 0}), {0, 0, 0});
    ExpectNear(Normalize({0, 3, 4}), {0, 0.6f, 0.8f});
}

TEST(Transform, MeasuresRangesOnTheGround)
{
    EXPECT_EQ(GetDistanceSqXZ({0, 5, 0}, {3, -2, 4}), 25.0f);
}
