/*
 * Refuses each walk and says that none is possible or under way; StopWalk does nothing.
 */
#include "logic/world/ObjectWalk.h"

bool ObjectWalk::WalkTo(const glm::vec2&, int32_t, MoveStepNotice)
{
    return false;
}

void ObjectWalk::StopWalk(GameObject&) {}

bool ObjectWalk::CanMainPlayerWalk() const
{
    return false;
}

bool ObjectWalk::IsStillMoveActive() const
{
    return false;
}
