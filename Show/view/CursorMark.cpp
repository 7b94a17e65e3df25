/*
 * Loads the model of a mark on the ground, keeps one instance of it in the effect queue, and
 * moves, tilts, shows or hides that.
 */
#include "Show/view/CursorMark.h"

#include "core/config/ClientConfig.h"

using namespace QZ3D;

constexpr char ModelFile[] = "shubiao_aa.msh";
constexpr uint32_t VertexCapacity = 1000, IndexCapacity = 2000;

CursorMark::CursorMark(const ModelStage& stage, gfxMesh* particleMesh)
    : Mesh(MakeModelFormat(), VertexCapacity, IndexCapacity)
{
    const std::string folder = ClientConfig::Instance().GetPublicModPath();
    std::optional<MeshFile> file = ReadMeshFile(folder + ModelFile);
    // If the file cannot be read or no model comes of it, Instance stays empty and the later calls
    // do nothing.
    Model = file ? GameModel::Create(*file, folder, Mesh, 0, particleMesh) : nullptr;
    if (Model)
    {
        Instance.emplace(*Model, stage, stage.EffectQueue);
        Instance->SetVisible(false);
    }
}

void CursorMark::SetFogColour(D3DCOLOR colour)
{
    if (Model)
    {
        Model->SetFogColour(colour);
    }
}

void CursorMark::ShowCursorMark(bool shown)
{
    if (Instance)
    {
        Instance->SetVisible(shown);
    }
}

// Leans with the ground: of a level mark, a slope would hide one half.
void CursorMark::PlaceCursorMark(const glm::vec3& position, const TerrainGround& ground)
{
    if (!Instance)
    {
        return;
    }
    constexpr float reach = 0.6f; // from its middle
    auto getHeight = [&](float x, float z) { return ground.GetHeight(position.x + x, position.z + z); };
    // The slope between opposite points gives the normal: where the ground rises by 0.6 from -x to
    // +x, it is (-0.6, 1.2, 0) and leans towards -x.
    const glm::vec3 up(getHeight(-reach, 0) - getHeight(reach, 0), 2 * reach,
                       getHeight(0, -reach) - getHeight(0, reach));
    Instance->GetNode().SetPosition(position);
    Instance->GetNode().SetRotation(glm::quat(AxisY, Normalize(up)));
}
