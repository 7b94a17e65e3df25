#pragma once

#include "logic/world/object/GameObjectPropertyManager.h"
#include "UILogic/service/WorkWindow.h"
#include "UILogic/window/GaugeBar.h"

// One that also shows the energy that the player has won.
class EnergyWindow : public WorkWindow, public IGameObjectPropertyEvent
{
protected:
    ~EnergyWindow() = default;
    void AddEnergy(int32_t bar, int32_t text);

private:
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;
    void ShowEnergy();

    GaugeBar Bar;
    UI::ElementRef<> Text;
};

// Makes a piece stronger by one.
class EquipBaseAttribIntensifyUI final : public GameManager,
                                         public EnergyWindow,
                                         public Singleton<EquipBaseAttribIntensifyUI>
{
public:
    void SetUp() override;
    // Everywhere, without an NPC.
    static void Toggle();

private:
    void Refresh() override;
};

// Raises the limit of how strong a piece can be.
class EquipIntensifyNumAppendUI final : public GameManager,
                                        public WorkWindow,
                                        public Singleton<EquipIntensifyNumAppendUI>
{
public:
    void SetUp() override;
};

// Energy goes from boxes to the player …
class EquipEnergyImportUI final : public GameManager, public EnergyWindow, public Singleton<EquipEnergyImportUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
};

// … and into an empty one.
class EquipEnergyExportUI final : public GameManager, public EnergyWindow, public Singleton<EquipEnergyExportUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
};
