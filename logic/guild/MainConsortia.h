#pragma once

#include "core/message/RecordReceiver.h"
#include "logic/guild/BuildingManager.h"
#include "logic/guild/Consortia.h"
#include "logic/guild/ConsortiaNoticeRegister.h"
#include "logic/guild/ConsortiaRights.h"

#include <map>

// The guild that the player belongs to, if he does: its members, words and village. Members are roles.
class MainConsortia final : public RecordReceiver
{
public:
    void SetUp();

    bool HasConsortia() const { return Data.Id != 0; }
    uint32_t GetId() const { return Data.Id; }
    const std::u16string& GetName() const { return Data.Name; }
    uint32_t GetUnion() const { return Data.Union; } // 0 for none
    const ResourceSet& GetResources() const { return Data.Resources; }
    // All that there is to know of any guild, as it is now.
    Consortia Describe() const;

    const std::map<uint32_t, ConsortiaMember>& GetMemberTable() const { return Members; }
    const ConsortiaMember* FindMember(uint32_t role) const; // null for others
    const ConsortiaMember* GetChairman() const;
    BuildingManager& GetBuildingManager() { return Buildings; }
    const BuildingManager& GetBuildingManager() const { return Buildings; }

    // What the player may do in it, by his duty.
    bool May(ConsortiaAction action) const;

    // What is in his way: the result of success when nothing is.
    ConsortiaResult CheckKick(uint32_t member) const;                     // Left
    ConsortiaResult CheckQuit() const;                                    // Left
    ConsortiaResult CheckDuty(uint32_t member, ConsortiaDuty duty) const; // DutyChanged
    ConsortiaResult CheckChairman(uint32_t member) const;                 // ChairmanChanged

    // The player reads why not.
    void KickMember(uint32_t member);
    void QuitConsortia();
    void SetDuty(uint32_t member, ConsortiaDuty duty);
    void ChangeChairman(uint32_t member);

    // For the members, or for everybody.
    const std::u16string& GetNotice(ConsortiaWords::Kind kind) const;
    // Also for its alliance.
    ConsortiaResult CheckNotice(const std::u16string& text, ConsortiaWords::Kind kind) const;
    void SetNotice(const std::u16string& text, ConsortiaWords::Kind kind);

    // For ConsortiaManager, which knows all guilds and tells of the change. What only members know comes in records.
    void Assign(const Consortia& guild);
    void RemoveMember(uint32_t role);
    void SetUnion(uint32_t id) { Data.Union = id; }
    void Reset();

private:
    void OnWords(const ConsortiaWords& words);
    void OnMembers(const ConsortiaMemberList& list);
    void OnMemberChanged(const ConsortiaMemberChange& change);
    void OnChairmanChanged(const ConsortiaChairmanChange& change);
    void OnDutyChanged(const ConsortiaDutyChange& change);
    void OnValues(const ConsortiaValues& values);
    void OnResources(const ConsortiaResources& resources);

    Consortia Data; // what follows from the members is left out
    std::u16string Notice;
    std::map<uint32_t, ConsortiaMember> Members; // by role
    BuildingManager Buildings{*this};
};
