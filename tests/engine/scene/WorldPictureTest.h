/*
 * Gives tests a small scene that they can draw and then read back by colour. SetUp builds the
 * pipeline, aims its camera's lens, puts the terrain on the pipeline's queues and prepares one
 * material for models. A test makes meshes from coloured blocks with MakeModel, adds them with
 * AddModel, turns the camera with LookAlong and calls DrawFrame. Look then projects a point of the
 * world to a pixel and returns the colour shown there.
 */
#pragma once

#include "engine/gfx/ShaderManager.h"
#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/render/ScenePipeline.h"
#include "engine/scene/terrain/TerrainMap.h"
#include "practice/folder/Shaders.h"
#include "tests/engine/gfx/RendererTest.h"
#include "tests/GameFolder.h"

namespace QZ3D
{
// The game's world on a small picture, with its ground and with models that consist of blocks.
class WorldPictureTest : public RendererTest
{
protected:
    static constexpr int Width = 320, Height = 240;
    // SetUp hands this to the terrain as its fog colour.
    static constexpr D3DCOLOR Sky = 0xFF527A80;

    struct Block
    {
        qzBoundingBox Size;
        D3DCOLOR Colour;
        // Moves all vertices of the block, with full weight.
        uint32_t Bone = 0;
    };

    WorldPictureTest() : RendererTest(Width, Height) {}

    void SetUp() override
    {
        // The order matters: the pipeline takes the renderer that the base sets up, the shader is
        // loaded from a file that WriteShaders has to write first, and the terrain takes queues,
        // scene and shadow data from the pipeline.
        RendererTest::SetUp();
        WriteShaders(".");
        Pipeline.emplace(*Renderer, Camera);
        Pipeline->SetShadowLevel(2);
        qzCamera& camera = Pipeline->GetCamera();
        camera.SetFov(0.9f);
        camera.SetAspect(float(Width) / float(Height));
        camera.SetNear(1.0f);
        camera.SetFar(100.0f);

        Terrain.emplace(*Pipeline->GetQueue("terrain_chunk"), *Pipeline->GetQueue("doodad_transparent"),
                        Pipeline->GetScene(), camera);
        Terrain->SetFogColour(Sky);
        Terrain->ShowShadows(Pipeline->GetLightViewProjection(), Pipeline->GetShadowTextureSize());

        gfxPass model;
        model.VertexShader = ShaderManager::Instance().LoadVertexShader("skinnedmesh.fx", "VShade");
        // A fatal failure here keeps the test body from running, where AddModel would go through a
        // null shader.
        ASSERT_TRUE(model.VertexShader) << ShaderManager::Instance().GetLastMessage();
        ModelMaterial = gfxMaterial(model);
    }

    void LookAlong(const glm::vec3& direction)
    {
        // Looking along z gives right = x and up = y. The direction must be neither zero nor
        // straight up or down, as there is then no length to divide by.
        glm::vec3 look = glm::normalize(direction), right = glm::normalize(glm::cross(AxisY, look));
        Pipeline->GetCamera().SetAxes(right, glm::cross(look, right), look);
    }

    // In rows of that length.
    static std::unique_ptr<gfxTexture> MakeTexture(uint32_t width, const std::vector<D3DCOLOR>& texels)
    {
        // 8 texels at a width of 4 make 2 rows. The width must not be 0, and texels that do not
        // fill a row are left out.
        uint32_t height = uint32_t(texels.size()) / width;
        auto texture = CreateTexture(width, height, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
        EXPECT_TRUE(texture->Fill(texels.data(), 0, 0, width, height));
        return texture;
    }

    // Each block gives 36 vertices, 6 sides of 2 triangles, without indices.
    static std::unique_ptr<gfxMesh> MakeModel(std::initializer_list<Block> blocks)
    {
        std::vector<ModelVertex> vertices;
        for (const Block& block : blocks)
        {
            AddSides(vertices, block);
        }
        // These elements must keep the order and sizes of ModelVertex's fields, since the vertices
        // are handed over as they lie in memory.
        return MakeMesh({{gfxElementType::Float3, gfxElementUsage::Position},
                         {gfxElementType::Colour, gfxElementUsage::Diffuse},
                         {gfxElementType::Colour, gfxElementUsage::BlendWeight},
                         {gfxElementType::Colour, gfxElementUsage::BlendIndices},
                         {gfxElementType::Float2, gfxElementUsage::TexCoord}},
                        vertices);
    }

    // The entity refers to the mesh, which must outlive its use. It hangs on no node yet; the
    // caller has to attach it. Names count up from 1, so a test that creates entities itself has
    // to keep clear of them.
    qzEntity& AddModel(gfxMesh& mesh)
    {
        qzEntity& entity = *Pipeline->GetScene().CreateEntity(++LastName, &mesh);
        entity.Material = &ModelMaterial;
        entity.SetRenderQueue(Pipeline->GetQueue("object"));
        entity.AddShaderConstant(*ModelMaterial.GetFirstPass()->VertexShader->GetConstant("mData"), ShaderConstants);
        return entity;
    }

    void DrawFrame(uint32_t milliseconds) { Pipeline->GetRenderManager().Update(milliseconds); }

    // The picture where a point of the world is seen.
    D3DCOLOR Look(const glm::vec3& point)
    {
        glm::vec3 seen = TransformCoord(point, Pipeline->GetCamera().GetViewProjMatrix());
        // Turns -1 to 1 into pixels, with y downwards: the middle (0, 0) becomes (160, 120). The
        // point must lie within the picture, as x = 1 would already give column 320.
        return Window.Shown.At(int((seen.x + 1) / 2 * Width), int((1 - seen.y) / 2 * Height));
    }

    GameFolder Folder;
    gfxMaterial ModelMaterial;
    qzCamera Camera;
    SMShaderConstListener ShaderConstants{Camera};
    // Empty until SetUp, because it needs the renderer. Members go in reverse order, so the
    // terrain ends before the pipeline whose queues it uses.
    std::optional<ScenePipeline> Pipeline;
    std::optional<TerrainMap> Terrain;

private:
    struct ModelVertex
    {
        glm::vec3 Position;
        D3DCOLOR Colour;
        uint32_t Weights, Bones;
        glm::vec2 Coordinates;
    };

    static void AddSides(std::vector<ModelVertex>& vertices, const Block& block)
    {
        for (int side = 0; side < 6; ++side)
        {
            glm::vec3 normal(0), right(0);
            // side / 2 is the axis and an odd side faces its positive end: side 3 faces +y, with
            // right = z and down = x.
            normal[side / 2] = side % 2 ? 1.0f : -1.0f;
            right[(side / 2 + 1) % 3] = 1.0f;
            glm::vec3 down = glm::cross(normal, right);
            // Two triangles with a common diagonal. As down is the cross product of normal and
            // right, they wind the same way on all six sides, seen from outside.
            for (const glm::vec3& corner : {normal - right - down, normal + right - down, normal - right + down,
                                            normal - right + down, normal + right - down, normal + right + down})
            {
                // Corners have components of -1 or 1, which become 0 or 1 and so pick the minimum
                // or maximum on each axis.
                glm::vec3 position = glm::mix(block.Size.Min, block.Size.Max, corner * 0.5f + 0.5f);
                // The weight fills the lowest byte, the same one that holds a bone's index below
                // 256.
                vertices.push_back({position, block.Colour, 0x000000FF, block.Bone, {0, 0}});
            }
        }
    }

    uint32_t LastName = 0;
};
}
