/*
 * Hands each record to the client that is current at the call.
 */
#include "core/message/SendRecord.h"

#include "core/message/NetClient.h"

void SendBytes(std::span<const std::byte> record)
{
    NetClient::Instance().Send(record);
}
