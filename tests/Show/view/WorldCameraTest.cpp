/*
 * Drives a WorldCamera by itself: shaking, turning with the mouse, the limit on its distance and
 * the way back from the login camera. Where a test has a Listener, it is created ahead of the
 * camera and collects the notifications in order; positions and headings are read from the inner
 * camera.
 */
#include "Show/ShowLayerEvent.h"
#include "Show/view/WorldCamera.h"
#include "tests/engine/math/ExpectNear.h"

using namespace QZ3D;

namespace
{
struct Listener : ShowLayerEvent
{
    Listener() { ShowLayerEventList::Instance().Add(this); }
    // The list outlives a test's local listener, which must therefore leave it before it is
    // destroyed.
    ~Listener() { ShowLayerEventList::Instance().Remove(this); }
    void OnCameraTargetMoved() override { Heard += "target "; }
    void OnCameraDistanceChanged() override { Heard += "distance "; }
    void OnCameraRotated() override { Heard += "rotated "; }

    std::string Heard;
};

// Seen from above.
float GetHeading(WorldCamera& camera)
{
    const glm::vec3& look = camera.GetCamera().GetLook();
    // 0 along +z, growing towards +x.
    return std::atan2(look.x, look.z);
}
}

TEST(WorldCamera, ShakesAroundItsPlaceForAsManyStepsAsAsked)
{
    WorldCamera camera;
    camera.StartCameraShake(10, 0.5f);
    // One step per 20 of time. Rows three to nine go round -x, -y, +x, +y at half a unit, and from
    // the tenth on the camera is at rest.
    for (const glm::vec3& offset : std::initializer_list<glm::vec3>{{0, 0, 0},
                                                                    {0, 0, 0},
                                                                    {-1, 0, 0},
                                                                    {0, -1, 0},
                                                                    {1, 0, 0},
                                                                    {0, 1, 0},
                                                                    {-1, 0, 0},
                                                                    {0, -1, 0},
                                                                    {1, 0, 0},
                                                                    {0, 0, 0},
                                                                    {0, 0, 0}})
    {
        ExpectNear(camera.TakeShake(20), offset * 0.5f);
        ExpectNear(camera.TakeShake(0), offset * 0.5f); // a frame between two steps
    }
}

TEST(WorldCamera, TheCursorTurnsItWhileTheButtonIsDown)
{
    Listener listener;
    WorldCamera camera;
    camera.FollowMouse(300);
    EXPECT_EQ(GetHeading(camera), 0.0f);

    camera.StartCameraDrag();
    camera.FollowMouse(300);
    EXPECT_EQ(listener.Heard, "");
    camera.FollowMouse(400);
    EXPECT_EQ(std::exchange(listener.Heard, ""), "rotated ");
    // 100 pixels turn it by 0.33, so one pixel is 0.0033.
    EXPECT_NEAR(GetHeading(camera), 0.33f, 0.001f);

    camera.SetRotationBlocked(true);
    camera.FollowMouse(500);
    camera.SetRotationBlocked(false);
    camera.FollowMouse(490); // what moved meanwhile does not count
    // Just the 10 pixels back from 500 count: 0.33 - 0.033 = 0.297. Measured from 400 it would be
    // 0.627.
    EXPECT_NEAR(GetHeading(camera), 0.297f, 0.001f);
    camera.StopCameraDrag();
    camera.StartCameraDrag(); // at once: the cursor is back where it was
    camera.FollowMouse(300);
    // A new drag takes its first position as the start. Measured from 490, the 190 pixels would
    // have turned it back by 0.627.
    EXPECT_NEAR(GetHeading(camera), 0.297f, 0.001f);
    camera.StopCameraDrag();
    camera.FollowMouse(600);
    EXPECT_NEAR(GetHeading(camera), 0.297f, 0.001f);
}

TEST(WorldCamera, ComesBackFromTheLoginScreens)
{
    Listener listener;
    WorldCamera camera;
    const glm::vec3 first = camera.GetCamera().GetPosition();
    EXPECT_NEAR(glm::length(first), 25.0f, 0.001f);
    camera.EnterLoginCamera();
    ExpectNear(camera.GetCamera().GetPosition(), {-0.0683127f, 6.1162f, -10.3241f});
    camera.RestoreCamera();
    ExpectNear(camera.GetCamera().GetPosition(), first);

    camera.SetCameraTarget({10, 0, 0});
    camera.SetCameraDistance(100.0f); // more than the player may have
    // 100 is cut to 35 and the direction stays, so the first offset of 25 grows by 35 / 25 around
    // the new target.
    ExpectNear(camera.GetCamera().GetPosition(), first * (35.0f / 25.0f) + glm::vec3(10, 0, 0));
    // Going to the login camera and back has told the listener nothing.
    EXPECT_EQ(listener.Heard, "target distance ");
}
