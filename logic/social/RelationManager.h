#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/RelationRecords.h"

#include <array>
#include <map>
#include <optional>

// What comes later than he does, or never.
struct RelationDetails
{
    std::u16string GuildName, TeamName;
    std::optional<glm::u16vec2> Place; // where a foe was seen
    bool IsUnread = false;             // he has said something that the player has not looked at
};
struct Relation : RelationRecord, RelationDetails
{
};

class IRelationEvent : public virtual ListenerBase
{
public:
    // Somebody on the lists, or how the player is seen.
    virtual void OnRelationsChanged() {}
    virtual void OnRelationAdded(const Relation&) {}
    virtual void OnRelationRemoved(const Relation&) {}
    // Somebody asks, and waits for the answer.
    virtual void OnRelationWanted(const RelationRequest&) {}
    virtual void OnRelationAnswer(const RelationAnswer&) {}

protected:
    ~IRelationEvent() = default;
};

// The player's friends and foes, whom he does not want to hear, and with whom he has talked. The server keeps the
// lists: a wish changes them when its notice comes.
class RelationManager final : public GameManager, public RecordReceiver, public Singleton<RelationManager>
{
public:
    void SetUp() override;

    void AddListener(IRelationEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IRelationEvent* listener) { Listeners.Remove(listener); }

    // Null when he is not on that list.
    const Relation* FindRelation(RelationKind kind, uint32_t role) const;
    const Relation* FindByName(RelationKind kind, const std::u16string& name) const;
    // Those who are in the game come first; each part is sorted by name.
    std::vector<const Relation*> GetRelations(RelationKind kind) const;

    // Not for the player himself, nor for nobody.
    void RequestAddRelation(RelationKind kind, const std::u16string& name);
    // The player is asked first.
    void AskToBlacklist(const std::u16string& name);
    void AnswerAddRequest(const RelationRequest& request, bool accepts);
    void DeleteRelation(RelationKind kind, uint32_t role);

    RelationState GetMyState() const { return MyState; }
    const std::u16string& GetMySignature() const { return MySignature; }
    void SetMyState(RelationState state);
    void SetMySignature(const std::u16string& signature); // 49 units of it

    // On all lists: he has said something that the player has not looked at, or has by now.
    void SetMark(const std::u16string& name, bool isUnread);

private:
    using Entries = std::map<uint32_t, Relation>; // by role

    void OnList(const RelationList& list);
    template <auto Member, typename Notice>
    void OnChange(const Notice& notice);
    void OnFriendliness(const RelationFriendliness& notice);
    void OnPlace(const RelationPlace& notice);
    void OnRequest(const RelationRequest& request);
    void OnAnswer(const RelationAnswer& answer);
    void OnRemoval(const RelationRemoval& removal);
    void OnAddition(const RelationAddition& addition);

    Relation* Find(RelationKind kind, uint32_t role);
    bool Put(const RelationRecord& relation); // false for no list, or a full one
    // On each list that has him.
    void Set(uint32_t role, auto member, const auto& value);
    void TellChanged();

    std::array<Entries, RelationKindCount> Lists;
    RelationState MyState{};
    std::u16string MySignature;
    Register<IRelationEvent> Listeners;
};
