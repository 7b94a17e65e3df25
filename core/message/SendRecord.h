/*
 * Turns a record's struct into bytes and sends them.
 */
#pragma once

#include "records/WriteRecord.h"

// To the server, whole.
void SendBytes(std::span<const std::byte> record);

template <typename Kind>
void SendRecord(Kind record)
{
    SendBytes(WriteRecord(std::move(record)));
}
