#pragma once

#include "core/message/NetClient.h"
#include "practice/server/Server.h"
#include "records/SkillRecords.h"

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
        constexpr uint16_t mark = BreakChantRequest::Identifier;
        NetClient::Instance().Send(WriteRecord(BreakChantRequest()));
        NetClient::Instance().Service();
        std::vector<std::vector<std::byte>> sent;
        while (true)
        {
            std::vector<std::byte> record = Server.WaitForRecord();
            if (record.empty() || NetMessage(record).GetIdentifier() == mark)
            {
                return sent;
            }
            if (NetMessage(record).GetIdentifier() != KeepAlive::Identifier)
            {
                sent.push_back(std::move(record));
            }
        }
    }

private:
    PracticeServer Server;
};
