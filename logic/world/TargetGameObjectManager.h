#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/GameObject.h"

class TargetGameObjectEvent : public virtual ListenerBase
{
public:
    virtual void OnTargetSelected(GameObject& /*target*/) {}
    virtual void OnTargetClickedAgain(GameObject& /*target*/) {}
    virtual void OnTargetCleared() {} // it is still there in this call
    virtual void OnPickCollectable(uint32_t /*drop*/) {}
    virtual void OnTargetPropertyChanged() {}
    virtual void OnMainPlayerPropertyChanged() {}

protected:
    ~TargetGameObjectEvent() = default;
};

// What the player has selected, and what lies below his mouse.
class TargetGameObjectManager final : public GameManager, public Singleton<TargetGameObjectManager>
{
public:
    void AddListener(TargetGameObjectEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(TargetGameObjectEvent* listener) { Listeners.Remove(listener); }

    // Null without one.
    GameObject* GetTargetObject() const;
    // ShowLayerEvent::NoObject for none.
    uint32_t GetPickedObjectID() const { return Hovered; }

    // As if the player had clicked it. Null: nothing is selected from now on.
    void SelectTarget(GameObject* object);
    void ClearTarget() { SelectTarget(nullptr); }

private:
    uint32_t Hovered = 0xFFFFFFFF;
    uint32_t Target = 0xFFFFFFFF;
    Register<TargetGameObjectEvent> Listeners;
};
