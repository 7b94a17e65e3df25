#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/MoveSteps.h"

class GameObject;

// Leads the player where he wants to go, round what is in his way and over several maps; and others where the server
// says.
class ObjectWalk final : public GameManager, public Singleton<ObjectWalk>
{
public:
    static constexpr int32_t ThisMap = -1;

    // False when there is no way, or he may not walk now. The notice hears how it ends, in each case.
    bool WalkTo(const glm::vec2& place, int32_t map = ThisMap, MoveStepNotice notice = {});

    void StopWalk(GameObject& object);

    bool CanMainPlayerWalk() const;
    // He keeps walking after the cursor, although the button is up.
    bool IsStillMoveActive() const;
};
