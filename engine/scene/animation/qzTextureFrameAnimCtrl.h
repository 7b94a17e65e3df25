#pragma once

#include "engine/scene/animation/qzKeyTrack.h"
#include "engine/scene/qzModifierCtrl.h"

namespace QZ3D
{
class gfxTexture;

// A flip-book: shows one texture after the other in the first texture unit of an entity's material. Entities may share
// it.
class qzTextureFrameAnimCtrl final : public qzModifierCtrl
{
public:
    std::vector<gfxTexture*> Textures;
    // Which of the textures is shown when. Without keys there is none; a number that no texture has changes nothing.
    qzKeyTrack<uint32_t> Frames{{}, {}, qzKeyMode::Nearest};

    qzCtrlType GetType() const override { return qzCtrlType::TextureFrames; }
    void SetTime(uint32_t milliseconds) override { Time = milliseconds; }
    void Update(qzEntity& entity) override;

private:
    uint32_t Time = 0;
};
}
