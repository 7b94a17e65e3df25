/*
 * Teaches skills to the player's pets, protects one of them, and lets the pet that is out use
 * them. Learning and locking go the same way: a check returns the key of the text that says why
 * not, or null, then the request goes out, and the server's notice changes the PetData. UseSkill
 * serves both the player's orders and the pet's own fighting, and an order can start a fight in
 * PetFightManager.
 */
#include "logic/pet/PetSkillManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/pet/PetEventHub.h"
#include "logic/pet/PetFightManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/service/CheckCommand.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/Pet.h"

#include <algorithm>

namespace
{
constexpr int32_t RequestInterval = 200; // milliseconds

PetData* FindPet(uint32_t id)
{
    return PetSysManager::Instance().FindPet(id);
}

void Tell(const char* key, const PetData& pet, const PetSkill& skill)
{
    TellPlayer(key, {{u"{%petname}", pet.Name},
                     {u"{%skillname}", SkillMgr::Instance().GetSkillName(skill.Id)},
                     {u"{%level}", Format(u"%u", skill.Level)}});
}
}

PetSkillManager::PetSkillManager()
    : WorkService(TeachesPets, {{"PetLogicE_0", Learning}, {"PetLogicE_1", Locking}}, ThingLockState::Pet)
{
}

void PetSkillManager::SetUp()
{
    // The base class sets itself up first, and the two notices that answer its requests are added
    // to that.
    WorkService::SetUp();
    Receive(&PetSkillManager::OnSkillChanged);
    Receive(&PetSkillManager::OnSkillLocked);
}

const PetSkill* PetSkillManager::FindSkill(uint32_t pet, size_t index) const
{
    const PetData* data = FindPet(pet);
    // The index may come from outside, so it is checked against the size before the place is read.
    // The pointer leads into the pet's own data and is good only as long as that is.
    return data && index < data->Skills.size() && data->Skills[index].IsFilled ? &data->Skills[index] : nullptr;
}

const char* PetSkillManager::Check(const Thing& thing, int32_t slot) const
{
    // There are just two windows, so a slot other than Learning is taken as Locking.
    const bool isBook = slot == Learning;
    return CheckThing(isBook ? CheckCmdType::PetSkillBook : CheckCmdType::PetSkillGridLock, &thing) ? nullptr
           : isBook ? "PetSys_LearnNotAllowedItem"
                    : "PetSys_LockNotAllowedItem";
}

const char* PetSkillManager::CheckLearn(const PetData* pet) const
{
    const Item* thing = GetItem(Learning);
    const std::optional<PetSkillBook> book = thing ? ReadPetSkillBook(*thing) : std::nullopt;
    // What follows reads both the pet and the book, so it must not run without them. An empty
    // window and a thing that cannot be read as a book both leave book empty, and thing tells them
    // apart for the text.
    if (!pet || pet->State == PetState::Locked || !book)
    {
        return !pet                             ? "PetSys_LearnNopet"
               : pet->State == PetState::Locked ? "PetSys_LearnBusy"
               : !thing                         ? "PetSys_LearnNoSkillBook"
                                                : "PetSys_LearnNotAllowedItem";
    }
    const auto known = std::ranges::find_if(pet->Skills, [&](const PetSkill& skill)
                                            { return skill.IsFilled && skill.Group == book->Group; });
    // Skills are matched by group, so that levels of one skill count as the same. One that the pet
    // does not know counts as level 0, and only a book of level 1 can start it.
    const uint8_t level = known == pet->Skills.end() ? 0 : known->Level;
    // -1 in a book stands for any type or any kind.
    const auto fits = [](int32_t asked, uint32_t value) { return asked == -1 || uint32_t(asked) == value; };
    return pet->Level < book->LeastLevel                                  ? "PetSys_LearnPetLevelDown"
           : !fits(book->Type, pet->Type) || !fits(book->Kind, pet->Kind) ? "PetSys_CannotLearn"
           : book->Level <= level                                         ? "PetSys_HaveLearnSkill"
           : book->Level > level + 1                                      ? "PetSys_LearnSkillLevelDown"
                                                                          : nullptr;
}

void PetSkillManager::RequestLearn(uint32_t pet)
{
    if (const char* why = CheckLearn(FindPet(pet)))
    {
        return TellPlayer(why);
    }
    // The check has found a book in the window, so there is a first place to take.
    Ask(TeachPetRequest{.Npc = GetNpc(), .Pet = pet, .Book = uint32_t(GetPlaces(Learning).front().Slot)});
}

const char* PetSkillManager::CheckLock(const PetData* pet, size_t index) const
{
    return !pet                                        ? "PetSys_LockNopet"
           : pet->State == PetState::Locked            ? "PetSys_LockBusy"
           : index == 0 || index >= pet->Skills.size() ? "PetSys_LockNoSelected"
           : !GetThing(Locking)                        ? "PetSys_LockNoItem"
                                                       : nullptr;
}

void PetSkillManager::RequestLock(uint32_t pet, size_t index)
{
    if (const char* why = CheckLock(FindPet(pet), index))
    {
        return TellPlayer(why);
    }
    Ask(LockPetSkillRequest{
        .Npc = GetNpc(), .Pet = pet, .Lock = uint32_t(GetPlaces(Locking).front().Slot), .Index = uint32_t(index)});
}

void PetSkillManager::OnSkillChanged(const PetSkillChange& change)
{
    // This comes before the checks, so that the request is also settled when the pet has left the
    // list meanwhile.
    Settle();
    PetData* pet = FindPet(change.Pet);
    if (!pet || change.Index >= pet->Skills.size())
    {
        return;
    }
    const PetSkill before = std::exchange(pet->Skills[change.Index], change.Skill);
    pet->Attributes = change.Attributes;
    pet->SkillAttributes = change.SkillAttributes;
    // A higher level of the same group replaces the old one without anything being forgotten. If
    // group 7 gives way to group 9, the player reads both that the old skill is lost and that the
    // new one is learned.
    if (before.IsFilled && before.Group != change.Skill.Group)
    {
        Tell("PetSys_LearnForgetTip", *pet, before);
    }
    if (change.Skill.IsFilled)
    {
        Tell("PetSys_LearnSkillSucTip", *pet, change.Skill);
    }
    PetEventHub::Instance().NotifyChanged();
}

void PetSkillManager::OnSkillLocked(const PetSkillLocked& locked)
{
    Settle();
    PetData* pet = FindPet(locked.Pet);
    if (pet && locked.Index < pet->Skills.size())
    {
        for (size_t i = 0; i < pet->Skills.size(); ++i)
        {
            // Each place is written, not just the chosen one, which takes the lock from whichever
            // skill had it before.
            pet->Skills[i].IsLocked = i == locked.Index;
        }
        TellPlayer("PetSys_LockSuc");
        PetEventHub::Instance().NotifyChanged();
    }
}

float PetSkillManager::GetCoolDown(const PetSkill& skill)
{
    return SkillMgr::Instance().GetSkillCDFraction(skill.Id, skill.Level);
}

SkillUse PetSkillManager::UseSkill(size_t index, GameObject* target, bool isOrder)
{
    const uint32_t id = PetSysManager::Instance().GetMainPetId();
    auto* pet = GameObjectManager::Instance().Find<Pet>(id);
    const PetSkill* skill = FindSkill(id, index);
    const std::optional<SkillConfig> config =
        skill ? SkillMgr::Instance().GetSkillConfig(skill->Id, skill->Level) : std::nullopt;
    // A config exists only if the skill was found, so below this point the skill pointer is not
    // null either.
    if (!pet || !config)
    {
        return SkillUse::Unknown;
    }
    // A skill for an area forgets him.
    const GameObject* enemy = target ? target : TargetGameObjectManager::Instance().GetTargetObject();
    const bool mayCommand = BehaviorMutexRegistry::Instance().GetList(GuardedAction::CommandPet).IsEmpty();
    SkillRequest request = {.Skill = skill->Id, .Level = skill->Level, .Target = target};
    // The order matters: CheckPet runs only when commands are allowed and the skill has cooled
    // down. It works on the request, whose target and place are read again when sending.
    const SkillUse use = !mayCommand                ? SkillUse::Blocked
                         : GetCoolDown(*skill) != 0 ? SkillUse::CoolsDown
                                                    : CheckPet(*config, *pet, request);
    // The number of the outcome is part of the text's key. What the pet tries by itself fails
    // silently.
    if (isOrder && use != SkillUse::Sent)
    {
        TellPlayer(Format("Skill_%u", uint8_t(use)));
    }
    // By itself the pet sends at most one request in 200 milliseconds. An order does not wait for
    // that but starts the pause anew, which holds back the pet's own next request. The result is
    // that of the checks, whether or not the pause let the request go.
    if (use == SkillUse::Sent && (isOrder || RequestPause.IsTimeUp()))
    {
        RequestPause.Start(RequestInterval);
        SendRecord(PetSkillRequest{.Pet = id,
                                   .Target = request.Target ? request.Target->GetId() : PetSkillRequest::Nobody,
                                   .Skill = request.Skill,
                                   .Level = request.Level,
                                   .Place = GetMainPlayer().GetGroundPosition(),
                                   .Aim = request.Place});
        // The enemy is the one picked before CheckPet, since the request may have no target by
        // now.
        if (isOrder && !config->Style && enemy && CanAttack(*enemy))
        {
            PetFightManager::Instance().Attack(*enemy);
        }
    }
    return use;
}
