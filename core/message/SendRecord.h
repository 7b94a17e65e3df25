#pragma once

#include "core/message/MessageRecord.h"
#include "records/WriteRecord.h"

// Bytes of a record that say nothing.
struct Gap
{
    size_t Bytes;
};

// To the server, as it was written so far.
void SendRecord(MessageRecord record);

// A record of these numbers one after the other, each as wide as its type.
template <typename... Fields>
void SendRecord(uint16_t identifier, Fields... fields)
{
    MessageRecord record(identifier);
    [[maybe_unused]] const auto write = [&record](auto field)
    {
        if constexpr (std::is_same_v<decltype(field), Gap>)
        {
            record.WriteZeros(field.Bytes);
        }
        else
        {
            record.Write(field);
        }
    };
    (write(fields), ...);
    SendRecord(std::move(record));
}

// To the server, whole.
void SendBytes(std::span<const std::byte> record);

template <typename Kind>
    requires requires
    {
        Kind::Identifier;
    }
void SendRecord(Kind record)
{
    SendBytes(WriteRecord(std::move(record)));
}
