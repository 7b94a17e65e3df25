#pragma once

#include "logic/thing/ThingPlace.h"
#include "logic/thing/ThingRecord.h"
#include "logic/world/object/PetRecord.h"

#include <memory>

// What the server tells of trades.

// The answer to a wish to trade, and somebody else's wish.
struct TradeInvitation
{
    static constexpr uint16_t Identifier = 24100;
    explicit TradeInvitation(ByteReader& reader);
    enum class Result : uint8_t
    {
        Delivered = 1,
        Busy = 2,
        Refused = 3
    };
    uint32_t Asker, Asked;
    Result Given;
};

struct TradeReply
{
    static constexpr uint16_t Identifier = 24102;
    explicit TradeReply(ByteReader& reader);
    enum Answer : uint8_t
    {
        Accepted = 1,
        Refused = 2
    };
    uint32_t Asker, Asked;
    Answer Given;
};

// Of the player's own wishes, one is fulfilled with 1.
struct TradeThingAnswer
{
    static constexpr uint16_t Identifier = 24103;
    explicit TradeThingAnswer(ByteReader& reader);
    ThingPlace Place;
    uint8_t Slot;
    bool IsDone;
};

struct TradeRemovalAnswer
{
    static constexpr uint16_t Identifier = 24104;
    explicit TradeRemovalAnswer(ByteReader& reader);
    uint8_t Slot;
    bool IsDone;
};

struct TradeMoneyAnswer
{
    static constexpr uint16_t Identifier = 24107;
    explicit TradeMoneyAnswer(ByteReader& reader);
    uint32_t Amount;
    bool IsDone;
};

// What the other one puts in.
struct TradeThingNotice
{
    static constexpr uint16_t Identifier = 24105;
    explicit TradeThingNotice(ByteReader& reader);
    uint8_t Slot;
    ThingRecord Thing; // nothing for what cannot be read: it is not what was there before
};

struct TradeMoneyNotice
{
    static constexpr uint16_t Identifier = 24108;
    explicit TradeMoneyNotice(ByteReader& reader);
    uint32_t Amount;
};

// A slot, a reason, or which of them: 0 for the player, anything else for the other one.
template <uint16_t Number>
struct TradeNotice
{
    static constexpr uint16_t Identifier = Number;
    explicit TradeNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Value = reader.Read<uint8_t>();
    }
    uint8_t Value;
};

// The same for pets.
template <uint16_t Number>
struct TradePetAnswer
{
    static constexpr uint16_t Identifier = Number;
    explicit TradePetAnswer(ByteReader& reader)
    {
        reader.Skip(4);
        IsDone = reader.Read<uint8_t>() != 0;
        reader.Skip(3);
        Slot = reader.Read<uint32_t>();
        Pet = reader.Read<uint32_t>();
    }
    bool IsDone;
    uint32_t Slot, Pet;
};

struct TradePetNotice
{
    static constexpr uint16_t Identifier = 24114;
    explicit TradePetNotice(ByteReader& reader);
    uint32_t Slot;
    std::shared_ptr<const PetRecord> Pet; // null for what cannot be read
};

struct TradePetRemoval
{
    static constexpr uint16_t Identifier = 24115;
    explicit TradePetRemoval(ByteReader& reader);
    uint32_t Slot;
};

struct TradeCompletion
{
    static constexpr uint16_t Identifier = 24111;
    explicit TradeCompletion(ByteReader&) {}
};
