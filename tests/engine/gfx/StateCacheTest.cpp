/*
 * Checks that the renderer sends the device what has changed and nothing else. Most setters just
 * note a value; the next Draw compares the notes with what the device has and sends the
 * differences in a fixed order. Run plays a list of steps against this, each building on the state
 * the one before left. Render targets, viewports and shaders are exceptions that go out at once,
 * and the last test covers objects destroyed while still in use.
 */
#include "engine/gfx/gfxShader.h"
#include "engine/math/Transform.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/SmallDraws.h"

#include <functional>
#include <memory>

using namespace QZ3D;

namespace
{
const gfxVertexFormat PlainFormat{{gfxElementType::Float3, gfxElementUsage::Position}};

std::string State(D3DRENDERSTATETYPE state, uint32_t value)
{
    return Call("SetRenderState", state, value);
}
std::string StageState(uint32_t stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value)
{
    return Call("SetTextureStageState", stage, state, value);
}

// Compares exact lists of calls, so an extra call, a missing one or a changed order fails.
class StateCacheTest : public RendererTest
{
protected:
    void SetUp() override
    {
        RendererTest::SetUp();
        Mesh = MakeMesh(PlainFormat, std::vector<glm::vec3>(3));
        // The first draw binds the mesh and sends what is still pending. Both are thrown away, so
        // later draws of this mesh record changes of state alone. With no primitive count given,
        // the draw itself adds no call to the lists.
        Renderer->Draw({.Mesh = Mesh.get()});
        Take();
    }

    struct Step
    {
        const char* Name;
        std::function<void(gfxRenderer&)> Set;
        // What the draw after Set must send, in this order; empty when nothing should go out.
        Calls Sent;
    };
    // Steps share one renderer and are not reset in between, so moving or removing one can change
    // what the following ones should send.
    void Run(const std::vector<Step>& steps)
    {
        for (const Step& step : steps)
        {
            step.Set(*Renderer);
            // Also empties the list, so what the draw sends is judged by itself.
            EXPECT_EQ(Take(), Calls()) << step.Name << ": nothing before the draw";
            Renderer->Draw({.Mesh = Mesh.get()});
            EXPECT_EQ(Take(), step.Sent) << step.Name;
        }
    }

    // Belongs to the derived class, so it is destroyed while the renderer still lives.
    std::unique_ptr<gfxMesh> Mesh;
};

TEST_F(StateCacheTest, SendsWhatDiffers)
{
    // The device takes floats as their bits, so 10.0f is expected as 0x41200000. Of the fog values
    // besides the mode just the end differs from what the device has; once sent, it is not
    // repeated when the mode changes.
    const float fogEnd = 10.0f;
    const gfxLight sun{.Type = gfxLightType::Directional};
    // Differs in one colour. That is enough to send the light again, but not LightEnable, since
    // light 2 is already on.
    gfxLight dimmer = sun;
    dimmer.Diffuse = 0xFF808080;
    // The order matters: later steps leave out what earlier ones sent. The last step sets a cull
    // mode outside the enumeration, which must send nothing.
    Run({
        {"the values that the device starts with",
         [](auto& r)
         {
             r.SetCullMode(gfxCull::CounterClockwise);
             r.SetBlend(gfxBlend::One, gfxBlend::Zero);
             r.SetZFunc(gfxCompare::LessEqual);
             r.SetAlphaTest(gfxCompare::Always, 0);
             r.SetColorOp(0, gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Current);
             // The identity is what stage 3 has already, so this too counts as unchanged.
             r.SetTextureTransform(3, 0, IdentityMatrix);
         },
         {}},
        {"set and set back",
         [](auto& r)
         {
             r.SetCullMode(gfxCull::None);
             // The comparison happens at the draw, so a value that returns to what the device has
             // costs no call.
             r.SetCullMode(gfxCull::CounterClockwise);
         },
         {}},
        {"in the order of the states, not of the calls",
         [](auto& r)
         {
             r.SetAlphaTest(gfxCompare::Greater, 128);
             // A pair other than One and Zero turns blending on. The next step's One and One keeps
             // it on, so ALPHABLENDENABLE is not sent a second time.
             r.SetBlend(gfxBlend::SourceAlpha, gfxBlend::InverseSourceAlpha);
             r.SetCullMode(gfxCull::None);
         },
         {State(D3DRS_CULLMODE, D3DCULL_NONE), State(D3DRS_SRCBLEND, D3DBLEND_SRCALPHA),
          State(D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA), State(D3DRS_ALPHABLENDENABLE, 1),
          State(D3DRS_ALPHATESTENABLE, 1), State(D3DRS_ALPHAFUNC, D3DCMP_GREATER), State(D3DRS_ALPHAREF, 128)}},
        {"no alpha test, additive",
         [](auto& r)
         {
             // Never switches the test off here, though the function itself is still sent. The
             // reference stays 128 and is not repeated.
             r.SetAlphaTest(gfxCompare::Never, 128);
             r.SetBlend(gfxBlend::One, gfxBlend::One);
         },
         {State(D3DRS_SRCBLEND, D3DBLEND_ONE), State(D3DRS_DESTBLEND, D3DBLEND_ONE), State(D3DRS_ALPHATESTENABLE, 0),
          State(D3DRS_ALPHAFUNC, D3DCMP_NEVER)}},
        {"depth states wait while the test is off",
         [](auto& r)
         {
             r.SetZEnable(false);
             // Noted but held back: with the depth test off it has no effect, so it goes out when
             // a later step turns the test on.
             r.SetZWrite(false);
         },
         {State(D3DRS_ZENABLE, 0)}},
        {"and come with it",
         [](auto& r) { r.SetZEnable(true); },
         {State(D3DRS_ZENABLE, 1), State(D3DRS_ZWRITEENABLE, 0)}},
        {"vertex fog",
         [=](auto& r) { r.SetFog(gfxFogMode::PerVertex, 0, 1, 0, fogEnd); },
         {State(D3DRS_FOGENABLE, 1), State(D3DRS_FOGVERTEXMODE, D3DFOG_LINEAR),
          State(D3DRS_FOGEND, std::bit_cast<uint32_t>(fogEnd))}},
        {"table fog in its place",
         [=](auto& r) { r.SetFog(gfxFogMode::PerPixel, 0, 1, 0, fogEnd); },
         {State(D3DRS_FOGVERTEXMODE, D3DFOG_NONE), State(D3DRS_FOGTABLEMODE, D3DFOG_LINEAR)}},
        {"no fog",
         [=](auto& r) { r.SetFog(gfxFogMode::Off, 0, 1, 0, fogEnd); },
         {State(D3DRS_FOGTABLEMODE, D3DFOG_NONE), State(D3DRS_FOGENABLE, 0)}},
        {"a light",
         [&](auto& r) { r.SetLight(2, &sun); },
         {Call("SetLight", 2, D3DLIGHT_DIRECTIONAL), Call("LightEnable", 2, 1)}},
        {"the same light", [&](auto& r) { r.SetLight(2, &sun); }, {}},
        {"a light that has changed waits in the dark",
         [&](auto& r)
         {
             r.SetLightingEnable(false);
             // With lighting off the changed light is kept back and goes out once lighting
             // returns.
             r.SetLight(2, &dimmer);
         },
         {State(D3DRS_LIGHTING, 0)}},
        {"until lights are on",
         [&](auto& r) { r.SetLightingEnable(true); },
         {State(D3DRS_LIGHTING, 1), Call("SetLight", 2, D3DLIGHT_DIRECTIONAL)}},
        {"no light", [&](auto& r) { r.SetLight(2, nullptr); }, {Call("LightEnable", 2, 0)}},
        {"a number from a damaged file", [](auto& r) { r.SetCullMode(gfxCull(77)); }, {}},
    });
}

TEST_F(StateCacheTest, SendsTheChangesOfEachStage)
{
    auto texture = CreateTexture(4, 4, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    glm::mat4 shifted(1.0f);
    // For two texture coordinates Direct3D takes the shift from the third row, so this moves u by
    // 0.5.
    shifted[2][0] = 0.5f;
    // The matrix is held back while its stage has a count of 0. Count 2 brings the flags and the
    // matrix together, and the last step changes the flags but does not send the matrix again.
    Run({
        {"texture, sampler, coordinates, operations, stage by stage",
         [&](auto& r)
         {
             // Stage 1 is set before stage 0 on purpose: the calls must still come out by stage.
             // Both arguments equal the device's own, so just the operation is sent.
             r.SetColorOp(1, gfxTextureOp::Add, gfxTextureArgument::Texture, gfxTextureArgument::Current);
             r.SetTexCoordIndex(1, 1);
             r.SetTextureAddress(0, gfxAddress::Clamp, gfxAddress::Wrap, gfxAddress::Wrap);
             r.SetTexture(0, texture.get());
             // Stages run from 0 to 7, so this one is ignored.
             r.SetTexture(8, texture.get());
         },
         {Call("SetTexture", 0, 1), Call("SetSamplerState", 0, D3DSAMP_ADDRESSU, D3DTADDRESS_CLAMP),
          StageState(1, D3DTSS_TEXCOORDINDEX, 1), StageState(1, D3DTSS_COLOROP, D3DTOP_ADD)}},
        {"a matrix waits until something is transformed", [&](auto& r) { r.SetTextureTransform(0, 0, shifted); }, {}},
        {"the count brings it",
         [&](auto& r) { r.SetTextureTransform(0, 2, shifted); },
         {StageState(0, D3DTSS_TEXTURETRANSFORMFLAGS, D3DTTFF_COUNT2), Call("SetTransform", D3DTS_TEXTURE0)}},
        {"camera positions are projected",
         [&](auto& r) { r.SetTexCoordGen(0, gfxTexCoordGen::CameraPosition); },
         {StageState(0, D3DTSS_TEXCOORDINDEX, D3DTSS_TCI_CAMERASPACEPOSITION),
          StageState(0, D3DTSS_TEXTURETRANSFORMFLAGS, D3DTTFF_COUNT2 | D3DTTFF_PROJECTED)}},
    });
}

TEST_F(StateCacheTest, ClipRectangleTakesThePlaceOfTheViewport)
{
    // The numbers are edges, not sizes: 24 - 8 and 20 - 4 give the viewport of 16 by 16.
    const Rect part{8, 4, 24, 20};
    Run({
        {"on", [&](auto& r) { r.SetClipRectEnable(true), r.SetClipRect(part); }, {Call("SetViewport", 8, 4, 16, 16)}},
        {"the same", [&](auto& r) { r.SetClipRect(part); }, {}},
        {"nothing left of it",
         [&](auto& r) {
             // The right edge lies left of the left one; the width becomes 0 instead of 5 - 9,
             // while the height is 12 - 9 = 3.
             r.SetClipRect({9, 9, 5, 12});
         },
         {Call("SetViewport", 9, 9, 0, 3)}},
        {"beyond all measure",
         [](auto& r) {
             // The difference of these edges does not fit 32 signed bits. They are first held
             // within 8192 either way, which gives a width of 16384.
             r.SetClipRect({INT32_MIN, 0, INT32_MAX, 8});
         },
         {Call("SetViewport", -8192, 0, 2 * 8192, 8)}},
        {"off", [](auto& r) { r.SetClipRectEnable(false); }, {Call("SetViewport", 0, 0, 64, 48)}},
        {"moved while it is off",
         [](auto& r) {
             // Nothing is sent, but the rectangle is kept and turns up further down as the
             // viewport 1, 2, 2, 2.
             r.SetClipRect({1, 2, 3, 4});
         },
         {}},
    });

    // A new target brings its own viewport; then the rectangle takes its place again.
    auto texture = CreateTexture(16, 16, gfxFormat::A8R8G8B8, gfxTextureKind::RenderTarget);
    auto target = CreateRenderTarget(*texture, false);
    Renderer->SetClipRectEnable(true);
    // Sends the rectangle for the window first, so that the calls below come from the new target
    // alone.
    Renderer->Draw({.Mesh = Mesh.get()});
    Take();
    // Goes out at once and brings a viewport of the target's full size, which replaces the
    // rectangle until the next draw.
    Renderer->SetRenderTarget(target.get());
    EXPECT_EQ(Take(), (Calls{Call("SetRenderTarget", 1), Call("SetViewport", 0, 0, 16, 16)}));
    Renderer->Draw({.Mesh = Mesh.get()});
    EXPECT_EQ(Take(), Calls{Call("SetViewport", 1, 2, 2, 2)});
    // Turning the rectangle off restores the viewport of the current target, 16 by 16, not that of
    // the window.
    Run({{"off", [](auto& r) { r.SetClipRectEnable(false); }, {Call("SetViewport", 0, 0, 16, 16)}}});
    // Edges again: 8 - 4 is 4, and 8.4 - 4 comes down to 4 whole pixels. With the rectangle off
    // this is sent without a draw.
    Renderer->SetViewport({4, 4, 8, 8.4f});
    EXPECT_EQ(Take(), Calls{Call("SetViewport", 4, 4, 4, 4)});
    // Setting the current target again succeeds but sends nothing, so the viewport just set stays.
    EXPECT_TRUE(Renderer->SetRenderTarget(target.get()));
    EXPECT_EQ(Take(), Calls{});
}

TEST_F(StateCacheTest, BindsAMeshOnce)
{
    auto stream = [] { return CreateVertexBuffer(12, gfxBufferKind::Static, 3); };
    std::vector<std::unique_ptr<gfxVertexBuffer>> streams;
    std::generate_n(std::back_inserter(streams), 3, stream);
    // The format uses one stream, yet all three buffers must be bound.
    gfxMesh three(PlainFormat, std::move(streams), CreateIndexBuffer(3, gfxBufferKind::Static));
    Take();

    // The declaration is sent although the mesh of SetUp has the same format: it belongs to the
    // mesh.
    Renderer->Draw({.StartIndex = 1, .BaseVertexIndex = 5, .PrimitiveCount = 1, .Mesh = &three});
    EXPECT_EQ(Take(), (Calls{Call("SetVertexDeclaration"), Call("SetIndices", 1), Call("SetStreamSource", 0, 12),
                             Call("SetStreamSource", 1, 12), Call("SetStreamSource", 2, 12),
                             Call("DrawIndexedPrimitive", D3DPT_TRIANGLELIST, 5, 1, 1)}));
    // The mesh is still bound, so the draw call goes out alone, with the start and base back at 0.
    Renderer->Draw({.PrimitiveType = gfxPrimitive::LineStrip, .PrimitiveCount = 2, .Mesh = &three});
    EXPECT_EQ(Take(), Calls{Call("DrawIndexedPrimitive", D3DPT_LINESTRIP, 0, 0, 2)});

    // This mesh has one stream, so streams 1 and 2 are cleared rather than left on the old
    // buffers. The index buffer stays, since DrawPrimitive does not read it.
    Renderer->Draw({.StartVertex = 1, .PrimitiveCount = 1, .Mesh = Mesh.get()});
    EXPECT_EQ(Take(),
              (Calls{Call("SetVertexDeclaration"), Call("SetStreamSource", 0, 12), Call("SetStreamSource", 1, 0),
                     Call("SetStreamSource", 2, 0), Call("DrawPrimitive", D3DPT_TRIANGLELIST, 1, 1)}));
    EXPECT_FALSE(Renderer->Draw({}));
}

// What is made right after a deletion often gets the address of the old one.
TEST_F(StateCacheTest, KnowsANewObjectAtAnOldAddress)
{
    // Builds, uses and destroys an object twice in the same memory and returns the first call
    // recorded from the second use on. A cache that knew objects by address alone would take the
    // second for the first and give "nothing".
    auto second = [this](auto make, auto use)
    {
        // Placement new does not check the room, so a type built here has to fit into 1024 bytes.
        alignas(std::max_align_t) std::byte place[1024];
        for (int round = 0; round < 2; ++round)
        {
            auto* object = make(place);
            // Drops what the construction and the round before have recorded.
            Take();
            use(object);
            std::destroy_at(object);
        }
        Calls made = Take();
        return made.empty() ? "nothing" : made.front();
    };
    auto draw = [this](gfxMesh* mesh) { Renderer->Draw({.Mesh = mesh}); };
    auto show = [&](gfxTexture* texture)
    {
        // A texture is just noted until a draw, so the draw is needed to see the call.
        Renderer->SetTexture(3, texture);
        draw(Mesh.get());
    };

    auto texture = CreateTexture(4, 4, gfxFormat::A8R8G8B8, gfxTextureKind::RenderTarget);
    // Both rounds wrap the same Direct3D texture, so the repeated call cannot come from a
    // difference there. The shader and its table below are shared likewise.
    Ref texels(texture->GetD3DTexture());
    Ref shader = Renderer->GetDevice().CreateVertexShader(SmallDraws::CompileVertexShader());
    Ref table = D3DXGetShaderConstantTable(*shader);
    EXPECT_EQ(second([](void* place) { return new (place) gfxMesh(PlainFormat, {}, nullptr); }, draw),
              Call("SetVertexDeclaration"));
    EXPECT_EQ(second([&](void* place) { return new (place) gfxTexture(texels, gfxTextureKind::Managed); }, show),
              Call("SetTexture", 3, 1));
    EXPECT_EQ(second([&](void* place) { return new (place) gfxVertexShader(shader, table); },
                     [this](auto* made) { Renderer->SetVertexShader(made); }),
              Call("SetVertexShader", 1));
    EXPECT_EQ(second(
                  [&](void* place)
                  {
                      auto* target = new (place) gfxRenderTarget(*texture, false);
                      // Called by hand because the target is built in place and not by
                      // CreateRenderTarget.
                      target->Restore();
                      return target;
                  },
                  [this](auto* made) { Renderer->SetRenderTarget(made); }),
              Call("SetRenderTarget", 1));

    // And nobody reads what is gone.
    Take();
    // Show drew this mesh last, so it is still bound. The texture, shader and target used since
    // are destroyed, and this draw must get by without them.
    draw(Mesh.get());
    EXPECT_EQ(Take(), Calls());
}
}
