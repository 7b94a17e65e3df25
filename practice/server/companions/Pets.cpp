#include "practice/server/companions/Pets.h"

#include "logic/pet/PetRecords.h"
#include "logic/world/object/PetConfig.h"
#include "practice/server/Field.h"
#include "practice/server/Fight.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/RequestCheck.h"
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

constexpr uint8_t Refined = 31, RefineFailed = 32, Hatched = 11, EggStays = 12;

template <size_t Size>
void Write(ByteWriter& writer, const std::array<uint16_t, Size>& numbers)
{
    std::ranges::for_each(numbers, [&writer](uint16_t number) { writer.Write(number); });
}

PracticeStrength GetStrength(uint8_t level)
{
    return PracticeStrength(level, 60u + 8u * level, 40);
}

constexpr ThingPlace InBag(int32_t slot)
{
    return {ContainerType::NormalBag, slot};
}

// What a period brings: with some things, more than usual.
uint32_t GetGain(const std::string& table, const std::string& column, uint32_t item, uint32_t usual)
{
    const auto read = [&](const char* end)
    { return ReadPracticeNumber("Pet/" + table, "ItemID", item, (column + end).c_str()); };
    return usual * (100 + read("Per")) / 100 + read("Num");
}
}

PracticePets::PracticePets(PracticeField& field) : PracticeArea(field)
{
    On(26201, &PracticePets::Catch);
    On(26203, &PracticePets::Hatch);
    On(26205, &PracticePets::Release);
    On(26210, &PracticePets::Assign);
    On(26214, &PracticePets::Rename);
    On(26216, &PracticePets::CallOut);
    On(26219, &PracticePets::Dismiss);
    On(26221, &PracticePets::Begin);
    On(26224, &PracticePets::End);
    On(26226, &PracticePets::Feed);
    On(26227, &PracticePets::Teach);
    On(26229, &PracticePets::Protect);
    On(26231, &PracticePets::Fight);
    On(26232, &PracticePets::Refine);
}

// Grown heroes have a fox with them already.
std::vector<PracticePets::PracticePet>& PracticePets::GetPets()
{
    constexpr uint8_t grown = 10;
    const auto [found, isNew] = Pets.try_emplace(Field.GetRole());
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

// The one that a request names. Null for one that the player does not have.
PracticePets::PracticePet* PracticePets::ReadPet(const NetMessage& request, size_t offset)
{
    return Find(request.GetReader(offset).Read<uint32_t>());
}

PracticePets::PracticePet* PracticePets::Find(uint32_t id)
{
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
        constexpr uint32_t meisFox = 6999;
        PracticeRecord record(26218);
        record.At(4).Write(mei->Id);
        record.At(8).Write(meisFox);
        record.At(12).Write(Fox);
        record.At(16).WriteText16(u"Maple", PetRecord::NameUnits);
        record.At(56).Write(mei->Role.Level);
        ByteWriter& numbers = record.At(60);
        for (const uint32_t number : {120u, 120u, 40u, 40u, 10u, 500u})
        {
            numbers.Write(number);
        }
        Field.Tell(std::move(record));
    }
}

std::optional<PracticeFighter> PracticePets::FindFighter(uint32_t id)
{
    PracticePet* pet = Find(id);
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
    if (like.Exp < like.NextExp || like.Level >= Field.GetPlayer().Strength.Level)
    {
        like.Exp = std::min(like.Exp, like.NextExp);
        return TellValue(pet.Id, uint8_t(PetValue::Kind::Exp), like.Exp);
    }
    const uint32_t left = like.Exp - like.NextExp;
    ++like.Level;
    like.Exp = 0;
    like.NextExp = 50u * like.Level;
    pet.Strength = GetStrength(uint8_t(like.Level));
    for (uint16_t* value : {&like.CombatValues[0], &like.CombatValues[1], &like.CombatValues[2], &like.Attributes[0],
                            &like.Attributes[1], &like.Attributes[2], &like.PotentialPoints})
    {
        ++*value;
    }
    PracticeRecord record(PetLevelUp::Identifier);
    record.At(4).Write(pet.Id);
    record.At(8).Write(uint8_t(like.Level));
    ByteWriter& writer = record.At(12);
    for (const uint32_t number :
         {like.Exp, like.NextExp, pet.Strength.MaxHP, pet.Strength.HP, pet.Strength.MaxMP, pet.Strength.MP})
    {
        writer.Write(number);
    }
    ::Write(writer, like.Attributes);
    ::Write(writer, like.CombatValues);
    writer.Write(like.PotentialPoints);
    Field.Tell(std::move(record));
    Learn(pet, left);
}

void PracticePets::WriteListed(ByteWriter& writer, const PracticePet& pet)
{
    const PetRecord& like = pet.Like;
    writer.Write(pet.Id);
    writer.Write(like.Kind);
    writer.WriteText16(like.Name, PetRecord::NameUnits);
    for (const uint8_t number : {like.Type, like.Quality, like.AttackType, like.CarryLevel, like.Sex,
                                 uint8_t(like.Level), like.Energy, like.Loyalty})
    {
        writer.Write(number);
    }
    const PracticeStrength& strength = pet.Strength;
    for (const uint32_t number :
         {like.ExtraStatus, strength.HP, strength.MaxHP, strength.MP, strength.MaxMP, like.Exp, like.NextExp})
    {
        writer.Write(number);
    }
    ::Write(writer, like.CombatValues);
    ::Write(writer, like.Attributes);
    ::Write(writer, like.ExtraAttributes);
    ::Write(writer, like.SkillAttributes);
    writer.Write(like.PotentialPoints);
    writer.Write(like.State);
    writer.Write(like.Activity);
    writer.WriteZeros(8);
    writer.Write(pet.Item);
    std::ranges::for_each(like.Skills, [&writer](const PetSkill& skill) { WritePetSkill(writer, skill); });
}

PracticePets::PracticePet* PracticePets::FindIdle(uint32_t id)
{
    PracticePet* pet = Find(id);
    return pet && pet->Like.State == PetState::Idle ? pet : nullptr;
}

bool PracticePets::CanExchange(size_t given, size_t gained)
{
    return GetPets().size() - given + gained <= MostPets;
}

void PracticePets::Exchange(const std::vector<uint32_t>& given, const std::vector<PracticePet>& gained)
{
    std::vector<PracticePet>& pets = GetPets();
    std::erase_if(pets, [&](const PracticePet& pet) { return std::ranges::find(given, pet.Id) != given.end(); });
    pets.insert(pets.end(), gained.begin(), gained.end());
    if (!given.empty() || !gained.empty())
    {
        TellAll();
    }
}

void PracticePets::TellAll()
{
    PracticeRecord record(PetListNotice::Identifier);
    record.At(5).Write(uint8_t(GetPets().size()));
    ByteWriter& writer = record.At(8);
    std::ranges::for_each(GetPets(), [&](const PracticePet& pet) { WriteListed(writer, pet); });
    Field.Tell(std::move(record));
    for (PracticePet& pet : GetPets())
    {
        if (pet.Like.Activity != PetActivityKind::None)
        {
            TellBusy(pet);
            if (GetTimeLeft(pet) == 0) // it was done while he was away
            {
                End(pet, true);
            }
        }
    }
}

void PracticePets::TellNotice(uint16_t identifier, uint32_t pet)
{
    PracticeRecord record(identifier);
    record.At(4).Write(pet);
    Field.Tell(std::move(record));
}

void PracticePets::TellValue(uint32_t pet, uint8_t kind, uint32_t value)
{
    PracticeRecord record(PetValue::Identifier);
    record.At(4).Write(pet);
    record.At(8).Write(kind);
    record.At(12).Write(value);
    Field.Tell(std::move(record));
}

void PracticePets::Gain(uint32_t kind)
{
    GetPets().push_back(MakePet(kind, 1));
    PracticeRecord record(PetGained::Identifier);
    record.At(4).Write(Hatched);
    WriteListed(record.At(8), GetPets().back());
    Field.Tell(std::move(record));
}

// Wolves that are young, and not always.
void PracticePets::Catch(const NetMessage& request)
{
    const auto slot = request.GetReader(4).Read<uint8_t>();
    const auto target = request.GetReader(8).Read<uint32_t>();
    const auto* prey = dynamic_cast<PracticeMonster*>(Field.Get<PracticeNeighbours>().Find(target));
    const bool isCaught =
        prey && prey->Like.IsWolf() && !prey->Strength.IsDead() && GetPets().size() < MostPets && Succeeds();
    Field.Get<PracticeThings>().TakeOut(InBag(slot), 1);
    PracticeRecord record(CatchAnswer::Identifier);
    record.At(4).Write(uint8_t(isCaught));
    record.At(8);
    Field.Tell(std::move(record));
    if (isCaught)
    {
        Field.Get<PracticeNeighbours>().Hide(target);
        Gain(Wolf);
    }
}

void PracticePets::Hatch(const NetMessage& request)
{
    constexpr uint8_t noNest = 255;
    const auto egg = request.GetReader(4).Read<uint8_t>(), nest = request.GetReader(5).Read<uint8_t>();
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(InBag(egg));
    const auto* item = std::get_if<ItemRecord>(thing);
    if (!item || item->Id != FoxEgg || GetPets().size() >= MostPets)
    {
        PracticeRecord record(PetGained::Identifier);
        record.At(4).Write(EggStays);
        record.At(8);
        return Field.Tell(std::move(record));
    }
    Field.Get<PracticeThings>().TakeOut(InBag(egg), 1);
    if (nest != noNest)
    {
        Field.Get<PracticeThings>().TakeOut(InBag(nest), 1);
    }
    Gain(Fox);
}

void PracticePets::Release(const NetMessage& request)
{
    if (PracticePet* pet = ReadPet(request))
    {
        Release(*pet);
    }
}

void PracticePets::Release(PracticePet& pet)
{
    const uint32_t id = pet.Id;
    std::erase_if(GetPets(), [id](const PracticePet& each) { return each.Id == id; });
    TellNotice(PetReleased::Identifier, id);
}

void PracticePets::CallOut(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request);
    if (!pet)
    {
        return;
    }
    for (PracticePet& each : GetPets())
    {
        each.Like.State = each.Like.State == PetState::CalledOut ? PetState::Idle : each.Like.State;
    }
    pet->Like.State = PetState::CalledOut;
    TellNotice(PetCalledOut::Identifier, pet->Id);
}

void PracticePets::Dismiss(const NetMessage& request)
{
    if (PracticePet* pet = ReadPet(request))
    {
        Dismiss(*pet);
    }
}

void PracticePets::Dismiss(PracticePet& pet)
{
    pet.Like.State = PetState::Idle;
    TellNotice(PetDismissed::Identifier, pet.Id);
}

void PracticePets::Assign(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request);
    if (!pet)
    {
        return;
    }
    std::array<uint16_t, 5> points{};
    request.GetReader(8).ReadInto(std::span<uint16_t>(points));
    uint32_t sum = 0;
    std::ranges::for_each(points, [&sum](uint16_t each) { sum += each; });
    if (sum > pet->Like.PotentialPoints)
    {
        return;
    }
    pet->Like.PotentialPoints = uint16_t(pet->Like.PotentialPoints - sum);
    std::ranges::transform(pet->Like.Attributes, points, pet->Like.Attributes.begin(), std::plus());
    PracticeRecord record(PetPointsAssigned::Identifier);
    record.At(4).Write(pet->Id);
    record.At(8).Write(pet->Like.PotentialPoints);
    ::Write(record.At(10), pet->Like.Attributes);
    Field.Tell(std::move(record));
}

void PracticePets::Rename(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request);
    if (!pet)
    {
        return;
    }
    pet->Like.Name = request.GetReader(8).ReadText16(PetRecord::NameUnits);
    PracticeRecord record(PetRenamed::Identifier);
    record.At(4).Write(pet->Id);
    record.At(8).WriteText16(pet->Like.Name, PetRecord::NameUnits);
    Field.Tell(std::move(record));
}

void PracticePets::Begin(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request);
    if (!pet)
    {
        return;
    }
    const auto kind = request.GetReader(8).Read<uint32_t>();
    if (pet->Like.Activity != PetActivityKind::None || kind == 0 || kind > uint32_t(PetActivityKind::Quest))
    {
        return;
    }
    pet->Item = request.GetReader(12).Read<uint32_t>();
    pet->Item = pet->Item && Field.Get<PracticeThings>().Take(pet->Item) ? pet->Item : 0;
    pet->Like.State = PetState::Busy;
    pet->Like.Activity = PetActivityKind(kind);
    pet->Begin = Field.GetServer().GetTime();
    pet->Activity = ++Activities;
    TellBusy(*pet);
    Field.Later(ActivityTime * 1000,
                [this, role = Field.GetRole(), id = pet->Id, activity = pet->Activity]
                {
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
    return ActivityTime - std::min(passed, ActivityTime);
}

void PracticePets::TellBusy(const PracticePet& pet)
{
    PracticeRecord record(PetActivityBegun::Identifier);
    record.At(4).Write(pet.Id);
    record.At(8).Write(pet.Like.Activity);
    record.At(16).Write(GetTimeLeft(pet));
    record.At(20).Write(pet.Item);
    record.At(28);
    Field.Tell(std::move(record));
}

void PracticePets::End(const NetMessage& request)
{
    if (PracticePet* pet = ReadPet(request))
    {
        End(*pet, false);
    }
}

void PracticePets::End(PracticePet& pet, bool isComplete)
{
    const PetActivityKind kind = std::exchange(pet.Like.Activity, PetActivityKind::None);
    const uint32_t gain = kind == PetActivityKind::Work ? GetGain("PetWorkItemConfig.xml", "Energy", pet.Item, 2)
                          : kind == PetActivityKind::Training
                              ? GetGain("PetExerciseItemConfig.xml", "PetExp", pet.Item, 200)
                              : 0;
    const uint32_t award = (ActivityTime - GetTimeLeft(pet)) / Period * gain;
    pet.Like.State = PetState::Idle;
    pet.Activity = 0;
    PracticeRecord record(PetActivityEnded::Identifier);
    record.At(4).Write(pet.Id);
    record.At(16).Write(award);
    record.At(20).Write(isComplete);
    record.At(24);
    Field.Tell(std::move(record));
    if (kind == PetActivityKind::Work)
    {
        pet.Like.Energy = uint8_t(std::min<uint32_t>(pet.Like.Energy + award, Full));
        TellValue(pet.Id, uint8_t(PetValue::Kind::Energy), pet.Like.Energy);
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

void PracticePets::Feed(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request);
    const auto slot = request.GetReader(8).Read<int32_t>();
    const auto* item = std::get_if<ItemRecord>(Field.GetPlayer().Belongings.Find(InBag(slot)));
    if (const ItemBaseAttribute* food = item ? Field.Get<PracticeThings>().GetTable().FindItem(item->Id) : nullptr;
        pet && food)
    {
        Feed(*pet, *food);
        Field.Get<PracticeThings>().TakeOut(InBag(slot), 1);
    }
}

void PracticePets::Feed(PracticePet& pet, const ItemBaseAttribute& food)
{
    constexpr uint32_t meal = 30, treat = 10;
    const auto fill = [&](auto& value, uint32_t gain, uint32_t most, PetValue::Kind kind)
    {
        value = std::remove_reference_t<decltype(value)>(std::min(value + gain, most));
        TellValue(pet.Id, uint8_t(kind), value);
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
void PracticePets::Teach(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request, 8);
    const auto slot = request.GetReader(12).Read<int32_t>();
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(InBag(slot));
    const auto* item = std::get_if<ItemRecord>(thing);
    const ItemBaseAttribute* kind = item ? Field.Get<PracticeThings>().GetTable().FindItem(item->Id) : nullptr;
    const std::vector<int32_t> book = kind ? ParseCommaList(kind->SpecialValue) : std::vector<int32_t>();
    if (!pet || book.size() != 5)
    {
        return;
    }
    std::array<PetSkill, 11>& skills = pet->Like.Skills;
    const auto group = uint32_t(book[0]);
    auto place = std::find_if(skills.begin() + 1, skills.end(),
                              [group](const PetSkill& skill) { return skill.IsFilled && skill.Group == group; });
    place = place != skills.end()
                ? place
                : std::find_if(skills.begin() + 1, skills.end(), [](const PetSkill& skill) { return !skill.IsFilled; });
    if (place == skills.end())
    {
        place =
            std::find_if(skills.rbegin(), skills.rend(), [](const PetSkill& skill) { return !skill.IsLocked; }).base() -
            1;
    }
    place->IsFilled = true;
    place->Group = group;
    place->Id = uint16_t(group);
    place->Level = uint8_t(book[1]);
    Field.Get<PracticeThings>().TakeOut(InBag(slot), 1);
    TellSkill(*pet, size_t(place - skills.begin()));
}

void PracticePets::TellSkill(const PracticePet& pet, size_t index)
{
    PracticeRecord record(PetSkillChange::Identifier);
    record.At(4).Write(pet.Id);
    record.At(8).Write(uint32_t(index));
    ByteWriter& writer = record.At(12);
    WritePetSkill(writer, pet.Like.Skills[index]);
    ::Write(writer, pet.Like.Attributes);
    ::Write(writer, pet.Like.SkillAttributes);
    Field.Tell(std::move(record));
}

void PracticePets::Protect(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request, 8);
    if (!pet)
    {
        return;
    }
    const auto slot = request.GetReader(12).Read<uint32_t>(), index = request.GetReader(16).Read<uint32_t>();
    if (index == 0 || index >= pet->Like.Skills.size())
    {
        return;
    }
    for (size_t i = 0; i < pet->Like.Skills.size(); ++i)
    {
        pet->Like.Skills[i].IsLocked = i == index;
    }
    Field.Get<PracticeThings>().TakeOut(InBag(int32_t(slot)), 1);
    PracticeRecord record(PetSkillLocked::Identifier);
    record.At(4).Write(pet->Id);
    record.At(8).Write(index);
    Field.Tell(std::move(record));
}

void PracticePets::Fight(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request);
    if (!pet)
    {
        return;
    }
    const auto target = request.GetReader(8).Read<uint32_t>();
    const auto skill = request.GetReader(12).Read<uint16_t>();
    const auto known = std::ranges::find_if(pet->Like.Skills, [skill](const PetSkill& each)
                                            { return each.IsFilled && each.Id == skill; });
    if (known != pet->Like.Skills.end())
    {
        Field.Get<PracticeFight>().UseFor(pet->Id, skill, known->Level, target);
    }
}

void PracticePets::Refine(const NetMessage& request)
{
    PracticePet* pet = ReadPet(request);
    if (!pet)
    {
        return;
    }
    constexpr uint16_t certain = 3;
    const auto pearl = request.GetReader(8).Read<uint32_t>();
    const auto count = request.GetReader(12).Read<uint16_t>();
    const uint32_t price = ReadPracticeNumber("Pet/PetArtuficeCost.xml", "PetLevel", pet->Like.Level, "Money");
    const bool isPaid = (Field.Get<PracticePurse>().Pay(Currency::BindMoney, price) ||
                         Field.Get<PracticePurse>().Pay(Currency::Money, price)) &&
                        (count == 0 || Field.Get<PracticeThings>().Take(pearl, count));
    const bool isDone = isPaid && (count >= certain || Succeeds());
    const uint32_t id = pet->Id;
    if (isDone)
    {
        Release(*pet);
        Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(FoxSoul));
    }
    PracticeRecord record(PetRefined::Identifier);
    record.At(4).Write(id);
    record.At(8).Write(isDone ? FoxSoul : 0);
    record.At(12).Write(isDone ? Refined : RefineFailed);
    record.At(16);
    Field.Tell(std::move(record));
}
