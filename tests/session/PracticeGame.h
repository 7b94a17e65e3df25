#pragma once

#include "platform/Clock.h"
#include "platform/Window.h"
#include "practice/server/Server.h"
#include "practice/server/World.h"
#include "tests/GameFolder.h"

#include <functional>
#include <gtest/gtest.h>

class MainStateBase;
class PracticeField;
class StateMachineManager;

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
    void PlayUntil(const std::function<bool()>& condition);
    void PlayUntilIn(const MainStateBase& state);

    // Between two frames. A game that repeats waits in each of them for whom it needs, and has longer ones.
    static void NextFrame()
    {
        GameWindow::IsRepeatable() ? Clock::Advance(GameWindow::Get()->FrameMilliseconds()) : Clock::Sleep(1);
    }

    // With the account that the launcher has handed over.
    void LogIn();

    // Until the player stands on his map.
    void EnterWorld();
    void ReturnToWorld();

    // As if the server had sent the record.
    template <typename Kind>
    void Tell(Kind record)
    {
        TellBytes(WriteRecord(std::move(record)));
    }
    void TellBytes(std::span<const std::byte> record);

    // The next record that the server received is exactly this one.
    void ExpectSent(std::span<const std::byte> expected);

    GameFolder Folder;
    PracticeServer Server;
    std::shared_ptr<PracticeField> World; // once he enters it
    StateMachineManager& Machine;
};
