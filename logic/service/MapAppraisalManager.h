#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/WorkService.h"

// An NPC reads treasure maps: the more experienced the player, the more it costs.
class MapAppraisalManager final : public WorkService, public Singleton<MapAppraisalManager>
{
public:
    static constexpr int32_t MapSlot = 0, ReadMap = 0;

    MapAppraisalManager();

    void SetUp() override;

    const char* Check(const Thing& thing, int32_t slot) const override;
    uint32_t GetCost() const; // 0 for a level that the table does not have
    void RequestAppraisal();

private:
    const char* GetLockedText() const override { return "AM_InputMapError"; }
    void OnAppraised(const ReadMapAnswer& answer);

    std::map<uint16_t, uint32_t> Prices; // by the player's level
};
