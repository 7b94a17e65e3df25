/*
 * Queues the work of writing villagers, heroes and portraits into their folders; each villager is
 * one task, which builds a body from the figure's shape and takes both joints and actions from it.
 */
#include "practice/art/people/People.h"

#include "practice/art/people/Heroes.h"
#include "practice/art/people/Portraits.h"
#include "practice/art/people/VillagerFigures.h"

namespace
{
void WriteVillager(const std::filesystem::path& folder, const std::string& name, const Figure& figure)
{
    const Body body(figure.Shape);
    WriteCreature(folder, name,
                  {.Joints = body.GetJoints(),
                   .Parts = figure.Parts,
                   .Mirror = MirrorBone,
                   .Actions = MakeActions(body, figure.Stance),
                   .Held = figure.Held});
}
}

void AddPeople(const std::filesystem::path& folder, const std::filesystem::path& served, Tasks& tasks)
{
    const std::filesystem::path normal = folder / "Mod/Object/Normal";
    for (const auto& [name, make] : VillagerFigures)
    {
        // Captures by value, as the task stays in the caller's list after these locals are gone.
        // make() runs inside the task, so queueing builds no figure.
        tasks.push_back([=] { WriteVillager(normal, "npc_" + std::string(name) + "_0001_00", make()); });
    }
    constexpr char avatars[] = "Mod/Object/Avatar";
    AddHeroes(folder / avatars, served / avatars, tasks);
    AddPortraits(folder / "Localization/zh_cn/UI/Texture/Face", tasks);
}
