#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

// Ends the process when the game hangs: with a line that says why, and without destructors, since threads still run.
// It lives on real time, whatever the game's clock does.
class Watchdog
{
public:
    static constexpr int ExitStatus = 3;

    // A game that plays without a player has to show a frame every minute.
    Watchdog(std::chrono::seconds patience, bool withoutPlayer);
    ~Watchdog();

    void OnFrame();
    // The player wants to leave. A game that shows another frame may take its time, as it may ask him back.
    void OnCloseRequest();
    // The game has to end, whatever it shows.
    void OnEndRequest();

    [[noreturn]] static void GiveUp(const char* reason);

private:
    using Time = std::chrono::steady_clock::time_point;

    void Watch();

    const std::chrono::seconds Patience;
    const bool WithoutPlayer;
    std::mutex Lock;
    std::condition_variable Changed;
    Time Deadline = Time::max();
    bool Ending = false;
    bool Done = false;
    std::thread Thread;
};
