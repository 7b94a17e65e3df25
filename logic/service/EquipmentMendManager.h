#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/WorkService.h"

// What is worn off, an NPC makes as good as new for money. Jewels do not wear off.
class EquipmentMendManager final : public GameManager, public RecordReceiver, public Singleton<EquipmentMendManager>
{
public:
    void SetUp() override;

    // From 0 to 1.
    static float GetCondition(const Equipment& piece);

    static uint32_t GetMendCost(const Equipment& piece);
    // Of all that the player wears.
    uint32_t GetMendAllCost() const;

    // The player reads why not. Without an NPC nothing happens.
    void MendOne(uint32_t npc, const ThingPlace& place);
    bool CanMendAll() const;
    void MendAll(uint32_t npc);

private:
    void OnMended(const MendAnswer& answer);
    void OnAllMended(const MendAllAnswer& answer);
};
