#pragma once

#include "engine/scene/node/qzAttachable.h"
#include "engine/scene/qzModifierCtrl.h"
#include "engine/scene/qzShaderConstSetDataListener.h"
#include "Lib_Base/Inc/PoolBase.h"

#include <vector>

namespace QZ3D
{
class gfxMaterial;
class gfxMesh;
class gfxShaderConstant;
class qzAttachment;
class qzRenderQueue;
class qzSkinnedMeshCtrl;

[[gnu::always_inline]] inline void Fetch(const void* memory, size_t lines)
{
    for (size_t i = 0; i < lines; ++i)
    {
        __builtin_prefetch(static_cast<const std::byte*>(memory) + i * 64);
    }
}

// What an entity tells one of its controllers before each draw.
struct qzControllerBinding
{
    qzModifierCtrl* Controller;
    uint32_t Index = 0;
    uint32_t Time = 0;  // milliseconds
    bool Active = true; // the time runs
};

// The part of a mesh that is drawn.
struct qzDrawRange
{
    int32_t BaseVertexIndex = 0;
    uint32_t StartIndex = 0;
    uint32_t StartVertex = 0;
    uint32_t VertexCount = 0;    // 0: what the mesh has
    uint32_t PrimitiveCount = 0; // 0: what the mesh has
};

// The same shape with fewer triangles.
struct qzCoarserRange
{
    gfxMesh* Mesh;
    qzDrawRange Range;
    float Error; // about how far its surface is off, in the model's units
};

// One thing that is drawn: a mesh, how it looks, and what animates it. Scene managers make entities. It owns nothing of
// what it points to.
class alignas(64) qzEntity final : public qzAttachable, public PoolBase<qzEntity, 256>
{
public:
    qzEntity(gfxMesh* mesh, uint32_t name) : qzAttachable(name), Mesh(mesh) {}
    ~qzEntity();
    // Its node, its render queue, its controllers, its pose and its attachments; it is no longer drawn.
    void LeaveScene();

    gfxMesh* Mesh;
    gfxMaterial* Material = nullptr; // without one it is not drawn
    qzDrawRange DrawRange;
    const std::vector<qzCoarserRange>* CoarserRanges = nullptr; // ever coarser ones that may stand for it; or null
    float Coarseness = 0; // how far these may be off, in sizes that the camera does not show; 0: they are not for it
    float UnseenSize = 0; // the same in units of the world, for this frame
    qzModifierCtrl* RenderController = nullptr; // fills the draw in place of mesh and range
    bool Visible = true;                        // takes part in culling, and its time runs
    bool CullEnable = true;                     // without it, it is drawn wherever it is
    glm::vec4 Colour{1.0f};                     // with which the shader of models multiplies

    // The controller whose bones move the skin: the first of its own controllers that has any, or one that another
    // entity drives, as the body does for the clothes: then it is there as long as this names it. Null for none.
    const qzSkinnedMeshCtrl* Pose = nullptr;

    // Where it is drawn when it is in view; null for nowhere. The queue outlives the entity.
    qzRenderQueue* GetRenderQueue() const { return RenderQueue; }
    void SetRenderQueue(qzRenderQueue* queue);

    // Called in the order of their addition, from index and time 0.
    void AddController(qzModifierCtrl& controller);
    void RemoveController(const qzModifierCtrl& controller);
    void ClearControllers();
    std::vector<qzControllerBinding>& GetControllers() { return Bindings; }

    void AdvanceControllers(uint32_t milliseconds)
    {
        for (qzControllerBinding& binding : Bindings)
        {
            binding.Time += binding.Active ? milliseconds : 0;
        }
    }
    // Before each draw; the second call in a frame costs next to nothing. Listeners of the controllers may change or
    // destroy this entity: look at its node and material afterwards. Its memory stays until the next frame.
    void UpdateControllers()
    {
        if (!Bindings.empty())
        {
            UpdateBoundControllers();
        }
    }

    // An attachment leaves by itself when it ends or goes to another entity. Nobody may carry themselves, not even by
    // way of others.
    void AddAttachment(qzAttachment& attachment);
    void RemoveAttachment(qzAttachment& attachment);

    void AddShaderConstant(gfxShaderConstant& constant, const qzShaderConstSetDataListener& listener)
    {
        ShaderConstants.push_back({&constant, &listener});
    }
    void ClearShaderConstants() { ShaderConstants.clear(); }
    // Parts of one figure do, when the textures of their passes lie alike.
    bool SharesShaderConstants(const qzEntity& other) const
    {
        const qzNode* node = GetAttachedNode();
        return node && node == other.GetAttachedNode() && Pose == other.Pose && Colour == other.Colour &&
               ShaderConstants == other.ShaderConstants;
    }
    // Hands the values of this moment to the shader of the pass.
    void ApplyShaderConstants(const gfxPass& pass);

    // A draw for somebody else, as for the light, may leave out all that is smaller than `unseenSize`.
    void FillRenderOp(qzRenderOp& op, float unseenSize = 0);

    // For FetchAhead.
    [[gnu::always_inline]] void FetchParts() const
    {
        Fetch(GetAttachedNode(), 2);
        Fetch(ShaderConstants.data(), 1);
    }

private:
    void UpdateBoundControllers();
    const qzCoarserRange* FindCoarserRange(float unseenSize) const;

    struct ShaderConstant
    {
        gfxShaderConstant* Constant;
        const qzShaderConstSetDataListener* Listener;

        bool operator==(const ShaderConstant&) const = default;
    };

    friend class qzRenderQueue;
    friend class qzSceneManager;

    qzRenderQueue* RenderQueue = nullptr;
    size_t PlaceInQueue = 0, PlaceInScene = 0; // where they find it at once
    std::vector<qzControllerBinding> Bindings;
    std::vector<ShaderConstant> ShaderConstants;
    std::vector<qzAttachment*> Attachments;
};

// Entities lie anywhere in memory, and a walk over many of them would mostly wait for it. Called for each one, this
// fetches what the walk needs soon.
[[gnu::always_inline]] inline void FetchAhead(const std::vector<qzEntity*>& walk, size_t position)
{
    constexpr size_t far = 12, near = 6;
    if (position + far < walk.size())
    {
        Fetch(walk[position + far], 3);
        if (const qzEntity* entity = walk[position + near])
        {
            entity->FetchParts();
        }
    }
}
}
