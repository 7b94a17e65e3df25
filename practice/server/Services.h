#pragma once

#include "logic/service/BaseConsolidateInfo.h"
#include "logic/service/BijouBesetInfo.h"
#include "practice/server/Area.h"
#include "records/ServiceRecords.h"
#include "records/ThingUseRecords.h"

#include <map>

struct PracticeMonster;

// What the people of the meadow do to the player's things. They ask as much as the game's own tables say, and of all
// that can fail every third attempt does.
class PracticeServices final : public PracticeArea
{
public:
    explicit PracticeServices(PracticeField& field);

    void OnPlayerCame() override; // to his map
    // It leaves energy, and has been hard on what he wears.
    void OnKilled(const PracticeMonster& prey) override;

    // Does what the game asks for, or says that it was not done.
    void Answer(const NetMessage& request, bool isWilling = true);

private:
    // Null for anything but equipment, in a bag or worn.
    EquipmentRecord* FindPiece(const ThingPlace& place);
    ItemRecord* FindItem(const ThingPlace& place);
    uint32_t GetLevel(const EquipmentRecord& piece) const;
    bool Succeeds(uint32_t probability);
    // Takes so many out of these stacks, and the money, if he has both.
    bool TakeFrom(std::span<const ThingPlace> stacks, uint32_t thing, uint32_t count, uint32_t money = 0);
    void TellEnergy(uint32_t prey = 0);
    void WearOff(); // all that he wears, by a little

    // Each says whether the work was done, and the game hears it.
    template <typename Request>
    void Serve(bool (PracticeServices::*work)(const Request&));
    bool Strengthen(const StrengthenRequest& request);
    bool RaiseLimit(const RaiseLimitRequest& request);
    bool ImportEnergy(const ImportEnergyRequest& request);
    bool ExportEnergy(const ExportEnergyRequest& request);
    bool SetGem(const SetGemRequest& request);
    bool RemoveGem(const RemoveGemRequest& request);
    bool Drill(const DrillRequest& request);
    bool Blend(const BlendRequest& request);
    bool Appraise(const ThingPlace& place, bool isPaid);
    bool AppraiseByNpc(const AppraiseRequest& request);
    bool AppraiseByReel(const ReelRequest& request);
    bool Mend(const ThingPlace& place);
    bool MendOne(const MendRequest& request) { return Mend(request.Piece); }
    bool MendAll(const MendAllRequest&);
    bool ReadMap(const ReadMapRequest& request);
    bool Enlarge(const EnlargeRequest& request);
    bool EnlargeByItem(const UseSackRequest& request);
    bool OpenBox(const OpenBoxRequest& request);

    std::map<uint16_t, std::function<void(const NetMessage& request, bool isWilling)>> Works; // by the requests
    BaseConsolidateInfo Strengths;
    BijouBesetInfo Gems;
    std::map<uint32_t, uint32_t> AppraisalPrices;           // by the piece's level
    std::map<uint32_t, uint32_t> MapPrices;                 // by the player's
    std::vector<std::pair<uint32_t, uint32_t>> PlacePrices; // in the bag and the storage
    uint32_t Attempts = 0;
    uint32_t Boxes = 0; // that were opened
};
