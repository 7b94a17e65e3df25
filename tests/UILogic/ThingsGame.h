#pragma once

#include "Lib_Base/Inc/Format.h"
#include "logic/thing/ThingContainers.h"
#include "practice/server/Field.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/quest/TalkGame.h"

// The player stands in the meadow and has to do with his things.
class ThingsGame : public TalkGame
{
protected:
    static constexpr ThingPlace Bag(int32_t slot) { return {ContainerType::NormalBag, slot}; }
    static constexpr ThingPlace Quest(int32_t slot) { return {ContainerType::QuestBag, slot}; }

    // "8001x5", or nothing.
    static std::string Describe(const ThingPlace& place)
    {
        const Thing* thing = FindThing(place);
        return thing ? Format("%ux%u", thing->GetId(), thing->GetCount()) : "";
    }
    // The server and the game have it there.
    void Lay(const ThingPlace& place, uint32_t id, uint16_t count = 1)
    {
        World->Get<PracticeThings>().Change(place, id ? World->Get<PracticeThings>().GetTable().Make(id, count)
                                                      : ThingRecord());
        PlayUntil([&] { return Describe(place) == (id ? Format("%ux%u", id, count) : ""); });
    }

    void RightClick(UI::GUIPoint point)
    {
        for (uint32_t message : {WM_MOUSEMOVE, WM_RBUTTONDOWN, WM_RBUTTONUP})
        {
            Mouse(message, point);
        }
    }
};
