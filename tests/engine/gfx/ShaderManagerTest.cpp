/*
 * Compiles small shaders from files, sets their constants and judges the result by the pixels
 * shown, then follows a broken shader until it is mended. Loading goes through the one
 * ShaderManager, which hands back the same shader for a file it already has and keeps the message
 * of a failed compilation.
 */
#include "engine/gfx/ShaderManager.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/GameFolder.h"

using namespace QZ3D;

namespace
{
// Adds elements 1 and 2 of the array and leaves out 0, so an array that arrives shifted by one
// changes the colour.
constexpr const char* VertexText = R"(
float4x4 gMove;
float4 mColours[4];
struct Output { float4 Position : POSITION; float4 Colour : COLOR0; };
Output VShade(float3 position : POSITION)
{
    Output output;
    output.Position = mul(float4(position, 1), gMove);
    output.Colour = mColours[1] + mColours[2];
    return output;
})";
constexpr const char* PixelText = R"(
float gDim;
float4 PShade(float4 colour : COLOR0) : COLOR { return colour * gDim; }
)";

using ShaderManagerTest = RendererTest;

TEST_F(ShaderManagerTest, DrawsWithConstantsFromTheGame)
{
    GameFolder folder;
    folder.Write("Mod/Shader/Test.fx", std::string(VertexText) + PixelText);
    ShaderManager& shaders = ShaderManager::Instance();
    gfxVertexShader* vertexShader = shaders.LoadVertexShader("./Mod/Shader/Test.fx", "VShade");
    gfxPixelShader* pixelShader = shaders.LoadPixelShader("./Mod/Shader/Test.fx", "PShade");
    ASSERT_TRUE(vertexShader && pixelShader) << shaders.GetLastMessage();
    // The file already has a vertex shader, so that one comes back even though the entry point
    // named here does not exist.
    EXPECT_EQ(shaders.LoadVertexShader("./Mod/Shader/Test.fx", "Another"), vertexShader);

    // The triangle covers the right half only after the shift, which stands in the fourth row.
    glm::mat4 move(1.0f);
    move[3][0] = 1.0f;
    // The nines must not reach the picture. The other two add up to (1, 0, 1, 1), and gDim halves
    // red and blue to about 0x80.
    const glm::vec4 colours[] = {{9, 9, 9, 9}, {1, 0, 0, 0.5f}, {0, 0, 1, 0.5f}};
    const float dim = 0.5f;
    EXPECT_TRUE(vertexShader->GetConstant("gMove")->SetData(&move));
    EXPECT_TRUE(vertexShader->GetConstant("mColours")->SetData(colours, 3));
    // The array has four elements: three may be set, five are refused, and so is a count of 0
    // below.
    EXPECT_FALSE(vertexShader->GetConstant("mColours")->SetData(colours, 5));
    EXPECT_FALSE(vertexShader->GetConstant("gMove")->SetData(&move, 0));
    EXPECT_TRUE(pixelShader->GetConstant("gDim")->SetData(&dim));
    // PShade does not use gMove, so its compiled constant table has no such entry.
    EXPECT_EQ(pixelShader->GetConstant("gMove"), nullptr);

    // Unshifted, this triangle covers the whole view. Moved by 1 its left edge lies at x = 0,
    // which is column 32 of 64, so the checks read column 30 as background and 34 as coloured.
    auto mesh = MakeMesh({{gfxElementType::Float3, gfxElementUsage::Position}},
                         std::vector<glm::vec3>{{-1, 3, 0}, {3, -1, 0}, {-1, -1, 0}});
    Renderer->Clear(ClearColour | ClearDepth, 0xFF000000);
    Renderer->SetVertexShader(vertexShader);
    Renderer->SetPixelShader(pixelShader);
    EXPECT_TRUE(Renderer->Draw({.PrimitiveCount = 1, .Mesh = mesh.get()}));
    Renderer->GetSwapChain().Present();
    EXPECT_TRUE(Near(Window.Shown.At(30, 24), 0xFF000000));
    EXPECT_TRUE(Near(Window.Shown.At(34, 24), 0xFF800080));
}

TEST_F(ShaderManagerTest, ABrokenShaderMayBeMended)
{
    GameFolder folder;
    ShaderManager& shaders = ShaderManager::Instance();
    EXPECT_EQ(shaders.LoadPixelShader("Test.fx", "PShade"), nullptr);
    // A missing file is not a compilation error and leaves no message.
    EXPECT_EQ(shaders.GetLastMessage(), "");
    folder.Write("Test.fx", "\nfloat4 PShade() : COLOR { return nothing; }");
    EXPECT_EQ(shaders.LoadPixelShader("Test.fx", "PShade"), nullptr);
    EXPECT_NE(shaders.GetLastMessage().find("Test.fx:2"), std::string::npos) << shaders.GetLastMessage();
    testing::internal::CaptureStderr();
    EXPECT_EQ(shaders.LoadPixelShader("Test.fx", "PShade"), nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), ""); // not compiled again
    // The failure is remembered for the broken file, but must not outlast a change to it.
    folder.Write("Test.fx", PixelText);
    EXPECT_NE(shaders.LoadPixelShader("Test.fx", "PShade"), nullptr);

    folder.Write("Mod/Shader/Other.fx", PixelText);
    // A bare name is also found in Mod/Shader.
    EXPECT_NE(shaders.LoadPixelShader("Other.fx", "PShade"), nullptr);
}
}
