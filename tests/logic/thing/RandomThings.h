#pragma once

#include "logic/bag/BagManage.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/RandomGame.h"

// Any things and places of the player, and somebody who does something with them.
class RandomThings : public RandomGame
{
protected:
    static constexpr glm::vec2 Amid{6.8f, 3}; // in reach of Mei, of the keeper and of the jeweller

    ThingPlace AnyPlace()
    {
        using enum ContainerType;
        return {AnyOf({NormalBag, NormalBag, NormalBag, NormalBag, QuestBag, Worn, NormalStorage, NormalStorage,
                       RewardStorage}),
                int32_t(Any(AnyOf({6, 16, 47})))};
    }
    uint32_t AnyThing()
    {
        return AnyOf({8001u, 8001u, 8002u, 8003u, 8011u, 8012u, 101u, 102u, 20001u, 20002u, 20010u, 20020u, 20030u,
                      20040u, 20041u});
    }
    // For work on things.
    static constexpr uint32_t Materials[] = {8100, 8101, 8102, 8103, 8104, 8110, 8111, 8112, 8113, 8114,  8115,  8120,
                                             8121, 8130, 8131, 8140, 9201, 9201, 9301, 9301, 9401, 20001, 20002, 20010};
    uint32_t AnyMaterial() { return AnyOf(Materials); }
    // In place of all that his bag holds. A sword has holes and a gem, and a helmet is unknown.
    void FillBag()
    {
        const auto pause = Server.Pause();
        PracticeThings& servers = World->Get<PracticeThings>();
        const size_t slots = servers.GetBelongings().Slots.at(ContainerType::NormalBag).size();
        for (size_t slot = 0; slot < slots; ++slot)
        {
            ThingRecord thing =
                slot < std::size(Materials) ? servers.GetTable().Make(Materials[slot], 9) : ThingRecord();
            if (auto* piece = std::get_if<EquipmentRecord>(&thing))
            {
                piece->SlotNum = uint8_t(Any(5));
                piece->Slots[0].BijouAttribId = piece->SlotNum != 0 ? 1201 : 0;
                piece->AppraisalScores = Any(2) == 0 ? 30 : 0;
            }
            servers.Change({ContainerType::NormalBag, int32_t(slot)}, thing);
        }
        World->Get<PracticePurse>().Earn(Currency::Money, 50'000);
    }
    // Where he has such a thing, if he does.
    ThingPlace AnyPlaceOf(uint32_t thing)
    {
        const std::vector<ThingPlace> places = BagManage::Instance().FindThings(thing);
        return places.empty() ? AnyPlace() : places[Any(uint32_t(places.size()))];
    }
    ThingPlace GetFreePlace()
    {
        const auto type = AnyOf({ContainerType::NormalBag, ContainerType::NormalBag, ContainerType::NormalStorage});
        return {type, ThingContainers::Instance().FindFreeSlot(type)};
    }

    // Goes to the villager of that name and opens his service. The way there takes a moment.
    void Visit(const char* name, INPCTalkInjector& service, uint32_t entry, const glm::vec2& place = Amid)
    {
        const uint32_t npc = FindVillager(name);
        const GameObject* found = GameObjectManager::Instance().FindNPC(npc);
        World->Get<PracticeNeighbours>().Show(npc);
        if (found && GetGroundDistance(*found, GetMainPlayer()) <= NpcVisit::TalkReach)
        {
            service.OnTalkEntrySelected(npc, entry);
        }
        else
        {
            World->MovePlayer(1, place);
        }
    }
};
