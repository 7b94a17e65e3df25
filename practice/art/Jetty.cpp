/*
 * Assembles two wooden meshes from boxes, tubes and, for the hull, one bent sheet. Each builder
 * fills a MeshBuilder of its own and returns what Get yields. The hull's vertices and the rims
 * along its edges both come from GetHullPoint, so a change to that curve moves them together.
 */
#include "practice/art/Jetty.h"

#include "practice/art/Gate.h"
#include "practice/land/Angles.h"
#include "practice/land/Random.h"

PracticeMesh BuildJetty()
{
    constexpr float length = 6, halfWidth = 0.6f, deck = 0.12f;
    constexpr int planks = 20;
    constexpr MeshBuilder::Paint shaded{glm::vec3(0.8f), 0.7f, 0.6f};
    MeshBuilder mesh(GateTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::CounterClockwise);
    PracticeRandom random(500);
    for (int i = 0; i < planks; ++i)
    {
        // Planks start 6 / 20 = 0.3 apart and end 0.03 early, which leaves a gap after each.
        float from = length * float(i) / planks, to = from + length / planks - 0.03f;
        float left = -halfWidth - random.Between(0, 0.08f), right = halfWidth + random.Between(0, 0.08f);
        mesh.AddBox({{left, deck - 0.06f, from}, {right, deck, to}}, WeatheredWood,
                    {glm::vec3(random.Between(0.8f, 1.05f)), 1, 1});
    }
    for (float along = 0.4f; along < length; along += 1.7f)
    {
        for (float side : {-halfWidth, halfWidth})
        {
            // The last joint lies only 0.01 higher but narrows from 0.07 to 0.01, which all but
            // closes the top of the post.
            std::array joints = {MeshBuilder::Joint{{side, -1.5f, along}, 0.08f, shaded},
                                 MeshBuilder::Joint{{side, deck + 0.32f, along}, 0.07f, shaded},
                                 MeshBuilder::Joint{{side, deck + 0.33f, along}, 0.01f, {}}};
            mesh.AddTube(joints, 8, WeatheredWood, 4);
        }
    }
    return mesh.Get();
}

namespace
{
// Along from stern to bow, around from one edge over the keel to the other; both from -1 to 1.
glm::vec3 GetHullPoint(float along, float around)
{
    // With 0.92 the root stays above 0: at both ends the half width is 0.48 * sqrt(0.08), about
    // 0.14, instead of a point.
    float width = 0.48f * std::sqrt(1 - 0.92f * along * along), bow = along * along * along * along;
    glm::vec2 rib = GetDirection(around * TwoPi / 4);
    return {rib.y * width, 0.30f + 0.14f * bow - 0.42f * rib.x * (1 - 0.6f * bow), along * 1.35f};
}
}

PracticeMesh BuildBoat()
{
    constexpr uint32_t ribs = 10, planks = 6;
    MeshBuilder mesh(GateTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::None);
    for (uint32_t i = 0; i < (ribs + 1) * (planks + 1); ++i)
    {
        // Seven vertices per rib: i = 45 is rib 6, plank 3, so along is 0.6 and around 0.5.
        // AddSheet counts from vertex 0, so these have to be the first in the mesh.
        float along = float(i / (planks + 1)) / ribs, around = float(i % (planks + 1)) / planks;
        glm::vec3 position = GetHullPoint(along * 2 - 1, around * 2 - 1);
        float open = glm::smoothstep(-0.15f, 0.4f, position.y);
        mesh.Add({position, WeatheredWood.At(around, along),
                  Illuminate({glm::vec3(0.95f), 0.4f + 0.6f * open, open}, {0, 1, 0})});
    }
    mesh.AddSheet(0, ribs, planks);
    for (float side : {-1.0f, 1.0f})
    {
        std::array<MeshBuilder::Joint, ribs + 1> edge;
        for (size_t i = 0; i < edge.size(); ++i)
        {
            edge[i] = {GetHullPoint(float(i) / ribs * 2 - 1, side), 0.035f, {glm::vec3(1.15f), 1, 1}};
        }
        mesh.AddTube(edge, 6, WeatheredWood, 4);
    }
    for (float along : {-0.55f, 0.35f})
    {
        mesh.AddBox({{-0.42f, 0.16f, along - 0.11f}, {0.42f, 0.20f, along + 0.11f}}, WeatheredWood, {});
    }
    return mesh.Get();
}
