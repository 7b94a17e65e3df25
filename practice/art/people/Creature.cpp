/*
 * Turns a creature into one mesh, one texture and an index that names the mesh. Parts are meshed
 * and painted singly, then joined, and the joined mesh gets bones and actions before it is
 * written. Shade is baked in by MeasureOpenness, which asks for the distance to Parts; what is in
 * Held receives that shade but casts none.
 */
#include "practice/art/people/Creature.h"

#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/IdxFile.h"

#include <glm/common.hpp>

float MeasureOpenness(const std::vector<Part>& parts, const glm::vec3& point, const glm::vec3& normal)
{
    float open = 1;
    for (float step : {0.08f, 0.18f, 0.32f})
    {
        float distance = step;
        for (const Part& part : parts)
        {
            distance = std::min(distance, part.GetDistance(point + normal * step));
        }
        // A free probe costs nothing and a covered one 0.26, so three covered ones leave 0.22.
        // With 0.09 of room at 0.18, the loss is 0.13.
        open -= std::max(step - std::max(distance, 0.0f), 0.0f) * (0.26f / step);
    }
    float low = glm::smoothstep(0.0f, 1.1f, point.y); // the ground takes light from the legs
    return std::clamp(open, 0.0f, 1.0f) * (0.76f + 0.24f * low);
}

void WriteCreature(const std::filesystem::path& folder, const std::string& name, const Creature& creature)
{
    auto openness = [&](const glm::vec3& point, const glm::vec3& normal)
    { return MeasureOpenness(creature.Parts, point, normal); };
    std::vector<FinishedPart> parts;
    for (const std::vector<Part>* list : {&creature.Parts, &creature.Held})
    {
        for (const Part& part : *list)
        {
            parts.push_back({MakeMesh(part, openness, creature.Mirror), PaintTexture(part)});
        }
    }
    FinishedPart whole = Join(name, std::move(parts));
    whole.Mesh.Bones = MakeBones(creature.Joints, creature.Actions);
    WriteContent(folder / "Texture" / (name + ".dds"), MakeDdsFile(whole.Texture, DdsFormat::Dxt1, false, 4));
    WriteContent(folder / "Mesh" / (name + ".msh"), MakeMeshFile(whole.Mesh));
    WriteContent(folder / (name + ".idx"), MakeIdxFile({.Parts = {{.Name = name, .Mesh = name + ".msh"}}}));
}
