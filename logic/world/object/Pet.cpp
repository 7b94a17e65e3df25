/*
 * Makes pets look right, follow their owner and answer for their numbers. PetObject holds what
 * both kinds share and relies on GetOwner, which may be null. The player's own pet keeps its
 * numbers in a PetData record, while a ProxyPet stores them through Set as they arrive. Reads go
 * from the subclass to PetObject and then to GameObject.
 */
#include "logic/world/object/Pet.h"

#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/route/CRouteCalc.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/PetConfig.h"

#include <glm/geometric.hpp>

std::u16string PetObject::GetOwnerText() const
{
    const PlayerObject* owner = GetOwner();
    return owner ? ReplaceAll(GetMessageText("PetHead_WhosPet"), u"{%PlayerName}", owner->GetName()) : u"";
}

std::optional<HVObjectDesc> PetObject::DescribeModel() const
{
    const PetConfig::Model* model = PetConfig::Instance().FindModel(GetKind(), GetLevel());
    return model ? std::optional(model->Look.Model) : std::nullopt;
}

void PetObject::PrepareModel(HVObject& model) const
{
    // Kind and level must have a model here, as DescribeModel requires before it gives a
    // description.
    PetConfig::Instance().FindModel(GetKind(), GetLevel())->Look.Prepare(model);
}

// It stays behind a little, and sets out anew when he has gone elsewhere. Where it cannot follow, it is with him at
// once.
void PetObject::OnSlowTick()
{
    constexpr float far = 5, near = 3, stretch = 2, lost = 50;
    const PlayerObject* owner = GetOwner();
    // While a deportment is at work, following has to wait.
    if (!owner || GetCurrentDeportment())
    {
        return;
    }
    const glm::vec2 place = GetGroundPosition(), goal = owner->GetGroundPosition();
    const float distance = glm::distance(place, goal);
    // Near enough to stop, but not on a blocked spot: there it walks on.
    if (IsOnTheWay() && distance <= near && !CRouteCalc::Instance().IsBlocked(place))
    {
        ClearMoveSteps();
    }
    else if (distance > far && (!IsOnTheWay() || glm::distance(GetMoveSteps().GetEnd(), goal) > stretch))
    {
        // Between 3 and 5 it neither stops nor sets out, which keeps it from doing both in turn. A
        // pet on its way gets a new route only when its owner is more than 2 from the end of the
        // old one, so not for each of his steps.
        ClearMoveSteps();
        // From a distance of 50 no route is calculated at all. The empty way then counts like one
        // that could not be found, and the pet is put where its owner is.
        const std::vector<glm::vec2> way =
            distance < lost ? CRouteCalc::Instance().CalcRoute(place, goal) : std::vector<glm::vec2>();
        if (way.empty())
        {
            return SetPosition(owner->GetPosition());
        }
        std::ranges::for_each(way, [this](const glm::vec2& point) { WalkOnTo(point); });
    }
}

float PetObject::GetSpeed() const
{
    const PlayerObject* owner = GetOwner();
    // The same speed as its owner, so that it neither falls behind nor overtakes him.
    return owner ? owner->GetSpeed() : 0;
}

uint32_t PetObject::Get(ObjectProperty property) const
{
    using enum ObjectProperty;
    const PlayerObject* owner = GetOwner();
    switch (property)
    {
    case PKValue:
    case PKMode:
    case PKFlag: return owner ? owner->Get(property) : 0;
    // Worked out on each call: 30 and 70 give 100. Get is called anew for both, so the player's
    // own pet takes them from its record.
    case ExpSum: return Get(Exp) + Get(NextExp);
    default: return GameObject::Get(property);
    }
}

// Where the record has it; null for what it does not have.
template <typename Record>
static auto FindNumber(Record& pet, ObjectProperty property) -> decltype(&pet.HP)
{
    using enum ObjectProperty;
    // One list serves reading and writing: a const record gives a const pointer, any other one
    // that can be written through.
    switch (property)
    {
    case HP: return &pet.HP;
    case MaxHP: return &pet.MaxHP;
    case MP: return &pet.MP;
    case MaxMP: return &pet.MaxMP;
    case Exp: return &pet.Exp;
    case NextExp: return &pet.NextExp;
    default: return nullptr;
    }
}

void Pet::Show(Ref<PetData> data)
{
    // Get and Set use this record without asking whether it is there, so Show has to come before
    // them. The name is read from the member because the parameter has been moved from.
    Data = std::move(data);
    SetName(Data->Name);
}

const PlayerObject* Pet::GetOwner() const
{
    return &GetMainPlayer();
}

uint32_t Pet::Get(ObjectProperty property) const
{
    const uint32_t* number = FindNumber(std::as_const(*Data), property);
    // What the record lacks, such as ExpSum and the PK numbers, comes from PetObject.
    return number ? *number : property == ObjectProperty::Level ? Data->Level : PetObject::Get(property);
}

void Pet::Set(ObjectProperty property, uint32_t value)
{
    if (uint32_t* number = FindNumber(*Data, property))
    {
        *number = value;
    }
    else if (property == ObjectProperty::Level)
    {
        // Kept in eight bits, so levels have to stay within 255: 300 would become 44. Properties
        // that are neither here nor in FindNumber are dropped.
        Data->Level = uint8_t(value);
    }
}

void ProxyPet::Arrive(const PetArrival& arrival)
{
    using enum ObjectProperty;
    // If the owner is not there at this moment, the reference is empty. The pet then has no owner
    // text, a speed of 0, and follows nobody.
    Owner = ObjectRef(GameObjectManager::Instance().FindProxyPlayer(arrival.Owner));
    Kind = arrival.Kind;
    SetName(arrival.Name);
    Set(ObjectProperty::Level, arrival.Level);
    Set(MaxHP, arrival.MaxHP);
    Set(HP, arrival.HP);
    Set(MaxMP, arrival.MaxMP);
    Set(MP, arrival.MP);
    Set(Exp, arrival.Exp);
    Set(NextExp, arrival.NextExp);
}

const PlayerObject* ProxyPet::GetOwner() const
{
    // The cast holds because Arrive stores nothing but what FindProxyPlayer returned.
    return static_cast<const ProxyPlayer*>(Owner.Find());
}
