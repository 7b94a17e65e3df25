/*
 * Checks the flight, birth and death of particles by reading the corners that their controller
 * writes. MakeSystem gives simple round settings, each test changes a few of them, and Show steps
 * a controller to a time in milliseconds. The state is in the controller, so the sequence of times
 * matters: it decides what is born, where, and how old it is. Several tests run the same settings
 * with other steps, because the outcome must not depend on the frame rate. The oldest particle
 * comes first in the corners.
 */
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/effect/qzParticleSystemCtrl.h"
#include "engine/scene/node/qzAttachment.h"
#include "engine/scene/node/qzSceneNode.h"
#include "tests/engine/math/ExpectNear.h"
#include "tests/engine/scene/effect/EffectTest.h"

#include <limits>

using namespace QZ3D;

namespace
{
class ParticleSystemTest : public EffectTest
{
protected:
    void SetUp() override
    {
        EffectTest::SetUp();
        // Enough for 100 particles: four vertices and six indices each.
        Mesh = MakeEffectMesh(400, 600);
    }

    // Upwards at 10 units a second for a second, one particle in each tenth of it.
    std::unique_ptr<qzParticleSystem> MakeSystem(int32_t maxCount)
    {
        auto system = CreateParticleSystem(maxCount, Mesh.get());
        system->Rate = {{0}, {10.0f}};
        system->Speed = {{0}, {10.0f}};
        system->Life = {{0}, {1.0f}};
        return system;
    }

    std::unique_ptr<gfxMesh> Mesh;
};

constexpr size_t CornerCount = 6; // of a particle

TEST_F(ParticleSystemTest, FliesAndChangesAsItAges)
{
    auto system = MakeSystem(1);
    system->EmitterOffset = {1, 2, 3};
    system->Gravity = {{0}, {20.0f}};
    system->Sizes = {1, 3, 1};
    system->MiddleTime = 0.5f;
    system->Colours = {glm::vec4(1, 0, 0, 0), glm::vec4(0, 1, 0, 1), glm::vec4(0, 0, 1, 1)};
    qzParticleSystemCtrl ctrl(*system);
    // The first particle is due only after a tenth of a second, so nothing is there at 0.
    EXPECT_TRUE(Show(ctrl, 0).empty());

    const struct
    {
        uint32_t Time;
        float Height, Size;
        // Born at 100, the particle has the height 2 + 10t - 10t² at the age t, as gravity 20 is
        // halved. At 300 t is 0.2, which gives 2 + 2 - 0.4 = 3.6. Size and colour go from the
        // first value to the middle one in 0.5 s, so 0.2 is two fifths of the way: 1 + 0.4 * 2 =
        // 1.8, and an alpha of 0x66.
        D3DCOLOR Colour;
    } moments[] = {
        {100, 2.0f, 1.0f, 0x00FF0000}, {200, 2.9f, 1.4f, 0x33CC3300}, {300, 3.6f, 1.8f, 0x66996600},
        {400, 4.1f, 2.2f, 0x99669900}, {500, 4.4f, 2.6f, 0xCC33CC00}, {600, 4.5f, 3.0f, 0xFF00FF00},
        {700, 4.4f, 2.6f, 0xFF00CC33}, {800, 4.1f, 2.2f, 0xFF009966},
    };
    for (const auto& [time, height, size, colour] : moments)
    {
        std::vector<EffectVertex> corners = Show(ctrl, time);
        ASSERT_EQ(corners.size(), CornerCount) << time;
        EXPECT_TRUE(Near(corners[0].Colour, colour)) << time;
        // Size measures from the centre to a corner, so this is half an edge.
        float side = size * std::sqrt(0.5f);
        for (const EffectVertex& corner : corners)
        {
            // Maps texture coordinates from 0..1 to -1..1. They count downwards while y goes up,
            // hence the minus at the height below: (0, 0) is the upper left corner.
            glm::vec2 place = corner.Coordinates * 2.0f - 1.0f;
            ExpectNear(corner.Position, {1 + side * place.x, height - side * place.y, 3}, 1e-4f);
        }
    }
    // At 1000 the particle is 0.9 s old, at 1101 just past its life of 1 s. The one due at 1100
    // found the only place still taken and is not born either.
    Show(ctrl, 1000);
    EXPECT_TRUE(Show(ctrl, 1101).empty());
}

TEST_F(ParticleSystemTest, IsSlowedDownByItsAge)
{
    auto system = MakeSystem(1);
    system->Life = {{0}, {10.0f}};
    system->Damping = 2.0f;
    // Both steps divide 600 and 1100, so each run stops at exactly these times.
    for (uint32_t step : {10, 100})
    {
        qzParticleSystemCtrl ctrl(*system);
        float first = 0, second = 0;
        for (uint32_t time = 0; time <= 1100; time += step)
        {
            std::vector<EffectVertex> corners = Show(ctrl, time);
            // A corner serves as well as the centre, because the size is the same at both moments
            // and falls out of the difference.
            first = time == 600 ? corners[0].Position.y : first;
            second = time == 1100 ? corners[0].Position.y : second;
        }
        // Born at 100, the particle has the ages 0.5 and 1 s. Its speed is 10 * exp(-2t), and the
        // integral between them is about 1.163. A step that merely multiplied the speed by the
        // frame time would miss this at 100 ms.
        EXPECT_NEAR(second - first, 10 * (std::exp(-1.0f) - std::exp(-2.0f)) / 2, 0.005f) << step;
    }
}

// Out of a nozzle that whirls around at a distance of 2, by more than a quarter of its circle in the longest frame.
TEST_F(ParticleSystemTest, LookTheSameAtAnyFrameRate)
{
    auto system = MakeSystem(100);
    system->EmitterOffset = {2, 0, 0};
    system->Rate = {{0}, {40.0f}};
    system->Gravity = {{0}, {5.0f}};
    system->Damping = 0.5f;
    // Stops new births at 500, while those already born fly on until the comparison at 800.
    system->Emission = {{0, 500, 1000}, {1, 0, 0}, qzKeyMode::Step};
    qzSceneNode root;
    qzSceneNode& node = *root.CreateChild(1);
    auto run = [&](uint32_t step)
    {
        qzParticleSystemCtrl ctrl(*system);
        ctrl.SetPlace({&node});
        std::vector<EffectVertex> corners;
        for (uint32_t time = 0; time <= 800; time += step)
        {
            // A frame of 50 ms turns the node by 1.75 and lifts it by 0.5. Particles are due each
            // 25 ms, so some are born within a frame: they have to start on the arc, since the
            // straight line between its ends would pass the axis at 1.28 instead of 2.
            node.SetRotation(MakeAxisRotation(AxisY, 0.035f * float(time)));
            node.SetPosition({0, 0.01f * float(time), 0});
            corners = Show(ctrl, time);
        }
        return corners;
    };
    // With 5 ms, each birth falls exactly on a frame, which makes this run the measure for the
    // others. All the steps divide 800, so the runs end at the same time.
    const std::vector<EffectVertex> expected = run(5);
    ASSERT_EQ(expected.size(), 19 * CornerCount); // the 20th is due when the emission ends
    for (uint32_t step : {20, 50})
    {
        const std::vector<EffectVertex> corners = run(step);
        ASSERT_EQ(corners.size(), expected.size()) << step;
        for (size_t i = 0; i < corners.size(); ++i)
        {
            ExpectNear(corners[i].Position, expected[i].Position, 0.02f);
        }
    }
}

TEST_F(ParticleSystemTest, GoOnWhenTheirLoopStartsAnew)
{
    auto system = MakeSystem(100);
    qzParticleSystemCtrl ctrl(*system);
    for (uint32_t time = 0; time <= 900; time += 50)
    {
        Show(ctrl, time);
    }
    const float height = Show(ctrl, 950)[0].Position.y;
    // The time goes back, but the particles go on as if another 50 ms had passed: the oldest rises
    // by 0.5, and the tenth is born.
    std::vector<EffectVertex> corners = Show(ctrl, 0);
    ASSERT_EQ(corners.size(), 10 * CornerCount);
    EXPECT_NEAR(corners[0].Position.y, height + 0.5f, 1e-4f);
    Show(ctrl, 900);
    // Drops the particles but not the time. At 950 just half a particle is due again, and at 1000
    // the first is complete. A new controller would instead fill in what was born before, as
    // GoOnWhileTheyAreOutOfView shows.
    ctrl.Clear();
    EXPECT_TRUE(Show(ctrl, 950).empty());
    EXPECT_EQ(Show(ctrl, 1000).size(), CornerCount);
}

TEST_F(ParticleSystemTest, NoneIsBornBetweenTheEndsOfAJump)
{
    auto system = MakeSystem(100);
    system->Speed = {};
    qzSceneNode root;
    qzSceneNode& node = *root.CreateChild(1);
    qzParticleSystemCtrl ctrl(*system);
    ctrl.SetPlace({&node});
    Show(ctrl, 0);
    Show(ctrl, 300);
    // Far more than a node moves in a frame, so it counts as a jump and the way between is not
    // filled.
    node.SetPosition({50, 0, 0});
    const std::vector<EffectVertex> corners = Show(ctrl, 800);
    // Three were born by 300, and five more are due until 800. The jump costs none of them; they
    // just have to be at one end or the other.
    ASSERT_EQ(corners.size(), 8 * CornerCount);
    for (const EffectVertex& corner : corners)
    {
        EXPECT_TRUE(std::abs(corner.Position.x) < 1 || std::abs(corner.Position.x - 50) < 1) << corner.Position.x;
    }
}

TEST_F(ParticleSystemTest, AreBornAtTheirRate)
{
    auto system = MakeSystem(4);
    system->Rate = {{0}, {2.5f}};
    // A particle is due each 400 ms, and the odd life puts each death between two frames.
    system->Life = {{0}, {2.95f}};
    system->Emission = {{0, 1000, 2000, 10000}, {1, 0, 1, 1}, qzKeyMode::Step};
    qzParticleSystemCtrl ctrl(*system);
    std::vector<size_t> counts;
    for (uint32_t time = 0; time <= 3600; time += 400)
    {
        for (uint32_t step = 0; step < 400; step += 100)
        {
            counts.resize(time / 400 + 1);
            // Each step overwrites the last, so a row keeps the count 300 ms after its birth was
            // due. The particle of 400 lives until 3350, too long for the one due at 3200, and
            // leaves three. At 3600 there is room again, but the one of 800 goes at 3750: three
            // once more.
            counts.back() = Show(ctrl, time + step).size() / CornerCount;
            EXPECT_EQ(Show(ctrl, time + step).size() / CornerCount, counts.back()); // a second draw in that frame
        }
    }
    // Emission is off at 1200 and 1600, and there is no room at 2800 and 3200: what is due then is never born.
    EXPECT_EQ(counts, (std::vector<size_t>{0, 1, 2, 2, 2, 3, 4, 4, 3, 3}));
}

TEST_F(ParticleSystemTest, GoOnWhileTheyAreOutOfView)
{
    auto system = MakeSystem(100);
    qzParticleSystemCtrl ctrl(*system);
    // The first frame comes after a minute, the next one half a minute later. Both times the
    // particles must be those of the last second, with their ages spread over it.
    for (uint32_t time : {60000, 90000})
    {
        std::vector<EffectVertex> corners = Show(ctrl, time);
        // Must stop the test on failure, as the minimum and maximum of an empty list are
        // undefined.
        ASSERT_NEAR(double(corners.size() / CornerCount), 10, 1) << time;
        auto [lowest, highest] = std::ranges::minmax(corners, {}, [](auto& corner) { return corner.Position.y; });
        EXPECT_GT(highest.Position.y - lowest.Position.y, 8) << "all are born at once";
    }
}

TEST_F(ParticleSystemTest, StartWhereABoneIs)
{
    std::vector<qzBone> bones(1);
    bones[0].Tracks = {qzAnimationTrack(qzTrackMode::Smooth, {{0, ComposeMatrix({.Translation = {0, 5, 0}})}})};
    qzSkeleton skeleton(std::move(bones));
    qzSkinnedMeshCtrl model(skeleton);
    // The attachment takes the pose that this update computes.
    model.Update(Entity);
    qzAttachment attachment;
    attachment.SetBone(&model, 0);
    qzSceneNode root;
    qzSceneNode& node = *root.CreateChild(1);
    node.SetPosition({100, 0, 0});
    node.SetRotation(MakeAxisRotation(AxisZ, HalfPi)); // x becomes y, y becomes -x

    const struct
    {
        qzEmitter Emitter;
        // The bone's place is turned along with the node: (0, 5, 0) becomes (-5, 0, 0), which
        // moves the start from 100 to 95. The offset x becomes y, which gives the height 1.
        const qzAttachment* Attachment;
        glm::vec3 Start, Direction;
    } cases[] = {
        {qzEmitter::Box, nullptr, {100, 1, 0}, -AxisX},
        {qzEmitter::Arc, nullptr, {100, 1, 0}, AxisY},
        {qzEmitter::Arc, &attachment, {95, 1, 0}, AxisY},
    };
    for (const auto& [emitter, bone, start, direction] : cases)
    {
        auto system = MakeSystem(1);
        system->Streaks = true;
        system->Emitter = emitter;
        system->EmitterOffset = AxisX;
        system->Depth = {{0}, {emitter == qzEmitter::Arc ? 2.0f : 0.0f}};
        qzParticleSystemCtrl ctrl(*system);
        ctrl.SetPlace({&node, bone});
        Show(ctrl, 100);
        // The particle is born in the frame at 100 and then flies 100 ms at 10 units a second, one
        // unit along its direction.
        std::vector<EffectVertex> corners = Show(ctrl, 200);
        ASSERT_EQ(corners.size(), CornerCount);
        // The first two lie on both sides of the particle, the fifth and sixth on those of its place of birth.
        ExpectNear((corners[0].Position + corners[1].Position) / 2.0f, start + direction, 1e-4f);
        ExpectNear((corners[4].Position + corners[5].Position) / 2.0f, start, 1e-4f);
    }
}

TEST_F(ParticleSystemTest, ShowFramesOfTheirTexture)
{
    auto system = MakeSystem(100);
    system->Rate = {{0}, {1000.0f}};
    system->Speed = {};
    system->FrameRows = 2;
    system->FrameColumns = 4;
    qzParticleSystemCtrl ctrl(*system);
    Show(ctrl, 0);
    std::vector<EffectVertex> corners = Show(ctrl, 700);
    std::vector<int> seen(8);
    for (size_t i = 0; i < corners.size(); i += CornerCount)
    {
        // Column and row make one index: x is column / 4 and y is row / 2, so x * 4 + y * 8 is
        // column + 4 * row.
        ++seen[size_t(corners[i].Coordinates.x * 4 + corners[i].Coordinates.y * 8)];
    }
    // Frames are drawn at random from all but the last. The outcome is steady because the random
    // numbers repeat in each run.
    EXPECT_EQ(std::count(seen.begin(), seen.end(), 0), 1);
    EXPECT_EQ(seen.back(), 0);

    system->PlayFrames = true;
    corners = Show(ctrl, 700);
    // The oldest particle has lived about 0.7 of its second, and 0.7 * 8 = 5.6 makes it frame 5:
    // the second column of the second row. The time is unchanged, so the new setting takes effect
    // on a mere redraw.
    EXPECT_EQ(corners[0].Coordinates, glm::vec2(0.25f, 0.5f));
    EXPECT_EQ(corners[4].Coordinates, glm::vec2(0.5f, 1.0f));
}

TEST_F(ParticleSystemTest, LookTheSameInEveryRun)
{
    auto run = [&]
    {
        auto system = MakeSystem(50);
        system->Width = system->Depth = {{0}, {8.0f}};
        system->SpeedSpread = {{0}, {0.5f}};
        qzParticleSystemCtrl ctrl(*system), neighbour(*system);
        std::vector<float> heights;
        for (uint32_t time = 0; time < 1000; time += 100)
        {
            heights.clear();
            for (qzParticleSystemCtrl* shown : {&ctrl, &neighbour})
            {
                std::vector<EffectVertex> corners = Show(*shown, time);
                heights.push_back(corners.empty() ? 0 : corners[0].Position.y);
            }
        }
        return heights;
    };
    std::vector<float> heights = run();
    // Two controllers of one system must differ, or effects side by side would look like copies.
    // Yet the second run repeats both, so their random numbers can't come from a sequence that
    // goes on from run to run.
    EXPECT_NE(heights[0], heights[1]);
    EXPECT_EQ(run(), heights);
}

TEST_F(ParticleSystemTest, NeverWriteMoreThanTheMeshHolds)
{
    EXPECT_FALSE(CreateParticleSystem(0, Mesh.get()));
    EXPECT_FALSE(CreateParticleSystem(std::numeric_limits<int32_t>::min(), Mesh.get()));
    EXPECT_FALSE(CreateParticleSystem(1, nullptr));
    // 16384 particles have 65536 vertices, all that a 16-bit index can reach. The smaller limit of
    // the mesh itself does not show here; it applies when the geometry is written.
    EXPECT_EQ(CreateParticleSystem(16385, Mesh.get())->MaxCount, 16384u);

    // The scarcer buffer decides: 43 / 4 gives 10 particles, 23 / 6 gives 3. The last mesh would
    // have room for 10, but its vertices have another format than effects write, so nothing may go
    // into it.
    const std::pair<std::unique_ptr<gfxMesh>, size_t> meshes[] = {
        {MakeEffectMesh(43, 600), 10},
        {MakeEffectMesh(400, 23), 3},
        {MakeEffectMesh(400, 0), 0},
        {MakeMesh({{gfxElementType::Float3, gfxElementUsage::Position}}, std::vector<glm::vec3>(40),
                  std::vector<uint16_t>(60)),
         0},
    };
    constexpr float odd[] = {
        -1e30f, -1, 0, 1, 1e30f, std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN()};
    for (const auto& [mesh, room] : meshes)
    {
        for (float value : odd)
        {
            auto system = CreateParticleSystem(100, mesh.get());
            // Far more are due than any count can hold, so the number must be limited before it
            // becomes an integer.
            system->Rate = {{0}, {1e30f}};
            system->Life = {{0}, {1.0f}};
            system->Speed = system->SpeedSpread = system->Gravity = system->Width = system->Depth = {{0}, {value}};
            system->Damping = system->MiddleTime = value;
            system->Sizes.fill(value);
            system->Colours.fill(glm::vec4(value));
            // The frame of a particle must not be found by dividing by this zero.
            system->FrameRows = 0;
            qzParticleSystemCtrl ctrl(*system);
            qzRenderOp op;
            for (uint32_t time : {0, 100})
            {
                ctrl.SetTime(time);
                ctrl.Update(Entity);
                ctrl.FillRenderOp(op, Entity);
            }
            EXPECT_EQ(op.PrimitiveCount, 2 * room) << value;
            ctrl.Clear();
            system->Rate = system->Life = {{0}, {value}};
            ctrl.SetTime(150);
            ctrl.Update(Entity);
            ctrl.FillRenderOp(op, Entity);
            // After Clear just 50 ms have passed, too short for a rate of 1. Zero, negative,
            // infinite and undefined rates give nothing, which leaves 1e30 as the value that fills
            // the mesh.
            EXPECT_EQ(op.PrimitiveCount, value == 1e30f ? 2 * room : 0) << value;
        }
    }
}
}
