/*
 * Queues the tasks that write creature models and face pictures; nothing is made until the tasks
 * run. A table pairs folder, name and make function of each model, and one task per entry calls
 * the function and writes the result. The tasks for faces build their creature anew, so they do
 * not depend on the model tasks and can run beside them in any order.
 */
#include "practice/art/animals/Animals.h"

#include "practice/art/people/Easel.h"
#include "practice/folder/Content.h"
#include "practice/formats/IdxFile.h"

namespace
{
constexpr char Sack[] = "monster_ceshi_0001_00";

// The game shows the sack in place of a model that is missing or still on its way.
void WriteStandIns(const std::filesystem::path& folder)
{
    // Both entries name the sack's mesh, so the sack itself must be written under that name, as
    // the last entry of the table below does.
    for (const char* name : {"99_9999_9999_00", "10_0005_0001_00"})
    {
        WriteContent(folder / (std::string(name) + ".idx"),
                     MakeIdxFile({.Parts = {{.Name = name, .Mesh = std::string(Sack) + ".msh"}}}));
    }
}

// Its face; the head is at that place of the model.
void PaintFace(const std::filesystem::path& file, const Creature& animal, const glm::vec3& head, const glm::vec3& pose,
               const Ground& ground)
{
    // Turning the head by the pose looks the same as viewing it with the inverse turn. Only the
    // first part is drawn, so whatever the face needs must be in that one.
    const glm::mat3 view = glm::mat3_cast(glm::inverse(MakeTurn(pose)));
    WritePortrait(file, {{.Piece = animal.Parts[0], .View = view, .Middle = head}}, ground);
}
}

void AddAnimals(const std::filesystem::path& folder, const std::filesystem::path& served, Tasks& tasks)
{
    constexpr char models[] = "Mod/Object/Normal";
    const std::filesystem::path normal = folder / models, mounts = folder / "Mod/Object/Mount";
    const std::tuple<std::filesystem::path, const char*, Creature (*)()> creatures[] = {
        {mounts, "long_00", MakeDragon},
        {mounts, "horse_00", MakeHorse},
        {mounts, "guiji_00", MakeJumpTrail},
        {normal, "monster_wolf_0001_00", MakeWolf},
        {served / models, "monster_boar_0001_00", MakeBoar},
        {normal, "pet_fox_0001_00", MakeFox},
        {normal, "soul_fox_0001_00", MakeSoul},
        {normal, "drop_bag_0001_00", MakeDrop},
        {normal, "drop_bag_0002_00", MakeEquipmentDrop},
        {normal, "drop_potion_0001_00", MakeHealingPotion},
        {normal, "drop_potion_0002_00", MakeManaPotion},
        {normal, "drop_gem_0001_00", MakeJade},
        {normal, "drop_gem_0002_00", MakeRuby},
        {normal, "drop_gem_0003_00", MakeAmber},
        {normal, "drop_scroll_0001_00", MakeScroll},
        {normal, "drop_food_0001_00", MakeFood},
        {normal, "drop_fang_0001_00", MakeFang},
        {normal, "drop_chest_0001_00", MakeChest},
        {normal, "drop_tool_0001_00", MakeTool},
        {normal, "drop_egg_0001_00", MakeEgg},
        {normal, "drop_sword_0001_00", MakeSword},
        {normal, "drop_bow_0001_00", MakeBow},
        {normal, "drop_staff_0001_00", MakeStaff},
        {normal, "drop_hat_0001_00", MakeHat},
        {normal, "drop_boots_0001_00", MakeBoots},
        {normal, "drop_ring_0001_00", MakeRing},
        {normal, Sack, MakeSack}};
    for (const auto& [place, name, make] : creatures)
    {
        // Captured by copy, since the tasks outlive this function and its table. The creature is
        // made inside the task, on whichever thread runs it.
        tasks.push_back([=] { WriteCreature(place, name, make()); });
    }
    tasks.push_back([=] { WriteStandIns(normal); });
    const std::filesystem::path faces = folder / "Localization/zh_cn/UI/Texture/Face";
    // Places in the models' own measures: when a head is moved in its model, they must follow.
    constexpr glm::vec3 wolf(0, 1.21f, -0.72f), fox(0, 1.04f, -0.42f), boar(0, 0.92f, -0.78f);
    tasks.push_back([=] { PaintFace(faces / "young_wolf.dds", MakeWolf(), wolf, {8, -14, 9}, Grounds::Dawn); });
    tasks.push_back([=] { PaintFace(faces / "wolf.dds", MakeWolf(), wolf, {2, -28, -3}, Grounds::Stone); });
    tasks.push_back([=] { PaintFace(faces / "boar.dds", MakeBoar(), boar, {6, -30, 4}, Grounds::Leaf); });
    tasks.push_back([=] { PaintFace(faces / "fox.dds", MakeFox(), fox, {8, -14, 9}, Grounds::Dawn); });
}
