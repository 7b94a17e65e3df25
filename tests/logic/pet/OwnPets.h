/*
 * Puts the hero's pets into a fresh PetSysManager by way of the records that a server sends, and
 * reads them back as one line of text. A test makes an OwnPets, tells a list, acts, and compares
 * Show with what it expects.
 */
#pragma once

#include "logic/pet/PetSysManager.h"
#include "logic/world/map/MapManager.h"
#include "platform/Text.h"
#include "practice/server/companions/Pets.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/TellGame.h"

// The hero's pets, as records bring them. They read like "Fox* Hare", where something holds the fox.
class OwnPets
{
public:
    static constexpr uint32_t Fox = 71, Hare = 72, Owl = 73, Cat = 74;

    OwnPets()
    {
        MapManager::BeginAnew();
        UseItemManager::BeginAnew();
        // The old manager goes first, and the new one is set up when the map and item managers
        // stand ready.
        PetSysManager::Destroy();
        PetSysManager::BeginAnew().SetUp();
    }
    ~OwnPets() { PetSysManager::Destroy(); }

    static PracticePets::PracticePet Make(uint32_t id, std::u16string name)
    {
        PracticePets::PracticePet pet;
        pet.Id = id;
        // All pets are of one kind, so they differ just by number and name.
        pet.Like.Kind = 1;
        pet.Like.Name = std::move(name);
        return pet;
    }
    static void Tell(const std::vector<PracticePets::PracticePet>& pets)
    {
        // A told list passes through the practice server's own Describe, so its pets look as they
        // do in play.
        PetListNotice list;
        std::ranges::transform(pets, std::back_inserter(list.Pets), PracticePets::Describe);
        TellGame(std::move(list));
    }
    static void Tell() { Tell({Make(Fox, u"Fox"), Make(Hare, u"Hare"), Make(Owl, u"Owl"), Make(Cat, u"Cat")}); }
    static void Release(uint32_t pet) { TellGame(PetReleased{pet}); }
    static std::string Show()
    {
        std::string text;
        for (const Ref<PetData>& pet : PetSysManager::Instance().GetPetList())
        {
            // The order is that of the manager's list, and a locked pet bears a star. After Tell()
            // this gives "Fox Hare Owl Cat", and after the hare's release "Fox Owl Cat".
            text += (text.empty() ? "" : " ") + WideToUtf8(pet->Name) + (pet->State == PetState::Locked ? "*" : "");
        }
        return text;
    }
};
