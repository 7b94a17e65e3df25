#pragma once

#include "practice/server/Area.h"
#include "records/MountRecords.h"

#include <map>
#include <optional>

// The player's mounts. He has a horse, and two more places; Lin rides, too.
class PracticeMounts final : public PracticeArea
{
public:
    explicit PracticeMounts(PracticeField& field);

    void OnPlayerCame() override; // to his map
    // He gets on, or off. Nobody can who is frozen or has fallen.
    void Ride();
    // He does when he fights, falls or opens a stall.
    void GetOff();
    void OnPlayerFell() override { GetOff(); }

private:
    struct Stable
    {
        void Pass(auto& fields)
        {
            constexpr uint8_t none = MountGridCount;
            uint8_t ready = Ready.value_or(none);
            fields(Grids, ready);
            Ready = ready < none ? std::optional(ready) : std::nullopt;
        }

        MountGrids Grids;
        std::optional<uint8_t> Ready; // a place
        bool IsRiding = false;
    };
    Stable& GetStable();

    void OnStrengthenWanted(const StrengthenMountRequest& request);
    void OnEquipWanted(const EquipMountRequest& request);
    void OnAbandonWanted(const AbandonMountRequest& request);
    bool HasMount(uint8_t grid);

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
