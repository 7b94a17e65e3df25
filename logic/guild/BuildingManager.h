#pragma once

#include "core/message/RecordReceiver.h"
#include "logic/guild/ConsortiaConfig.h"
#include "records/BuildingRecords.h"

#include <map>

class MainConsortia;

// What stands in the village of the player's guild, and what is being built there. Each wish is checked first, and
// holds the thing that it takes until the server has answered.
class BuildingManager final : public RecordReceiver
{
public:
    explicit BuildingManager(const MainConsortia& guild) : Guild(guild) {}
    void SetUp();
    void Reset(); // he has left it

    struct Building
    {
        uint8_t Level = 0;     // 0: it is ordered, or could be
        uint32_t Owner = 0;    // of a shrine: the member who keeps it
        ShrineValues Values{}; // that he adds
    };
    // Null when there is none. A single building always has one.
    const Building* FindBuilding(const BuildingId& id) const;
    uint8_t GetLevel(const BuildingId& id) const; // 0 without one
    // Those that stand, are being built or are ordered.
    std::vector<BuildingId> GetBuildings(BuildingKind kind) const;

    const std::array<ConstructionSlot, ConstructionSlotCount>& GetConstructionSlots() const { return Slots; }
    const std::vector<BuildingId>& GetWaitingList() const { return Waiting; }
    // Where it is being built; null for nowhere.
    const ConstructionSlot* FindSite(const BuildingId& id) const;
    bool IsOrdered(const BuildingId& id) const; // or being built
    // Whatever has to stand before that level does.
    bool HasFather(const BuildingLevelRecord& level) const;

    void Build(BuildingKind kind);
    void Upgrade(const BuildingId& id);
    // A building of level 0 is built, any other one upgraded.
    void Advance(const BuildingId& id) { GetLevel(id) == 0 ? Build(id.Kind) : Upgrade(id); }
    void CancelOrder(const BuildingId& id);
    // So many of a thing in the bag.
    void UseSpeedItems(uint32_t item, uint32_t count);
    void UseQueueItems(uint32_t item, uint32_t count); // for the second site

    // Of shrines.
    const std::map<uint32_t, ShrineValues>& GetCandidateTable() const { return Candidates; } // by role
    void RequestCandidates(const BuildingId& shrine);
    void AssignOwner(const BuildingId& shrine, uint32_t member);
    bool IsOwner(const BuildingId& shrine) const; // the player
    void RenewOwnValues(const BuildingId& shrine);
    void StepDown(const BuildingId& shrine);

private:
    void OnConstruction(const ConstructionNotice& notice);
    void OnLevels(const BuildingLevels& levels);
    template <typename Notice>
    void OnShrine(const Notice& notice);
    void OnOwner(const ShrineOwnerChange& change);
    void OnCandidate(const ShrineCandidate& candidate);
    template <typename Answer>
    void OnAnswer(const Answer& answer);
    void OnSteppedDown(const ShrineStepDown& answer);
    void OnCancelled(const OrderCancellation& cancelled);

    ConsortiaResult CheckBuild(BuildingKind kind) const;
    ConsortiaResult CheckUpgrade(const BuildingId& id) const;
    bool HasFreePlace() const;
    Building* FindShrine(const BuildingId& id);
    template <typename Wish>
    void Order(const BuildingId& id);

    const MainConsortia& Guild;
    std::map<BuildingId, Building> Buildings;
    std::array<ConstructionSlot, ConstructionSlotCount> Slots;
    std::vector<BuildingId> Waiting; // of no kind: there is room
    std::map<uint32_t, ShrineValues> Candidates;
};
