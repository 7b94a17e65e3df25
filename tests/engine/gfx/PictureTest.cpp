/*
 * Draws a lit, textured cube in fog and some half-transparent quads, then compares chosen pixels
 * with colours worked out on the CPU. DrawCube and ExpectSurface share the world and projection
 * matrices, the sun direction and the fog range, so a change to one of these moves both the
 * picture and the expectation. A frame runs from BeginFrame through the draws to EndFrame, whose
 * picture the checks then read. The cube is drawn once over the whole window and once squeezed
 * into a clip rectangle, and both are checked by the same formulas.
 */
#include "engine/math/Transform.h"
#include "tests/engine/gfx/RendererTest.h"

using namespace QZ3D;

namespace
{
// Laid out as CubeFormat describes, 12 + 12 + 8 = 32 bytes.
struct CubeVertex
{
    glm::vec3 Position, Normal;
    glm::vec2 Coordinates;
};
const gfxVertexFormat CubeFormat{{gfxElementType::Float3, gfxElementUsage::Position},
                                 {gfxElementType::Float3, gfxElementUsage::Normal},
                                 {gfxElementType::Float2, gfxElementUsage::TexCoord}};
const gfxVertexFormat QuadFormat{{gfxElementType::Float4, gfxElementUsage::PositionT},
                                 {gfxElementType::Colour, gfxElementUsage::Diffuse},
                                 {gfxElementType::Float2, gfxElementUsage::TexCoord}};

constexpr D3DCOLOR Sky = 0xFF204060;
constexpr D3DCOLOR LightTexel = 0xFFF0D0A0, DarkTexel = 0xFF804020;

// One scene, drawn through the renderer alone.
class PictureTest : public RendererTest
{
protected:
    // Used both for the fog that is drawn and for the fog that is calculated.
    static constexpr float FogStart = 2.0f, FogEnd = 10.0f;

    PictureTest() : RendererTest(320, 240) {}

    void SetUp() override
    {
        RendererTest::SetUp();
        Cube = MakeCube();
        Texture = CreateTexture(2, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
        constexpr D3DCOLOR texels[] = {LightTexel, DarkTexel};
        ASSERT_TRUE(Texture->Fill(texels, 0, 0, 2, 1));
        // The view is the identity, so the viewer sits at the origin and looks along +Z. The
        // cube's corners are at most 1.74 from its centre, which keeps its depth between about 3.2
        // and 6.8, inside the fog range and beyond the near plane.
        World = ComposeMatrix({.Rotation = MakeYawPitchRoll(0.6f, -0.5f, 0.0f), .Translation = {0, 0, 5}});
        Projection = glm::perspectiveLH_ZO(1.0f, 320.0f / 240.0f, 1.0f, 100.0f);
    }

    // The up direction must not be parallel to the normal, so the top and bottom faces use Z. A
    // negative zero in a negated axis still compares equal to 0.
    static glm::vec3 UpOn(const glm::vec3& normal) { return normal.y == 0.0f ? AxisY : AxisZ; }
    // Right as seen by someone facing the surface from outside, in left-handed axes. For the
    // normal -Z it is Y cross Z, which is +X.
    static glm::vec3 RightOn(const glm::vec3& normal) { return glm::cross(UpOn(normal), -normal); }

    // Two units wide. The left half of each face is light and the right half dark.
    static std::unique_ptr<gfxMesh> MakeCube()
    {
        std::vector<CubeVertex> vertices;
        std::vector<uint16_t> indices;
        // Faces share no vertices because each needs its own normal and coordinates. That gives 6
        // * 4 = 24 vertices and 6 * 6 = 36 indices, the 12 triangles DrawCube asks for.
        for (const glm::vec3& normal : {AxisX, AxisY, AxisZ, -AxisX, -AxisY, -AxisZ})
        {
            glm::vec3 up = UpOn(normal), right = RightOn(normal);
            auto first = uint16_t(vertices.size());
            vertices.push_back({normal - right + up, normal, {0, 0}});
            vertices.push_back({normal + right + up, normal, {1, 0}});
            vertices.push_back({normal - right - up, normal, {0, 1}});
            vertices.push_back({normal + right - up, normal, {1, 1}});
            // Both triangles run clockwise when seen from outside, which Direct3D takes for the
            // front by default.
            for (int corner : {0, 1, 2, 2, 1, 3})
            {
                indices.push_back(uint16_t(first + corner));
            }
        }
        return MakeMesh(CubeFormat, vertices, indices);
    }

    void BeginFrame()
    {
        Renderer->BeginScene();
        Renderer->SetRenderTarget(&Renderer->GetSwapChain().GetRenderTarget());
        Renderer->Clear(ClearColour | ClearDepth, Sky);
    }

    const Picture& EndFrame()
    {
        Renderer->EndScene();
        EXPECT_TRUE(Renderer->GetSwapChain().Present());
        // A reference to what the window shows now, not a copy, so read it before the next frame
        // is presented.
        return Window.Shown;
    }

    // Sets again the lighting, texture, fog, blending and depth state that DrawQuad changes. The
    // alpha operation may stay as DrawQuad left it, since One and Zero blending ignores alpha.
    void DrawCube()
    {
        const gfxLight sun{.Type = gfxLightType::Directional, .Direction = SunDirection};
        Renderer->SetWorldTransform(World);
        Renderer->SetViewTransform(IdentityMatrix);
        Renderer->SetProjectionTransform(Projection);
        Renderer->SetLightingEnable(true);
        Renderer->SetMaterial(0xFFFFFFFF, 0xFFFFFFFF, 0, 0, 0, 0);
        Renderer->SetAmbient(0xFF404040);
        Renderer->SetLight(0, &sun);
        Renderer->SetTexture(0, Texture.get());
        Renderer->SetColorOp(0, gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Current);
        Renderer->SetFog(gfxFogMode::PerVertex, Sky, 1.0f, FogStart, FogEnd);
        Renderer->SetBlend(gfxBlend::One, gfxBlend::Zero);
        Renderer->SetZEnable(true);
        EXPECT_TRUE(Renderer->Draw({.PrimitiveCount = 12, .VertexCount = 24, .Mesh = Cube.get()}));
    }

    // Half-transparent, over everything.
    void DrawQuad(float left, float top, float right, float bottom, D3DCOLOR colour)
    {
        struct Vertex
        {
            float X, Y, Z, W;
            D3DCOLOR Colour;
            float U, V;
        };
        // Moves the edges between pixel centres, so a quad from 8 to 72 covers pixels 8 to 71
        // exactly.
        left -= 0.5f, top -= 0.5f, right -= 0.5f, bottom -= 0.5f;
        // Replaces the mesh of the previous call. There are no indices: the four vertices form a
        // strip of two triangles.
        Quad = MakeMesh(QuadFormat,
                        std::vector<Vertex>{{left, top, 0, 1, colour, 0, 0},
                                            {right, top, 0, 1, colour, 1, 0},
                                            {left, bottom, 0, 1, colour, 0, 1},
                                            {right, bottom, 0, 1, colour, 1, 1}},
                        {}, gfxBufferKind::Dynamic);
        Renderer->SetLightingEnable(false);
        Renderer->SetTexture(0, nullptr);
        // Blending weighs by alpha, so alpha must come from the vertex colour.
        Renderer->SetAlphaOp(0, gfxTextureOp::SelectArgument1, gfxTextureArgument::Diffuse,
                             gfxTextureArgument::Current);
        Renderer->SetFog(gfxFogMode::Off, 0, 1.0f, 0.0f, 1.0f);
        Renderer->SetBlend(gfxBlend::SourceAlpha, gfxBlend::InverseSourceAlpha);
        Renderer->SetZEnable(false);
        EXPECT_TRUE(
            Renderer->Draw({.PrimitiveType = gfxPrimitive::TriangleStrip, .PrimitiveCount = 2, .Mesh = Quad.get()}));
    }

    // A point of the cube's surface as it must look, for light, texture and fog by their formulas.
    void ExpectSurface(const Picture& picture, const glm::vec3& point, const glm::vec3& normal, D3DCOLOR texel,
                       const Rect& viewport)
    {
        glm::vec3 inSpace = TransformCoord(point, World);
        glm::vec3 onScreen = TransformCoord(inSpace, Projection);
        float width = float(viewport.Right - viewport.Left), height = float(viewport.Bottom - viewport.Top);
        // Maps -1 to 1 onto the viewport, with y turned over because pictures count rows
        // downwards. The middle of the view lands on 160, 120 in the whole window and on 200 + 60,
        // 150 + 45 = 260, 195 in the corner.
        int x = viewport.Left + int((onScreen.x + 1.0f) / 2.0f * width);
        int y = viewport.Top + int((1.0f - onScreen.y) / 2.0f * height);

        // Transforming the normal as a point adds the translation, so that is taken off again.
        // World only turns and moves, so the length stays 1.
        glm::vec3 turned = TransformCoord(normal, World) - glm::vec3(World[3]);
        // SunDirection is the way the light travels, so a face turned towards the sun has a
        // negative dot product. Faces turned away get the ambient 0x40 alone.
        float light = float(0x40) / 255.0f + std::max(0.0f, -glm::dot(turned, SunDirection));
        // 1 means no fog and 0 nothing but fog; a depth of 5 gives (10 - 5) / 8 = 0.625. No
        // clamping is needed because the whole cube lies within the fog range.
        float clear = (FogEnd - inSpace.z) / (FogEnd - FogStart);
        D3DCOLOR expected = 0xFF000000;
        for (int shift : {0, 8, 16})
        {
            // Light is capped at 1 before it scales the texel, and fog is mixed in last. Another
            // order would give other colours.
            float lit = float(texel >> shift & 0xFF) * std::min(light, 1.0f);
            float seen = glm::mix(float(Sky >> shift & 0xFF), lit, clear);
            expected |= D3DCOLOR(std::lround(seen)) << shift;
        }
        EXPECT_TRUE(Near(picture.At(x, y), expected)) << x << ", " << y;
    }

    void ExpectCube(const Picture& picture, const Rect& viewport)
    {
        // The three faces that are seen, each a little left and right of its middle.
        for (const glm::vec3& normal : {-AxisZ, AxisY, AxisX})
        {
            // 0.4 left of the middle is u = 0.3, in the light texel, and 0.4 right of it is u =
            // 0.7, in the dark one.
            ExpectSurface(picture, normal - 0.4f * RightOn(normal), normal, LightTexel, viewport);
            ExpectSurface(picture, normal + 0.4f * RightOn(normal), normal, DarkTexel, viewport);
        }
    }

    // Of length 1, so that its dot product with a normal is the cosine of the angle between them.
    const glm::vec3 SunDirection = Normalize({0.3f, -0.5f, 0.8f});
    std::unique_ptr<gfxMesh> Cube, Quad;
    std::unique_ptr<gfxTexture> Texture;
    glm::mat4 World, Projection;
};

TEST_F(PictureTest, CubeInFogUnderAQuad)
{
    BeginFrame();
    DrawCube();
    // The clip rectangle squeezes the cube and cuts the quad, which keeps its place.
    const Rect corner{200, 150, 320, 240};
    Renderer->SetClipRect(corner);
    Renderer->SetClipRectEnable(true);
    DrawCube();
    DrawQuad(190, 220, 260, 236, 0x80FFFFFF);
    // Right minus Left is 2^32 - 1 here, more than an int32_t holds. The next quad lies outside
    // the corner, so it would also be missing if the old rectangle still applied.
    Renderer->SetClipRect({INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX}); // cuts nothing
    DrawQuad(80, 8, 90, 24, 0x80FF0000);
    Renderer->SetClipRectEnable(false);
    DrawQuad(8, 8, 72, 24, 0x80FF0000);
    const Picture& picture = EndFrame();

    ExpectCube(picture, {0, 0, 320, 240});
    ExpectCube(picture, corner);
    // Red at alpha 0x80 over Sky: 255 * 0.502 + 32 * 0.498 is 144, or 0x90, and the other channels
    // keep about half of Sky. Blended pixels are compared with Near, untouched ones exactly.
    EXPECT_TRUE(Near(picture.At(8, 8), 0xFF902030));
    EXPECT_EQ(picture.At(7, 8), Sky);
    EXPECT_TRUE(Near(picture.At(71, 23), 0xFF902030));
    EXPECT_EQ(picture.At(72, 23), Sky);
    EXPECT_EQ(picture.At(79, 8), Sky);
    EXPECT_TRUE(Near(picture.At(80, 8), 0xFF902030));
    // The quad began at 190, but the clip rectangle cuts it at 200, where white over Sky gives
    // 0xFF90A0B0.
    EXPECT_EQ(picture.At(199, 230), Sky);
    EXPECT_TRUE(Near(picture.At(200, 230), 0xFF90A0B0));
}
}
