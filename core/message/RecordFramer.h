#pragma once

#include "core/message/NetMessage.h"

#include <optional>

// Cuts a stream of bytes into records, without a copy or an allocation for each.
class RecordFramer
{
public:
    // Where the next bytes go: never empty. Tell with Received() how many came.
    std::span<std::byte> GetRoom();
    void Received(size_t count) { End += count; }

    // The next whole record, in the order of the stream; nothing when its rest has not come yet.
    std::optional<NetMessage> Pop();

    // The stream holds a size that no record can have: no further record comes.
    bool IsBroken() const;

    // Bytes of a record that is not whole yet.
    size_t GetRest() const { return End - Start; }

private:
    Ref<NetBlock> Block;
    size_t Start = 0; // of the first record that was not taken yet
    size_t End = 0;   // of the bytes received
};
