#pragma once

#include "logic/guild/UnionRecords.h"
#include "practice/server/social/Village.h"

#include <memory>
#include <optional>

class PracticePerson;
class PracticeRecord;

// The guilds of the practice world. Mei leads the Willow Guard, and its neighbours lead an alliance. Who founds one is
// its master; whom others take is an elder, so that he may build.
class PracticeGuilds
{
public:
    explicit PracticeGuilds(PracticeField& field);

    void OnPlayerCame();
    bool HasPlayer(uint32_t guild) const; // among its members

    bool HasGuild(uint32_t id) { return Find(id) != nullptr; }
    bool HasUnion(uint32_t id) { return FindUnion(id) != nullptr; }
    bool HasRole(uint32_t id) { return FindRole(id).has_value(); } // somewhere in the world

    // Somebody wants the player in her guild, or to join his; or it is about alliances. False when that makes no sense.
    bool Invite(const std::u16string& name);
    bool Apply(const std::u16string& name);

    // What the game asks.
    static constexpr uint16_t Requests[] = {24600, 24602, 24605, 24612, 24613, 24614, 24615, 24616, 24618,
                                            24619, 24620, 24621, 24622, 24623, 24624, 24625, 24626, 24627,
                                            24629, 24630, 24631, 24632, 24633, 24634, 24635, 24636};
    void OnRequest(const NetMessage& request);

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
    void SetWords(const NetMessage& request);
    void SetChairman(uint32_t role);
    void SetDuty(uint32_t role, ConsortiaDuty duty);
    void JoinUnion(Guild& guild, uint32_t alliance);
    void OnGuildRequest(const NetMessage& request);
    void OnUnionRequest(const NetMessage& request);
    void AnswerInvitation(const std::u16string& name, uint32_t role);

    void TellGuilds(const std::vector<const Guild*>& guilds);
    void TellUnions();
    void TellPlayer(uint32_t role);
    void TellMembers(const Guild& guild, const std::vector<uint32_t>& roles);
    void TellWords(uint32_t id, ConsortiaWords::Kind kind, const std::u16string& text);
    void TellOwn();

    PracticeField& Field;
    ConsortiaRules Rules;
    std::vector<std::unique_ptr<Guild>> Guilds;
    std::vector<std::unique_ptr<PracticeVillage>> Ruins; // of guilds that have ended: some work may still go on
    std::vector<Alliance> Unions;
    std::map<uint32_t, RoleRecord> Away; // as they were last; the player, too, once he has another hero
    uint32_t LastGuild = 500, LastUnion = 800;
};
