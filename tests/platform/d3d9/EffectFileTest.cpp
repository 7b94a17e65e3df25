/*
 * Feeds the compiler shader sources in the styles of Direct3D 9 effect files and checks the pixel
 * they draw or the message they give. Sources go through a file in the game folder to the
 * compiler, the code to the device, and a painted rectangle gives the pixel. The last tests turn
 * to the surroundings of a compilation: the paths an include may take, and a compiler process that
 * crashes, is killed or cannot be started.
 */
#include "tests/platform/d3d9/ProgramTest.h"

#include <csignal>
#include <fstream>
#include <sys/resource.h>
#include <sys/wait.h>

// Shader files as people have written them for Direct3D 9.
namespace
{
class EffectFileTest : public ProgramTest
{
protected:
    // The constants have the values of their declarations.
    void SetShaders(std::string_view source)
    {
        // Both stages come from the same text and differ only in entry function and profile, so
        // each compilation has to pass over what belongs to the other.
        Ref<IDirect3DVertexShader9> vertexShader = MakeVertexShader(source, "VShade");
        Ref<IDirect3DPixelShader9> pixelShader = MakePixelShader(source, "PShade");
        ASSERT_TRUE(vertexShader && pixelShader) << source;
        D3DXGetShaderConstantTable(*vertexShader)->SetDefaults();
        D3DXGetShaderConstantTable(*pixelShader)->SetDefaults();
        Device->SetVertexShader(vertexShader.Get());
        Device->SetPixelShader(pixelShader.Get());
    }

    // Hides the Compile of ProgramTest, which expects success. Here the whole result comes back,
    // so that a test can look at Errors and TryAgain.
    D3DXCompiled Compile(const char* file, std::string_view source)
    {
        Folder.Write(file, source);
        return D3DXCompileShaderFromFileA(file, "main", "ps_2_0");
    }

    static constexpr char Good[] = "float4 main() : COLOR { return 1; }";
};

TEST_F(EffectFileTest, ShowWhatTheirWritersMeant)
{
    // In the second source, parts[3] is the vertex alpha 0x80, bytes[1] the green 0x60, and 1
    // minus the blue 0x40 gives 0xBF. In the third, mul with (0, 1, 0) picks the middle row, 0.2,
    // 0.4, 0.6, which is 0x336699. The fourth halves Colours[1] to 0.1, 0.2, 0.3 and adds the same
    // from the last row of Matrix. In the fifth, the later STEP has to win: 0.2, 2 * 0.2, 0.6.
    constexpr std::pair<const char*, D3DCOLOR> cases[] = {{R"(
texture Base < string name = "a;}.dds"; >;
shared texture Other;
sampler Both[2] = { sampler_state { Texture = <Base>; }, sampler_state { Texture = <Other>; } };
sampler S : register(s0) = sampler_state { Texture = (Base); /* } */ MinFilter = Linear; };
struct Vertex { float4 place : POSITION; float2 uv : TEXCOORD0; };
Vertex VShade(Vertex v) { return v; }
float4 PShade(Vertex v) : COLOR { return tex2D(S, v.uv); } // technique { it's "not
VertexShader compiled = asm { vs_1_1
    dcl_position v0 ; that's "assembler }
};
technique T < string note = "{"; >
{
#ifdef SOMETHING
    pass Other { }
#endif
    pass P { VertexShader = compile vs_1_1 VShade(); PixelShader = compile ps_2_0 PShade(); }
})",
                                                           0xFF80FF00},
                                                          {R"(
#define SAMPLER(name, source) sampler2D name = sampler_state { Texture = <source>; }
#define TECHNIQUE(name) technique name { pass { VertexShader = compile vs_1_1 \
    VShade(); } }
texture T;
SAMPLER(S, T);
void VShade(float4 p : Position, float4 c : color0, out float4 place : POSITION, out float4 colour : Color)
{
    float parts[4] = (float[4])c;
    int bytes[4] = (int[4])D3DCOLORtoUBYTE4(c);
    place = p;
    colour = float4(parts[3], bytes[1] / 255.0, ((float[4])-c.zyxw)[0] + 1, 1);
}
float4 PShade(float4 colour : COLOR) : COLOR { return colour; }
TECHNIQUE(All))",
                                                           0xFF8060BF},
                                                          {R"(
struct Crossing { float4 place : POSITION; float fog : FOG; float size : PSIZE; float3x3 m : TEXCOORD1; };
Crossing VShade(float4 place : POSITION)
{
    Crossing c = { place, 1, 1, float3x3(0, 0, 0, 0.2, 0.4, 0.6, 0, 0, 0) };
    return c;
}
float4 PShade(Crossing c) : COLOR { return float4(mul(float3(0, 1, 0), c.m), 1); }
float4 main(Crossing c) : COLOR { return 0; })",
                                                           0xFF336699},
                                                          {R"(
unsigned int Chosen = 1;
float Half = 1.0 / 2;
float3 Colours[2] = { 9, 9, 9, 0.2, 0.4, 0.6 }, Unused;
float4x3 Matrix < string note = "rows"; > = { 0, 0, 0, 0, 0, 0, 0, 0, 0, 0.1, 0.2, 0.3 };
float4 VShade(float4 place : POSITION) : POSITION { return place; }
float4 PShade() : COLOR
{
    float3 point = Colours[Chosen];
    return float4(point * Half + Matrix._m30_m31_m32, 1);
})",
                                                           0xFF336699},
                                                          {R"(
#if 0
don't use, 12" is too wide
#else this one
#define REAL3 float3
#endif
#define STEP 9
#define STEP 0.2
#ifdef SOMETHING
struct Vertex { float4 other : COLOR;
#else
struct Vertex { float4 place : POSITION;
#endif
};
REAL3 Colours[2] = { STEP, 2 * STEP, 0.6, STEP - 1, 0, 0 };
Vertex VShade(Vertex v) { return v; }
float4 PShade() : COLOR { return float4(Colours[0], 1); })",
                                                           0xFF336699}};
    Device->SetTexture(0, MakeTexture(1, {0xFF80FF00}).Get());
    for (const auto& [source, expected] : cases)
    {
        SetShaders(source);
        Paint(0x80406040);
        EXPECT_TRUE(Near(GetPixel(), expected)) << source;
    }
}

TEST_F(EffectFileTest, NumbersComeOutAsInDirect3D)
{
    // The operands come from vertex colours, so the compiler cannot work out the results
    // beforehand. A remainder keeps the sign of the dividend: fmod(-5.5, 2) is -1.5, and 2 more
    // give 0.5, or 0x80. pow and sqrt take the absolute value: 0.5 to the power of 2.5 is 0.177,
    // or 0x2D. A zero vector normalizes to zero, which leaves the 0.2.
    constexpr std::pair<const char*, D3DCOLOR> cases[] = {
        {"lit(one.x / 2, 0.5, 2)", 0xFFFF8040},  {"lit(-one.x, 0.5, 2)", 0xFFFF0000},
        {"fmod(-5.5 * one, 2) + 2", 0x80808080}, {"(-0.7 * one) % 0.5 + 0.5", 0x4D4D4D4D},
        {"pow(-0.5 * one, 2.5)", 0x2D2D2D2D},    {"sqrt(-0.25 * one)", 0x80808080},
        {"normalize(zero) + 0.2", 0x33333333}};
    for (const auto& [value, expected] : cases)
    {
        std::string source =
            "float4 main(float4 one : COLOR0, float4 zero : COLOR1) : COLOR { return " + std::string(value) + "; }";
        Device->SetPixelShader(MakePixelShader(source).Get());
        Paint();
        EXPECT_TRUE(Near(GetPixel(), expected)) << value;
    }
}

TEST_F(EffectFileTest, PixelsChooseTheirDepth)
{
    Device->SetPixelShader(MakePixelShader("struct Pixel { float4 colour : COLOR0, other : COLOR1; float z : DEPTH; };"
                                           "Pixel main() { Pixel p; p.colour = 1; p.other = 0; p.z = 0.25; return p; }")
                               .Get());
    // Paint clears the colour only, so the shader's depth of 0.25 stays for the second rectangle,
    // which lies at 0.5 and leaves the black ground.
    Device->SetRenderState(D3DRS_ZENABLE, true);
    Paint();
    EXPECT_EQ(GetPixel(), White);
    Device->SetPixelShader(nullptr);
    Paint();
    EXPECT_EQ(GetPixel(), Black) << "it lies behind the first one";
}

// The shaders of both stages are called alike.
TEST_F(EffectFileTest, EachStageFindsItsMain)
{
    // The profile decides which main is meant. The vertex shader sets blue to 1 and keeps the
    // rest, so 0xFF406000 becomes 0xFF4060FF.
    constexpr char source[] = "struct Vertex { float4 place : POSITION; float4 colour : COLOR; };"
                              "Vertex main(Vertex v) { v.colour.b = 1; return v; }"
                              "float4 main(float4 colour : COLOR) : COLOR { return colour; }";
    Device->SetVertexShader(MakeVertexShader(source).Get());
    Device->SetPixelShader(MakePixelShader(source).Get());
    Paint(0xFF406000);
    EXPECT_TRUE(Near(GetPixel(), 0xFF4060FF));
}

TEST_F(EffectFileTest, IncludesStayInTheGameFolder)
{
    // The include differs from the folder Sub in case, and its path counts from the including
    // file, not from a.fx.
    Folder.Write("Mod/Common/Light.fxh", "#include \"sub/Sun.fxh\"\nfloat4 Light() { return Sun; }\n");
    Folder.Write("Mod/Common/Sub/Sun.fxh", "static const float4 Sun = 1;");
    Folder.Write("Mod/Common/光.fxh", "float4 Light() { return 1; }");
    Folder.Write("Mod/Common/Broken.fxh", "\nfloat4 Light() { return nothing; }");
    // The file includes itself twice: a compiler that only stopped descending at some depth, and
    // went on, would double its work at every level.
    Folder.Write("Mod/Common/Circle.fxh", "#include \"Circle.fxh\"\n#include \"Circle.fxh\"");
    // The two bytes are 光 in GBK. Two steps up from Mod/Shader reach the game folder, so the third
    // one leaves it and is refused at the include line of a.fx.
    const std::pair<std::string, const char*> cases[] = {
        {R"(..\common\LIGHT.fxh)", ""},
        {"../Common/\xB9\xE2.fxh", ""},
        {"../Common/Broken.fxh", "Mod/Common/Broken.fxh:2: 'nothing'"},
        {"../Common/Circle.fxh", "Mod/Common/Circle.fxh:1: '#include'"},
        {"../../.." + std::filesystem::absolute("Mod/Common/Light.fxh").string(), "Mod/Shader/a.fx:2: '#include'"},
        {"/etc/hostname", "Mod/Shader/a.fx:2: '#include'"}};
    for (const auto& [name, message] : cases)
    {
        D3DXCompiled compiled = Compile("Mod/Shader/a.fx", "// comment\n#include \"" + name +
                                                               "\"\nfloat4 main() : COLOR { return Light(); }");
        EXPECT_EQ(compiled.Errors.substr(0, strlen(message)), message) << name;
        EXPECT_EQ(compiled.Code.empty(), *message != 0) << name << ": " << compiled.Errors;
    }
}

// Where the host ignores its children's ends, too.
TEST_F(EffectFileTest, TheCompilerComesBack)
{
    // With SIG_IGN the system reaps children by itself, and waiting for one yields no exit status.
    // A crash has to be noticed all the same.
    for (auto handling : {SIG_DFL, SIG_IGN})
    {
        auto before = signal(SIGCHLD, handling);
        EXPECT_FALSE(Compile("a.fx", Good).Code.empty());
        D3DXCompiled crash = Compile("b.fx", "float4 main(float4[2] : COLOR) : COLOR { return 1; }");
        EXPECT_TRUE(crash.Code.empty());
        EXPECT_TRUE(crash.Errors.starts_with("b.fx: ")) << crash.Errors;
        // The source is to blame, so another attempt would end the same way.
        EXPECT_FALSE(crash.TryAgain);
        EXPECT_FALSE(Compile("a.fx", Good).Code.empty());
        signal(SIGCHLD, before);
    }
    // Somebody ends it, and then there is nothing left to start another one with.
    pid_t compiler = 0;
    // Needs the compiler to be still running after the last compilation, as a child of this very
    // thread.
    std::ifstream("/proc/thread-self/children") >> compiler;
    ASSERT_GT(compiler, 0);
    kill(compiler, SIGKILL);
    siginfo_t ended;
    // Waits for the end but leaves the child unreaped for its owner, so the next call surely meets
    // a dead compiler.
    waitid(P_PID, id_t(compiler), &ended, WEXITED | WNOWAIT);
    rlimit files;
    getrlimit(RLIMIT_NOFILE, &files);
    // With a soft limit of 0 no descriptor can be opened; the unchanged hard limit lets the old
    // one be restored.
    const rlimit none = {0, files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    // Called directly, since Compile would first write the file, which needs a descriptor. a.fx is
    // still there from the loop.
    D3DXCompiled refused = D3DXCompileShaderFromFileA("a.fx", "main", "ps_2_0");
    setrlimit(RLIMIT_NOFILE, &files);
    EXPECT_TRUE(refused.TryAgain);
    EXPECT_FALSE(Compile("a.fx", Good).Code.empty());
}
}
