#pragma once

#include "practice/server/Area.h"
#include "records/AutomationRecords.h"

#include <map>

struct ItemBaseAttribute;

// The help of the game for the player. The server keeps how he wants it, and each minute of automatic
// fighting takes some of his energy for that.
class PracticeHelpers final : public PracticeArea
{
public:
    explicit PracticeHelpers(PracticeField& field);

    void OnRemembered(uint64_t asleep) override;
    void OnPlayerCame() override; // to his map
    void Eat(const ItemBaseAttribute& kind);
    uint32_t GetEnergy() { return GetWishes().Energy; }

    static constexpr uint32_t MostEnergy = 100;

private:
    struct Wishes
    {
        void Pass(auto& fields) { fields(Options, Rules, Energy, ServiceEnd); }

        AutoFightOptions Options;
        BattleHelpUnits Rules{};
        uint32_t Energy = MostEnergy;
        uint32_t Fight = 0; // the number of the present one
        uint64_t ServiceEnd = 0;
    };
    Wishes& GetWishes();

    void OnFightWanted(const AutoFightState& wish) { SetFighting(wish.IsRunning); }
    void KeepOptions(const AutoFightOptions& options) { GetWishes().Options = options; }
    void KeepRules(const BattleHelpSettings& settings) { GetWishes().Rules = settings.Units; }
    void BeginService(const BattleHelpServiceRequest& request);

    void SetFighting(bool isFighting);
    void PayLater(uint32_t fight);
    void TellEnergy();
    void TellService();

    std::map<uint32_t, Wishes> All; // by role
    uint32_t Fights = 0;
};
