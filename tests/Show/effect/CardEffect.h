#pragma once

#include "practice/Content.h"
#include "practice/formats/EffFile.h"
#include "practice/formats/MeshFile.h"

// Writes an effect into the working folder: "Card.msh", a white square that looks at the camera.
inline void WriteCardEffect(const std::string& name, const std::vector<PracticeAnimation::Frame>& frames)
{
    PracticeMesh card;
    card.Positions = {{-1, 1, 0}, {1, 1, 0}, {-1, -1, 0}, {1, -1, 0}};
    card.TextureCoordinates.resize(4);
    card.Indices = {0, 1, 2, 1, 3, 2};
    card.Subsets = {{.CullMode = PracticeMesh::Cull::None, .Texture = PracticeMesh::Subset::NoTexture}};
    WriteContent("Mod/Effect/Mesh/Card.msh", MakeMeshFile(card));
    WriteContent("Mod/Effect/" + name, MakeEffFile({{{.Mesh = "Card.msh", .Frames = frames}}}));
}
