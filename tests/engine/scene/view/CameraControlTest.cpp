/*
 * Turns, tilts and moves a camera around a target and compares its position and axes with those
 * computed from yaw, pitch and distance. Control changes the camera it was given, and ExpectAt
 * reads the result from that camera, so a test sees what a picture would show.
 */
#include "engine/scene/qzCamera.h"
#include "engine/scene/view/CameraControl.h"
#include "tests/engine/math/ExpectNear.h"

using namespace QZ3D;

namespace
{
class CameraControlTest : public testing::Test
{
protected:
    CameraControlTest()
    {
        Control.SetTarget({10, 0, 0});
        Control.SetDistance(5);
    }

    // The camera is at that direction from the target, looks at it and stands upright.
    void ExpectAt(float yaw, float pitch, float distance = 5)
    {
        // At yaw 0 the camera looks along z, and a growing yaw turns it towards x. A positive
        // pitch looks down, so the camera stands above its target.
        glm::vec3 look(std::sin(yaw) * std::cos(pitch), -std::sin(pitch), std::cos(yaw) * std::cos(pitch));
        ExpectNear(Camera.GetPosition(), Control.GetTarget() - look * distance, 1e-4f);
        ExpectNear(Camera.GetLook(), look);
        // A right axis without height means that the camera does not roll.
        ExpectNear(Camera.GetRight(), {std::cos(yaw), 0, -std::sin(yaw)});
        ExpectNear(Camera.GetUp(), glm::cross(Camera.GetLook(), Camera.GetRight()));
    }

    qzCamera Camera;
    // Declared after the camera, which must exist when the control is made.
    CameraControl Control{Camera};
};
}

TEST_F(CameraControlTest, TurnsAroundItsTarget)
{
    ExpectAt(0, 0);
    // Turning adds to the yaw, while SetPitch replaces the pitch, so the same pitch twice changes
    // nothing.
    Control.RotateAroundTarget(2);
    Control.SetPitch(0.5f);
    ExpectAt(2, 0.5f);
    Control.SetPitch(0.5f);
    ExpectAt(2, 0.5f);
    Control.RotateAroundTarget(2);
    // The target with NAN is refused and this one stays.
    Control.SetTarget({-3, 4, 5});
    Control.SetTarget({NAN, 0, 0}); // as servers may send it
    Control.SetPitch(-0.3f);
    Control.SetDistance(8);
    ExpectAt(4, -0.3f, 8);

    Camera.SetPosition(Control.GetTarget() - 3.0f * AxisX); // where its owner wants it
    // Yaw, pitch and distance are taken anew from where the camera is: 3 units back along x means
    // yaw HalfPi, pitch 0 and distance 3.
    Control.RotateAroundTarget(0.1f);
    ExpectAt(HalfPi + 0.1f, 0, 3);
}

TEST_F(CameraControlTest, StaysWithinItsLimits)
{
    // Limits apply at once to the present value, here 5, and not just to the next change.
    Control.SetDistanceLimits(6, 20);
    EXPECT_EQ(Control.GetDistance(), 6);
    Control.SetDistance(50);
    Control.SetPitchLimits(0.53f, 0.7f);
    ExpectAt(0, 0.53f, 20);
    Control.SetPitch(1);
    ExpectAt(0, 0.7f, 20);

    // The range contains pi: 3.7 might also be read as about -2.58, which would seem to be below
    // the lower limit.
    Control.SetYawLimits(2, 4); // across the direction in which angles begin anew
    ExpectAt(2, 0.7f, 20);
    Control.RotateAroundTarget(1.7f);
    ExpectAt(3.7f, 0.7f, 20);
    Control.RotateAroundTarget(1);
    ExpectAt(4, 0.7f, 20);
    // What goes past a limit is not stored up: after two turns against it, turning back by 0.5
    // leads straight to 3.5.
    Control.RotateAroundTarget(1);
    ExpectAt(4, 0.7f, 20);
    Control.RotateAroundTarget(-0.5f);
    ExpectAt(3.5f, 0.7f, 20);
}
