/*
 * Keeps the figures of the maps by id and tells the player about those that he can see. Arrive
 * announces a figure that has come into view and then its walk; from there GoOnLater and GoOn call
 * each other in turn, one stretch of the way at a time. The number in Walk ties a waiting call to
 * its stretch, and the chain ends when the figure is out of sight, until Arrive starts it again.
 */
#include "practice/server/Neighbours.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/server/Feuds.h"
#include "practice/server/Field.h"
#include "practice/server/Prologue.h"

#include <algorithm>

// Figures that walk on without a rest are sent on so many milliseconds before, or they would stop at each corner.
static constexpr uint32_t Foresight = 100;

void PracticeNeighbours::OnPlayerCame()
{
    for (auto& [id, figure] : Figures)
    {
        Arrive(*figure);
    }
}

bool PracticeNeighbours::IsKnown(const RequestId& id)
{
    const PracticeFigure* figure = Find(id.Id);
    return (id.What == IdKind::Object && figure) ||
           (id.What == IdKind::Npc && dynamic_cast<const PracticeNPC*>(figure));
}

void PracticeNeighbours::Add(std::vector<std::unique_ptr<PracticeFigure>> figures)
{
    const auto pause = Field.GetServer().Pause();
    for (std::unique_ptr<PracticeFigure>& figure : figures)
    {
        // The reference is taken before the move, which leaves the pointer in the list empty; the
        // figure itself stays where it is.
        PracticeFigure& added = *figure;
        Figures[added.Id] = std::move(figure);
        Arrive(added);
    }
}

void PracticeNeighbours::Show(uint32_t figure)
{
    const auto pause = Field.GetServer().Pause();
    PracticeFigure& shown = *Figures.at(figure);
    shown.IsPresent = true;
    Arrive(shown);
}

void PracticeNeighbours::Hide(uint32_t figure)
{
    const auto pause = Field.GetServer().Pause();
    PracticeFigure& hidden = *Figures.at(figure);
    // IsSeen reads IsPresent, so the departure has to be told before the flag falls.
    if (IsSeen(hidden))
    {
        Field.Tell(ObjectLeft{figure});
    }
    hidden.IsPresent = false;
}

PracticeFigure* PracticeNeighbours::Find(uint32_t id) const
{
    const auto found = Figures.find(id);
    return found == Figures.end() ? nullptr : found->second.get();
}

bool PracticeNeighbours::IsSeen(const PracticeFigure& figure) const
{
    // On the prologue's map the player sees the figures of the meadow, which carry the meadow's
    // number.
    const uint16_t map = Field.GetPlayer().Map;
    return figure.IsPresent && Field.IsPlayerHere() &&
           figure.Map == (map == PracticePrologue::Map ? MeadowPlaces::Map : map);
}

std::vector<PracticePerson*> PracticeNeighbours::GetPeople() const
{
    std::vector<PracticePerson*> people;
    for (const auto& [id, figure] : Figures)
    {
        if (auto* person = dynamic_cast<PracticePerson*>(figure.get()))
        {
            people.push_back(person);
        }
    }
    return people;
}

PracticePerson* PracticeNeighbours::FindPerson(uint32_t id) const
{
    auto* person = dynamic_cast<PracticePerson*>(Find(id));
    return person && IsSeen(*person) && !person->Strength.IsDead() ? person : nullptr;
}

PracticePerson* PracticeNeighbours::FindRole(uint32_t role) const
{
    const std::vector<PracticePerson*> people = GetPeople();
    const auto found = std::ranges::find(people, role, &PracticePerson::RoleId);
    return found == people.end() ? nullptr : *found;
}

PracticePerson* PracticeNeighbours::FindPresent(const std::u16string& name) const
{
    const std::vector<PracticePerson*> people = GetPeople();
    const auto found = std::ranges::find_if(people, [&](const PracticePerson* person)
                                            { return person->IsPresent && person->Role.Name == name; });
    return found == people.end() ? nullptr : *found;
}

void PracticeNeighbours::Arrive(PracticeFigure& figure)
{
    if (!IsSeen(figure))
    {
        return;
    }
    figure.TellArrival(Field);
    // A dead figure is announced too, but gets no walk and no call to go on.
    if (!figure.Strength.IsDead())
    {
        TellWalk(figure);
        GoOnLater(figure);
    }
    if (const auto* person = dynamic_cast<const PracticePerson*>(&figure); person && person->PK.Flag)
    {
        Field.Get<PracticeFeuds>().TellPK(person->Id, person->PK);
    }
}

void PracticeNeighbours::TellWalk(const PracticeFigure& figure)
{
    Field.Tell(WalkNotice{figure.Id, figure.GetGoal()});
}

// Nobody walks for nobody: whoever comes back finds them on their way again.
void PracticeNeighbours::GoOnLater(PracticeFigure& figure)
{
    // Gives the walk a new number, so that a call still waiting from before does nothing when its
    // time comes.
    Stop(figure);
    figure.Enemy = 0;
    if (figure.Way.empty())
    {
        return;
    }
    const uint64_t now = Field.GetServer().GetTime();
    // An arrival at 5000 with the time at 2000 and a rest of 500 gives a wait of 3500, and the
    // call comes after 3400. An arrival already past counts as now, and a wait under 100 becomes
    // 0, so that neither subtraction goes below zero.
    const auto wait = uint32_t(std::max(figure.GetArrivalTime(), now) - now) + figure.Rest;
    Field.Later(wait - std::min(wait, Foresight),
                [this, id = figure.Id, walk = figure.Walk]
                {
                    // The figure is looked up again by its id instead of being held by reference,
                    // as Add may have put another in its place.
                    if (PracticeFigure& walker = *Figures.at(id); walker.Walk == walk)
                    {
                        GoOn(walker);
                    }
                });
}

void PracticeNeighbours::GoOn(PracticeFigure& figure)
{
    if (IsSeen(figure))
    {
        figure.WalkOn(Field.GetServer().GetTime());
        TellWalk(figure);
        GoOnLater(figure);
    }
}
