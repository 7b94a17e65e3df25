#pragma once

#include "core/config/ClientConfig.h"
#include "core/message/DataStreamControlManager.h"
#include "core/script/LuaSystem.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/quest/CQuestConifg.h"
#include "logic/thing/ThingAttributeManager.h"
#include "MapLoader/ResourceDownloadManager.h"
#include "platform/Clock.h"
#include "practice/server/Record.h"
#include "practice/server/World.h"
#include "tests/GameFolder.h"
#include "UILogic/UIModule.h"

#include <gtest/gtest.h>

// The game in the practice world, with its interface, but without its threads and without a window of the desktop. A
// frame takes one millisecond. At the end, the server must not have refused anything that the game has sent.
class PracticeGame : public testing::Test
{
protected:
    // With the interface of that folder in place of its own.
    explicit PracticeGame(const std::filesystem::path& interface = {});
    ~PracticeGame();

    void TearDown() override;

    // Runs frames until the condition holds; fails when it does not within a minute on the game's clock.
    template <typename Condition>
    void PlayUntil(Condition condition)
    {
        uint64_t start = Clock::Milliseconds();
        while (!condition())
        {
            ASSERT_LT(Clock::Milliseconds() - start, 60'000u);
            Machine.Frame();
            NextFrame();
        }
    }

    // Between two frames. A game that repeats waits in each of them for whom it needs, and has longer ones.
    static void NextFrame()
    {
        GameWindow::IsRepeatable() ? Clock::Advance(GameWindow::Get()->FrameMilliseconds()) : Clock::Sleep(1);
    }

    void PlayUntilIn(const MainStateBase& state)
    {
        PlayUntil([&] { return Machine.GetCurrentState() == &state; });
    }

    // With the account that the launcher has handed over.
    void LogIn();

    // Until the player stands on his map.
    void EnterWorld();
    void ReturnToWorld();

    // The next record that the server received is exactly this one.
    void ExpectSent(std::span<const std::byte> expected);

    GameFolder Folder;
    PracticeServer Server;
    std::shared_ptr<PracticeField> World; // once he enters it
    StateMachineManager& Machine = StateMachineManager::Instance();
};
