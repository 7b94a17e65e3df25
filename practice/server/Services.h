#pragma once

#include "logic/service/BaseConsolidateInfo.h"
#include "logic/service/BijouBesetInfo.h"
#include "logic/thing/ThingPlace.h"
#include "practice/server/Area.h"

#include <map>

struct PracticeMonster;

// What the people of the meadow do to the player's things. They ask as much as the game's own tables say, and of all
// that can fail every third attempt does.
class PracticeServices final : public PracticeArea
{
public:
    explicit PracticeServices(PracticeField& field);

    void OnPlayerCame() override; // to his map
    // It leaves energy, and has been hard on his sword.
    void OnKilled(const PracticeMonster& prey) override;

    // Whether it was done, as each request has it.
    void Answer(const NetMessage& request, bool isDone);

private:
    // Null for anything but equipment, in a bag or worn.
    EquipmentRecord* FindPiece(const ThingPlace& place);
    ItemRecord* FindItem(const ThingPlace& place);
    uint32_t GetLevel(const EquipmentRecord& piece) const;
    bool Succeeds(uint32_t probability);
    // Takes so many out of these stacks, and the money, if he has both.
    bool TakeFrom(std::span<const ThingPlace> stacks, uint32_t thing, uint32_t count, uint32_t money = 0);
    void TellEnergy(uint32_t prey = 0);

    // Whether the work was done, which is the answer to each request.
    void Serve(uint16_t identifier, bool (PracticeServices::*work)(ByteReader&));
    bool Strengthen(ByteReader& request);
    bool RaiseLimit(ByteReader& request);
    bool ImportEnergy(ByteReader& request);
    bool ExportEnergy(ByteReader& request);
    bool SetGem(ByteReader& request);
    bool RemoveGem(ByteReader& request);
    bool Drill(ByteReader& request);
    bool Blend(ByteReader& request);
    bool Appraise(const ThingPlace& place, bool isPaid);
    bool AppraiseByNpc(ByteReader& request);
    bool AppraiseByReel(ByteReader& request);
    bool Mend(const ThingPlace& place);
    bool MendOne(ByteReader& request);
    bool MendAll(ByteReader& request);
    bool ReadMap(ByteReader& request);
    bool Enlarge(ByteReader& request);
    bool EnlargeByItem(ByteReader& request);
    bool OpenBox(ByteReader& request);

    BaseConsolidateInfo Strengths;
    BijouBesetInfo Gems;
    std::map<uint32_t, uint32_t> AppraisalPrices;           // by the piece's level
    std::map<uint32_t, uint32_t> MapPrices;                 // by the player's
    std::vector<std::pair<uint32_t, uint32_t>> PlacePrices; // in the bag and the storage
    uint32_t Attempts = 0;
};
