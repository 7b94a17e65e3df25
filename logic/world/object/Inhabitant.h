#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/object/GameObject.h"
#include "records/ObjectRecords.h"

struct InhabitantInfo;

// The inhabitants of a map: NPCs, monsters and bosses. Their looks stand in the table of their type.
class Inhabitant : public GameObject
{
public:
    using GameObject::GameObject;

    uint32_t GetTypeId() const { return TypeId; }
    // The text over its head: the name, and that of its owner.
    const std::u16string& GetHeadText() const { return HeadText; }
    void SetOwner(const OwnerNotice& owner);
    // The row of its type. Null for a type that there is not.
    virtual const InhabitantInfo* FindInfo() const = 0;
    // Its name is drawn in another colour.
    bool HasMarkFlag() const { return (Marks & 0x200) != 0; }

protected:
    void Arrive(uint32_t typeId, const glm::vec3& position, float direction);

    std::optional<HVObjectDesc> DescribeModel() const override;
    void PrepareModel(HVObject& model) const override;

    uint16_t Marks = 0;

private:
    uint32_t TypeId = 0;
    std::u16string HeadText;
};

class Monster final : public Inhabitant, public PoolBase<Monster, 100>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::Monster;
    using Inhabitant::Inhabitant;

    void Arrive(const MonsterArrival& arrival);

private:
    const InhabitantInfo* FindInfo() const override;
};

class NPC final : public Inhabitant, public PoolBase<NPC, 50>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::NPC;
    NPC(GameObjectType type, uint32_t id);

    void Arrive(const NPCArrival& arrival);
    void LookAt(const GameObject& other);
    void LookAhead() { SetDirection(Ahead); }
    // Greets with the action that its type has for it, unless it is busy.
    void Greet();
    // May say a word to whoever has come near, and no other before he has left.
    void Notice(const GameObject& player);

    // It never loses its one HP, and never walks.
    float GetSpeed() const override { return 0; }
    void Set(ObjectProperty, uint32_t) override {}

private:
    const InhabitantInfo* FindInfo() const override;
    void OnSlowTick() override;

    float Ahead = 0; // where it looks when nobody speaks to it
    bool IsPlayerNear = false;
    const Ref<DeportmentState> Behaviour;
};
