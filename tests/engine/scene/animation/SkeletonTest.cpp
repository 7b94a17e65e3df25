/*
 * Checks bone animation from single tracks up to whole skeletons. Tracks are built from matrices
 * with times and give back scale, rotation and translation for a tick. A skeleton combines the
 * tracks of its bones with those of their parents into one matrix per bone, which moves a point of
 * the skin from its rest place to its posed one. The tests therefore push points through these
 * matrices with MoveSkin and compare where they land, rather than comparing matrices.
 */
#include "engine/scene/animation/qzSkeleton.h"
#include "tests/engine/math/ExpectNear.h"

using namespace QZ3D;

namespace
{
glm::mat4 Moved(float x, float y, float z)
{
    return ComposeMatrix({.Translation = {x, y, z}});
}

glm::mat4 Turned(float angle)
{
    return ComposeMatrix({.Rotation = MakeAxisRotation(AxisZ, angle)});
}

using Keys = std::vector<qzTrackKey>;

qzAnimationTrack MakeTrack(const Keys& keys, qzTrackMode mode = qzTrackMode::Smooth)
{
    return qzAnimationTrack(mode, keys);
}

std::vector<qzBoneMatrix> Pose(const qzSkeleton& skeleton, uint32_t animation, uint32_t ticks)
{
    // The caller provides the room, one matrix for each bone.
    std::vector<qzBoneMatrix> pose(skeleton.GetBoneCount());
    skeleton.Pose({animation, ticks}, glm::mat3(1.0f), pose);
    return pose;
}

glm::vec3 MoveSkin(const glm::vec3& point, const qzBoneMatrix& bone)
{
    return TransformCoord(point, ToMatrix(bone));
}
}

TEST(AnimationTrack, GivesThePlaceAtATime)
{
    const Keys keys{{0, Moved(0, 0, 0)}, {100, Moved(10, 0, 0)}, {200, Moved(50, 0, 0)}};
    struct Case
    {
        Keys Given;
        qzTrackMode Mode;
        uint32_t Ticks;
        float X;
    };
    // 150 is halfway from 10 to 50, hence 30, and Nearest takes the earlier key there. Tick 250
    // wraps at the last key, 200, to 50. A track without keys leaves things where they are, two
    // keys at one time give the first, and before the first key its place holds.
    const Case cases[] = {
        {keys, qzTrackMode::Smooth, 150, 30},
        {keys, qzTrackMode::Smooth, 250, 5}, // starts anew
        {keys, qzTrackMode::Nearest, 150, 10},
        {keys, qzTrackMode::Nearest, 151, 50},
        {{}, qzTrackMode::Smooth, 150, 0},
        {{{0, Moved(7, 0, 0)}}, qzTrackMode::Smooth, 150, 7},
        {{{0, Moved(7, 0, 0)}, {0, Moved(8, 0, 0)}}, qzTrackMode::Smooth, 150, 7},
        {{{50, Moved(7, 0, 0)}, {100, Moved(8, 0, 0)}}, qzTrackMode::Smooth, 20, 7},
    };
    for (const Case& expected : cases)
    {
        EXPECT_FLOAT_EQ(MakeTrack(expected.Given, expected.Mode).Sample(expected.Ticks).Translation.x, expected.X)
            << "case " << &expected - cases;
    }

    qzAnimationTrack looped = MakeTrack(keys);
    looped.SetLoop(100, 200);
    // From 100 on the ticks repeat every 100, so 350 falls on 150, halfway from 10 to 50.
    EXPECT_FLOAT_EQ(looped.Sample(350).Translation.x, 30);
}

TEST(AnimationTrack, ShrinksToNothingAndGrowsAgain)
{
    // The middle key is all zero and has no rotation of its own. Halfway to it the scale is 0.5,
    // while the turn must still be that of the neighbour, which takes x to y.
    qzAnimationTrack track = MakeTrack({{0, Turned(HalfPi)}, {100, glm::mat4(0.0f)}, {200, Turned(HalfPi)}});
    MatrixParts half = track.Sample(50);
    ExpectNear(half.Scale, {0.5f, 0.5f, 0.5f});
    ExpectNear(RotateVector(half.Rotation, AxisX), AxisY);
}

TEST(KeyStep, FourBonesAreWhereEachWouldBe)
{
    std::array<MatrixParts, 8> keys;
    for (size_t i = 0; i < keys.size(); ++i)
    {
        float number = float(i);
        keys[i] = {{1 + number, 2, 3}, MakeAxisRotation({1, number, -2}, 0.7f * number), {number, -number, 5}};
    }
    // A quaternion and its negative are the same rotation, but blending towards the far sign would
    // swing the other way round. The third step ends at this key.
    keys[5].Rotation = -keys[5].Rotation; // the same, but the long way round
    // The factors include both ends, 0 and 1, and the last step goes back from a later key to an
    // earlier one.
    const std::array<KeyStep, 4> steps{{{&keys[0], &keys[7], 0.0f},
                                        {&keys[1], &keys[2], 0.3f},
                                        {&keys[3], &keys[5], 0.6f},
                                        {&keys[6], &keys[4], 1.0f}}};
    std::array<qzBoneMatrix, 4> four = PlaceFourBones(steps);
    for (size_t i = 0; i < 4; ++i)
    {
        // Each of the four is compared with the same step interpolated on its own.
        glm::mat4 expected = ComposeMatrix(Interpolate(*steps[i].From, *steps[i].To, steps[i].Factor));
        for (const glm::vec3& point : {AxisX, AxisY, AxisZ})
        {
            ExpectNear(MoveSkin(point, four[i]), TransformCoord(point, expected), 0.005f);
        }
    }
}

// A shoulder at the origin, an elbow 10 along x and a hand 10 further; the elbow comes last in the file.
TEST(Skeleton, CarriesBonesThatComeBeforeTheirParents)
{
    // The hand's parent has a higher index than the hand, so one pass in the order of the file
    // would use the elbow before it is posed.
    enum
    {
        Shoulder,
        Hand,
        Elbow
    };
    const glm::mat4 forearm = Moved(10, 0, 0);
    // The elbow has its keys at times of its own, or at those of the shoulder.
    for (const Keys& still : {Keys{{0, forearm}}, Keys{{0, forearm}, {100, forearm}, {200, forearm}}})
    {
        std::vector<qzBone> bones(3);
        // The matrices take the skin from its rest place into the bone's own space, hence -20 for
        // a hand at 20. Without a track the hand keeps its rest place relative to the elbow.
        bones[Hand] = {Elbow, Moved(-20, 0, 0), {}, {}}; // no track of its own
        bones[Elbow] = {Shoulder, Moved(-10, 0, 0), {}, {MakeTrack(still)}};
        bones[Shoulder].Tracks = {MakeTrack({{0, Turned(0)}, {100, Turned(HalfPi)}, {200, Turned(0)}})};
        qzSkeleton skeleton(bones);
        EXPECT_EQ(skeleton.GetAnimationCount(), 1u);
        // The longest track counts: in the first round the elbow's ends at 0, the shoulder's at
        // 200.
        EXPECT_EQ(skeleton.GetLength(0), 200u);
        EXPECT_EQ(skeleton.GetLength(1), 0u);

        for (uint32_t ticks : {0, 50, 100, 150})
        {
            // Rises to a quarter turn at 100 and falls again, so 50 and 150 both give 45 degrees.
            float angle = HalfPi * (1.0f - std::abs(float(ticks) - 100.0f) / 100.0f);
            glm::vec3 arm(std::cos(angle), std::sin(angle), 0.0f);
            std::vector<qzBoneMatrix> pose = Pose(skeleton, 0, ticks);
            // The elbow keeps still, so the arm stays straight and all three points turn about the
            // shoulder at their own distance.
            ExpectNear(MoveSkin({5, 0, 0}, pose[Shoulder]), 5.0f * arm);
            ExpectNear(MoveSkin({15, 0, 0}, pose[Elbow]), 15.0f * arm);
            ExpectNear(MoveSkin({25, 0, 1}, pose[Hand]), 25.0f * arm + AxisZ);
        }
        ExpectNear(MoveSkin({25, 0, 1}, Pose(skeleton, 9, 100)[Hand]), {25, 0, 1}); // no such animation
    }
}

TEST(Skeleton, BreaksCirclesOfParents)
{
    std::vector<qzBone> bones(4);
    // Bone 0 is its own parent, and 1, 2 and 3 form a circle.
    bones[0].Parent = 0;
    bones[1].Parent = 2;
    bones[2].Parent = 3;
    bones[3].Parent = 1;
    for (qzBone& bone : bones)
    {
        bone.Tracks = {MakeTrack({{0, Moved(1, 0, 0)}})};
    }
    qzSkeleton skeleton(bones);
    std::vector<qzBoneMatrix> pose = Pose(skeleton, 0, 0);
    ExpectNear(MoveSkin({0, 0, 0}, pose[0]), {1, 0, 0});
    // Each bone moves by 1. The circle is cut behind bone 3, so bone 1 adds its own step to those
    // of 2 and 3.
    ExpectNear(MoveSkin({0, 0, 0}, pose[1]), {3, 0, 0});

    // A parent outside the skeleton counts as none.
    bones[0].Parent = 1000000;
    ExpectNear(MoveSkin({0, 0, 0}, Pose(qzSkeleton(bones), 0, 0)[0]), {1, 0, 0});
    EXPECT_TRUE(Pose(qzSkeleton({}), 0, 0).empty());
}

TEST(Skeleton, BlendsTwoAnimations)
{
    qzSkeleton skeleton({{.Tracks = {MakeTrack({{0, Turned(0)}}), MakeTrack({{0, Turned(HalfPi)}})}}});
    for (float factor : {0.0f, 0.5f, 1.0f})
    {
        std::vector<qzBoneMatrix> pose(1);
        // Both animations are taken at tick 0; a factor of 0.5 gives 45 degrees, and 0 and 1 give
        // either one unmixed.
        skeleton.PoseBlended({0, 0}, {1, 0}, factor, glm::mat3(1.0f), pose);
        float angle = factor * HalfPi;
        ExpectNear(MoveSkin({5, 0, 0}, pose[0]), 5.0f * glm::vec3(std::cos(angle), std::sin(angle), 0));
    }
}
