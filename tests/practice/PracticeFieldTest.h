/*
 * Joins a practice server and the network client in a fixture that steps the game frame by frame.
 * PlayFrame says that a frame has ended and collects what comes until the server's KeepAlive. The
 * sending methods wait for no answer, so a test plays a frame afterwards to see what they have
 * caused.
 */
#pragma once

#include "core/message/NetClient.h"
#include "platform/Clock.h"
#include "practice/server/World.h"
#include "records/SkillRecords.h"

#include <gtest/gtest.h>

// A game that waits for the server in each of its frames. What it sends has to make sense.
class PracticeFieldTest : public testing::Test
{
protected:
    PracticeFieldTest() { Client.Connect("127.0.0.1", Server.GetPort()); }
    ~PracticeFieldTest() { Client.Close(); }

    // Whatever text the server gives back on closing fails the test.
    void TearDown() override { EXPECT_EQ(Server.Close(), std::vector<std::string>()); }

    // What comes in one frame.
    std::vector<NetMessage> PlayFrame()
    {
        Client.Send(WriteRecord(KeepAlive{.EndsFrame = 1}));
        std::vector<NetMessage> received;
        while (true)
        {
            received.push_back(Receive());
            if (received.back().GetIdentifier() == KeepAlive::Identifier)
            {
                // The KeepAlive only marks the end of the frame, so callers do not get it.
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

    template <typename Request>
    void Send(Request request)
    {
        Client.Send(WriteRecord(std::move(request)));
    }

    // The map is there.
    void Arrive() { Send(MapReadyRequest{uint16_t(Field->GetPlayerId())}); }

    void ReportPlace(const glm::vec2& place) { Send(WalkReport{place}); }

    void UseSkill(uint16_t skill, uint32_t target)
    {
        Send(UseSkillRequest{.Player = Field->GetPlayerId(), .Target = target, .Skill = skill, .Level = 1});
    }

    // The server is made first, as the field is set up on it and the constructor asks it for its
    // port.
    PracticeServer Server;
    NetClient& Client = NetClient::Instance();
    const std::shared_ptr<PracticeField> Field = ServeWorld(Server);
};
