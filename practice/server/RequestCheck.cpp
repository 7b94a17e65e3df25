/*
 * Judges a request by its raw bytes and a table of its fields, and returns the faults in words, or
 * an empty list when it finds none. A request with a check of its own in RequestChecks goes there.
 * For the others an Inspection walks the listed fields, marks the bytes they cover and remembers
 * their numbers by name. Later fields take their count or container from those numbers, so the
 * field that holds one must be listed before the field that needs it. The size and the leftover
 * bytes come last, since both depend on what the walk has gathered.
 */
#include "practice/server/RequestCheck.h"

#include "core/message/RecordSizes.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "practice/server/Login.h"
#include "practice/server/RequestKinds.h"
#include "practice/server/Requests.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace
{
using Kind = RequestField::Kind;
using Bytes = std::span<const std::byte>;

// Ended, with nothing behind the end.
template <typename Unit>
bool IsText(Bytes bytes)
{
    std::vector<Unit> units(bytes.size() / sizeof(Unit));
    ByteReader(bytes).ReadInto(std::span<Unit>(units));
    const auto end = std::ranges::find(units, Unit());
    // Where char is signed, bytes from 0x80 on are negative and so less than a space. The test for
    // more than 0 keeps letters beyond ASCII from counting as control characters.
    const auto isOdd = [](Unit unit) { return unit < ' ' && unit != '\t' && unit != '\r' && unit != '\n' && unit > 0; };
    return end != units.end() && std::none_of(units.begin(), end, isOdd) &&
           std::all_of(end, units.end(), [](Unit unit) { return unit == 0; });
}

// Each begins with its length. None when they do not fill the area.
std::optional<std::vector<Bytes>> SplitItems(Bytes area)
{
    std::vector<Bytes> items;
    ByteReader reader(area);
    while (reader.Left() != 0 && reader.Ok())
    {
        // An item of length 0 still takes the two bytes of its length, so the loop moves on. An
        // empty area gives an empty list, which is not the same as none.
        items.push_back(reader.ReadBytes(reader.Read<uint16_t>()));
    }
    return reader.Ok() ? std::optional(items) : std::nullopt;
}

// To a place, a skill or a pet, or a thing: its record, with the kind before it.
bool IsLink(Bytes link)
{
    constexpr size_t place = 12, skill = 2, pet = 340, item = 40, piece = 114;
    const auto kind = link.empty() ? 0 : uint8_t(link[0]);
    // The size alone tells a place, a skill and a pet. The two sizes of things also need the right
    // first byte.
    return link.size() == place || link.size() == skill || link.size() == pet || (link.size() == item && kind == 1) ||
           (link.size() == piece && kind == 2);
}

// Whom it is for, who says it, the text and its links.
bool IsChatLine(Bytes line)
{
    constexpr size_t most[] = {64, 64, 320, 1024};
    const auto items = SplitItems(line);
    // Lists of different lengths are not equal, so there must be exactly four items. The limits
    // are in bytes: 64 leave room for 31 UTF-16 units and the end.
    if (!items || !std::ranges::equal(*items, most, [](Bytes item, size_t size) { return item.size() <= size; }))
    {
        return false;
    }
    // The last item is itself a list of items with lengths. When it is empty there are no links,
    // and the line still passes.
    const auto links = SplitItems(items->back());
    return std::all_of(items->begin(), items->end() - 1, IsText<char16_t>) && links &&
           std::ranges::all_of(*links, IsLink);
}

IdKind GetIdKind(Kind kind)
{
    // Self becomes OwnObject, the kind after it the one after OwnObject, and so on. A kind added
    // to one enumeration needs its partner at the same place in the other.
    return IdKind(int(kind) - int(Kind::Self) + int(IdKind::OwnObject)); // in the same order
}

// Good for one run: the counters are not reset, and Run moves the faults out. It keeps a view of
// the request and a reference to isKnown, so both must outlive it.
class Inspection
{
public:
    Inspection(const NetMessage& request, const KnownIds& isKnown)
        : Record(request.GetData()), IsKnown(isKnown), IsNamed(Record.size())
    {
        // The header is not among the listed fields. Marked here, it does not count as leftover
        // bytes that must be zero.
        std::fill_n(IsNamed.begin(), NetMessage::HeaderSize, true);
    }

    std::vector<std::string> Run(const RecordSize& size, const std::vector<RequestField>& fields)
    {
        Read(fields, 0);
        // Size is the length without the counted fields. With a Size of 20 and 3 entries of 8
        // bytes, the record must have 44. A field that takes the rest leaves just the lower bound.
        if (HasOpenEnd ? Record.size() < size.Size : Record.size() != size.Size + Counted)
        {
            Complain("size", std::to_string(Record.size()));
        }
        for (size_t i = 0; i < Record.size(); ++i)
        {
            if (!IsNamed[i] && Record[i] != std::byte())
            {
                Complain("byte " + std::to_string(i), "is not zero");
                break;
            }
        }
        return std::move(Faults);
    }

private:
    void Complain(const std::string& field, const std::string& what) { Faults.push_back(field + ": " + what); }

    void Read(const std::vector<RequestField>& fields, size_t start)
    {
        for (const RequestField& field : fields)
        {
            const size_t offset = start + field.Offset;
            // A count that has not been read yet is 0 here, because the map makes a missing number
            // 0.
            const size_t count = field.CountIn ? size_t(Numbers[field.CountIn]) : field.Count;
            const bool isRest = field.Count == 0;
            // The minimum keeps the subtraction from wrapping when the field would begin behind
            // the end. The size is then 0, and the next test still reports the field as missing.
            const size_t size = isRest ? Record.size() - std::min(offset, Record.size()) : count * field.Size;
            HasOpenEnd |= isRest;
            Counted += field.CountIn ? size : 0;
            if (offset + size > Record.size())
            {
                Complain(field.Name, "is not there");
                continue;
            }
            ReadField(field, offset, size);
        }
    }

    void ReadField(const RequestField& field, size_t offset, size_t size)
    {
        if (field.What == Kind::Entries)
        {
            for (size_t entry = 0; entry < size; entry += field.Size)
            {
                // The entry as a whole marks no bytes, so gaps between its inner fields must be
                // zero. The numbers of one entry replace those of the entry before, so a slot
                // finds the container of its own entry.
                Read(field.Fields, offset + entry);
            }
            return;
        }
        // Marked before it is judged, so a wrong value is reported under its name and not again as
        // a byte that is not zero.
        std::fill_n(IsNamed.begin() + ptrdiff_t(offset), size, true);
        const Bytes bytes = Record.subspan(offset, size);
        switch (field.What)
        {
        case Kind::Text8: return Expect(IsText<char>(bytes), field);
        case Kind::Text16: return Expect(IsText<char16_t>(bytes), field);
        case Kind::Ticket: return Expect(ByteReader(bytes).ReadText8(size) == PracticeTicket, field);
        case Kind::Chat: return Expect(IsChatLine(bytes), field);
        default: return ReadNumbers(field, bytes);
        }
    }

    void Expect(bool isRight, const RequestField& field)
    {
        if (!isRight)
        {
            Complain(field.Name, "makes no sense");
        }
    }

    void ReadNumbers(const RequestField& field, Bytes bytes)
    {
        for (size_t offset = 0; offset < bytes.size(); offset += field.Size)
        {
            uint64_t number = 0;
            std::memcpy(&number, &bytes[offset], field.Size);
            // Of a field with several numbers, the last one stays here, though each is checked.
            Numbers[field.Name] = number;
            if (!IsRight(field, number))
            {
                Complain(field.Name, std::to_string(number));
            }
        }
    }

    bool IsRight(const RequestField& field, uint64_t number)
    {
        const bool isAllowed = std::ranges::any_of(field.Allowed, [=](const RequestField::Range& range)
                                                   { return range.First <= number && number <= range.Last; });
        if (field.What == Kind::Number)
        {
            return isAllowed || field.Allowed.empty();
        }
        if (field.What == Kind::Place)
        {
            constexpr float farthest = 256;
            // Infinity fails as well, while 256 itself passes on either side of zero.
            return std::abs(std::bit_cast<float>(uint32_t(number))) <= farthest; // nor is it not a number
        }
        // A field that names no container counts as being in container 1.
        const auto container = uint8_t(field.Container ? Numbers[field.Container] : 1);
        if (field.What == Kind::Slot && container == 0)
        {
            return number == 0; // there is no such thing
        }
        // Values in the allowed ranges pass without a question. An empty IsKnown must be tested
        // before the call, since calling it would throw.
        return isAllowed || !IsKnown || IsKnown({GetIdKind(field.What), uint32_t(number), container});
    }

    // Declared before IsNamed, which takes its length from it during construction.
    const Bytes Record;
    const KnownIds& IsKnown;
    std::vector<bool> IsNamed; // by byte
    // The keys are views of the names in the field table and do not own them.
    std::map<std::string_view, uint64_t> Numbers;
    size_t Counted = 0; // bytes of the fields that make the record grow
    bool HasOpenEnd = false;
    std::vector<std::string> Faults;
};
}

std::vector<std::string> FindFaults(const NetMessage& request, const KnownIds& isKnown)
{
    if (const RequestCheck* check = FindMapValue(RequestChecks, request.GetIdentifier()))
    {
        return (*check)(request, isKnown);
    }
    const auto size = std::ranges::find(RecordSizes, request.GetIdentifier(), &RecordSize::Identifier);
    const std::vector<RequestField>* fields = FindMapValue(Requests, request.GetIdentifier());
    // Both tables must know the request: one gives its size, the other its fields.
    if (size == std::end(RecordSizes) || !fields)
    {
        return {"record: no game sends it"};
    }
    return Inspection(request, isKnown).Run(*size, *fields);
}
