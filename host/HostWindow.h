#pragma once

#include "host/Options.h"
#include "host/Picture.h"
#include "host/Watchdog.h"
#include "Lib_Base/Inc/Ini.h"
#include "platform/window/SdlWindow.h"

// The game's window, as large as the settings in the game folder say, or else the desktop. It counts the frames, lets
// happen what was asked for with each, and ends the game after the last. Offscreen, the others are not drawn.
class HostWindow : public SdlWindow
{
public:
    HostWindow(const Options& options, Watchdog& dog);

    void Present() override;
    void NoteFlaw() override { Flawed = true; }
    bool AwaitFrame() override;
    bool HasPlayer() const override { return Played; }
    uint32_t FrameMilliseconds() const override { return Wanted.Offscreen ? 20 : 0; }

    // Closes the window as a player would who answers no more questions.
    void Leave();

    // False, with a line that says why, when a frame that was asked for was not shown whole or not saved.
    bool HasShownAll() const;

private:
    HostWindow(const Options& options, Watchdog& dog, const sbase::CIni& settings);
    HostWindow(const Options& options, Watchdog& dog, std::optional<Point> size, bool isFullScreen);

    const InputStep* GetStep() const;
    bool Play();
    Picture ReadScreen(const InputStep& step); // or the page, if that is meant
    bool IsShown(const InputStep& step);
    bool GiveUp(const InputStep& step);
    void EndFrame();

    const Options& Wanted;
    Watchdog& Dog;
    std::atomic<bool> Played;
    std::atomic<uint64_t> Frames = 0;
    size_t Next = 0;                   // of the input's steps
    uint32_t Waited = 0;               // frames, for what that one awaits
    std::atomic<bool> Missed = false;  // it never came
    std::atomic<bool> Unsaved = false; // a picture
    std::atomic<bool> Flawed = false;
};
