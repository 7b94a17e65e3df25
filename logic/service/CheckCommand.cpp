/*
 * Decides whether a thing passes a given kind of check, with an operand that may hold a number or
 * a second thing. CheckThing sends items to CheckItem and equipment to CheckPiece; a null thing
 * fails. CheckItem first tries the table of plain item types and then the checks that compare
 * gems, while CheckPiece judges by open holes and the gems in them. A check meant for the other
 * sort of thing, or one lacking its operand, ends in false.
 */
#include "logic/service/CheckCommand.h"

#include "Lib_Base/Inc/Strings.h"
#include "logic/service/BijouBesetInfo.h"
#include "logic/service/Gem.h"
#include "logic/thing/Thing.h"

#include <algorithm>

using enum CheckCmdType;

namespace
{
constexpr size_t PlainHoles = 3; // the fourth is for the soul

// Those that only ask what kind of item it is.
constexpr std::pair<CheckCmdType, ItemType> ItemTypes[] = {{Bijou, ItemType::Gem},
                                                           {Formula, ItemType::Formula},
                                                           {PetWorkFood, ItemType::PetWorkFood},
                                                           {PetDrillItem, ItemType::PetDrillToy},
                                                           {PetSkillBook, ItemType::PetSkillBook},
                                                           {PetSkillGridLock, ItemType::PetSkillLock},
                                                           {PetSkillSmelt, ItemType::PetSkillPearl},
                                                           {PetRestoreHp, ItemType::PetMeat},
                                                           {PetRestoreMp, ItemType::PetBerries},
                                                           {PetRestoreHpMp, ItemType::PetBowl},
                                                           {PlayerRestoreHp, ItemType::HealingPotion},
                                                           {PlayerRestoreMp, ItemType::ManaPotion},
                                                           {PlayerRestoreHpSlow, ItemType::Food},
                                                           {PlayerRestoreMpSlow, ItemType::Tea}};

// Null both when the operand holds another type and when it holds a null thing, so callers need
// just one test.
const Thing* GetThing(const CheckOperand& other)
{
    const Thing* const* thing = std::get_if<const Thing*>(&other);
    return thing ? *thing : nullptr;
}

// Its value is eight digits and more: the gem's level, four digits of the gem's effect or zeros for any, and the
// result.
bool BlendsGem(const Item& formula, const Item* gem)
{
    // For 300120456 the level is 3, the effect 12 and the last four digits, 0456, are not looked
    // at here. 300000456 takes a level 3 gem of any effect. Text that is no number counts as 0,
    // which asks for level 0.
    constexpr int64_t levelPlace = 100'000'000, effectPlace = 10'000;
    const int64_t value = ParseNumber<int64_t>(formula.GetAttributes().SpecialValue).value_or(0);
    const int64_t effect = value / effectPlace % 10'000;
    return gem && GetGemLevel(*gem) == value / levelPlace && (effect == 0 || effect == GetGemAttributeId(*gem));
}

bool HasLikeGem(const Equipment* piece, const Item& gem)
{
    const AppendAttribute* own = FindGemAttribute(gem);
    // Gems are alike when their attributes share a Type, whatever their levels. A missing piece or
    // a gem without an attribute ends the loop before its first pass, and the soul hole is left
    // out.
    for (size_t hole = 0; piece && own && hole < PlainHoles; ++hole)
    {
        const AppendAttribute* other = piece->GetBijouAttribute(hole);
        if (other && other->Type == own->Type)
        {
            return true;
        }
    }
    return false;
}

bool IsGemFor(const Item& gem, uint32_t equipType)
{
    const AppendAttribute* attribute = FindGemAttribute(gem);
    return attribute && std::ranges::count(attribute->Matching, int32_t(equipType)) != 0;
}

bool CheckItem(CheckCmdType type, const Item& item, const CheckOperand& other)
{
    // A type found in this table is settled here, without the operand, and never reaches the
    // switch.
    const auto* plain = std::ranges::find(ItemTypes, type, &std::pair<CheckCmdType, ItemType>::first);
    if (plain != std::end(ItemTypes))
    {
        return item.GetItemType() == plain->second;
    }
    const bool isGem = item.GetItemType() == ItemType::Gem;
    const uint32_t* number = std::get_if<uint32_t>(&other);
    const Thing* thing = GetThing(other);
    switch (type)
    {
    case AnyItem: return true;
    // Here the item is the formula and the operand the gem. An operand that is no item becomes
    // null, which BlendsGem refuses.
    case BijouUnderFormula: return thing && BlendsGem(item, thing->AsItem());
    case BijouAllowed: return isGem && number && IsGemFor(item, *number);
    case EquipSameBijou: return isGem && thing && HasLikeGem(thing->AsEquipment(), item);
    default: return false; // no item renews a hidden strength so far
    }
}

bool CheckPiece(CheckCmdType type, const Equipment& piece, const CheckOperand& other)
{
    const size_t holes = piece.GetSlotNum();
    const uint32_t* number = std::get_if<uint32_t>(&other);
    // Gives the number of filled holes, not just yes or no: one caller needs any gem, another
    // exactly three.
    const auto hasGems = [&](size_t first, size_t count)
    {
        size_t gems = 0;
        for (size_t hole = first; hole < first + count; ++hole)
        {
            gems += piece.HasBijou(hole);
        }
        return gems;
    };
    switch (type)
    {
    case AnyEquipment: return true;
    case EquipWithBijou: return hasGems(0, PlainHoles + 1) != 0;
    case EquipWithCavity: return holes > 0;
    case EquipWithHideCavity: return holes == PlainHoles + 1;
    case CavityItem:
        // The operand is the drill's id, and it must suit the next hole: a piece with 1 hole is
        // compared with the drill of the second. From three holes on this fails, so the soul hole
        // is not covered.
        return holes < PlainHoles && number && *number == BijouBesetInfo::Instance().GetAperture(holes).DrillItemID;
    case EquipWithThreeBijou: return hasGems(0, PlainHoles) == PlainHoles;
    default: return false;
    }
}
}

bool CheckThing(CheckCmdType type, const Thing* thing, const CheckOperand& other)
{
    // Items are tried first, so equipment checks run only for what AsItem does not accept.
    if (const Item* item = thing ? thing->AsItem() : nullptr)
    {
        return CheckItem(type, *item, other);
    }
    const Equipment* piece = thing ? thing->AsEquipment() : nullptr;
    return piece && CheckPiece(type, *piece, other);
}
