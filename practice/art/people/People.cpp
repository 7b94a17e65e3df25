#include "practice/art/people/People.h"

#include "practice/art/people/Heroes.h"
#include "practice/art/people/Villagers.h"

namespace
{
void WriteVillager(const std::filesystem::path& folder, const std::string& name, const Figure& figure)
{
    const Body body(figure.Shape);
    WriteCreature(folder, name,
                  {.Joints = body.GetJoints(),
                   .Parts = figure.Parts,
                   .Mirror = MirrorBone,
                   .Actions = Acting::MakeActions(body, figure.Stance),
                   .Held = figure.Held,
                   .RestAction = Acting::Idle});
}
}

void WritePeople(const std::filesystem::path& folder)
{
    const std::filesystem::path normal = folder / "Mod/Object/Normal";
    WriteHeroes(folder / "Mod/Object/Avatar");
    WriteVillager(normal, "npc_smith_0001_00", MakeSmith());
    WriteVillager(normal, "npc_keeper_0001_00", MakeKeeper());
    WriteVillager(normal, "npc_jeweller_0001_00", MakeJeweller());
    WriteVillager(normal, "npc_trainer_0001_00", MakeTrainer());
}
