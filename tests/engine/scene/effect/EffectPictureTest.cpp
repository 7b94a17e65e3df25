/*
 * Draws particles and a ribbon through the whole pipeline and checks single pixels, looked up by
 * their place in the world. Add gives a controller its own material and entity, and DrawFrame then
 * advances the time in milliseconds. Sample points lie just inside and just outside the expected
 * outline, so that both a missing and an oversized shape fail. The effects of a test share one
 * mesh for their geometry.
 */
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/animation/qzTextureFrameAnimCtrl.h"
#include "engine/scene/effect/EffectMesh.h"
#include "engine/scene/effect/qzParticleSystemCtrl.h"
#include "engine/scene/effect/qzRibbonTrailCtrl.h"
#include "engine/scene/node/qzAttachment.h"
#include "tests/engine/scene/WorldPictureTest.h"

using namespace QZ3D;

namespace
{
class EffectPictureTest : public WorldPictureTest
{
protected:
    void SetUp() override
    {
        WorldPictureTest::SetUp();
        Pipeline->GetCamera().SetPosition({0, 5, -14});
    }

    qzEntity& Add(qzModifierCtrl& controller, gfxTexture& texture)
    {
        gfxPass pass;
        // A band or a square may turn its back to the camera, and must show even then.
        pass.CullMode = gfxCull::None;
        pass.TextureUnits = {{.Texture = &texture}};
        // The entity keeps the plain address of the material. It stays valid when the vector
        // grows, because the vector moves the pointers and not the materials.
        Materials.push_back(std::make_unique<gfxMaterial>(pass));
        qzEntity& entity = *Pipeline->GetScene().CreateEntity(uint32_t(Materials.size()), Mesh.get());
        entity.Material = Materials.back().get();
        // The geometry lies where the emitter or the edge is, while the entity gets no place of
        // its own to be culled by.
        entity.CullEnable = false;
        entity.AddController(controller);
        // AddController has the controller updated; this makes it also the one that supplies the
        // geometry to draw.
        entity.RenderController = &controller;
        entity.SetRenderQueue(Pipeline->GetQueue("effect"));
        return entity;
    }

    // Room for 200 particles, at four vertices and six indices each.
    std::unique_ptr<gfxMesh> Mesh = CreateEffectMesh(800, 1200);
    std::vector<std::unique_ptr<gfxMaterial>> Materials;
};

// One particle as a square whose texture changes, one as a streak, and a band behind an edge that moves to the right.
TEST_F(EffectPictureTest, ShowsWhatMoves)
{
    auto system = CreateParticleSystem(1, Mesh.get());
    system->Rate = {{0}, {10.0f}};
    system->Life = {{0}, {10.0f}};
    system->EmitterOffset = {-5, 5, 0};
    system->Sizes.fill(2.0f);
    qzParticleSystemCtrl square(*system);
    auto red = MakeTexture(1, {0xFFFF0000}), blue = MakeTexture(1, {0xFF0000FF});
    qzTextureFrameAnimCtrl flipBook;
    flipBook.Textures = {red.get(), blue.get()};
    // The frames are drawn at 0, 100, 200, 300 and 400. Step holds index 0 until the key at 300,
    // so the square is red for i < 3 and blue from then on.
    flipBook.Frames = {{0, 300, 600}, {0, 1, 0}, qzKeyMode::Step};
    Add(square, *red).AddController(flipBook);

    auto streaks = CreateParticleSystem(1, Mesh.get());
    streaks->Rate = system->Rate;
    streaks->Life = system->Life;
    streaks->Speed = {{0}, {10.0f}};
    streaks->EmitterOffset = {5, 2, 0};
    streaks->Streaks = true;
    qzParticleSystemCtrl streak(*streaks);
    auto white = MakeTexture(1, {0xFFFFFFFF});
    Add(streak, *white);

    qzRibbonTrail trail(*Mesh);
    trail.SectionLength = 1.0f;
    trail.SectionCount = 2;
    trail.Animations = {{{{0}, {glm::vec3(0, 1, 0)}}, {{0}, {1.0f}}}};
    qzRibbonTrailCtrl ribbon(trail);
    qzSceneNode& edge = *Pipeline->GetScene().GetRootNode().CreateChild(1);
    ribbon.SetPlace({&edge});
    Add(ribbon, *white);

    for (int i = 0; i < 5; ++i)
    {
        edge.SetPosition({float(i) - 2.0f, 5, 0});
        DrawFrame(i == 0 ? 0 : 100);
        const D3DCOLOR texel = i < 3 ? 0xFFFF0000 : 0xFF0000FF;
        // Size 2 is the distance from the centre to a corner, so half an edge is 2 * sqrt(0.5) =
        // 1.41: 1.3 is inside and 1.5 outside.
        EXPECT_TRUE(Near(Look({-5 + 1.3f, 5 - 1.3f, 0}), i == 0 ? Sky : texel)) << i;
        EXPECT_EQ(Look({-5, 5 + 1.5f, 0}), Sky) << i;
        // At 10 units a second the tip rises one unit in each frame of 100 ms. For i = 3 the
        // length is 2, so the streak ends at a height of 4.
        const float length = float(i) - 1.0f; // it is born at the end of the first frame
        EXPECT_TRUE(Near(Look({5, 2 + length - 0.1f, 0}), length > 0 ? 0xFFFFFFFF : Sky)) << i;
        EXPECT_EQ(Look({5, 2 + length + 0.1f, 0}), Sky) << i;
    }
    // The edge has come to x = 2, and two sections of one unit leave a band from 0 to 2, between
    // the heights 4 and 6. The texture is white, so the green is that of the trail's animation.
    for (const auto& [point, colour] : std::initializer_list<std::pair<glm::vec2, D3DCOLOR>>{{{1.9f, 5.9f}, 0xFF00FF00},
                                                                                             {{0.1f, 4.1f}, 0xFF00FF00},
                                                                                             {{-0.1f, 5}, Sky},
                                                                                             {{2.1f, 5}, Sky},
                                                                                             {{1, 6.1f}, Sky}})
    {
        EXPECT_EQ(Look({point, 0}), colour) << point.x << ", " << point.y;
    }
}

// A figure that gets other clothes keeps its effects, so they may come before the bone that carries them.
TEST_F(EffectPictureTest, ParticlesAreBornOnTheWayOfTheirBone)
{
    std::vector<qzBone> bones(1);
    bones[0].Tracks = {
        qzAnimationTrack(qzTrackMode::Smooth, {{0, ComposeMatrix({.Translation = {-3, 5, 0}})},
                                               {ToTicks(1000), ComposeMatrix({.Translation = {3, 5, 0}})}})};
    const qzSkeleton skeleton(std::move(bones));
    qzSkinnedMeshCtrl body(skeleton);
    qzAttachment bone;
    bone.SetBone(&body);

    auto system = CreateParticleSystem(100, Mesh.get());
    system->Rate = {{0}, {100.0f}};
    system->Life = {{0}, {10.0f}};
    qzParticleSystemCtrl sparks(*system);
    sparks.SetPlace({&Pipeline->GetScene().GetRootNode(), &bone});
    auto white = MakeTexture(1, {0xFFFFFFFF});
    // The sparks get their entity before the figure does, which is the order that the test is
    // about: they still have to find the bone where it is in this frame.
    Add(sparks, *white);
    qzEntity& figure = *Pipeline->GetScene().CreateEntity(100, nullptr);
    figure.CullEnable = false;
    figure.AddController(body);

    DrawFrame(0);
    DrawFrame(500);
    // After 500 ms the bone is half way, at x = 0, and about 50 particles are due. They have to be
    // spread between -3 and 0; were they all born at one end of the frame's way, these points
    // would show the sky.
    for (float x : {-2.5f, -1.5f, -0.5f})
    {
        EXPECT_EQ(Look({x, 5, 0}), 0xFFFFFFFF) << x;
    }
}

// A square at the left, and a streak that goes up at the right, wherever the camera looks from.
TEST_F(EffectPictureTest, ParticlesFaceTheCamera)
{
    auto white = MakeTexture(1, {0xFFFFFFFF});
    // Both lists hold pointers, so the systems and controllers keep their addresses while the
    // lists grow. The systems come first and are therefore destroyed after the controllers that
    // use them.
    std::vector<std::unique_ptr<qzParticleSystem>> systems;
    std::vector<std::unique_ptr<qzParticleSystemCtrl>> shown;
    for (bool streaks : {false, true})
    {
        auto& system = *systems.emplace_back(CreateParticleSystem(1, Mesh.get()));
        system.Rate = {{0}, {10.0f}};
        system.Life = {{0}, {10.0f}};
        system.Speed = {{0}, {streaks ? 20.0f : 0.0f}};
        system.Streaks = streaks;
        shown.push_back(std::make_unique<qzParticleSystemCtrl>(system));
        shown.back()->SetCamera(&Pipeline->GetCamera());
        Add(*shown.back(), *white);
    }
    DrawFrame(100);
    DrawFrame(100); // the streak is 2 units long

    qzCamera& camera = Pipeline->GetCamera();
    // Just under sqrt(0.5), half an edge of a square whose corners are one unit from its centre.
    constexpr float half = 0.7f;
    for (float angle : {0.0f, 1.0f, HalfPi, 3.0f})
    {
        LookAlong({std::sin(angle), -0.5f, std::cos(angle)});
        camera.SetPosition(-10.0f * camera.GetLook());
        // No time passes, so the particles stay where they are, but their corners must still be
        // written anew for the turned camera.
        DrawFrame(0);
        const glm::vec3 &right = camera.GetRight(), &up = camera.GetUp();
        for (const glm::vec3& corner : {right + up, right - up, -right + up, -right - up})
        {
            EXPECT_EQ(Look(0.9f * half * corner), 0xFFFFFFFF) << angle;
            EXPECT_EQ(Look(1.2f * half * corner), Sky) << angle;
        }
        for (float side : {-half, half})
        {
            // A streak keeps its upright axis and turns only its width towards the camera. The
            // height 1.8 is near its tip at 2, well above the square around the origin.
            EXPECT_EQ(Look(1.8f * AxisY + 0.9f * side * right), 0xFFFFFFFF) << angle;
            EXPECT_EQ(Look(1.8f * AxisY + 1.2f * side * right), Sky) << angle;
        }
    }
}
}
