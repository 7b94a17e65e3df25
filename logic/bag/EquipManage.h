#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainers.h"
#include "records/ThingUseRecords.h"

// What became of a wish to put something on or take it off.
enum class EquipResult : uint8_t
{
    Sent = 0,
    NotEquipment = 1,
    WrongSlot = 2,
    WrongClass = 3,
    WrongRace = 4,
    LevelTooLow = 5,
    WrongSex = 6,
    NotAppraised = 7,
    NothingWorn = 100,
    SlotTaken = 101,
    BagFull = 102,
    Impossible = 104
};

// May forbid it for a time: an open stall.
class IEquipEquipmentCheck : public virtual ListenerBase
{
public:
    virtual bool CanEquip(int32_t /*wornSlot*/, const Equipment& /*piece*/) { return true; }
    virtual bool CanUnequip(int32_t /*wornSlot*/, const Equipment& /*piece*/) { return true; }

protected:
    ~IEquipEquipmentCheck() = default;
};

// Puts on and takes off what the player wears: thirteen pieces, each in the slot for its type.
class EquipManage final : public GameManager, public RecordReceiver, public Singleton<EquipManage>
{
public:
    static constexpr int32_t AnySlot = -1;

    void SetUp() override { Receive(&EquipManage::OnAnswer); }

    void AddEquipCheck(IEquipEquipmentCheck* check) { Checks.Add(check); }

    // Null for an empty slot.
    const Equipment* GetEquipment(int32_t wornSlot) const;

    // From a bag. What is worn there comes into its place.
    EquipResult Equip(const ThingPlace& place, int32_t wornSlot = AnySlot);
    // Into its bag.
    EquipResult Unequip(int32_t wornSlot, int32_t bagSlot = AnySlot);
    // The player reads why not.
    static void ShowEquipError(EquipResult result);

private:
    EquipResult CheckWearer(const Equipment& piece) const;
    void OnAnswer(const EquipAnswer& answer);

    Register<IEquipEquipmentCheck> Checks;
};
