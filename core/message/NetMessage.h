#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/Ref.h"
#include "records/ReadRecord.h"

#include <algorithm>
#include <any>
#include <memory>

// Received bytes, shared by the records in them.
class NetBlock : public Counted
{
public:
    explicit NetBlock(size_t size) : Size(size), Bytes(std::make_unique_for_overwrite<std::byte[]>(size)) {}

    std::span<std::byte> GetBytes() { return {Bytes.get(), Size}; }

private:
    size_t Size;
    std::unique_ptr<std::byte[]> Bytes;
};

// One received record, whole: u16 total size, u16 identifier, body. Copies are cheap, but each keeps all bytes that
// came with it: for longer than a frame, keep the struct. Logic thread only.
//
// Each kind has one struct in records/, which lists its fields.
class NetMessage
{
public:
    static constexpr size_t HeaderSize = 4;

    // The record lies in the block.
    NetMessage(Ref<NetBlock> block, std::span<const std::byte> record) : Block(std::move(block)), Record(record) {}

    // A copy of bytes from elsewhere.
    explicit NetMessage(std::span<const std::byte> record) : Block(new NetBlock(record.size()))
    {
        std::ranges::copy(record, Block->GetBytes().begin());
        Record = Block->GetBytes();
    }

    uint16_t GetIdentifier() const { return ByteReader(Record, 2).Read<uint16_t>(); }

    std::span<const std::byte> GetData() const { return Record; }

    // Starts at that offset of the record, which has its body after the header.
    ByteReader GetReader(size_t offset = HeaderSize) const { return ByteReader(Record, offset); }

    // The record as its struct, read once for all who ask, and good as long as this message. Null when it is of another
    // kind, or damaged, which the first who asks finds in the log.
    template <typename Kind>
    const Kind* As() const;

private:
    struct Damaged
    {
    };

    Ref<NetBlock> Block;
    std::span<const std::byte> Record;
    mutable std::any Content; // the struct, once somebody has asked for it
};

// False when the reader went past the end of the record: then nothing of it may be used. The log has a line for the
// first such record of an identifier, and says how many there are whenever they have become ten times as many.
bool CheckWhole(const NetMessage& message, const ByteReader& reader);

template <typename Kind>
const Kind* NetMessage::As() const
{
    if (GetIdentifier() != Kind::Identifier)
    {
        return nullptr;
    }
    if (!Content.has_value())
    {
        ByteReader reader = GetReader();
        FieldReader fields(reader);
        Content.emplace<Kind>().Pass(fields);
        if (!CheckWhole(*this, reader))
        {
            Content = Damaged();
        }
    }
    const Kind* read = std::any_cast<Kind>(&Content);
    ASSERT(read || Content.type() == typeid(Damaged)); // each kind has only one struct
    return read;
}
