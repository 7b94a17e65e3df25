#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/object/GameObject.h"

struct InhabitantInfo;

// An NPC comes into view.
struct NPCArrival
{
    static constexpr uint16_t Identifier = 15001;
    explicit NPCArrival(ByteReader& reader);

    uint32_t TypeId, Id;
    glm::vec3 Position;
    float Direction;
    uint16_t Marks;
    uint8_t Level;
};

// A monster or boss does.
struct MonsterArrival
{
    static constexpr uint16_t Identifier = 15002;
    explicit MonsterArrival(ByteReader& reader);

    uint32_t TypeId, Id;
    uint32_t HP, MaxHP;
    glm::vec3 Position;
    float Direction;
    uint16_t Marks;
    uint8_t Level;
    bool IsBoss;
};

// Whom it belongs to.
struct OwnerNotice
{
    static constexpr uint16_t Identifier = 15010;
    enum class Kind : uint8_t
    {
        Team = 2,
        Guild
    };
    explicit OwnerNotice(ByteReader& reader);

    uint32_t Id;
    Kind Owner;
    std::u16string Name;
};

// Who lives on a map: NPCs, monsters and bosses. What they are like stands in the table of their type.
class Inhabitant : public GameObject
{
public:
    using GameObject::GameObject;

    uint32_t GetTypeId() const { return TypeId; }
    // What stands over its head: the name, and whom it belongs to.
    const std::u16string& GetHeadText() const { return HeadText; }
    void SetOwner(const OwnerNotice& owner);
    // What all of its type have in common. Null for a type that there is not.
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
