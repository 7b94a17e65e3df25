#include "core/config/ClientConfig.h"
#include "core/message/NetClient.h"
#include "platform/Clock.h"
#include "practice/folder/World.h"
#include "practice/server/Record.h"
#include "practice/server/World.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
class PracticeWorldTest : public testing::Test
{
protected:
    PracticeWorldTest()
    {
        WriteWorld(".", Server.GetPort());
        ClientConfig::Instance().Reload();
        Connect();
    }

    void Connect()
    {
        const ClientConfig& config = ClientConfig::Instance();
        Client.Connect(config.GetServerIP(), config.GetServerPort());
    }

    void TearDown() override { EXPECT_EQ(Server.Close(), std::vector<std::string>()); }

    // The next record of the server, which must have that identifier and size.
    ByteReader Expect(uint16_t identifier, size_t size)
    {
        Packet.reset();
        while (!Packet && Client.GetState() != NetClient::State::Lost)
        {
            Client.Service();
            Packet = Client.PopPacket();
            Clock::Sleep(1);
        }
        EXPECT_TRUE(Packet);
        EXPECT_EQ(Packet ? Packet->GetIdentifier() : 0, identifier);
        EXPECT_EQ(Packet ? Packet->GetData().size() : 0, size);
        return Packet ? Packet->GetReader() : ByteReader({});
    }

    GameFolder Folder;
    PracticeServer Server;
    NetClient& Client = NetClient::Instance();
    std::optional<NetMessage> Packet;
};
}

TEST_F(PracticeWorldTest, BringsAPlayerFromTheLoginIntoTheWorldAndToAnotherLine)
{
    EXPECT_EQ(ClientConfig::Instance().GetPatchVersion(), 100);
    ServeWorld(Server);

    Client.Send(PracticeRecord(1).Finish(744));
    EXPECT_EQ(Expect(3, 5).Read<uint8_t>(), 1);
    EXPECT_EQ(Expect(7, 0x4C + 4 * 2).ReadText16(32), u"Willow Bay");
    EXPECT_EQ(Expect(7, 0x4C + 3 * 2).ReadText16(32), u"Lantern Cape");
    Expect(7, 0x4C + 2 * 2);
    Expect(7, 0x4C + 1 * 2);

    PracticeRecord choice(5);
    choice.At(4).WriteText16(u"somebody", 64);
    choice.At(182).Write(uint8_t(2));
    choice.At(183).Write(uint8_t(1));
    Client.Send(choice.Finish());
    ByteReader handover = Expect(6, 200);
    EXPECT_EQ(handover.ReadText8(32), "127.0.0.1");
    std::string ticket = handover.ReadText8(25);
    handover.Seek(64);
    EXPECT_EQ(handover.Read<uint32_t>(), Server.GetPort());
    EXPECT_EQ(handover.Read<uint8_t>(), 2);
    EXPECT_EQ(handover.Read<uint8_t>(), 0);
    EXPECT_EQ(handover.Read<uint8_t>(), 1);

    Connect();
    PracticeRecord arrival(10000);
    arrival.At(132).WriteText8(ticket, 25);
    arrival.At(157).Write(uint8_t(1));
    Client.Send(arrival.Finish());
    ByteReader list = Expect(10002, 462);
    EXPECT_EQ(list.Read<uint8_t>(), 2);
    list.Skip(1);
    std::u16string name = list.ReadText16(32);

    PracticeRecord entry(10005);
    entry.At(4).WriteText16(name, 32);
    entry.At(68).WriteText8(ticket, 26);
    Client.Send(entry.Finish());
    ByteReader world = Expect(10006, 71);
    world.Skip(4);
    const auto role = world.Read<uint32_t>();
    Expect(10102, 12);

    PracticeRecord line(10502);
    line.At(8).Write(role);
    line.At(12).Write(uint8_t(2));
    Client.Send(line.Finish(16));
    Expect(10503, 14);
    ByteReader order = Expect(10506, 38);
    EXPECT_EQ(order.ReadText8(32), "127.0.0.1");
    EXPECT_EQ(order.Read<uint16_t>(), Server.GetPort());

    Connect();
    PracticeRecord again(10507);
    again.At(132).WriteText8("no such ticket", 25);
    Client.Send(again.Finish(158));
    while (Client.GetState() != NetClient::State::Lost)
    {
        Client.Service();
        EXPECT_FALSE(Client.PopPacket());
        Clock::Sleep(1);
    }
}
