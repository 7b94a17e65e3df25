/*
 * Looks the target up by its id on each call; SelectTarget changes nothing.
 */
#include "logic/world/TargetGameObjectManager.h"

#include "logic/object/GameObjectManager.h"

GameObject* TargetGameObjectManager::GetTargetObject() const
{
    return GameObjectManager::Instance().FindObject(Target);
}

void TargetGameObjectManager::SelectTarget(GameObject*) {}
