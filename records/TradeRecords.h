/*
 * Lays out the messages of a trade, from the request through offers, locks and confirmations to
 * its end. The records list their fields in Pass, and a reader or writer walks that list, so the
 * order there is the order of the bytes. A request and what the server says to it often share an
 * Identifier, and only the direction tells them apart. Notices bring the other one's things and
 * pets through TradeOffer, which turns what it cannot read into an empty offer.
 */
#pragma once

#include "records/PetRecord.h"
#include "records/ReadRecord.h"
#include "records/ThingPlace.h"
#include "records/ThingRecord.h"

#include <optional>

// Two players trade. Each of them offers things, pets and money, locks his offer and confirms both.

enum class TradeResult : uint8_t
{
    // Zero is neither of these: Given{} holds it until an answer has been read.
    Done = 1,
    Refused = 2
};

struct TradeRequest
{
    static constexpr uint16_t Identifier = 24100;
    void Pass(auto& fields) { fields(As::OwnObject(Asker), As::Object(Asked), Unused{4}); }

    uint32_t Asker = 0, Asked = 0;
};

// What became of that, and the request of somebody else.
struct TradeInvitation
{
    static constexpr uint16_t Identifier = 24100;
    enum class Result : uint8_t
    {
        None,
        Delivered,
        Busy,
        Refused
    };
    void Pass(auto& fields) { fields(Asker, Asked, Given, Unused{3}); }

    uint32_t Asker = 0, Asked = 0;
    Result Given{};
};

struct TradeReply
{
    static constexpr uint16_t Identifier = 24102;
    // Unscoped, so that both values go into the list for As::OneOf without the casts a scoped enum
    // needs.
    enum Answer : uint8_t
    {
        Accepted = 1,
        Refused = 2
    };
    void Pass(auto& fields)
    {
        // The roles are turned round against TradeRequest: here the player himself is the one
        // asked.
        fields(As::Object(Asker), As::OwnObject(Asked), As::OneOf(Given, {Accepted, Refused}), Unused{3});
    }

    uint32_t Asker = 0, Asked = 0;
    Answer Given = Accepted;
};

// The player's next step, and what he hears of his own and of the other one's.
template <uint16_t Number>
struct TradeStepRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{2}); }
};
using CancelTradeRequest = TradeStepRequest<24101>;
using LockTradeRequest = TradeStepRequest<24109>;
using ConfirmTradeRequest = TradeStepRequest<24110>;

template <uint16_t Number>
struct TradeStep
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(IsOther, Unused{1}); }

    bool IsOther = false; // who has done it
};
using TradeCancelled = TradeStep<24101>;
using TradeLocked = TradeStep<24109>;
using TradeConfirmed = TradeStep<24110>;

// Has no fields, so its arrival is the whole message.
struct TradeCompletion
{
    static constexpr uint16_t Identifier = 24111;
    void Pass(auto&) {}
};

struct TradeFailure
{
    static constexpr uint16_t Identifier = 24116;
    void Pass(auto& fields) { fields(Reason, Unused{1}); }

    uint8_t Reason = 0;
};

// Things of the player, each in one of five slots.
struct OfferThingRequest
{
    static constexpr uint16_t Identifier = 24103;
    void Pass(auto& fields)
    {
        fields(Place, As::Between(Slot, 0, 4), Unused{1});
        // The container is known only once Place has been read, so the check comes after.
        // FieldWriter ignores Require: whoever fills in the request must keep to the normal bag
        // himself.
        fields.Require(Place.Container == ContainerType::NormalBag);
    }

    ThingPlace Place{};
    uint8_t Slot = 0;
};

struct TradeThingAnswer
{
    static constexpr uint16_t Identifier = 24103;
    void Pass(auto& fields) { fields(Place, Slot, Given); }

    ThingPlace Place{};
    uint8_t Slot = 0;
    TradeResult Given{};
};

struct TakeThingBackRequest
{
    static constexpr uint16_t Identifier = 24104;
    void Pass(auto& fields) { fields(As::Between(Slot, 0, 4), Unused{1}); }

    uint8_t Slot = 0;
};

// Names only the trade slot. Whoever wants to free the place in the bag has to remember it from
// TradeThingAnswer.
struct TradeRemovalAnswer
{
    static constexpr uint16_t Identifier = 24104;
    void Pass(auto& fields) { fields(Slot, Given); }

    uint8_t Slot = 0;
    TradeResult Given{};
};

// The last field of a record: what the other one offers, or nothing for what cannot be read. It is not what was there
// before.
template <typename Kind>
struct TradeOffer
{
    void Read(ByteReader& bytes) const
    {
        // Reads from a copy, so that a damaged offer does not spoil the notice around it. The
        // caller's reader stays where it was, and a field listed after this one would start on the
        // offer's own bytes.
        ByteReader rest = bytes;
        FieldReader fields(rest);
        fields(Value.emplace());
        // A thing has to use up all the bytes: kind 0 takes one, and with two left the offer comes
        // out empty. A pet may leave some over.
        const bool isOne = std::is_same_v<Kind, ListedPet> || rest.Left() == 0; // a second thing would follow at once
        rest.Ok() && isOne ? void() : Value.reset();
    }
    // No offer takes no bytes at all, while a ThingRecord for an empty slot still writes its kind,
    // one byte.
    void Write(ByteWriter& bytes) const { bytes.WriteBytes(Value ? WriteFields(*Value) : std::vector<std::byte>()); }

    // Refers to the record's own member, so the temporary that Pass creates fills the record, even
    // from a const Read().
    std::optional<Kind>& Value;
};

struct TradeThingNotice
{
    static constexpr uint16_t Identifier = 24105;
    void Pass(auto& fields) { fields(Slot, TradeOffer{Thing}); }

    uint8_t Slot = 0;
    std::optional<ThingRecord> Thing;
};

struct TradeThingRemoval
{
    static constexpr uint16_t Identifier = 24106;
    void Pass(auto& fields) { fields(Slot); }

    uint8_t Slot = 0;
};

struct OfferMoneyRequest
{
    static constexpr uint16_t Identifier = 24107;
    void Pass(auto& fields) { fields(As::Money(Amount), Unused{4}); }

    uint32_t Amount = 0;
};

struct TradeMoneyAnswer
{
    static constexpr uint16_t Identifier = 24107;
    void Pass(auto& fields) { fields(Amount, Given, Unused{3}); }

    uint32_t Amount = 0;
    TradeResult Given{};
};

struct TradeMoneyNotice
{
    static constexpr uint16_t Identifier = 24108;
    void Pass(auto& fields) { fields(Amount); }

    uint32_t Amount = 0;
};

// Pets of the player, each in one of three slots.
template <uint16_t Number>
struct TradePetRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{4}, As::Between(Slot, 0, 2), As::Pet(Pet)); }

    uint32_t Slot = 0, Pet = 0;
};
using OfferPetRequest = TradePetRequest<24112>;
using TakePetBackRequest = TradePetRequest<24113>;

template <uint16_t Number>
struct TradePetAnswer
{
    static constexpr uint16_t Identifier = Number;
    // The unused bytes put Slot at byte 4 and Pet at byte 8, twelve bytes in all.
    void Pass(auto& fields) { fields(IsDone, Unused{3}, Slot, Pet); }

    bool IsDone = false;
    uint32_t Slot = 0, Pet = 0;
};
using PetOffered = TradePetAnswer<24112>;
using PetTakenBack = TradePetAnswer<24113>;

struct TradePetNotice
{
    static constexpr uint16_t Identifier = 24114;
    void Pass(auto& fields) { fields(Slot, TradeOffer{Pet}); }

    uint32_t Slot = 0;
    std::optional<ListedPet> Pet;
};

struct TradePetRemoval
{
    static constexpr uint16_t Identifier = 24115;
    void Pass(auto& fields) { fields(Slot); }

    uint32_t Slot = 0;
};
