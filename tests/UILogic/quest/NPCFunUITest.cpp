/*
 * Plays the menu that an NPC opens from his talk: paying for a service, travelling, going into a
 * submenu and back, handing things over, and scripts that interfere. OpenMenu walks up to the NPC,
 * starts the talk and picks the menu's entry; the menu itself comes later, so the tests wait for
 * IsMenuOpen before they go on. Choose clicks an option and takes a change in the NPC's words as
 * the sign that the answer has arrived. Money, health and things are compared only after that.
 */
#include "core/config/ClientConfig.h"
#include "core/message/MessageBox.h"
#include "core/script/LuaSystem.h"
#include "logic/quest/NPCManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "platform/VirtualKeys.h"
#include "practice/folder/Scenes.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Guides.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/quest/TalkGame.h"

namespace
{
// Elements of a row are found by adding their index: option 4 is 370014, and the third place for
// things is 370062.
constexpr int32_t MenuWindow = 370000, FirstOption = 370010, FirstThing = 370060, FirstShown = 370150;
constexpr int32_t FirstBagCell = 110100;
constexpr uint32_t Fang = 8011, JadeRing = 20041;

class NPCFunUITest : public TalkGame
{
protected:
    // The result is dereferenced unchecked, so the name has to be one that the menu window
    // contains.
    UI::IGUIElement& Part(const char* name) { return *Interface.FindElementByID(MenuWindow)->FindChild(name); }
    bool IsMenuOpen() { return Interface.FindElementByID(MenuWindow)->IsVisible(); }
    std::u16string GetSaid() { return Part("TalkText").GetText(); }

    void OpenMenu(uint32_t npc, const glm::vec2& place)
    {
        // He stops three units before the NPC, near enough to talk at once.
        GoTo(place + glm::vec2(0, -3));
        TalkTo(npc);
        // The entry's id is the function of the present talk, so it can be read only after TalkTo.
        // Choosing it ends the talk straight away, whether or not the menu has come.
        ChooseEntry(uint32_t(NPCTalkManager::Instance().GetFunction()), NPCManager::Instance());
        EXPECT_FALSE(IsTalking());
    }
    // Until he says something else.
    void Choose(int32_t option)
    {
        // Taken before the click, as the answer is recognised by its difference from these words.
        // An option that is answered with the same words again cannot be chosen with this method.
        const std::u16string before = GetSaid();
        Click(*Interface.FindElementByID(FirstOption + option));
        // The second click on the button must not count as a second choice; the checks of money
        // after a single Choose depend on it.
        for (int32_t i = 0; i < 2 && Part("ChooseBtn").IsOnScreen(); ++i) // he is in a hurry
        {
            Click(Part("ChooseBtn"));
        }
        PlayUntil([&] { return GetSaid() != before; });
    }

    static std::optional<ThingPlace> Find(uint32_t id)
    {
        // Looks through the first twenty slots and gives the lowest one that holds the thing, or
        // nothing.
        for (int32_t slot = 0; slot < 20; ++slot)
        {
            const ThingPlace place{ContainerType::NormalBag, slot};
            if (FindThing(place) && FindThing(place)->GetId() == id)
            {
                return place;
            }
        }
        return {};
    }
};
}

TEST_F(NPCFunUITest, TheKeeperHealsForMoney)
{
    World->Get<PracticeFighters>().Hurt(GetHero().GetId(), 30);
    OpenMenu(Keeper, MeadowPlaces::Keeper);
    PlayUntil([&] { return IsMenuOpen(); });
    EXPECT_EQ(Read(MenuWindow), u"Lan");
    const uint32_t before = GetMoney();
    EXPECT_LT(GetHero().GetHP(), GetHero().GetMaxHP());
    Choose(0);
    EXPECT_EQ(GetSaid().substr(0, 17), u"There you are, as");
    PlayUntil([&] { return GetMoney() == before - 20; });
    EXPECT_EQ(GetHero().GetHP(), GetHero().GetMaxHP());
    Choose(0);
    // Time for a second charge to arrive, if there were one. He is healthy now, so the same option
    // must cost nothing.
    PlayFor(200);
    EXPECT_EQ(GetSaid().substr(0, 14), u"You are as hea");
    EXPECT_EQ(GetMoney(), before - 20);
}

TEST_F(NPCFunUITest, ABoatLeadsToTheShoreAndBack)
{
    WriteServed(".");
    OpenMenu(Keeper, MeadowPlaces::Keeper);
    PlayUntil([&] { return IsMenuOpen(); });
    Choose(4);
    const uint32_t ferryman = FindVillager("Ferryman");
    // The ferryman's presence shows that the objects of the new map are there, and CanAct that the
    // player has arrived.
    PlayUntil([&] { return GetHero().CanAct() && GameObjectManager::Instance().FindNPC(ferryman); });
    EXPECT_EQ(MapManager::Instance().GetCurMapID(), ShorePlaces::Map);
    EXPECT_EQ(GetHero().GetGroundPosition(), ShorePlaces::Arrival);
    EXPECT_FALSE(IsMenuOpen());

    TalkTo(ferryman);
    ChooseEntry(uint32_t(NPCTalkManager::Instance().GetFunction()), NPCManager::Instance());
    PlayUntil([&] { return IsMenuOpen(); });
    Choose(0);
    PlayUntil([] { return GameObjectManager::Instance().FindNPC(Trainer) && GetHero().CanAct(); });
    EXPECT_EQ(GetHero().GetGroundPosition(), MeadowPlaces::Landing);

    // Who only wants to get there says nothing.
    constexpr glm::vec2 goal = ShorePlaces::Arrival + glm::vec2(2, 0);
    GoTo(MeadowPlaces::Boat - glm::vec2(0, 2));
    // The goal lies on another map and he starts two units from the boat. He has to cross without
    // the menu being touched, and the exact position is awaited, not just the map.
    ObjectWalk::Instance().LeadTo(goal, ShorePlaces::Map);
    PlayUntil([&] { return GetHero().GetGroundPosition() == goal; });
    EXPECT_EQ(MapManager::Instance().GetCurMapID(), ShorePlaces::Map);
}

TEST_F(NPCFunUITest, BackLeadsOut)
{
    OpenMenu(Keeper, MeadowPlaces::Keeper);
    PlayUntil([&] { return IsMenuOpen(); });
    const std::u16string first = Read(FirstOption), welcome = GetSaid();
    Choose(1);
    EXPECT_EQ(Read(FirstOption), u"The cave");
    // This option brings new words but the same list of options.
    Choose(0);
    EXPECT_EQ(Read(FirstOption), u"The cave") << "that leads no deeper";
    // Neither the option that led no deeper nor this repeated refusal may count as a step into the
    // menu: a single click on Back has to return to the welcome.
    TellGame(NPCMenu{.Npc = Keeper, .Function = 1, .Result = NPCMenu::Refused}); // the server says it once more
    Click(Part("BackBtn"));
    PlayUntil([&] { return GetSaid() == welcome; });
    EXPECT_EQ(Read(FirstOption), first);
    Click(Part("CloseBtn"));
    EXPECT_FALSE(IsMenuOpen());
    EXPECT_EQ(NPCManager::Instance().GetNPC(), 0u);
}

TEST_F(NPCFunUITest, OnlyThePlayerEndsTheTalk)
{
    OpenMenu(Keeper, MeadowPlaces::Keeper);
    PlayUntil([&] { return IsMenuOpen(); });
    // A script that hides the window does not end the talk. Once it is visible again the options
    // still work, and only Escape lets go of the NPC.
    LuaSystem::Instance().DoString("UIAPI.GetElement('NpcFunWin'):Visible(false)");
    PlayFor(200);
    EXPECT_FALSE(IsMenuOpen());
    LuaSystem::Instance().DoString("UIAPI.GetElement('NpcFunWin'):Visible(true)");
    Choose(1);
    EXPECT_EQ(Read(FirstOption), u"The cave");
    PressKey(VK_ESCAPE);
    EXPECT_EQ(NPCManager::Instance().GetNPC(), 0u);
}

TEST_F(NPCFunUITest, WhatIsPutInComesBack)
{
    OpenMenu(Jeweller, MeadowPlaces::Jeweller);
    PlayUntil([&] { return IsMenuOpen(); });
    EXPECT_EQ(NPCManager::Instance().GetShownItem(0)->GetId(), JadeRing);
    PressKey('B');
    PlayFor(60);
    const ThingPlace place = *Find(Fang);
    // The two points are taken once and used for every drag, so both windows have to stay where
    // they are.
    const UI::GUIPoint bag = Middle(*Interface.FindElementByID(FirstBagCell + place.Slot)),
                       menu = Middle(*Interface.FindElementByID(FirstThing + 2));
    const auto isIn = [&]
    {
        const Thing* placed = NPCManager::Instance().GetPlacedThing(2);
        // Each call also checks that the thing in the bag is locked exactly as long as it lies in
        // the menu.
        EXPECT_EQ(FindThing(place)->IsLocked(), placed != nullptr);
        return placed != nullptr;
    };
    Drag(bag, menu);
    EXPECT_TRUE(isIn());
    Drag(bag, menu);
    EXPECT_TRUE(isIn()) << "there is only one";
    Drag(menu, bag);
    EXPECT_FALSE(isIn());
    Drag(bag, menu);
    // The window is hidden directly, without its close button, and the thing must be released all
    // the same.
    Interface.FindElementByID(MenuWindow)->SetVisible(false);
    EXPECT_FALSE(isIn()) << "it goes back with the menu";

    OpenMenu(Jeweller, MeadowPlaces::Jeweller);
    PlayUntil([&] { return IsMenuOpen(); });
    Choose(0);
    EXPECT_EQ(GetSaid().substr(0, 12), u"Those are to");
    // Five fangs are the price, or three on a market day: of 12 there would be 7 or 9 left. The
    // slot has to hold more than the price, since it is read again after the payment.
    const uint32_t fangs = FindThing(place)->GetCount(),
                   price = World->Get<PracticeGuides>().IsOpen(PracticeActivity::MarketDay) ? 3 : 5;
    Drag(bag, menu);
    Choose(0);
    EXPECT_EQ(GetSaid().substr(0, 12), u"What a set o");
    PlayUntil([&] { return FindThing(place)->GetCount() == fangs - price; });
    EXPECT_FALSE(isIn());
}

// The script holds the choice back until the player has agreed.
TEST_F(NPCFunUITest, AScriptMayAskFirst)
{
    LuaSystem& scripts = LuaSystem::Instance();
    // The replacement for Set_MessageBox only notes its arguments, joined by blanks. The name
    // asked is not declared local, which makes it a global that the test can read.
    scripts.DoString("function Set_NpcFun_Text() NPCFUN.NeedMessage(true) NPCFUN.HaveMessage(true) end "
                     "function Set_MessageBox(...) asked = table.concat({...}, ' ') end");
    OpenMenu(Keeper, MeadowPlaces::Keeper);
    PlayUntil([&] { return IsMenuOpen(); });
    World->Get<PracticeFighters>().Hurt(GetHero().GetId(), 50);
    const uint32_t money = GetMoney();
    // Choose would wait for new words here, and a choice that is held back brings none.
    Click(*Interface.FindElementByID(FirstOption));
    PlayFor(200);
    EXPECT_EQ(scripts.GetGlobal<std::string>("asked"), "1 1 11") << "menu, depth and option";
    EXPECT_EQ(GetMoney(), money);
    // Plays the part of the player's consent: the flags are cleared, then the waiting choice is
    // sent. Only now may the 20 be taken.
    scripts.DoString("NPCFUN.NeedMessage(false) NPCFUN.HaveMessage(false) NPCFUN.NpcFun_SendMsg()");
    PlayUntil([&] { return GetMoney() == money - 20; });
}

TEST_F(NPCFunUITest, ScriptsThatLieChangeNothingElse)
{
    const char* const scripts[] = {
        "function Set_NpcFun_UI() error('no') end",
        "function Set_NpcFun_UI() UIAPI.GetElement('NpcFunWin'):Visible(true) "
        "UIAPI.GetElement('NpcFunWin'):Visible(false) end",
        "function Set_NpcFun_UI() NPCFUN.HaveMessage(true) NPCFUN.NeedMessage(true) NPCFUN.NpcFun_SendMsg() end",
        "function Set_NpcFun_UI() NPCFUN.SetUIValue(-1) NPCFUN.ShowItem(1e9, -1) NPCFUN.SetFlowThing('x') end",
        "function Set_NpcFun_UI() NPCFUN.StepBack() NPCFUN.StepBack() NPCFUN.StepBack() end",
        // It asks whether it may ask.
        "function Set_NpcFun_UI() NPCFUN.NeedMessage(true) NPCFUN.NpcFun_SendMsg() end "
        "function Set_MessageBox() NPCFUN.NpcFun_SendMsg() end",
    };
    const uint32_t money = GetMoney();
    for (const char* script : scripts)
    {
        LuaSystem::Instance().DoString(script);
        OpenMenu(Keeper, MeadowPlaces::Keeper);
        // A fixed time instead of a wait for the menu, because some of these scripts keep it from
        // opening.
        PlayFor(300);
        GetMessageBox().Close();
    }
    // The functions of the last scripts would otherwise still be in place. Loading the game's own
    // script again puts its versions back, so the menu can be checked in its usual form.
    LuaSystem::Instance().LoadScript(ClientConfig::Instance().GetLocalizationPath() + "Lua/People.lua");
    OpenMenu(Keeper, MeadowPlaces::Keeper);
    PlayUntil([&] { return IsMenuOpen(); });
    EXPECT_EQ(Read(FirstOption).substr(0, 7), u"Heal me");
    EXPECT_EQ(GetMoney(), money);
}
