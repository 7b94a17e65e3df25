/*
 * Sets up a whole game inside the test process, with its own folder, a practice server and a clock
 * moved by hand, and takes it down again. The tests move it through PlayUntil, which runs one
 * frame after another until a condition holds, and the ways to log in and to enter the world are
 * built on that.
 */
#include "tests/session/PracticeGame.h"

#include "core/config/ClientConfig.h"
#include "core/message/DataStreamControlManager.h"
#include "core/script/LuaSystem.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/quest/CQuestConifg.h"
#include "logic/thing/ThingAttributeManager.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "practice/folder/World.h"
#include "practice/server/World.h"
#include "UILogic/UIModule.h"

// The order matters: the world is written before the settings are read again, and the texts and
// the interface are loaded from the path that those settings name.
PracticeGame::PracticeGame(const std::filesystem::path& interface) : Machine(StateMachineManager::Instance())
{
    Clock::SetByHand(1000, 1'000'000'000);
    WriteWorld(".", Server.GetPort());
    ClientConfig::Instance().Reload();
    if (!interface.empty())
    {
        const std::string own = ClientConfig::Instance().GetLocalizationPath() + "UI";
        std::filesystem::remove_all(own);
        std::filesystem::copy(interface, own, std::filesystem::copy_options::recursive);
    }
    MessageTextManager::Instance().LoadAll(ClientConfig::Instance().GetLocalizationPath());
    InitUI();
}

PracticeGame::~PracticeGame()
{
    // Comes first, since leaving a state may still use what is destroyed below.
    Machine.SetState(nullptr);
    ResourceDownloadManager::Destroy();
    ReleaseUI();
    LuaSystem::Destroy();
    ThingAttributeManager::Destroy(); // these keep their tables, and the next game has its own
    CQuestConifg::Destroy();
}

void PracticeGame::TearDown()
{
    EXPECT_EQ(Server.Close(), std::vector<std::string>()) << "the game has sent that";
}

// A condition that holds already costs no frame. The limit is 60 seconds on the game's clock, and
// passing it ends only this function: the test goes on with a failure noted.
void PracticeGame::PlayUntil(const std::function<bool()>& condition)
{
    const uint64_t start = Clock::Milliseconds();
    while (!condition())
    {
        ASSERT_LT(Clock::Milliseconds() - start, 60'000u);
        Machine.Frame();
        NextFrame();
    }
}

void PracticeGame::PlayUntilIn(const MainStateBase& state)
{
    PlayUntil([&] { return Machine.GetCurrentState() == &state; });
}

void PracticeGame::LogIn()
{
    ClientConfig::Instance().SetParameter(u"userid", u"somebody"); // unless the test has another one
    Machine.SetState(&Machine.GetLogoState());
}

void PracticeGame::EnterWorld()
{
    World = ServeWorld(Server);
    ReturnToWorld();
}

void PracticeGame::ReturnToWorld()
{
    ClientConfig::Instance().SetParameter(u"autoenter", u"1");
    LogIn();
    PlayUntilIn(Machine.GetMainState());
    auto& controls = DataStreamControlManager::Instance();
    // The main state begins before the player has control, so a test that acts at once has to wait
    // for that too.
    PlayUntil([&] { return controls.GetCurrentControl() == &controls.GetUserControl(); });
}

// Goes past the connection, so the record is handled before the call returns.
void PracticeGame::TellBytes(std::span<const std::byte> record)
{
    Machine.GetCurrentState()->OnNetMessage(NetMessage(record));
}

// Takes the next record, whichever it is. The sizes are compared first, because the loop reads
// both by the same index.
void PracticeGame::ExpectSent(std::span<const std::byte> expected)
{
    std::vector<std::byte> sent = Server.WaitForRecord();
    ASSERT_EQ(sent.size(), expected.size()) << NetMessage(expected).GetIdentifier();
    for (size_t i = 0; i < sent.size(); ++i)
    {
        ASSERT_EQ(sent[i], expected[i]) << "record " << NetMessage(expected).GetIdentifier() << ", byte " << i;
    }
}
