/*
 * Checks a camera's pick rays and its frustum against places worked out by hand. Both tests start
 * from a fresh MakeCamera; the second then changes the camera step by step and asks for the
 * frustum again, so a stale one would show.
 */
#include "engine/scene/qzCamera.h"
#include "tests/engine/math/ExpectNear.h"

using namespace QZ3D;

namespace
{
// At (10, 2, 0), looking along x; twice as wide as high.
qzCamera MakeCamera()
{
    qzCamera camera;
    camera.SetPosition({10, 2, 0});
    // The right axis has length 3, yet the results expected below are those of unit axes.
    camera.SetAxes(-3.0f * AxisZ, AxisY, AxisX);
    camera.SetFov(HalfPi);
    camera.SetAspect(2.0f);
    camera.SetNear(1.0f);
    camera.SetFar(100.0f);
    return camera;
}
}

TEST(Camera, PicksThroughAPixel)
{
    qzCamera camera = MakeCamera();
    qzRay centre = camera.GetPickRay(800, 400, 400, 200);
    ExpectNear(centre.Origin, {10, 2, 0});
    ExpectNear(centre.Direction, {1, 0, 0});
    // At distance 1 the picture reaches 1 up and 2 sideways, and left is +z because right is -z.
    ExpectNear(camera.GetPickRay(800, 400, 0, 0).Direction, {1, 1, 2}); // upper left

    // What is drawn at a pixel is what the ray through it meets.
    qzRay ray = camera.GetPickRay(800, 400, 600, 300);
    // Pixel (600, 300) is (0.5, -0.5) on a scale from -1 to 1 with y upwards; the factor drops the
    // depth.
    ExpectNear(TransformCoord(ray.Origin + 7.0f * ray.Direction, camera.GetViewProjMatrix()) * glm::vec3(1, 1, 0),
               {0.5f, -0.5f, 0});
}

TEST(Camera, SeesWhatIsInFrontOfItAfterEachChange)
{
    qzCamera camera = MakeCamera();
    auto sees = [&](const glm::vec3& point) {
        return camera.GetFrustum().Test({point, point}) != FrustumTest::Outside;
    };
    // At x = 20, 10 ahead, the view reaches 20 sideways and 10 up; the far plane lies at x = 110.
    EXPECT_TRUE(sees({20, 2, 19}));
    EXPECT_FALSE(sees({20, 2, 21}));
    EXPECT_TRUE(sees({20, 11, 0}));
    EXPECT_FALSE(sees({20, 13, 0}));
    EXPECT_TRUE(sees({109, 2, 0}));
    EXPECT_FALSE(sees({111, 2, 0}));
    EXPECT_FALSE(sees({5, 2, 0}));

    camera.SetPosition({0, 2, 0});
    EXPECT_TRUE(sees({5, 2, 0}));
    camera.SetFov(0.1f);
    EXPECT_FALSE(sees({20, 2, 19}));
    camera.SetAxes(AxisZ, AxisY, -AxisX);
    EXPECT_FALSE(sees({5, 2, 0}));
    EXPECT_TRUE(sees({-5, 2, 0}));
}
