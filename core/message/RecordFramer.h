#pragma once

#include "core/message/NetMessage.h"

#include <optional>

// Cuts a stream of bytes into records, without a copy or an allocation for each.
class RecordFramer
{
public:
    // Where the next bytes of the stream go: never empty once Pop() gave nothing. Tell with Received() how many came.
    std::span<std::byte> GetRoom();
    void Received(size_t count) { End += count; }

    // The next whole record, in the order of the stream; nothing when its rest has not come yet.
    std::optional<NetMessage> Pop();

    // The stream goes on with a size that no record can have: nothing more can be taken from it.
    bool IsBroken() const { return GetRest() >= sizeof(uint16_t) && NextSize() < NetMessage::HeaderSize; }

    // Bytes that were received and not taken.
    size_t GetRest() const { return End - Start; }

private:
    uint16_t NextSize() const;

    Ref<NetBlock> Block;
    size_t Start = 0; // of the next record in the block
    size_t End = 0;   // of the bytes received
};
