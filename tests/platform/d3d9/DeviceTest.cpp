#include "tests/platform/d3d9/DrawingTest.h"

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
        Device->SetSamplerState(0, D3DSAMP_MINFILTER, D3DTEXF_LINEAR);
        Device->SetSamplerState(0, D3DSAMP_MAGFILTER, D3DTEXF_LINEAR);
        DrawQuad(3, 2, 4, 4, White);
        const Picture& picture = Present();
        for (int y = 0; y < picture.Height; ++y)
        {
            for (int x = 0; x < picture.Width; ++x)
            {
                int column = x / one.Scale - 3, row = y / one.Scale - 2;
                bool inside = column >= 0 && column < 4 && row >= 0 && row < 4;
                EXPECT_TRUE(Near(picture.At(x, y), inside ? Texels[size_t(row * 4 + column)] : Black)) << x << ", " << y;
            }
        }
    }
}
}
