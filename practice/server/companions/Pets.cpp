/*
 * Keeps the pets of each role and carries out what the player asks of them, from catching and
 * feeding to teaching, fighting and refining. Requests name a pet by its id, which Find looks up
 * among those of the present role. The pets lie by value in a vector, so a pointer or reference to
 * one holds only until a pet is added or removed, and timers remember ids instead. Work and
 * training are reckoned from their start time; End settles them, whether the player, a timer or
 * TellAll calls it.
 */
#include "practice/server/companions/Pets.h"

#include "logic/world/object/PetConfig.h"
#include "practice/server/Field.h"
#include "practice/server/Fight.h"
#include "practice/server/Memory.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/Sounds.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
constexpr uint16_t Bite = 2001;
constexpr uint32_t FoxEgg = 8200, FoxSoul = 8220;
constexpr size_t MostPets = 5;
constexpr uint8_t Full = 100;
constexpr uint32_t ActivityTime = 1800, Period = 600; // seconds

PracticeStrength GetStrength(uint8_t level)
{
    return PracticeStrength(level, 60u + 8u * level, 40);
}

constexpr ThingPlace InBag(int32_t slot)
{
    return {ContainerType::NormalBag, slot};
}

// The gain of a period: with some things, more than usual.
uint32_t GetGain(const std::string& table, const std::string& column, uint32_t item, uint32_t usual)
{
    const auto read = [&](const char* end)
    { return ReadPracticeNumber("Pet/" + table, "ItemID", item, (column + end).c_str()); };
    // In whole numbers, the percentage before the fixed part: a usual 200 with 50 per cent and 10
    // more gives 310.
    return usual * (100 + read("Per")) / 100 + read("Num");
}
}

PracticePets::PracticePets(PracticeField& field) : PracticeArea(field)
{
    On(&PracticePets::Catch);
    On(&PracticePets::Hatch);
    On(&PracticePets::Release);
    On(&PracticePets::Assign);
    On(&PracticePets::Rename);
    On(&PracticePets::CallOut);
    On(&PracticePets::Dismiss);
    On(&PracticePets::Begin);
    On(&PracticePets::End);
    On(&PracticePets::Feed);
    On(&PracticePets::Teach);
    On(&PracticePets::Protect);
    On(&PracticePets::Fight);
    On(&PracticePets::Refine);
    field.GetMemory().KeepOfRoles("pets", Pets);
}

void PracticePets::OnRemembered(uint64_t)
{
    for (auto& [role, pets] : Pets)
    {
        std::erase_if(pets, [](const PracticePet& pet) { return pet.Like.Kind != Fox && pet.Like.Kind != Wolf; });
        for (PracticePet& pet : pets)
        {
            // New pets are numbered on from the highest remembered id, so that none gets the id of
            // another.
            LastPet = std::max(LastPet, pet.Id);
            if (pet.Like.Activity != PetActivityKind::None)
            {
                EndLater(role, pet);
            }
        }
    }
}

// Grown heroes have a fox with them already.
std::vector<PracticePets::PracticePet>& PracticePets::GetPets()
{
    constexpr uint8_t grown = 10;
    const auto [found, isNew] = Pets.try_emplace(Field.GetRole());
    // Only a role seen for the first time counts. Otherwise the level is 0, and a fox that he has
    // released does not come back.
    const uint8_t level = isNew ? Field.GetPlayer().Strength.Level : 0;
    if (level >= grown)
    {
        found->second.push_back(MakePet(Fox, std::min<uint8_t>(level, 12)));
        found->second.back().Like.State = PetState::CalledOut;
    }
    return found->second;
}

bool PracticePets::IsKnown(const RequestId& id)
{
    return (id.What == IdKind::Pet || id.What == IdKind::Object) && Find(id.Id);
}

PracticePets::PracticePet* PracticePets::Find(uint32_t id)
{
    // The pointer lasts until the list grows or shrinks. Only the pets of the present role are
    // searched.
    const auto found = std::ranges::find(GetPets(), id, &PracticePet::Id);
    return found == GetPets().end() ? nullptr : &*found;
}

PracticePets::PracticePet PracticePets::MakePet(uint32_t kind, uint8_t level)
{
    PracticePet pet;
    pet.Id = ++LastPet;
    pet.Strength = GetStrength(level);
    PetRecord& like = pet.Like;
    like.Kind = kind;
    like.Name = kind == Fox ? u"Fox" : u"Wolf cub";
    like.Type = uint8_t(kind);
    like.Quality = 1;
    like.AttackType = 1;
    like.CarryLevel = kind == Fox ? 1 : 8;
    like.Sex = uint8_t(1 + LastPet % 2);
    like.Level = level;
    like.NextExp = 50u * level;
    like.Energy = 60;
    like.Loyalty = 70;
    like.ExtraStatus = 3;
    like.CombatValues = {uint16_t(6 + level), uint16_t(2 + level), uint16_t(4 + level)};
    like.Attributes = {uint16_t(5 + level), uint16_t(6 + level), uint16_t(4 + level), 3, 4};
    like.SkillAttributes = {2, 3, 1, 1, 1};
    like.PotentialPoints = 4;
    like.Skills[1] = {.IsFilled = true, .Group = Bite, .Id = Bite, .Level = 1};
    return pet;
}

void PracticePets::OnPlayerCame()
{
    TellAll();
    if (const PracticePerson* mei = Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Mei))
    {
        // This fox is told to the game but not added to Pets, so Find and FindFighter do not look
        // at it.
        constexpr uint32_t meisFox = 6999;
        Field.Tell(PetArrival{.Owner = mei->Id,
                              .Id = meisFox,
                              .Kind = Fox,
                              .Name = u"Maple",
                              .Level = mei->Role.Level,
                              .HP = 120,
                              .MaxHP = 120,
                              .MP = 40,
                              .MaxMP = 40,
                              .Exp = 10,
                              .NextExp = 500});
    }
}

std::optional<PracticeFighter> PracticePets::FindFighter(uint32_t id)
{
    PracticePet* pet = Find(id);
    // Only a pet that is out can fight, and it stands where its owner stands.
    return pet && pet->Like.State == PetState::CalledOut
               ? std::optional(PracticeFighter{id, Field.GetPlayer().Place, pet->Strength, nullptr})
               : std::nullopt;
}

void PracticePets::GoHomeLater(uint32_t id)
{
    constexpr uint32_t rest = 3000;
    Field.Later(rest,
                [this, id]
                {
                    // Looked up anew, as three seconds later it may have been released or
                    // dismissed, or another role may be there. One that lives again stays out.
                    PracticePet* pet = FindFighter(id) ? Find(id) : nullptr;
                    if (pet && pet->Strength.IsDead())
                    {
                        Dismiss(*pet);
                    }
                });
}

void PracticePets::LearnFrom(uint8_t level)
{
    const auto out =
        std::ranges::find(GetPets(), PetState::CalledOut, [](const PracticePet& pet) { return pet.Like.State; });
    if (out != GetPets().end() && !out->Strength.IsDead())
    {
        Learn(*out, 10u * level);
    }
}

// As far as its owner has come.
void PracticePets::Learn(PracticePet& pet, uint32_t experience)
{
    PetRecord& like = pet.Like;
    like.Exp += experience;
    // At its owner's level the experience stops at the full mark, and what goes beyond is lost.
    // The next gain after he has grown then lifts the pet.
    if (like.Exp < like.NextExp || like.Level >= Field.GetPlayer().Strength.Level)
    {
        like.Exp = std::min(like.Exp, like.NextExp);
        return TellValue(pet.Id, PetValue::Kind::Exp, like.Exp);
    }
    // The rest goes through Learn again and may bring more levels. With an owner who is further
    // on, a pet of level 1 with 0 of 50 that gains 120 reaches level 2 and keeps 70 of 100.
    const uint32_t left = like.Exp - like.NextExp;
    ++like.Level;
    like.Exp = 0;
    like.NextExp = 50u * like.Level;
    pet.Strength = GetStrength(like.Level);
    for (uint16_t* value : {&like.CombatValues[0], &like.CombatValues[1], &like.CombatValues[2], &like.Attributes[0],
                            &like.Attributes[1], &like.Attributes[2], &like.PotentialPoints})
    {
        ++*value;
    }
    PlaySound(Field, PracticeSound::Level);
    Field.Tell(PetLevelUp{.Pet = pet.Id,
                          .Level = like.Level,
                          .Exp = like.Exp,
                          .NextExp = like.NextExp,
                          .MaxHP = pet.Strength.MaxHP,
                          .HP = pet.Strength.HP,
                          .MaxMP = pet.Strength.MaxMP,
                          .MP = pet.Strength.MP,
                          .Attributes = like.Attributes,
                          .CombatValues = like.CombatValues,
                          .PotentialPoints = like.PotentialPoints});
    Learn(pet, left);
}

ListedPet PracticePets::Describe(const PracticePet& pet)
{
    // The present health and mana are kept in Strength and have to be filled in apart from the
    // record.
    ListedPet listed{pet.Like, pet.Id, pet.Item};
    listed.HP = pet.Strength.HP;
    listed.MaxHP = pet.Strength.MaxHP;
    listed.MP = pet.Strength.MP;
    listed.MaxMP = pet.Strength.MaxMP;
    return listed;
}

PracticePets::PracticePet* PracticePets::FindIdle(uint32_t id)
{
    PracticePet* pet = Find(id);
    return pet && pet->Like.State == PetState::Idle ? pet : nullptr;
}

bool PracticePets::CanExchange(size_t given, size_t gained)
{
    // The sizes are unsigned, so the given ones must be his. With five pets, two for two will do,
    // but one for two will not.
    return GetPets().size() - given + gained <= MostPets;
}

void PracticePets::Exchange(const std::vector<uint32_t>& given, const std::vector<PracticePet>& gained)
{
    std::vector<PracticePet>& pets = GetPets();
    // The given go before the gained come, and ids he does not have are passed over. The limit is
    // not looked at here; CanExchange does that.
    std::erase_if(pets, [&](const PracticePet& pet) { return std::ranges::find(given, pet.Id) != given.end(); });
    pets.insert(pets.end(), gained.begin(), gained.end());
    if (!given.empty() || !gained.empty())
    {
        TellAll();
    }
}

void PracticePets::TellAll()
{
    PetListNotice list;
    std::ranges::transform(GetPets(), std::back_inserter(list.Pets), Describe);
    Field.Tell(std::move(list));
    for (PracticePet& pet : GetPets())
    {
        if (pet.Like.Activity != PetActivityKind::None)
        {
            TellBusy(pet);
            // The timer does nothing if another role is there when it runs out, so the activity is
            // settled here. End changes the pet in place and leaves the list alone, so the loop
            // can go on.
            if (GetTimeLeft(pet) == 0) // it was done while he was away
            {
                End(pet, true);
            }
        }
    }
}

void PracticePets::TellValue(uint32_t pet, PetValue::Kind kind, uint32_t value)
{
    Field.Tell(PetValue{.Pet = pet, .What = kind, .Value = value});
}

void PracticePets::Gain(uint32_t kind)
{
    GetPets().push_back(MakePet(kind, 1));
    Field.Tell(PetGained{.Pet = Describe(GetPets().back())});
}

// Wolves that are young, and not always.
void PracticePets::Catch(const CatchPetRequest& request)
{
    // What is not a monster gives null here, as does nothing at all, and fails the first test.
    const auto* prey = dynamic_cast<PracticeMonster*>(Field.Get<PracticeNeighbours>().Find(request.Prey));
    const bool isCaught =
        prey && prey->Like.IsWolf() && !prey->Strength.IsDead() && GetPets().size() < MostPets && Succeeds();
    // The snare is used up even when nothing is caught.
    Field.Get<PracticeThings>().TakeOut(InBag(request.Snare), 1);
    Field.Tell(CatchAnswer{PetResult(isCaught ? CatchAnswer::Caught : 0)});
    if (isCaught)
    {
        Field.Get<PracticeNeighbours>().Hide(request.Prey);
        Gain(Wolf);
    }
}

void PracticePets::Hatch(const HatchPetRequest& request)
{
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(InBag(request.Egg));
    // A null thing gives a null item, so a slot that is not open fails the test below just like
    // one without an egg.
    const auto* item = std::get_if<ItemRecord>(thing);
    if (!item || item->Id != FoxEgg || GetPets().size() >= MostPets)
    {
        return Field.Tell(PetGained{.Given = PetGained::Failed});
    }
    Field.Get<PracticeThings>().TakeOut(InBag(request.Egg), 1);
    if (request.Nest != HatchPetRequest::NoNest)
    {
        Field.Get<PracticeThings>().TakeOut(InBag(request.Nest), 1);
    }
    Gain(Fox);
}

void PracticePets::Release(const ReleasePetRequest& request)
{
    if (PracticePet* pet = Find(request.Pet))
    {
        Release(*pet);
    }
}

void PracticePets::Release(PracticePet& pet)
{
    // Copied, because erasing ends the pet that the reference means, and the answer still needs
    // its id.
    const uint32_t id = pet.Id;
    std::erase_if(GetPets(), [id](const PracticePet& each) { return each.Id == id; });
    Field.Tell(PetReleased{id});
}

void PracticePets::CallOut(const CallPetOutRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    if (!pet)
    {
        return;
    }
    // Whichever was out goes in first, as LearnFrom takes the first one that it finds out. Busy
    // ones keep their state.
    for (PracticePet& each : GetPets())
    {
        each.Like.State = each.Like.State == PetState::CalledOut ? PetState::Idle : each.Like.State;
    }
    pet->Like.State = PetState::CalledOut;
    Field.Tell(PetCalledOut{pet->Id});
}

void PracticePets::Dismiss(const DismissPetRequest& request)
{
    if (PracticePet* pet = Find(request.Pet))
    {
        Dismiss(*pet);
    }
}

void PracticePets::Dismiss(PracticePet& pet)
{
    pet.Like.State = PetState::Idle;
    Field.Tell(PetDismissed{pet.Id});
}

void PracticePets::Assign(const AssignPetPointsRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    if (!pet)
    {
        return;
    }
    // Wide enough for the sum: in 16 bits, 65535 and 2 would come out as 1 and pass. If the sum is
    // too high, no point at all is spent.
    uint32_t sum = 0;
    std::ranges::for_each(request.Points, [&sum](uint16_t each) { sum += each; });
    if (sum > pet->Like.PotentialPoints)
    {
        return;
    }
    pet->Like.PotentialPoints = uint16_t(pet->Like.PotentialPoints - sum);
    std::ranges::transform(pet->Like.Attributes, request.Points, pet->Like.Attributes.begin(), std::plus());
    Field.Tell(PetPointsAssigned{
        .Pet = pet->Id, .PotentialPoints = pet->Like.PotentialPoints, .Attributes = pet->Like.Attributes});
}

void PracticePets::Rename(const RenamePetRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    if (!pet)
    {
        return;
    }
    pet->Like.Name = request.Name;
    Field.Tell(PetRenamed{.Pet = pet->Id, .Name = pet->Like.Name});
}

void PracticePets::Begin(const BeginPetActivityRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    if (!pet || pet->Like.Activity != PetActivityKind::None)
    {
        return;
    }
    // Only an item that could be taken counts for the gain; without it the activity begins all the
    // same.
    pet->Item = request.Item && Field.Get<PracticeThings>().Take(request.Item) ? request.Item : 0;
    pet->Like.State = PetState::Busy;
    pet->Like.Activity = request.Kind;
    // Must be set before the next two calls, which both reckon the time left from it.
    pet->Begin = Field.GetServer().GetTime();
    TellBusy(*pet);
    EndLater(Field.GetRole(), *pet);
}

// Its owner has to be there.
void PracticePets::EndLater(uint32_t role, PracticePet& pet)
{
    // With a new number, the earlier timers of this pet find that they are out of date.
    pet.Activity = ++Activities;
    Field.Later(GetTimeLeft(pet) * 1000,
                [this, role, id = pet.Id, activity = pet.Activity]
                {
                    // Under another role nothing happens here, and TellAll ends the activity when
                    // the owner comes back.
                    PracticePet* busy = role == Field.GetRole() ? Find(id) : nullptr;
                    if (busy && busy->Activity == activity)
                    {
                        End(*busy, true);
                    }
                });
}

uint32_t PracticePets::GetTimeLeft(const PracticePet& pet) const
{
    const auto passed = uint32_t((Field.GetServer().GetTime() - pet.Begin) / 1000);
    // Capped, so that it stops at 0 instead of wrapping: after 700 seconds 1100 are left, after
    // 2000 none.
    return ActivityTime - std::min(passed, ActivityTime);
}

void PracticePets::TellBusy(const PracticePet& pet)
{
    Field.Tell(
        PetActivityBegun{.Pet = pet.Id, .Kind = pet.Like.Activity, .Seconds = GetTimeLeft(pet), .Item = pet.Item});
}

void PracticePets::End(const EndPetActivityRequest& request)
{
    if (PracticePet* pet = Find(request.Pet))
    {
        End(*pet, false);
    }
}

void PracticePets::End(PracticePet& pet, bool isComplete)
{
    // The kind is still needed below, but the pet itself is free from here on, so TellAll does not
    // end the activity a second time.
    const PetActivityKind kind = std::exchange(pet.Like.Activity, PetActivityKind::None);
    const uint32_t gain = kind == PetActivityKind::Work ? GetGain("PetWorkItemConfig.xml", "Energy", pet.Item, 2)
                          : kind == PetActivityKind::Training
                              ? GetGain("PetExerciseItemConfig.xml", "PetExp", pet.Item, 200)
                              : 0;
    // Only full periods count, also when he breaks off early. After 1250 seconds 550 are left,
    // which makes two periods: 4 energy for work or 400 experience for training, if no item adds
    // to it.
    const uint32_t award = (ActivityTime - GetTimeLeft(pet)) / Period * gain;
    pet.Like.State = PetState::Idle;
    // Timers carry other numbers, so one that is still waiting finds nothing to end.
    pet.Activity = 0;
    Field.Tell(PetActivityEnded{.Pet = pet.Id, .Award = award, .IsComplete = isComplete});
    if (kind == PetActivityKind::Work)
    {
        pet.Like.Energy = uint8_t(std::min<uint32_t>(pet.Like.Energy + award, Full));
        TellValue(pet.Id, PetValue::Kind::Energy, pet.Like.Energy);
    }
    else
    {
        Learn(pet, award);
    }
}

void PracticePets::Eat(const ItemBaseAttribute& food)
{
    for (PracticePet& pet : GetPets())
    {
        if (pet.Like.State == PetState::CalledOut)
        {
            Feed(pet, food);
        }
    }
}

void PracticePets::Feed(const FeedPetRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    const ThingPlace place = InBag(int32_t(request.Food));
    const auto* item = std::get_if<ItemRecord>(Field.GetPlayer().Belongings.Find(place));
    // A closed slot or a thing that is not an item gives null, and then nothing is eaten or used
    // up.
    if (const ItemBaseAttribute* food = item ? Field.Get<PracticeThings>().GetTable().FindItem(item->Id) : nullptr;
        pet && food)
    {
        Feed(*pet, *food);
        Field.Get<PracticeThings>().TakeOut(place, 1);
    }
}

void PracticePets::Feed(PracticePet& pet, const ItemBaseAttribute& food)
{
    constexpr uint32_t meal = 30, treat = 10;
    // Adds in 32 bits, caps, and only then goes back to the type of the value, so a small one
    // cannot wrap: an energy of 90 and a meal of 30 make 100. The game hears of it even when
    // nothing was wanting.
    const auto fill = [&](auto& value, uint32_t gain, uint32_t most, PetValue::Kind kind)
    {
        value = std::remove_reference_t<decltype(value)>(std::min(value + gain, most));
        TellValue(pet.Id, kind, value);
    };
    for (const PetNeed need : GetFedNeeds(food.Type))
    {
        switch (need)
        {
        case PetNeed::HP: fill(pet.Strength.HP, meal, pet.Strength.MaxHP, PetValue::Kind::HP); break;
        case PetNeed::MP: fill(pet.Strength.MP, meal, pet.Strength.MaxMP, PetValue::Kind::MP); break;
        case PetNeed::Energy: fill(pet.Like.Energy, meal, Full, PetValue::Kind::Energy); break;
        case PetNeed::Loyalty: fill(pet.Like.Loyalty, treat, Full, PetValue::Kind::Loyalty); break;
        }
    }
}

// Into the next free place, or over the last skill that is not protected.
void PracticePets::Teach(const TeachPetRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    const ThingPlace in = InBag(int32_t(request.Book));
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(in);
    const auto* item = std::get_if<ItemRecord>(thing);
    const ItemBaseAttribute* kind = item ? Field.Get<PracticeThings>().GetTable().FindItem(item->Id) : nullptr;
    const std::vector<int32_t> book = kind ? ParseCommaList(kind->SpecialValue) : std::vector<int32_t>();
    // A book is five numbers, of which the first is the group of the skill and the second its
    // level. Other things teach nothing and stay in the bag.
    if (!pet || book.size() != 5)
    {
        return;
    }
    std::array<PetSkill, 11>& skills = pet->Like.Skills;
    const auto group = uint32_t(book[0]);
    // A skill of the same group comes before a free place, so that another book of it replaces the
    // old level and the pet does not have it twice.
    auto place = std::find_if(skills.begin() + 1, skills.end(),
                              [group](const PetSkill& skill) { return skill.IsFilled && skill.Group == group; });
    place = place != skills.end()
                ? place
                : std::find_if(skills.begin() + 1, skills.end(), [](const PetSkill& skill) { return !skill.IsFilled; });
    if (place == skills.end())
    {
        // Searched from the end. base() lies one behind the place that was found, hence the step
        // back: if 10 is locked and 9 is not, base() is at 10 and the result is 9. Protect leaves
        // at most one locked, so there is one to find.
        place =
            std::find_if(skills.rbegin(), skills.rend(), [](const PetSkill& skill) { return !skill.IsLocked; }).base() -
            1;
    }
    place->IsFilled = true;
    place->Group = group;
    place->Id = uint16_t(group);
    place->Level = uint8_t(book[1]);
    // Only now, when the lesson has been learnt. The pointers to the thing and its item lead into
    // the bag, and are not to be used after this.
    Field.Get<PracticeThings>().TakeOut(in, 1);
    TellSkill(*pet, size_t(place - skills.begin()));
}

void PracticePets::TellSkill(const PracticePet& pet, size_t index)
{
    Field.Tell(PetSkillChange{.Pet = pet.Id,
                              .Index = uint32_t(index),
                              .Skill = pet.Like.Skills[index],
                              .Attributes = pet.Like.Attributes,
                              .SkillAttributes = pet.Like.SkillAttributes});
}

void PracticePets::Protect(const LockPetSkillRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    if (!pet)
    {
        return;
    }
    for (size_t i = 0; i < pet->Like.Skills.size(); ++i)
    {
        // Locking one frees all the others, so one skill at most is protected.
        pet->Like.Skills[i].IsLocked = i == request.Index;
    }
    Field.Get<PracticeThings>().TakeOut(InBag(int32_t(request.Lock)), 1);
    Field.Tell(PetSkillLocked{.Pet = pet->Id, .Index = request.Index});
}

void PracticePets::Fight(const PetSkillRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    if (!pet)
    {
        return;
    }
    // The level is taken from the pet and not from the request, and a skill that it does not know
    // does nothing.
    const auto known = std::ranges::find_if(pet->Like.Skills, [&request](const PetSkill& each)
                                            { return each.IsFilled && each.Id == request.Skill; });
    if (known != pet->Like.Skills.end())
    {
        Field.Get<PracticeFight>().UseFor(pet->Id, request.Skill, known->Level, request.Target);
    }
}

void PracticePets::Refine(const RefinePetRequest& request)
{
    PracticePet* pet = Find(request.Pet);
    if (!pet)
    {
        return;
    }
    constexpr uint16_t certain = 3;
    const uint16_t count = request.AidCount;
    const uint32_t price = ReadPracticeNumber("Pet/PetArtuficeCost.xml", "PetLevel", pet->Like.Level, "Money");
    // Bound money is tried first, and other money only if that fails. The aid is taken last, and
    // only if he wants to use some.
    const bool isPaid = (Field.Get<PracticePurse>().Pay(Currency::BindMoney, price) ||
                         Field.Get<PracticePurse>().Pay(Currency::Money, price)) &&
                        (count == 0 || Field.Get<PracticeThings>().Take(request.Aid, count));
    // Three aids make it certain. With fewer, Succeeds decides, and its no costs the price and the
    // aids but not the pet.
    const bool isDone = isPaid && (count >= certain || Succeeds());
    // Release ends the pet that the pointer means, so the id is kept for the answer.
    const uint32_t id = pet->Id;
    if (isDone)
    {
        Release(*pet);
        Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(FoxSoul));
    }
    Field.Tell(
        PetRefined{.Pet = id, .Soul = isDone ? FoxSoul : 0, .Given = isDone ? PetRefined::Done : PetRefined::Failed});
}
