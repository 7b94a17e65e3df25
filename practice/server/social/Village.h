#pragma once

#include "logic/guild/ConsortiaRules.h"

#include <map>

class PracticeField;

// The buildings of a guild of the practice world, and its orders for more. One order takes as long as its table says.
class PracticeVillage
{
public:
    PracticeVillage(PracticeField& field, const ConsortiaRules& rules, uint32_t guild);
    void Pass(auto& fields) { fields(Guild, Levels, Shrines, Sites, Sites[1].IsOpen, Waiting, Resources); }
    void GoOnBuilding(); // what an earlier server has begun

    uint8_t GetLevel(const BuildingId& building) const;
    const ResourceSet& GetResources() const { return Resources; }

    void TellAll(); // to the player

    // Requests of members of the guild.
    void Build(const BuildOrder& order);
    void Upgrade(const UpgradeOrder& order);
    void Cancel(const OrderCancellation& order);
    void Hurry(const HurryOrder& order);
    void OpenSecondSite(const SiteOrder& order);
    void GiveShrine(const ShrineOwnerChange& change);
    void StepDown(const ShrineStepDown& wish);
    void TellCandidates(const ShrineCandidatesRequest&);
    void TellKeeper(const ShrineRenewalRequest& request);

private:
    struct Shrine
    {
        void Pass(auto& fields) { fields(Owner, Values); }

        uint32_t Owner = 0;
        ShrineValues Values{};
    };

    // Null while all are busy.
    ConstructionSlot* FindFreeSite();
    bool IsOrdered(const BuildingId& building) const; // or being built
    // The first that is not built or ordered.
    BuildingId GetNext(BuildingKind kind) const;
    const ResourceSet& GetCost(const BuildingId& building) const; // of its next level
    ConsortiaResult Order(const BuildingId& building, bool isNew, int16_t slot);
    void Begin(ConstructionSlot& site, const BuildingId& building);
    void FinishLater(size_t site, uint32_t seconds);
    void Finish(size_t site);
    void GoOn(ConstructionSlot& site);
    void Own(const BuildingId& shrine, uint32_t role);

    void Tell(auto record); // if the player is a member
    void Answer(auto wish, ConsortiaResult given);
    void TellSites();
    void TellLevels(BuildingLevels::Reason reason, const std::vector<BuildingLevels::Entry>& levels);
    void TellResources();
    void TellShrine(const BuildingId& shrine);

    PracticeField& Field;
    const ConsortiaRules& Rules;
    uint32_t Guild;
    std::map<BuildingId, uint8_t> Levels;
    std::map<BuildingId, Shrine> Shrines;
    std::array<ConstructionSlot, ConstructionSlotCount> Sites;
    std::vector<BuildingId> Waiting;
    ResourceSet Resources{1000, 800, 200, 800};
    std::array<uint32_t, ConstructionSlotCount> Orders{}; // that each site has had
};
