#pragma once

#include "Lib_Base/Inc/ByteWriter.h"

// A record for the server. It starts with its header, so that the body is written from here on; Finish() fills it with
// zeros up to the size that the record has.
class MessageRecord : public ByteWriter
{
public:
    explicit MessageRecord(uint16_t identifier);

    // Whole, for NetClient::Send(); valid as long as the record.
    std::span<const std::byte> Finish();

private:
    uint16_t Identifier;
};
