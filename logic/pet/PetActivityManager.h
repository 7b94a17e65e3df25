#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/pet/PetEventHub.h"
#include "records/PetRecords.h"

#include <map>

// Work, training or a quest of a pet. Every ten minutes bring something.
struct PetActivity
{
    PetActivityKind Kind;
    uint32_t Item; // that helps; 0 for none
    int64_t Start;
    uint32_t Seconds;

    uint32_t GetSecondsLeft() const;
    uint32_t GetCurrentAward() const { return GetAward(Seconds - GetSecondsLeft()); }
    uint32_t GetTotalAward() const { return GetAward(Seconds); }

private:
    uint32_t GetAward(uint32_t seconds) const;
};

// Pets that are not out can work for energy, train for experience, or go on a quest.
class PetActivityManager final : public GameManager,
                                 public RecordReceiver,
                                 public IPetEvent,
                                 public Singleton<PetActivityManager>
{
public:
    void SetUp() override;

    const PetActivity* FindActivity(uint32_t pet) const;                                // null for none
    const std::map<uint32_t, PetActivity>& GetActivities() const { return Activities; } // by pet

    // The player reads why not.
    bool CanStart(PetActivityKind kind, uint32_t pet) const;
    void RequestStart(PetActivityKind kind, uint32_t pet, uint32_t item);
    // He is asked first.
    void AskStop(uint32_t pet);

private:
    void OnBegun(const PetActivityBegun& begun);
    void OnEnded(const PetActivityEnded& ended);
    void OnPetsChanged() override;

    std::map<uint32_t, PetActivity> Activities;
};
