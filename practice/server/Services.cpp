#include "practice/server/Services.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/thing/ContainerRecords.h"
#include "practice/server/Field.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <cstdlib>

namespace
{
constexpr uint32_t MostEnergy = 100;

// In the meadow, the number of what a gem gives follows from its id.
constexpr uint32_t GemsToEffects = 8000;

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

uint32_t GetPrice(const std::map<uint32_t, uint32_t>& prices, uint32_t level)
{
    const uint32_t* price = FindMapValue(prices, level);
    return price ? *price : 0;
}

// So many slots, all in the container.
std::vector<ThingPlace> ReadStacks(ByteReader& request, ContainerType container, uint8_t count)
{
    std::vector<ThingPlace> stacks;
    for (uint8_t i = 0; i < count; ++i)
    {
        stacks.push_back({container, request.Read<uint8_t>()});
    }
    return stacks;
}

// What work on gems takes.
std::vector<ThingPlace> ReadMaterials(ByteReader& request)
{
    const ContainerType bag = ReadContainer(request);
    const auto stacks = request.Read<uint8_t>();
    request.Skip(4); // who works
    return ReadStacks(request, bag, stacks);
}
}

PracticeServices::PracticeServices(PracticeField& field) : PracticeArea(field)
{
    Serve(22000, &PracticeServices::Strengthen);
    Serve(22001, &PracticeServices::RaiseLimit);
    Serve(22002, &PracticeServices::ImportEnergy);
    Serve(22003, &PracticeServices::ExportEnergy);
    Serve(22100, &PracticeServices::SetGem);
    Serve(22101, &PracticeServices::RemoveGem);
    Serve(22102, &PracticeServices::Drill);
    Serve(22105, &PracticeServices::Blend);
    Serve(22200, &PracticeServices::AppraiseByNpc);
    Serve(22201, &PracticeServices::AppraiseByReel);
    Serve(22220, &PracticeServices::MendOne);
    Serve(22221, &PracticeServices::MendAll);
    Serve(22250, &PracticeServices::ReadMap);
    Serve(22301, &PracticeServices::Enlarge);
    Serve(22302, &PracticeServices::EnlargeByItem);
    Serve(22341, &PracticeServices::OpenBox);
    Strengths.Read(ReadPracticeTable("Thing/BaseConsolidateInfo.xml"));
    Gems.Read(ReadPracticeTable("Thing/BijouBesetInfo.xml"));
    const XMLBase appraisal = ReadPracticeTable("Thing/EquipmentAppraisal.xml");
    AppraisalPrices = ReadPrices(appraisal.GetRows("AppraisalMoney").front().GetRows(), "EquipmentLV", "Money");
    const XMLBase rewards = ReadPracticeTable("BaseRewards.xml");
    MapPrices = ReadPrices(rewards.GetRows(), "Lv", "BaseMoney");
    const XMLBase places = ReadPracticeTable("Thing/EnlargeThingContainerCfg.xml");
    for (const XMLRow& row : places.GetRows())
    {
        auto& [bag, storage] = PlacePrices.emplace_back();
        row.Read("NormalBag", bag);
        row.Read("NormalStorage", storage);
    }
}

void PracticeServices::OnPlayerCame()
{
    for (const auto& [container, count] : Field.GetPlayer().Belongings.Enlarged)
    {
        PracticeRecord record(22300);
        record.At(4).Write(container);
        record.At(5).Write(count);
        Field.Tell(std::move(record));
    }
}

void PracticeServices::OnKilled(const PracticeMonster& prey)
{
    constexpr uint32_t energy = 5;
    constexpr uint8_t wear = 10;
    uint32_t& held = Field.GetPlayer().Strength.Energy;
    held = std::min(held + energy, MostEnergy);
    TellEnergy(prey.Id);
    const ThingPlace hand = {ContainerType::Worn, 0};
    if (const EquipmentRecord* weapon = FindPiece(hand))
    {
        EquipmentRecord worn = *weapon;
        worn.CurrentDurable -= std::min(worn.CurrentDurable, wear);
        Field.Get<PracticeThings>().Change(hand, worn);
    }
}

void PracticeServices::TellEnergy(uint32_t prey)
{
    PracticeRecord record(22004);
    record.At(8).Write(prey);
    record.At(12).Write(Field.GetPlayer().Strength.Energy);
    record.At(16).Write(prey ? Field.GetPlayerId() : 0);
    Field.Tell(std::move(record));
}

// What happens to things and money comes first: the game looks at the new thing when it hears the answer.
void PracticeServices::Serve(uint16_t identifier, bool (PracticeServices::*work)(ByteReader&))
{
    On(identifier,
       [this, work](const NetMessage& request)
       {
           ByteReader reader = request.GetReader(5);
           Answer(request, (this->*work)(reader));
       });
}

void PracticeServices::Answer(const NetMessage& request, bool isDone)
{
    constexpr uint16_t holes = 22102, box = 22341;
    const uint16_t identifier = request.GetIdentifier();
    PracticeRecord answer(identifier);
    answer.At(4).Write(uint8_t(identifier == holes ? 2 - isDone : identifier == box ? !isDone : isDone));
    answer.At(5).WriteBytes(request.GetData().subspan(5));
    Field.Tell(std::move(answer));
}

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

bool PracticeServices::Succeeds(uint32_t probability)
{
    constexpr uint32_t certain = 100;
    return probability >= certain || ++Attempts % 3 != 0;
}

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
        const uint32_t taken = item && item->Id == thing ? std::min<uint32_t>(item->Count, count) : 0;
        if (taken != 0)
        {
            Field.Get<PracticeThings>().TakeOut(stack, taken);
            count -= taken;
        }
    }
    return true;
}

bool PracticeServices::Strengthen(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request);
    const EquipmentRecord* piece = FindPiece(place);
    if (!piece || piece->Conso >= piece->MaxConso || piece->AppraisalScores != 0)
    {
        return false;
    }
    EquipmentRecord stronger = *piece;
    ++stronger.Conso;
    const uint16_t type = Field.Get<PracticeThings>().GetTable().FindPiece(piece->Id)->ConsoType;
    const BaseConsolidateInfo::Level* level = Strengths.FindLevel(type, stronger.Conso);
    uint32_t& energy = Field.GetPlayer().Strength.Energy;
    if (!level || energy < level->Energy || !Field.Get<PracticePurse>().PayWithBound(level->Money))
    {
        return false;
    }
    energy -= level->Energy;
    TellEnergy();
    const bool isDone = Succeeds(level->Probability);
    if (isDone)
    {
        Field.Get<PracticeThings>().Change(place, stronger);
    }
    return isDone;
}

bool PracticeServices::RaiseLimit(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request), material = ReadThingPlace(request);
    const EquipmentRecord* piece = FindPiece(place);
    const BaseConsolidateInfo::UpperLimit* limit = piece ? Strengths.FindUpperLimit(piece->MaxConso + 1u) : nullptr;
    if (!limit || !TakeFrom({&material, 1}, limit->ThingID, limit->ThingNum))
    {
        return false;
    }
    EquipmentRecord better = *piece;
    ++better.MaxConso;
    Field.Get<PracticeThings>().Change(place, better);
    return true;
}

// The boxes stay, and need a place of their own when some are still full.
bool PracticeServices::ImportEnergy(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request);
    request.Skip(1);
    const auto count = request.Read<uint32_t>();
    const ItemRecord* boxes = FindItem(place);
    const ItemBaseAttribute* kind = boxes ? Field.Get<PracticeThings>().GetTable().FindItem(boxes->Id) : nullptr;
    if (!kind || kind->Type != ItemType::EnergyBox || boxes->SpecialFlag == 0 || count == 0 || count > boxes->Count)
    {
        return false;
    }
    const uint32_t id = boxes->Id;
    const ThingRecord emptied = Field.Get<PracticeThings>().GetTable().Make(id, uint16_t(count));
    if (count < boxes->Count && !Field.Get<PracticeThings>().HasRoomFor(emptied))
    {
        return false;
    }
    TakeFrom({&place, 1}, id, count);
    uint32_t& energy = Field.GetPlayer().Strength.Energy;
    energy = std::min(energy + count * uint32_t(std::atoi(kind->SpecialValue.c_str())), MostEnergy);
    TellEnergy();
    return Field.Get<PracticeThings>().Give(emptied);
}

bool PracticeServices::ExportEnergy(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request);
    const ItemRecord* box = FindItem(place);
    const ItemBaseAttribute* kind = box ? Field.Get<PracticeThings>().GetTable().FindItem(box->Id) : nullptr;
    const auto needed = uint32_t(kind ? std::atoi(kind->SpecialValue.c_str()) : 0);
    uint32_t& energy = Field.GetPlayer().Strength.Energy;
    if (!kind || kind->Type != ItemType::EnergyBox || box->SpecialFlag != 0 || energy < needed)
    {
        return false;
    }
    ThingRecord full = Field.Get<PracticeThings>().GetTable().Make(box->Id);
    std::get<ItemRecord>(full).SpecialFlag = 1;
    if (box->Count > 1 && !Field.Get<PracticeThings>().HasRoomFor(full))
    {
        return false;
    }
    TakeFrom({&place, 1}, box->Id, 1);
    energy -= needed;
    TellEnergy();
    return Field.Get<PracticeThings>().Give(full);
}

bool PracticeServices::Drill(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request);
    const std::vector<ThingPlace> drills = ReadMaterials(request);
    const EquipmentRecord* piece = FindPiece(place);
    constexpr size_t mostHoles = 4;
    if (!piece || piece->SlotNum >= mostHoles)
    {
        return false;
    }
    EquipmentRecord drilled = *piece;
    const BijouBesetInfo::Aperture& hole = Gems.GetAperture(piece->SlotNum);
    const uint32_t price = Gems.GetDrillMoney(drilled.SlotNum, GetLevel(drilled));
    if (!TakeFrom(drills, hole.DrillItemID, hole.DrillItemNum, price) || !Succeeds(hole.DrillProbability))
    {
        return false;
    }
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
    Field.Get<PracticeThings>().Change(place, drilled);
    return true;
}

bool PracticeServices::SetGem(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request);
    const auto hole = request.Read<uint8_t>();
    const ThingPlace gemPlace = ReadThingPlace(request);
    const std::vector<ThingPlace> settings = ReadMaterials(request);
    const EquipmentRecord* piece = FindPiece(place);
    const ItemRecord* gem = FindItem(gemPlace);
    const ItemBaseAttribute* gemKind = gem ? Field.Get<PracticeThings>().GetTable().FindItem(gem->Id) : nullptr;
    if (!piece || !gemKind || gemKind->Type != ItemType::Gem || hole >= piece->SlotNum ||
        piece->Slots[hole].BijouAttribId != 0)
    {
        return false;
    }
    EquipmentRecord set = *piece;
    const ItemRecord kind = *gem;
    const uint32_t level = kind.Id % 100;
    const BijouBesetInfo::BijouLevel& needs = Gems.GetBijouLevel(level);
    if (!TakeFrom(settings, needs.BesetItemID, needs.BesetItemNum, Gems.GetBesetMoney(level, GetLevel(set))))
    {
        return false;
    }
    TakeFrom({&gemPlace, 1}, kind.Id, 1);
    EquipmentSlot& slot = set.Slots[hole];
    slot.BijouColour = uint8_t(kind.Id % 1000 / 100);
    slot.BijouAttribId = uint16_t(kind.Id - GemsToEffects);
    slot.AttributeValue = uint16_t(kind.SpecialFlag / 100'000);
    set.IsBound |= kind.IsBound;
    Field.Get<PracticeThings>().Change(place, set);
    return true;
}

bool PracticeServices::RemoveGem(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request);
    const auto hole = request.Read<uint8_t>();
    const std::vector<ThingPlace> tongs = ReadMaterials(request);
    const EquipmentRecord* piece = FindPiece(place);
    if (!piece || hole >= piece->SlotNum || piece->Slots[hole].BijouAttribId == 0)
    {
        return false;
    }
    EquipmentRecord emptied = *piece;
    EquipmentSlot& slot = emptied.Slots[hole];
    const uint32_t id = slot.BijouAttribId + GemsToEffects, level = id % 100;
    const ThingRecord gem = Field.Get<PracticeThings>().GetTable().Make(id);
    const BijouBesetInfo::BijouLevel& needs = Gems.GetBijouLevel(level);
    if (!Field.Get<PracticeThings>().HasRoomFor(gem) ||
        !TakeFrom(tongs, needs.PryItemID, needs.PryItemNum, Gems.GetPryMoney(level, GetLevel(emptied))))
    {
        return false;
    }
    slot = {.Colour = slot.Colour};
    Field.Get<PracticeThings>().Change(place, emptied);
    return Field.Get<PracticeThings>().Give(gem);
}

// Five of one kind become one of the next level.
bool PracticeServices::Blend(ByteReader& request)
{
    constexpr size_t count = 5;
    const ThingPlace formula = ReadThingPlace(request);
    const bool hasFlux = request.Read<bool>();
    const ThingPlace flux = ReadThingPlace(request);
    std::array<ThingPlace, count> gems;
    std::ranges::for_each(gems, [&](ThingPlace& gem) { gem.Container = ReadContainer(request); });
    std::ranges::for_each(gems, [&](ThingPlace& gem) { gem.Slot = request.Read<uint8_t>(); });
    const ItemRecord *recipe = FindItem(formula), *first = FindItem(gems.front());
    const uint32_t id = first ? first->Id : 0;
    const bool areAlike =
        std::ranges::all_of(gems, [&](const ThingPlace& gem) { return FindItem(gem) && FindItem(gem)->Id == id; });
    if (!recipe || !areAlike || !Field.Get<PracticeThings>().GetTable().FindItem(id + 1))
    {
        return false;
    }
    std::vector<ThingPlace> used(gems.begin(), gems.end());
    used.push_back(formula);
    if (hasFlux && FindItem(flux))
    {
        used.push_back(flux);
    }
    ThingRecord better = Field.Get<PracticeThings>().GetTable().Make(id + 1);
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
    known.StarPoint = std::exchange(known.AppraisalScores, 0) / 2;
    known.AppraisalAttriType = {uint8_t(AttributeKind::MaxHp), uint8_t(AttributeKind::Defence)};
    Field.Get<PracticeThings>().Change(place, known);
    return true;
}

bool PracticeServices::AppraiseByNpc(ByteReader& request)
{
    constexpr size_t most = 60;
    request.Skip(1);
    const ContainerType container = ReadContainer(request);
    std::vector<ThingPlace> places = ReadStacks(request, container, most);
    places.resize(std::min<size_t>(request.Read<uint8_t>(), most));
    return std::ranges::count_if(places, [this](const ThingPlace& place) { return Appraise(place, true); }) != 0;
}

bool PracticeServices::AppraiseByReel(ByteReader& request)
{
    const ThingPlace reel = ReadThingPlace(request), piece = ReadThingPlace(request);
    const ItemRecord* item = FindItem(reel);
    const bool isDone = item && Appraise(piece, false);
    return isDone && TakeFrom({&reel, 1}, item->Id, 1);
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
    const bool isPaid =
        Field.Get<PracticePurse>().PayWithBound(uint32_t((mended.MaxDurable - mended.CurrentDurable) * price));
    mended.CurrentDurable = mended.MaxDurable;
    if (isPaid)
    {
        Field.Get<PracticeThings>().Change(place, mended);
    }
    return isPaid;
}

bool PracticeServices::MendOne(ByteReader& request)
{
    return Mend(ReadThingPlace(request));
}

bool PracticeServices::MendAll(ByteReader&)
{
    constexpr int32_t slots = 8; // those after them hold jewels, which do not wear off
    int32_t mended = 0;
    for (int32_t slot = 0; slot < slots; ++slot)
    {
        mended += Mend({ContainerType::Worn, slot});
    }
    return mended != 0;
}

bool PracticeServices::ReadMap(ByteReader& request)
{
    const ThingPlace place = ReadThingPlace(request);
    const ItemRecord* map = FindItem(place);
    if (!map || map->SpecialFlag != 0 ||
        !Field.Get<PracticePurse>().PayWithBound(GetPrice(MapPrices, Field.GetPlayer().Strength.Level)))
    {
        return false;
    }
    constexpr uint32_t readMap = 8103;
    Field.Get<PracticeThings>().Change(place, Field.Get<PracticeThings>().GetTable().Make(readMap));
    return true;
}

bool PracticeServices::Enlarge(ByteReader& request)
{
    const ContainerType container = ReadContainer(request);
    const auto count = request.Read<uint8_t>();
    const bool isBag = container == ContainerType::NormalBag;
    uint8_t& bought = Field.GetPlayer().Belongings.Enlarged[container];
    uint32_t price = 0;
    for (size_t i = bought; i < PlacePrices.size() && i < size_t(bought) + count; ++i)
    {
        price += isBag ? PlacePrices[i].first : PlacePrices[i].second;
    }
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

bool PracticeServices::EnlargeByItem(ByteReader& request)
{
    constexpr uint8_t places = 1;
    const ThingPlace sack = ReadThingPlace(request);
    const ItemRecord* item = FindItem(sack);
    const bool isDone = item && Field.Get<PracticeThings>().HasClosedSlots(ContainerType::NormalStorage, places) &&
                        TakeFrom({&sack, 1}, item->Id, 1);
    if (isDone)
    {
        Field.Get<PracticeThings>().Enlarge(ContainerType::NormalStorage, places);
    }
    return isDone;
}

// The scripts of the content tell the player what was in it.
bool PracticeServices::OpenBox(ByteReader& request)
{
    constexpr uint32_t potion = 8001;
    constexpr uint16_t count = 5;
    const ThingPlace place = ReadThingPlace(request);
    const ItemRecord* box = FindItem(place);
    const bool isOpen = box && TakeFrom({&place, 1}, box->Id, 1) &&
                        Field.Get<PracticeThings>().Give(Field.Get<PracticeThings>().GetTable().Make(potion, count));
    if (isOpen)
    {
        const std::string text = std::to_string(potion) + "," + std::to_string(count);
        PracticeRecord record(22340);
        record.At(4).WriteText8(text, text.size() + 1);
        Field.Tell(std::move(record));
    }
    return isOpen;
}
