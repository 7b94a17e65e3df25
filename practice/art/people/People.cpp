#include "practice/art/people/People.h"

#include "practice/art/people/Roles.h"
#include "practice/Content.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/IdxFile.h"

#include <glm/common.hpp>
#include <string>

namespace
{
// A figure whose meshes and actions are made.
struct Finished
{
    std::vector<Joint> Joints;
    std::vector<FinishedPart> Parts;
    std::vector<Action> Actions;
};

// How much light comes to a point of the figure.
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
        open -= std::max(step - std::max(distance, 0.0f), 0.0f) * (0.26f / step);
    }
    float low = glm::smoothstep(0.0f, 1.1f, point.y); // the ground takes light from the legs
    return std::clamp(open, 0.0f, 1.0f) * (0.76f + 0.24f * low);
}

Finished Make(const Animal& figure, const std::vector<Part>& held)
{
    auto openness = [&](const glm::vec3& point, const glm::vec3& normal)
    { return MeasureOpenness(figure.Parts, point, normal); };
    Finished finished{figure.Joints, {}, figure.Actions};
    for (const std::vector<Part>* parts : {&figure.Parts, &held})
    {
        for (const Part& part : *parts)
        {
            finished.Parts.push_back(Finish(part, openness, figure.Mirror));
        }
    }
    return finished;
}

void WriteMesh(const std::filesystem::path& folder, const std::string& name, PracticeMesh mesh,
               const PracticeImage& texture, std::vector<PracticeMesh::Bone> bones)
{
    mesh.Bones = std::move(bones);
    WriteContent(folder / "Texture" / mesh.Textures[0], MakeDdsFile(texture, DdsFormat::Dxt1, false, 4));
    WriteContent(folder / "Mesh" / (name + ".msh"), MakeMeshFile(mesh));
}

// In one piece with its actions, as the game takes all but heroes.
void WriteWhole(const std::filesystem::path& folder, const std::string& name, Finished figure)
{
    const FinishedPart whole = Join(name, std::move(figure.Parts));
    WriteMesh(folder, name, whole.Mesh, whole.Texture, MakeBones(figure.Joints, figure.Actions, Acting::Idle));
    WriteContent(folder / (name + ".idx"), MakeIdxFile({.Parts = {{.Name = name, .Mesh = name + ".msh"}}}));
}
}

void WritePeople(const std::filesystem::path& folder)
{
    WriteWhole(folder / "Mod/Object/Normal", "monster_wolf_0001_00", Make(MakeWolf(), {}));
}
