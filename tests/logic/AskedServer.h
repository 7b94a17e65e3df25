#pragma once

#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "practice/server/Server.h"

// A server that the game is connected to. It answers nothing and notes what it is asked for.
class AskedServer
{
public:
    AskedServer()
    {
        NetClient& client = NetClientCreate();
        client.Connect("127.0.0.1", Server.GetPort());
        while (client.GetState() == NetClient::State::Connecting)
        {
            client.Service();
        }
    }

    // All records since the last time.
    std::vector<std::vector<std::byte>> TakeSent()
    {
        constexpr uint16_t mark = 21009, endOfFrame = 10201;
        NetClient::Instance().Send(MessageRecord(mark).Finish());
        NetClient::Instance().Service();
        std::vector<std::vector<std::byte>> sent;
        while (true)
        {
            std::vector<std::byte> record = Server.WaitForRecord();
            if (record.empty() || NetMessage(record).GetIdentifier() == mark)
            {
                return sent;
            }
            if (NetMessage(record).GetIdentifier() != endOfFrame)
            {
                sent.push_back(std::move(record));
            }
        }
    }

private:
    PracticeServer Server;
};
