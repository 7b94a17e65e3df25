#include "core/message/SendRecord.h"

#include "core/message/NetClient.h"

void SendRecord(MessageRecord record)
{
    NetClient::Instance().Send(record.Finish());
}

void SendBytes(std::span<const std::byte> record)
{
    NetClient::Instance().Send(record);
}
