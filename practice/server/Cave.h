#pragma once

#include "practice/server/Guides.h"
#include "records/RepetitionRecords.h"

class PracticeMonster;

// The cave belongs to the player's team alone for a while: three wolves have to fall before the time is over.
class PracticeCave final : public PracticeArea
{
public:
    explicit PracticeCave(PracticeField& field);

    void Enter(PracticeActivity reason); // once he has read what is said to him
    void OnKilled(const PracticeMonster& prey) override;
    void OnPlayerCame() override; // to his map

private:
    void OnBeginWanted(const RepetitionRequest&) { Begin(); } // anew, by the leader
    bool IsInside() const;
    void Begin();
    void LeadOut();
    void TellTime(RepetitionSync::State state, uint32_t seconds);
    void TellProgress();
    void End(bool isComplete);

    uint32_t Visits = 0;
    uint32_t Visit = 0; // the number of the present one; 0 for none
    uint32_t Role = 0;  // whose it is
    uint64_t EndTime = 0;
    uint32_t Killed = 0;
    PracticeActivity Reason = PracticeActivity::Cave; // for which he has come
};
