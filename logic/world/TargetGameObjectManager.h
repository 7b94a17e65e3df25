#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/ObjectRef.h"
#include "Show/ShowLayerEvent.h"

class TargetGameObjectEvent : public virtual ListenerBase
{
public:
    // GetTargetObject() has another one, or none any more.
    virtual void OnTargetChanged() {}
    // The player clicks on the one that he has selected.
    virtual void OnTargetClickedAgain() {}
    virtual void OnPickCollectable(uint32_t /*drop*/) {}

protected:
    ~TargetGameObjectEvent() = default;
};

// What the player has selected, and what lies below his mouse.
class TargetGameObjectManager final : public GameManager,
                                      public RecordReceiver,
                                      public ShowLayerEvent,
                                      public Singleton<TargetGameObjectManager>
{
public:
    void SetUp() override;
    void SlowTick() override;

    void AddListener(TargetGameObjectEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(TargetGameObjectEvent* listener) { Listeners.Remove(listener); }

    // Null without one, and from the moment on when it leaves.
    GameObject* GetTargetObject() const { return Target.Find(); }
    // The highlighted one below the mouse; NoObject for none.
    uint32_t GetPickedObjectID() const;

    // Null, one that is too far away or one that nobody can select: nothing is selected from now on.
    void SelectTarget(GameObject* object);
    void ClearTarget() { SetTarget(nullptr); }
    // One after the other of those who are near: whom the player may fight, or the others. False when nobody is.
    bool SelectNext(bool isEnemy);

private:
    void OnMouseObjects(MouseButton button, std::span<const uint32_t> objects, const glm::vec3& ground) override;
    void OnHoverObjectsChanged(std::span<const uint32_t> objects) override;
    void SetTarget(const GameObject* object);

    ObjectRef Target, Hovered;
    Register<TargetGameObjectEvent> Listeners;
};
