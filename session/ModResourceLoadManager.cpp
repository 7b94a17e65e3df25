/*
 * Holds back a function until the role pack is there, and shows the progress in a message box
 * meanwhile. Await runs it at once or starts the download; GoOn ends the waiting and calls it.
 * While it waits, this object holds the input control, which Stop gives back.
 */
#include "session/ModResourceLoadManager.h"

#include "core/message/DataStreamControlManager.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"

void ModResourceLoadManager::Await(std::function<void()> goOn)
{
    Then = std::move(goOn);
    if (ResourceDownloadManager::Instance().IsRolePackReady())
    {
        GoOn();
        return;
    }
    DataStreamControlManager::Instance().SetControl(this);
    GetMessageBox().Close(); // it counts the seconds until the answer that has come
    OnProgress(0);
    ResourceDownloadManager::Instance().DownloadRolePack(*this);
}

void ModResourceLoadManager::GoOn()
{
    // Box and control are released before the function runs, so it finds them free.
    Stop();
    ResourceDownloadManager::Instance().UseRolePack();
    // Then is emptied before the call, so the function may itself call Await again.
    std::exchange(Then, {})();
}

void ModResourceLoadManager::Stop()
{
    StopListening();
    GetMessageBox().Forget(this);
    DataStreamControlManager& controls = DataStreamControlManager::Instance();
    if (controls.GetCurrentControl() == this)
    {
        controls.SetControl(&controls.GetUserControl());
    }
}

void ModResourceLoadManager::Tell(const std::u16string& text)
{
    IMessageBox& box = GetMessageBox();
    // A box of our own just gets the new text instead of being shown again for each step.
    if (box.GetSink() == this)
    {
        box.SetText(text);
    }
    else
    {
        box.Show(0, IMessageBox::First, text, this);
    }
}

void ModResourceLoadManager::OnMessageBoxResult(const MessageBoxResult&)
{
    // An answer to the box ends the waiting early: the game goes on before the download has
    // finished.
    ResourceDownloadManager::Instance().PrefetchRolePack();
    GoOn();
}

void ModResourceLoadManager::OnProgress(uint32_t percent)
{
    Tell(GetProgressText("Mod_Loading", percent));
}

void ModResourceLoadManager::OnUnpacking()
{
    Tell(GetMessageText("Map_Unpack"));
}
