/*
 * Makes a textured box out of nothing but a size and a colour, writes its model, mesh and texture
 * files into the game folder and returns the description that names the model file. The files
 * refer to each other by name, so they share one base name.
 */
#pragma once

#include "practice/formats/DdsFile.h"
#include "practice/formats/IdxFile.h"
#include "practice/formats/MeshFile.h"
#include "Show/object/HVObjectDesc.h"
#include "tests/GameFolder.h"

// A figure without bones, from its feet up: a box of that size and one colour.
inline HVObjectDesc WriteBoxFigure(const GameFolder& folder, const std::string& name, const glm::vec3& size,
                                   const glm::vec4& colour)
{
    PracticeMesh box;
    for (uint32_t corner = 0; corner < 8; ++corner)
    {
        // The bits of the corner number choose x, y and z. Corner 5 of a box of 2 by 4 by 2 is (1,
        // 0, 1) * size - (1, 0, 1) = (1, 0, 1).
        box.Positions.push_back(glm::vec3(corner & 1, corner >> 1 & 1, corner >> 2) * size -
                                glm::vec3(size.x / 2, 0, size.z / 2));
    }
    box.TextureCoordinates.resize(8);
    for (std::array<uint16_t, 4> side :
         {std::array<uint16_t, 4>{0, 1, 2, 3}, {4, 5, 6, 7}, {0, 1, 4, 5}, {2, 3, 6, 7}, {0, 2, 4, 6}, {1, 3, 5, 7}})
    {
        box.Indices.insert(box.Indices.end(), {side[0], side[1], side[2], side[1], side[3], side[2]});
    }
    box.Textures = {name + ".dds"};
    // Opposite sides list their corners in the same order, so one of them faces inwards; with
    // culling it would vanish.
    box.Subsets = {{.BlendMode = PracticeMesh::Blend::AlphaTest, .CullMode = PracticeMesh::Cull::None}};
    PracticeModel model;
    model.Parts = {{.Name = name, .Mesh = name + ".msh"}};

    const std::filesystem::path files = "Mod/Object/Normal";
    folder.Write(files / (name + ".idx"), MakeIdxFile(model));
    folder.Write(files / "Mesh" / (name + ".msh"), MakeMeshFile(box));
    folder.Write(files / "Texture" / (name + ".dds"), MakeDdsFile(PracticeImage(16, 16, colour), DdsFormat::Dxt1));
    HVObjectDesc look;
    look.Kind = HVObjectDesc::NormalModel;
    look.ModelFile = name + ".idx";
    return look;
}
