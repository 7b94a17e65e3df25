/*
 * Passes update, slow tick and step straight to the data-stream control, and leaves for the
 * adapter state when record 10002 arrives.
 */
#include "core/state/LoginState.h"

#include "core/message/DataStreamControlManager.h"
#include "core/state/StateMachineManager.h"

namespace
{
constexpr uint16_t ServerEntered = 10002;
}

void LoginState::Update()
{
    DataStreamControlManager::Instance().Update();
}

void LoginState::SlowTick()
{
    DataStreamControlManager::Instance().SlowTick();
}

void LoginState::Step()
{
    DataStreamControlManager::Instance().Step();
}

void LoginState::OnNetMessage(const NetMessage& message)
{
    // First, so that the managers of the next state get the record.
    if (message.GetIdentifier() == ServerEntered)
    {
        SwitchTo(Owner.GetAdapterState());
    }
    // Runs even if the switch was refused, so the record is passed on either way.
    MainStateBase::OnNetMessage(message);
}
