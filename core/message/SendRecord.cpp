#include "core/message/SendRecord.h"

#include "core/message/NetClient.h"

void SendRecord(MessageRecord record)
{
    NetClient::Instance().Send(record.Finish());
}
