/*
 * Loads the tables of items, equipment, gem attributes and suits from XML and looks their rows up
 * by id. For items and equipment, a list of fields pairs the name of each XML attribute with a
 * function that reads its text into the record. A row that cannot be read, or has id 0, is logged
 * and left out. Names and descriptions come from a second file once the tables are filled. The
 * tables are loaded once only, and things hold pointers into them.
 */
#include "logic/thing/ThingAttributeManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/thing/CDConfiguration.h"
#include "records/AvatarParts.h"

#include <algorithm>
#include <charconv>

namespace
{
// Exactly as many numbers as there is room for, between commas.
template <typename Number, size_t Size>
bool ParseAll(std::string_view text, std::array<Number, Size>& numbers)
{
    // With room for three, "1,2" ends too early and "1,2,3,4" leaves the 4 over, so both fail.
    // "1,,3" reads the gap as 0, and one comma after the last number is accepted. Numbers must be
    // whole and without a sign: from_chars stops at a minus or a point, which is not the comma
    // that has to follow.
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

// A field of a record, and how it is read from its text: false for one that cannot be.
template <typename Record>
struct Field
{
    std::string_view Name;
    bool (*Read)(std::string_view text, Record& record);
};

// A text, or a number; without one the field stays as it is.
template <auto Member, typename Record>
bool Plain(std::string_view text, Record& record)
{
    using Value = std::remove_reference_t<decltype(record.*Member)>;
    // All but texts and floating point values are parsed as int64_t and then cast, which lets one
    // function serve flags, enums and narrow integers.
    if constexpr (std::is_same_v<Value, std::string>)
    {
        record.*Member = text;
    }
    else if (const auto number = ParseNumber<std::conditional_t<std::is_floating_point_v<Value>, Value, int64_t>>(text))
    {
        record.*Member = Value(*number);
    }
    return true;
}

template <typename Record>
bool ReadIcon(std::string_view text, Record& thing)
{
    std::array<float, 4> sides{};
    const bool isWhole = ParseAll(text, sides);
    // Set even from a broken list, but the false answer then drops the whole record.
    thing.Icon = UI::GUIRect::FromEdges(sides[0], sides[1], sides[2], sides[3]);
    return isWhole;
}

// Its form depends on the mode, which stands before it.
template <typename Record>
bool ReadExpiredTime(std::string_view text, Record& thing)
{
    // Lasting things, and modes beyond the known ones, ignore the text and keep the row.
    if (thing.TimeMode == ThingTimeMode::Lasting || thing.TimeMode > ThingTimeMode::SecondsToo)
    {
        return true;
    }
    const int64_t time =
        thing.TimeMode == ThingTimeMode::Until ? TimeTools::ParseShortTime(text) : TimeTools::ParseDateTimeText(text);
    thing.ExpiredTime = uint64_t(time);
    // Judged by the signed time, since after the cast to uint64_t a negative one would pass for a
    // very late end.
    return time >= 0;
}

// The fields that items and equipment share, as a template because each table needs readers for
// its own record type. The order here only speeds up the search in ReadFields. For TimeMode and
// ExpiredTime the order in the row counts, where the mode has to come first.
template <typename Record>
constexpr std::array ThingFields = std::to_array<Field<Record>>({
    {"ID", Plain<&Record::Id>},
    {"BindType", Plain<&Record::BindType>},
    {"AbolishBind", Plain<&Record::AbolishBind>},
    {"BagFlag", Plain<&Record::BagFlag>},
    {"CharacterClass", Plain<&Record::CharacterClass>},
    {"Race", Plain<&Record::Race>},
    {"Sex", Plain<&Record::Sex>},
    {"PlayLv", Plain<&Record::PlayLv>},
    {"Destroy", Plain<&Record::Destroy>},
    {"Storage", Plain<&Record::Storage>},
    {"Sale", Plain<&Record::Sale>},
    {"TimeMode", Plain<&Record::TimeMode>},
    {"ExpiredTime", ReadExpiredTime<Record>},
    {"SaleCurrencyType", Plain<&Record::SaleCurrencyType>},
    {"SaleCurrencyNum", Plain<&Record::SaleCurrencyNum>},
    {"TidyOrder", Plain<&Record::TidyOrder>},
    {"PickUpType", Plain<&Record::PickUpType>},
    {"AuctionType1", Plain<&Record::AuctionType1>},
    {"AuctionType2", Plain<&Record::AuctionType2>},
    {"AuctionBaseTax", Plain<&Record::AuctionBaseTax>},
    {"DisplayType", Plain<&Record::DisplayType>},
    {"DropMode", Plain<&Record::DropMode>},
    {"Icon", ReadIcon<Record>},
    {"Texture", Plain<&Record::Texture>},
});

template <typename Record, size_t First, size_t Second>
constexpr auto Join(const std::array<Field<Record>, First>& first, const std::array<Field<Record>, Second>& second)
{
    std::array<Field<Record>, First + Second> all{};
    // The inner copy returns the place where it stopped, and the outer one goes on from there: 24
    // shared and 15 own fields make the 39 of ItemFields.
    std::ranges::copy(second, std::ranges::copy(first, all.begin()).out);
    return all;
}

// Quality is read for items only; Equipment answers with the quality in its own record.
constexpr std::array OwnItemFields = std::to_array<Field<ItemBaseAttribute>>({
    {"ItemType", Plain<&ItemBaseAttribute::Type>},
    {"Quality", Plain<&ItemBaseAttribute::Quality>},
    {"UseMode", Plain<&ItemBaseAttribute::UseMode>},
    {"UseConsume", Plain<&ItemBaseAttribute::UseConsume>},
    {"ItemUseType", Plain<&ItemBaseAttribute::ItemUseType>},
    {"Overlap", Plain<&ItemBaseAttribute::Overlap>},
    {"CDType1", Plain<&ItemBaseAttribute::CDType1>},
    {"CDType2", Plain<&ItemBaseAttribute::CDType2>},
    {"CDTime", Plain<&ItemBaseAttribute::CDTime>},
    {"UseSpecialLimit", Plain<&ItemBaseAttribute::UseSpecialLimit>},
    {"StateLimit", Plain<&ItemBaseAttribute::StateLimit>},
    {"SkillID", Plain<&ItemBaseAttribute::SkillId>},
    {"SkillLv", Plain<&ItemBaseAttribute::SkillLv>},
    {"ClientScript", Plain<&ItemBaseAttribute::ClientScript>},
    {"SpecialValue", Plain<&ItemBaseAttribute::SpecialValue>},
});
constexpr std::array ItemFields = Join(ThingFields<ItemBaseAttribute>, OwnItemFields);

template <AvatarPart Part>
bool Model(std::string_view text, EquipBaseAttribute& piece)
{
    piece.Models[size_t(Part)] = uint16_t(ToInt(text));
    return true;
}

bool ReadEffects(std::string_view text, EquipBaseAttribute& piece)
{
    return ParseAll(text, piece.EffId);
}

template <AttributeKind Kind>
bool Strength(std::string_view text, EquipBaseAttribute& piece)
{
    // Each kind that the row names gets an entry of its own. Its values stand by strength, as
    // GetCurrentLevelAttributes uses GetConso as the index. Too few or too many of them fail the
    // row.
    return ParseAll(text, piece.Strengths.emplace_back(Kind).Values);
}

constexpr std::array OwnPieceFields = std::to_array<Field<EquipBaseAttribute>>({
    {"EquipType", Plain<&EquipBaseAttribute::EquipType>},
    {"Suit", Plain<&EquipBaseAttribute::Suit>},
    {"SkillFlag", Plain<&EquipBaseAttribute::SkillFlag>},
    {"EquipSkillID", Plain<&EquipBaseAttribute::EquipSkillId>},
    {"EquipSkillLv", Plain<&EquipBaseAttribute::EquipSkillLv>},
    {"ConsoType", Plain<&EquipBaseAttribute::ConsoType>},
    {"HolySoulType", Plain<&EquipBaseAttribute::HolySoulType>},
    {"DurableSubMinValue", Plain<&EquipBaseAttribute::DurableSubMinValue>},
    {"DurableSubMaxValue", Plain<&EquipBaseAttribute::DurableSubMaxValue>},
    {"MendRadix", Plain<&EquipBaseAttribute::MendRadix>},
    {"BodyID", Model<AvatarPart::Body>},
    {"HeadID", Model<AvatarPart::Head>},
    {"GlovesID", Model<AvatarPart::Gloves>},
    {"BootsID", Model<AvatarPart::Boots>},
    {"TopID", Model<AvatarPart::Top>},
    {"ShoulderID", Model<AvatarPart::Shoulder>},
    {"BackID", Model<AvatarPart::Back>},
    {"LeftHoldID", Model<AvatarPart::LeftHold>},
    {"RightHoldID", Model<AvatarPart::RightHold>},
    {"ShieldID", Model<AvatarPart::Shield>},
    {"EffID", ReadEffects},
    {"MaxHp", Strength<AttributeKind::MaxHp>},
    {"MaxMp", Strength<AttributeKind::MaxMp>},
    {"MinAttack", Strength<AttributeKind::MinAttack>},
    {"MaxAttack", Strength<AttributeKind::MaxAttack>},
    {"Defence", Strength<AttributeKind::Defence>},
    {"MinMagicAk", Strength<AttributeKind::MinMagicAk>},
    {"MaxMagicAk", Strength<AttributeKind::MaxMagicAk>},
    {"MagicDefence", Strength<AttributeKind::MagicDefence>},
});
constexpr std::array PieceFields = Join(ThingFields<EquipBaseAttribute>, OwnPieceFields);

// Goes once through the attributes of the row. Tables have thousands, as a rule in the order of the fields: then the
// next one is found at once, and what the row does not have costs nothing.
template <typename Record, size_t Count>
bool ReadFields(const XMLRow& row, const std::array<Field<Record>, Count>& fields, Record& record)
{
    bool isWhole = true;
    size_t next = 0;
    for (const auto& [name, text] : row.GetAttributes())
    {
        size_t tried = 0;
        // Starts at the field after the last match and goes round at most once. With the item
        // fields, ID is found at 0; BagFlag then starts at 1 and matches at 3 after two misses, so
        // the next search starts at 4. After the last field next equals Count, and the modulo
        // leads back to 0.
        while (tried < Count && fields[(next + tried) % Count].Name != name)
        {
            ++tried;
        }
        // A name that is in no field has been compared with all of them by now. It is ignored, and
        // the next search starts where this one did.
        if (tried < Count)
        {
            next = (next + tried) % Count;
            // Reading goes on after a failure, so that the log can still name the ID if it comes
            // later in the row.
            isWhole &= fields[next++].Read(text, record);
        }
    }
    return isWhole;
}

// These answer whether the row can be read. What it does not have stays as it is.

bool ReadRow(const XMLRow& row, ItemBaseAttribute& item)
{
    return ReadFields(row, ItemFields, item) && item.Id != 0;
}

bool ReadRow(const XMLRow& row, EquipBaseAttribute& piece)
{
    return ReadFields(row, PieceFields, piece) && piece.Id != 0;
}

bool ReadRow(const XMLRow& row, AppendAttribute& attribute)
{
    // The answers of Read are not looked at here, so only a missing ID drops the row, unlike the
    // broken lists of items and equipment.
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
    // Goes two levels deep: a suit has activations, each for a number of pieces, and these have
    // their additions. The reference to an activation is used only until the next round, when
    // Activations grows and may move its elements.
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
        // New for each row, so that nothing of the last one remains where this one has no value.
        Record record;
        if (ReadRow(rows[i], record))
        {
            // Copied out so that the key does not refer into the record that is being moved from.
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

// For a table that the caller has already loaded; the name only goes into the log. The rows are
// added to what the map holds.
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
    // std::exchange gives back the old flag, so only the first call loads. Later calls leave the
    // tables alone, which keeps the pointers of existing things valid, and just register the
    // cool-downs again.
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
    // The tables come first, because the texts below are written into entries that must already
    // exist.
    LoadTable("ItemBaseAttribute.xml", Items);
    LoadTable("EquipBaseAttribute.xml", Equipment);
    LoadTable("AppendAttribute.xml", AppendAttributes);
    LoadTable("Suit.xml", Suits);

    XMLBase texts;
    texts.Load(ClientConfig::Instance().GetLocalizationPath() + "Text/ThingDescription.xml");
    for (const XMLRow& row : texts.GetRows())
    {
        // A row without an ID keeps 0, which neither table contains, and so describes nothing.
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
    // Items are asked first and win if both tables have the id.
    const ThingAttribute* item = FindItemAttribute(id);
    return item ? item : FindEquipAttribute(id);
}

const AppendAttribute* ThingAttributeManager::FindAppendAttribute(uint16_t id) const
{
    return FindMapValue(AppendAttributes, id);
}

const std::u16string& ThingAttributeManager::GetThingName(uint32_t id) const
{
    // Static because a reference is returned, so the empty name has to outlive the call.
    static const std::u16string none;
    const ThingAttribute* thing = FindThingAttribute(id);
    return thing ? thing->Name : none;
}

uint32_t ThingAttributeManager::FindThingByName(std::u16string_view name) const
{
    uint32_t found = 0;
    const auto search = [&](const auto& things)
    {
        for (const auto& [id, thing] : things)
        {
            // Searches both tables to the end and keeps the lowest id, since an unordered map has
            // no fixed order: if 40 and 12 share the name, the answer is 12 whichever comes first.
            // 0 can stand for nothing found because no row with ID 0 is kept.
            found = thing.Name == name && (found == 0 || id < found) ? id : found;
        }
    };
    search(Items);
    search(Equipment);
    return found;
}
