#include "logic/thing/ThingAttributeManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/skill/CDConfiguration.h"

#include <charconv>

namespace
{
// Exactly as many numbers as there is room for, between commas.
template <typename Number, size_t Size>
bool ParseAll(std::string_view text, std::array<Number, Size>& numbers)
{
    const char *at = text.data(), *const end = at + text.size();
    for (size_t i = 0; i < Size; ++i)
    {
        uint32_t number = 0;
        at = std::from_chars(at, end, number).ptr;
        numbers[i] = Number(number);
        const bool isLast = i + 1 == Size;
        if (at == end ? !isLast : *at++ != ',')
        {
            return false;
        }
    }
    return at == end;
}

// These answer whether the row can be read. What it does not have stays as it is.

template <typename Number, size_t Size>
bool ReadAll(const XMLRow& row, const char* name, std::array<Number, Size>& numbers)
{
    std::string_view text;
    return !row.Read(name, text) || ParseAll(text, numbers);
}

bool ReadIcon(const XMLRow& row, UI::GUIRect& icon)
{
    std::array<float, 4> sides{};
    const bool isWhole = ReadAll(row, "Icon", sides);
    icon = UI::GUIRect::FromEdges(sides[0], sides[1], sides[2], sides[3]);
    return isWhole;
}

bool ReadExpiredTime(const XMLRow& row, ThingAttribute& thing)
{
    std::string_view text;
    if (thing.TimeMode == ThingTimeMode::Lasting || thing.TimeMode > ThingTimeMode::SecondsToo ||
        !row.Read("ExpiredTime", text))
    {
        return true;
    }
    const int64_t time =
        thing.TimeMode == ThingTimeMode::Until ? TimeTools::ParseShortTime(text) : TimeTools::ParseDateTimeText(text);
    thing.ExpiredTime = uint64_t(time);
    return time >= 0;
}

bool ReadCommon(const XMLRow& row, ThingAttribute& thing)
{
    row.Read("ID", thing.Id);
    row.Read("BindType", thing.BindType);
    row.Read("AbolishBind", thing.AbolishBind);
    row.Read("BagFlag", thing.BagFlag);
    row.Read("CharacterClass", thing.CharacterClass);
    row.Read("Race", thing.Race);
    row.Read("Sex", thing.Sex);
    row.Read("PlayLv", thing.PlayLv);
    row.Read("Destroy", thing.Destroy);
    row.Read("Storage", thing.Storage);
    row.Read("Sale", thing.Sale);
    row.Read("TimeMode", thing.TimeMode);
    const bool hasTime = ReadExpiredTime(row, thing);
    row.Read("SaleCurrencyType", thing.SaleCurrencyType);
    row.Read("SaleCurrencyNum", thing.SaleCurrencyNum);
    row.Read("TidyOrder", thing.TidyOrder);
    row.Read("PickUpType", thing.PickUpType);
    row.Read("AuctionType1", thing.AuctionType1);
    row.Read("AuctionType2", thing.AuctionType2);
    row.Read("AuctionBaseTax", thing.AuctionBaseTax);
    row.Read("DisplayType", thing.DisplayType);
    row.Read("DropMode", thing.DropMode);
    const bool hasIcon = ReadIcon(row, thing.Icon);
    row.Read("Texture", thing.Texture);
    return thing.Id != 0 && hasTime && hasIcon;
}

bool ReadRow(const XMLRow& row, ItemBaseAttribute& item)
{
    const bool isWhole = ReadCommon(row, item);
    row.Read("ItemType", item.Type);
    row.Read("Quality", item.Quality);
    row.Read("UseMode", item.UseMode);
    row.Read("UseConsume", item.UseConsume);
    row.Read("ItemUseType", item.ItemUseType);
    row.Read("Overlap", item.Overlap);
    row.Read("CDType1", item.CDType1);
    row.Read("CDType2", item.CDType2);
    row.Read("CDTime", item.CDTime);
    row.Read("UseSpecialLimit", item.UseSpecialLimit);
    row.Read("StateLimit", item.StateLimit);
    row.Read("SkillID", item.SkillId);
    row.Read("SkillLv", item.SkillLv);
    row.Read("ClientScript", item.ClientScript);
    row.Read("SpecialValue", item.SpecialValue);
    return isWhole;
}

bool ReadModels(const XMLRow& row, EquipBaseAttribute& piece)
{
    constexpr const char* names[] = {"BodyID", "HeadID", "GlovesID",   "BootsID",     "TopID",   "ShoulderID",
                                     nullptr,  "BackID", "LeftHoldID", "RightHoldID", "ShieldID"};
    static_assert(std::size(names) == std::tuple_size<decltype(piece.Models)>());
    for (size_t part = 0; part < std::size(names); ++part)
    {
        if (names[part])
        {
            row.Read(names[part], piece.Models[part]);
        }
    }
    return ReadAll(row, "EffID", piece.EffId);
}

bool ReadStrengths(const XMLRow& row, EquipBaseAttribute& piece)
{
    bool isWhole = true;
    for (size_t i = 0; i < size_t(AttributeKind::MagicDefence); ++i)
    {
        std::string_view text;
        if (row.Read(Attributes[i].Name, text))
        {
            isWhole &= ParseAll(text, piece.Strengths.emplace_back(AttributeKind(i + 1)).Values);
        }
    }
    return isWhole;
}

bool ReadRow(const XMLRow& row, EquipBaseAttribute& piece)
{
    const bool isWhole = ReadCommon(row, piece);
    row.Read("EquipType", piece.EquipType);
    row.Read("Suit", piece.Suit);
    row.Read("SkillFlag", piece.SkillFlag);
    row.Read("EquipSkillID", piece.EquipSkillId);
    row.Read("EquipSkillLv", piece.EquipSkillLv);
    row.Read("ConsoType", piece.ConsoType);
    row.Read("HolySoulType", piece.HolySoulType);
    row.Read("DurableSubMinValue", piece.DurableSubMinValue);
    row.Read("DurableSubMaxValue", piece.DurableSubMaxValue);
    row.Read("MendRadix", piece.MendRadix);
    return isWhole && ReadModels(row, piece) && ReadStrengths(row, piece);
}

bool ReadRow(const XMLRow& row, AppendAttribute& attribute)
{
    row.Read("ID", attribute.Id);
    row.Read("Type", attribute.Type);
    row.Read("AppLv", attribute.AppLv);
    row.Read("Matching", attribute.Matching);
    for (const XMLRow& entry : row.GetRows())
    {
        AppendAttribute::Addition& addition = attribute.Additions.emplace_back();
        entry.Read("AppType", addition.Kind);
        entry.Read("AdditionType", addition.ValueKind);
        entry.Read("MinValue", addition.MinValue);
        entry.Read("MaxValue", addition.MaxValue);
        entry.Read("Subsection", addition.Subsection);
        entry.Read("SubOdds", addition.SubOdds);
    }
    return attribute.Id != 0;
}

bool ReadRow(const XMLRow& row, SuitAttribute& suit)
{
    row.Read("ID", suit.Id);
    row.Read("Amount", suit.Amount);
    row.Read("EquipID", suit.EquipIds);
    for (const XMLRow& level : row.GetRows())
    {
        SuitAttribute::Activation& activation = suit.Activations.emplace_back();
        level.Read("ActivationNum", activation.Pieces);
        for (const XMLRow& entry : level.GetRows())
        {
            SuitAttribute::Addition& addition = activation.Additions.emplace_back();
            entry.Read("AddType", addition.Kind);
            entry.Read("AddValueType", addition.ValueKind);
            entry.Read("AddValue", addition.Value);
        }
    }
    return suit.Id != 0;
}

// The rows of a table by their number. A later one of the same number replaces the first.
template <typename Id, typename Record>
void ReadTable(const XMLBase& table, const std::string& path, std::unordered_map<Id, Record>& records)
{
    const std::vector<XMLRow> rows = table.GetRows();
    records.reserve(rows.size());
    for (size_t i = 0; i < rows.size(); ++i)
    {
        Record record;
        if (ReadRow(rows[i], record))
        {
            const Id id = record.Id;
            records.insert_or_assign(id, std::move(record));
        }
        else
        {
            LogSys("%s: row %zu, ID %u, is damaged and left out", path.c_str(), i + 1, uint32_t(record.Id));
        }
    }
}

template <typename Table>
void LoadTable(const char* name, Table& records)
{
    const std::string path = ClientConfig::Instance().GetSysSettingsPath() + "Thing/" + name;
    XMLBase table;
    table.Load(path);
    ReadTable(table, path, records);
}
}

void ReadThings(const XMLBase& table, const std::string& name, std::unordered_map<uint32_t, ItemBaseAttribute>& things)
{
    ReadTable(table, name, things);
}

void ReadThings(const XMLBase& table, const std::string& name, std::unordered_map<uint32_t, EquipBaseAttribute>& things)
{
    ReadTable(table, name, things);
}

void ThingAttributeManager::SetUp()
{
    if (!std::exchange(IsLoaded, true))
    {
        Load();
    }
    for (const auto& [id, item] : Items) // which are forgotten with each end of the state
    {
        if (const uint32_t coolDown = GetOwnCoolDown(item))
        {
            CDConfiguration::Instance().Register(coolDown, item.CDTime);
        }
    }
}

void ThingAttributeManager::Load()
{
    LoadTable("ItemBaseAttribute.xml", Items);
    LoadTable("EquipBaseAttribute.xml", Equipment);
    LoadTable("AppendAttribute.xml", AppendAttributes);
    LoadTable("Suit.xml", Suits);

    XMLBase texts;
    texts.Load(ClientConfig::Instance().GetLocalizationPath() + "Text/ThingDescription.xml");
    for (const XMLRow& row : texts.GetRows())
    {
        uint32_t id = 0;
        row.Read("ID", id);
        const auto describe = [&](ThingAttribute* thing)
        {
            if (thing)
            {
                row.Read("Name", thing->Name);
                row.Read("Description", thing->Description);
            }
        };
        describe(FindMapValue(Items, id));
        describe(FindMapValue(Equipment, id));
    }
}

const ItemBaseAttribute* ThingAttributeManager::FindItemAttribute(uint32_t id) const
{
    return FindMapValue(Items, id);
}

const EquipBaseAttribute* ThingAttributeManager::FindEquipAttribute(uint32_t id) const
{
    return FindMapValue(Equipment, id);
}

const ThingAttribute* ThingAttributeManager::FindThingAttribute(uint32_t id) const
{
    const ThingAttribute* item = FindItemAttribute(id);
    return item ? item : FindEquipAttribute(id);
}

const AppendAttribute* ThingAttributeManager::FindAppendAttribute(uint16_t id) const
{
    return FindMapValue(AppendAttributes, id);
}

const std::u16string& ThingAttributeManager::GetThingName(uint32_t id) const
{
    static const std::u16string none;
    const ThingAttribute* thing = FindThingAttribute(id);
    return thing ? thing->Name : none;
}
