/*
 * Reads the server's trade records field by field, in the order in which they are sent, after
 * passing over the first four bytes. A thing or pet is read through a copy of the reader and is
 * left empty when that fails.
 */
#include "logic/trade/TradeRecords.h"

#include "logic/thing/ContainerRecords.h"

static constexpr uint8_t Done = 1;

TradeInvitation::TradeInvitation(ByteReader& reader)
{
    reader.Skip(4);
    Asker = reader.Read<uint32_t>();
    Asked = reader.Read<uint32_t>();
    Given = reader.Read<Result>();
}

TradeReply::TradeReply(ByteReader& reader)
{
    reader.Skip(4);
    Asker = reader.Read<uint32_t>();
    Asked = reader.Read<uint32_t>();
    Given = reader.Read<Answer>();
}

TradeThingAnswer::TradeThingAnswer(ByteReader& reader)
{
    reader.Skip(4);
    Place = ReadThingPlace(reader);
    Slot = reader.Read<uint8_t>();
    // Anything but 1 counts as not done.
    IsDone = reader.Read<uint8_t>() == Done;
}

TradeRemovalAnswer::TradeRemovalAnswer(ByteReader& reader)
{
    reader.Skip(4);
    Slot = reader.Read<uint8_t>();
    IsDone = reader.Read<uint8_t>() == Done;
}

TradeMoneyAnswer::TradeMoneyAnswer(ByteReader& reader)
{
    reader.Skip(4);
    Amount = reader.Read<uint32_t>();
    IsDone = reader.Read<uint8_t>() == Done;
}

TradeThingNotice::TradeThingNotice(ByteReader& reader)
{
    reader.Skip(4);
    Slot = reader.Read<uint8_t>();
    ByteReader things = reader;
    Thing = ReadThingRecord(things);
    // Bytes left over count as a failure too: a thing that was read only in part must not be shown
    // as the whole.
    if (!things.Ok() || things.Left() != 0)
    {
        Thing = {};
    }
}

TradeMoneyNotice::TradeMoneyNotice(ByteReader& reader)
{
    reader.Skip(4);
    Amount = reader.Read<uint32_t>();
}

TradePetNotice::TradePetNotice(ByteReader& reader)
{
    reader.Skip(4);
    Slot = reader.Read<uint32_t>();
    ByteReader rest = reader;
    const Ref<PetData> pet = ReadListedPet(rest);
    // The pet is only looked at after the reader has proved good; otherwise the notice keeps its
    // slot and a null pet.
    Pet = rest.Ok() ? std::make_shared<const PetRecord>(*pet) : nullptr;
}

TradePetRemoval::TradePetRemoval(ByteReader& reader)
{
    reader.Skip(4);
    Slot = reader.Read<uint32_t>();
}
