#pragma once

#include "engine/scene/effect/EffectPlace.h"
#include "engine/scene/effect/qzRibbonTrail.h"
#include "engine/scene/qzModifierCtrl.h"

namespace QZ3D
{
struct EffectVertex;

// Shows a ribbon trail: the render controller of one entity, whose node stands at the origin of the world.
class qzRibbonTrailCtrl final : public qzModifierCtrl
{
public:
    // The trail is there as long as it is bound.
    explicit qzRibbonTrailCtrl(const qzRibbonTrail& trail) { Bind(trail); }
    // As if newly made.
    void Bind(const qzRibbonTrail& trail);
    // Nowhere: the band stands still.
    void SetPlace(const EffectPlace& place) { Place = place; }
    // The band begins anew where the edge is.
    void Clear() { Points.clear(); }

    qzCtrlType GetType() const override { return qzCtrlType::RibbonTrail; }
    bool SetIndex(uint32_t animation) override;
    void SetTime(uint32_t milliseconds) override;
    void Update(qzEntity& entity) override;
    void FillRenderOp(qzRenderOp& op, qzEntity& entity) override;

private:
    // Where the edge was, and how far it has gone from the point before.
    struct Point
    {
        glm::vec3 Position, Direction;
        float Length;
    };

    float GetLength() const { return Trail->SectionLength * float(Trail->SectionCount); }
    glm::vec3 GetOrigin(const glm::mat4& place) const { return TransformCoord(Trail->Origin, place); }
    size_t CountSections(const glm::mat4& place) const;
    void MoveTo(const glm::mat4& place);
    void Trim();
    glm::vec4 GetColour() const;
    void Write(EffectVertex* vertices, uint16_t* indices) const;

    const qzRibbonTrail* Trail;
    EffectPlace Place;
    std::vector<Point> Points;            // the oldest first
    glm::mat4 LastPlace = IdentityMatrix; // of the newest
    uint32_t Index;
    uint32_t Ticks;
};
}
