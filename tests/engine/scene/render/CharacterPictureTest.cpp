#include "engine/gfx/ShaderManager.h"
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzAttachment.h"
#include "engine/scene/render/ScenePipeline.h"
#include "practice/Shaders.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/GameFolder.h"

using namespace QZ3D;

namespace
{
constexpr D3DCOLOR Sky = 0xFF527A80, Body = 0xFFE0A070, Arm = 0xFF40A0E0, Box = 0xFFE0E020, Ground = 0xFF60A040,
                   Shadow = 0xFF305020;

// A ground that takes shadows, in the manner of the terrain.
constexpr const char* GroundShader = R"(
float4x4 gViewProjMatrix;
float4x4 gLightViewProjMatrix;
struct Output { float4 Position : POSITION; float3 InLight : TEXCOORD0; };
Output VShade(float3 position : POSITION)
{
    Output output;
    output.Position = mul(float4(position, 1), gViewProjMatrix);
    output.InLight = mul(float4(position, 1), gLightViewProjMatrix).xyz;
    return output;
}
sampler2D ShadowMap : register(s4);
float4 PShade(float3 inLight : TEXCOORD0) : COLOR
{
    float reach = tex2D(ShadowMap, inLight.xy * float2(0.5, -0.5) + 0.5).r;
    return float4(96, 160, 64, 255) / 255 * (inLight.z > reach + 0.002 ? 0.5 : 1);
})";

struct Vertex
{
    glm::vec3 Position;
    D3DCOLOR Colour;
    uint32_t Weights, Bones;
    glm::vec2 Coordinates;
};
const gfxVertexFormat ModelFormat{{gfxElementType::Float3, gfxElementUsage::Position},
                                  {gfxElementType::Colour, gfxElementUsage::Diffuse},
                                  {gfxElementType::Colour, gfxElementUsage::BlendWeight},
                                  {gfxElementType::Colour, gfxElementUsage::BlendIndices},
                                  {gfxElementType::Float2, gfxElementUsage::TexCoord}};

struct Block
{
    qzBoundingBox Size;
    D3DCOLOR Colour;
    uint32_t Bone;
};

class CharacterPictureTest : public RendererTest
{
protected:
    static constexpr int Width = 320, Height = 240;
    CharacterPictureTest() : RendererTest(Width, Height) {}

    void SetUp() override
    {
        RendererTest::SetUp();
        WriteShaders(".");
        Folder.Write("Ground.fx", GroundShader);
        Pipeline.emplace(*Renderer);
        Pipeline->SetShadowLevel(2);
        qzCamera& camera = Pipeline->GetCamera();
        camera.SetFov(0.9f);
        camera.SetAspect(float(Width) / float(Height));
        camera.SetNear(1.0f);
        camera.SetFar(100.0f);
        camera.SetPosition({0, 4, -8});
        glm::vec3 look = glm::normalize(glm::vec3(0, -0.4f, 1));
        camera.SetAxes(AxisX, glm::cross(look, AxisX), look);

        gfxPass model;
        model.VertexShader = ShaderManager::Instance().LoadVertexShader("skinnedmesh.fx", "VShade");
        ASSERT_TRUE(model.VertexShader) << ShaderManager::Instance().GetLastMessage();
        ModelMaterial = gfxMaterial(model);
        MakeGround();
    }

    void MakeGround()
    {
        ShaderManager& shaders = ShaderManager::Instance();
        gfxPass pass;
        pass.VertexShader = shaders.LoadVertexShader("Ground.fx", "VShade");
        pass.PixelShader = shaders.LoadPixelShader("Ground.fx", "PShade");
        ASSERT_TRUE(pass.VertexShader && pass.PixelShader) << shaders.GetLastMessage();
        pass.Constants = {{pass.VertexShader->GetConstant("gViewProjMatrix"),
                           [&] { return &Pipeline->GetCamera().GetViewProjMatrix(); }},
                          {pass.VertexShader->GetConstant("gLightViewProjMatrix"),
                           [&] { return &Pipeline->GetLightViewProjection(); }}};
        GroundMaterial = gfxMaterial(pass);
        GroundMesh =
            MakeMesh({{gfxElementType::Float3, gfxElementUsage::Position}},
                     std::vector<glm::vec3>{{-9, 0, 9}, {9, 0, 9}, {-9, 0, -9}, {-9, 0, -9}, {9, 0, 9}, {9, 0, -9}});
        Add("terrain_chunk", *GroundMesh, GroundMaterial).CullEnable = false;
    }

    static std::unique_ptr<gfxMesh> MakeModel(std::initializer_list<Block> blocks)
    {
        std::vector<Vertex> vertices;
        for (const Block& block : blocks)
        {
            for (int side = 0; side < 6; ++side)
            {
                glm::vec3 normal(0), right(0);
                normal[side / 2] = side % 2 ? 1.0f : -1.0f;
                right[(side / 2 + 1) % 3] = 1.0f;
                glm::vec3 down = glm::cross(normal, right);
                const glm::vec3 corners[] = {normal - right - down, normal + right - down, normal - right + down,
                                             normal - right + down, normal + right - down, normal + right + down};
                for (const glm::vec3& corner : corners)
                {
                    vertices.push_back({glm::mix(block.Size.Min, block.Size.Max, corner * 0.5f + 0.5f),
                                        block.Colour,
                                        0x000000FF,
                                        block.Bone,
                                        {0, 0}});
                }
            }
        }
        return MakeMesh(ModelFormat, vertices);
    }

    qzEntity& Add(const char* queue, gfxMesh& mesh, gfxMaterial& material)
    {
        qzEntity* entity = Pipeline->GetScene().CreateEntity(++LastName, &mesh);
        entity->Material = &material;
        entity->SetRenderQueue(Pipeline->GetQueue(queue));
        return *entity;
    }

    qzEntity& AddModel(gfxMesh& mesh)
    {
        qzEntity& entity = Add("object", mesh, ModelMaterial);
        entity.AddShaderConstant(*ModelMaterial.GetFirstPass()->VertexShader->GetConstant("mData"),
                                 std::make_unique<SMShaderConstListener>(entity, Pipeline->GetCamera()));
        return entity;
    }

    const Picture& DrawFrame(uint32_t milliseconds)
    {
        Pipeline->GetRenderManager().Update(milliseconds);
        return Window.Shown;
    }

    // The picture where a point of the world is seen.
    D3DCOLOR Look(const glm::vec3& point)
    {
        glm::vec3 seen = TransformCoord(point, Pipeline->GetCamera().GetViewProjMatrix());
        return Window.Shown.At(int((seen.x + 1) / 2 * Width), int((1 - seen.y) / 2 * Height));
    }

    GameFolder Folder;
    gfxMaterial ModelMaterial, GroundMaterial;
    std::unique_ptr<gfxMesh> GroundMesh;
    std::optional<ScenePipeline> Pipeline;
    uint32_t LastName = 0;
};

// A body with an arm on its shoulder at a height of 2. Its first action holds the arm up, the second to the side.
qzSkeleton MakeSkeleton()
{
    std::vector<qzBone> bones(2);
    const glm::vec3 shoulder(0, 2, 0);
    bones[1].Parent = 0;
    bones[1].InverseBindPose = ComposeMatrix({.Translation = -shoulder});
    for (float angle : {0.0f, -HalfPi})
    {
        bones[0].Tracks.emplace_back(qzTrackMode::Smooth).AddKey(0, IdentityMatrix);
        bones[1]
            .Tracks.emplace_back(qzTrackMode::Smooth)
            .AddKey(0, ComposeMatrix({.Rotation = MakeAxisRotation(AxisZ, angle), .Translation = shoulder}));
    }
    return qzSkeleton(std::move(bones));
}

TEST_F(CharacterPictureTest, HoldsABoxAndCastsAShadow)
{
    auto body =
        MakeModel({{{{-0.4f, 0, -0.3f}, {0.4f, 2, 0.3f}}, Body, 0}, {{{-0.2f, 2, -0.2f}, {0.2f, 4, 0.2f}}, Arm, 1}});
    auto box = MakeModel({{{{-0.4f, -0.4f, -0.4f}, {0.4f, 0.4f, 0.4f}}, Box, 0}});
    qzSkeleton skeleton = MakeSkeleton();
    qzSkinnedMeshCtrl ctrl(skeleton);
    ctrl.SetBlendEnable(true);

    // The box is drawn before the arm that moves it, and nobody asks where it is before that.
    qzEntity& held = AddModel(*box);
    held.CullEnable = false;
    qzEntity& character = AddModel(*body);
    character.SetBoundingBox({{-3, 0, -3}, {3, 5, 3}});
    character.AddController(ctrl);
    qzSceneNode* node = Pipeline->GetScene().GetRootNode().CreateChild(1);
    node->AttachObject(character);
    qzAttachment hand;
    hand.SetBone(&ctrl, 1);
    hand.SetAttachParent(node);
    hand.SetUseTransform(true);
    hand.SetPosition({0, 4, 0});
    hand.AttachObject(held);
    character.AddAttachment(hand);

    DrawFrame(20);
    EXPECT_TRUE(Near(Look({0, 1, -0.3f}), Body));
    EXPECT_TRUE(Near(Look({0, 3, -0.2f}), Arm));
    EXPECT_TRUE(Near(Look({0, 4, -0.4f}), Box));

    character.GetControllers()[0].Index = 1;
    DrawFrame(0);
    DrawFrame(50); // of the 100 that the change takes
    const float diagonal = std::sqrt(0.5f);
    EXPECT_TRUE(Near(Look({0, 1, -0.3f}), Body));
    EXPECT_TRUE(Near(Look({diagonal, 2 + diagonal, -0.2f}), Arm));
    EXPECT_TRUE(Near(Look({2 * diagonal, 2 + 2 * diagonal, -0.4f}), Box));
    EXPECT_TRUE(Near(Look({0, 4, -0.4f}), Sky));
    // Light falls by 0.333 along z on its way of 0.943 down.
    EXPECT_TRUE(Near(Look({2 * diagonal, 0, 0.353f * (2 + 2 * diagonal)}), Shadow));

    // Half as tall, and seen from behind.
    node->SetScale({0.5f, 0.5f, 0.5f});
    node->SetRotation(MakeAxisRotation(AxisY, 2 * HalfPi));
    DrawFrame(0);
    EXPECT_TRUE(Near(Look({-diagonal / 2, 1 + diagonal / 2, -0.1f}), Arm));
    EXPECT_TRUE(Near(Look({-diagonal, 1 + diagonal, -0.2f}), Box));
    EXPECT_TRUE(Near(Look({-diagonal, 0, 0.353f * (1 + diagonal)}), Shadow));
    EXPECT_TRUE(Near(Look({2 * diagonal, 0, 0.353f * (2 + 2 * diagonal)}), Ground));
}

TEST_F(CharacterPictureTest, BillboardsFaceTheCamera)
{
    qzBone bone;
    bone.Billboard = qzBillboard::Free;
    qzSkeleton skeleton({bone});
    qzSkinnedMeshCtrl ctrl(skeleton);
    ctrl.SetCamera(&Pipeline->GetCamera());
    auto board = MakeModel({{{{-1, -1, 0}, {1, 1, 0}}, Box, 0}});
    qzEntity& entity = AddModel(*board);
    entity.AddController(ctrl);
    entity.SetBoundingBox({{-1, -1, -1}, {1, 1, 1}});
    qzSceneNode* node = Pipeline->GetScene().GetRootNode().CreateChild(1);
    node->AttachObject(entity);
    node->SetPosition({0, 2, 0});

    qzCamera& camera = Pipeline->GetCamera();
    for (float angle : {0.0f, 1.0f, 2.5f})
    {
        node->SetRotation(MakeYawPitchRoll(angle, angle, 0));
        glm::vec3 look = RotateVector(MakeYawPitchRoll(-angle, 0.4f, 0), AxisZ);
        glm::vec3 right = glm::normalize(glm::cross(AxisY, look)), up = glm::cross(look, right);
        camera.SetAxes(right, up, look);
        camera.SetPosition(node->GetPosition() - 8.0f * look);
        DrawFrame(0);
        for (const glm::vec3& corner : {right + up, right - up, -right + up, -right - up})
        {
            EXPECT_TRUE(Near(Look(node->GetPosition() + 0.9f * corner), Box)) << angle;
            EXPECT_FALSE(Near(Look(node->GetPosition() + 1.1f * corner), Box)) << angle;
        }
    }
}

TEST_F(CharacterPictureTest, ModelsHaveMovingTexturesColoursAndFog)
{
    auto texture = CreateTexture(2, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    constexpr D3DCOLOR texels[] = {0xFF000000, 0xFFFFFF00};
    texture->Fill(texels, 0, 0, 2, 1);
    gfxPass& pass = *ModelMaterial.GetFirstPass();
    pass.TextureUnits.push_back({.Texture = texture.get()});
    pass.TextureUnits[0].Matrix[2][0] = 0.75f; // onto the second texel
    pass.State.FogMode = gfxFogMode::PerVertex;
    pass.State.FogColour = 0xFF0000FF;

    const float fog = 5.015f; // from 5 to 15
    auto board = MakeModel({{{{-0.2f, -0.2f, 0}, {0.2f, 0.2f, 0}}, 0xFFFFFFFF, 0}});
    qzEntity& entity = AddModel(*board);
    entity.ClearShaderConstants();
    auto listener = std::make_unique<SMShaderConstListener>(entity, Pipeline->GetCamera());
    listener->FogValue = &fog;
    listener->Colour = {0.5f, 1, 1, 1};
    entity.AddShaderConstant(*pass.VertexShader->GetConstant("mData"), std::move(listener));
    entity.CullEnable = false;
    Pipeline->GetCamera().SetAxes(AxisX, AxisY, AxisZ);
    Pipeline->GetCamera().SetPosition({0, 0, -10});
    DrawFrame(0);
    EXPECT_TRUE(Near(Look({0, 0, 0}), 0xFF408080));
}
}
