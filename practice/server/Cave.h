#pragma once

#include "practice/server/Guides.h"
#include "records/RepetitionRecords.h"

#include <glm/vec2.hpp>

class PracticeMonster;

// The cave belongs to the player alone for a while: its wolves have to fall before the time is over. He comes in
// through its mouth or with a villager, and goes when he likes.
class PracticeCave final : public PracticeArea
{
public:
    explicit PracticeCave(PracticeField& field);

    void Enter(PracticeActivity activity); // once he has read what is said to him
    void OnPlayerEntered() override;
    void OnPlayerCame() override; // to his map
    void OnPlayerWalked() override;
    void OnKilled(const PracticeMonster& prey) override;

private:
    struct Task
    {
        uint32_t Seconds, Wolves;
    };
    Task GetTask() const;

    void OnBeginWanted(const RepetitionRequest&); // anew, by the leader
    bool IsInside() const;
    bool HasTime() const;
    void Begin();
    void SendWolves();
    void End(bool isComplete);
    void SetTime(uint32_t seconds, void (PracticeCave::*onOver)());
    void OnTimeOver() { End(false); }
    void OnClosed();
    void LeadOut(const glm::vec2& place);
    void TellTime();
    void TellProgress();

    PracticeActivity Activity = PracticeActivity::Cave; // for which he comes
    uint32_t Role = 0;                                  // whose it is
    bool IsClosing = false;
    uint64_t EndTime = 0; // until it closes, or all have to be outside
    uint32_t Times = 0;   // that have begun
    uint32_t Killed = 0;
    uint32_t Packs = 0; // of wolves that have come
};
