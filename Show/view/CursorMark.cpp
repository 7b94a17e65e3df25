#include "Show/view/CursorMark.h"

#include "core/config/ClientConfig.h"

constexpr char ModelFile[] = "shubiao_aa.msh";
constexpr uint32_t VertexCapacity = 1000, IndexCapacity = 2000;

CursorMark::CursorMark(const ModelStage& stage, QZ3D::gfxMesh* particleMesh)
    : Mesh(MakeModelFormat(), VertexCapacity, IndexCapacity)
{
    const std::string folder = ClientConfig::Instance().GetPublicModPath();
    std::optional<MeshFile> file = ReadMeshFile(folder + ModelFile);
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
        for (QZ3D::gfxPass& pass : Model->Material.Techniques.front().Passes)
        {
            pass.State.FogColour = colour;
        }
    }
}

void CursorMark::ShowCursorMark(bool shown)
{
    if (Instance)
    {
        Instance->SetVisible(shown);
    }
}

void CursorMark::PlaceCursorMark(const glm::vec3& position)
{
    if (Instance)
    {
        Instance->GetNode().SetPosition(position);
    }
}
