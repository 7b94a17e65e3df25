/*
 * Checks what an officer can do with the guild's buildings, what he hears when he can't, and what
 * becomes of the potions that a wish takes. The tests set the state through records of levels,
 * resources and construction sites, then call the building manager. Results are compared as short
 * texts: a message number or ">" with the number of the record sent, the bag with "*" behind a
 * held stack, and the sites with their waiting list. Costs and limits come from a table the
 * fixture writes before it sets the configuration up.
 */
#include "tests/logic/guild/GuildsTest.h"
#include "tests/records/TellGame.h"

#include <functional>

namespace
{
// An index that is not given counts as 1, which is why Wood shows as 30.1 and SecondWood as 30.2.
constexpr BuildingId Hall{BuildingKind::Hall}, Store{BuildingKind::Storage}, Wood{BuildingKind::Wood},
    SecondWood{BuildingKind::Wood, 2}, None;

// The guild can have two woodcutters. Each of their levels takes a hall, a potion and 5 of everything.
class BuildingManagerTest : public GuildsTest
{
protected:
    BuildingManagerTest()
    {
        // LimitNum allows two of kind 30. The table ends at level 2, so a woodcutter of level 2
        // cannot grow, and 5 of each resource is exactly enough.
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Consortia.xml", R"(<Consortia><DefaultValue/>
            <BuildInfo><A ID="30" LimitNum="2"/></BuildInfo><BuildingImpact><A ID="30">
            <L Clevel="1" FatherID="1" FatherLevel="1" ConsumeItemID="8001" Wood="5" Ore="5" Crystal="5" Food="5"/>
            <L Clevel="2" FatherID="1" FatherLevel="1" ConsumeItemID="8001" Wood="5" Ore="5" Crystal="5" Food="5"/>
            </A></BuildingImpact></Consortia>)");
        Begin<ConsortiaConfig>().SetUp();
        // The bag starts without a potion, so the lack of one can be the last thing that speaks
        // against a wish.
        Fill(Bag, {MakeItem(Fang)});
    }

    static void TellLevels(const std::map<BuildingId, uint8_t>& levels)
    {
        BuildingLevels notice{.Guild = Own};
        for (const auto& [building, level] : levels)
        {
            notice.Entries.push_back({building, level});
        }
        TellGame(std::move(notice));
    }
    static void TellResources(uint32_t amount) { TellGame(ConsortiaResources{Own, {amount, amount, amount, amount}}); }
    // Fills the slots from the first on and leaves the rest not open. There must be no more open
    // sites than the notice has slots. Another guild can be named to see that its orders are
    // ignored.
    static ConstructionNotice MakeSites(const std::vector<BuildingId>& open, const std::vector<BuildingId>& waiting,
                                        uint32_t guild = Own)
    {
        ConstructionNotice notice{.Guild = guild};
        for (size_t i = 0; i < open.size(); ++i)
        {
            notice.Slots[i] = {.Building = open[i], .IsOpen = true};
        }
        for (const BuildingId& building : waiting)
        {
            notice.Waiting.push_back({.Building = building});
        }
        return notice;
    }
    static void TellSites(const std::vector<BuildingId>& open, const std::vector<BuildingId>& waiting)
    {
        TellGame(MakeSites(open, waiting));
    }
    // An officer who lacks nothing, with two woodcutters that could grow.
    void BelongToRichGuild()
    {
        Belong(Duty::ViceChairman);
        TellLevels({{Hall, 1}, {Wood, 1}});
        TellResources(100);
        TellSites({None}, {});
        // The sword parts the potions, so that they lie in slots 0, 2 and 3, and a wish for
        // several stacks has to step over it.
        Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), MakeItem(Potion, 5), MakeItem(Potion, 5)});
        // Drops what the preparations caused, so that a test sees its own wish alone.
        Forget();
    }

    // What he hears of a wish, while one thing after the other that speaks against it is mended.
    void ExpectInOrder(const std::function<void()>& wish,
                       const std::vector<std::pair<std::string, std::function<void()>>>& steps)
    {
        // Mended things stay mended, so the steps must stand in the order in which the manager
        // checks. If two checks changed places, the wrong number would come first. The last step
        // has nothing to mend: its wish goes through.
        for (const auto& [expected, mend] : steps)
        {
            EXPECT_EQ(Try(wish), expected);
            mend();
        }
    }

    static BuildingManager& GetBuildings() { return GetGuild().GetBuildingManager(); }
    // "30.1 - / 6.1": the sites, and what waits.
    static std::string ShowOrders()
    {
        // "x" is a site that is not open, "-" an open one or a waiting place with nothing in it.
        std::string text;
        const auto add = [&](const BuildingId& id)
        { text += id.Kind == BuildingKind::None ? "- " : Format("%u.%u ", uint8_t(id.Kind), id.Index); };
        for (const ConstructionSlot& site : GetBuildings().GetConstructionSlots())
        {
            site.IsOpen ? add(site.Building) : void(text += "x ");
        }
        text += "/ ";
        std::ranges::for_each(GetBuildings().GetWaitingList(), add);
        return text;
    }
};
}

TEST_F(BuildingManagerTest, OfAllThatSpeaksAgainstABuildingHeHearsTheFirst)
{
    // Resources of exactly 5 are enough. With one woodcutter standing and the second waiting, the
    // limit of two is reached and 116 comes. When a store waits instead, the free place in the
    // list is enough, although the one open site is busy.
    ExpectInOrder([] { GetBuildings().Build(BuildingKind::Wood); },
                  {{"117", [] { Belong(Duty::Member); }},
                   {"111", [] { Belong(Duty::ViceChairman); }},
                   {"112",
                    [] {
                        TellLevels({{Hall, 1}, {Wood, 1}});
                    }},
                   {"113", [] { TellResources(5); }},
                   {"114",
                    [] {
                        TellSites({Store}, {SecondWood, None});
                    }},
                   {"116",
                    [] {
                        TellSites({Store}, {Store, None});
                    }},
                   {"115",
                    [] {
                        Fill(Bag, {MakeItem(Fang), MakeItem(Potion, 3)});
                    }},
                   {">24630", [] {}}});
    // The wish needs one potion, but the whole stack of three is held.
    EXPECT_EQ(Show(), "f1 p3*");
}

TEST_F(BuildingManagerTest, OfAllThatSpeaksAgainstItsNextLevelHeHearsTheFirst)
{
    // The levels told for the hall do not name the woodcutter, yet its level 1 must remain, or the
    // wish would end in silence instead of 104. A woodcutter that is being built and one that
    // waits are both refused with 107.
    ExpectInOrder([] { GetBuildings().Upgrade(Wood); }, {{"",
                                                          [] {
                                                              TellLevels({{Wood, 2}});
                                                          }}, // there is none
                                                         {"101", [] { Belong(Duty::ViceChairman); }},
                                                         {"102",
                                                          [] {
                                                              TellLevels({{Wood, 1}});
                                                          }},
                                                         {"103",
                                                          [] {
                                                              TellLevels({{Hall, 1}});
                                                          }},
                                                         {"104", [] { TellResources(5); }},
                                                         {"105", [] { TellSites({Wood}, {None}); }},
                                                         {"107", [] { TellSites({None}, {Wood}); }},
                                                         {"107", [] { TellSites({None}, {}); }},
                                                         {"106",
                                                          [] {
                                                              Fill(Bag, {MakeItem(Fang), MakeItem(Potion, 3)});
                                                          }},
                                                         {">24629", [] {}}});
    EXPECT_EQ(Show(), "f1 p3*");
}

// Whatever becomes of the wish, the thing is his again.
TEST_F(BuildingManagerTest, WhatAWishTakesIsHeldUntilItIsOver)
{
    constexpr auto given = ConsortiaResult(199);
    const struct
    {
        std::function<void()> Act, Answer;
    } wishes[] = {
        {[] { GetBuildings().Build(BuildingKind::Wood); }, [] { TellGame(BuildOrder{.Slot = 0, .Given = given}); }},
        {[] { GetBuildings().Upgrade(Wood); }, [] { TellGame(UpgradeOrder{.Slot = 0, .Given = given}); }},
        {[] { GetBuildings().UseSpeedItems(Potion, 1); }, [] { TellGame(HurryOrder{.Given = given}); }},
        {[] { GetBuildings().UseQueueItems(Potion, 1); }, [] { TellGame(SiteOrder{.Given = given}); }}};
    for (const auto& [act, answer] : wishes)
    {
        // Three ways for a wish to end: the server answers, the answer comes after he has left the
        // guild, or no answer comes and ten seconds pass before the next slow tick.
        const std::function<void()> ends[] = {answer,
                                              [&]
                                              {
                                                  Belong(Duty::None);
                                                  answer();
                                              },
                                              [this]
                                              {
                                                  Clock::Advance(10'000);
                                                  Things.SlowTick();
                                              }};
        for (const std::function<void()>& end : ends)
        {
            // Starts each round afresh, because the end before may have left him without a guild.
            BelongToRichGuild();
            act();
            EXPECT_EQ(Show(), "p5* s p5 p5");
            end();
            EXPECT_EQ(Show(), "p5 s p5 p5");
        }
    }
}

TEST_F(BuildingManagerTest, ThingsComeFromAsManyStacksAsItTakes)
{
    BelongToRichGuild();
    // Three stacks of 5 make 15, so 16 are too many and nothing may be held for them.
    EXPECT_EQ(Try([] { GetBuildings().UseSpeedItems(Potion, 16); }), "122");
    // 7 is taken as 5 from slot 0 and 2 from slot 2, which makes two records. They differ in the
    // slot and the count alone.
    GetBuildings().UseSpeedItems(Potion, 7);
    const Fields first = {24631, 89, 2, 0, 0, 245, 1, 0, 0, 65, 31, 0, 0, 5, 0, 0, 0, 0, 0, 0, 0};
    Fields second = first;
    second[11] = 2; // the slot
    second[13] = 2; // so many of them
    EXPECT_EQ(TakeWishes(), (std::vector{first, second}));
    EXPECT_EQ(Show(), "p5* s p5* p5");
    // One stack is still free, with 5 in it; the held ones do not count, so 6 are too many.
    EXPECT_EQ(Try([] { GetBuildings().UseQueueItems(Potion, 6); }), "142");
    // With both sites open there is nothing left to open, and this is told although a potion is
    // free.
    TellSites({None, None}, {});
    EXPECT_EQ(Try([] { GetBuildings().UseQueueItems(Potion, 1); }), "143");
}

TEST_F(BuildingManagerTest, OrdersAreThoseOfTheLastNotice)
{
    TellSites({Wood}, {SecondWood, None}); // before he hears which guild is his
    Belong(Duty::ViceChairman);
    EXPECT_EQ(ShowOrders(), "30.1 x / 30.2 - ");
    TellSites({None, Store}, {Wood});
    EXPECT_EQ(ShowOrders(), "- 6.1 / 30.1 - ");
    // This notice opens just the first site. The second keeps its store from the notice before,
    // while the waiting list is replaced and becomes empty.
    TellSites({Wood}, {});
    EXPECT_EQ(ShowOrders(), "30.1 6.1 / - - ");
    TellGame(MakeSites({None, None}, {Store, Store}, Owls));
    EXPECT_EQ(ShowOrders(), "30.1 6.1 / - - ");
    // The second woodcutter is no longer among the orders, so nothing is sent; the store still is.
    EXPECT_EQ(Try([] { GetBuildings().CancelOrder(SecondWood); }), "");
    EXPECT_EQ(Try([] { GetBuildings().CancelOrder(Store); }), ">24632");
    // Without a guild the sites count as not open and the list has no places at all.
    Belong(Duty::None);
    EXPECT_EQ(ShowOrders(), "x x / ");
}

TEST_F(BuildingManagerTest, OnlyShrinesHaveAnOwner)
{
    constexpr BuildingId shrine{BuildingKind::FirstShrine, 1};
    Belong(Duty::Chairman);
    TellLevels({{Hall, 1}, {shrine, 1}});
    for (const BuildingId& building : {Hall, shrine})
    {
        // The hall gets the same notice as the shrine, to show that the kind of building decides
        // and not the record.
        TellGame(
            ShrineOwnerChange{.Shrine = building, .Owner = GetMainPlayer().GetRoleId(), .Given = ConsortiaResult(1)});
        const bool isShrine = building == shrine;
        EXPECT_EQ(GetBuildings().IsOwner(building), isShrine);
        EXPECT_EQ(Try([&] { GetBuildings().RequestCandidates(building); }), isShrine ? ">24635" : "");
    }
}

TEST_F(BuildingManagerTest, ANoticeThatIsCutShortLacksNoMoreThanOrders)
{
    // Below 108 bytes the sites are not complete and nothing is taken over. From 108 on they
    // count, and an order of 8 bytes is read once 116 are there. The second order is complete in
    // the whole notice alone.
    constexpr size_t firstOrder = 108, secondOrder = 116;
    Belong(Duty::ViceChairman);
    const std::vector<std::byte> whole = WriteRecord(MakeSites({Wood, Store}, {SecondWood, None}));
    for (size_t size = NetMessage::HeaderSize; size < whole.size(); ++size)
    {
        // The bytes are cut but the header stays as it was written, so the reader has to go by
        // what arrived. Sizes grow from round to round, so orders that show up too early are
        // caught at the first size that brings them.
        Send(std::vector(whole.begin(), whole.begin() + ptrdiff_t(size)));
        ASSERT_EQ(ShowOrders(), size < firstOrder    ? "x x / "
                                : size < secondOrder ? "30.1 6.1 / "
                                                     : "30.1 6.1 / 30.2 ")
            << size;
    }
    Send(whole);
    EXPECT_EQ(ShowOrders(), "30.1 6.1 / 30.2 - ");
}
