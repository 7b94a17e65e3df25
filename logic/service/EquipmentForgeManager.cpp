/*
 * Runs the four jobs of the forge: strengthening a piece, raising its limit, and moving energy
 * into or out of boxes. Check decides which thing may lie in which slot. Each request tests what
 * lies there now, sends its places, and leaves the result to the handler of its answer, which
 * settles the request before it tells the player. The checks return a text key for what stands in
 * the way, or null. BoxCount is the one field kept here, and is read through GetBoxCount.
 */
#include "logic/service/EquipmentForgeManager.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

namespace
{
constexpr const char* AtLimit = "EquipIntensify_OverLimit";

// That fits into one.
uint32_t GetEnergyOf(const Item& box)
{
    // A negative value counts as 0; without this the cast would turn -5 into more than four
    // billion.
    return uint32_t(std::max(ToInt(box.GetAttributes().SpecialValue), 0));
}

bool IsBox(const Thing& thing, bool isFull)
{
    const Item* item = thing.AsItem();
    // Two different values are in play: GetSpecialValue of the item itself tells full from empty,
    // while SpecialValue of its attributes, read in GetEnergyOf, is the amount.
    return item && item->GetItemType() == ItemType::EnergyBox && (item->GetSpecialValue() != 0) == isFull;
}

const char* CheckStrengthenedPiece(const Thing& thing)
{
    const Equipment* piece = thing.AsEquipment();
    return !piece ? "EquipIntensify_MustbeEquip" : piece->IsAppraised() ? nullptr : "EquipIntensify_NoAppraisal";
}

const char* CheckLimitPiece(const Thing& thing)
{
    const Equipment* piece = thing.AsEquipment();
    if (!piece)
    {
        return "EquipIntensify_MustbeEquip";
    }
    if (piece->GetMaxConso() >= EquipmentRecord::MostConso)
    {
        return "EquipAppend_Overlimit";
    }
    return piece->IsAppraised() ? nullptr : "EquipAppend_NoAppraisal";
}

const BaseConsolidateInfo::UpperLimit* FindNextLimit(const Equipment& piece)
{
    // The rows go by the limit to be reached: a piece with a limit of 10 needs the row for 11.
    // Null when there is no such row.
    return BaseConsolidateInfo::Instance().FindUpperLimit(piece.GetMaxConso() + 1u);
}

const char* CheckLimitMaterial(const Thing& thing, const Equipment* piece)
{
    // Which material fits depends on the limit of the piece, so nothing can be judged without one.
    if (!piece)
    {
        return "EquipIntensify_EquipFirst";
    }
    const BaseConsolidateInfo::UpperLimit* limit = FindNextLimit(*piece);
    return limit && limit->ThingID == thing.GetId() ? nullptr : "EquipIntensify_ItemLevelNotAllowed";
}
}

EquipmentForgeManager::EquipmentForgeManager()
    : WorkService(ForgesThings,
                  {{"EquipIntensifyList_0", int32_t(ForgeWork::RaiseLimit)},
                   {"EquipIntensifyList_1", int32_t(ForgeWork::Strengthen)},
                   {"EquipIntensifyList_2", int32_t(ForgeWork::ExportEnergy)},
                   {"EquipIntensifyList_3", int32_t(ForgeWork::ImportEnergy)}},
                  ThingLockState::Forge)
{
}

void EquipmentForgeManager::SetUp()
{
    WorkService::SetUp();
    BaseConsolidateInfo::Instance().Load();
    Receive(&EquipmentForgeManager::OnStrengthened);
    Receive(&EquipmentForgeManager::OnLimitRaised);
    Receive(&EquipmentForgeManager::OnImported);
    Receive(&EquipmentForgeManager::OnExported);
}

const char* EquipmentForgeManager::Check(const Thing& thing, int32_t slot) const
{
    constexpr const char* noBox = "EquipEnergyExportError_No_Item";
    switch (slot)
    {
    case FullBox: return IsBox(thing, true) ? nullptr : noBox;
    case EmptyBox: return IsBox(thing, false) ? nullptr : noBox;
    case StrengthenedPiece: return CheckStrengthenedPiece(thing);
    case LimitMaterial: return CheckLimitMaterial(thing, GetPiece(LimitPiece));
    case LimitPiece: return CheckLimitPiece(thing);
    default: return "";
    }
}

void EquipmentForgeManager::OnPut(int32_t slot)
{
    // A number chosen for an earlier stack must not carry over to a new one.
    BoxCount = 1;
    if (slot == StrengthenedPiece)
    {
        TellIfAtLimit(); // he may look at it all the same
    }
}

void EquipmentForgeManager::TellIfAtLimit() const
{
    const Equipment* piece = GetPiece(StrengthenedPiece);
    if (piece && piece->GetConso() >= piece->GetMaxConso())
    {
        TellPlayer(AtLimit);
    }
}

const BaseConsolidateInfo::Level* EquipmentForgeManager::FindNextLevel() const
{
    const Equipment* piece = GetPiece(StrengthenedPiece);
    return piece ? BaseConsolidateInfo::Instance().FindLevel(piece->GetAttributes().ConsoType, piece->GetConso() + 1u)
                 : nullptr;
}

uint32_t EquipmentForgeManager::GetBoxCount() const
{
    const Thing* boxes = GetThing(FullBox);
    // The stack may have shrunk since the number was set: with 5 chosen and 3 left, 3 are used. No
    // stack gives 0.
    return boxes ? std::min<uint32_t>(BoxCount, boxes->GetCount()) : 0;
}

void EquipmentForgeManager::SetBoxCount(uint32_t count)
{
    const Thing* boxes = GetThing(FullBox);
    // 0 becomes 1, and 9 for a stack of 4 becomes 4. Without a stack both bounds are 1.
    BoxCount = std::clamp<uint32_t>(count, 1, boxes ? boxes->GetCount() : 1);
    TellChanged();
}

uint64_t EquipmentForgeManager::GetBoxEnergy(ForgeSlot slot) const
{
    const Item* box = GetItem(slot);
    // The amount is widened before it is multiplied, so a large stack does not overflow 32 bits.
    // Three full boxes of 200 give 600; an empty box counts once, however many are stacked.
    return box ? uint64_t(GetEnergyOf(*box)) * (slot == FullBox ? GetBoxCount() : 1) : 0;
}

bool EquipmentForgeManager::IsTooMuchEnergy() const
{
    // Filling up exactly is allowed: 900 and 100 with a maximum of 1000 is not too much.
    return GetMainPlayer().GetEnergy() + GetBoxEnergy(FullBox) > GetMainPlayer().GetMaxEnergy();
}

const char* EquipmentForgeManager::CheckStrengthen() const
{
    const Equipment* piece = GetPiece(StrengthenedPiece);
    const BaseConsolidateInfo::Level* next = FindNextLevel();
    if (!piece)
    {
        return "EquipIntensify_MustbeEquip";
    }
    // This also covers a level that has no row, so next can be dereferenced from here on. A piece
    // at 5 with a limit of 5 stops here; at 4 it goes on with the row for 5.
    if (piece->GetConso() >= piece->GetMaxConso() || !next)
    {
        return AtLimit;
    }
    if (GetMainPlayer().GetEnergy() < next->Energy)
    {
        return "EquipIntensify_NotEnoughEnergy";
    }
    if (const char* why = Check(*piece, StrengthenedPiece))
    {
        return why;
    }
    const bool canPay = CurrencyManager::Instance().CanPay(next->Money, PaymentMode::Strengthening);
    return canPay ? nullptr : "EquipIntensify_NoEnoughMoney";
}

void EquipmentForgeManager::RequestStrengthen()
{
    if (const char* why = CheckStrengthen())
    {
        Refuse(why);
        return;
    }
    Ask(StrengthenRequest{GetPlaces(StrengthenedPiece).front()});
}

WorkService::Material EquipmentForgeManager::GetMaterial() const
{
    const Equipment* piece = GetPiece(LimitPiece);
    const BaseConsolidateInfo::UpperLimit* limit = piece ? FindNextLimit(*piece) : nullptr;
    return limit ? Material{limit->ThingID, limit->ThingNum} : Material();
}

const char* EquipmentForgeManager::CheckRaiseLimit() const
{
    const Equipment* piece = GetPiece(LimitPiece);
    const Item* material = GetItem(LimitMaterial);
    // The material is looked at first. GetBase ties its slot to LimitPiece and Check refuses it
    // without a piece, and the lines below rely on that when they dereference the piece.
    if (!material)
    {
        return piece ? "EquipAppendNoItem" : "EquipIntensify_MustbeEquip";
    }
    // Check would refuse such a piece as well, but with another text, so this has to come before
    // it.
    if (piece->GetMaxConso() >= EquipmentRecord::MostConso)
    {
        return "EquipAppend_Max";
    }
    if (const char* why = Check(*piece, LimitPiece))
    {
        return why;
    }
    if (const char* why = Check(*material, LimitMaterial))
    {
        return why;
    }
    // The check of the material just above has passed, which proves that there is a next limit;
    // this dereference depends on that order.
    return material->GetCount() >= FindNextLimit(*piece)->ThingNum ? nullptr : "EquipAppend_ItemNotEnough";
}

void EquipmentForgeManager::RequestRaiseLimit()
{
    if (const char* why = CheckRaiseLimit())
    {
        Refuse(why);
        return;
    }
    Ask(RaiseLimitRequest{GetPlaces(LimitPiece).front(), GetPlaces(LimitMaterial).front(), GetNpc()});
}

void EquipmentForgeManager::RequestImport()
{
    if (!GetThing(FullBox))
    {
        Refuse("EquipEnergyExportError_No_Item");
        return;
    }
    Ask(ImportEnergyRequest{GetPlaces(FullBox).front(), GetBoxCount(), GetNpc()});
}

const char* EquipmentForgeManager::CheckExport() const
{
    const Item* box = GetItem(EmptyBox);
    if (!box)
    {
        return "EquipEnergyExportError_No_Item";
    }
    if (GetMainPlayer().GetEnergy() < GetEnergyOf(*box))
    {
        return "EquipExportNotEnoughEnergy";
    }
    // A full box may not stack where the empty one lies, so room is sought for the result: a copy
    // of the record, cut to one box and marked as full.
    ItemRecord full = box->GetHead();
    full.Count = 1;
    full.SpecialFlag = 1;
    const std::unique_ptr<Thing> result = Thing::Create(full);
    return BagManage::Instance().HasRoomFor(*result, 1) ? nullptr : "EquipEnergyExportItemBagFull";
}

void EquipmentForgeManager::RequestExport()
{
    if (const char* why = CheckExport())
    {
        Refuse(why);
        return;
    }
    Ask(ExportEnergyRequest{.Boxes = GetPlaces(EmptyBox).front(), .Npc = GetNpc()});
}

// False means either that no request was settled, and then the player reads nothing, or that the
// job failed, and then he reads the failure text.
bool EquipmentForgeManager::Finish(bool isDone, const char* success, const char* failure)
{
    if (!Settle())
    {
        return false;
    }
    TellPlayer(isDone ? success : failure);
    return isDone;
}

void EquipmentForgeManager::OnStrengthened(const StrengthenAnswer& answer)
{
    if (!Settle())
    {
        return;
    }
    if (!answer.IsDone)
    {
        return TellPlayer("EquipIntensify_Failed");
    }
    TellPlayerAnyway("EquipIntensify_Success");
    // The piece may just have reached its limit, and he learns it before he tries again.
    TellIfAtLimit();
}

void EquipmentForgeManager::OnLimitRaised(const RaiseLimitAnswer& answer)
{
    Finish(answer.IsDone, "EquipMaxAppendSuccess", "EquipIntensify_Failed");
}

void EquipmentForgeManager::OnImported(const ImportEnergyAnswer& answer)
{
    if (Finish(answer.IsDone, "EquipImportSuccess", "EquipIntensify_Failed"))
    {
        // The boxes that were counted are spent, so the next import starts from one again.
        SetBoxCount(1);
    }
}

void EquipmentForgeManager::OnExported(const ExportEnergyAnswer& answer)
{
    Finish(answer.IsDone, "EquipExportSuccess", "EquipEnergyExportFailed");
}
