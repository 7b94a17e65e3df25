/*
 * Puts pets into the world as objects: ShowOwn does it for the player's own pet, OnArrival for
 * those of other players. Both end in Bring, which places the pet beside its owner before adding
 * it. SetUp has to run first, as it subscribes to the arrivals and to the map, whose removals make
 * a pet leave after its owner.
 */
#include "logic/pet/PetObjectManager.h"

#include "logic/route/CRouteCalc.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"

#include <cmath>

namespace
{
// The first free cell around him. In a narrow place the pet stands where he does.
glm::vec3 FindPlaceBeside(const GameObject& owner)
{
    constexpr float reach = 2;
    const glm::vec3 place = owner.GetPosition();
    // With the owner at x = 10.5 this tries 8, 9, 10 and 11: trunc(8.5) is the first, and
    // trunc(12.5) = 12 is left out. z goes the same way, and the height stays that of the owner.
    for (float x = std::trunc(place.x - reach); x < std::trunc(place.x + reach); ++x)
    {
        for (float z = std::trunc(place.z - reach); z < std::trunc(place.z + reach); ++z)
        {
            if (!CRouteCalc::Instance().IsBlocked({x, z}))
            {
                return {x, place.y, z};
            }
        }
    }
    return place;
}

void Bring(PetObject& pet, const GameObject& owner)
{
    pet.SetPosition(FindPlaceBeside(owner));
    GameObjectDeadHandler::Instance().ShowLife(pet);
    GameObjectManager::Instance().Add(pet);
}
}

void PetObjectManager::SetUp()
{
    Receive(&PetObjectManager::OnArrival);
    MapManager::Instance().AddListener(this);
}

void PetObjectManager::ShowOwn(const Ref<PetData>& pet)
{
    if (Pet* object = GameObjectManager::Instance().Obtain<Pet>(pet->Id))
    {
        object->Show(pet);
        Bring(*object, GetMainPlayer());
    }
}

uint32_t PetObjectManager::FindPetOf(uint32_t player)
{
    uint32_t found = 0;
    GameObjectManager::Instance().ForEach(GameObjectType::ProxyPet,
                                          [&](GameObject& object)
                                          {
                                              const PlayerObject* owner = static_cast<PetObject&>(object).GetOwner();
                                              // A pet without an owner leaves the result as it
                                              // was. If several matched, the last one visited
                                              // would count.
                                              found = owner && owner->GetId() == player ? object.GetId() : found;
                                          });
    return found;
}

// Each player has one with him at most.
void PetObjectManager::OnArrival(const PetArrival& arrival)
{
    GameObjectManager& objects = GameObjectManager::Instance();
    const uint32_t before = FindPetOf(arrival.Owner);
    // When the same pet arrives again, nothing is removed here and the arrival only fills it anew.
    if (before != 0 && before != arrival.Id)
    {
        objects.RemoveObject(before);
    }
    const bool hasOwner = objects.FindProxyPlayer(arrival.Owner);
    if (ProxyPet* pet = hasOwner ? objects.Obtain<ProxyPet>(arrival.Id) : nullptr)
    {
        pet->Arrive(arrival);
        const PlayerObject* owner = pet->GetOwner(); // he has left if it has taken his id
        // Without an owner there is no place for it, so the object just obtained is taken out
        // again.
        owner ? Bring(*pet, *owner) : void(objects.RemoveObject(arrival.Id));
    }
}

void PetObjectManager::OnObjectRemoved(uint32_t object)
{
    if (const uint32_t pet = FindPetOf(object))
    {
        GameObjectManager::Instance().RemoveObject(pet);
    }
}
