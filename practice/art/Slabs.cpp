/*
 * Lays flat stones on the ground as one mesh: a ring around the origin and steps along a path.
 * LayRing and LayStep just draw outlines; Lay turns an outline into a slab, and Add sets each
 * point on the ground and dims its light by the finished GroundShade. All draw from one random
 * sequence, so laying the ring first also shapes the steps.
 */
#include "practice/art/Slabs.h"

#include "practice/art/MeshBuilder.h"
#include "practice/art/Rocks.h"
#include "practice/land/Angles.h"
#include "practice/land/Random.h"

#include <numeric>

namespace
{
class SlabLayer
{
public:
    SlabLayer(const SlabPlan& plan, const Land& land, const GroundShade& shade)
        : Plan(plan), Ground(land), Shade(shade),
          Mesh(RockTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::CounterClockwise)
    {
    }

    void LayRing()
    {
        const int slabs = Plan.RingSlabs;
        constexpr float joint = 0.006f;
        for (int i = 0; i < slabs; ++i)
        {
            // Each end gives up a quarter of joint, so the gap between neighbours is half of it:
            // 0.003 of a turn.
            float from = TwoPi * (float(i) / float(slabs) + joint / 4),
                  to = TwoPi * (float(i + 1) / float(slabs) - joint / 4);
            float inner = Plan.RingInside + Scatter(0.03f), outer = Plan.RingOutside + Scatter(0.03f);
            Lay(std::array{GetDirection(to) * inner, GetDirection(to) * outer, GetDirection((from + to) / 2) * outer,
                           GetDirection(from) * outer, GetDirection(from) * inner});
        }
    }

    // One for each foot.
    void LaySteps()
    {
        // With a Size of 1.4 a step comes every 0.87 units, 0.38 to one side and the other in
        // turn.
        const float distance = 0.62f * Plan.Size;
        float side = 0.27f * Plan.Size;
        for (float along = 0; along < Plan.PathLength; along += distance, side = -side)
        {
            glm::vec2 middle = Plan.GetPointOfPath(along);
            // The path has to give a different point 0.1 further on, even past PathLength, or
            // there is no direction to normalise.
            glm::vec2 forward = glm::normalize(Plan.GetPointOfPath(along + 0.1f) - middle);
            middle += side * glm::vec2(forward.y, -forward.x) + 0.08f * Random.Direction();
            // Steps that would touch the ring or lie near the water are left out, but the side
            // still changes.
            if (glm::length(middle) > Plan.RingOutside + 0.45f && Ground.GetShore(middle) > 1.5f)
            {
                LayStep(middle);
            }
        }
    }

    const PracticeMesh& Get() const { return Mesh.Get(); }

private:
    void LayStep(const glm::vec2& middle)
    {
        std::array<glm::vec2, 7> outline;
        glm::vec2 size = Random.Within({0.30f, 0.26f}, {0.40f, 0.34f}) * Plan.Size;
        float turn = Scatter(0.5f);
        for (size_t i = 0; i < outline.size(); ++i)
        {
            // Minus, as Lay wants the corners clockwise. A corner strays at most a quarter of the
            // spacing, so two neighbours can't change places.
            float angle = turn - TwoPi * (float(i) + Scatter(0.25f)) / float(outline.size());
            outline[i] = middle + GetDirection(angle) * size;
        }
        Lay(outline);
    }

    // Clockwise, as seen from above. The upper edges are worn.
    void Lay(std::span<const glm::vec2> outline)
    {
        constexpr float height = 0.05f, worn = 0.035f;
        glm::vec2 middle = std::accumulate(outline.begin(), outline.end(), glm::vec2(0)) / float(outline.size());
        glm::vec3 tint = glm::vec3(1.0f, 0.95f, 0.85f) * Random.Between(0.86f, 1.06f);
        uint16_t first = uint16_t(Mesh.Get().Positions.size());
        for (const glm::vec2& corner : outline)
        {
            glm::vec2 out = glm::normalize(corner - middle);
            Add(corner - worn * out, height, tint, glm::vec3(0.3f * out.x, 1, 0.3f * out.y));
            Add(corner, -height, tint * 0.7f, glm::vec3(out.x, 0.3f, out.y));
        }
        for (uint16_t i = 0; i < outline.size(); ++i)
        {
            // Each corner has two points, the upper at even and the lower at odd offsets. With
            // five corners the last has upper = first + 8 and next = first, which closes the slab.
            uint16_t upper = uint16_t(first + 2 * i), next = uint16_t(first + 2 * ((i + 1) % outline.size()));
            Mesh.AddTriangle(first, upper, next); // nothing at the first corner itself
            Mesh.AddTriangle(upper, uint16_t(upper + 1), next);
            Mesh.AddTriangle(next, uint16_t(upper + 1), uint16_t(next + 1));
        }
    }

    void Add(const glm::vec2& place, float height, const glm::vec3& tint, const glm::vec3& normal)
    {
        // The shade is taken at the corners alone, so a shadow that falls between them does not
        // show on the slab.
        glm::vec3 light = Illuminate({tint, 1, 1}, glm::normalize(normal)) * Shade.GetLight(place);
        Mesh.Add({{place.x, Ground.GetHeight(place) + height, place.y}, place * 0.6f, light});
    }

    float Scatter(float reach) { return Random.Between(-reach, reach); }

    const SlabPlan& Plan;
    const Land& Ground;
    const GroundShade& Shade;
    PracticeRandom Random{400};
    MeshBuilder Mesh;
};
}

PracticeMesh LaySlabs(const SlabPlan& plan, const Land& land, const GroundShade& shade)
{
    SlabLayer layer(plan, land, shade);
    layer.LayRing();
    layer.LaySteps();
    // Returns a copy, as the layer ends here.
    return layer.Get();
}
