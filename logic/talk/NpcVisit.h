#pragma once

#include "logic/world/map/IMapEvent.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "logic/world/object/ObjectRef.h"

#include <functional>

// The player is with an NPC, or with another player, who does something for him as long as he stays. It ends when he
// steps out of reach or falls, when the other one leaves, and with the map and the line.
class NpcVisit final : public IMapEvent, public IGameObjectPropertyEvent
{
public:
    static constexpr float TalkReach = 10;

    // `end` hears of an end that nobody asked for. It may begin another visit, or finish the holder.
    explicit NpcVisit(std::function<void()> end, float reach = TalkReach) : End(std::move(end)), Reach(reach) {}

    // In place of the visit before. False, and there is none, when he is not in reach.
    bool Begin(uint32_t npc);
    void Finish();

    // 0 without a visit.
    uint32_t GetNpc() const;
    explicit operator bool() const { return GetNpc() != 0; }

private:
    void OnMapUnloading() override { Break(); }
    void OnLineChanged(uint8_t) override { Break(); }
    void OnObjectRemoved(uint32_t object) override;
    void OnObjectAdded(uint32_t) override { Check(); } // he may be elsewhere now
    void OnMainPlayerStep() override { Check(); }
    void OnPropertyChanged(uint32_t, ObjectProperty) override { Check(); }
    void Check();
    void Break();
    bool CanStayWith(const GameObject* npc) const;

    ObjectRef Npc;
    const std::function<void()> End;
    const float Reach;
};

// Does it at once when the player is as near to him as that, and else once he has walked up to him: he stops first what
// leads him elsewhere. Nothing happens when he has something better to do, and when the NPC has gone by then.
void ApproachNpc(const GameObject& npc, float reach, std::function<void()> act);
