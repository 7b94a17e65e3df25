#pragma once

#include "core/message/NetMessage.h"
#include "Lib_Base/Inc/ByteWriter.h"

#include <cassert>

// A record as bytes at their places, for those that no server should send. What lies between them is zero.
class RawRecord
{
public:
    explicit RawRecord(uint16_t identifier)
    {
        Writer.Write(uint16_t());
        Writer.Write(identifier);
    }

    // Writes from that offset of the record on; offsets only grow.
    ByteWriter& At(size_t offset)
    {
        assert(offset >= Writer.GetSize());
        Writer.WriteZeros(offset - Writer.GetSize());
        return Writer;
    }

    // The whole record; at least `size` bytes.
    std::span<const std::byte> Finish(size_t size = NetMessage::HeaderSize)
    {
        At(std::max(size, Writer.GetSize()));
        Writer.Overwrite(0, uint16_t(Writer.GetSize()));
        return Writer.GetData();
    }

private:
    ByteWriter Writer;
};
