#pragma once

#include "logic/mount/MountGridManager.h"

class NetMessage;
class PracticeField;

// The player's mounts. He has a horse, and two more places; Lin rides, too.
class PracticeMounts
{
public:
    explicit PracticeMounts(PracticeField& field) : Field(field) {}

    void OnPlayerCame(); // to his map
    // He gets on, or off. Nobody can who is frozen or has fallen.
    void Ride();
    // Whoever fights, falls or opens a stall does.
    void GetOff();

    // What the game asks.
    static constexpr uint16_t Requests[] = {28002, 28004, 28006};
    void OnRequest(const NetMessage& request);

private:
    struct Stable
    {
        MountGrids Grids;
        std::optional<uint8_t> Ready; // a place
        bool IsRiding = false;
    };
    Stable& GetStable();

    void Strengthen(uint8_t grid);
    void Equip(std::optional<uint8_t> grid);
    void Abandon(uint8_t grid);
    void TellGrid(uint8_t grid);
    void TellStatus(uint32_t object, uint16_t status, bool isOn);
    // All that the ready one gives at that level.
    void TellReady(uint8_t level, bool isOn);
    void TellSpeed();

    PracticeField& Field;
    std::map<uint32_t, Stable> Stables; // by role
};
