#pragma once

#include "core/message/RecordReceiver.h"
#include "logic/world/map/IMapEvent.h"
#include "logic/world/object/Pet.h"

// Brings pets into the world, each beside its owner, and takes them out with him.
class PetObjectManager final : public RecordReceiver, public IMapEvent
{
public:
    void SetUp();

    void ShowOwn(const Ref<PetData>& pet);
    // That of another player; 0 for none.
    static uint32_t FindPetOf(uint32_t player);

private:
    void OnArrival(const PetArrival& arrival);
    void OnObjectRemoved(uint32_t object) override;
};
