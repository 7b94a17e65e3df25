/*
 * Writes things as entries in brackets, parted by '#', and makes them anew from such a text. An
 * entry begins with its kind, 1 for an item and 2 for equipment, and its fields follow by position
 * alone; an empty slot is "[]". Each Write has a reader that takes the fields in the same order,
 * so the two must change together. The name of a piece stands last, as raw bytes, because it may
 * hold commas.
 */
#include "logic/thing/ThingLink.h"

#include "Lib_Base/Inc/Format.h"

#include <charconv>
#include <functional>

namespace
{
constexpr size_t MostThings = 100, ShortestText = 3, LongestText = 31'000, LongestEntry = 310;
constexpr size_t LongestName = 16; // bytes that are read

std::string Write(std::monostate)
{
    return "";
}

std::string Write(const ThingHead& head)
{
    return Format("%u,%u,%u,%x-%x-%x-%x", head.Id, uint8_t(head.IsBound), head.ExpiredTime, head.Guid[0], head.Guid[1],
                  head.Guid[2], head.Guid[3]);
}

std::string Write(const ItemRecord& item)
{
    // The cast picks the overload for the head. Without it the call would choose this function
    // again and never end.
    return "1," + Write(static_cast<const ThingHead&>(item)) +
           Format(",%u,%u,%u", item.Count, item.ServerFlag, item.SpecialFlag);
}

template <typename Values, typename Get = std::identity>
std::string Join(const Values& values, Get get = {})
{
    std::string text;
    for (const auto& value : values)
    {
        // The first value gets the comma that parts the list from the field before it: 3, 0, 5
        // become ",3|0|5". An empty list adds nothing, not even a comma.
        text += (text.empty() ? "," : "|") + Format("%u", std::invoke(get, value));
    }
    return text;
}

// Its bytes, up to the first that would end the name, the entry or the text.
std::string_view GetNameBytes(const EquipmentRecord& piece)
{
    const std::string_view bytes(reinterpret_cast<const char*>(piece.Name.data()), piece.Name.size() * 2);
    // The length 3 is needed: without it the view would end at the leading zero and hold no
    // characters.
    return bytes.substr(0, bytes.find_first_of(std::string_view("\0]#", 3)));
}

std::string Write(const EquipmentRecord& piece)
{
    std::string text = "2," + Write(static_cast<const ThingHead&>(piece)) +
                       Format(",%u,%u,%u,%u", piece.MaxConso, piece.Conso, piece.Quality, piece.SlotNum);
    // One list for each field over all slots, not slot by slot; ReadEquipment relies on that.
    text += Join(piece.Slots, &EquipmentSlot::Colour) + Join(piece.Slots, &EquipmentSlot::BijouColour) +
            Join(piece.Slots, &EquipmentSlot::BijouAttribId) + Join(piece.Slots, &EquipmentSlot::AttributeValue) +
            Join(piece.AppraisalAttriType);
    text += Format(",%u,%u,%u,%u,%u,%u,", piece.MaxDurable, piece.CurrentDurable, piece.StarPoint,
                   piece.AppraisalScores, piece.Fraction, piece.Energy);
    return text.append(GetNameBytes(piece));
}

// The numbers of an entry, one after the other. From the first on that is none, all are 0.
class LinkReader
{
public:
    explicit LinkReader(std::string_view entry) : Rest(entry) {}

    template <typename Number>
    void Read(Number& number, int base = 10)
    {
        // Stays 0 when from_chars fails, as that leaves its target alone.
        uint64_t value = 0;
        const char* end = Rest.data() + Rest.size();
        const auto [next, error] = std::from_chars(Rest.data(), end, value, base);
        number = Number(value);
        Failed |= error != std::errc();
        // Skips one character after the number, whichever it is, so ',' and '|' serve alike. After
        // a failure nothing is left and every later read fails as well: "7,x,9" gives 7, 0, 0.
        Rest = Failed || next == end ? std::string_view() : std::string_view(next + 1, end);
    }

    bool Ok() const { return !Failed; }
    std::string_view GetRest() const { return Rest; }

private:
    std::string_view Rest;
    bool Failed = false;
};

void Read(LinkReader& reader, ThingHead& head)
{
    reader.Read(head.Id);
    reader.Read(head.IsBound);
    reader.Read(head.ExpiredTime);
    for (uint32_t& word : head.Guid)
    {
        reader.Read(word, 16);
    }
}

ItemRecord ReadItem(LinkReader& reader)
{
    ItemRecord item;
    Read(reader, item);
    reader.Read(item.Count);
    reader.Read(item.ServerFlag);
    reader.Read(item.SpecialFlag);
    return item;
}

EquipmentRecord ReadEquipment(LinkReader& reader)
{
    EquipmentRecord piece;
    Read(reader, piece);
    for (uint8_t* value : {&piece.MaxConso, &piece.Conso, &piece.Quality, &piece.SlotNum})
    {
        reader.Read(*value);
    }
    const auto readSlots = [&](auto field)
    { std::ranges::for_each(piece.Slots, [&](EquipmentSlot& slot) { reader.Read(slot.*field); }); };
    readSlots(&EquipmentSlot::Colour);
    readSlots(&EquipmentSlot::BijouColour);
    readSlots(&EquipmentSlot::BijouAttribId);
    readSlots(&EquipmentSlot::AttributeValue);
    std::ranges::for_each(piece.AppraisalAttriType, [&](uint8_t& type) { reader.Read(type); });
    reader.Read(piece.MaxDurable);
    reader.Read(piece.CurrentDurable);
    for (uint16_t* value : {&piece.StarPoint, &piece.AppraisalScores, &piece.Fraction, &piece.Energy})
    {
        reader.Read(*value);
    }
    // Whatever the numbers have left over, without looking for commas.
    const std::string_view name = reader.GetRest().substr(0, LongestName);
    // Rounds up, for the name may break off within a letter: 3 bytes need 2 units, and the missing
    // byte stays 0.
    piece.Name.resize((name.size() + 1) / 2);
    std::ranges::copy(name, reinterpret_cast<char*>(piece.Name.data()));
    return piece;
}
}

std::optional<std::string> ThingToLinkText(std::span<const ThingRecord> things)
{
    if (things.size() > MostThings)
    {
        // No text at all, unlike the empty text that no things give.
        return {};
    }
    std::string text;
    for (const ThingRecord& thing : things)
    {
        text += (text.empty() ? "[" : "#[") + std::visit([](const auto& each) { return Write(each); }, thing) + "]";
    }
    return text;
}

bool ThingFromLinkText(std::string_view text, std::vector<std::unique_ptr<Thing>>& things)
{
    // A lone "[]" has two characters and is refused here, while "[]#[]" passes.
    if (text.size() < ShortestText || text.size() > LongestText)
    {
        return false;
    }
    bool isWhole = true;
    while (!text.empty())
    {
        const std::string_view entry = text.substr(0, text.find('#'));
        // Takes the '#' along. The last entry has none, and there the minimum keeps the step
        // within the text.
        text.remove_prefix(std::min(entry.size() + 1, text.size()));
        const size_t end = entry.find(']');
        if (!entry.starts_with('[') || end >= LongestEntry) // also without an end
        {
            return false;
        }
        const std::string_view fields = entry.substr(1, end - 1);
        LinkReader reader(fields);
        uint32_t kind = 0; // also of an empty slot, which has no fields
        reader.Read(kind);
        // Only the kind must be readable. Fields missing further on become 0, and Thing::Create
        // decides whether that can be a thing.
        if (!fields.empty() && !reader.Ok())
        {
            return false;
        }
        if (kind > 2)
        {
            isWhole = false; // others may follow that are known
            // Adds no null in its place, so from here on positions in `things` no longer match
            // those in the text.
            continue;
        }
        std::unique_ptr<Thing> thing = kind == 1   ? Thing::Create(ReadItem(reader))
                                       : kind == 2 ? Thing::Create(ReadEquipment(reader))
                                                   : nullptr;
        if (kind != 0 && !thing)
        {
            return false;
        }
        things.push_back(std::move(thing));
    }
    return isWhole;
}
