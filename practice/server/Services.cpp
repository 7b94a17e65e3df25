/*
 * Does the work that the player asks for on his things, such as strengthening, drilling, setting
 * gems, appraising, mending and enlarging. A request reaches Answer, which finds the work by the
 * request's identifier; the work runs, and its bool goes through MakeAnswer into the message for
 * the game. A work looks up the record at the asked place, tests it, takes materials or money, and
 * hands a changed copy to PracticeThings. No work gives a payment back, so the payment comes after
 * the tests. The counters Attempts and Boxes run on from one request to the next.
 */
#include "practice/server/Services.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "practice/server/Field.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <cstdlib>

namespace
{
// In the meadow, the number of what a gem gives follows from its id.
constexpr uint32_t GemsToEffects = 8000;

// Indexing with the level creates its entry at 0 before the price is read into it, so the key has
// to be read first.
std::map<uint32_t, uint32_t> ReadPrices(const std::vector<XMLRow>& rows, const char* key, const char* price)
{
    std::map<uint32_t, uint32_t> prices;
    for (const XMLRow& row : rows)
    {
        uint32_t level = 0;
        row.Read(key, level);
        row.Read(price, prices[level]);
    }
    return prices;
}

// A level that the table lacks has the price 0, and the callers cannot tell it from a row that
// says 0.
uint32_t GetPrice(const std::map<uint32_t, uint32_t>& prices, uint32_t level)
{
    const uint32_t* price = FindMapValue(prices, level);
    return price ? *price : 0;
}

// The answers to requests.
template <typename Request>
auto MakeAnswer(const Request&, bool isDone)
{
    return WorkAnswer<Request::Identifier>{isDone};
}
// More specialized than the template above, so overload resolution prefers it for requests about
// one thing.
template <uint16_t Number>
auto MakeAnswer(const ThingWorkRequest<Number>& request, bool isDone)
{
    return ThingWorkAnswer<Number>{isDone, request.Thing};
}
DrillAnswer MakeAnswer(const DrillRequest& request, bool isDone)
{
    return {isDone ? DrillAnswer::Result::Done : DrillAnswer::Result::Failed, request.Piece};
}
AppraisalAnswer MakeAnswer(const AppraiseRequest& request, bool isDone)
{
    return {isDone, request.Pieces};
}
ReelAnswer MakeAnswer(const ReelRequest& request, bool isDone)
{
    return {isDone, request.Reel, request.Piece};
}
MendAnswer MakeAnswer(const MendRequest& request, bool isDone)
{
    return {isDone, request.Piece};
}
EnlargeAnswer MakeAnswer(const EnlargeRequest& request, bool isDone)
{
    return {isDone, request.Container, request.Slots};
}
BoxAnswer MakeAnswer(const OpenBoxRequest& request, bool isDone)
{
    // The first field is set when the box was not opened, the reverse of the answers above.
    return {!isDone, request.Box};
}
}

// A new kind of request needs its Serve line here, or Answer finds no work for it; if its answer
// carries more than the result, it needs a MakeAnswer overload too.
PracticeServices::PracticeServices(PracticeField& field) : PracticeArea(field)
{
    Serve(&PracticeServices::Strengthen);
    Serve(&PracticeServices::RaiseLimit);
    Serve(&PracticeServices::ImportEnergy);
    Serve(&PracticeServices::ExportEnergy);
    Serve(&PracticeServices::SetGem);
    Serve(&PracticeServices::RemoveGem);
    Serve(&PracticeServices::Drill);
    Serve(&PracticeServices::Blend);
    Serve(&PracticeServices::AppraiseByNpc);
    Serve(&PracticeServices::AppraiseByReel);
    Serve(&PracticeServices::MendOne);
    Serve(&PracticeServices::MendAll);
    Serve(&PracticeServices::ReadMap);
    Serve(&PracticeServices::Enlarge);
    Serve(&PracticeServices::EnlargeByItem);
    Serve(&PracticeServices::OpenBox);
    Strengths.Read(ReadPracticeTable("Thing/BaseConsolidateInfo.xml"));
    Gems.Read(ReadPracticeTable("Thing/BijouBesetInfo.xml"));
    const XMLBase appraisal = ReadPracticeTable("Thing/EquipmentAppraisal.xml");
    // The prices lie one level deeper here, within the first AppraisalMoney row, which the table
    // must have.
    AppraisalPrices = ReadPrices(appraisal.GetRows("AppraisalMoney").front().GetRows(), "EquipmentLV", "Money");
    const XMLBase rewards = ReadPracticeTable("BaseRewards.xml");
    MapPrices = ReadPrices(rewards.GetRows(), "Lv", "BaseMoney");
    const XMLBase places = ReadPracticeTable("Thing/EnlargeThingContainerCfg.xml");
    for (const XMLRow& row : places.GetRows())
    {
        // The order of the rows matters: row 0 prices the first place bought, row 1 the second,
        // and Enlarge indexes them by the number bought so far.
        auto& [bag, storage] = PlacePrices.emplace_back();
        row.Read("NormalBag", bag);
        row.Read("NormalStorage", storage);
    }
}

void PracticeServices::OnPlayerCame()
{
    for (const auto& [container, count] : Field.GetPlayer().Belongings.Enlarged)
    {
        Field.Tell(EnlargeCount{container, count});
    }
}

void PracticeServices::OnKilled(const PracticeMonster& prey)
{
    constexpr uint32_t energy = 5;
    uint32_t& held = Field.GetPlayer().Strength.Energy;
    // Stores the capped sum and returns the old value in one step. At 3 below MaxEnergy he gains 3
    // and not 5; at the cap nothing changes and no message goes out.
    const uint32_t before = std::exchange(held, std::min(held + energy, PracticeStrength::MaxEnergy));
    if (held != before)
    {
        TellEnergy(prey.Id);
    }
    constexpr uint32_t fightsForWear = 30; // a new piece lasts an evening
    if (++Field.GetPlayer().Fights % fightsForWear == 0)
    {
        WearOff();
    }
}

void PracticeServices::WearOff()
{
    for (int32_t slot = 0; slot < int32_t(Field.GetPlayer().Belongings.Slots[ContainerType::Worn].size()); ++slot)
    {
        const ThingPlace place = {ContainerType::Worn, slot};
        const EquipmentRecord* piece = FindPiece(place);
        // A piece at 0 is passed over, so its durability cannot drop below that.
        if (piece && piece->CurrentDurable != 0)
        {
            EquipmentRecord worn = *piece;
            --worn.CurrentDurable;
            Field.Get<PracticeThings>().Put(place, worn);
        }
    }
}

// Sends the whole energy held now, not the amount gained. Without a prey, as after strengthening
// or filling a box, Foe and Winner are both 0.
void PracticeServices::TellEnergy(uint32_t prey)
{
    Field.Tell(
        EnergyGain{.Foe = prey, .Energy = Field.GetPlayer().Strength.Energy, .Winner = prey ? Field.GetPlayerId() : 0});
}

// The work itself comes first, with its records of things and money: the game looks at the new thing when it hears the
// answer.
template <typename Request>
void PracticeServices::Serve(bool (PracticeServices::*work)(const Request&))
{
    // The map hides the request's type behind one signature and As brings it back; a message that
    // is no such request gets neither work nor answer.
    Works[Request::Identifier] = [this, work](const NetMessage& message, bool isWilling)
    {
        if (const Request* request = message.As<Request>())
        {
            // An unwilling answer skips the work by short circuit, so nothing is taken from the
            // player, yet the game still hears a refusal.
            const bool isDone = isWilling && (this->*work)(*request);
            Field.Tell(MakeAnswer(*request, isDone));
        }
    };
    Field.On(Request::Identifier, [this](const NetMessage& message) { Answer(message); });
}

void PracticeServices::Answer(const NetMessage& request, bool isWilling)
{
    if (const auto* work = FindMapValue(Works, request.GetIdentifier()))
    {
        (*work)(request, isWilling);
    }
}

// Storage gives null at once, and std::get_if gives null both for a null slot and for a record of
// another kind, so callers need to test only the result. The pointer leads to the player's own
// record, not to a copy.
EquipmentRecord* PracticeServices::FindPiece(const ThingPlace& place)
{
    ThingRecord* slot = IsStorage(place.Container) ? nullptr : Field.GetPlayer().Belongings.Find(place);
    return std::get_if<EquipmentRecord>(slot);
}

ItemRecord* PracticeServices::FindItem(const ThingPlace& place)
{
    return std::get_if<ItemRecord>(Field.GetPlayer().Belongings.FindInBag(place));
}

uint32_t PracticeServices::GetLevel(const EquipmentRecord& piece) const
{
    return Field.Get<PracticeThings>().GetTable().FindPiece(piece.Id)->PlayLv;
}

// Nothing is random here. Attempts below 100 share one counter, whether they strengthen or drill
// and whatever their probability: the first two succeed, the third fails, the fourth succeeds. A
// certain attempt returns before the counter moves.
bool PracticeServices::Succeeds(uint32_t probability)
{
    constexpr uint32_t certain = 100;
    return probability >= certain || ++Attempts % 3 != 0;
}

// All or nothing: the first pass only counts, so too few items or too little money leave the
// stacks untouched. The purse is asked last, and not at all for a price of 0.
bool PracticeServices::TakeFrom(std::span<const ThingPlace> stacks, uint32_t thing, uint32_t count, uint32_t money)
{
    uint32_t found = 0;
    for (const ThingPlace& stack : stacks)
    {
        const ItemRecord* item = FindItem(stack);
        found += item && item->Id == thing ? item->Count : 0;
    }
    if (found < count || (money != 0 && !Field.Get<PracticePurse>().PayWithBound(money)))
    {
        return false;
    }
    for (const ThingPlace& stack : stacks)
    {
        const ItemRecord* item = FindItem(stack);
        // Takes from the stacks in the order given. For 5 out of stacks of 3 and 4 it takes 3,
        // then 2; for stacks after that the count is 0 and they are left alone.
        const uint32_t taken = item && item->Id == thing ? std::min<uint32_t>(item->Count, count) : 0;
        if (taken != 0)
        {
            Field.Get<PracticeThings>().TakeOut(stack, taken);
            count -= taken;
        }
    }
    return true;
}

bool PracticeServices::Strengthen(const StrengthenRequest& request)
{
    const EquipmentRecord* piece = FindPiece(request.Piece);
    // A piece that still has AppraisalScores must go through Appraise, which clears them, before
    // it can be strengthened.
    if (!piece || piece->Conso >= piece->MaxConso || piece->AppraisalScores != 0)
    {
        return false;
    }
    EquipmentRecord stronger = *piece;
    ++stronger.Conso;
    const uint16_t type = Field.Get<PracticeThings>().GetTable().FindPiece(piece->Id)->ConsoType;
    // The row is that of the level to be reached: a piece at 3 pays what level 4 asks.
    const BaseConsolidateInfo::Level* level = Strengths.FindLevel(type, stronger.Conso);
    uint32_t& energy = Field.GetPlayer().Strength.Energy;
    if (!level || energy < level->Energy || !Field.Get<PracticePurse>().PayWithBound(level->Money))
    {
        return false;
    }
    // Energy and money are spent before the outcome is known; a failed attempt leaves the piece as
    // it was but does not return them.
    energy -= level->Energy;
    TellEnergy();
    const bool isDone = Succeeds(level->Probability);
    if (isDone)
    {
        Field.Get<PracticeThings>().Change(request.Piece, stronger);
    }
    return isDone;
}

bool PracticeServices::RaiseLimit(const RaiseLimitRequest& request)
{
    const EquipmentRecord* piece = FindPiece(request.Piece);
    const BaseConsolidateInfo::UpperLimit* limit = piece ? Strengths.FindUpperLimit(piece->MaxConso + 1u) : nullptr;
    // The material has to lie in this one stack in full; no money is asked and no chance is
    // involved.
    if (!limit || !TakeFrom({&request.Material, 1}, limit->ThingID, limit->ThingNum))
    {
        return false;
    }
    EquipmentRecord better = *piece;
    ++better.MaxConso;
    Field.Get<PracticeThings>().Change(request.Piece, better);
    return true;
}

// The boxes stay, and need a place of their own when some are still full.
bool PracticeServices::ImportEnergy(const ImportEnergyRequest& request)
{
    const uint32_t count = request.Count;
    const ItemRecord* boxes = FindItem(request.Boxes);
    const ItemBaseAttribute* kind = boxes ? Field.Get<PracticeThings>().GetTable().FindItem(boxes->Id) : nullptr;
    // A SpecialFlag other than 0 marks a full box; ExportEnergy sets it to 1.
    if (!kind || kind->Type != ItemType::EnergyBox || boxes->SpecialFlag == 0 || count == 0 || count > boxes->Count)
    {
        return false;
    }
    // Copied now, because the stack may be gone once TakeFrom has run.
    const uint32_t id = boxes->Id;
    const ThingRecord emptied = Field.Get<PracticeThings>().GetTable().Make(id, uint16_t(count));
    // With 3 of 5 boxes asked for, the other 2 keep the old place and room is checked; with 5 of 5
    // that place falls free and the check is skipped.
    if (count < boxes->Count && !Field.Get<PracticeThings>().HasRoomFor(emptied))
    {
        return false;
    }
    TakeFrom({&request.Boxes, 1}, id, count);
    uint32_t& energy = Field.GetPlayer().Strength.Energy;
    // SpecialValue is text that holds the energy of one box. What goes over MaxEnergy is lost,
    // though the boxes are emptied all the same.
    energy = std::min(energy + count * uint32_t(std::atoi(kind->SpecialValue.c_str())), PracticeStrength::MaxEnergy);
    TellEnergy();
    return Field.Get<PracticeThings>().Give(emptied);
}

bool PracticeServices::ExportEnergy(const ExportEnergyRequest& request)
{
    const ItemRecord* box = FindItem(request.Boxes);
    const ItemBaseAttribute* kind = box ? Field.Get<PracticeThings>().GetTable().FindItem(box->Id) : nullptr;
    const auto needed = uint32_t(kind ? std::atoi(kind->SpecialValue.c_str()) : 0);
    uint32_t& energy = Field.GetPlayer().Strength.Energy;
    // Asks for an empty box and the energy to fill it whole; a box is not filled in part.
    if (!kind || kind->Type != ItemType::EnergyBox || box->SpecialFlag != 0 || energy < needed)
    {
        return false;
    }
    ThingRecord full = Field.Get<PracticeThings>().GetTable().Make(box->Id);
    std::get<ItemRecord>(full).SpecialFlag = 1;
    // The last box of a stack leaves its place to the full one, so room matters only when others
    // stay behind.
    if (box->Count > 1 && !Field.Get<PracticeThings>().HasRoomFor(full))
    {
        return false;
    }
    TakeFrom({&request.Boxes, 1}, box->Id, 1);
    energy -= needed;
    TellEnergy();
    return Field.Get<PracticeThings>().Give(full);
}

bool PracticeServices::Drill(const DrillRequest& request)
{
    const EquipmentRecord* piece = FindPiece(request.Piece);
    constexpr size_t mostHoles = 4;
    if (!piece || piece->SlotNum >= mostHoles)
    {
        return false;
    }
    EquipmentRecord drilled = *piece;
    const BijouBesetInfo::Aperture& hole = Gems.GetAperture(piece->SlotNum);
    const uint32_t price = Gems.GetDrillMoney(drilled.SlotNum, GetLevel(drilled));
    // An attempt that cannot be paid for does not reach Succeeds and does not move its counter,
    // while a paid one that fails still costs the drills and the money.
    if (!TakeFrom(request.Drills.Stacks, hole.DrillItemID, hole.DrillItemNum, price) ||
        !Succeeds(hole.DrillProbability))
    {
        return false;
    }
    // Bound before SlotNum grows, so it is the new hole. For the second hole it is Slots[1],
    // SlotNum becomes 2 and the colour 1 + 2 % 4 = 3. The first three holes get the colours 2, 3
    // and 4; the fourth gets an attribute at once, so SetGem takes it for filled.
    EquipmentSlot& slot = drilled.Slots[drilled.SlotNum];
    if (++drilled.SlotNum < mostHoles)
    {
        slot.Colour = uint8_t(1 + drilled.SlotNum % 4);
    }
    else
    {
        slot.BijouAttribId = 1401; // every soul here gives life
        slot.AttributeValue = 50;
    }
    Field.Get<PracticeThings>().Change(request.Piece, drilled);
    return true;
}

bool PracticeServices::SetGem(const SetGemRequest& request)
{
    const uint8_t hole = request.Hole;
    const EquipmentRecord* piece = FindPiece(request.Piece);
    const ItemRecord* gem = FindItem(request.Gem);
    const ItemBaseAttribute* gemKind = gem ? Field.Get<PracticeThings>().GetTable().FindItem(gem->Id) : nullptr;
    if (!piece || !gemKind || gemKind->Type != ItemType::Gem || hole >= piece->SlotNum ||
        piece->Slots[hole].BijouAttribId != 0)
    {
        return false;
    }
    EquipmentRecord set = *piece;
    // Copied because the gem's stack may be gone after the taking, while its id, flag and binding
    // are still needed.
    const ItemRecord kind = *gem;
    const uint32_t level = kind.Id % 100;
    const BijouBesetInfo::BijouLevel& needs = Gems.GetBijouLevel(level);
    // This can fail, so it comes before the gem itself is taken.
    if (!TakeFrom(request.Settings.Stacks, needs.BesetItemID, needs.BesetItemNum,
                  Gems.GetBesetMoney(level, GetLevel(set))))
    {
        return false;
    }
    TakeFrom({&request.Gem, 1}, kind.Id, 1);
    EquipmentSlot& slot = set.Slots[hole];
    // The id holds the rest: 9301 gives level 9301 % 100 = 1, colour 9301 % 1000 / 100 = 3 and
    // attribute 9301 - 8000 = 1301.
    slot.BijouColour = uint8_t(kind.Id % 1000 / 100);
    slot.BijouAttribId = uint16_t(kind.Id - GemsToEffects);
    // Drops the last five digits of the flag: 5,000,000 gives 50.
    slot.AttributeValue = uint16_t(kind.SpecialFlag / 100'000);
    // A bound gem binds the piece, and a piece that was bound stays so.
    set.IsBound |= kind.IsBound;
    Field.Get<PracticeThings>().Change(request.Piece, set);
    return true;
}

bool PracticeServices::RemoveGem(const RemoveGemRequest& request)
{
    const uint8_t hole = request.Hole;
    const EquipmentRecord* piece = FindPiece(request.Piece);
    if (!piece || hole >= piece->SlotNum || piece->Slots[hole].BijouAttribId == 0)
    {
        return false;
    }
    EquipmentRecord emptied = *piece;
    EquipmentSlot& slot = emptied.Slots[hole];
    // Undoes the subtraction in SetGem: attribute 1301 is gem 9301 again, of level 1.
    const uint32_t id = slot.BijouAttribId + GemsToEffects, level = id % 100;
    const ThingRecord gem = Field.Get<PracticeThings>().GetTable().Make(id);
    const BijouBesetInfo::BijouLevel& needs = Gems.GetBijouLevel(level);
    // Room is checked first, so a full bag costs neither tongs nor money.
    if (!Field.Get<PracticeThings>().HasRoomFor(gem) ||
        !TakeFrom(request.Tongs.Stacks, needs.PryItemID, needs.PryItemNum, Gems.GetPryMoney(level, GetLevel(emptied))))
    {
        return false;
    }
    // Clears the hole but for its colour, which Drill gave to the hole and which does not come
    // from the gem.
    slot = {.Colour = slot.Colour};
    Field.Get<PracticeThings>().Change(request.Piece, emptied);
    return Field.Get<PracticeThings>().Give(gem);
}

// Five of one kind become one of the next level.
bool PracticeServices::Blend(const BlendRequest& request)
{
    const auto& gems = request.Gems;
    const ItemRecord *recipe = FindItem(request.Formula), *first = FindItem(gems.front());
    const uint32_t id = first ? first->Id : 0;
    const bool areAlike =
        std::ranges::all_of(gems, [&](const ThingPlace& gem) { return FindItem(gem) && FindItem(gem)->Id == id; });
    // When the table has no item with the next id, there is nothing to blend into.
    if (!recipe || !areAlike || !Field.Get<PracticeThings>().GetTable().FindItem(id + 1))
    {
        return false;
    }
    std::vector<ThingPlace> used(gems.begin(), gems.end());
    used.push_back(request.Formula);
    // The flux is optional: if it is asked for but not there, the blend goes on without it.
    if (request.HasFlux && FindItem(request.Flux))
    {
        used.push_back(request.Flux);
    }
    ThingRecord better = Field.Get<PracticeThings>().GetTable().Make(id + 1);
    // Has to run before the taking, while the places still hold their items. One bound gem,
    // formula or flux binds the result.
    GetHead(better)->IsBound =
        std::ranges::any_of(used, [this](const ThingPlace& place) { return FindItem(place)->IsBound; });
    for (const ThingPlace& place : used)
    {
        const ItemRecord* item = FindItem(place);
        TakeFrom({&place, 1}, item ? item->Id : 0, 1);
    }
    return Field.Get<PracticeThings>().Give(better);
}

bool PracticeServices::Appraise(const ThingPlace& place, bool isPaid)
{
    const EquipmentRecord* piece = FindPiece(place);
    if (!piece || piece->AppraisalScores == 0 ||
        (isPaid && !Field.Get<PracticePurse>().PayWithBound(GetPrice(AppraisalPrices, GetLevel(*piece)))))
    {
        return false;
    }
    EquipmentRecord known = *piece;
    // Clears the score and gives half of it to StarPoint in one step, so 20 becomes 0 and 10. The
    // 0 also keeps the piece from being appraised twice.
    known.StarPoint = std::exchange(known.AppraisalScores, 0) / 2;
    known.AppraisalAttriType = {uint8_t(AttributeKind::MaxHp), uint8_t(AttributeKind::Defence)};
    Field.Get<PracticeThings>().Change(place, known);
    return true;
}

bool PracticeServices::AppraiseByNpc(const AppraiseRequest& request)
{
    // Counts instead of stopping at the first success, so that each place has its turn. Pieces are
    // paid for one by one; if the money runs out, those already done stay done and the answer is
    // still yes.
    return std::ranges::count_if(request.Pieces.Places,
                                 [this](const ThingPlace& place) { return Appraise(place, true); }) != 0;
}

bool PracticeServices::AppraiseByReel(const ReelRequest& request)
{
    const ItemRecord* item = FindItem(request.Reel);
    // The reel is used up only after the appraisal has worked, and takes the place of the money.
    const bool isDone = item && Appraise(request.Piece, false);
    return isDone && TakeFrom({&request.Reel, 1}, item->Id, 1);
}

bool PracticeServices::Mend(const ThingPlace& place)
{
    const EquipmentRecord* piece = FindPiece(place);
    if (!piece || piece->CurrentDurable >= piece->MaxDurable)
    {
        return false;
    }
    EquipmentRecord mended = *piece;
    const double price = Field.Get<PracticeThings>().GetTable().FindPiece(piece->Id)->MendRadix;
    // The missing durability times the piece's rate, cut to a whole number: 7 missing at 1.5 make
    // 10.5, so he pays 10. A piece is mended in full or not at all.
    const bool isPaid =
        Field.Get<PracticePurse>().PayWithBound(uint32_t((mended.MaxDurable - mended.CurrentDurable) * price));
    mended.CurrentDurable = mended.MaxDurable;
    if (isPaid)
    {
        Field.Get<PracticeThings>().Change(place, mended);
    }
    return isPaid;
}

bool PracticeServices::MendAll(const MendAllRequest&)
{
    constexpr int32_t slots = 8; // those after them hold jewels, which do not wear off
    int32_t mended = 0;
    for (int32_t slot = 0; slot < slots; ++slot)
    {
        // Each piece is paid for on its own, from slot 0 up, so with little money some may be
        // mended and others not; one is enough for a yes.
        mended += Mend({ContainerType::Worn, slot});
    }
    return mended != 0;
}

bool PracticeServices::ReadMap(const ReadMapRequest& request)
{
    const ItemRecord* map = FindItem(request.Thing);
    if (!map || map->SpecialFlag != 0 ||
        !Field.Get<PracticePurse>().PayWithBound(GetPrice(MapPrices, Field.GetPlayer().Strength.Level)))
    {
        return false;
    }
    constexpr uint32_t readMap = 8103;
    // The read map replaces the item at the same place, so no room is needed.
    Field.Get<PracticeThings>().Change(request.Thing, Field.Get<PracticeThings>().GetTable().Make(readMap));
    return true;
}

bool PracticeServices::Enlarge(const EnlargeRequest& request)
{
    const ContainerType container = request.Container;
    const uint8_t count = request.Slots;
    const bool isBag = container == ContainerType::NormalBag;
    uint8_t& bought = Field.GetPlayer().Belongings.Enlarged[container];
    uint32_t price = 0;
    // Adds up the rows after those already bought: with 2 bought and 3 asked for, rows 2, 3 and 4.
    // Places beyond the end of the table add nothing to the price.
    for (size_t i = bought; i < PlacePrices.size() && i < size_t(bought) + count; ++i)
    {
        price += isBag ? PlacePrices[i].first : PlacePrices[i].second;
    }
    // Containers other than these two are refused here. The payment is the last condition, so it
    // is made only when there are closed slots to open.
    const bool isDone = (isBag || container == ContainerType::NormalStorage) && count != 0 &&
                        Field.Get<PracticeThings>().HasClosedSlots(container, count) &&
                        Field.Get<PracticePurse>().Pay(Currency::Money, price);
    if (isDone)
    {
        bought += count;
        Field.Get<PracticeThings>().Enlarge(container, count);
        OnPlayerCame();
    }
    return isDone;
}

// The place gained here is not added to Belongings.Enlarged, so it does not raise the price of the
// next one bought through Enlarge.
bool PracticeServices::EnlargeByItem(const UseSackRequest& request)
{
    constexpr uint8_t places = 1;
    const ItemRecord* item = FindItem(request.Thing);
    const bool isDone = item && Field.Get<PracticeThings>().HasClosedSlots(ContainerType::NormalStorage, places) &&
                        TakeFrom({&request.Thing, 1}, item->Id, 1);
    if (isDone)
    {
        Field.Get<PracticeThings>().Enlarge(ContainerType::NormalStorage, places);
    }
    return isDone;
}

// The scripts of the content tell the player what was in it.
bool PracticeServices::OpenBox(const OpenBoxRequest& request)
{
    constexpr std::pair<uint32_t, uint16_t> contents[] = {{8001, 5}, {9301, 1}, {8002, 5}, {9401, 1}};
    // The contents take fixed turns: the first box gives five of 8001, the second one 9301, and
    // the fifth begins anew. Boxes grows only after a success, so a failed opening does not skip a
    // turn.
    const auto& [thing, count] = contents[Boxes % std::size(contents)];
    const ItemRecord* box = FindItem(request.Box);
    const bool isOpen = box && TakeFrom({&request.Box, 1}, box->Id, 1) &&
                        Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(thing, count));
    if (isOpen)
    {
        ++Boxes;
        const std::string text = std::to_string(thing) + "," + std::to_string(count);
        // Goes out before the BoxAnswer, which Serve sends once the work is over. The text is the
        // id and the count, such as 8001,5.
        Field.Tell(BoxText{text});
    }
    return isOpen;
}
