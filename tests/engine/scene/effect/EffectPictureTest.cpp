#include "engine/math/Transform.h"
#include "engine/scene/animation/qzTextureFrameAnimCtrl.h"
#include "engine/scene/effect/qzParticleSystemCtrl.h"
#include "engine/scene/effect/qzRibbonTrailCtrl.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"
#include "engine/scene/render/qzStageSceneRender.h"
#include "tests/engine/scene/effect/EffectTest.h"

using namespace QZ3D;

namespace
{
constexpr D3DCOLOR Sky = 0xFF101830;

class EffectPictureTest : public EffectTest
{
protected:
    static constexpr int Width = 320, Height = 240;
    EffectPictureTest() : EffectTest(Width, Height) {}

    void SetUp() override
    {
        EffectTest::SetUp();
        Mesh = CreateMesh(8000, gfxBufferKind::Dynamic, MakeEffectFormat(), 12000, gfxBufferKind::Dynamic);
        Stage.emplace("", *Renderer);
        Stage->AddQueue(Queue);
        Camera.SetFov(HalfPi);
        Camera.SetAspect(float(Width) / float(Height));
        Camera.SetNear(1.0f);
        Camera.SetFar(100.0f);
        Camera.SetPosition({0, 5, -6});
    }

    static std::unique_ptr<gfxTexture> MakeTexture(D3DCOLOR texel)
    {
        auto texture = CreateTexture(1, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
        texture->Fill(&texel, 0, 0, 1, 1);
        return texture;
    }

    qzEntity& Add(qzModifierCtrl& controller, gfxTexture& texture)
    {
        gfxPass pass;
        pass.CullMode = gfxCull::None;
        pass.TextureUnits = {{.Texture = &texture}};
        Materials.push_back(std::make_unique<gfxMaterial>(pass));
        qzEntity& entity = *Scene.CreateEntity(uint32_t(Materials.size()), Mesh.get());
        entity.Material = Materials.back().get();
        entity.AddController(controller);
        entity.RenderController = &controller;
        Queue.Push(entity);
        return entity;
    }

    void DrawFrame(uint32_t milliseconds)
    {
        Scene.AdvanceEntities(milliseconds);
        Renderer->BeginScene();
        Renderer->SetRenderTarget(&Renderer->GetSwapChain().GetRenderTarget());
        Renderer->Clear(ClearColour | ClearDepth, Sky);
        Renderer->SetViewTransform(Camera.GetViewMatrix());
        Renderer->SetProjectionTransform(Camera.GetProjectionMatrix());
        Stage->Draw(milliseconds);
        Renderer->EndScene();
        Renderer->GetSwapChain().Present();
    }

    // The picture where a point of the world is seen.
    D3DCOLOR Look(const glm::vec3& point)
    {
        glm::vec3 seen = TransformCoord(point, Camera.GetViewProjMatrix());
        return Window.Shown.At(int((seen.x + 1) / 2 * Width), int((1 - seen.y) / 2 * Height));
    }

    std::unique_ptr<gfxMesh> Mesh;
    std::vector<std::unique_ptr<gfxMaterial>> Materials;
    qzCamera Camera;
    qzComplexRenderQueue Queue{"", Camera, qzSortMode::None};
    qzSceneManager Scene{""};
    std::optional<qzStageSceneRender> Stage;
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
    auto red = MakeTexture(0xFFFF0000), blue = MakeTexture(0xFF0000FF);
    qzTextureFrameAnimCtrl flipBook;
    flipBook.Textures = {red.get(), blue.get()};
    flipBook.Frames = {{0, 300, 600}, {0, 1, 0}, qzKeyMode::Step};
    Add(square, *red).AddController(flipBook);

    auto streaks = CreateParticleSystem(1, Mesh.get());
    streaks->Rate = system->Rate;
    streaks->Life = system->Life;
    streaks->Speed = {{0}, {10.0f}};
    streaks->EmitterOffset = {5, 2, 0};
    streaks->Streaks = true;
    qzParticleSystemCtrl streak(*streaks);
    auto white = MakeTexture(0xFFFFFFFF);
    Add(streak, *white);

    qzRibbonTrail trail(*Mesh);
    trail.SectionLength = 1.0f;
    trail.SectionCount = 2;
    trail.Animations = {{{{0}, {glm::vec3(0, 1, 0)}}, {{0}, {1.0f}}}};
    qzRibbonTrailCtrl ribbon(trail);
    qzSceneNode& edge = *Scene.GetRootNode().CreateChild(1);
    ribbon.SetPlace({&edge});
    Add(ribbon, *white);

    for (int i = 0; i < 5; ++i)
    {
        edge.SetPosition({float(i) - 2.0f, 5, 0});
        DrawFrame(100);
        const D3DCOLOR texel = i < 2 ? 0xFFFF0000 : 0xFF0000FF;
        EXPECT_TRUE(Near(Look({-5 + 1.3f, 5 - 1.3f, 0}), i == 0 ? Sky : texel)) << i;
        EXPECT_EQ(Look({-5, 5 + 1.5f, 0}), Sky) << i;
        EXPECT_TRUE(Near(Look({5, 2 + float(i) - 0.1f, 0}), i == 0 ? Sky : 0xFFFFFFFF)) << i;
        EXPECT_EQ(Look({5, 2 + float(i) + 0.1f, 0}), Sky) << i;
    }
    for (const auto& [point, colour] :
         std::initializer_list<std::pair<glm::vec2, D3DCOLOR>>{{{1.9f, 5.9f}, 0xFF00FF00},
                                                               {{0.1f, 4.1f}, 0xFF00FF00},
                                                               {{-0.1f, 5}, Sky},
                                                               {{2.1f, 5}, Sky},
                                                               {{1, 6.1f}, Sky}})
    {
        EXPECT_EQ(Look({point, 0}), colour) << point.x << ", " << point.y;
    }
}
}
