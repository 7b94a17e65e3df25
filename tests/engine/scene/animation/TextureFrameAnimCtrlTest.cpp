/*
 * Runs a texture-changing controller through an entity and checks which texture ends up in the
 * first unit of the material's pass. The test sets the time in the entity's own list of
 * controllers, updates, and reads the pass back from the material. Textures and frames are filled
 * in after the controller was added, so the entity must refer to it and not to a copy.
 */
#include "engine/scene/animation/qzTextureFrameAnimCtrl.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/qzEntity.h"
#include "tests/engine/gfx/RendererTest.h"

using namespace QZ3D;

namespace
{
class TextureFrameAnimCtrlTest : public RendererTest
{
};

TEST_F(TextureFrameAnimCtrlTest, ShowsOneTextureAfterTheOther)
{
    auto make = [] { return CreateTexture(1, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed); };
    auto first = make(), second = make();
    gfxPass pass;
    pass.TextureUnits.resize(2);
    pass.TextureUnits[0].Texture = second.get();
    gfxMaterial material(pass);
    qzEntity entity(nullptr, 1);
    qzTextureFrameAnimCtrl ctrl;
    entity.AddController(ctrl);
    entity.UpdateControllers(); // without a material there is nothing to change
    entity.Material = &material;
    auto show = [&](uint32_t time)
    {
        entity.GetControllers()[0].Time = time;
        entity.UpdateControllers();
        return material.GetFirstPass()->TextureUnits[0].Texture;
    };
    EXPECT_EQ(show(0), nullptr);

    ctrl.Textures = {first.get(), second.get()};
    ctrl.Frames.Times = {0, 100, 200, 300};
    ctrl.Frames.Values = {0, 1, 2, 0}; // there is no third texture
    // The nearest key decides, without a blend: 260 is nearer to 300, whose value is 0, though a
    // blend of 2 and 0 would give 0.8. At 180 index 2 is due, so the second texture stays. 351 is
    // 51 in the next loop.
    const std::pair<uint32_t, gfxTexture*> moments[] = {{0, first.get()},    {49, first.get()},   {51, second.get()},
                                                        {149, second.get()}, {180, second.get()}, {260, first.get()},
                                                        {351, second.get()}};
    for (const auto& [time, texture] : moments)
    {
        EXPECT_EQ(show(time), texture) << time;
    }
    EXPECT_EQ(material.GetFirstPass()->TextureUnits[1].Texture, nullptr);
}
}
