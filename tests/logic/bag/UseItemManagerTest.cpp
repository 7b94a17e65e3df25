/*
 * Checks when an item may be used, what the player is told if it may not, and what follows the
 * server's answer. UseItem reports the first obstacle that it meets; without one, it sends a
 * request and holds the item, or runs the item's script here. The fixture writes the rules for
 * statuses and maps before it sets up the managers, and listens for used items. The tests play the
 * answers with TellGame and move the clock to see cool-downs end.
 */
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/BehaviorMutexRegistry.h"
#include "logic/bag/UseItemManager.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/skill/StatusLogicManager.h"
#include "logic/world/map/MapManager.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

#include <functional>

using enum ItemUse;

namespace
{
class UseItemManagerTest : public ThingsTest, protected IUseItemEvent
{
protected:
    // An item's own cool-down has the item's number plus OwnCoolDown as its id, apart from shared
    // ones such as 1 and 2.
    static constexpr uint32_t PeacefulMap = 7, OwnCoolDown = 100'000;

    UseItemManagerTest()
    {
        const std::string settings = ClientConfig::Instance().GetSysSettingsPath();
        Folder.Write(settings + "Status.xml", R"(<StatusConfig><Statuses>
            <Status ID="5"><OverlapEffect StatusKind="32"/></Status></Statuses></StatusConfig>)");
        Folder.Write(settings + "PKSysCfg.xml", "<PKSys><PK PK='0' MapID='7'/></PKSys>");
        Uses.SetUp();
        Rules.SetUp();
        Statuses.SetUp();
        Uses.AddListener(this);
    }

    void OnItemUsed(uint32_t thing) override { Used.push_back(thing); }

    UseItemManager& Uses = Begin<UseItemManager>();
    PKSysLogic& Rules = Begin<PKSysLogic>();
    StatusLogicManager& Statuses = Begin<StatusLogicManager>();
    std::vector<uint32_t> Used;
};
}

// Everything speaks against the use at first, and one thing after the other is mended.
TEST_F(UseItemManagerTest, OfAllThatSpeaksAgainstItThePlayerHearsTheFirst)
{
    constexpr uint16_t mist = 5;
    const BehaviorMutexKey follow;
    BehaviorMutexList& activities = BehaviorMutexRegistry::Instance().GetList(GuardedAction::UseItem);
    // While the key is in this list, the use is impossible without a word. The list belongs to the
    // registry, so the key has to come out again; EXPECT does not stop the loop, so the step that
    // removes it is reached.
    activities.Add(follow);
    // After this call the rule for map 7 is in force, until a later one with 8 ends it.
    MapManager::Instance().LeaveMap(PeacefulMap);
    Fill(Bag, {MakeItem(Charm)});
    Things.SetThingState({Bag, 0}, ThingLockState::Forge);
    // Wrong in four ways: the charm wants level 5, job 1, race 2 and sex 1, which the looks below
    // put right one by one.
    Hero.SetRole({.Name = u"Hero", .Level = 4, .Look = {.Sex = 2, .Race = 1, .Job = 2}});
    Hero.GetStatusManager().AddStatus({mist, 1, -1});
    const auto set = [&](ObjectProperty number, uint32_t value) { return [=, this] { Hero.Set(number, value); }; };
    // The inner closure copies the look, since the temporary behind the reference is gone when a
    // step runs.
    const auto setLook = [&](const RoleLook& look)
    { return [=, this] { Hero.SetRole({.Name = u"Hero", .Level = 5, .Look = look}); }; };
    // Starts the cool-down while the table is being built and returns what ends it, so all three
    // run before the first use.
    const auto endCoolDown = [&](uint32_t id)
    {
        CoolDowns.Start(id, 1);
        return [=, this] { CoolDowns.Start(id, 0); };
    };
    // With 0 he is dead; 99 ends that, but is still short of the 100 that the charm asks for
    // later.
    for (ObjectProperty number : {ObjectProperty::HP, ObjectProperty::MP})
    {
        Hero.Set(number, 0);
    }

    // The rows stand in the order of the checks. Each mends its own obstacle alone, so the next
    // answer shows which check follows.
    const struct
    {
        ItemUse Expected;
        std::string Text;
        std::function<void()> Mend;
    } steps[] = {
        {Dead, "ItemUseErrorMsg_3", set(ObjectProperty::HP, 99)},
        {Impossible, "",
         [&] {
             Things.SetThingState({Bag, 0}, ThingLockState::Free);
         }},
        {CoolsDown, "ItemUseErrorMsg_2", endCoolDown(1)},
        {CoolsDown, "ItemUseErrorMsg_2", endCoolDown(2)},
        {CoolsDown, "ItemUseErrorMsg_2", endCoolDown(Charm + OwnCoolDown)},
        {LevelTooLow, "ItemUseErrorMsg_4", setLook({.Sex = 2, .Race = 1, .Job = 2})},
        {WrongClass, "ItemUseErrorMsg_5", setLook({.Sex = 2, .Race = 1, .Job = 1})},
        {WrongRace, "ItemUseErrorMsg_6", setLook({.Sex = 2, .Race = 2, .Job = 1})},
        {WrongSex, "ItemUseErrorMsg_7", setLook({.Sex = 1, .Race = 2, .Job = 1})},
        {NeedsFullHP, "ItemUseErrorMsg_8", set(ObjectProperty::HP, 100)},
        {NeedsFullMP, "ItemUseErrorMsg_9", set(ObjectProperty::MP, 100)},
        {Impossible, "", [&] { activities.Remove(follow); }},
        {Vetoed, "ItemUseErrorMsg_Map", [] { MapManager::Instance().LeaveMap(PeacefulMap + 1); }},
        {Vetoed, "ItemUseErrorMsg_Status", [&] { Hero.GetStatusManager().RemoveStatus(mist); }},
        {Sent, "", [] {}},
    };
    for (const auto& [expected, text, mend] : steps)
    {
        EXPECT_EQ(Uses.UseItem({Bag, 0}), expected) << text;
        EXPECT_EQ(TakeTold(), text);
        EXPECT_EQ(Server.TakeSent().size(), size_t(expected == Sent)) << text;
        mend();
    }
}

TEST_F(UseItemManagerTest, WhatAnItemGivesMustBeMissing)
{
    const std::tuple<uint32_t, ObjectProperty, ItemUse> cases[] = {{Potion, ObjectProperty::HP, HPIsFull},
                                                                   {8002, ObjectProperty::MP, MPIsFull},
                                                                   {8003, ObjectProperty::SP, SPIsFull}};
    for (const auto& [item, number, refusal] : cases)
    {
        Fill(Bag, {MakeItem(item)});
        EXPECT_EQ(Uses.UseItem({Bag, 0}), refusal);
        // The refusal's own value is the number of its text.
        EXPECT_EQ(TakeTold(), Format("ItemUseErrorMsg_%u", uint8_t(refusal)));
        Hero.Set(number, 99);
        EXPECT_EQ(Uses.UseItem({Bag, 0}), Sent);
    }
}

TEST_F(UseItemManagerTest, AnItemIsHeldUntilItIsUsedAndThenCoolsDown)
{
    Hero.Set(ObjectProperty::HP, 1);
    Fill(Bag, {{}, MakeItem(Potion, 5)});
    EXPECT_EQ(Uses.UseItem({Bag, 1}), Sent);
    EXPECT_EQ(Server.TakeSent(), Write(UseRequest{{Bag, 1}}));
    EXPECT_EQ(Uses.UseItem({Bag, 1}), Impossible);
    TellGame(ItemUseAnswer{false, {Bag, 1}}); // says nothing
    EXPECT_EQ(Show(), "- p5*");
    // True stands for a refusal: the item is free again and no cool-down has begun.
    TellGame(ItemUseAnswer{true, {Bag, 1}});
    EXPECT_EQ(Show(), "- p5");
    EXPECT_EQ(UseItemManager::GetCoolDownFraction(Potion), 0);

    Uses.UseItem({Bag, 1});
    // This ends the hold, tells the listener and starts the cool-downs, but leaves the count at 5.
    TellGame(ItemUsed{{Bag, 1}, Potion});
    EXPECT_EQ(Show(), "- p5");
    EXPECT_EQ(Used, std::vector{Potion});
    EXPECT_EQ(UseItemManager::GetCoolDownFraction(Potion), 1);
    EXPECT_EQ(Uses.UseItem({Bag, 1}), CoolsDown);
    Clock::Advance(5000); // its own is over, and not the one that it shares
    // The shared one lasts 20'000 ms, so 15'000 are left, which is 0.75.
    EXPECT_EQ(UseItemManager::GetCoolDownFraction(Potion), 0.75f);
    Clock::Advance(14'999);
    EXPECT_EQ(Uses.UseItem({Bag, 1}), CoolsDown);
    Clock::Advance(1);
    EXPECT_EQ(UseItemManager::GetCoolDownFraction(Potion), 0);
    EXPECT_EQ(Uses.UseItem({Bag, 1}), Sent);
}

TEST_F(UseItemManagerTest, ItsTypeSaysWhatAnItemDoes)
{
    // The item's script gets container and slot: slot 1 of container 1 gives 1 * 100 + 1 = 101.
    LuaSystem::Instance().DoString("function Read(container, slot) Place = container * 100 + slot end");
    Fill(Bag, {{}, MakeItem(8010), MakeItem(8012), MakeItem(8013), MakeItem(Fang), MakePiece(Sword)});
    EXPECT_EQ(Uses.UseItem({Bag, 1}), Sent); // a script
    EXPECT_EQ(LuaSystem::Instance().GetGlobal<int32_t>("Place"), 101);
    EXPECT_EQ(Uses.UseItem({Bag, 2}), Impossible); // a script without a name
    EXPECT_EQ(Uses.UseItem({Bag, 3}), Impossible); // nothing that there is
    EXPECT_EQ(Uses.UseItem({Bag, 4}), NotUsable);
    EXPECT_EQ(Uses.UseItem({Bag, 5}), Impossible);
    EXPECT_EQ(Uses.UseItem({Bag, 0}), Impossible);
    // Of the five refusals, the one for the fang has a text; the impossible ones are silent.
    EXPECT_EQ(TakeTold(), "ItemUseErrorMsg_1");
    // The script counts as sent too, though the server gets nothing and the item is not held.
    EXPECT_EQ(Server.TakeSent(), Write());
    EXPECT_EQ(Show(), "- 1 1 1 f1 s");
}
