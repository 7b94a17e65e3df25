#pragma once

#include "practice/server/Area.h"
#include "practice/server/Figures.h"

#include <memory>

// Everybody but the player: who stands and walks on the maps, and who of them the player sees.
class PracticeNeighbours final : public PracticeArea
{
public:
    using PracticeArea::PracticeArea;

    void OnPlayerCame() override;
    bool IsKnown(const RequestId& id) override;

    void Add(std::vector<std::unique_ptr<PracticeFigure>> figures);
    // Out of the player's view, and into it again.
    void Hide(uint32_t figure);
    void Show(uint32_t figure);

    const std::map<uint32_t, std::unique_ptr<PracticeFigure>>& GetAll() const { return Figures; } // by id
    PracticeFigure* Find(uint32_t id) const; // null when there is none
    bool IsSeen(const PracticeFigure& figure) const;

    // The other players, wherever they are. Null for none of them.
    std::vector<PracticePerson*> GetPeople() const;
    PracticePerson* FindPerson(uint32_t id) const; // null when he cannot be seen, or is dead
    PracticePerson* FindRole(uint32_t role) const;
    PracticePerson* FindPresent(const std::u16string& name) const; // null when he is away, too

    // The steps of their ways. Who stops does so once he has ended his line.
    void TellWalk(const PracticeFigure& figure);
    void GoOn(PracticeFigure& figure);
    void GoOnLater(PracticeFigure& figure);
    void Stop(PracticeFigure& figure) { figure.Walk = ++Walks; }

private:
    void Arrive(PracticeFigure& figure);

    std::map<uint32_t, std::unique_ptr<PracticeFigure>> Figures;
    uint32_t Walks = 0; // that have begun
};
