#pragma once

#include "practice/server/Area.h"
#include "practice/server/social/Village.h"
#include "records/UnionRecords.h"

#include <memory>
#include <optional>

class PracticePerson;

// The guilds of the practice world. Mei leads the Willow Guard, and its neighbours lead an alliance. A player who
// founds one is its master; one who joins another is an elder, so that he may build.
class PracticeGuilds final : public PracticeArea
{
public:
    explicit PracticeGuilds(PracticeField& field);

    void Pass(auto& fields);
    void OnRemembered(uint64_t asleep) override;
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
        void Pass(auto& fields) { fields(Id, Name, Chairman, Notice, Declaration, Union, Members, *Village); }

        uint32_t Id = 0;
        std::u16string Name, Chairman, Notice, Declaration;
        uint32_t Union = 0;
        std::map<uint32_t, ConsortiaDuty> Members; // by role; not all are known
        std::unique_ptr<PracticeVillage> Village;
    };
    struct Alliance
    {
        void Pass(auto& fields) { fields(Id, Leader, Name, Notice); }

        uint32_t Id = 0, Leader = 0;
        std::u16string Name, Notice;
    };

    // Requests that only a member of a guild may make.
    template <typename Kind>
    void OnOwn(void (PracticeGuilds::*answer)(const Kind&, Guild&));
    template <typename Kind>
    void OnVillage(void (PracticeVillage::*answer)(const Kind&)); // of his guild

    void TellGuild(const ConsortiaRequest& request);
    void OnUnionsWanted(const UnionRequest&) { TellUnions(); }
    void OnFounded(const ConsortiaFounding& founding);
    void OnInvitationAnswered(const ConsortiaInvitationAnswer& answer);
    void OnApplied(const ConsortiaApplication& application);
    void SetWords(const WriteWordsRequest& words, Guild&);
    void LetGo(const ConsortiaMemberLeft& left, Guild&) { Leave(left.Role); }
    void LeaveUnion(const UnionGuildLeft& left, Guild&);
    void SetChairman(const ConsortiaChairmanChange& change, Guild& own);
    void SetDuty(const ConsortiaDutyChange& change, Guild& own);
    void OnInvitation(const ConsortiaInvitation& invitation, Guild&);
    void OnApplicationAnswered(const ConsortiaApplicationAnswer& answer, Guild& own);
    void FoundUnion(const UnionFounding& founding, Guild& own);
    void ApplyToUnion(const UnionApplication& application, Guild&);
    void OnUnionApplicationAnswered(const UnionApplicationAnswer& answer, Guild& own);
    void InviteToUnion(const UnionInvitation& invitation, Guild&);
    void OnUnionInvitationAnswered(const UnionInvitationAnswer& answer, Guild& own);

    void Answer(auto wish, ConsortiaResult given);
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
