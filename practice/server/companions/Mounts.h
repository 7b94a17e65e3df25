#pragma once

#include "logic/mount/MountGridManager.h"
#include "practice/server/Area.h"

// The player's mounts. He has a horse, and two more places; Lin rides, too.
class PracticeMounts final : public PracticeArea
{
public:
    explicit PracticeMounts(PracticeField& field);

    void OnPlayerCame() override; // to his map
    // He gets on, or off. Nobody can who is frozen or has fallen.
    void Ride();
    // Whoever fights, falls or opens a stall does.
    void GetOff();
    void OnPlayerFell() override { GetOff(); }

private:
    struct Stable
    {
        MountGrids Grids;
        std::optional<uint8_t> Ready; // a place
        bool IsRiding = false;
    };
    Stable& GetStable();

    void OnStrengthenWanted(const NetMessage& request);
    void OnEquipWanted(const NetMessage& request);
    void OnAbandonWanted(const NetMessage& request);
    std::optional<uint8_t> ReadGrid(const NetMessage& request);

    void Strengthen(uint8_t grid);
    void Equip(std::optional<uint8_t> grid);
    void Abandon(uint8_t grid);
    void TellGrid(uint8_t grid);
    void TellStatus(uint32_t object, uint16_t status, bool isOn);
    // All that the ready one gives at that level.
    void TellReady(uint8_t level, bool isOn);
    void TellSpeed();

    std::map<uint32_t, Stable> Stables; // by role
};
