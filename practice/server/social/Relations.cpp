/*
 * Keeps a circle for each role the player uses (state, signature, and pairs of list and role id)
 * and tells him what changes in it. Requests name people, so Find turns a name into a person
 * first, and the circle stores only the role id. His own wish goes from Ask through Answer and
 * Judge to Add. A wish of somebody else starts in AskPlayer, rests in Waiting and ends in
 * OnAnswered, which also uses Add.
 */
#include "practice/server/social/Relations.h"

#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"

#include <algorithm>

using enum RelationKind;

namespace
{
constexpr uint32_t Pause = 1000; // before somebody answers

const std::map<std::u16string, std::u16string> Signatures = {
    {u"Lin", u"Once more round the pond"}, {u"Mei", u"A song for a bun"}, {u"Bao", u"You will see me again"}};
}

PracticeRelations::PracticeRelations(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeRelations::SetState);
    On(&PracticeRelations::SetSignature);
    On(&PracticeRelations::Ask);
    On(&PracticeRelations::OnAnswered);
    On(&PracticeRelations::Forget);
    field.GetMemory().KeepOfRoles("relations", Circles);
}

// A new hero knows nobody.
PracticeRelations::Circle& PracticeRelations::GetCircle()
{
    const auto [found, isNew] = Circles.try_emplace(Field.GetRole());
    // Done only when the entry is made, or else Mei would be back on the list after Forget had
    // removed her. Mei must be among the neighbours by then, since the result of Find is used
    // unchecked.
    if (isNew && Field.GetPlayer().Strength.Level > 1)
    {
        found->second.Listed = {{Friend, Find(u"Mei")->RoleId}, {Foe, MeadowPeople::Bao}};
    }
    return found->second;
}

std::vector<PracticeRelations::Person> PracticeRelations::GetPeople() const
{
    // Bao does not come from the neighbours and is never here, so asking him for friendship ends
    // as TargetOffline.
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
    // A copy, because the list it was found in ends with this call.
    return found == people.end() ? std::nullopt : std::optional(*found);
}

// Only friends have friendliness: Mei gives 120 as a friend but 0 as a recent contact.
RelationRecord PracticeRelations::Describe(RelationKind kind, const Person& person)
{
    const RoleRecord& role = person.Role;
    const auto signature = Signatures.find(role.Name);
    return {.Role = person.RoleId,
            .Kind = kind,
            .Name = role.Name,
            .Level = role.Level,
            .Look = role.Look,
            .Signature = signature == Signatures.end() ? u"" : signature->second,
            .Friendliness = kind != Friend        ? 0u
                            : role.Name == u"Mei" ? 120u
                                                  : 1u,
            .Line = person.IsHere, // the first one
            .Map = 1};
}

void PracticeRelations::OnPlayerCame()
{
    const Circle& circle = GetCircle();
    RelationList list{circle.State, circle.Signature};
    for (const Person& person : GetPeople())
    {
        for (const RelationKind kind : {Friend, Blocked, Foe, Recent})
        {
            // Somebody on two lists gets two records. A listed role that GetPeople does not return
            // is left out here but stays in the circle.
            if (circle.Listed.contains({kind, person.RoleId}))
            {
                list.Relations.push_back(Describe(kind, person));
            }
        }
    }
    Field.Tell(std::move(list));
}

void PracticeRelations::Add(RelationKind kind, const Person& person)
{
    // The set holds a pair once, but the addition is told on each call, so a caller who wants no
    // repeated message must check first.
    GetCircle().Listed.insert({kind, person.RoleId});
    Field.Tell(RelationAddition{Describe(kind, person)});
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
    // Remembered by role, so that OnAnswered can tell a real answer from one that nobody asked
    // for.
    Waiting.insert(person->RoleId);
    Field.Tell(RelationRequest{name, Field.GetName(), Friend, person->RoleId});
    return true;
}

RelationAnswer::Result PracticeRelations::Judge(RelationKind kind, const std::optional<Person>& person)
{
    using enum RelationAnswer::Result;
    // It reads the person unchecked, so it may run only after the test for null below.
    const auto isListed = [&](RelationKind list) { return GetCircle().Listed.contains({list, person->RoleId}); };
    if (!person || (kind == Friend && !person->IsHere))
    {
        return TargetOffline;
    }
    // The first match wins: somebody both blocked and a foe gives IsBlocked. Foes and blocked
    // people need not be here, so Bao can be blocked while he is away.
    return isListed(kind)                        ? IsListed
           : kind == Friend && isListed(Blocked) ? IsBlocked
           : kind == Friend && isListed(Foe)     ? IsFoe
                                                 : Accepted;
}

void PracticeRelations::Answer(RelationKind kind, const std::u16string& name)
{
    const std::optional<Person> person = Find(name);
    // Judged when the answer is due and not when the wish was made, as the lists may have changed
    // during the pause.
    const RelationAnswer::Result result = Judge(kind, person);
    if (result == RelationAnswer::Result::Accepted)
    {
        Add(kind, *person);
    }
    Field.Tell(RelationAnswer{Field.GetName(), name, kind, Field.GetRole(), result});
}

void PracticeRelations::Ask(const RelationRequest& request)
{
    const bool isAsked = request.Kind == Friend; // foes and blocked people do not hear of it
    // The name and kind are copied, since the request may be gone when the pause ends.
    isAsked ? Field.Later(Pause, [this, kind = request.Kind, name = request.Asked] { Answer(kind, name); })
            : Answer(request.Kind, request.Asked);
}

void PracticeRelations::OnAnswered(const RelationAnswer& answer)
{
    const std::optional<Person> person = Find(answer.Asker);
    // The erase comes before the look at the answer, so a refusal uses up the question too, and a
    // second answer does nothing.
    if (person && Waiting.erase(person->RoleId) && answer.Given == RelationAnswer::Result::Accepted)
    {
        Add(Friend, *person);
    }
}

void PracticeRelations::Forget(const RelationRemoval& removal)
{
    // Nothing is told when the pair was not listed.
    if (GetCircle().Listed.erase({removal.Kind, removal.Role}))
    {
        Field.Tell(RelationRemoval{.Role = removal.Role, .Kind = removal.Kind});
    }
}
