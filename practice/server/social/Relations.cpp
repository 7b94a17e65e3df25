#include "practice/server/social/Relations.h"

#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"

#include <algorithm>

using enum RelationKind;

namespace
{
constexpr size_t RelationSize = 184;
constexpr uint32_t Pause = 1000; // before somebody answers

const std::map<std::u16string, std::u16string> Signatures = {
    {u"Lin", u"Once more round the pond"}, {u"Mei", u"A song for a bun"}, {u"Bao", u"You will see me again"}};
}

PracticeRelations::PracticeRelations(PracticeField& field) : PracticeArea(field)
{
    On(20905, &PracticeRelations::SetState);
    On(20906, &PracticeRelations::SetSignature);
    On(20910, &PracticeRelations::Ask);
    On(20911, &PracticeRelations::OnAnswered);
    On(20912, &PracticeRelations::Forget);
}

// Who is new knows nobody.
PracticeRelations::Circle& PracticeRelations::GetCircle()
{
    const auto [found, isNew] = Circles.try_emplace(Field.GetRole());
    if (isNew && Field.GetPlayer().Strength.Level > 1)
    {
        found->second.Listed = {{Friend, Find(u"Mei")->RoleId}, {Foe, MeadowPeople::Bao}};
    }
    return found->second;
}

std::vector<PracticeRelations::Person> PracticeRelations::GetPeople() const
{
    std::vector<Person> people = {{MeadowPeople::Bao, MakeRole(u"Bao", 21, {1, 2, 1, 4}), false}};
    for (const PracticePerson* person : Field.Get<PracticeNeighbours>().GetPeople())
    {
        people.push_back({person->RoleId, person->Role, person->IsPresent});
    }
    return people;
}

std::optional<PracticeRelations::Person> PracticeRelations::Find(const std::u16string& name) const
{
    const std::vector<Person> people = GetPeople();
    const auto found = std::ranges::find(people, name, [](const Person& person) { return person.Role.Name; });
    return found == people.end() ? std::nullopt : std::optional(*found);
}

void PracticeRelations::Write(PracticeRecord& record, size_t start, RelationKind kind, const Person& person)
{
    const RoleRecord& role = person.Role;
    const auto signature = Signatures.find(role.Name);
    record.At(start).Write(person.RoleId);
    record.At(start + 4).Write(kind);
    record.At(start + 6).WriteText16(role.Name, Relation::NameUnits);
    record.At(start + 70).Write(role.Level);
    record.At(start + 71).Write(role.Look.Job);
    record.At(start + 72).Write(role.Look.Race);
    record.At(start + 73).Write(role.Look.Sex);
    record.At(start + 74).Write(role.Look.Face);
    record.At(start + 76)
        .WriteText16(signature == Signatures.end() ? u"" : signature->second, Relation::SignatureUnits);
    record.At(start + 176).Write(uint32_t(kind != Friend ? 0 : role.Name == u"Mei" ? 120 : 1));
    record.At(start + 180).Write(uint8_t(person.IsHere)); // on the first line
    record.At(start + 182).Write(uint16_t(1));
}

void PracticeRelations::OnPlayerCame()
{
    const Circle& circle = GetCircle();
    PracticeRecord record(20900);
    record.At(8).Write(circle.State);
    record.At(10).WriteText16(circle.Signature, Relation::SignatureUnits);
    record.At(110).Write(uint8_t(circle.Listed.size()));
    size_t start = 112;
    for (const Person& person : GetPeople())
    {
        for (const RelationKind kind : {Friend, Blocked, Foe, Recent})
        {
            if (circle.Listed.contains({kind, person.RoleId}))
            {
                Write(record, start, kind, person);
                start += RelationSize;
            }
        }
    }
    record.At(start); // also for who knows nobody yet
    Field.Tell(std::move(record));
}

void PracticeRelations::Add(RelationKind kind, const Person& person)
{
    GetCircle().Listed.insert({kind, person.RoleId});
    PracticeRecord record(20913);
    Write(record, 8, kind, person);
    Field.Tell(std::move(record));
}

bool PracticeRelations::IsBlocked(const std::u16string& name)
{
    const std::optional<Person> person = Find(name);
    return person && GetCircle().Listed.contains({Blocked, person->RoleId});
}

bool PracticeRelations::OnTalked(const std::u16string& name)
{
    const std::optional<Person> person = Find(name);
    const bool isHere = person && person->IsHere;
    if (isHere && !GetCircle().Listed.contains({Recent, person->RoleId}))
    {
        Add(Recent, *person);
    }
    return isHere;
}

bool PracticeRelations::AskPlayer(const std::u16string& name)
{
    const std::optional<Person> person = Find(name);
    if (!person || GetCircle().Listed.contains({Friend, person->RoleId}))
    {
        return false;
    }
    Waiting.insert(person->RoleId);
    PracticeRecord record(RelationRequest::Identifier);
    record.At(4).WriteText16(name, Relation::NameUnits);
    record.At(68).WriteText16(Field.GetName(), Relation::NameUnits);
    record.At(132).Write(Friend);
    record.At(136).Write(person->RoleId);
    Field.Tell(std::move(record));
    return true;
}

RelationAnswer::Result PracticeRelations::Judge(RelationKind kind, const std::optional<Person>& person)
{
    using enum RelationAnswer::Result;
    const auto isListed = [&](RelationKind list) { return GetCircle().Listed.contains({list, person->RoleId}); };
    if (!person || (kind == Friend && !person->IsHere))
    {
        return TargetOffline;
    }
    return isListed(kind)                        ? IsListed
           : kind == Friend && isListed(Blocked) ? IsBlocked
           : kind == Friend && isListed(Foe)     ? IsFoe
                                                 : Accepted;
}

void PracticeRelations::Answer(RelationKind kind, const std::u16string& name)
{
    const std::optional<Person> person = Find(name);
    const RelationAnswer::Result result = Judge(kind, person);
    if (result == RelationAnswer::Result::Accepted)
    {
        Add(kind, *person);
    }
    PracticeRecord record(RelationAnswer::Identifier);
    record.At(4).WriteText16(Field.GetName(), Relation::NameUnits);
    record.At(68).WriteText16(name, Relation::NameUnits);
    record.At(132).Write(kind);
    record.At(136).Write(Field.GetRole());
    record.At(140).Write(result);
    record.At(144);
    Field.Tell(std::move(record));
}

void PracticeRelations::SetState(const NetMessage& request)
{
    GetCircle().State = request.GetReader(12).Read<uint8_t>();
}

void PracticeRelations::SetSignature(const NetMessage& request)
{
    GetCircle().Signature = request.GetReader(12).ReadText16(Relation::SignatureUnits);
}

void PracticeRelations::Ask(const NetMessage& request)
{
    const std::u16string name = request.GetReader(68).ReadText16(Relation::NameUnits);
    const auto kind = request.GetReader(132).Read<RelationKind>();
    const bool isAsked = kind == Friend; // who is blocked does not hear of it
    isAsked ? Field.Later(Pause, [this, kind, name] { Answer(kind, name); }) : Answer(kind, name);
}

void PracticeRelations::OnAnswered(const NetMessage& request)
{
    const std::optional<Person> person = Find(request.GetReader(4).ReadText16(Relation::NameUnits));
    const auto given = request.GetReader(140).Read<RelationAnswer::Result>();
    if (person && Waiting.erase(person->RoleId) && given == RelationAnswer::Result::Accepted)
    {
        Add(Friend, *person);
    }
}

void PracticeRelations::Forget(const NetMessage& request)
{
    const auto role = request.GetReader(8).Read<uint32_t>();
    const auto kind = request.GetReader(12).Read<RelationKind>();
    if (GetCircle().Listed.erase({kind, role}))
    {
        PracticeRecord record(20912);
        record.At(8).Write(role);
        record.At(12).Write(kind);
        record.At(16);
        Field.Tell(std::move(record));
    }
}
