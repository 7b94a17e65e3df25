/*
 * Gives monsters and NPCs their name, place and looks when they arrive, and lets NPCs turn, greet
 * and speak. The Arrive of each class stores its own numbers and then calls that of Inhabitant,
 * which asks FindInfo for the row of the type. An NPC has a deportment of its own, which the slow
 * tick puts back whenever there is none.
 */
#include "logic/world/object/Inhabitant.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/RandomGen.h"
#include "logic/world/deportment/NPCDeportment.h"
#include "logic/world/object/GameObjectInfoRegistry.h"

void Inhabitant::Arrive(uint32_t typeId, const glm::vec3& position, float direction)
{
    // Must come first, because FindInfo searches by GetTypeId and would otherwise look for the
    // type that was there before.
    TypeId = typeId;
    const InhabitantInfo* info = FindInfo();
    SetName(info ? info->ShownName : u"");
    HeadText = GetName();
    SetPosition(position);
    SetDirection(direction);
}

void Inhabitant::SetOwner(const OwnerNotice& owner)
{
    // Built from the bare name each time, so a new owner replaces the last one: "Wolf" and "Ann"
    // give "Wolf(Ann)". Arrive resets the text, so the owner has to be set after it.
    HeadText = GetName() + u"(" + owner.Name + u")";
    if (owner.Owner == OwnerNotice::Kind::Team)
    {
        HeadText += GetMessageText("HeadTxt_Team");
    }
    else if (owner.Owner == OwnerNotice::Kind::Guild)
    {
        HeadText += GetMessageText("HeadTxt_Consortia");
    }
}

std::optional<HVObjectDesc> Inhabitant::DescribeModel() const
{
    const InhabitantInfo* info = FindInfo();
    return info ? std::optional(info->Model) : std::nullopt;
}

void Inhabitant::PrepareModel(HVObject& model) const
{
    // The type must have a row here. DescribeModel gives no description for one that has none.
    FindInfo()->Prepare(model);
}

void Monster::Arrive(const MonsterArrival& arrival)
{
    Marks = arrival.Marks;
    // HP 80 with a maximum of 0 gives a maximum of 80, while 80 of 100 stays as it is.
    Set(ObjectProperty::MaxHP, std::max(arrival.MaxHP, arrival.HP)); // or a missing maximum would make it a corpse
    Set(ObjectProperty::HP, arrival.HP);
    Set(ObjectProperty::Level, arrival.Level);
    Inhabitant::Arrive(arrival.TypeId, arrival.Place, arrival.Direction);
}

const InhabitantInfo* Monster::FindInfo() const
{
    return GameObjectInfoRegistry::Instance().FindMonsterInfo(GetTypeId());
}

NPC::NPC(GameObjectType type, uint32_t id) : Inhabitant(type, id), Behaviour(new NPCDeportment)
{
    // The base is named on purpose: the Set of an NPC does nothing, and HP would stay unset.
    GameObject::Set(ObjectProperty::MaxHP, 1);
    GameObject::Set(ObjectProperty::HP, 1);
}

void NPC::Arrive(const NPCArrival& arrival)
{
    Marks = arrival.Marks;
    Ahead = arrival.Direction;
    GameObject::Set(ObjectProperty::Level, arrival.Level);
    Inhabitant::Arrive(arrival.TypeId, arrival.Place, arrival.Direction);
}

const InhabitantInfo* NPC::FindInfo() const
{
    return GameObjectInfoRegistry::Instance().FindNPCInfo(GetTypeId());
}

void NPC::LookAt(const GameObject& other)
{
    SetDirection(GetFacing(other.GetGroundPosition() - GetGroundPosition()));
}

void NPC::Greet()
{
    const CfgNPCInfo* info = GameObjectInfoRegistry::Instance().FindNPCInfo(GetTypeId());
    const std::optional<ObjectAction> action = info ? FindAction(info->TalkID) : std::nullopt;
    const bool isIdle = action == ObjectAction::Idle || action == ObjectAction::Idle2; // it has no greeting
    // Any deportment but its own means that it is busy. An action that is already playing is not
    // started again.
    if (action && !isIdle && action != GetAction() && GetCurrentDeportment() == Behaviour.Get())
    {
        PlayActionOnce(*action);
    }
}

void NPC::Notice(const GameObject& player)
{
    constexpr float near = 10;
    constexpr uint32_t chance = 31; // of 101
    const bool isNear = GetGroundDistance(*this, player) <= near;
    // The exchange comes first so that nearness is stored in each call, even when nothing is said.
    // Chance is thus tried once for each approach: at distances 12, 9, 8, 11 and 9 it is tried at
    // both nines, but not at 8.
    if (std::exchange(IsPlayerNear, isNear) || !isNear || nsTool::RandomGen::Random(101) >= chance)
    {
        return;
    }
    const InhabitantInfo* info = FindInfo();
    const NPCLocal* texts = info ? GameObjectInfoRegistry::Instance().GetLocalName(info->Name) : nullptr;
    if (texts && !texts->Talk.empty())
    {
        GetPlayerNotices().ShowMessage(texts->Talk, IPlayerNotices::Bubble, IPlayerNotices::OfTheSystem, GetId());
    }
}

// Whatever else it has done is over.
void NPC::OnSlowTick()
{
    if (!GetCurrentDeportment())
    {
        SetDeportment(Behaviour);
    }
}
