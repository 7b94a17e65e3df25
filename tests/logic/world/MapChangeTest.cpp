/*
 * Plays a client against a practice server and checks the order in which it changes maps. The
 * fixture listens to map events and to four records, and puts both into one log together with what
 * the server has received. A test sends records, plays until the player is on a map, and compares
 * the log with the expected order. In it, "to" is the start of a change, "on" a loaded map, and
 * "got" a record that has been handed on to its observers.
 */
#include "core/config/ClientConfig.h"
#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageBox.h"
#include "core/message/NetClient.h"
#include "game/StateMachineManager.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/map/MapManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "practice/formats/MapFile.h"
#include "practice/server/World.h"
#include "tests/GlWindow.h"
#include "tests/session/PracticeGame.h"

namespace
{
// Nowhere is in the table of maps, but it has no file until a test writes one.
constexpr uint16_t Wood = 1, Field = 2, Nowhere = 3;

using Bytes = std::vector<std::byte>;

Bytes MakeEntry(uint16_t map)
{
    return WriteRecord(WorldEntry{.PlayerId = 1001, .Place = {1, 0, 2}, .Map = map});
}
Bytes MakeLineEntry()
{
    return WriteRecord(LineEntry());
}
Bytes MakePlacement(uint16_t map)
{
    return WriteRecord(MapPlacement{.Place = {3, 0, 4}, .Map = map});
}
// The transfer also gives the player another id, 1002 instead of 1001.
Bytes MakeTransfer(uint16_t map)
{
    return WriteRecord(MapTransfer{.PlayerId = 1002, .Map = map, .Place = {0, 5}});
}

// Writes down in one order what the game hears and sends on the way to a map.
class MapChangeTest : public PracticeGame, public IMapEvent, public MessageObserver
{
protected:
    MapChangeTest()
    {
        Folder.Write("Localization/zh_cn/Scene/SceneMap.xml",
                     "<Maps><Map ID='1' Name='Wood'/><Map ID='2' Name='Field'/><Map ID='3' Name='Nowhere'/></Maps>");
        WriteMap("Wood");
        WriteMap("Field");
        ServeWorld(Server);
        Server.SetKnownIds({}); // what comes here names other objects than the server's
        Server.On(10008, [](const NetMessage&) {});
        Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        MapManager::Instance().AddListener(this);
        // 10006 is the entry to the world, 10007 the entry to a line, 15008 a placement and 10508
        // a transfer. Their "got" can come long after they have arrived, since some wait for a
        // map.
        for (uint16_t record : {10006, 10007, 10508, 15008})
        {
            MessageSubject::Instance().Attach(record, this);
        }
    }

    void WriteMap(const std::string& name)
    {
        Folder.Write("Mod/Scene/" + name + "/" + name + ".map", MakeMapFile(PracticeMap(8, 8, 0.5f)));
    }

    // The server says all of it at once when the player wants to enter the world.
    void EnterWith(const std::vector<Bytes>& records)
    {
        Bytes bytes;
        for (const Bytes& record : records)
        {
            bytes.insert(bytes.end(), record.begin(), record.end());
        }
        // One send brings all the records together. The handler holds its own copy of the bytes,
        // since it stays with the server after this method returns.
        Server.On(10005, [=, this](const NetMessage&) { Server.Send(bytes); });
        ClientConfig::Instance().SetParameter(u"autoenter", u"1");
        LogIn();
        PlayUntilIn(Machine.GetMainState());
    }

    void PlayUntilOn(int32_t map)
    {
        // The id of the new map counts as soon as the old one is being unloaded, as "to 1" in the
        // logs shows. So the player's own control has to be back as well before he has arrived.
        auto& controls = DataStreamControlManager::Instance();
        PlayUntil([&]
                  { return Maps.GetCurMapID() == map && controls.GetCurrentControl() == &controls.GetUserControl(); });
    }

    std::vector<std::string> TakeLog()
    {
        NoteSent();
        return std::exchange(Log, {});
    }

    void PressKey(uint32_t key)
    {
        Machine.OnMessage(WM_KEYDOWN, key, 0);
        Machine.OnMessage(WM_KEYUP, key, 0);
        Window.HandleMessages(0);
    }

    // All that the server has received by now.
    void NoteSent()
    {
        if (IsServerGone)
        {
            return;
        }
        // What the client sends arrives in order, so a marker sent now comes behind everything
        // sent before. Reading up to it gives all of that without waiting for a fixed time. An
        // empty answer fails the test instead of looping on.
        constexpr uint16_t mark = PrologueEnded::Identifier;
        NetClient::Instance().Send(WriteRecord(PrologueEnded()));
        for (uint16_t sent = 0; sent != mark;)
        {
            const std::vector<std::byte> record = Server.WaitForRecord();
            ASSERT_FALSE(record.empty());
            sent = NetMessage(record).GetIdentifier();
            if (sent == 10008 || sent == 10009 || sent == 10050 || sent == 10051)
            {
                Log.push_back("sent " + std::to_string(sent));
            }
        }
    }
    void Note(const std::string& event)
    {
        // The server's side is read first, so that whatever was sent before this event also stands
        // before it in the log.
        NoteSent();
        Log.push_back(event);
    }
    void OnRecord(const NetMessage& record) override { Note("got " + std::to_string(record.GetIdentifier())); }
    void OnMapUnloading() override { Note("to " + std::to_string(Maps.GetCurMapID())); }
    void OnMapLoaded(const glm::vec3& place) override
    {
        EXPECT_EQ(place, GameObjectManager::Instance().GetMainPlayer().GetPosition());
        EXPECT_EQ(GameObjectManager::Instance().GetCount(), 0u);
        Note("on " + std::to_string(Maps.GetCurMapID()));
        // Emptied before it is called, so that the map it asks for does not set it off again.
        if (auto then = std::exchange(OnceLoaded, {}))
        {
            then();
        }
    }
    void OnMapEntered() override { Note("entered"); }
    void OnLineChanged(uint8_t) override { Note("line"); }

    GlWindow Window;
    MapManager& Maps = MapManager::Instance();
    std::vector<std::string> Log;
    std::function<void()> OnceLoaded;
    bool IsServerGone = false;
};
using Order = std::vector<std::string>;
}

TEST_F(MapChangeTest, WhatComesOnTheWayWaitsForTheMap)
{
    EnterWith({MakeEntry(Wood), MakePlacement(Field), MakeLineEntry(), MakeTransfer(Field)});
    PlayUntilOn(Field);
    // The line entry was sent after the placement but is heard before it: another change of map
    // waits until 10051 has gone out for this one. The transfer then leads through a whole change
    // to Field, though he is there already.
    EXPECT_EQ(TakeLog(),
              Order({"sent 10050", "to 1",       "got 10006",  "on 1", "entered", "sent 10009", "got 10007",
                     "sent 10008", "line",       "sent 10051", // he has arrived, and the server has him go on
                     "got 15008",  "sent 10050", "to 2",       "on 2", "entered", "sent 10009", "sent 10051",
                     "got 10508",  "sent 10050", "to 2",       "on 2", "entered", "sent 10009", "sent 10051"}));
    EXPECT_EQ(GameObjectManager::Instance().GetMainPlayer().GetId(), 1002u);
}

// The server may say all of it at once, and never again.
TEST_F(MapChangeTest, WhatIsToldOfThePlayerDoesNotWaitForTheMap)
{
    const auto makeLevel = [](uint32_t player, uint32_t level)
    { return WriteRecord(LevelUp{.Object = player, .Level = level}); };
    EnterWith({MakeEntry(Wood), makeLevel(1001, 33)});
    PlayUntil([] { return GetMainPlayer().GetLevel() == 33; });
    PlayUntilOn(Wood);

    Server.Send(MakePlacement(Field));
    Server.Send(MakeTransfer(Field));
    // The level is for 1002, the id that the transfer just before it brings, so it has to find the
    // player under his new id.
    Server.Send(makeLevel(1002, 34));
    PlayUntil([] { return GetMainPlayer().GetLevel() == 34; });
    PlayUntilOn(Field);
}

TEST_F(MapChangeTest, WhoeverEntersTheWorldAgainSeesItsMapAnew)
{
    EnterWith({MakeEntry(Wood)});
    PlayUntilOn(Wood);
    TakeLog();
    Server.Send(MakeEntry(Wood));
    // He is still on Wood here, so without waiting for the change to begin, the next line would
    // return at once.
    PlayUntil([] { return MapManager::Instance().IsChangingMap(); });
    PlayUntilOn(Wood);
    EXPECT_EQ(TakeLog(), Order({"got 10006", "sent 10050", "to 1", "on 1", "entered", "sent 10009", "sent 10051"}));
}

TEST_F(MapChangeTest, ANewEntryTakesThePlaceOfTheOneBefore)
{
    EnterWith({MakeEntry(Wood), MakePlacement(Wood), MakeEntry(Field)});
    PlayUntilOn(Field);
    // Wood is given up before it is loaded, and the placement that followed the first entry goes
    // with it. The entry is heard once, for Field.
    EXPECT_EQ(TakeLog(), Order({"sent 10050", "to 1", "sent 10050", "to 2", "got 10006", "on 2", "entered",
                                "sent 10009", "sent 10051"}));
}

// Each frame would wait until the map before is read, and that may take a second.
TEST_F(MapChangeTest, OneMapIsReadAtATime)
{
    std::vector<Bytes> records;
    for (int i = 0; i < 10; ++i)
    {
        records.push_back(MakeEntry(Wood));
        records.push_back(MakeEntry(Field));
    }
    testing::internal::CaptureStderr();
    EnterWith(records);
    PlayUntilOn(Field);
    const std::string log = testing::internal::GetCapturedStderr();
    size_t read = 0;
    // Wood is asked for ten times, yet just one reading of it may be started, as a newer entry
    // replaces those that still wait.
    for (size_t at = log.find("Loading Map W"); at != std::string::npos; at = log.find("Loading Map W", at + 1))
    {
        ++read;
    }
    EXPECT_EQ(read, 1u) << log;
}

TEST_F(MapChangeTest, HeGoesOnlyWhereTheServerWantsHimLast)
{
    std::vector<Bytes> records = {MakeEntry(Wood)};
    for (int i = 0; i < 100; ++i)
    {
        records.push_back(MakePlacement(Wood));
        records.push_back(MakePlacement(Field));
    }
    EnterWith(records);
    PlayUntilOn(Field);
    // Of the 200 placements just one is heard, and it leads to Field, the last one sent.
    EXPECT_EQ(TakeLog(), Order({"sent 10050", "to 1", "got 10006", "on 1", "entered", "sent 10009", "sent 10051",
                                "got 15008", "sent 10050", "to 2", "on 2", "entered", "sent 10009", "sent 10051"}));
}

TEST_F(MapChangeTest, AChangeThatAListenerAsksForFollows)
{
    // Asked for from within OnMapLoaded, while the change to Wood is still going on. Wood is
    // finished up to 10051 first, and no "got" stands before the second change because no record
    // caused it.
    OnceLoaded = [&] { Maps.ChangeMap(Field, {}); };
    EnterWith({MakeEntry(Wood)});
    PlayUntilOn(Field);
    EXPECT_EQ(TakeLog(), Order({"sent 10050", "to 1", "got 10006", "on 1", "entered", "sent 10009", "sent 10051",
                                "sent 10050", "to 2", "on 2", "entered", "sent 10009", "sent 10051"}));
}

TEST_F(MapChangeTest, AMissingMapIsToldOfAndAwaited)
{
    EnterWith({MakeEntry(Nowhere)});
    PlayUntil([] { return GetMessageBox().IsVisible(); });

    // The answer leads out of the game, unless he thinks better of it.
    for (uint32_t key : {VK_RETURN, VK_ESCAPE})
    {
        // The same box shows one question after another, so another sink is the sign that the next
        // one has come.
        const IMessageBoxEvent* before = GetMessageBox().GetSink();
        PressKey(key);
        PlayUntil([&] { return GetMessageBox().IsVisible() && GetMessageBox().GetSink() != before; });
    }
    WriteMap("Nowhere");
    // With the file there and ten seconds gone, he arrives without pressing a key, and the box
    // closes by itself.
    Clock::Advance(10'000);
    PlayUntilOn(Nowhere);
    EXPECT_FALSE(GetMessageBox().IsVisible());
    EXPECT_EQ(TakeLog(), Order({"sent 10050", "to 3", "got 10006", "on 3", "entered", "sent 10009", "sent 10051"}));
}

// The table of texts may have no words of its own for that.
TEST_F(MapChangeTest, ADownloadSaysHowFarItIs)
{
    EnterWith({MakeEntry(Nowhere)});
    PlayUntil([] { return GetMessageBox().IsVisible(); });
    Folder.Write("L/Text/Message.xml", "<T><A name='Map_Loading' string='On the way to {%Map}: '/></T>");
    // The texts are loaded anew from the folder L, so that the sentence written above is the one
    // in use.
    MessageTextManager::Destroy();
    MessageTextManager::BeginAnew().LoadAll("L");
    testing::internal::CaptureStderr();
    auto* waiting = dynamic_cast<IResourceLoadProgressEvent*>(DataStreamControlManager::Instance().GetCurrentControl());
    ASSERT_TRUE(waiting);
    waiting->OnProgress(42);
    constexpr int32_t box = 445000, words = 3;
    EXPECT_EQ(UI::GUIManager::Instance().FindElementByID(box)->GetChild(words)->GetText(),
              u"On the way to Nowhere: 42%");
    EXPECT_EQ(testing::internal::GetCapturedStderr().find("WStringNull"), std::string::npos);
}

TEST_F(MapChangeTest, NobodyStaysOnAMissingMap)
{
    EnterWith({MakeEntry(Nowhere)});
    PlayUntil([] { return GetMessageBox().IsVisible(); });
    Server.Send(MakePlacement(Wood));
    PlayUntilOn(Wood);
    EXPECT_FALSE(GetMessageBox().IsVisible());
    // Map 3 is left without "on" or "entered", but 10051 still goes out for it before the
    // placement is heard.
    EXPECT_EQ(TakeLog(), Order({"sent 10050", "to 3", "got 10006", "sent 10051", "got 15008", "sent 10050", "to 1",
                                "on 1", "entered", "sent 10009", "sent 10051"}));
}

TEST_F(MapChangeTest, ALostConnectionEndsTheGameInPeace)
{
    // NoteSent could not get its marker back once the server has hung up, so the log has no "sent"
    // lines here.
    IsServerGone = true;
    Server.On(10005,
              [this](const NetMessage&)
              {
                  // Both records are sent before the server hangs up, and he still travels to Wood
                  // and on to Field before the notice appears.
                  Server.Send(MakeEntry(Wood));
                  Server.Send(MakePlacement(Field));
                  Server.HangUp();
              });
    ClientConfig::Instance().SetParameter(u"autoenter", u"1");
    LogIn();
    PlayUntilOn(Field);
    EXPECT_EQ(TakeLog(), Order({"to 1", "got 10006", "on 1", "entered", "got 15008", "to 2", "on 2", "entered"}));
    PlayUntil([] { return GetMessageBox().IsVisible(); }); // the notice stays until he has read it
    PressKey(VK_RETURN);
    PlayUntilIn(Machine.GetExitState());
}
