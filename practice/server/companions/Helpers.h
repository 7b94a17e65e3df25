#pragma once

#include "logic/automation/AutoFightLogic.h"
#include "practice/server/Area.h"

#include <map>
#include <vector>

struct ItemBaseAttribute;

// What the game may do for the player by itself. The server keeps how he wants it, and each minute of automatic
// fighting takes some of his energy for that.
class PracticeHelpers final : public PracticeArea
{
public:
    explicit PracticeHelpers(PracticeField& field);

    void OnPlayerCame() override; // to his map
    void Eat(const ItemBaseAttribute& kind);
    uint32_t GetEnergy() { return GetWishes().Energy; }

    static constexpr uint32_t MostEnergy = 100;

private:
    struct Wishes
    {
        std::map<uint16_t, std::vector<std::byte>> Settings; // as the game has sent them, by their numbers
        uint32_t Energy = MostEnergy;
        uint32_t Fight = 0; // the number of the present one
        uint64_t ServiceEnd = 0;
    };
    Wishes& GetWishes();

    void SetFighting(const NetMessage& request);
    void Keep(const NetMessage& request); // as he wants it
    void BeginService(const NetMessage& request);

    void SetFighting(bool isFighting);
    void PayLater(uint32_t fight);
    void TellEnergy();
    void TellService();

    std::map<uint32_t, Wishes> All; // by role
    uint32_t Fights = 0;
};
