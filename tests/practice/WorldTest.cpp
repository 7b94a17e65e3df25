/*
 * Plays the client's part from the login into the world and on to another line, against a server
 * in the same process. The fixture writes a folder with the server's port, and the client connects
 * with the settings read from there. The test then sends a record at a time, and Expect takes the
 * answers in strict order, so a record too many or of the wrong kind shows at the next step.
 */
#include "core/config/ClientConfig.h"
#include "core/message/NetClient.h"
#include "platform/Clock.h"
#include "practice/folder/World.h"
#include "practice/server/World.h"
#include "records/WorldRecords.h"
#include "tests/GameFolder.h"

#include <gtest/gtest.h>

namespace
{
class PracticeWorldTest : public testing::Test
{
protected:
    PracticeWorldTest()
    {
        // The order matters: the folder gets the port, the settings are read from the folder, and
        // Connect takes address and port from the settings.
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

    // The next record of the server, which must be of that kind and size.
    template <typename Kind>
    Kind Expect(size_t size)
    {
        std::optional<NetMessage> packet;
        while (!packet && Client.GetState() != NetClient::State::Lost)
        {
            Client.Service();
            packet = Client.PopPacket();
            Clock::Sleep(1);
        }
        const Kind* record = packet ? packet->As<Kind>() : nullptr;
        EXPECT_TRUE(record) << Kind::Identifier;
        EXPECT_EQ(packet ? packet->GetData().size() : 0, size) << Kind::Identifier;
        // After a lost connection or a record of another kind, the checks above have failed and
        // the test goes on with an empty record.
        return record ? *record : Kind();
    }

    GameFolder Folder;
    PracticeServer Server;
    NetClient& Client = NetClient::Instance();
};
}

TEST_F(PracticeWorldTest, BringsAPlayerFromTheLoginIntoTheWorldAndToAnotherLine)
{
    EXPECT_EQ(ClientConfig::Instance().GetPatchVersion(), 100);
    ServeWorld(Server);

    Client.Send(WriteRecord(LoginRequest()));
    EXPECT_EQ(Expect<LoginAnswer>(5).Given, LoginAnswer::Result::Accepted);
    // The four groups shrink by two bytes from one to the next: 0x4C + 4 * 2 is 84 and the last
    // has 78.
    EXPECT_EQ(Expect<ServerGroupRecord>(0x4C + 4 * 2).Name, u"Willow Bay");
    EXPECT_EQ(Expect<ServerGroupRecord>(0x4C + 3 * 2).Name, u"Lantern Cape");
    Expect<ServerGroupRecord>(0x4C + 2 * 2);
    Expect<ServerGroupRecord>(0x4C + 1 * 2);

    Client.Send(WriteRecord(LineChoice{.Account = u"somebody", .Adapter = {}, .Group = 2, .Line = 1}));
    const auto handover = Expect<GameServerAnswer>(200);
    EXPECT_EQ(handover.Address, "127.0.0.1");
    EXPECT_EQ(handover.Port, Server.GetPort());
    EXPECT_EQ(handover.Group, 2);
    EXPECT_EQ(handover.Given, GameServerAnswer::Result::Accepted);
    EXPECT_EQ(handover.Line, 1);

    // The handover named the same address and port, so connecting by the settings once more will
    // do. The ticket then links the new connection to the old one.
    Connect();
    Client.Send(WriteRecord(GameServerLogin{.Account = {}, .Ticket = handover.Ticket}));
    const auto list = Expect<RoleList>(462);
    ASSERT_EQ(list.Roles.size(), 2u);
    Client.Send(WriteRecord(EnterWorldRequest{list.Roles[0].Name, handover.Ticket}));
    const auto world = Expect<WorldEntry>(71);
    Expect<TimeAnnouncement>(12);

    Client.Send(WriteRecord(LineChangeRequest{world.RoleId, 2}));
    // Two records answer the change: first the answer itself, then the order to connect again.
    Expect<LineChangeAnswer>(14);
    const auto order = Expect<ReconnectOrder>(38);
    EXPECT_EQ(order.Address, "127.0.0.1");
    EXPECT_EQ(order.Port, Server.GetPort());

    Connect();
    Client.Send(WriteRecord(LineLogin{.Account = {}, .Ticket = std::to_array("there is no such ticket.")}));
    // A wrong ticket is answered by no record at all, just by the end of the connection, which is
    // also what ends this loop.
    while (Client.GetState() != NetClient::State::Lost)
    {
        Client.Service();
        EXPECT_FALSE(Client.PopPacket());
        Clock::Sleep(1);
    }
}
