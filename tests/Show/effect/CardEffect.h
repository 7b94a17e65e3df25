#pragma once

#include "practice/folder/Content.h"
#include "practice/formats/EffFile.h"
#include "practice/formats/MeshFile.h"

// Writes an effect into the working folder: "Card.msh", a white square that looks at the camera. Its texture may move
// past it again and again.
inline void WriteCardEffect(const std::string& name, const std::vector<PracticeAnimation::Frame>& frames,
                            uint32_t scrollTime = 0)
{
    PracticeMesh card;
    card.Positions = {{-1, 1, 0}, {1, 1, 0}, {-1, -1, 0}, {1, -1, 0}};
    card.TextureCoordinates.resize(4);
    card.Indices = {0, 1, 2, 1, 3, 2};
    card.Subsets = {{.CullMode = PracticeMesh::Cull::None, .Texture = PracticeMesh::Subset::NoTexture}};
    if (scrollTime != 0)
    {
        card.Subsets[0].Moves = PracticeMesh::Animation::Scroll;
        card.Subsets[0].AnimationX = 1;
        card.Subsets[0].Duration = scrollTime;
    }
    WriteContent("Mod/Effect/Mesh/Card.msh", MakeMeshFile(card));
    WriteContent("Mod/Effect/" + name, MakeEffFile({{{.Mesh = "Card.msh", .Frames = frames}}}));
}
