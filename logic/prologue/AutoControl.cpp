/*
 * Plays scenes in order while the player's input is held back, and sorts what the server sends
 * meanwhile. Enter clears the state and starts the first scene, SlowTick moves on when a scene has
 * ended, and GoOn hands over to the next control. A placement waits until that handover, while a
 * transfer or a world entry breaks off at once when there is a control for it. Current is the
 * whole state of the sequence: once it equals the number of scenes, GetScene gives null.
 */
#include "logic/prologue/AutoControl.h"

#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageSubject.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/drag/HandShow.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/WindowMessages.h"
#include "records/WorldRecords.h"

void ScriptedControl::Enter()
{
    IDataStreamControl::Enter();
    // What waited in an earlier run must not be delivered after this one.
    Placement.reset();
    MessageSubject::Instance().PostWindowMessage(WM_KILLFOCUS, 0, 0); // nobody will hear him let go of what he holds
    HandShow::Instance().Clear();
    AutoFightLogic::Instance().Stop();
    Player& player = GetMainPlayer();
    ObjectWalk::Instance().StopWalk(player);
    player.StopActing();
}

void ScriptedControl::OnNetMessage(const NetMessage& message)
{
    DataStreamControlManager& controls = DataStreamControlManager::Instance();
    if (WhenLedAway && message.As<MapPlacement>())
    {
        // Only the latest placement is kept; a second one replaces the first.
        Placement = NetMessage(message.GetData());
    }
    else if (WhenLedAway && (message.As<MapTransfer>() || message.As<WorldEntry>()))
    {
        // The control changes first, so that the manager gives this same message to the new one.
        controls.SetControl(WhenLedAway);
        controls.OnNetMessage(message);
    }
    else
    {
        IDataStreamControl::OnNetMessage(message);
    }
}

void ScriptedControl::GoOn(IDataStreamControl& next)
{
    // Taken out before the change of control and sent after it, so that the next control receives
    // it, and only once.
    const std::optional<NetMessage> placement = std::exchange(Placement, std::nullopt);
    DataStreamControlManager::Instance().SetControl(&next);
    if (placement)
    {
        MessageSubject::Instance().SetMessage(*placement);
    }
}

void AutoControl::Enter()
{
    ScriptedControl::Enter();
    // Expects at least one scene; starting again begins with the first.
    Current = 0;
    GetScene()->Start();
}

void AutoControl::Leave()
{
    // Null after the last scene, which SlowTick has stopped already. When he is led away midway,
    // the current one is stopped here.
    if (IAutoScene* scene = GetScene())
    {
        scene->Stop();
    }
    ScriptedControl::Leave();
}

void AutoControl::Update()
{
    if (IAutoScene* scene = GetScene())
    {
        scene->Update();
    }
}

void AutoControl::Step()
{
    if (IAutoScene* scene = GetScene())
    {
        scene->Step();
    }
}

void AutoControl::SlowTick()
{
    IAutoScene* scene = GetScene();
    scene->SlowTick();
    if (scene->IsRunning())
    {
        return;
    }
    scene->Stop();
    // With two scenes, Current goes from 0 to 1 and the second starts; at 2 there is none, and End
    // names the control that follows.
    ++Current;
    if (IAutoScene* next = GetScene())
    {
        next->Start();
    }
    else
    {
        GoOn(End());
    }
}

// The keys are for the scene alone. The mouse finds nothing but the window that lies over all others.
bool AutoControl::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    const bool isKey = (message >= WM_KEYDOWN && message <= WM_SYSKEYUP) || message == WM_IME_CHAR;
    const bool isRepeat = isKey && (lParam & KeyRepeats); // one that is held since before
    if (IAutoScene* scene = GetScene(); scene && !isRepeat)
    {
        scene->OnWindowMessage(message);
    }
    // A repeated key is kept from the scene but still counts as handled here, so nobody else gets
    // it.
    return isKey || MessageSubject::Instance().PostWindowMessage(message, wParam, lParam);
}
