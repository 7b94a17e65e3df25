/*
 * Declares the meeting point of two sides: one private handler for each kind of server record, and
 * a register of listeners. What passes to the listeners is an object id and a property, so whoever
 * needs the object or its new number has to look them up.
 */
#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ObjectProperty.h"
#include "records/PropertyRecords.h"

class IGameObjectPropertyEvent : public virtual ListenerBase
{
public:
    // Neither the old number nor the new one is handed over, only which property it is.
    virtual void OnPropertyChanged(uint32_t object, ObjectProperty property) = 0;

protected:
    // Protected, so that code which holds only this interface cannot delete a listener through it.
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

    // The object may end in this call.
    void Notify(uint32_t object, ObjectProperty property);

private:
    // The property is fixed at compile time, so one body can serve several kinds of records.
    template <ObjectProperty Property, typename Change>
    void OnNumber(const Change& change);
    void OnHealth(const HealthChange& change);
    void OnLevelUp(const LevelUp& levelUp);
    void OnPlayerNumbers(const PlayerNumbers& numbers);
    void OnExperience(const ExperienceGain& gain);
    void OnSpeed(const SpeedChange& change);
    void OnOwnAttributes(const OwnAttributes& own);
    void OnAttributes(const AttributesChange& change);
    void OnAttribute(const AttributeChange& change);
    void OnAppearance(const AppearanceChange& change);

    Register<IGameObjectPropertyEvent> Listeners;
};
