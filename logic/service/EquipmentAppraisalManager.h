#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/WorkService.h"

// Finds out what unknown equipment can do: an NPC does it for money, and a reel once.
class EquipmentAppraisalManager final : public WorkService, public Singleton<EquipmentAppraisalManager>
{
public:
    static constexpr int32_t PieceSlot = 0, OneByNpc = 0;

    EquipmentAppraisalManager();

    void SetUp() override;

    const char* Check(const Thing& thing, int32_t slot) const override;

    // Of the piece that lies there; 0 without one.
    uint64_t GetCost() const;
    void RequestAppraisal();

    // The player chooses a piece with the mouse, in his bag or among those that he wears. False when the reel is not
    // free.
    bool BeginReel(const ThingPlace& reel);

private:
    static constexpr int32_t AllSlot = 1, ReelSlot = 2;

    void Begin(int32_t entry, uint32_t npc) override;
    bool Refuse(const char* key, const Thing* thing) const override;
    const char* GetLockedText() const override { return "EAR_6"; }
    void StopWaiting() override;

    void AskForAll(uint32_t npc);
    void AppraiseAll(uint32_t npc, uint64_t price);
    void UseReel(const ThingPlace& reel, const ThingPlace& piece);

    void OnAppraised(const AppraisalAnswer& answer);
    void OnReelUsed(const ReelAnswer& answer);
};
