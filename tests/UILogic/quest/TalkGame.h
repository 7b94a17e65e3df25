/*
 * Puts a test into the world with the player arrived in the meadow, and gives it short ways to
 * move, click and talk. The constructor enters the world and plays until HasArrived, so a derived
 * test starts with the Trainer and the money there. TalkTo opens a conversation, and ChooseEntry
 * then clicks a row of it.
 */
#pragma once

#include "logic/talk/NPCTalkManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Field.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/quest/NpcTalkUI.h"

// The player stands in the meadow and talks to its people.
class TalkGame : public InterfaceGame
{
protected:
    static inline const uint32_t Smith = FindVillager("Smith"), Keeper = FindVillager("Keeper"),
                                 Jeweller = FindVillager("Jeweller"), Trainer = FindVillager("Trainer");

    TalkGame()
    {
        EnterWorld();
        PlayUntil(HasArrived);
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    // The server tells of people first, and then of money.
    static bool HasArrived()
    {
        // A player with no money would never count as arrived, as zero stands for not told yet.
        return GetHero().CanAct() && GameObjectManager::Instance().FindNPC(Trainer) && GetMoney() != 0;
    }
    static uint32_t GetMoney() { return CurrencyManager::Instance().Get(Currency::Money); }
    static bool IsTalking() { return NpcTalkUI::Instance().IsShown(); }

    // As the view tells it: that one is below the mouse.
    static void ClickOn(uint32_t object)
    {
        ShowLayerEventList::Instance().Notify(
            [=](ShowLayerEvent& listener) {
                listener.OnMouseObjects(MouseButton::LeftDown, {&object, 1}, {});
            });
    }

    void GoTo(const glm::vec2& place)
    {
        // Without this the Trainer from before the move could satisfy HasArrived at once.
        GameObjectManager::Instance().ClearAll(); // they come again with the map
        World->MovePlayer(1, place);
        PlayUntil([&] { return GetHero().GetGroundPosition() == place && HasArrived(); });
    }
    void TalkTo(uint32_t npc)
    {
        // The villager has to be on the current map before this call.
        NPCTalkManager::Instance().TalkTo(*GameObjectManager::Instance().FindNPC(npc));
        PlayUntil(IsTalking);
    }
    void ChooseEntry(uint32_t entry, const INPCTalkInjector& injector)
    {
        const UI::IGUIElement* row = NpcTalkUI::Instance().FindEntryRow(entry, injector);
        // A failed assertion leaves only this method; the calling test goes on without the click.
        ASSERT_TRUE(row);
        Click(*row);
    }
    std::u16string Read(int32_t widget) { return Interface.FindElementByID(widget)->GetText(); }
};
