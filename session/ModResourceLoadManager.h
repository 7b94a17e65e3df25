#pragma once

#include "core/message/IDataStreamControl.h"
#include "core/message/MessageBox.h"
#include "MapLoader/ResourceDownloadManager.h"

#include <functional>

// On the way to the game server: what people look like should be there before the player sees them. He may go on
// without.
class ModResourceLoadManager final : public IDataStreamControl,
                                     public IMessageBoxEvent,
                                     public IResourceLoadProgressEvent
{
public:
    ModResourceLoadManager() : IDataStreamControl("Mod Load Manager Control") {}

    // Calls the function when it is there, when it cannot be had, or when he does not want to wait.
    void Await(std::function<void()> goOn);
    // It is not called any more.
    void Stop();

private:
    void GoOn();
    void Tell(const std::u16string& text);
    void OnMessageBoxResult(const MessageBoxResult&) override;
    void OnProgress(uint32_t percent) override;
    void OnUnpacking() override;
    void OnFinished(bool) override { GoOn(); }

    std::function<void()> Then;
};
