#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/object/ObjectRef.h"
#include "logic/world/object/PetData.h"
#include "logic/world/object/PlayerObject.h"
#include "records/PetRecords.h"

// A pet runs after its owner, as fast as he is, and may be fought when he may be.
class PetObject : public GameObject
{
public:
    using GameObject::GameObject;

    // Null once he has left.
    virtual const PlayerObject* GetOwner() const = 0;
    virtual uint32_t GetKind() const = 0; // in the tables of pets
    // The text below the name over its head: whose it is.
    std::u16string GetOwnerText() const;

    float GetSpeed() const override;
    uint32_t Get(ObjectProperty property) const override;

private:
    std::optional<HVObjectDesc> DescribeModel() const override;
    void PrepareModel(HVObject& model) const override;
    void OnSlowTick() override;
};

// The player's own. Its numbers stand in its record alone.
class Pet final : public PetObject, public PoolBase<Pet, 5>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::Pet;
    using PetObject::PetObject;

    void Show(Ref<PetData> data);
    const PlayerObject* GetOwner() const override;
    uint32_t GetKind() const override { return Data->Kind; }

    uint32_t Get(ObjectProperty property) const override;
    void Set(ObjectProperty property, uint32_t value) override;

private:
    Ref<PetData> Data{new PetData};
};

// Another player's.
class ProxyPet final : public PetObject, public PoolBase<ProxyPet, 50>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::ProxyPet;
    using PetObject::PetObject;

    void Arrive(const PetArrival& arrival);
    const PlayerObject* GetOwner() const override;
    uint32_t GetKind() const override { return Kind; }

private:
    ObjectRef Owner;
    uint32_t Kind = 0;
};
