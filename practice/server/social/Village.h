#pragma once

#include "core/message/NetMessage.h"
#include "logic/guild/BuildingRecords.h"

#include <map>

class PracticeField;
class PracticeRecord;

// What a guild of the practice world has built, and what it is building. One order takes as long as its table says.
class PracticeVillage
{
public:
    PracticeVillage(PracticeField& field, const ConsortiaRules& rules, uint32_t guild);

    uint8_t GetLevel(const BuildingId& building) const;
    const ResourceSet& GetResources() const { return Resources; }

    void TellAll(); // to the player

    // What members of the guild ask.
    void Build(const NetMessage& request);
    void Upgrade(const NetMessage& request);
    void Cancel(const NetMessage& request);
    void Hurry(const NetMessage& request);
    void OpenSecondSite(const NetMessage& request);
    void GiveShrine(const NetMessage& request);
    void StepDown(const NetMessage& request);
    void TellCandidates(const NetMessage& request);
    void TellKeeper(const NetMessage& request);

private:
    struct Shrine
    {
        uint32_t Owner = 0;
        ShrineValues Values{};
    };

    // Null while all are busy.
    ConstructionSlot* FindFreeSite();
    bool IsOrdered(const BuildingId& building) const; // or being built
    // The first that is not built or ordered.
    BuildingId GetNext(BuildingKind kind) const;
    const ResourceSet& GetCost(const BuildingId& building) const; // of its next level
    void Order(const NetMessage& request, const BuildingId& building);
    void Begin(ConstructionSlot& site, const BuildingId& building);
    void FinishLater(size_t site, uint32_t seconds);
    void Finish(size_t site);
    void GoOn(ConstructionSlot& site);
    void Own(const BuildingId& shrine, uint32_t role);

    void Tell(PracticeRecord record); // if the player is a member
    void TellSites();
    void TellLevels(uint8_t reason, const std::vector<BuildingLevels::Entry>& levels);
    void TellResources();
    void TellShrine(const BuildingId& shrine);

    PracticeField& Field;
    const ConsortiaRules& Rules;
    const uint32_t Guild;
    std::map<BuildingId, uint8_t> Levels;
    std::map<BuildingId, Shrine> Shrines;
    std::array<ConstructionSlot, ConstructionSlotCount> Sites;
    std::vector<BuildingId> Waiting;
    ResourceSet Resources{1000, 800, 200, 800};
    std::array<uint32_t, ConstructionSlotCount> Orders{}; // that each site has had
};
