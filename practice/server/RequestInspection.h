#pragma once

#include "core/message/NetMessage.h"

#include <concepts>
#include <functional>

struct ChatContent;
namespace As
{
struct Lines;
}

// An id in a request.
struct RequestId
{
    IdKind What;
    uint32_t Id;
    uint8_t Container; // of a slot
};
using KnownIds = std::function<bool(const RequestId& id)>;

// Hands a request to its answer as the struct that reads it. One that is damaged reaches nobody.
template <typename Kind>
std::function<void(const NetMessage&)> ReadFor(std::function<void(const Kind&)> answer)
{
    return [answer = std::move(answer)](const NetMessage& request)
    {
        if (const Kind* record = request.As<Kind>())
        {
            answer(*record);
        }
    };
}

// Goes through the fields that a request lists, and finds all that no game may send: a wrong size, a value or an id
// that makes no sense, something in bytes that nobody uses.
class RequestInspection
{
public:
    RequestInspection(const NetMessage& request, const KnownIds& isKnown) : Bytes(request.GetReader()), IsKnown(isKnown)
    {
    }

    template <typename Kind>
    static std::vector<std::string> FindFaults(const NetMessage& request, const KnownIds& isKnown)
    {
        RequestInspection inspection(request, isKnown);
        Kind().Pass(inspection);
        return inspection.Finish();
    }

    void operator()(auto&&... fields) { (Check(fields), ...); }
    void Require(bool holds) { Expect(holds, "what goes before makes no sense"); }

private:
    using Raw = std::span<const std::byte>;

    template <typename Field>
    void Check(Field& field)
    {
        if constexpr (requires { field.Pass(*this); })
        {
            field.Pass(*this);
        }
        else if constexpr (std::ranges::range<Field>)
        {
            std::ranges::for_each(field, [this](auto& each) { Check(each); });
        }
        else
        {
            const ByteReader before = Bytes;
            FieldReader read(Bytes);
            read(field);
            Start = before.GetPosition();
            ByteReader again = before;
            Examine(field, again.ReadBytes(Bytes.GetPosition() - Start));
        }
    }
    void Check(Unused unused);

    void Examine(const auto&, Raw) {}
    void Examine(bool, Raw bytes);
    void Examine(const std::derived_from<As::TextField<char>> auto&, Raw bytes) { ExpectText8(bytes); }
    void Examine(const std::derived_from<As::Rest<char>> auto&, Raw bytes) { ExpectText8(bytes); }
    void Examine(const std::derived_from<As::TextField<char16_t>> auto&, Raw bytes) { ExpectText16(bytes); }
    void Examine(const As::Lines&, Raw bytes);
    void Examine(const ChatContent&, Raw bytes);
    template <typename Number>
    void Examine(const As::RuledField<Number>& field, Raw)
    {
        const auto value = uint64_t(field.Value);
        if (!field.Allowed.Contain(value))
        {
            field.Kind == IdKind::None
                ? Refuse(value)
                : CheckId({field.Kind, uint32_t(value), field.Container ? *field.Container : uint8_t(1)});
        }
    }

    void ExpectText8(Raw bytes);
    void ExpectText16(Raw bytes);
    void CheckId(const RequestId& id);
    void Refuse(uint64_t value);
    void Expect(bool holds, const char* fault);
    std::vector<std::string> Finish();

    ByteReader Bytes;
    const KnownIds& IsKnown;
    size_t Start = NetMessage::HeaderSize; // of the field
    std::vector<std::string> Faults;
};
