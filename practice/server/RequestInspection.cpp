/*
 * Checks the fields of a request while its own struct lists them through Pass. The header's Check
 * reads a field, notes in Start where it began, and hands the value and its raw bytes to the
 * Examine that fits its type. Faults gather under that position, and Finish adds a last one if the
 * reader failed or bytes are left over.
 */
#include "practice/server/RequestInspection.h"

#include "records/ChatRecord.h"
#include "records/ConsortiaRecords.h"

#include <algorithm>
#include <optional>

namespace
{
using Raw = std::span<const std::byte>;

bool IsZero(std::byte byte)
{
    return byte == std::byte();
}

// Ended, with nothing behind the end.
template <typename Unit>
bool IsText(Raw bytes)
{
    std::vector<Unit> units(bytes.size() / sizeof(Unit));
    ByteReader(bytes).ReadInto(std::span<Unit>(units));
    const auto end = std::ranges::find(units, Unit());
    const auto isOdd = [](Unit unit) { return unit < ' ' && unit != '\t' && unit != '\r' && unit != '\n' && unit > 0; };
    // Zeros alone are an empty text, but an area without any bytes has no end and is no text.
    return end != units.end() && std::none_of(units.begin(), end, isOdd) &&
           std::all_of(end, units.end(), [](Unit unit) { return unit == 0; });
}

// Each begins with its length. None when they do not fill the area.
std::optional<std::vector<Raw>> SplitItems(Raw area)
{
    std::vector<Raw> items;
    ByteReader reader(area);
    while (reader.Left() != 0 && reader.Ok())
    {
        items.push_back(reader.ReadBytes(reader.Read<uint16_t>()));
    }
    return reader.Ok() ? std::optional(items) : std::nullopt;
}

// To a place, a skill or a pet, or a thing: its record, with the kind before it.
bool IsLink(Raw link)
{
    constexpr size_t place = 12, skill = 2, pet = 340, item = 40, piece = 114;
    const auto kind = link.empty() ? 0 : uint8_t(link[0]);
    return link.size() == place || link.size() == skill || link.size() == pet || (link.size() == item && kind == 1) ||
           (link.size() == piece && kind == 2);
}

// Whom it is for, who says it, the text and its links.
bool IsChatLine(Raw line)
{
    constexpr size_t most[] = {64, 64, 320, 1024};
    const auto items = SplitItems(line);
    if (!items || !std::ranges::equal(*items, most, [](Raw item, size_t size) { return item.size() <= size; }))
    {
        return false;
    }
    const auto links = SplitItems(items->back());
    return std::all_of(items->begin(), items->end() - 1, IsText<char16_t>) && links &&
           std::ranges::all_of(*links, IsLink);
}
}

void RequestInspection::Check(Unused unused)
{
    // Taken before the read, which moves the position on; otherwise a fault would name the byte
    // behind the unused ones.
    Start = Bytes.GetPosition();
    Expect(std::ranges::all_of(Bytes.ReadBytes(unused.Bytes), IsZero), "is not used, and not zero");
}

void RequestInspection::Examine(bool, Raw bytes)
{
    // Looks at the byte itself, because a bool no longer tells a 2 from a 1.
    Expect(bytes.empty() || bytes[0] <= std::byte(1), "is neither 0 nor 1");
}

void RequestInspection::ExpectText8(Raw bytes)
{
    Expect(IsText<char>(bytes), "is no text");
}

void RequestInspection::ExpectText16(Raw bytes)
{
    Expect(IsText<char16_t>(bytes), "is no text");
}

void RequestInspection::Examine(const As::Lines& lines, Raw bytes)
{
    // The text begins behind a two-byte number. The size is tested first, since subspan must not
    // start beyond the end.
    Expect(bytes.size() >= sizeof(uint16_t) && IsText<char16_t>(bytes.subspan(sizeof(uint16_t))), "is no text");
    Expect(lines.Value.size() <= ConsortiaWords::MostText, "is too long");
}

void RequestInspection::Examine(const ChatContent&, Raw bytes)
{
    Expect(bytes.size() >= sizeof(uint16_t) && IsChatLine(bytes.subspan(sizeof(uint16_t))), "is no line of the chat");
}

void RequestInspection::CheckId(const RequestId& id)
{
    // Slot 0 of container 0 stands for no thing and passes unasked. Slot 3 of container 0 is still
    // looked up.
    const bool isNothing = id.What == IdKind::Slot && id.Container == 0 && id.Id == 0;
    if (!isNothing && IsKnown && !IsKnown(id))
    {
        Refuse(id.Id);
    }
}

void RequestInspection::Refuse(uint64_t value)
{
    // The text lives until the call ends, which is enough because Expect copies it into the fault.
    Expect(false, ("cannot be " + std::to_string(value)).c_str());
}

void RequestInspection::Expect(bool holds, const char* fault)
{
    if (!holds)
    {
        // A Require has no position of its own, so its fault names the field read last, or the
        // first byte behind the header if there was none.
        Faults.push_back("byte " + std::to_string(Start) + ": " + fault);
    }
}

std::vector<std::string> RequestInspection::Finish()
{
    // Stands at the end because bytes left over show only after the last field has been read. The
    // faults are moved out, so nothing may be added afterwards.
    if (!Bytes.Ok() || Bytes.Left() != 0)
    {
        Faults.push_back("its size is wrong, or a number that cannot be");
    }
    return std::move(Faults);
}
