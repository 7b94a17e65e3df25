/*
 * Passes each change on to the listeners with the object's id and the property, but without the
 * new value.
 */
#include "logic/object/GameObjectPropertyManager.h"

void GameObjectPropertyManager::SetUp() {}

void GameObjectPropertyManager::Notify(uint32_t object, ObjectProperty property)
{
    Listeners.Notify([=](IGameObjectPropertyEvent& listener) { listener.OnPropertyChanged(object, property); });
}
