#include "practice/server/RequestInspection.h"

#include <algorithm>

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
    return end != units.end() && std::none_of(units.begin(), end, isOdd) &&
           std::all_of(end, units.end(), [](Unit unit) { return unit == 0; });
}
}

void RequestInspection::Check(Unused unused)
{
    Start = Bytes.GetPosition();
    Expect(std::ranges::all_of(Bytes.ReadBytes(unused.Bytes), IsZero), "is not used, and not zero");
}

void RequestInspection::Examine(bool, Raw bytes)
{
    Expect(bytes.empty() || bytes[0] <= std::byte(1), "is neither 0 nor 1");
}

void RequestInspection::Examine(const As::TextField<char>&, Raw bytes)
{
    Expect(IsText<char>(bytes), "is no text");
}

void RequestInspection::Examine(const As::TextField<char16_t>&, Raw bytes)
{
    Expect(IsText<char16_t>(bytes), "is no text");
}

void RequestInspection::CheckId(const RequestId& id)
{
    const bool isNothing = id.What == IdKind::Slot && id.Container == 0 && id.Id == 0;
    if (!isNothing && IsKnown && !IsKnown(id))
    {
        Refuse(id.Id);
    }
}

void RequestInspection::Refuse(uint64_t value)
{
    Expect(false, ("cannot be " + std::to_string(value)).c_str());
}

void RequestInspection::Expect(bool holds, const char* fault)
{
    if (!holds)
    {
        Faults.push_back("byte " + std::to_string(Start) + ": " + fault);
    }
}

std::vector<std::string> RequestInspection::Finish()
{
    if (!Bytes.Ok() || Bytes.Left() != 0)
    {
        Faults.push_back("its size is wrong, or a number that cannot be");
    }
    return std::move(Faults);
}
