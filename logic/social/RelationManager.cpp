/*
 * Mirrors the server's lists and passes its notices on to listeners. A wish to add or delete only
 * sends a record; the handlers that SetUp registers change the lists when the notice arrives. The
 * player's own state and signature, and the unread marks, change here at once. One role can stand
 * on several lists with an entry on each, so Set writes a value to all of them, and Put carries
 * known details over to a new entry.
 */
#include "logic/social/RelationManager.h"

#include "core/message/AskPlayer.h"
#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
constexpr size_t MostRelations = 255; // on a list; the server can describe no more at once
}

void RelationManager::SetUp()
{
    Receive(&RelationManager::OnList);
    // One template serves these seven notices: the member says where the value goes, and the
    // notice type says which record brings it.
    Receive(&RelationManager::OnChange<&Relation::Line, RelationLineNotice>);
    Receive(&RelationManager::OnChange<&Relation::Level, RelationLevelNotice>);
    Receive(&RelationManager::OnChange<&Relation::Map, RelationMapNotice>);
    Receive(&RelationManager::OnChange<&Relation::State, RelationStateNotice>);
    Receive(&RelationManager::OnChange<&Relation::Signature, RelationSignature>);
    Receive(&RelationManager::OnChange<&Relation::GuildName, RelationGuild>);
    Receive(&RelationManager::OnChange<&Relation::TeamName, RelationTeam>);
    Receive(&RelationManager::OnFriendliness);
    Receive(&RelationManager::OnPlace);
    Receive(&RelationManager::OnRequest);
    Receive(&RelationManager::OnAnswer);
    Receive(&RelationManager::OnRemoval);
    Receive(&RelationManager::OnAddition);
}

const Relation* RelationManager::FindRelation(RelationKind kind, uint32_t role) const
{
    // The kind may come straight from a record, so one beyond the lists gives null and does not
    // reach past the array.
    return size_t(kind) < Lists.size() ? FindMapValue(Lists[size_t(kind)], role) : nullptr;
}

Relation* RelationManager::Find(RelationKind kind, uint32_t role)
{
    return const_cast<Relation*>(FindRelation(kind, role));
}

const Relation* RelationManager::FindByName(RelationKind kind, const std::u16string& name) const
{
    const Entries& entries = Lists[size_t(kind)];
    // The lists are ordered by role, not by name, so this walks through all entries. The kind has
    // to be that of a list.
    const auto found = std::ranges::find(
        entries, name, [](const auto& entry) -> auto& { return entry.second.Name; });
    return found == entries.end() ? nullptr : &found->second;
}

std::vector<const Relation*> RelationManager::GetRelations(RelationKind kind) const
{
    // The pointers lead into the map. They stay good while other entries come and go, but not
    // after their own is erased.
    std::vector<const Relation*> sorted;
    for (const auto& [role, relation] : Lists[size_t(kind)])
    {
        sorted.push_back(&relation);
    }
    // False sorts before true, hence the negation: Zed who is online comes before Amy who is not.
    std::ranges::sort(sorted, {},
                      [](const Relation* relation)
                      { return std::pair(!relation->IsOnline(), std::u16string_view(relation->Name)); });
    return sorted;
}

void RelationManager::RequestAddRelation(RelationKind kind, const std::u16string& name)
{
    const Player& player = GetMainPlayer();
    if (!name.empty() && name != player.GetName())
    {
        SendRecord(RelationRequest{player.GetName(), name, kind, player.GetRoleId()});
    }
}

void RelationManager::AskToBlacklist(const std::u16string& name)
{
    if (!name.empty() && name != GetMainPlayer().GetName())
    {
        // The name is copied into the callback, because the answer can come long after the
        // caller's string is gone.
        AskPlayer(name + GetMessageText("Relation_WantAddBlacklist"),
                  [this, name] { RequestAddRelation(RelationKind::Blocked, name); });
    }
}

void RelationManager::AnswerAddRequest(const RelationRequest& request, bool accepts)
{
    using enum RelationAnswer::Result;
    SendRecord(
        RelationAnswer{request.Asker, request.Asked, request.Kind, request.AskerRole, accepts ? Accepted : Refused});
}

void RelationManager::DeleteRelation(RelationKind kind, uint32_t role)
{
    // Nothing is erased here. The entry stays until OnRemoval hears from the server.
    if (FindRelation(kind, role))
    {
        SendRecord(RelationRemoval{GetMainPlayer().GetRoleId(), role, kind});
    }
}

void RelationManager::SetMyState(RelationState state)
{
    // The exchange gives back the old state, so choosing the same one again sends nothing.
    if (std::exchange(MyState, state) != state)
    {
        SendRecord(SetRelationStateRequest{GetMainPlayer().GetRoleId(), state});
        TellChanged();
    }
}

void RelationManager::SetMySignature(const std::u16string& signature)
{
    // The old signature is compared with the shortened new one: a text that differs only behind
    // the cut sends nothing.
    if (std::exchange(MySignature, signature.substr(0, Relation::SignatureUnits - 1)) != MySignature)
    {
        SendRecord(SetSignatureRequest{GetMainPlayer().GetRoleId(), MySignature});
    }
}

void RelationManager::SetMark(const std::u16string& name, bool isUnread)
{
    for (size_t kind = 0; kind < Lists.size(); ++kind)
    {
        const Relation* relation = FindByName(RelationKind(kind), name);
        if (relation && relation->IsUnread != isUnread)
        {
            // Set marks him on all lists at once. If he is a friend and also on the recent list,
            // the later round finds the mark already right and does not tell the listeners again.
            Set(relation->Role, &Relation::IsUnread, isUnread);
        }
    }
}

void RelationManager::Set(uint32_t role, auto member, const auto& value)
{
    for (Entries& entries : Lists)
    {
        if (Relation* relation = FindMapValue(entries, role))
        {
            relation->*member = value;
        }
    }
    // Told once, after all lists agree, and not for each entry.
    TellChanged();
}

void RelationManager::TellChanged()
{
    Listeners.Notify([](IRelationEvent& listener) { listener.OnRelationsChanged(); });
}

// The server describes him anew on each map, without what it has told in other notices. Any list knows that.
bool RelationManager::Put(const RelationRecord& record)
{
    const auto kind = size_t(record.Kind);
    // A full list takes nobody new, but with 255 entries it still accepts a fresh description of
    // somebody who is on it.
    if (kind >= Lists.size() || (Lists[kind].size() >= MostRelations && !Lists[kind].contains(record.Role)))
    {
        return false;
    }
    Relation relation{record, {}};
    for (const Entries& entries : Lists)
    {
        if (const Relation* known = FindMapValue(entries, relation.Role))
        {
            // Only the details are taken over; the rest comes from the new record. This has to
            // happen before the entry is written below, which replaces the old one with its
            // details.
            static_cast<RelationDetails&>(relation) = *known;
        }
    }
    Lists[kind][relation.Role] = std::move(relation);
    return true;
}

void RelationManager::OnList(const RelationList& list)
{
    MyState = list.OwnState;
    MySignature = list.OwnSignature;
    for (const RelationRecord& relation : list.Relations)
    {
        Put(relation);
    }
    // One call for the whole list, when its last entry is in place.
    TellChanged();
}

template <auto Member, typename Notice>
void RelationManager::OnChange(const Notice& notice)
{
    Set(notice.Role, Member, notice.New);
}

void RelationManager::OnFriendliness(const RelationFriendliness& notice)
{
    // This value goes only to the list that the notice names, unlike those that pass through Set.
    if (Relation* relation = Find(notice.Kind, notice.Role))
    {
        relation->Friendliness = notice.New;
    }
}

void RelationManager::OnPlace(const RelationPlace& notice)
{
    // Foes alone have their place noted, but Set then writes it to each list that has him.
    if (FindRelation(RelationKind::Foe, notice.Role))
    {
        Set(notice.Role, &Relation::Place, notice.Place);
    }
}

void RelationManager::OnRequest(const RelationRequest& request)
{
    Listeners.Notify([&](IRelationEvent& listener) { listener.OnRelationWanted(request); });
}

void RelationManager::OnAnswer(const RelationAnswer& answer)
{
    Listeners.Notify([&](IRelationEvent& listener) { listener.OnRelationAnswer(answer); });
}

void RelationManager::OnRemoval(const RelationRemoval& removal)
{
    const Relation* known = FindRelation(removal.Kind, removal.Role);
    if (!known)
    {
        return;
    }
    // The copy is needed because the entry is erased before the listeners hear of it. When they
    // do, the lists no longer have him.
    const Relation removed = *known;
    Lists[size_t(removal.Kind)].erase(removal.Role);
    TellChanged();
    Listeners.Notify([&](IRelationEvent& listener) { listener.OnRelationRemoved(removed); });
}

void RelationManager::OnAddition(const RelationAddition& addition)
{
    if (Put(addition.New))
    {
        TellChanged();
        // Taken from the list and not from the notice, since only the entry there has the details
        // that Put carried over.
        const Relation added = *FindRelation(addition.New.Kind, addition.New.Role);
        Listeners.Notify([&](IRelationEvent& listener) { listener.OnRelationAdded(added); });
    }
}
