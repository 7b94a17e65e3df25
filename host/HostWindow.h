#pragma once

#include "host/Options.h"
#include "host/Watchdog.h"
#include "Lib_Base/Inc/Ini.h"
#include "platform/window/SdlWindow.h"

// The game's window, as large as the settings in the game folder say. It counts the frames, saves the last one that
// was asked for, and tells the host to end then.
class HostWindow : public SdlWindow
{
public:
    HostWindow(const Options& options, Watchdog& dog);

    void Present() override;
    void NoteFlaw() override { Flawed = true; }
    bool AwaitFrame() override;
    bool HasPlayer() const override { return !Wanted.Offscreen; }
    uint32_t FrameMilliseconds() const override { return Wanted.Offscreen ? 20 : 0; }

    // False, with a line that says why, when a frame that was asked for was not shown whole or not saved.
    bool HasShownAll() const;

private:
    HostWindow(const Options& options, Watchdog& dog, const sbase::CIni& settings);

    const Options& Wanted;
    Watchdog& Dog;
    std::atomic<uint64_t> Frames = 0;
    std::atomic<bool> Saved = false;
    std::atomic<bool> Flawed = false;
};
