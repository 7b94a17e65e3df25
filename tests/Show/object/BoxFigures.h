/*
 * Builds meshes, bones and whole figures out of boxes and writes them to the places where the game
 * looks for its models. MakeBox and MakeBall make the skin and MakeBones the movement; Write
 * stores a mesh together with the .idx file that names it. WriteMonster and WriteHero put these
 * together and return the description that a test passes to an object. Colours are plain, so tests
 * can count pixels to see which part is shown.
 */
#pragma once

#include "engine/math/Transform.h"
#include "Lib_Base/Inc/Format.h"
#include "practice/folder/Content.h"
#include "practice/formats/IdxFile.h"
#include "practice/formats/MeshFile.h"
#include "Show/object/HVObjectDesc.h"

#include <filesystem>

// Files of figures that are made of boxes, in the working folder.
namespace BoxFigures
{
constexpr uint32_t TicksPerSecond = 4800;

// A box that hangs on one bone. The mouse highlights it.
inline PracticeMesh MakeBox(const glm::vec3& low, const glm::vec3& high, uint32_t colour, uint8_t bone = 0)
{
    PracticeMesh mesh;
    for (int corner = 0; corner < 8; ++corner)
    {
        // The bits of the number choose the side: 1 for x, 2 for y, 4 for z. Corner 5 is at high
        // x, low y and high z.
        mesh.Positions.emplace_back(corner & 1 ? high.x : low.x, corner & 2 ? high.y : low.y,
                                    corner & 4 ? high.z : low.z);
    }
    mesh.Colours.assign(8, colour);
    // All are zero, as there is no picture, but a mesh without any coordinates is not seen.
    mesh.TextureCoordinates.resize(8);
    // The first bone has the full weight, so the box moves with it as a whole.
    mesh.Weights.assign(8, {255, 0, 0, 0});
    mesh.BoneIndices.assign(8, {bone, 0, 0, 0});
    mesh.Indices = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                    2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5};
    mesh.Subsets = {{.BlendMode = PracticeMesh::Blend::AlphaTest,
                     .CullMode = PracticeMesh::Cull::None,
                     .Texture = PracticeMesh::Subset::NoTexture}};
    return mesh;
}

// The same as a ball, of many triangles.
inline PracticeMesh MakeBall(const glm::vec3& low, const glm::vec3& high, uint32_t colour, uint8_t bone = 0,
                             uint16_t rings = 24)
{
    // Rings times columns has to stay below 65536, or the 16-bit counter would never pass the end.
    // 2000 rings give 64000, which fits; 2048 would not.
    constexpr uint16_t columns = 32;
    PracticeMesh mesh = MakeBox(low, high, colour, bone);
    mesh.Positions.clear();
    mesh.Indices.clear();
    // The last turn adds a single point after the full rings, the lowest one, at up = pi. 24 rings
    // make 24 * 32 + 1 = 769 points.
    for (uint16_t i = 0; i <= rings * columns; ++i)
    {
        const float up = float(i / columns) * 2 * QZ3D::HalfPi / rings,
                    round = float(i % columns) * 4 * QZ3D::HalfPi / columns;
        const glm::vec3 way(std::sin(up) * std::cos(round), std::cos(up), std::sin(up) * std::sin(round));
        // The ball is stretched to fill the box, so both have the same bounds.
        mesh.Positions.push_back((low + high) / 2.0f + way * (high - low) / 2.0f);
        if (i < (rings - 1) * columns)
        {
            // The last column is joined to the first of its own ring: 63 is followed by 32.
            const auto next = uint16_t(i % columns == columns - 1 ? i + 1 - columns : i + 1);
            // The plus signs turn the 16-bit numbers into int, as the values in such a list must
            // have one type.
            for (int corner : {+i, +next, i + columns, +next, next + columns, i + columns})
            {
                mesh.Indices.push_back(uint16_t(corner));
            }
        }
    }
    // The lists from the box have 8 entries and must be as long as the new positions.
    mesh.Colours.assign(mesh.Positions.size(), colour);
    mesh.TextureCoordinates.resize(mesh.Positions.size());
    mesh.Weights.assign(mesh.Positions.size(), {255, 0, 0, 0});
    mesh.BoneIndices.assign(mesh.Positions.size(), {bone, 0, 0, 0});
    return mesh;
}

// Bones that all go the same way in an action and back; each action has its way and its length in milliseconds.
struct Action
{
    uint32_t Length;
    glm::vec3 Way;
};
inline std::vector<PracticeMesh::Bone> MakeBones(uint32_t count, const std::vector<Action>& actions)
{
    PracticeMesh::Bone bone;
    for (const auto& [length, way] : actions)
    {
        const auto first = uint32_t(bone.KeyTimes.size());
        // First and last key of the action, both included. The second action has the keys 3 to 5.
        bone.Tracks.push_back({first, first + 2});
        for (uint32_t key = 0; key < 3; ++key)
        {
            // Start, middle and end: 100 milliseconds are 480 ticks, so the keys are at 0, 240 and
            // 480. Multiplying first keeps short lengths from being rounded to nothing.
            bone.KeyTimes.push_back(length * TicksPerSecond / 1000 * key / 2);
            bone.KeyMatrices.push_back(QZ3D::ComposeMatrix({.Translation = key == 1 ? way : glm::vec3(0)}));
        }
    }
    // Without actions the bones have no tracks at all, as in the files of the single parts.
    return std::vector(count, bone);
}

// A model of one mesh, as "NAME.idx".
inline void Write(const std::filesystem::path& folder, const std::string& name, const PracticeMesh& mesh)
{
    WriteContent(folder / "Mesh" / (name + ".msh"), MakeMeshFile(mesh));
    WriteContent(folder / (name + ".idx"), MakeIdxFile({.Parts = {{.Name = name, .Mesh = name + ".msh"}}}));
}

inline HVObjectDesc MakeMonster(std::string_view file)
{
    HVObjectDesc look;
    look.Kind = HVObjectDesc::NormalModel;
    look.ModelFile = file;
    return look;
}

// A monster that is a box, and its description.
inline HVObjectDesc WriteMonster(const std::string& name, const PracticeMesh& box)
{
    Write("Mod/Object/Normal", name, box);
    return MakeMonster(name + ".idx");
}

// What a hero wears and holds. Each part hangs on a bone of its own.
struct HeroPart
{
    AvatarPart Part;
    const char* Name;
    glm::vec3 Low, High;
    uint32_t Colour;
};
// Tests pick entries by their index, such as 1 for the body, 3 for the head and 5 for the weapon,
// so new parts belong at the end. The two shoulders share a part, a bone and a colour.
constexpr HeroPart HeroParts[] = {
    {AvatarPart::Boots, "shoes", {-0.4f, 0, -0.2f}, {0.4f, 0.9f, 0.2f}, 0xFF303030},
    {AvatarPart::Body, "body", {-0.4f, 0.9f, -0.2f}, {0.4f, 1.8f, 0.2f}, 0xFFC00000},
    {AvatarPart::Gloves, "gloves", {-0.7f, 1.2f, -0.15f}, {0.7f, 1.4f, 0.15f}, 0xFFE0C080},
    {AvatarPart::Head, "head", {-0.25f, 1.8f, -0.25f}, {0.25f, 2.3f, 0.25f}, 0xFFFF8000},
    {AvatarPart::Top, "cap", {-0.3f, 2.3f, -0.3f}, {0.3f, 2.5f, 0.3f}, 0xFF0000C0},
    {AvatarPart::RightHold, "weapones", {-0.2f, 0, -1.2f}, {0.2f, 0.4f, 0.1f}, 0xFF00FFFF},
    {AvatarPart::Shoulder, "shoulderr", {-0.2f, 0, -0.2f}, {0, 0.2f, 0.2f}, 0xFFC0C000},
    {AvatarPart::Shoulder, "shoulderl", {0, 0, -0.2f}, {0.2f, 0.2f, 0.2f}, 0xFFC0C000},
};

constexpr uint32_t OtherColour = 0xFFFF00FF; // of all parts with another id than 1

// A hero of kind and sub-kind 1 whose parts have that id, and his description.
inline HVObjectDesc WriteHero(uint16_t id, uint32_t boneCount, const std::vector<Action>& actions)
{
    const std::filesystem::path folder = "Mod/Object/Avatar";
    HVObjectDesc look;
    look.Kind = look.SubKind = 1;
    for (const HeroPart& part : HeroParts)
    {
        // The number of the part is also that of its bone, so boneCount has to be greater than the
        // highest one in use.
        PracticeMesh mesh = MakeBox(part.Low, part.High, id == 1 ? part.Colour : OtherColour, uint8_t(part.Part));
        mesh.Bones = MakeBones(boneCount, {});
        Write(folder, Format("01_01_%04u_%s_00", id, part.Name), mesh);
        look[part.Part].Id = id;
    }
    PracticeMesh animations;
    animations.Bones = MakeBones(boneCount, actions);
    // Each call writes this file anew, whatever the id, so the actions of the last call hold for
    // all heroes.
    WriteContent(folder / "Animation/01_01.ani", MakeMeshFile(animations));
    return look;
}
}
