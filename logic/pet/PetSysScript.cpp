/*
 * Gives scripts their functions for pets and tells them when a pet is called. SetUp binds each
 * name to a function that captures nothing and looks up its manager again at every call, so no
 * pointer to a pet is held between calls. Questions with no answer yield an empty optional instead
 * of a made-up id or state. Calls go from scripts to the managers; OnPetCalled is the way back,
 * and it comes through the PetEventHub that SetUp joins.
 */
#include "logic/pet/PetSysScript.h"

#include "core/script/LuaSystem.h"
#include "logic/chat/ChatLogic.h"
#include "logic/pet/PetFightManager.h"
#include "logic/pet/PetSkillManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
// Ids use 0 for none, and scripts get that as an empty optional: 7 stays 7, 0 becomes empty.
template <typename Value>
std::optional<Value> Known(Value value)
{
    return value ? std::optional(value) : std::nullopt;
}

// A missing skill is reported in the chat, while a target that is no longer found is passed over
// in silence.
void Attack(size_t skill, uint32_t target)
{
    const uint32_t pet = PetSysManager::Instance().GetMainPetId();
    if (!PetSkillManager::Instance().FindSkill(pet, skill))
    {
        ChatLogic::Instance().AddSystemMessage(u"no shortcut finded");
    }
    else if (GameObject* object = GameObjectManager::Instance().FindObject(target))
    {
        PetSkillManager::Instance().UseSkill(skill, object, true);
    }
}
}

void PetSysScript::SetUp()
{
    PetEventHub::Instance().Add(this);
    LuaSystem& scripts = LuaSystem::Instance();
    // Things that pets hatch from, or are caught with, name their place.
    scripts.Bind("PET.BornPetLogic",
                 [](uint8_t container, int32_t slot) {
                     PetEventHub::Instance().NotifyHatchingWanted({ContainerType(container), slot});
                 });
    scripts.Bind("PET.CatchPetLogic",
                 [](uint8_t container, int32_t slot) {
                     PetSysManager::Instance().RequestCatch({ContainerType(container), slot});
                 });
    scripts.Bind("PET.GetPetState",
                 [](uint32_t id)
                 {
                     const PetData* pet = PetSysManager::Instance().FindPet(id);
                     return pet ? std::optional(uint32_t(pet->State)) : std::nullopt;
                 });
    scripts.Bind("PET.GetPetIDByIndex",
                 [](size_t index)
                 {
                     const std::vector<Ref<PetData>>& pets = PetSysManager::Instance().GetPetList();
                     // The index counts from zero: with two pets, 0 and 1 give ids and 2 gives
                     // nothing.
                     return index < pets.size() ? std::optional(pets[index]->Id) : std::nullopt;
                 });
    scripts.Bind("PET.GetPetTargetObjectId", [] { return PetFightManager::Instance().GetTargetObjectId(); });
    scripts.Bind("PET.PetAttack", [](size_t skill, uint32_t target) { Attack(skill, target); });
    scripts.Bind("Common.GetMainPetID", [] { return Known(PetSysManager::Instance().GetMainPetId()); });
    scripts.Bind("Common.GetProxyPlayerPetID",
                 [](uint32_t player) { return Known(PetObjectManager::FindPetOf(player)); });
}

void PetSysScript::OnPetCalled(uint32_t pet)
{
    constexpr const char* function = "onPetCalledEvent";
    // Scripts need not define the function, so its absence is no error.
    if (pet != 0 && LuaSystem::Instance().HasFunction(function))
    {
        LuaSystem::Instance().Call(function, pet);
    }
}
