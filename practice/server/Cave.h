#pragma once

#include <cstdint>

class NetMessage;
class PracticeField;
class PracticeMonster;

// The cave belongs to the player's team alone for a while: three wolves have to fall before the time is over.
class PracticeCave
{
public:
    explicit PracticeCave(PracticeField& field) : Field(field) {}

    void Enter(); // once he has read what is said to him
    void OnKilled(const PracticeMonster& prey);
    void OnPlayerCame(); // to his map

    // What the game asks: the leader begins it anew.
    static constexpr uint16_t Requests[] = {25606};
    void OnRequest(const NetMessage&) { Begin(); }

private:
    bool IsInside() const;
    void Begin();
    void LeadOut();
    void TellTime(uint8_t code, uint32_t seconds);
    void TellProgress();
    void End(bool isComplete);

    PracticeField& Field;
    uint32_t Visits = 0;
    uint32_t Visit = 0; // the number of the present one; 0 for none
    uint32_t Role = 0;  // whose it is
    uint64_t EndTime = 0;
    uint32_t Killed = 0;
};
