#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ObjectRef.h"
#include "Show/ShowLayerEvent.h"

// GetTargetObject() tells the object: it may be none once an earlier listener has had its turn.
class TargetGameObjectEvent : public virtual ListenerBase
{
public:
    virtual void OnTargetChanged() {}
    virtual void OnTargetClickedAgain() {} // the selected one
    virtual void OnPickCollectable(uint32_t /*drop*/) {}

protected:
    ~TargetGameObjectEvent() = default;
};

// The object that the player has selected, and the one below his mouse.
class TargetGameObjectManager final : public GameManager,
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
