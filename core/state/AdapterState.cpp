#include "core/state/AdapterState.h"

#include "core/state/StateMachineManager.h"

namespace
{
constexpr uint16_t WorldEntered = 10006;
}

void AdapterState::OnNetMessage(const NetMessage& message)
{
    // First, so that the managers of the game world get the record.
    if (message.GetIdentifier() == WorldEntered)
    {
        SwitchTo(Owner.GetMainState());
    }
    MainStateBase::OnNetMessage(message);
}
