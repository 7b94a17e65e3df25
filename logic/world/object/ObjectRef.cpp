/*
 * Finds an object by its id, and accepts it only if its life is the one remembered.
 */
#include "logic/world/object/ObjectRef.h"

#include "logic/world/object/GameObjectManager.h"

GameObject* ObjectRef::Find() const
{
    GameObject* object = Life != 0 ? GameObjectManager::Instance().FindObject(Id) : nullptr;
    return object && object->GetLife() == Life ? object : nullptr;
}
