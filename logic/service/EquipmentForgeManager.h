#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/BaseConsolidateInfo.h"
#include "logic/service/WorkService.h"

// The windows of the forge, as its talk entries number them.
enum class ForgeWork : int32_t
{
    RaiseLimit = 0,
    Strengthen = 1,
    ExportEnergy = 2,
    ImportEnergy = 3
};

enum ForgeSlot : int32_t
{
    FullBox = 0, // of energy
    EmptyBox = 1,
    StrengthenedPiece = 2,
    LimitMaterial = 3,
    LimitPiece = 4
};

// Makes equipment stronger, for money and for energy that the player has won in fights. Boxes keep that for later.
class EquipmentForgeManager final : public WorkService, public Singleton<EquipmentForgeManager>
{
public:
    EquipmentForgeManager();

    void SetUp() override;

    const char* Check(const Thing& thing, int32_t slot) const override;

    // What the next level of the piece takes; null without one.
    const BaseConsolidateInfo::Level* FindNextLevel() const;
    // Of the boxes that are used.
    uint64_t GetBoxEnergy(ForgeSlot slot) const;
    // How many full boxes of the stack are used: one at least.
    uint32_t GetBoxCount() const;
    void SetBoxCount(uint32_t count);
    // More than the player can hold would come out of them.
    bool IsTooMuchEnergy() const;

    // The player reads why not.
    void RequestStrengthen();
    void RequestRaiseLimit();
    void RequestImport();
    void RequestExport();

private:
    int32_t GetBase(int32_t slot) const override { return slot == LimitMaterial ? int32_t(LimitPiece) : slot; }
    void OnPut(int32_t slot) override;
    Material GetMaterial() const override;

    void TellIfAtLimit() const;
    const char* CheckStrengthen() const;
    const char* CheckRaiseLimit() const;
    const char* CheckExport() const;

    void OnStrengthened(const StrengthenAnswer& answer);
    void OnLimitRaised(const RaiseLimitAnswer& answer);
    void OnImported(const ImportEnergyAnswer& answer);
    void OnExported(const ExportEnergyAnswer& answer);
    // Whether it was asked for, and is done.
    bool Finish(bool isDone, const char* success, const char* failure);

    uint32_t BoxCount = 1;
};
