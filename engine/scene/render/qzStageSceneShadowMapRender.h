#pragma once

#include "engine/gfx/gfxRenderer.h"
#include "engine/gfx/gfxShader.h"
#include "engine/math/Transform.h"
#include "engine/scene/render/qzRenderStage.h"

#include <vector>

namespace QZ3D
{
class qzEntity;
class qzNode;
class qzRenderQueue;
class qzSkinnedMeshCtrl;
struct gfxPass;

// A sun that shines on the middle of what casts shadows. It reaches as far as its box.
struct qzShadowLight
{
    glm::vec3 Direction; // of length 1
    float Distance;      // of its eye from the middle
    float BoxWidth, BoxHeight;
    float Near, Far;
};

// Draws how far the light reaches until it meets an entity of the queues.
class qzStageSceneShadowMapRender final : public qzRenderStage
{
public:
    // Without a shader, or with one that takes too little, it draws nothing.
    qzStageSceneShadowMapRender(std::string name, gfxRenderer& renderer, const qzShadowLight& light,
                                gfxVertexShader* vertexShader, gfxPixelShader* pixelShader);

    void AddQueue(qzRenderQueue& queue) { Queues.push_back(&queue); }
    // Clears it: until something casts a shadow, all lies in the light.
    void SetRenderTarget(const gfxRenderTarget& target);

    // From the world into the shadow map. The stage writes it anew in each frame.
    const glm::mat4& GetLightViewProjection() const { return LightViewProjection; }

    // Without any caster all lies in the light.
    void Draw(uint32_t elapsedMilliseconds) override;

private:
    // The constant "mData" of the vertex shader has three registers for each bone from this one on. Before them stand
    // the matrices into the world and into the light, as rows for column vectors.
    static constexpr size_t FirstBone = 10;

    // Every point is where the light begins.
    static constexpr glm::mat4 Unshadowed{glm::vec4(0), glm::vec4(0), glm::vec4(0), glm::vec4(0, 0, 0, 1)};

    void ClearTarget();
    bool MeasureCasters(qzBoundingBox& casters) const;
    void LookAt(const qzBoundingBox& casters);
    void ApplyState();
    void DrawCaster(qzEntity& entity);

    gfxRenderer& Renderer;
    qzShadowLight Light;
    gfxVertexShader* VertexShader;
    gfxPixelShader* PixelShader;
    gfxShaderConstant* Constant;
    std::vector<qzRenderQueue*> Queues;
    const gfxRenderTarget* Target = nullptr;
    glm::mat4 LightViewProjection = Unshadowed;
    // The node and the pose whose constants the shader has; null for none.
    const qzNode* LastNode = nullptr;
    const qzSkinnedMeshCtrl* LastPose = nullptr;
};
}
