/*
 * Tests NetClient over real sockets against servers in the same process. The client lives in
 * frames: Connect and Send return at once, Service moves the connection on, and PopPacket gives
 * the records that have come. Its state goes from Connecting to Connected or Lost, and the tests
 * drive it by calling Service until it changes. NetClient is one instance for all tests, so each
 * begins with a new Connect. Clocks set by hand or by frames make the time limits exact, and a
 * replaced getaddrinfo can hold up the name service.
 */
#include "core/message/NetClient.h"
#include "platform/Clock.h"
#include "practice/server/Server.h"
#include "tests/core/message/Records.h"
#include "tests/SilentServer.h"
#include "tests/SteppingScreen.h"

#include <atomic>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <latch>
#include <netdb.h>

namespace
{
constexpr std::string_view SlowName = "slow.example";
// False until a test lets the name be found; it is not set back.
std::atomic<bool> KnowsSlowName;
}

// In place of the system's, which is asked for all other names.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* wanted, addrinfo** found)
{
    // RTLD_NEXT finds the system's function behind this one. A plain call of getaddrinfo would
    // come back here without end.
    static auto* const ask = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (host && host == SlowName)
    {
        // Blocks the calling thread until the flag is true and has been notified. The name then
        // leads to this machine, where the practice server listens.
        KnowsSlowName.wait(false);
        host = "127.0.0.1";
    }
    return ask(host, service, wanted, found);
}

namespace
{
class NetClientTest : public testing::Test
{
protected:
    NetClientTest() { Server.AcceptAll(); }

    void Connect()
    {
        NetClient& client = NetClient::Instance();
        client.Connect("127.0.0.1", Server.GetPort());
        // Also ends when the connection fails, so a test that needs it learns that from what
        // follows.
        while (client.GetState() == NetClient::State::Connecting)
        {
            client.Service();
        }
    }

    // Frames until a packet comes or the connection ends.
    static std::optional<NetMessage> WaitForPacket()
    {
        NetClient& client = NetClient::Instance();
        while (client.GetState() != NetClient::State::Lost)
        {
            client.Service();
            // Asked even if Service has just found the connection lost, so a record that came
            // together with the end is not missed.
            if (auto packet = client.PopPacket())
            {
                return packet;
            }
            Clock::Sleep(1);
        }
        return {};
    }

    static void ExpectPacket(const std::vector<std::byte>& record)
    {
        auto packet = WaitForPacket();
        ASSERT_TRUE(packet);
        EXPECT_TRUE(std::ranges::equal(packet->GetData(), record));
    }

    static void ExpectLost()
    {
        EXPECT_FALSE(WaitForPacket());
        EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Lost);
    }

    PracticeServer Server;
};
}

TEST_F(NetClientTest, AnEndingConnectionLosesNoWholeRecord)
{
    // The last one announces 9 bytes for record 1 and brings 5, the header and one byte of the
    // body. Neither piece may be delivered as a packet.
    const std::vector<std::byte> endings[] = {
        {},                                                                 // between two records
        {std::byte(9)},                                                     // in the middle of a header
        {std::byte(9), std::byte(), std::byte(1), std::byte(), std::byte()} // in the middle of a body
    };
    for (const auto& ending : endings)
    {
        Connect();
        // The client speaks, too, to a server that has gone already.
        Server.On(1,
                  [&](const NetMessage&)
                  {
                      Server.Send(MakeRecord(2, 4));
                      Server.Send(MakeRecord(3, 70));
                      Server.Send(ending);
                      Server.HangUp();
                  });
        NetClient::Instance().Send(MakeRecord(1, 8));
        ExpectPacket(MakeRecord(2, 4));
        // The server has hung up. TCP answers data to a closed end with a reset, so the second
        // send, after a short wait, meets a broken connection. Record 3 came before all that and
        // must still be delivered.
        NetClient::Instance().Send(MakeRecord(4, 1000));
        Clock::Sleep(5);
        NetClient::Instance().Send(MakeRecord(4, 1000));
        ExpectPacket(MakeRecord(3, 70));
        ExpectLost();
    }
}

TEST_F(NetClientTest, AnImpossibleSizeEndsTheConnection)
{
    // A size counts its own header, so 0 to 3 cannot be. The server sends no more than these two
    // bytes, and the client must decide by them alone.
    for (uint16_t size = 0; size < NetMessage::HeaderSize; ++size)
    {
        Connect();
        Server.On(1,
                  [&](const NetMessage&)
                  {
                      Server.Send(MakeRecord(2, 70));
                      Server.Send(std::as_bytes(std::span(&size, 1)));
                  });
        NetClient::Instance().Send(MakeRecord(1, 4));
        ExpectPacket(MakeRecord(2, 70));
        ExpectLost();
    }
}

TEST_F(NetClientTest, ASendNeverWaitsAndLosesNothing)
{
    Connect();
    std::latch busy(1);
    // The server stays in its first record and reads no further, so 400 * 60000 = 24,000,000 bytes
    // pile up. If Send waited for room, count_down would not be reached and the test would hang.
    Server.On(0, [&](const NetMessage&) { busy.wait(); });
    constexpr int Count = 400; // far more than the network holds
    for (int i = 0; i < Count; ++i)
    {
        NetClient::Instance().Send(MakeRecord(i, 60000));
    }
    busy.count_down();
    Server.On(Count - 1, [&](const NetMessage&) { Server.Send(MakeRecord(1, 4)); });
    ExpectPacket(MakeRecord(1, 4));
    // The answer to the last record has come, so the server has them all; they must be whole and
    // in the order in which they were sent.
    for (int i = 0; i < Count; ++i)
    {
        EXPECT_EQ(Server.WaitForRecord(), MakeRecord(i, 60000));
    }
}

TEST_F(NetClientTest, TheServersAnswersComeInTheSameFrameWhenTheClockMovesWithIt)
{
    const SteppingScreen screen;
    // The answer takes 20 ms of real time, yet one call of Service has to bring it. With a clock
    // that moves by frames, the frame of an answer may not depend on how fast the server is.
    Server.On(1,
              [&](const NetMessage&)
              {
                  std::this_thread::sleep_for(std::chrono::milliseconds(20));
                  Server.Send(MakeRecord(2, 4));
              });
    Server.On(3, [&](const NetMessage&) { Server.Send(MakeRecord(4, 4)); });
    Server.On(5, [&](const NetMessage&) { Server.HangUp(); });
    NetClient& client = NetClient::Instance();
    client.Connect("127.0.0.1", Server.GetPort());
    // Answers each packet with a record, and goes on when the server has answered that.
    auto takeFrame = [&](uint16_t answer)
    {
        std::vector<uint16_t> taken;
        client.Service();
        while (auto packet = client.PopPacket())
        {
            taken.push_back(packet->GetIdentifier());
            client.Send(MakeRecord(answer, 4));
            while (NetMessage(Server.WaitForRecord()).GetIdentifier() != answer)
            {
            }
        }
        return taken;
    };
    client.Send(MakeRecord(1, 4));
    // Record 4 is ready before this frame ends, but it must wait for the next call of Service. The
    // same holds for the server's hanging up, so the state is still Connected after the second
    // frame.
    EXPECT_EQ(takeFrame(3), std::vector<uint16_t>({2}));
    EXPECT_EQ(takeFrame(5), std::vector<uint16_t>({4}));
    EXPECT_EQ(client.GetState(), NetClient::State::Connected);
    // Nothing comes in this frame, so the 0 is not sent.
    EXPECT_TRUE(takeFrame(0).empty());
    EXPECT_EQ(client.GetState(), NetClient::State::Lost);
}

TEST_F(NetClientTest, AFloodOfSmallRecordsIsSpreadOverFrames)
{
    constexpr size_t all = 200'000;
    const std::vector<std::byte> record = MakeRecord(1, 4);
    std::vector<std::byte> flood;
    for (size_t i = 0; i < all; ++i)
    {
        flood.insert(flood.end(), record.begin(), record.end());
    }
    Connect();
    Server.Send(flood);
    for (size_t seen = 0; seen < all;)
    {
        NetClient::Instance().Service();
        size_t count = 0;
        while (NetClient::Instance().PopPacket())
        {
            ++count;
        }
        // At most 50,000 packets per frame, so the 200,000 need four frames or more. The loop ends
        // only when all have been seen, so none may be lost.
        ASSERT_LE(count, 50'000u);
        seen += count;
    }
}

TEST_F(NetClientTest, APacketOutlivesItsClient)
{
    Connect();
    Server.Send(MakeRecord(1, 70));
    auto packet = WaitForPacket();
    // Replaces the client with a new one that is closed. The packet's bytes must not lie in memory
    // that went with the old one.
    NetClientCreate();
    EXPECT_EQ(NetClient::Instance().GetState(), NetClient::State::Closed);
    ASSERT_TRUE(packet);
    EXPECT_TRUE(std::ranges::equal(packet->GetData(), MakeRecord(1, 70)));
}

TEST_F(NetClientTest, AServerThatIsNotThereIsLost)
{
    constexpr uint16_t deadPort = 1; // one that was free a moment ago may be another test's by now
    NetClient& client = NetClient::Instance();
    // A port where nobody listens, no name at all, and a name under .invalid, which is reserved
    // and never resolves. The record sent in between must do no harm.
    for (const char* host : {"127.0.0.1", "", "nobody.invalid"})
    {
        client.Connect(host, deadPort);
        client.Send(MakeRecord(1, 4));
        ExpectLost();
        EXPECT_FALSE(client.WasReached());
    }
}

TEST_F(NetClientTest, ASilentServerTakesASecondOfEachTryAndNoneOfAFrame)
{
    SilentServer silent;
    Clock::SetByHand(1, 0);
    NetClient& client = NetClient::Instance();
    const std::vector<std::byte> record = MakeRecord(1, 4);
    // How many frames of 100 ms it takes until that is decided; the server may find room for a client in one of them.
    auto countFrames = [&](int frameWithRoom)
    {
        // The clock stands still but for the 100 ms at the end of each round, so the check inside
        // the loop fails if Service or PopPacket spends any of its time.
        const uint64_t start = Clock::Milliseconds();
        client.Connect("127.0.0.1", silent.GetPort());
        client.Send(record);
        int frames = 0;
        while (client.Service(), client.GetState() == NetClient::State::Connecting)
        {
            EXPECT_FALSE(client.PopPacket());
            EXPECT_EQ(Clock::Milliseconds() - start, uint64_t(frames) * 100);
            if (++frames == frameWithRoom)
            {
                silent.Accept();
            }
            Clock::Advance(100);
        }
        return frames;
    };
    // With 0 the server never makes room, since the count of frames begins at 1. Three tries of a
    // second each make 30 frames.
    EXPECT_EQ(countFrames(0), 30);
    EXPECT_EQ(client.GetState(), NetClient::State::Lost);
    // Room comes at 1400 ms, during the second try. The third begins at 2000 ms, and the frame at
    // 2100 ms finds it connected: 21.
    EXPECT_EQ(countFrames(15), 21);
    EXPECT_EQ(client.GetState(), NetClient::State::Connected);
    std::vector<std::byte> received(100);
    received.resize(silent.Accept()->Receive(received).value_or(0));
    // The record was sent before there was a connection. It must arrive once, not once per try.
    EXPECT_EQ(received, record);
}

TEST_F(NetClientTest, ASlowNameServiceTakesNothingOfTheTries)
{
    Clock::SetByHand(1, 0);
    NetClient& client = NetClient::Instance();
    auto waitFor = [&](uint32_t milliseconds)
    {
        client.Connect(std::string(SlowName), Server.GetPort());
        client.Service();
        Clock::Advance(milliseconds);
        client.Service();
        return client.GetState();
    };
    // The name is still being looked up in both cases. After 5 seconds the client goes on waiting,
    // though three tries to connect would be over by then; after 8 it gives up.
    EXPECT_EQ(waitFor(8000), NetClient::State::Lost);
    EXPECT_EQ(waitFor(5000), NetClient::State::Connecting);
    KnowsSlowName = true;
    // Wakes every lookup that waits, also one left from the attempt that was given up.
    KnowsSlowName.notify_all();
    // Nobody moves the clock any more, so no time limit can end this attempt.
    while (client.GetState() == NetClient::State::Connecting)
    {
        client.Service();
    }
    EXPECT_EQ(client.GetState(), NetClient::State::Connected);
}
