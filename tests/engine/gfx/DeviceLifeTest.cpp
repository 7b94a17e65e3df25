/*
 * Checks that the renderer survives losing its device, being destroyed and being created anew. The
 * fixture builds one static and one dynamic mesh, a managed texture and a render target, and
 * DrawFrame sends pixels through all of them, so a resource that came back wrong shows up in the
 * window. Tests compare such frames from before and after a loss, and compare the recorded list of
 * device calls with the order a reset needs. Probe objects write into that same list, which places
 * the resource callbacks among the device calls.
 */
#include "engine/math/Transform.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "tests/engine/gfx/RendererTest.h"

using namespace QZ3D;

namespace
{
constexpr D3DCOLOR Sky = 0xFF204060;

// The fields stand in the order Format names them, because vertices reach the buffer as raw bytes:
// 16 for the position, 4 for the colour and 8 for the coordinates make 28.
struct Vertex
{
    float X, Y, Z, W;
    D3DCOLOR Colour;
    float U, V;
};
const gfxVertexFormat Format{{gfxElementType::Float4, gfxElementUsage::PositionT},
                             {gfxElementType::Colour, gfxElementUsage::Diffuse},
                             {gfxElementType::Float2, gfxElementUsage::TexCoord}};

// Tells when the device takes its share away and gives it back.
class Probe : public gfxResource
{
public:
    // Registers itself on construction, so the order in which probes are declared is their order
    // in the resource list.
    Probe(const char* name, Calls& made) : Name(name), Made(made) { AddResource(*this); }

    const char* GetTypeName() const override { return "Probe"; }
    void ReleaseForReset() override { Made.push_back("Release " + Name); }
    // The comma notes the call first and then reports success.
    bool Restore() override { return Made.push_back("Restore " + Name), true; }
    void ReleaseAll() override { Made.push_back("End " + Name); }

private:
    std::string Name;
    Calls& Made;
};

class DeviceLifeTest : public RendererTest
{
protected:
    void SetUp() override
    {
        RendererTest::SetUp();
        Clock::SetByHand(1000, 0);
        Picture = CreateTexture(8, 8, gfxFormat::A8R8G8B8, gfxTextureKind::RenderTarget);
        // Target draws into Picture, so Picture can later be sampled as a texture. Its own depth
        // surface is the 8 by 8 one that the loss test expects to be made again.
        Target = CreateRenderTarget(*Picture, true);
        Checks = CreateTexture(2, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
        constexpr D3DCOLOR texels[] = {0xFFFF0000, 0xFF00FF00};
        ASSERT_TRUE(Checks->Fill(texels, 0, 0, 2, 1));
        Still = MakeMesh(Format, QuadAt(0, 0, 8), {0, 1, 2, 2, 1, 3}, gfxBufferKind::Static);
        Moving = CreateMesh(4, gfxBufferKind::Dynamic, Format, 0, gfxBufferKind::Dynamic);
    }

    // Corners run top left, top right, bottom left, bottom right, which suits both a strip and the
    // indices 0, 1, 2, 2, 1, 3. Direct3D 9 puts pixel centres on whole numbers, hence the half
    // pixel: a quad at 16 of size 8 spans 15.5 to 23.5 and fills pixels 16 to 23.
    static std::vector<Vertex> QuadAt(float x, float y, float size)
    {
        x -= 0.5f, y -= 0.5f;
        return {{x, y, 0, 1, 0xFFFFFFFF, 0, 0},
                {x + size, y, 0, 1, 0xFFFFFFFF, 1, 0},
                {x, y + size, 0, 1, 0xFFFFFFFF, 0, 1},
                {x + size, y + size, 0, 1, 0xFFFFFFFF, 1, 1}};
    }

    // The checks into a texture, from there into the window.
    ::Picture DrawFrame()
    {
        Renderer->SetVertexShader(nullptr);
        Renderer->SetLightingEnable(false);
        Renderer->SetRenderTarget(Target.get());
        Renderer->Clear(ClearColour | ClearDepth, 0xFF0000FF);
        Renderer->SetTexture(0, Checks.get());
        // Draws just the first of the two triangles, so the lower right half of the target keeps
        // its blue clear colour.
        Renderer->Draw({.PrimitiveCount = 1, .VertexCount = 4, .Mesh = Still.get()});

        // The target must be switched away before Picture is sampled, since a texture can't be
        // read while it is being drawn into.
        Renderer->SetRenderTarget(&Renderer->GetSwapChain().GetRenderTarget());
        Renderer->Clear(ClearColour | ClearDepth, Sky);
        Renderer->SetTexture(0, Picture.get());
        auto vertices = QuadAt(16, 16, 8);
        // Filled anew for each frame, as a dynamic buffer loses its contents in a reset. Without a
        // device Lock gives null and the copy is skipped.
        if (void* data = Moving->GetVertexBuffer()->Lock())
        {
            std::memcpy(data, vertices.data(), vertices.size() * sizeof(Vertex));
            Moving->GetVertexBuffer()->Unlock();
        }
        Renderer->Draw({.PrimitiveType = gfxPrimitive::TriangleStrip, .PrimitiveCount = 2, .Mesh = Moving.get()});
        // The result is ignored because frames are also drawn while the device is away.
        Renderer->GetSwapChain().Present();
        // Returned as a copy, so a picture kept by a test doesn't change when a later frame is
        // shown.
        return Window.Shown;
    }

    // This member hides the type of the same name, which is why the type is written ::Picture here
    // and in the tests.
    std::unique_ptr<gfxTexture> Picture, Checks;
    std::unique_ptr<gfxRenderTarget> Target;
    std::unique_ptr<gfxMesh> Still, Moving;
};

TEST_F(DeviceLifeTest, NextFrameAfterALossLooksLikeTheOneBefore)
{
    ::Picture before = DrawFrame();
    // Window pixel 17, 17 is pixel 1, 1 of the target, in the red half. 21, 17 is pixel 5, 1, in
    // the green half. 23, 23 is pixel 7, 7, beyond the diagonal of the single triangle, so it is
    // blue.
    EXPECT_EQ(before.At(17, 17), 0xFFFF0000);
    EXPECT_EQ(before.At(21, 17), 0xFF00FF00);
    EXPECT_EQ(before.At(23, 23), 0xFF0000FF);
    EXPECT_EQ(before.At(24, 24), Sky);

    Probe first("first", Made), second("second", Made);
    PlayedLoss::Set(PlayedLoss::Device::CanBeReset);
    EXPECT_FALSE(Renderer->IsDeviceOk());
    Take();
    EXPECT_TRUE(RecoverDevice());
    Calls made = Take();
    // State calls are dropped so that the comparison covers just messages, releases, the reset and
    // creations. "Send" doesn't begin with "Set" and stays.
    std::erase_if(made, [](const std::string& call) { return call.starts_with("Set"); });
    // Resources let go in reverse order of registration before Reset, which fails while default
    // pool resources are alive, and come back in forward order after it. The two messages enclose
    // the whole exchange.
    EXPECT_EQ(made, (Calls{Call("Send", WM_DEVICE_RESET, 0), "Release second", "Release first", "Reset",
                           Call("CreateDepthStencilSurface", 8, 8),
                           Call("CreateVertexBuffer", 4 * sizeof(Vertex), D3DUSAGE_DYNAMIC | D3DUSAGE_WRITEONLY,
                                D3DPOOL_DEFAULT),
                           "Restore first", "Restore second", Call("Send", WM_DEVICE_RESET, 1)}));

    EXPECT_TRUE(Renderer->IsDeviceOk());
    // Checks and Still are filled once, in SetUp, so equal pixels also show that their contents
    // outlasted the loss.
    EXPECT_EQ(DrawFrame().Pixels, before.Pixels);
}

TEST_F(DeviceLifeTest, ADeviceThatStaysAwayDoesNotStopTheGame)
{
    ::Picture before = DrawFrame();
    for (auto answer : {PlayedLoss::Device::Lost, PlayedLoss::Device::RefusesReset})
    {
        PlayedLoss::Set(answer);
        uint64_t start = Clock::Milliseconds();
        // The first attempt after a change may take up to 3 seconds, but the repeated ones below
        // must stay within 100 milliseconds each, or every frame would stall.
        EXPECT_FALSE(RecoverDevice());
        EXPECT_LT(Clock::Milliseconds() - start, 3000u);
        for (int frame = 0; frame < 5; ++frame)
        {
            start = Clock::Milliseconds();
            EXPECT_FALSE(RecoverDevice());
            EXPECT_LE(Clock::Milliseconds() - start, 100u);
            DrawFrame(); // shows nothing and hurts nobody
        }
    }
    PlayedLoss::Set(PlayedLoss::Device::CanBeReset);
    EXPECT_TRUE(RecoverDevice());
    EXPECT_EQ(DrawFrame().Pixels, before.Pixels);
}

TEST_F(DeviceLifeTest, ResourcesMayOutliveTheDevice)
{
    Probe first("first", Made), second("second", Made);
    Take();
    DestroyRenderer(true, true);
    EXPECT_EQ(GetResourceCount(), 0u);
    // Destroying goes through ReleaseAll alone, last registered first, with no ReleaseForReset
    // before it.
    EXPECT_EQ(Take(), (Calls{"End second", "End first"}));
    EXPECT_EQ(GetRenderer(), nullptr);
    EXPECT_FALSE(RecoverDevice());
    // The mesh object is still there, but without a device its buffer can't be locked.
    EXPECT_EQ(Moving->GetVertexBuffer()->Lock(), nullptr);
    EXPECT_EQ(CreateTexture(8, 8, gfxFormat::A8R8G8B8, gfxTextureKind::Managed), nullptr);
}

TEST_F(DeviceLifeTest, ThereIsOneRendererAtATime)
{
    EXPECT_EQ(CreateRenderer(0, Window, false, 0), nullptr);
    // The refused second creation leaves the first renderer in place.
    EXPECT_EQ(GetRenderer(), Renderer);
    DestroyRenderer(false, false);
    EXPECT_EQ(CreateRenderer(7, Window, false, 0), nullptr); // no such adapter

    // The player's setting counts to 16 and starts anew; only what the device can do is asked of it.
    for (bool isSoftware : {true, false})
    {
        // On the first round no renderer is left. On the second this removes the one from the
        // first round, which would otherwise block the creation.
        DestroyRenderer(false, false);
        Direct3D->IsSoftware = isSoftware;
        Renderer = CreateRenderer(0, Window, false, 19, Direct3D);
        ASSERT_TRUE(Renderer);
        // A setting of 19 runs past 16: 17 stands for 0, 18 for 1 and 19 for 2. A device that
        // draws in software gets no multisampling at all.
        EXPECT_EQ(Direct3D->Parameters.MultiSampleType, isSoftware ? 0u : 2u);
        EXPECT_EQ(Direct3D->Parameters.BackBufferWidth, 64u);
    }
}
}
