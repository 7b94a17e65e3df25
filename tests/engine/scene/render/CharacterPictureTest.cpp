/*
 * Draws small models through the whole pipeline and compares single points of the picture with the
 * colours expected there. Each part has a flat colour of its own, so a colour tells which part is
 * seen at a point in the world. The tests place an entity with a mesh controller, call DrawFrame
 * with the time that passes, and then Look at points worked out by hand. Between them they cover
 * skinning, blending, attachments, shadows, billboards, texture movement and fog.
 */
#include "engine/scene/animation/PlainSkinShader.h"
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/node/qzAttachment.h"
#include "tests/engine/scene/WorldPictureTest.h"

using namespace QZ3D;

namespace
{
constexpr D3DCOLOR Body = 0xFFE0A070, Arm = 0xFF40A0E0, Box = 0xFFE0E020, Ground = 0xFF60A040, Shadow = 0xFF305020;

class CharacterPictureTest : public WorldPictureTest
{
protected:
    void SetUp() override
    {
        // The base comes first, since the lines below use its Pipeline and Terrain.
        WorldPictureTest::SetUp();
        Pipeline->GetCamera().SetPosition({0, 4, -8});
        LookAlong({0, -0.4f, 1});

        TerrainContent flat{.ChunksAcross = 1, .ChunksAlong = 1, .CellSize = 2.25f};
        flat.Cells.resize(CellsPerChunk);
        flat.WaterPoints.resize(WaterPointsPerChunk);
        ASSERT_TRUE(Terrain->Load(flat));
        GroundTexture = MakeTexture(1, {Ground});
        Terrain->SetTextures({GroundTexture.get()});
    }

    // The terrain is given a bare pointer, so the texture is kept here beyond SetUp.
    std::unique_ptr<gfxTexture> GroundTexture;
};

// A body with an arm on its shoulder at a height of 2. Its first action holds the arm up, the second to the side.
qzSkeleton MakeSkeleton()
{
    std::vector<qzBone> bones(2);
    const glm::vec3 shoulder(0, 2, 0);
    bones[1].Parent = 0;
    // Brings the shoulder to the origin, so that the arm turns about it; the track then moves it
    // back. The arm's end at (0, 4, 0) becomes (0, 2, 0), turns to (2, 0, 0) and ends at (2, 2,
    // 0).
    bones[1].InverseBindPose = ComposeMatrix({.Translation = -shoulder});
    // Each round adds one track to both bones, so an action has the same index in each. A single
    // key holds the pose at all times.
    for (float angle : {0.0f, -HalfPi})
    {
        const glm::mat4 arm = ComposeMatrix({.Rotation = MakeAxisRotation(AxisZ, angle), .Translation = shoulder});
        bones[0].Tracks.push_back(qzAnimationTrack(qzTrackMode::Smooth, {{0, IdentityMatrix}}));
        bones[1].Tracks.push_back(qzAnimationTrack(qzTrackMode::Smooth, {{0, arm}}));
    }
    return qzSkeleton(std::move(bones));
}

TEST_F(CharacterPictureTest, HoldsABoxAndCastsAShadow)
{
    // Each part is a box from corner to corner, its colour, and the bone that moves it. The arm is
    // modelled upright, from the shoulder at 2 to its end at 4.
    auto body =
        MakeModel({{{{-0.4f, 0, -0.3f}, {0.4f, 2, 0.3f}}, Body, 0}, {{{-0.2f, 2, -0.2f}, {0.2f, 4, 0.2f}}, Arm, 1}});
    auto box = MakeModel({{{{-0.4f, -0.4f, -0.4f}, {0.4f, 0.4f, 0.4f}}, Box, 0}});
    qzSkeleton skeleton = MakeSkeleton();
    qzSkinnedMeshCtrl ctrl(skeleton);
    ctrl.SetBlendEnable(true);

    // The box is drawn before the arm that moves it, and nobody asks where it is before that.
    qzEntity& held = AddModel(*box);
    // No bounds are set for the box, so culling must not decide about it.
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
    // Given in the model's bind pose, not relative to the shoulder: the bone's inverse bind pose
    // applies to it as to a vertex, which makes it the end of the arm.
    hand.SetPosition({0, 4, 0});
    hand.AttachObject(held);
    character.AddAttachment(hand);

    DrawFrame(20);
    // The points lie on the front faces, at each part's smallest z, which the camera at z = -8
    // sees first.
    EXPECT_TRUE(Near(Look({0, 1, -0.3f}), Body));
    EXPECT_TRUE(Near(Look({0, 3, -0.2f}), Arm));
    EXPECT_TRUE(Near(Look({0, 4, -0.4f}), Box));

    character.GetControllers()[0].Index = 1;
    // Takes no time, so that the change is noticed before the 50 that count towards it.
    DrawFrame(0);
    DrawFrame(50); // of the 100 that the change takes
    const float diagonal = std::sqrt(0.5f);
    EXPECT_TRUE(Near(Look({0, 1, -0.3f}), Body));
    // Half the change leaves the arm at 45 degrees. Its middle, 1 from the shoulder, is at (0.707,
    // 2.707), and the box, 2 from it, at (1.414, 3.414).
    EXPECT_TRUE(Near(Look({diagonal, 2 + diagonal, -0.2f}), Arm));
    EXPECT_TRUE(Near(Look({2 * diagonal, 2 + 2 * diagonal, -0.4f}), Box));
    EXPECT_TRUE(Near(Look({0, 4, -0.4f}), Sky));
    // Light falls by 0.333 along z on its way of 0.943 down.
    EXPECT_TRUE(Near(Look({2 * diagonal, 0, 0.353f * (2 + 2 * diagonal)}), Shadow));

    // Half as tall, and seen from behind.
    node->SetScale({0.5f, 0.5f, 0.5f});
    // Half a turn about y negates x, and the scale halves everything: the box goes from (1.414,
    // 3.414) to (-0.707, 1.707). Its shadow moves too, so the old spot shows ground again.
    node->SetRotation(MakeAxisRotation(AxisY, 2 * HalfPi));
    DrawFrame(0);
    EXPECT_TRUE(Near(Look({-diagonal / 2, 1 + diagonal / 2, -0.1f}), Arm));
    EXPECT_TRUE(Near(Look({-diagonal, 1 + diagonal, -0.2f}), Box));
    EXPECT_TRUE(Near(Look({-diagonal, 0, 0.353f * (1 + diagonal)}), Shadow));
    EXPECT_TRUE(Near(Look({2 * diagonal, 0, 0.353f * (2 + 2 * diagonal)}), Ground));
}

TEST_F(CharacterPictureTest, WithoutItsShaderItLooksTheSame)
{
    auto body =
        MakeModel({{{{-0.4f, 0, -0.3f}, {0.4f, 2, 0.3f}}, Body, 0}, {{{-0.2f, 2, -0.2f}, {0.2f, 4, 0.2f}}, Arm, 1}});
    auto texture = MakeTexture(2, {0xFF000000, 0xFFFFFF00});
    const float fog = 5.015f; // from 5 to 15
    // Takes the address of fog, so both must last as long as frames are drawn.
    const SMShaderConstListener inFog(Pipeline->GetCamera(), &fog);
    qzSkeleton skeleton = MakeSkeleton();
    qzSkinnedMeshCtrl ctrl(skeleton);
    ctrl.SetIndex(1);
    gfxPass& pass = *ModelMaterial.GetFirstPass();
    pass.TextureUnits.push_back({.Texture = texture.get()});
    pass.TextureUnits[0].Matrix[2][0] = 0.75f; // onto the second texel
    pass.State.FogMode = gfxFogMode::PerVertex;
    pass.State.FogColour = 0xFF0000FF;

    // The name "nothing" is declared nowhere, so this does not compile and the loader has to use
    // the shader it is given as a substitute.
    Folder.Write("broken.fx", "float4 VShade() : POSITION { return nothing; }");
    Picture pictures[2];
    for (Picture& picture : pictures)
    {
        qzEntity& character = AddModel(*body);
        character.CullEnable = false;
        character.AddController(ctrl);
        character.ClearShaderConstants();
        // Looked up anew in each round, because the pass has another shader in the second.
        character.AddShaderConstant(*pass.VertexShader->GetConstant("mData"), inFog);
        character.Colour = {0.5f, 1, 1, 1};
        DrawFrame(0);
        picture = Window.Shown;
        // Otherwise the first character would still stand in the second picture.
        Pipeline->GetScene().DestroyEntity(character.GetName());
        pass.VertexShader = ShaderManager::Instance().LoadVertexShader("broken.fx", "VShade", GetPlainSkinShader());
        ASSERT_TRUE(pass.VertexShader);
    }
    // Two empty pictures would be equal as well, so this makes sure that the arm is there, 1 out
    // from the shoulder.
    EXPECT_FALSE(Near(Look({1, 2, -0.2f}), Sky)) << "the arm is held to the side";
    EXPECT_EQ(pictures[0].Pixels, pictures[1].Pixels);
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
        // The camera is turned the other way than the node and tilted by 0.4, so a board that kept
        // the node's turn, or ignored the tilt, would fail.
        glm::vec3 look = RotateVector(MakeYawPitchRoll(-angle, 0.4f, 0), AxisZ);
        glm::vec3 right = glm::normalize(glm::cross(AxisY, look)), up = glm::cross(look, right);
        camera.SetAxes(right, up, look);
        // Eight back along the view, which keeps the node in the middle of the picture.
        camera.SetPosition(node->GetPosition() - 8.0f * look);
        DrawFrame(0);
        // The board reaches 1 from its middle each way. Facing the camera, it covers 0.9 of the
        // way to each corner of the view's axes and ends before 1.1.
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
    const SMShaderConstListener inFog(Pipeline->GetCamera(), &fog);
    entity.AddShaderConstant(*pass.VertexShader->GetConstant("mData"), inFog);
    entity.Colour = {0.5f, 1, 1, 1};
    entity.CullEnable = false;
    // Looking straight along z puts the board exactly 10 away, halfway through the fog.
    Pipeline->GetCamera().SetAxes(AxisX, AxisY, AxisZ);
    Pipeline->GetCamera().SetPosition({0, 0, -10});
    DrawFrame(0);
    // White times the entity's colour is (0.5, 1, 1), and the yellow texel makes it (0.5, 1, 0).
    // Half of that and half of the blue fog give (0.25, 0.5, 0.5), or 40 80 80.
    EXPECT_TRUE(Near(Look({0, 0, 0}), 0xFF408080));
}
}
