/*
 * Checks what a scene stage sends to the device for a queue of entities, and that controllers may
 * change materials or destroy entities while it draws. Entities are pushed by hand and drawn in
 * that order. Draw keeps only the calls a test asks about: SetMaterial marks an applied pass, and
 * the number of primitives in a draw names the entity. Controllers run inside the stage's Draw,
 * each before its own entity is drawn, which the last two tests rely on.
 */
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"
#include "engine/scene/render/qzStageSceneRender.h"
#include "tests/engine/gfx/RendererTest.h"

#include <functional>

using namespace QZ3D;

namespace
{
const gfxVertexFormat Format{{gfxElementType::Float3, gfxElementUsage::Position}};

// Runs a function whenever its entity is updated.
class CallingCtrl : public qzModifierCtrl
{
public:
    explicit CallingCtrl(std::function<void()> call) : Call(std::move(call)) {}
    qzCtrlType GetType() const override { return qzCtrlType::ParticleSystem; }
    void SetTime(uint32_t) override {}
    void Update(qzEntity&) override { Call(); }

private:
    std::function<void()> Call;
};

// A pass with light tells the device its material each time it is applied.
gfxPass MakePass()
{
    gfxPass pass;
    pass.LightingEnable = true;
    return pass;
}

class SceneRenderTest : public RendererTest
{
protected:
    void SetUp() override
    {
        RendererTest::SetUp();
        Mesh = MakeMesh(Format, std::vector<glm::vec3>(300));
        Stage.emplace("", *Renderer);
        Stage->AddQueue(Queue);
    }

    // Its number of primitives is its name.
    qzEntity& Add(uint32_t name, gfxMaterial& material)
    {
        qzEntity* entity = Scene.CreateEntity(name, Mesh.get());
        entity->DrawRange.PrimitiveCount = name;
        entity->Material = &material;
        entity->SetRenderQueue(&Queue);
        Queue.Push(*entity);
        return *entity;
    }

    // Applied passes, draws, and what else begins with one of these words.
    Calls Draw(const std::vector<std::string>& words = {})
    {
        Take();
        Stage->Draw(0);
        Calls calls = Take();
        std::erase_if(calls,
                      [&](const std::string& call)
                      {
                          return !call.starts_with("SetMaterial") && !call.starts_with("Draw") &&
                                 std::none_of(words.begin(), words.end(),
                                              [&](const std::string& word) { return call.starts_with(word); });
                      });
        return calls;
    }

    static std::string Drawn(uint32_t name) { return Call("DrawPrimitive", D3DPT_TRIANGLELIST, 0, name); }

    qzCamera Camera;
    // The order of members counts: the queue needs the camera, and the scene, declared later, ends
    // its entities before the queue goes.
    qzComplexRenderQueue Queue{"", Camera, qzSortMode::None};
    qzSceneManager Scene{""};
    std::unique_ptr<gfxMesh> Mesh;
    std::optional<qzStageSceneRender> Stage;
};

TEST_F(SceneRenderTest, AppliesAPassOnceForNeighbours)
{
    gfxMaterial shared(MakePass()), other(MakePass()), twice(MakePass()), empty;
    twice.Techniques[0].Passes.push_back(MakePass());
    Add(1, shared);
    Add(2, shared);
    Add(3, other);
    Add(4, empty);
    Add(5, shared);
    Add(6, twice);
    Add(7, twice);
    const std::string pass = "SetMaterial";
    // 2 has the pass of 1 and needs no new one. 4 has no pass and is not drawn. 5 applies the
    // shared pass again, as 3 came between. With two passes each, 6 and 7 switch on every draw.
    const Calls frame = {pass,     Drawn(1), Drawn(2), pass, Drawn(3), pass, Drawn(5), pass,
                         Drawn(6), pass,     Drawn(6), pass, Drawn(7), pass, Drawn(7)};
    EXPECT_EQ(Draw(), frame);
    EXPECT_EQ(Draw(), frame);
}

TEST_F(SceneRenderTest, ShowsWhatAnAnimationDoesToASharedPass)
{
    auto texture = CreateTexture(1, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    gfxPass pass = MakePass();
    pass.TextureUnits.push_back({.TransformCount = 2});
    gfxMaterial material(pass), none;
    // The controllers have to change the unit inside the material, not the one in the local pass
    // it was made from.
    gfxTextureUnit& unit = material.GetFirstPass()->TextureUnits[0];
    CallingCtrl move([&] { unit.Matrix[2][0] += 0.5f; }), change([&] { unit.Texture = texture.get(); });
    Add(1, material);
    Add(2, material).AddController(move);
    Add(3, none).AddController(change); // for others
    Add(4, material);
    const std::string moved = Call("SetTransform", D3DTS_TEXTURE0);
    // The pass stays applied throughout, so only what changed is sent: the matrix before 2, the
    // texture before 4. The controller of 3 runs although 3 itself draws nothing. The space after
    // SetTexture keeps out calls with longer names.
    EXPECT_EQ(Draw({"SetTexture ", moved}),
              (Calls{"SetMaterial", Drawn(1), moved, Drawn(2), Call("SetTexture", 0, 1), Drawn(4)}));
}

TEST_F(SceneRenderTest, EntitiesMayEndWhileTheQueueIsDrawn)
{
    gfxMaterial material(MakePass());
    CallingCtrl end(
        [&]
        {
            // Runs during the update of 2 and ends an entity already drawn, the one being updated
            // and the next in line. The controller itself belongs to the test and survives this.
            for (uint32_t name : {1, 2, 3})
            {
                Scene.DestroyEntity(name);
            }
        });
    Add(1, material);
    Add(2, material).AddController(end);
    Add(3, material);
    Add(4, material);
    // 4 is still reached, and without a new SetMaterial, as the pass from 1 is still applied.
    EXPECT_EQ(Draw(), (Calls{"SetMaterial", Drawn(1), Drawn(4)}));
    Scene.AdvanceEntities(0);
    // Now 4 is the first to be drawn, so it has to apply the pass itself.
    EXPECT_EQ(Draw(), (Calls{"SetMaterial", Drawn(4)}));
}
}
