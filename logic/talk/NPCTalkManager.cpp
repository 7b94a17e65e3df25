/*
 * Brings the player into a talk with an NPC and hands the server's answer to the listeners. A
 * second click on a target, or the end of the way in LeadTo, comes to TalkTo, which leaves
 * SendTalkRequest to ApproachNpc for the moment when he is near enough. The answer arrives in
 * OnTalk. CollectTalkEntries stands apart from that path: it gathers the lines that the injectors
 * offer for a dialogue.
 */
#include "logic/talk/NPCTalkManager.h"

#include "core/message/SendRecord.h"
#include "logic/talk/NpcVisit.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/GameObjectManager.h"

#include <ranges>

void NPCTalkManager::SetUp()
{
    Receive(&NPCTalkManager::OnTalk);
    TargetGameObjectManager::Instance().AddListener(this);
}

void NPCTalkManager::OnTargetClickedAgain()
{
    if (const GameObject* target = TargetGameObjectManager::Instance().GetTargetObject())
    {
        TalkTo(*target);
    }
}

void NPCTalkManager::TalkTo(const GameObject& npc)
{
    if (npc.GetType() == GameObjectType::NPC)
    {
        // Takes the id along and not the reference, since the walk may outlast the object.
        ApproachNpc(npc, NpcVisit::TalkReach, [id = npc.GetId()] { Instance().SendTalkRequest(id); });
    }
}

void NPCTalkManager::LeadTo(const glm::vec2& place, int32_t map, const std::string& name)
{
    // Captures by copy, because the name and the place are references that may be gone when he
    // arrives.
    const auto talk = [=](bool arrived)
    {
        if (arrived && !name.empty())
        {
            Instance().TalkTo(name);
        }
    };
    ObjectWalk::Instance().LeadTo(place, map, talk);
}

void NPCTalkManager::TalkTo(const std::string& name)
{
    const int32_t type = GameObjectInfoRegistry::Instance().FindNPCTypeByName(name);
    ObjectRef found;
    GameObjectManager::Instance().ForEach(GameObjectType::NPC,
                                          [&](GameObject& object)
                                          {
                                              const bool isMeant =
                                                  int32_t(static_cast<NPC&>(object).GetTypeId()) == type;
                                              // Keeps the first match: once found refers to a
                                              // living object, later ones leave it as it is.
                                              found = isMeant && !found.Find() ? ObjectRef(&object) : found;
                                          });
    if (const GameObject* npc = found.Find())
    {
        TalkTo(*npc);
    }
}

void NPCTalkManager::SendTalkRequest(uint32_t npc)
{
    // The old dialogue closes before the request for the new one leaves.
    Listeners.Notify([](INPCTalkEvent& listener) { listener.OnTalkClose(); });
    TargetGameObjectManager::Instance().SelectTarget(GameObjectManager::Instance().FindObject(npc)); // from a list, too
    SendRecord(TalkRequest{npc});
}

void NPCTalkManager::OnTalk(const NPCTalk& talk)
{
    // Set before the listeners hear of the talk, so that GetFunction already fits it when they
    // ask.
    Function = talk.Function;
    Listeners.Notify([&](INPCTalkEvent& listener) { listener.OnTalk(talk); });
}

std::vector<NPCTalkEntry> NPCTalkManager::CollectTalkEntries(uint32_t npc, uint32_t services)
{
    std::vector<INPCTalkInjector*> injectors;
    // Notify only goes forwards, so the injectors are gathered first and then asked in reverse.
    Injectors.Notify([&](INPCTalkInjector& injector) { injectors.push_back(&injector); });
    std::vector<NPCTalkEntry> collected;
    for (INPCTalkInjector* injector : std::views::reverse(injectors))
    {
        for (NPCTalkEntry& entry : injector->GetTalkEntries(npc, services))
        {
            if (!entry.Label.empty()) // the content may do without some of it
            {
                entry.Injector = injector;
                // If the injector asked first gives b1 and a front b2, and the next one a1 and a
                // front a2, the result is a2, b2, b1, a1.
                collected.insert(entry.Front ? collected.begin() : collected.end(), std::move(entry));
            }
        }
    }
    return collected;
}
