#pragma once

#include "core/message/NetMessage.h"

#include <map>
#include <string>
#include <vector>

class PracticeField;
class PracticePerson;
class PracticeRecord;

// The player's team, and that of Mei, who leads the Cranes. Whoever else is there comes along.
class PracticeTeams
{
public:
    explicit PracticeTeams(PracticeField& field) : Field(field) {}

    void OnPlayerCame();
    void OnPlayerWalked();

    // She wants the player in her team, into his, or to walk behind her. False when that makes no sense.
    bool Invite(const std::u16string& name);
    bool Apply(const std::u16string& name);
    bool AskToFollow(const std::u16string& name);

    uint32_t GetId() { return GetTeam().Id; } // of the player's; 0 for none

    // What the game asks.
    static constexpr uint16_t Requests[] = {24405, 24407, 24409, 24411, 24413, 24415, 24417,
                                            24419, 24421, 24423, 24427, 24431, 24432, 24433};
    void OnRequest(const NetMessage& request);

private:
    struct Team
    {
        uint32_t Id = 0;
        std::u16string Name;
        std::vector<uint32_t> Members; // roles, the leader first; none without a team
        uint8_t CommonMode = 0, Pick = 0;
    };

    Team& GetTeam(); // the player's
    bool IsLeader();
    bool IsMember(uint32_t role);

    void OnInvited(const std::u16string& name);
    void OnInvitationAnswered(bool accepts, uint32_t inviter);
    void OnApplied(const std::u16string& name);
    void Found(const std::u16string& name, uint32_t leader);
    void Join(uint32_t role);
    void Leave(uint32_t role, bool isKicked);
    void SetLeader(uint32_t role);
    void ChangeMode(uint16_t answer, uint8_t Team::*mode, uint8_t value);
    void Follow(bool isOn);

    void TellTeam();
    void TellName(const PracticePerson& person, const std::u16string& team, uint32_t leader);
    void WriteMember(PracticeRecord& record, size_t start, uint32_t role);

    PracticeField& Field;
    std::map<uint32_t, Team> Teams; // by the player's role
    uint32_t LastTeam = 700;
    bool IsFollowed = false; // the player, by his team
};
