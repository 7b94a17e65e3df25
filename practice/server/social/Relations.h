#pragma once

#include "core/message/NetMessage.h"
#include "logic/social/RelationRecords.h"

#include <map>
#include <optional>
#include <set>

class PracticeField;
class PracticeRecord;

// Whom the player knows: Mei is a friend, Bao a foe, and whom he asks becomes what he likes.
class PracticeRelations
{
public:
    explicit PracticeRelations(PracticeField& field) : Field(field) {}

    void OnPlayerCame();
    bool IsBlocked(const std::u16string& name); // the player does not want to hear him
    // The player talks to somebody alone. False when he is away.
    bool OnTalked(const std::u16string& name);

    // Somebody wants to be the player's friend. False when he is already.
    bool AskPlayer(const std::u16string& name);

    // What the game asks.
    static constexpr uint16_t Requests[] = {20905, 20906, 20910, 20911, 20912};
    void OnRequest(const NetMessage& request);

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

    Circle& GetCircle();
    std::vector<Person> GetPeople() const;
    std::optional<Person> Find(const std::u16string& name) const;
    RelationAnswer::Result Judge(RelationKind kind, const std::optional<Person>& person);
    void Add(RelationKind kind, const Person& person);
    void Answer(RelationKind kind, const std::u16string& name);
    static void Write(PracticeRecord& record, size_t start, RelationKind kind, const Person& person);

    PracticeField& Field;
    std::map<uint32_t, Circle> Circles; // by role
    std::set<uint32_t> Waiting;         // for the player's answer
};
