/*
 * Builds the single page of an item: head, binding, rows for its display type, description and
 * foot, in that order. AddOwnRows sends the item to one function at most. Several of them unpack
 * the special value of the item, a number whose decimal digits hold more than one field, while
 * GetTableValue reads the value of the same name from the item's attributes.
 */
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/activity/LostTreasuryMng.h"
#include "logic/skill/SkillMgr.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/map/MapManager.h"
#include "UILogic/tooltip/ThingTooltip.h"

#include <set>

namespace
{
// Kinds of items with rows of their own, as the tables number them.
enum Display : uint32_t
{
    Common = 3,
    Bijou = 6,
    EnergyBox = 8,
    SoulBijou = 9
};

int32_t GetTableValue(const Item& item)
{
    return ToInt(item.GetAttributes().SpecialValue);
}

// Some tell of a place on a map.
void AddPlace(TooltipPage& page, const Item& item)
{
    const ItemType type = item.GetItemType();
    // The digits hold map, x and z, the last two with three digits each: 12034056 is map 12, x 34
    // and z 56.
    const uint32_t place = item.GetSpecialValue();
    const MapConfig* map = MapManager::Instance().FindMapConfig(place / 1'000'000);
    // An item whose number names no known map gets no row, whatever its type.
    if (map && (type == ItemType::ChasePlace || type == ItemType::PlaceToken))
    {
        // Z is shown counted from the opposite edge, so 56 reads 456. The cast below keeps the
        // subtraction signed; unsigned, a rest above 512 would turn into a huge number.
        constexpr int32_t mapSize = 512;
        const char* key = type == ItemType::ChasePlace ? "SspndSpcl_RewardChasePlace" : "SspndSpcl_PlaceToken";
        page.Add(TooltipLine{FillText(key, {{u"{%MapName%}", map->Caption},
                                            {u"{%X%}", Format(u"%d", place / 1000 % 1000)},
                                            {u"{%Z%}", Format(u"%d", mapSize - int32_t(place % 1000))}})});
    }
}

// The attributes that a gem adds, and the pieces that take it.
void AddBijou(TooltipPage& page, const Item& gem)
{
    // From the right: one digit that is not used here, four for the attribute, and the rest for
    // the value. 2501237 is attribute 123 with a value of 25.
    const uint32_t code = gem.GetSpecialValue(), value = code / 100'000;
    const AppendAttribute* effect = ThingAttributeManager::Instance().FindAppendAttribute(uint16_t(code / 10 % 10'000));
    if (!effect)
    {
        return;
    }
    page.Add(TooltipLine{GetMessageText("SspndBijouEff") +
                         DescribeAdditions(*effect, Format(u"+%u", value), Format(u"+%u%%", value))});
    std::u16string pieces;
    // The set names each type once, in ascending order, even where several entries of Matching are
    // the same.
    for (int32_t type : std::set(effect->Matching.begin(), effect->Matching.end()))
    {
        pieces += (pieces.empty() ? u"" : u", ") + GetMessageText(Format("EquipmentType_%d", type));
    }
    page.Add(TooltipLine{GetMessageText("SspndBijouPos") + pieces});
}

void AddEnergy(TooltipPage& page, const Item& box)
{
    constexpr uint32_t empty = 0, full = 1;
    // Other states get no row at all. A full box shows the amount from its table, an empty one 0.
    if (const uint32_t state = box.GetSpecialValue(); state == empty || state == full)
    {
        page.Add(
            TooltipLine{GetMessageText("SspndCurrEnergy") + Format(u"%d", state == full ? GetTableValue(box) : 0)});
    }
}

// How strong the soul is, and the skill that it gives.
void AddSoul(TooltipPage& page, const Item& soul)
{
    constexpr uint8_t level = 1;
    page.Add(TooltipLine{FillText("SspndArtifSoalVal", {{u"{%SoalVal%}", Format(u"%u", soul.GetSpecialValue())}})});
    const SkillMgr& skills = SkillMgr::Instance();
    const auto id = uint16_t(GetTableValue(soul));
    // The first level serves to find out whether the skill exists. If not, the strength and the
    // separator still appear.
    if (const std::optional<SkillConfig> skill = skills.GetSkillConfig(id, level))
    {
        page.Add(TooltipLine{GetMessageText("SspndSoulSkill") + TooltipColour::Met + skills.GetSkillName(id)});
        page.Add(TooltipLine{GetMessageText("SspndArtifactLevel") +
                             GetMessageText(Format("SspndAL_%d", skill->ArtifactLevel))});
        page.Add(TooltipLine{GetMessageText("SspndSoulSkillDescription") + skills.FormatSkillDescription(id, level)});
    }
    page.Add(TooltipSeparator());
}

void AddOwnRows(TooltipPage& page, const Item& item)
{
    // Display types that are not listed add nothing, and the description follows at once.
    switch (item.GetAttributes().DisplayType)
    {
    case Common: return AddPlace(page, item);
    case Bijou: return AddBijou(page, item);
    case EnergyBox: return AddEnergy(page, item);
    case SoulBijou: return AddSoul(page, item);
    default: return;
    }
}
}

TooltipPage DescribeItem(const Item& item)
{
    TooltipPage page;
    AddThingHead(page, item);
    AddBinding(page, item);
    AddOwnRows(page, item);
    // Where the item can be read as a treasure map, the map's words replace the description from
    // the table.
    const std::optional<TreasureMap> map = TreasureMap::Read(item);
    page.Add(TooltipLine{map ? map->Words : item.GetAttributes().Description});
    AddThingFoot(page, item);
    return page;
}
