#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

class GameObject;

// Who falls and who gets up again, as the server says.
class GameObjectDeadHandler final : public GameManager, public RecordReceiver, public Singleton<GameObjectDeadHandler>
{
public:
    // It lies down, unless it does already.
    void MakeDead(GameObject& /*object*/) {}
};
