#pragma once

#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "platform/Clock.h"
#include "practice/server/World.h"

#include <gtest/gtest.h>

// A game that waits for the server in each of its frames. What it sends has to make sense.
class PracticeFieldTest : public testing::Test
{
protected:
    PracticeFieldTest() { Client.Connect("127.0.0.1", Server.GetPort()); }
    ~PracticeFieldTest() { Client.Close(); }

    void TearDown() override { EXPECT_EQ(Server.Close(), std::vector<std::string>()); }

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
    void Arrive()
    {
        MessageRecord notice(10009);
        notice.Write(uint16_t(Field->GetPlayerId()));
        Client.Send(notice.Finish());
    }

    void ReportPlace(const glm::vec2& place)
    {
        PracticeRecord report(15005);
        report.At(8).Write(place.x);
        report.At(12).Write(place.y);
        Client.Send(report.Finish());
    }

    void UseSkill(uint16_t skill, uint32_t target)
    {
        PracticeRecord use(21000);
        use.At(4).Write(Field->GetPlayerId());
        use.At(8).Write(target);
        use.At(12).Write(skill);
        use.At(14).Write(uint8_t(1));
        Client.Send(use.Finish(32));
    }

    PracticeServer Server;
    NetClient& Client = NetClient::Instance();
    const std::shared_ptr<PracticeField> Field = ServeWorld(Server);
};
