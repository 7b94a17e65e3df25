#include "practice/art/people/Heroes.h"

#include "practice/art/people/Creature.h"
#include "practice/art/people/Hair.h"
#include "practice/art/people/Outfit.h"
#include "practice/art/people/Slots.h"
#include "practice/Content.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/IdxFile.h"

#include <cstdio>
#include <glm/ext/matrix_transform.hpp>

namespace
{
constexpr uint32_t Models = 4, Works = 4;
bool IsWoman(uint32_t model)
{
    return model % 2 == 0;
}

struct Work
{
    const char* Name;
    Outfit (*Dress)(const Body& body);
    Build Man;
    float WomanChest, WomanWaist, Bust;
    Carry Stance;
    uint32_t HairMan, HairWoman; // their styles
    uint32_t DyeMan, DyeWoman;
};
const std::array<Work, Works> AllWork{{
    {"Warrior",
     DressWarrior,
     {.Shoulders = 0.298f, .Hips = 0.132f, .Stretch = 1.03f, .Chest = 0.280f, .Waist = 0.150f},
     0.245f,
     0.132f,
     0.098f,
     {Carry::Slashes, {0.34f, -0.86f, 0.16f}, {0.30f, -0.86f, 0.12f}, {0.30f, -0.42f, 0.85f}, {}, 0.5f, 1},
     1,
     2,
     1,
     2},
    {"Bowman",
     DressBowman,
     {.Shoulders = 0.252f, .Hips = 0.120f, .Chest = 0.232f, .Waist = 0.138f},
     0.208f,
     0.124f,
     0.078f,
     {Carry::Shoots, {0.26f, -0.90f, 0.10f}, {0.42f, -0.74f, 0.34f}, {}, {0.10f, 0.90f, 0.42f}, 1, 0.4f},
     6,
     6,
     3,
     3},
    {"Mage",
     DressMage,
     {.Shoulders = 0.234f, .Hips = 0.112f, .Stretch = 0.96f, .Chest = 0.222f, .Waist = 0.142f},
     0.200f,
     0.130f,
     0.078f,
     {Carry::Casts, {0.42f, -0.62f, 0.42f}, {0.28f, -0.80f, 0.28f}, {0.04f, 1, 0.06f}, {}, 0.25f, 0.8f},
     3,
     1,
     5,
     7},
    {"Poet",
     DressPoet,
     {.Shoulders = 0.246f, .Hips = 0.120f, .Stretch = 0.98f, .Chest = 0.226f, .Waist = 0.140f},
     0.205f,
     0.126f,
     0.080f,
     {Carry::Casts, {0.40f, -0.62f, 0.42f}, {0.24f, -0.72f, 0.30f}, {0.06f, 1, 0.05f}, {}, 0.25f, 0.8f},
     5,
     5,
     1,
     1},
}};

constexpr std::array<glm::vec3, 9> Dyes{{{0.19f, 0.15f, 0.16f},
                                         {0.40f, 0.25f, 0.17f},
                                         {0.64f, 0.32f, 0.17f},
                                         {0.95f, 0.75f, 0.43f},
                                         {0.86f, 0.88f, 0.96f},
                                         {0.80f, 0.26f, 0.22f},
                                         {0.95f, 0.86f, 1.00f},
                                         {0.30f, 0.44f, 0.62f},
                                         {0.36f, 0.56f, 0.42f}}};

const std::array<Face, 6> MenFaces{{
    {{0.93f, 0.72f, 0.58f}, {0.34f, 0.24f, 0.17f}, {0.20f, 0.13f, 0.10f}, {0.76f, 0.42f, 0.35f}, false, 0.16f},
    {{0.88f, 0.65f, 0.50f}, {0.36f, 0.24f, 0.16f}, {0.20f, 0.13f, 0.10f}, {0.74f, 0.38f, 0.33f}, false, 0.32f},
    {{0.95f, 0.78f, 0.66f}, {0.24f, 0.42f, 0.46f}, {0.24f, 0.18f, 0.17f}, {0.78f, 0.45f, 0.40f}, false, 0.02f},
    {{0.94f, 0.75f, 0.61f}, {0.32f, 0.48f, 0.24f}, {0.38f, 0.19f, 0.11f}, {0.76f, 0.42f, 0.35f}, false, 0.10f},
    {{0.72f, 0.49f, 0.36f}, {0.24f, 0.17f, 0.13f}, {0.13f, 0.09f, 0.08f}, {0.58f, 0.31f, 0.27f}, false, 0.22f},
    {{0.97f, 0.81f, 0.71f}, {0.38f, 0.42f, 0.66f}, {0.46f, 0.42f, 0.44f}, {0.80f, 0.48f, 0.44f}, false, -0.08f},
}};
const std::array<Face, 6> WomenFaces{{
    {{0.96f, 0.78f, 0.66f}, {0.40f, 0.28f, 0.18f}, {0.30f, 0.19f, 0.15f}, {0.82f, 0.38f, 0.36f}, true, 0.06f},
    {{0.93f, 0.72f, 0.58f}, {0.28f, 0.50f, 0.30f}, {0.36f, 0.20f, 0.13f}, {0.80f, 0.38f, 0.34f}, true, 0.18f},
    {{0.97f, 0.80f, 0.70f}, {0.42f, 0.40f, 0.80f}, {0.42f, 0.34f, 0.48f}, {0.84f, 0.42f, 0.45f}, true, 0.06f},
    {{0.98f, 0.83f, 0.74f}, {0.26f, 0.50f, 0.60f}, {0.26f, 0.20f, 0.20f}, {0.88f, 0.42f, 0.44f}, true, -0.06f},
    {{0.74f, 0.51f, 0.38f}, {0.30f, 0.20f, 0.14f}, {0.15f, 0.10f, 0.09f}, {0.66f, 0.30f, 0.29f}, true, 0.10f},
    {{0.95f, 0.75f, 0.64f}, {0.62f, 0.40f, 0.20f}, {0.50f, 0.28f, 0.18f}, {0.82f, 0.40f, 0.38f}, true, 0.0f},
}};

float SeeAll(const glm::vec3&, const glm::vec3&)
{
    return 1;
}

class Writer
{
public:
    explicit Writer(const std::filesystem::path& folder) : Folder(folder) {}

    void WritePart(const Part& part, const PracticeMesh& mesh) const
    {
        WriteTexture(part);
        WriteMesh(part.Name, mesh);
    }
    void WriteTexture(const Part& part) const
    {
        WriteContent(Folder / "Texture" / (part.Name + ".dds"),
                     MakeDdsFile(PaintTexture(part), DdsFormat::Dxt1, false, 4));
    }
    void WriteMesh(const std::string& name, PracticeMesh mesh) const
    {
        // It only counts them: how they stand and move is in the file of actions.
        mesh.Bones.resize(mesh.Weights.empty() ? 0 : size_t(Bone::Count));
        WriteContent(Folder / "Mesh" / (name + ".msh"), MakeMeshFile(mesh));
    }
    // `use` is the word of the game for that part.
    void WriteModel(uint32_t model, uint32_t work, uint32_t id, const char* use, uint32_t level,
                    const std::string& mesh) const
    {
        char name[64];
        snprintf(name, sizeof(name), "%02u_%02u_%04u_%s_%02u.idx", model, work, id, use, level);
        WriteContent(Folder / name, MakeIdxFile({.Parts = {{.Name = mesh, .Mesh = mesh + ".msh"}}}));
    }

private:
    std::filesystem::path Folder;
};

// A thing that hangs on a bone as a whole.
PracticeMesh MakeThing(const Part& part)
{
    PracticeMesh mesh = MakeMesh(part, SeeAll, MirrorBone);
    mesh.Weights.clear();
    mesh.BoneIndices.clear();
    return mesh;
}

PracticeMesh Mirror(PracticeMesh mesh)
{
    for (glm::vec3& position : mesh.Positions)
    {
        position.x = -position.x;
    }
    std::ranges::reverse(mesh.Indices);
    return mesh;
}

Build MakeBuild(const Work& work, bool woman)
{
    Build build = work.Man;
    if (woman)
    {
        build.Chest = work.WomanChest;
        build.Waist = work.WomanWaist;
        build.Bust = work.Bust;
    }
    return build;
}

void WriteOutfits(const Writer& writer, uint32_t number)
{
    const Work& work = AllWork[number - 1];
    for (bool woman : {false, true})
    {
        Outfit outfit = work.Dress(Body(MakeBuild(work, woman)));
        const std::vector<Part> worn{outfit.Clothes, outfit.Gloves, outfit.Shoes};
        auto openness = [&](const glm::vec3& point, const glm::vec3& normal)
        { return MeasureOpenness(worn, point, normal); };
        outfit.Clothes.Name += woman ? "Woman" : "Man";
        writer.WritePart(outfit.Clothes, MakeMesh(outfit.Clothes, openness, MirrorBone));
        for (uint32_t model : {woman ? 2u : 1u, woman ? 4u : 3u})
        {
            writer.WriteModel(model, number, 0, "body", 0, outfit.Clothes.Name);
            writer.WriteModel(model, number, 0, "gloves", 0, outfit.Gloves.Name);
            writer.WriteModel(model, number, 0, "shoes", 0, outfit.Shoes.Name);
            if (outfit.Shoulder)
            {
                writer.WriteModel(model, number, 1, "shoulderl", 0, outfit.Shoulder->Name + "L");
                writer.WriteModel(model, number, 1, "shoulderr", 0, outfit.Shoulder->Name + "R");
            }
        }
        if (outfit.Back)
        {
            writer.WriteModel(woman ? 2 : 1, 1, 1, "back", number, outfit.Back->Name);
        }
        if (woman)
        {
            continue; // the rest is the same
        }
        for (const Part& part : {outfit.Gloves, outfit.Shoes})
        {
            writer.WritePart(part, MakeMesh(part, openness, MirrorBone));
        }
        writer.WritePart(outfit.Weapon, MakeThing(outfit.Weapon));
        writer.WriteModel(1, number, 1, "weapones", 0, outfit.Weapon.Name);
        if (outfit.Shield)
        {
            writer.WritePart(*outfit.Shield, MakeThing(*outfit.Shield));
            writer.WriteModel(1, number, 1, "shield", 0, outfit.Shield->Name);
        }
        if (outfit.Back)
        {
            writer.WritePart(*outfit.Back, MakeThing(*outfit.Back));
        }
        if (outfit.Shoulder)
        {
            PracticeMesh left = MakeThing(*outfit.Shoulder);
            writer.WriteTexture(*outfit.Shoulder);
            writer.WriteMesh(outfit.Shoulder->Name + "L", left);
            writer.WriteMesh(outfit.Shoulder->Name + "R", Mirror(left));
        }
    }
}

std::string GetHeadName(bool woman, uint32_t face)
{
    return (woman ? "HeadWoman" : "HeadMan") + std::to_string(face);
}

void WriteHead(const Writer& writer, bool woman, uint32_t face)
{
    Part head = MakeHead(GetHeadName(woman, face), (woman ? WomenFaces : MenFaces)[face - 1]);
    writer.WritePart(head, MakeMesh(head, SeeAll, MirrorBone));
}

void WriteHair(const Writer& writer, bool woman, uint32_t style)
{
    const Part hair = MakeHeroHair(woman, style);
    const PracticeMesh mesh = MakeMesh(hair, SeeAll, MirrorBone);
    writer.WriteTexture(hair);
    for (uint32_t dye = 1; dye <= Dyes.size(); ++dye)
    {
        writer.WriteMesh(hair.Name + std::to_string(dye), Dye(mesh, hair, Dyes[dye - 1]));
    }
}

void WriteLooks(const Writer& writer, uint32_t model, uint32_t number)
{
    const Work& work = AllWork[number - 1];
    const bool woman = IsWoman(model);
    std::array<std::string, HairStyles> names;
    for (uint32_t style = 1; style <= HairStyles; ++style)
    {
        names[style - 1] = MakeHeroHair(woman, style).Name;
        for (uint32_t dye = 1; dye <= Dyes.size(); ++dye)
        {
            writer.WriteModel(model, number, style * 100 + dye, "cap", 0, names[style - 1] + std::to_string(dye));
        }
    }
    writer.WriteModel(model, number, 0, "cap", 0,
                      names[(woman ? work.HairWoman : work.HairMan) - 1] +
                          std::to_string(woman ? work.DyeWoman : work.DyeMan));
    for (uint32_t face = 0; face <= MenFaces.size(); ++face)
    {
        writer.WriteModel(model, number, face, "head", 0, GetHeadName(woman, face == 0 ? number : face));
    }
}

// How somebody moves, with the places where things hang.
void WriteActions(const std::filesystem::path& folder, bool woman, uint32_t number)
{
    const Work& work = AllWork[number - 1];
    Body body(MakeBuild(work, woman));
    const bool shoots = work.Stance.Use == Carry::Shoots;
    const glm::vec3 back(0, 1.62f, body.GetBuild().Chest * 0.69f);
    for (const Slot& slot : GetSlots(woman ? 2 : 1, number))
    {
        switch (slot.Use)
        {
        case Slot::Back: body.SetJoint(slot.Bone, Bone::Chest, back); break;
        case Slot::ShoulderL: body.SetJoint(slot.Bone, Bone::ArmL, body.Get(Bone::ArmL)); break;
        case Slot::ShoulderR: body.SetJoint(slot.Bone, Bone::ArmR, body.Get(Bone::ArmR)); break;
        case Slot::Weapon:
            body.SetJoint(slot.Bone, shoots ? Bone::HandL : Bone::HandR, body.GetGrip(shoots ? 1 : -1));
            break;
        case Slot::Shield: body.SetJoint(slot.Bone, Bone::HandL, body.GetGrip());
        }
    }
    PracticeMesh moves;
    moves.Bones = MakeBones(body.GetJoints(), Acting::MakeActions(body, work.Stance), Acting::Idle);
    // Giants and elves are the same people in another size, with other heads.
    for (uint32_t model : {woman ? 2u : 1u, woman ? 4u : 3u})
    {
        PracticeMesh own = moves;
        const float size = model == 3   ? 1.28f
                           : model == 4 ? 0.68f
                                        : 1,
                    head = model == 3   ? 0.87f
                           : model == 4 ? 1.24f
                                        : 1;
        for (glm::mat4& key : own.Bones[Bone::Hips].KeyMatrices)
        {
            key = glm::scale(glm::mat4(1), glm::vec3(size)) * key;
        }
        for (glm::mat4& key : own.Bones[Bone::Head].KeyMatrices)
        {
            key = glm::scale(key, glm::vec3(head));
        }
        for (const Slot& slot : GetSlots(model, number))
        {
            own.Bones[slot.Bone].Bind = glm::translate(glm::mat4(1), -slot.Offset);
        }
        char name[16];
        snprintf(name, sizeof(name), "%02u_%02u.ani", model, number);
        WriteContent(folder / "Animation" / name, MakeMeshFile(own));
    }
}
}

void AddHeroes(const std::filesystem::path& folder, Tasks& tasks)
{
    const Writer writer(folder);
    for (uint32_t work = 1; work <= Works; ++work)
    {
        tasks.push_back([=] { WriteOutfits(writer, work); });
        for (bool woman : {false, true})
        {
            tasks.push_back([=] { WriteActions(folder, woman, work); });
        }
        for (uint32_t model = 1; model <= Models; ++model)
        {
            tasks.push_back([=] { WriteLooks(writer, model, work); });
        }
    }
    for (bool woman : {false, true})
    {
        for (uint32_t i = 1; i <= 6; ++i)
        {
            tasks.push_back([=] { WriteHead(writer, woman, i); });
            tasks.push_back([=] { WriteHair(writer, woman, i); });
        }
    }
}
