/*
 * Draws small pictures through the Direct3D 9 interface and compares the presented pixels with
 * values worked out by hand or by a formula. A test calls Open first, which creates the device,
 * then sets states, draws and reads the picture that Present returns. States stay on the device
 * until the next Open or a successful Reset, so loops over cases set again what a round has
 * changed. Other tests cover lost devices, locked buffers, refused draws and allocations.
 */
#include "tests/CountAllocations.h"
#include "tests/EmptyOpenGl.h"
#include "tests/platform/d3d9/DrawingTest.h"
#include "tests/SmallDraws.h"

namespace
{
class DeviceTest : public DrawingTest
{
protected:
    // 4 × 4 texels that all differ.
    Ref<IDirect3DTexture9> MakeTexels()
    {
        for (uint32_t i = 0; i < 16; ++i)
        {
            // Texel 5, for example, has red 80, green 255 - 40 = 215 and blue 5, which is
            // 0xFF50D705.
            Texels[i] = 0xFF000000 | i * 16 << 16 | (255 - i * 8) << 8 | i;
        }
        return MakeTexture(4, 4, D3DFMT_A8R8G8B8, std::as_bytes(std::span(Texels)));
    }

    std::array<D3DCOLOR, 16> Texels{};
};

TEST_F(DeviceTest, OneTexelFallsOnOnePixel)
{
    struct Case
    {
        const char* Name;
        int Scale; // of the window
        uint32_t Samples;
        D3DVIEWPORT9 Viewport;
    };
    const Case cases[] = {{"plain", 1, 0, {0, 0, Width, Height, 0, 1}},
                          {"in a part of the picture", 1, 0, {2, 1, 7, 6, 0, 1}},
                          {"in a larger window", 3, 0, {0, 0, Width, Height, 0, 1}},
                          {"with samples in a larger window", 2, 4, {2, 1, 7, 6, 0, 1}}};
    for (const Case& one : cases)
    {
        SCOPED_TRACE(one.Name);
        Open(Width * one.Scale, Height * one.Scale, one.Samples);
        Device->SetViewport(one.Viewport);
        ShowTexture(MakeTexels().Get());
        // Linear filtering makes the test strict: a quad that lies off by a fraction of a pixel
        // would mix neighbouring texels, while the nearest texel could still be the right one.
        Device->SetSamplerState(0, D3DSAMP_MINFILTER, D3DTEXF_LINEAR);
        Device->SetSamplerState(0, D3DSAMP_MAGFILTER, D3DTEXF_LINEAR);
        DrawQuad(3, 2, 4, 4, White);
        const Picture& picture = Present();
        for (int y = 0; y < picture.Height; ++y)
        {
            for (int x = 0; x < picture.Width; ++x)
            {
                // Dividing first gives each block of window pixels the same texel. At scale 3, x =
                // 9 to 11 give 3 and so column 0.
                int column = x / one.Scale - 3, row = y / one.Scale - 2;
                bool inside = column >= 0 && column < 4 && row >= 0 && row < 4;
                EXPECT_TRUE(Near(picture.At(x, y), inside ? Texels[size_t(row * 4 + column)] : Black))
                    << x << ", " << y;
            }
        }
    }
}

TEST_F(DeviceTest, ClearStaysInsideViewportAndRectangleWhateverTheMasks)
{
    Open();
    Device->SetRenderState(D3DRS_ZWRITEENABLE, false);
    Device->SetViewport({2, 1, 10, 6, 0, 1});
    constexpr D3DRECT rectangle = {0, 0, 5, 3};
    // The rectangle counts from the corner of the picture, not of the viewport, so columns 2 to 4
    // and rows 1 and 2 remain. Depth must become 0 there although depth writes are off; the blue
    // quad at 0.5 then fails in this area and passes against the 1 elsewhere.
    Device->Clear(&rectangle, D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, Red, 0, 0);
    Device->SetViewport({0, 0, Width, Height, 0, 1});
    Device->SetRenderState(D3DRS_ZENABLE, true);
    DrawQuad(0, 0, Width, Height, Blue); // behind what was cleared
    const Picture& picture = Present();
    for (int y = 0; y < Height; ++y)
    {
        for (int x = 0; x < Width; ++x)
        {
            bool cleared = x >= 2 && x < 5 && y >= 1 && y < 3;
            EXPECT_EQ(picture.At(x, y), cleared ? Red : Blue) << x << ", " << y;
        }
    }
}

TEST_F(DeviceTest, AnEmptyViewportShowsNothing)
{
    Open();
    // One has no width, the other a negative height. Neither the quad nor the clear may touch the
    // black that Open left.
    for (D3DVIEWPORT9 viewport : {D3DVIEWPORT9{4, 4, 0, 4, 0, 1}, D3DVIEWPORT9{4, 4, 4, -2, 0, 1}})
    {
        Device->SetViewport(viewport);
        DrawQuad(0, 0, Width, Height, White);
        Device->Clear(nullptr, D3DCLEAR_TARGET, White, 1, 0);
        EXPECT_EQ(std::ranges::count(Present().Pixels, Black), Width * Height);
    }
}

TEST_F(DeviceTest, DepthTestsCompareWithWhatWasDrawn)
{
    Open();
    Device->SetRenderState(D3DRS_ZENABLE, true);
    struct Case
    {
        D3DCMPFUNC Function;
        bool Nearer, Equal, Farther;
    };
    constexpr Case cases[] = {{D3DCMP_NEVER, false, false, false},      {D3DCMP_LESS, true, false, false},
                              {D3DCMP_EQUAL, false, true, false},       {D3DCMP_LESSEQUAL, true, true, false},
                              {D3DCMP_GREATER, false, false, true},     {D3DCMP_NOTEQUAL, true, false, true},
                              {D3DCMP_GREATEREQUAL, false, true, true}, {D3DCMP_ALWAYS, true, true, true}};
    for (const Case& one : cases)
    {
        Device->Clear(nullptr, D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, Black, 0.5f, 0);
        Device->SetRenderState(D3DRS_ZFUNC, one.Function);
        // Each depth gets a pixel of its own, so a draw that writes depth does not disturb the
        // next. 0.5 falls between two steps of a 24-bit buffer, so the equal cases also need Clear
        // and drawing to round alike.
        DrawQuad(0, 0, 1, 1, White, 0.25f);
        DrawQuad(1, 0, 1, 1, White, 0.5f);
        DrawQuad(2, 0, 1, 1, White, 0.75f);
        const Picture& picture = Present();
        EXPECT_EQ(picture.At(0, 0), one.Nearer ? White : Black) << one.Function;
        EXPECT_EQ(picture.At(1, 0), one.Equal ? White : Black) << one.Function;
        EXPECT_EQ(picture.At(2, 0), one.Farther ? White : Black) << one.Function;
    }
}

TEST_F(DeviceTest, StencilOperationsChangeWhatLaterTestsSee)
{
    Open();
    Device->SetRenderState(D3DRS_STENCILENABLE, true);
    struct Case
    {
        D3DSTENCILOP Operation;
        uint32_t Before, After;
    };
    constexpr Case cases[] = {{D3DSTENCILOP_KEEP, 7, 7},       {D3DSTENCILOP_ZERO, 7, 0},
                              {D3DSTENCILOP_REPLACE, 7, 0x21}, {D3DSTENCILOP_INCRSAT, 255, 255},
                              {D3DSTENCILOP_DECRSAT, 0, 0},    {D3DSTENCILOP_INVERT, 0x0F, 0xF0},
                              {D3DSTENCILOP_INCR, 255, 0},     {D3DSTENCILOP_DECR, 0, 255}};
    for (const Case& one : cases)
    {
        Device->Clear(nullptr, D3DCLEAR_TARGET | D3DCLEAR_STENCIL, Black, 1, one.Before);
        Device->SetRenderState(D3DRS_STENCILFUNC, D3DCMP_ALWAYS);
        Device->SetRenderState(D3DRS_STENCILREF, 0x21);
        Device->SetRenderState(D3DRS_STENCILPASS, one.Operation);
        // The first draw always passes and only applies the operation. The second shows white only
        // where the stencil value equals After: INCR on 255 must wrap to 0, for example, while
        // INCRSAT stays at 255. Otherwise the black of the first remains.
        DrawQuad(0, 0, 1, 1, Black);
        Device->SetRenderState(D3DRS_STENCILFUNC, D3DCMP_EQUAL);
        Device->SetRenderState(D3DRS_STENCILREF, one.After);
        Device->SetRenderState(D3DRS_STENCILPASS, D3DSTENCILOP_KEEP);
        DrawQuad(0, 0, 1, 1, White);
        EXPECT_EQ(Present().At(0, 0), White) << one.Operation;
    }
}

// Also in a texture that is drawn again afterwards: its first row is the top one.
TEST_F(DeviceTest, CullingGoesByTheWindingOnTheScreen)
{
    Open();
    Ref<IDirect3DTexture9> texture;
    D3DXCreateTexture(*Device, Width, Height, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT, texture);
    for (bool throughTexture : {false, true})
    {
        for (D3DCULL mode : {D3DCULL_NONE, D3DCULL_CW, D3DCULL_CCW})
        {
            Device->SetRenderTarget(
                0, (throughTexture ? texture->GetSurfaceLevel(0) : Device->GetSwapChain(0)->GetBackBuffer(0)).Get());
            Device->Clear(nullptr, D3DCLEAR_TARGET, Black, 1, 0);
            Device->SetRenderState(D3DRS_CULLMODE, mode);
            // Both fill the upper corner of their half.
            Draw(D3DPT_TRIANGLELIST, {{0, 0, 0, 1, Red, 0, 0}, {7, 0, 0, 1, Red, 0, 0}, {0, 7, 0, 1, Red, 0, 0}}, 1);
            // With y pointing down, the red corners run clockwise (left, right, down) and the blue
            // ones counterclockwise (top, down, right). So CW removes the red triangle and CCW the
            // blue one.
            Draw(D3DPT_TRIANGLELIST, {{8, 0, 0, 1, Blue, 0, 0}, {8, 7, 0, 1, Blue, 0, 0}, {15, 0, 0, 1, Blue, 0, 0}},
                 1);
            if (throughTexture)
            {
                Device->SetRenderTarget(0, Device->GetSwapChain(0)->GetBackBuffer(0).Get());
                // The quad that shows the texture must not be culled itself; the next round sets
                // its own mode again.
                Device->SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
                ShowTexture(texture.Get());
                DrawQuad(0, 0, Width, Height, White);
                ShowTexture(nullptr);
            }
            const Picture& picture = Present();
            EXPECT_EQ(picture.At(1, 1), mode == D3DCULL_CW ? Black : Red) << mode << throughTexture;
            EXPECT_EQ(picture.At(9, 1), mode == D3DCULL_CCW ? Black : Blue) << mode << throughTexture;
            // Below the red triangle. If the texture were upside down, red would appear here.
            EXPECT_EQ(picture.At(1, 7), Black);
        }
    }
}

TEST_F(DeviceTest, BlendsEachPairOfFactors)
{
    constexpr int factorCount = D3DBLEND_INVBLENDFACTOR + 1;
    constexpr D3DCOLOR source = 0xC0804020, destination = 0x4020A060, constant = 0x80FF4000;
    auto channel = [](D3DCOLOR colour, int shift) { return float(colour >> shift & 0xFF) / 255; };
    auto factor = [&](int code, int shift)
    {
        const float factors[] = {0,
                                 channel(source, shift),
                                 channel(source, 24),
                                 channel(destination, 24),
                                 channel(destination, shift),
                                 channel(constant, shift)};
        // The codes come in pairs: an even code is a factor itself and the odd one after it is 1
        // minus that factor. Codes 0 and 1 thus give 0 and 1. The list above has to keep the order
        // of the enumeration.
        return code % 2 == 0 ? factors[code / 2] : 1 - factors[code / 2];
    };
    Open();
    Ref<IDirect3DTexture9> target;
    D3DXCreateTexture(*Device, factorCount, factorCount, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT,
                      target);
    // In Direct3D 9 a new render target also sets the viewport to its whole size, which the draws
    // below rely on.
    Device->SetRenderTarget(0, target->GetSurfaceLevel(0).Get());
    Device->Clear(nullptr, D3DCLEAR_TARGET, destination, 1, 0);
    Device->SetRenderState(D3DRS_ALPHABLENDENABLE, true);
    Device->SetRenderState(D3DRS_BLENDFACTOR, constant);
    for (int i = 0; i < factorCount * factorCount; ++i)
    {
        // Each pair gets one pixel, with the source factor as column and the destination factor as
        // row, so each pixel is blended just once over the cleared colour.
        Device->SetRenderState(D3DRS_SRCBLEND, uint32_t(i % factorCount));
        Device->SetRenderState(D3DRS_DESTBLEND, uint32_t(i / factorCount));
        DrawQuad(i % factorCount, i / factorCount, 1, 1, source);
    }
    // Indexing with i alone requires rows that follow each other without a gap.
    const auto* seen = static_cast<const D3DCOLOR*>(target->LockRect(0, nullptr));
    for (int i = 0; i < factorCount * factorCount; ++i)
    {
        D3DCOLOR expected = 0;
        for (int shift = 0; shift < 32; shift += 8)
        {
            float sum = channel(source, shift) * factor(i % factorCount, shift) +
                        channel(destination, shift) * factor(i / factorCount, shift);
            // With both factors 1, blue is 0x20 + 0x60 = 0x80, while alpha would be 0xC0 + 0x40 =
            // 0x100 and is held at 0xFF.
            expected |= uint32_t(std::lround(std::min(sum, 1.0f) * 255)) << shift;
        }
        EXPECT_TRUE(Near(seen[i], expected)) << i % factorCount << ", " << i / factorCount;
    }
    target->UnlockRect(0);
}

TEST_F(DeviceTest, SamplesAreResolvedOnPresenting)
{
    Open(Width, Height, 4);
    auto drawHalfCovering = [&](D3DCOLOR colour, float x)
    {
        // Pixel centres lie at whole numbers, so an edge at x = 3 cuts pixel 3 in half and the one
        // at x + 4 = 7 does the same to pixel 7: both become about 128. Without multisampling the
        // centre decides, and a centre on the left edge counts as inside but one on the right edge
        // does not, hence white at 9 and black at 13.
        Draw(D3DPT_TRIANGLESTRIP,
             {{x, 1, 0, 1, colour, 0, 0},
              {x + 4, 1, 0, 1, colour, 0, 0},
              {x, 5, 0, 1, colour, 0, 0},
              {x + 4, 5, 0, 1, colour, 0, 0}},
             2);
    };
    drawHalfCovering(White, 3);
    Device->SetRenderState(D3DRS_MULTISAMPLEANTIALIAS, false);
    drawHalfCovering(White, 9);
    const Picture& picture = Present();
    EXPECT_EQ(picture.At(5, 3), White);
    EXPECT_NEAR(int(picture.At(3, 3) & 0xFF), 128, 4);
    EXPECT_NEAR(int(picture.At(7, 3) & 0xFF), 128, 4);
    EXPECT_EQ(picture.At(9, 3), White);
    EXPECT_EQ(picture.At(13, 3), Black);
}

TEST_F(DeviceTest, PresentsAPartOfThePictureInAPartOfTheWindow)
{
    Open();
    DrawQuad(4, 2, 4, 4, Red);
    DrawQuad(4, 2, 4, 1, Green);
    // The 4 × 4 part is doubled to 8 × 8. Its green top row must fill rows 0 and 1 of the window,
    // which also shows that the picture is not upside down.
    constexpr D3DRECT source = {4, 2, 8, 6}, destination = {6, 0, 14, 8};
    const Picture& picture = Present(&source, &destination);
    EXPECT_EQ(picture.At(5, 1), Black);
    EXPECT_EQ(picture.At(6, 1), Green);
    EXPECT_EQ(picture.At(13, 7), Red);
    EXPECT_EQ(picture.At(14, 7), Black);
}

TEST_F(DeviceTest, ALostDeviceWorksAgainAfterAReset)
{
    Open();
    PlayedLoss::Set(PlayedLoss::Device::Lost);
    EXPECT_EQ(Device->TestCooperativeLevel(), D3DERR_DEVICELOST);
    EXPECT_EQ(Device->GetSwapChain(0)->Present(nullptr, nullptr), D3DERR_DEVICELOST);
    // A reset cannot succeed while the device is lost, nor in the next state, where the device
    // asks for a reset but refuses it.
    EXPECT_NE(Device->Reset(ParametersOf(0)), D3D_OK);
    PlayedLoss::Set(PlayedLoss::Device::RefusesReset);
    EXPECT_EQ(Device->TestCooperativeLevel(), D3DERR_DEVICENOTRESET);
    EXPECT_NE(Device->Reset(ParametersOf(0)), D3D_OK);
    PlayedLoss::Set(PlayedLoss::Device::CanBeReset);
    EXPECT_EQ(Device->TestCooperativeLevel(), D3DERR_DEVICENOTRESET);

    // MakeTexture uses the managed pool, whose contents outlast a reset; the texture is even made
    // while the device still waits for one.
    Ref<IDirect3DTexture9> kept = MakeTexels();
    // PrepareDevice does not touch blending, so if these states outlasted the reset, the source
    // factor zero would take the texture out of the picture below.
    Device->SetRenderState(D3DRS_SRCBLEND, D3DBLEND_ZERO);
    Device->SetRenderState(D3DRS_ALPHABLENDENABLE, true);
    EXPECT_EQ(Device->Reset(ParametersOf(4)), D3D_OK);
    EXPECT_EQ(Device->TestCooperativeLevel(), D3D_OK);
    PrepareDevice(); // no blending: the states are those of a new device
    ShowTexture(kept.Get());
    DrawQuad(0, 0, 4, 4, White);
    EXPECT_TRUE(Near(Present().At(1, 1), Texels[5]));
}

TEST_F(DeviceTest, BuffersStayLockedWhileOthersAreDrawn)
{
    Open();
    constexpr uint16_t quad[] = {0, 1, 2, 2, 1, 3};
    Ref<IDirect3DIndexBuffer9> indices =
        Device->CreateIndexBuffer(sizeof(quad), D3DUSAGE_NONE, D3DFMT_INDEX16, D3DPOOL_MANAGED);
    std::memcpy(indices->Lock(0, 0, D3DLOCK_NONE), quad, sizeof(quad));
    EXPECT_FALSE(indices->Lock(0, 0, D3DLOCK_NONE)) << "it is locked already";
    indices->Unlock();
    // The buffer has 12 bytes. A range of 13 goes past the end, and one that starts at 12 has
    // nothing left to lock.
    EXPECT_FALSE(indices->Lock(0, sizeof(quad) + 1, D3DLOCK_NONE));
    EXPECT_FALSE(indices->Lock(sizeof(quad), 0, D3DLOCK_NONE));

    for (D3DPOOL pool : {D3DPOOL_DEFAULT, D3DPOOL_MANAGED, D3DPOOL_SYSTEMMEM})
    {
        constexpr uint32_t size = 8 * sizeof(ScreenVertex);
        Ref<IDirect3DVertexBuffer9> buffer =
            Device->CreateVertexBuffer(size, D3DUSAGE_DYNAMIC | D3DUSAGE_WRITEONLY, pool);
        auto* vertices = static_cast<ScreenVertex*>(buffer->Lock(0, 0, D3DLOCK_DISCARD));
        // Draws from another buffer while this one is locked, and binds that other one as stream
        // 0. The buffer under test must therefore be bound after this.
        DrawQuad(0, 0, Width, Height, Blue);
        for (int i = 0; i < 4; ++i)
        {
            vertices[i] = {i % 2 ? 3.5f : -0.5f, i / 2 ? 3.5f : -0.5f, 0, 1, Red, 0, 0};
        }
        buffer->Unlock();
        // The second half follows without touching the first.
        vertices = static_cast<ScreenVertex*>(buffer->Lock(size / 2, size / 2, D3DLOCK_NOOVERWRITE));
        for (int i = 0; i < 4; ++i)
        {
            vertices[i] = {i % 2 ? 11.5f : 7.5f, i / 2 ? 3.5f : -0.5f, 0, 1, Green, 0, 0};
        }
        buffer->Unlock();
        Device->SetStreamSource(0, buffer.Get(), 0, sizeof(ScreenVertex));
        Device->SetIndices(indices.Get());
        // Both draws use indices 0 to 3. The base vertex 4 of the second moves them to vertices 4
        // to 7, the green half.
        Device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, 0, 4, 0, 2);
        Device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 4, 0, 4, 0, 2);
        const Picture& picture = Present();
        EXPECT_EQ(picture.At(1, 1), Red) << pool;
        EXPECT_EQ(picture.At(9, 1), Green) << pool;
        EXPECT_EQ(picture.At(5, 1), Blue) << pool;
        const auto* kept = static_cast<const ScreenVertex*>(buffer->Lock(0, 0, D3DLOCK_READONLY));
        EXPECT_EQ(kept[4].Colour, Green) << pool;
        buffer->Unlock();
    }
}

TEST_F(DeviceTest, VerticesWithoutAColourAreWhite)
{
    Open();
    DrawQuad(0, 0, Width, Height, Red);
    // Leaves out the colour, though the vertices still carry red at byte 16. The second quad must
    // ignore it and come out white.
    constexpr D3DVERTEXELEMENT9 elements[] = {{0, 0, D3DDECLTYPE_FLOAT4, D3DDECLUSAGE_POSITIONT, 0},
                                              {0xFF, 0, D3DDECLTYPE_UNUSED, D3DDECLUSAGE_POSITION, 0}};
    Device->SetVertexDeclaration(Device->CreateVertexDeclaration(elements).Get());
    DrawQuad(0, 0, 1, 1, Red);
    const Picture& picture = Present();
    EXPECT_EQ(picture.At(0, 0), White);
    EXPECT_EQ(picture.At(1, 0), Red);
}

TEST_F(DeviceTest, RefusesDrawsOutsideTheBuffers)
{
    Open();
    std::vector<ScreenVertex> vertices(4);
    EXPECT_EQ(Draw(D3DPT_TRIANGLESTRIP, vertices, 2), D3D_OK);
    // A strip of three triangles needs five vertices. In the next line three times the count does
    // not fit into 32 bits, and the check must not be misled by that.
    EXPECT_NE(Draw(D3DPT_TRIANGLESTRIP, vertices, 3), D3D_OK);
    EXPECT_NE(Draw(D3DPT_TRIANGLELIST, vertices, 0xFFFFFFFF), D3D_OK);
    // No index buffer is set yet. The one that follows has 6 bytes, three indices: enough for one
    // triangle from index 0 but not from index 1.
    EXPECT_NE(Device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, 0, 3, 0, 1), D3D_OK);
    Device->SetIndices(Device->CreateIndexBuffer(6, D3DUSAGE_NONE, D3DFMT_INDEX16, D3DPOOL_MANAGED).Get());
    EXPECT_EQ(Device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, 0, 3, 0, 1), D3D_OK);
    EXPECT_NE(Device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, 0, 3, 1, 1), D3D_OK);
    Device->SetStreamSource(0, nullptr, 0, 0);
    EXPECT_NE(Device->DrawPrimitive(D3DPT_TRIANGLELIST, 0, 1), D3D_OK);
}

TEST_F(DeviceTest, DrawingAllocatesNothingOnceItIsWarm)
{
    Open();
    SmallDraws draws(*Window);
    // The first frame may allocate and has to succeed; only the second one is counted.
    ASSERT_TRUE(draws.DrawFrame());
    EmptyOpenGl empty;
    EXPECT_EQ(CountAllocations([&] { draws.DrawFrame(); }), 0u);
}
}
