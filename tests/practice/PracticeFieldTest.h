#pragma once

#include "core/message/NetClient.h"
#include "platform/Clock.h"
#include "practice/World.h"

#include <gtest/gtest.h>

// A game that waits for the server in each of its frames.
class PracticeFieldTest : public testing::Test
{
protected:
    PracticeFieldTest() { Client.Connect("127.0.0.1", Server.GetPort()); }
    ~PracticeFieldTest() { Client.Close(); }

    // What comes in one frame.
    std::vector<NetMessage> PlayFrame()
    {
        PracticeRecord end(10201);
        end.At(4).Write(uint32_t(1));
        Client.Send(end.Finish());
        std::vector<NetMessage> received;
        while (true)
        {
            received.push_back(Receive());
            if (received.back().GetIdentifier() == 10201)
            {
                received.pop_back();
                return received;
            }
        }
    }

    NetMessage Receive()
    {
        while (Client.GetState() != NetClient::State::Lost)
        {
            Client.Service();
            if (auto message = Client.PopPacket())
            {
                return *message;
            }
            Clock::Sleep(0);
        }
        throw std::runtime_error("the server has gone");
    }

    // The map is there.
    void Arrive() { Client.Send(PracticeRecord(10009).Finish(6)); }

    void ReportPlace(const glm::vec2& place)
    {
        PracticeRecord report(15005);
        report.At(8).Write(place.x);
        report.At(12).Write(place.y);
        Client.Send(report.Finish());
    }

    PracticeServer Server;
    NetClient& Client = NetClient::Instance();
};
