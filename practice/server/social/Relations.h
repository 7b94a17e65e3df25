#pragma once

#include "logic/social/RelationRecords.h"
#include "practice/server/Area.h"

#include <map>
#include <optional>
#include <set>

class PracticeRecord;

// Whom the player knows: Mei is a friend, Bao a foe, and whom he asks becomes what he likes.
class PracticeRelations final : public PracticeArea
{
public:
    explicit PracticeRelations(PracticeField& field);

    void OnPlayerCame() override;
    bool IsBlocked(const std::u16string& name); // the player does not want to hear him
    // The player talks to somebody alone. False when he is away.
    bool OnTalked(const std::u16string& name);

    // Somebody wants to be the player's friend. False when he is already.
    bool AskPlayer(const std::u16string& name);

private:
    struct Person
    {
        uint32_t RoleId;
        RoleRecord Role;
        bool IsHere;
    };
    // What the server keeps of a role.
    struct Circle
    {
        uint8_t State = 0;
        std::u16string Signature;
        std::set<std::pair<RelationKind, uint32_t>> Listed;
    };

    void SetState(const NetMessage& request);
    void SetSignature(const NetMessage& request);
    void Ask(const NetMessage& request);
    void OnAnswered(const NetMessage& request); // what somebody has asked the player
    void Forget(const NetMessage& request);

    Circle& GetCircle();
    std::vector<Person> GetPeople() const;
    std::optional<Person> Find(const std::u16string& name) const;
    RelationAnswer::Result Judge(RelationKind kind, const std::optional<Person>& person);
    void Add(RelationKind kind, const Person& person);
    void Answer(RelationKind kind, const std::u16string& name);
    static void Write(PracticeRecord& record, size_t start, RelationKind kind, const Person& person);

    std::map<uint32_t, Circle> Circles; // by role
    std::set<uint32_t> Waiting;         // for the player's answer
};
