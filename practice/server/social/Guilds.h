#pragma once

#include "logic/guild/UnionRecords.h"
#include "practice/server/Area.h"
#include "practice/server/social/Village.h"

#include <memory>
#include <optional>

class PracticePerson;
class PracticeRecord;

// The guilds of the practice world. Mei leads the Willow Guard, and its neighbours lead an alliance. Who founds one is
// its master; whom others take is an elder, so that he may build.
class PracticeGuilds final : public PracticeArea
{
public:
    explicit PracticeGuilds(PracticeField& field);

    void OnPlayerCame() override;
    bool IsKnown(const RequestId& id) override;
    bool HasPlayer(uint32_t guild) const;              // among its members
    std::vector<uint32_t> ListMembers(uint32_t guild); // their roles

    // Somebody wants the player in her guild, or to join his; or it is about alliances. False when that makes no sense.
    bool Invite(const std::u16string& name);
    bool Apply(const std::u16string& name);

private:
    struct Guild
    {
        uint32_t Id = 0;
        std::u16string Name, Chairman, Notice, Declaration;
        uint32_t Union = 0;
        std::map<uint32_t, ConsortiaDuty> Members; // by role; not all are known
        std::unique_ptr<PracticeVillage> Village;
    };
    struct Alliance
    {
        uint32_t Id, Leader;
        std::u16string Name, Notice;
    };

    void OnOwn(uint16_t identifier, void (PracticeGuilds::*answer)(const NetMessage&, Guild&));
    void OnVillage(uint16_t identifier, void (PracticeVillage::*answer)(const NetMessage&)); // of his guild

    void TellGuild(const NetMessage& request);
    void OnUnionsWanted(const NetMessage& request);
    void Found(const NetMessage& request);
    void OnInvitationAnswered(const NetMessage& request);
    void OnApplied(const NetMessage& request);
    void SetWords(const NetMessage& request, Guild& own);
    void LetGo(const NetMessage& request, Guild& own);
    void LeaveUnion(const NetMessage& request, Guild& own);
    void SetChairman(const NetMessage& request, Guild& own);
    void SetDuty(const NetMessage& request, Guild& own);
    void OnInvitation(const NetMessage& request, Guild& own);
    void OnApplicationAnswered(const NetMessage& request, Guild& own);
    void FoundUnion(const NetMessage& request, Guild& own);
    void ApplyToUnion(const NetMessage& request, Guild& own);
    void OnUnionApplicationAnswered(const NetMessage& request, Guild& own);
    void InviteToUnion(const NetMessage& request, Guild& own);
    void OnUnionInvitationAnswered(const NetMessage& request, Guild& own);

    Guild& Found(const std::u16string& name);
    Guild* Find(uint32_t id);
    Guild* FindGuildOf(uint32_t role); // null for none
    Guild* GetOwn();
    Alliance* FindUnion(uint32_t id);
    std::optional<RoleRecord> FindRole(uint32_t role);
    uint32_t FindRoleId(const std::u16string& name);

    void Join(Guild& guild, uint32_t role, ConsortiaDuty duty);
    void Leave(uint32_t role);
    bool OfferAlliance(const Guild& own);
    void JoinUnion(Guild& guild, uint32_t alliance);
    void AnswerInvitation(const std::u16string& name, uint32_t role);

    void TellGuilds(const std::vector<const Guild*>& guilds);
    void TellUnions();
    void TellPlayer(uint32_t role);
    void TellMembers(const Guild& guild, const std::vector<uint32_t>& roles);
    void TellWords(uint32_t id, ConsortiaWords::Kind kind, const std::u16string& text);
    void TellOwn();

    ConsortiaRules Rules;
    std::vector<std::unique_ptr<Guild>> Guilds;
    std::vector<std::unique_ptr<PracticeVillage>> Ruins; // of guilds that have ended: some work may still go on
    std::vector<Alliance> Unions;
    std::map<uint32_t, RoleRecord> Away; // as they were last; the player, too, once he has another hero
    uint32_t LastGuild = 500, LastUnion = 800;
};
