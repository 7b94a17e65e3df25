#pragma once

#include "practice/server/Area.h"
#include "records/RelationRecords.h"

#include <map>
#include <optional>
#include <set>

// The people whom the player knows: Mei is a friend, Bao a foe, and others become what he asks them to be.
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
    // The state, the signature and the lists of one role.
    struct Circle
    {
        void Pass(auto& fields) { fields(State, Signature, Listed); }

        RelationState State{};
        std::u16string Signature;
        std::set<std::pair<RelationKind, uint32_t>> Listed;
    };

    void SetState(const SetRelationStateRequest& request) { GetCircle().State = request.New; }
    void SetSignature(const SetSignatureRequest& request) { GetCircle().Signature = request.New; }
    void Ask(const RelationRequest& request);
    void OnAnswered(const RelationAnswer& answer); // what somebody has asked the player
    void Forget(const RelationRemoval& removal);

    Circle& GetCircle();
    std::vector<Person> GetPeople() const;
    std::optional<Person> Find(const std::u16string& name) const;
    RelationAnswer::Result Judge(RelationKind kind, const std::optional<Person>& person);
    void Add(RelationKind kind, const Person& person);
    void Answer(RelationKind kind, const std::u16string& name);
    static RelationRecord Describe(RelationKind kind, const Person& person);

    std::map<uint32_t, Circle> Circles; // by role
    std::set<uint32_t> Waiting;         // for the player's answer
};
