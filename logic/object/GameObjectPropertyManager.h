#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/object/ObjectProperty.h"

class IGameObjectPropertyEvent : public virtual ListenerBase
{
public:
    virtual void OnPropertyChanged(uint32_t object, ObjectProperty property) = 0;

protected:
    ~IGameObjectPropertyEvent() = default;
};

// Brings the numbers that the server sends into the objects. Windows and managers hear here of each change, whoever has
// caused it.
class GameObjectPropertyManager final : public GameManager,
                                        public RecordReceiver,
                                        public Singleton<GameObjectPropertyManager>
{
public:
    void SetUp() override;

    void AddListener(IGameObjectPropertyEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IGameObjectPropertyEvent* listener) { Listeners.Remove(listener); }

    void Notify(uint32_t object, ObjectProperty property);

private:
    Register<IGameObjectPropertyEvent> Listeners;
};
