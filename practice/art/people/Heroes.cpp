/*
 * Queues the work of writing the avatars of the players: meshes, textures, model files and actions
 * for each pairing of model and work. AddHeroes only appends tasks; when one runs, it builds its
 * parts, turns them into meshes and hands them to a Wardrobe, which knows the folders and names.
 * AllWork holds what differs between the works, and all functions that take a work, face, style or
 * dye count it from 1. Meshes are shared between models, while size and pace come from the file of
 * actions that each model has of its own.
 */
#include "practice/art/people/Heroes.h"

#include "practice/art/effects/Trail.h"
#include "practice/art/people/Creature.h"
#include "practice/art/people/Looks.h"
#include "practice/art/people/Outfit.h"
#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"
#include "practice/formats/IdxFile.h"
#include "Show/object/FigureModels.h"

#include <cstdio>
#include <glm/ext/matrix_transform.hpp>

namespace
{
// The numbers of the game: man, woman, giant, elf woman; warrior, bowman, mage, poet. Giants and elves are the same
// people in another size.
constexpr uint32_t Models = 4, Works = 4;

// Men are models 1 and 3, the second being the giant; women are 2 and 4, the second being the elf.
// Both of a pair name the same meshes.
std::array<uint32_t, 2> GetModels(bool woman)
{
    return woman ? std::array{2u, 4u} : std::array{1u, 3u};
}

// What sets one work apart: its clothes, its build, how it holds and uses its weapon, and the hair
// it starts with.
struct Work
{
    Outfit (*Dress)(const Body& body);
    Build Bones; // of men and women alike
    Carry Manner;
    struct Look
    {
        Girth Trunk;
        uint32_t Hair, Dye; // as long as they have not chosen any
    };
    Look Man, Woman;

    const Look& GetLook(bool woman) const { return woman ? Woman : Man; }
};
// In the order of the numbers of the works, since it is read at work - 1. Each Hair must be a
// style that is written, and each Dye one that GetDyes has for it: otherwise WriteHair never meets
// the pair, and no model is written for those who have not chosen.
const std::array<Work, Works> AllWork{{
    {.Dress = DressWarrior,
     .Bones = {.Shoulders = 0.298f, .Hips = 0.132f, .Stretch = 1.03f},
     .Manner = {Carry::Slashes, {0.34f, -0.86f, 0.16f}, {0.30f, -0.86f, 0.12f}, {0.30f, -0.42f, 0.85f}, {}, 0.5f, 1},
     .Man = {{0.280f, 0.150f}, 1, 1},
     .Woman = {{0.245f, 0.132f, 0.098f}, 2, 2}},
    {.Dress = DressBowman,
     .Bones = {.Shoulders = 0.252f, .Hips = 0.120f},
     .Manner = {Carry::Shoots, {0.26f, -0.90f, 0.10f}, {0.42f, -0.74f, 0.34f}, {}, {0.10f, 0.90f, 0.42f}, 1, 0.4f},
     .Man = {{0.232f, 0.138f}, HoodStyle, 1},
     .Woman = {{0.208f, 0.124f, 0.078f}, HoodStyle, 1}},
    {.Dress = DressMage,
     .Bones = {.Shoulders = 0.234f, .Hips = 0.112f, .Stretch = 0.96f},
     .Manner = {Carry::Casts, {0.42f, -0.62f, 0.42f}, {0.28f, -0.80f, 0.28f}, {0.04f, 1, 0.06f}, {}, 0.25f, 0.8f},
     .Man = {{0.222f, 0.142f}, 3, 5},
     .Woman = {{0.200f, 0.130f, 0.078f}, 1, 7}},
    {.Dress = DressPoet,
     .Bones = {.Shoulders = 0.246f, .Hips = 0.120f, .Stretch = 0.98f},
     .Manner = {Carry::Casts, {0.40f, -0.62f, 0.42f}, {0.24f, -0.72f, 0.30f}, {0.06f, 1, 0.05f}, {}, 0.25f, 0.8f},
     .Man = {{0.226f, 0.140f}, 5, 1},
     .Woman = {{0.205f, 0.126f, 0.080f}, 5, 1}},
}};

// The joints come from the work alone and only the girth from the sex, so clothes and actions must
// both get their body here to fit each other. A work of 0 would read before the table.
Body MakeBody(uint32_t work, bool woman)
{
    Build build = AllWork[work - 1].Bones;
    build.Trunk = AllWork[work - 1].GetLook(woman).Trunk;
    return Body(build);
}

// The files of avatars. A part that is shared is written once, and named by all who wear it.
class Wardrobe
{
public:
    explicit Wardrobe(const std::filesystem::path& folder) : Folder(folder) {}

    void WriteTexture(const Part& part) const
    {
        WriteContent(Folder / "Texture" / (part.Name + ".dds"),
                     MakeDdsFile(PaintTexture(part), DdsFormat::Dxt1, false, 4));
    }
    // Takes a copy, since the list of bones is changed before writing.
    void WriteMesh(const std::string& name, PracticeMesh mesh) const
    {
        // It only counts them: how they stand and move is in the file of actions.
        mesh.Bones.resize(mesh.Weights.empty() ? 0 : size_t(Bone::Count));
        WriteContent(Folder / "Mesh" / (name + ".msh"), MakeMeshFile(mesh));
    }
    // The model that the game asks for when it shows such a part.
    void WriteModel(uint32_t model, uint32_t work, AvatarPart part, AvatarPartLook number, FigureSlot slot,
                    const std::string& mesh) const
    {
        // ListModelFiles decides the name of the file from the look, so only the one part in
        // question is set and only its slot is read. The file itself just names a mesh, which is
        // how many models can share one.
        HVObjectDesc look;
        look.Kind = model;
        look.SubKind = work;
        look.Parts[part] = number;
        WriteContent(Folder / ListModelFiles(look)[size_t(slot)].File,
                     MakeIdxFile({.Parts = {{.Name = mesh, .Mesh = mesh + ".msh"}}}));
    }
    void WriteActions(uint32_t model, uint32_t work, const PracticeMesh& mesh) const
    {
        char name[16];
        // Model 3 with work 1 gives 03_01.ani. The mesh that comes here has bones alone, no
        // surface.
        snprintf(name, sizeof(name), "%02u_%02u.ani", model, work);
        WriteContent(Folder / "Animation" / name, MakeMeshFile(mesh));
    }

private:
    std::filesystem::path Folder;
};

// Stands in for a measured openness where nothing worn is taken into account: for things, heads
// and hair.
float SeeAll(const glm::vec3&, const glm::vec3&)
{
    return 1;
}

// Without bones: it hangs on one.
PracticeMesh MakeThing(const Part& part)
{
    PracticeMesh mesh = MakeMesh(part, SeeAll, MirrorBone);
    mesh.Weights.clear();
    mesh.BoneIndices.clear();
    return mesh;
}

// Flipping x turns every triangle inside out, so the order of the corners is reversed, too: 0 1 2,
// 3 4 5 becomes 5 4 3, 2 1 0. This gives the right shoulder from the left one.
PracticeMesh Mirror(PracticeMesh mesh)
{
    for (glm::vec3& position : mesh.Positions)
    {
        position.x = -position.x;
    }
    std::ranges::reverse(mesh.Indices);
    return mesh;
}

// Plain clothes, gloves and shoes go into the first wardrobe, the finery into the second, if the
// outfit has any.
void WriteClothes(const Wardrobe& wardrobe, const Wardrobe& served, uint32_t work, bool woman)
{
    Outfit outfit = AllWork[work - 1].Dress(MakeBody(work, woman));
    const auto write = [&](const Wardrobe& into, const Part& part, const Part& clothes)
    {
        // Openness is measured against all that is worn together, so a sleeve counts for the glove
        // beside it, and the other way round. Finery is measured with itself in place of the plain
        // clothes.
        const std::vector<Part> worn{clothes, outfit.Gloves, outfit.Shoes};
        auto openness = [&](const glm::vec3& point, const glm::vec3& normal)
        { return MeasureOpenness(worn, point, normal); };
        into.WriteTexture(part);
        into.WriteMesh(part.Name, MakeMesh(part, openness, MirrorBone));
    };
    const auto writeBody = [&](const Wardrobe& into, Part clothes, uint16_t number)
    {
        // Clothes follow the girth of the trunk, so each sex gets a mesh of its own. The name must
        // change before writing, as texture, mesh and model all use it.
        clothes.Name += woman ? "Woman" : "Man";
        write(into, clothes, clothes);
        for (uint32_t model : GetModels(woman))
        {
            into.WriteModel(model, work, AvatarPart::Body, {number, 0}, FigureSlot::Body, clothes.Name);
        }
    };
    // Number 0 is what somebody wears without armour chosen, 1 the finery.
    writeBody(wardrobe, outfit.Clothes, 0);
    if (outfit.Finery)
    {
        writeBody(served, *outfit.Finery, 1);
    }
    // Gloves and shoes carry no suffix, so a second writing would go to the same files. The models
    // of women below name these meshes, too, and so need the task of the men of the same work to
    // have run.
    if (!woman) // she wears the same
    {
        write(wardrobe, outfit.Gloves, outfit.Clothes);
        write(wardrobe, outfit.Shoes, outfit.Clothes);
    }
    for (uint32_t model : GetModels(woman))
    {
        wardrobe.WriteModel(model, work, AvatarPart::Gloves, {0, 0}, FigureSlot::Gloves, outfit.Gloves.Name);
        wardrobe.WriteModel(model, work, AvatarPart::Boots, {0, 0}, FigureSlot::Boots, outfit.Shoes.Name);
    }
}

// The same of other stuff: the numbers are those of RightHoldID.
void WriteDyedWeapons(const Wardrobe& wardrobe, uint32_t work, Part weapon,
                      const std::vector<PracticeMesh::Ribbon>& trails)
{
    constexpr struct
    {
        uint16_t Number;
        const char* Name;
        glm::vec3 Colour;
    } stuffs[] = {{2, "Jade", {0.42f, 1, 0.66f}}, {3, "Wood", {0.92f, 0.64f, 0.38f}}};
    // Marks the lumps of a copy; the plain weapon of the caller stays as it is. Its texture is not
    // written again here.
    for (Lump& lump : weapon.Lumps)
    {
        lump.Dyed = true;
    }
    for (const auto& stuff : stuffs)
    {
        // The ribbons are set on each mesh anew, since each is made afresh from the weapon.
        PracticeMesh mesh = Dye(MakeThing(weapon), weapon, stuff.Colour);
        mesh.Ribbons = trails;
        const std::string name = weapon.Name + stuff.Name;
        wardrobe.WriteMesh(name, mesh);
        wardrobe.WriteModel(1, work, AvatarPart::RightHold, {stuff.Number, 0}, FigureSlot::Weapon, name);
    }
}

// Writes what is held or hung on: weapon, shield, back and shoulders. The body of the man serves
// for all, as these meshes carry no weights and take their place from the bone they hang on.
void WriteThings(const Wardrobe& wardrobe, uint32_t work)
{
    const Outfit outfit = AllWork[work - 1].Dress(MakeBody(work, false));
    auto write = [&](const Part& part, std::vector<PracticeMesh::Ribbon> trails = {})
    {
        PracticeMesh mesh = MakeThing(part);
        mesh.Ribbons = std::move(trails);
        wardrobe.WriteTexture(part);
        wardrobe.WriteMesh(part.Name, mesh);
    };
    const bool slashes = AllWork[work - 1].Manner.Use == Carry::Slashes;
    // One trail for a work that slashes, otherwise an empty list: the first argument is the count.
    const std::vector trails(slashes ? 1 : 0, MakeTrail());
    write(outfit.Weapon, trails);
    wardrobe.WriteModel(1, work, AvatarPart::RightHold, {1, 0}, FigureSlot::Weapon, outfit.Weapon.Name);
    WriteDyedWeapons(wardrobe, work, outfit.Weapon, trails);
    if (outfit.Shield)
    {
        write(*outfit.Shield);
        wardrobe.WriteModel(1, work, AvatarPart::Shield, {1, 0}, FigureSlot::Shield, outfit.Shield->Name);
    }
    if (outfit.Back)
    {
        write(*outfit.Back);
        for (uint32_t model : {1, 2})
        {
            // The second number is the work, so the mage asks for {1, 3}.
            wardrobe.WriteModel(model, work, AvatarPart::Back, {1, uint16_t(work)}, FigureSlot::Back,
                                outfit.Back->Name);
        }
    }
    if (outfit.Shoulder)
    {
        write(*outfit.Shoulder);
        const std::string right = outfit.Shoulder->Name + "Right";
        // The right plate needs a mesh of its own, but no texture: it is the left one mirrored.
        wardrobe.WriteMesh(right, Mirror(MakeThing(*outfit.Shoulder)));
        for (uint32_t model = 1; model <= Models; ++model)
        {
            wardrobe.WriteModel(model, work, AvatarPart::Shoulder, {1, 0}, FigureSlot::LeftShoulder,
                                outfit.Shoulder->Name);
            wardrobe.WriteModel(model, work, AvatarPart::Shoulder, {1, 0}, FigureSlot::RightShoulder, right);
        }
    }
}

std::string GetHeadName(bool woman, uint32_t face)
{
    return (woman ? "HeadWoman" : "HeadMan") + std::to_string(face);
}

void WriteHead(const Wardrobe& wardrobe, bool woman, uint32_t face)
{
    const Part head = MakeHead(GetHeadName(woman, face), GetFaces(woman)[face - 1]);
    wardrobe.WriteTexture(head);
    wardrobe.WriteMesh(head.Name, MakeMesh(head, SeeAll, MirrorBone));
    for (uint32_t model : GetModels(woman))
    {
        for (uint32_t work = 1; work <= Works; ++work)
        {
            wardrobe.WriteModel(model, work, AvatarPart::Head, {uint16_t(face), 0}, FigureSlot::Head, head.Name);
            // The first four faces double as those of the four works, also under number 0. With
            // fewer faces than works, some would have no head until they choose.
            if (face == work) // who has chosen none
            {
                wardrobe.WriteModel(model, work, AvatarPart::Head, {0, 0}, FigureSlot::Head, head.Name);
            }
        }
    }
}

void WriteHair(const Wardrobe& wardrobe, bool woman, uint32_t style)
{
    const Part hair = MakeHeroHair(woman, style);
    wardrobe.WriteTexture(hair);
    // Shape and texture are made once for a style; only the colours of the vertices differ from
    // dye to dye.
    const PracticeMesh mesh = MakeMesh(hair, SeeAll, MirrorBone);
    const std::span<const glm::vec3> dyes = GetDyes(style);
    for (uint32_t dye = 1; dye <= dyes.size(); ++dye)
    {
        const std::string name = hair.Name + std::to_string(dye);
        wardrobe.WriteMesh(name, Dye(mesh, hair, dyes[dye - 1]));
        for (uint32_t model : GetModels(woman))
        {
            for (uint32_t work = 1; work <= Works; ++work)
            {
                // Style 6 with dye 1 becomes 601. A style must stay below 100 dyes, or its numbers
                // would run into those of the next.
                const uint16_t number = uint16_t(style * 100 + dye);
                wardrobe.WriteModel(model, work, AvatarPart::Top, {number, 0}, FigureSlot::Cap, name);
                const Work::Look& own = AllWork[work - 1].GetLook(woman);
                if (own.Hair == style && own.Dye == dye)
                {
                    wardrobe.WriteModel(model, work, AvatarPart::Top, {0, 0}, FigureSlot::Cap, name);
                }
            }
        }
    }
}

// The bones of the body that things hang on. Their numbers, and how far from them, depend on model and work.
FigureModels ListThings(uint32_t model, uint32_t work)
{
    HVObjectDesc look;
    look.Kind = model;
    look.SubKind = work;
    // Puts something in every slot, so that the list tells the bone and offset of each.
    look.Parts.fill({1, 0});
    return ListModelFiles(look);
}

// A plate follows the arm halfway.
void LieOnShoulder(std::vector<Action>& actions, uint32_t bone, uint32_t arm)
{
    // Bone 0 stands for a slot without a bone; turning it would turn a part of the body instead.
    if (bone == 0)
    {
        return; // there is none
    }
    for (Action& action : actions)
    {
        for (Puppet& pose : action.Poses)
        {
            // With the arm turned 90 degrees from the chest, the plate turns about 40. The poses
            // of chest and arm must be complete by then, so this comes after MakeActions.
            pose.SetTurn(bone, glm::slerp(pose.GetTurn(Bone::Chest), pose.GetTurn(arm), 0.45f));
        }
    }
}

std::vector<PracticeMesh::Bone> Animate(uint32_t work, bool woman)
{
    Body body = MakeBody(work, woman);
    const FigureModels things = ListThings(woman ? 2 : 1, work);
    // Adds a joint for the thing to the body, if it has a bone. All of them must be in place
    // before MakeActions and MakeBones, which work from this body.
    auto hang = [&](FigureSlot thing, uint32_t parent, const glm::vec3& place)
    {
        if (const uint32_t bone = things[size_t(thing)].Bone)
        {
            body.SetJoint(bone, parent, place);
        }
    };
    const Carry& manner = AllWork[work - 1].Manner;
    const bool shoots = manner.Use == Carry::Shoots;
    // Who shoots holds the bow in the left hand; the others have their weapon in the right. The
    // sign of the grip must match the hand.
    hang(FigureSlot::Weapon, shoots ? Bone::HandL : Bone::HandR, body.GetGrip(shoots ? 1 : -1));
    hang(FigureSlot::Shield, Bone::HandL, body.GetGrip());
    hang(FigureSlot::Back, Bone::Chest, {0, 1.62f, body.GetGirth().Chest * 0.69f});
    hang(FigureSlot::LeftShoulder, Bone::Chest, body.Get(Bone::ArmL));
    hang(FigureSlot::RightShoulder, Bone::Chest, body.Get(Bone::ArmR));
    std::vector<Action> actions = MakeActions(body, manner);
    LieOnShoulder(actions, things[size_t(FigureSlot::LeftShoulder)].Bone, Bone::ArmL);
    LieOnShoulder(actions, things[size_t(FigureSlot::RightShoulder)].Bone, Bone::ArmR);
    return MakeBones(body.GetJoints(), actions);
}

void Resize(std::vector<PracticeMesh::Bone>& bones, float size, float head)
{
    constexpr float saddle = 1.08f; // from the ground, to whoever rides
    PracticeMesh::Bone& hips = bones[Bone::Hips];
    for (glm::mat4& key : hips.KeyMatrices)
    {
        // Scaling from the left changes the place of the hips as well as their size, and the rest
        // of the body follows, as it hangs on them.
        key = glm::scale(glm::mat4(1), glm::vec3(size)) * key;
    }
    for (uint32_t action : {Acting::Ride, Acting::RideOn})
    {
        for (uint32_t key = hips.Tracks[action].FirstKey; key <= hips.Tracks[action].LastKey; ++key)
        {
            // Keeps the seat at the height of the saddle. For a giant, 1.08 grows to about 1.274,
            // and -0.18 * 1.08 takes it back to 1.08. This must follow the scaling, or the shift
            // would be scaled, too.
            hips.KeyMatrices[key][3].y += (1 - size) * saddle;
        }
    }
    for (glm::mat4& key : bones[Bone::Head].KeyMatrices)
    {
        // From the right, so the head grows around its own joint and stays on the neck. It comes
        // on top of the size of the body: 1.18 * 0.90 makes the giant's head about 1.06, 0.84 *
        // 1.12 the elf's 0.94.
        key = glm::scale(key, glm::vec3(head));
    }
    // All walk equally fast: longer legs take their time, or the feet would glide.
    for (PracticeMesh::Bone& bone : bones)
    {
        // Done for every bone by the same factor, or the limbs would fall out of step. A key at
        // 500 moves to 590 for the giant and to 420 for the elf.
        for (uint32_t action : {Acting::Run, Acting::Walk})
        {
            for (uint32_t key = bone.Tracks[action].FirstKey; key <= bone.Tracks[action].LastKey; ++key)
            {
                bone.KeyTimes[key] = uint32_t(float(bone.KeyTimes[key]) * size);
            }
        }
    }
}

void WriteActions(const Wardrobe& wardrobe, uint32_t work, bool woman)
{
    const std::vector<PracticeMesh::Bone> bones = Animate(work, woman);
    for (uint32_t model : GetModels(woman))
    {
        // Both are read at model - 1: size of the body, and of the head against it.
        constexpr float sizes[] = {1, 1, 1.18f, 0.84f}, heads[] = {1, 1, 0.90f, 1.12f};
        PracticeMesh mesh;
        // A copy for each model, since Resize changes the keys in place and would otherwise build
        // on the model before.
        mesh.Bones = bones;
        Resize(mesh.Bones, sizes[model - 1], heads[model - 1]);
        for (const FigureModel& thing : ListThings(model, work))
        {
            if (thing.Bone != 0)
            {
                // Moves the thing so that the point at its Offset comes to lie on the bone.
                // Offsets differ between models, so this is set for each anew.
                mesh.Bones[thing.Bone].Bind = glm::translate(glm::mat4(1), -thing.Offset);
            }
        }
        wardrobe.WriteActions(model, work, mesh);
    }
}
}

// Returns before anything is written. The tasks capture by value, since the wardrobes and the
// counters of the loops are gone or changed by the time they run.
void AddHeroes(const std::filesystem::path& folder, const std::filesystem::path& served, Tasks& tasks)
{
    const Wardrobe wardrobe(folder), finery(served);
    for (bool woman : {false, true})
    {
        for (uint32_t work = 1; work <= Works; ++work)
        {
            tasks.push_back([=] { WriteClothes(wardrobe, finery, work, woman); });
            tasks.push_back([=] { WriteActions(wardrobe, work, woman); });
        }
        for (uint32_t face = 1; face <= GetFaces(woman).size(); ++face)
        {
            tasks.push_back([=] { WriteHead(wardrobe, woman, face); });
        }
        for (uint32_t style = 1; style <= HairStyles; ++style)
        {
            tasks.push_back([=] { WriteHair(wardrobe, woman, style); });
        }
    }
    for (uint32_t work = 1; work <= Works; ++work)
    {
        // Outside the loop over men and women: things are made once for each work.
        tasks.push_back([=] { WriteThings(wardrobe, work); });
    }
}
