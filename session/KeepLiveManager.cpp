/*
 * Sends a keep-alive record at intervals, measures how long its answer takes, and turns two window
 * messages into boxes for the player. The boxes report back here as their sink, and the number of
 * the box tells the two questions apart. The result leads to the logo state, to the exit or back
 * into the game.
 */
#include "session/KeepLiveManager.h"

#include "core/message/AskPlayer.h"
#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "session/GameStates.h"
#include "Show/GraphicsManager.h"

namespace
{
constexpr uint32_t TicksBetweenRequests = 250;

constexpr uint32_t DisconnectBox = 4095;
constexpr uint32_t ExitBox = 255;
constexpr uint32_t ExitSeconds = 20;
constexpr uint32_t LastSeconds = 11;

// A box needs the mouse, which may be turning the view, and takes the place of another one.
void MakeRoomForBox()
{
    RefuseQuestion();
    GetMessageBox().Close();
    GraphicsManager::Instance().GetCamera().StopCameraDrag();
}
}

void KeepLiveManager::SetUp()
{
    Receive(&KeepLiveManager::OnAnswer);
    MessageSubject::Instance().AddWindowReceiver(this);
}

void KeepLiveManager::SlowTick()
{
    // Calls 1 to 249 just count; the 250th sends and starts again from 0.
    if (++TickCount < TicksBetweenRequests)
    {
        return;
    }
    TickCount = 0;
    SendTime = Clock::Milliseconds();
    SendRecord(KeepAlive());
}

void KeepLiveManager::OnAnswer(const KeepAlive&)
{
    RoundTrip = Clock::Milliseconds() - SendTime;
}

bool KeepLiveManager::OnWindowMessage(uint32_t message, uintptr_t, intptr_t)
{
    switch (message)
    {
    case WM_CLOSE: ShowExitGameBox(); return true;
    case WM_CONNECTION_LOST: ShowDisconnectBox(); return true;
    default: return false;
    }
}

// The message comes in every frame as long as the connection is lost.
void KeepLiveManager::ShowDisconnectBox()
{
    // The number is compared too, because an open exit box has the same sink and must give way to
    // this one.
    if (GetMessageBox().GetSink() == this && GetMessageBox().GetBoxId() == DisconnectBox)
    {
        return;
    }
    MakeRoomForBox();
    if (!GetMessageBox().Show(DisconnectBox, IMessageBox::First, GetMessageText("DisconnectServer"), this))
    {
        GameStates->RequestExit();
    }
}

void KeepLiveManager::ShowExitGameBox()
{
    // Here the sink is enough: a box about the lost connection stays, and a second WM_CLOSE does
    // not start the countdown again.
    if (GetMessageBox().GetSink() == this)
    {
        return;
    }
    MakeRoomForBox();
    if (!GetMessageBox().ShowTimed(ExitBox, IMessageBox::Both, GetMessageText("ExitGame"), u"%second%", ExitSeconds,
                                   this))
    {
        GameStates->RequestExit();
    }
}

void KeepLiveManager::OnMessageBoxCountDown(uint32_t seconds)
{
    // Compared for equality, so the text is replaced at 11 and not again at 10, 9 and so on.
    if (seconds == LastSeconds)
    {
        GetMessageBox().SetText(u"|cFFFF0000" + GetMessageText("ExitGame"));
    }
}

void KeepLiveManager::OnMessageBoxResult(const MessageBoxResult& result)
{
    GetMessageBox().Close();
    if (result.BoxId == ExitBox && result.Button == MessageBoxResult::SecondButton)
    {
        return;
    }
    // RequestLogo is called for the disconnect box alone. An exit box that was not answered with
    // the second button goes straight to the exit, and so does a disconnect box when the logo
    // state is refused.
    const bool mayLogIn = result.BoxId == DisconnectBox && GameStates->RequestLogo();
    if (!mayLogIn)
    {
        GameStates->RequestExit();
    }
}
