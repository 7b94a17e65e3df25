#include "tests/logic/guild/GuildsTest.h"

#include <functional>

namespace
{
constexpr BuildingId Hall{BuildingKind::Hall}, Store{BuildingKind::Storage}, Wood{BuildingKind::Wood},
    SecondWood{BuildingKind::Wood, 2}, None;

// The guild can have two woodcutters. Each of their levels takes a hall, a potion and 5 of everything.
class BuildingManagerTest : public GuildsTest
{
protected:
    BuildingManagerTest()
    {
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Consortia.xml", R"(<Consortia><DefaultValue/>
            <BuildInfo><A ID="30" LimitNum="2"/></BuildInfo><BuildingImpact><A ID="30">
            <L Clevel="1" FatherID="1" FatherLevel="1" ConsumeItemID="8001" Wood="5" Ore="5" Crystal="5" Food="5"/>
            <L Clevel="2" FatherID="1" FatherLevel="1" ConsumeItemID="8001" Wood="5" Ore="5" Crystal="5" Food="5"/>
            </A></BuildingImpact></Consortia>)");
        Begin<ConsortiaConfig>().SetUp();
        Fill(Bag, {MakeItem(Fang)});
    }

    static void TellLevels(const std::map<BuildingId, uint8_t>& levels)
    {
        PracticeRecord record(24610);
        record.At(4).Write(Own);
        record.At(8).Write(uint32_t(levels.size()));
        ByteWriter& entries = record.At(13);
        for (const auto& [building, level] : levels)
        {
            Write(entries, building);
            entries.Write(level);
        }
        Send(record.Finish());
    }
    static void TellResources(uint32_t amount)
    {
        PracticeRecord record(24638);
        record.At(4).Write(Own);
        for (size_t i = 0; i < 4; ++i)
        {
            record.At(8 + 4 * i).Write(amount);
        }
        Send(record.Finish());
    }
    static std::vector<std::byte> MakeSites(const std::vector<BuildingId>& open, const std::vector<BuildingId>& waiting,
                                            uint32_t guild = Own)
    {
        PracticeRecord record(24609);
        record.At(4).Write(guild);
        record.At(9).Write(uint8_t((1 << open.size()) - 1));
        record.At(10).Write(uint8_t(waiting.size()));
        for (size_t i = 0; i < open.size(); ++i)
        {
            Write(record.At(44 + 8 * i), open[i]);
        }
        for (size_t i = 0; i < waiting.size(); ++i)
        {
            Write(record.At(108 + 8 * i), waiting[i]);
        }
        record.At(108 + 8 * waiting.size());
        return Take(record);
    }
    static void TellSites(const std::vector<BuildingId>& open, const std::vector<BuildingId>& waiting)
    {
        Send(MakeSites(open, waiting));
    }
    static void Write(ByteWriter& writer, const BuildingId& building)
    {
        writer.Write(building.Kind);
        writer.Write(building.Index);
    }
    // An officer who lacks nothing, with two woodcutters that could grow.
    void BelongToRichGuild()
    {
        Belong(Duty::ViceChairman);
        TellLevels({{Hall, 1}, {Wood, 1}});
        TellResources(100);
        TellSites({None}, {});
        Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), MakeItem(Potion, 5), MakeItem(Potion, 5)});
        Forget();
    }

    // What he hears of a wish, while one thing after the other that speaks against it is mended.
    void ExpectInOrder(const std::function<void()>& wish,
                       const std::vector<std::pair<std::string, std::function<void()>>>& steps)
    {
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
    EXPECT_EQ(Show(), "f1 p3*");
}

TEST_F(BuildingManagerTest, OfAllThatSpeaksAgainstItsNextLevelHeHearsTheFirst)
{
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
    const struct
    {
        std::function<void()> Act;
        uint16_t Answer;
        size_t Slot, Result;
    } wishes[] = {{[] { GetBuildings().Build(BuildingKind::Wood); }, 24630, 14, 16},
                  {[] { GetBuildings().Upgrade(Wood); }, 24629, 14, 16},
                  {[] { GetBuildings().UseSpeedItems(Potion, 1); }, 24631, 14, 17},
                  {[] { GetBuildings().UseQueueItems(Potion, 1); }, 24633, 22, 25}};
    for (const auto& wish : wishes)
    {
        SCOPED_TRACE(wish.Answer);
        const auto answer = [&]
        {
            PracticeRecord record(wish.Answer);
            record.At(wish.Slot).Write(int16_t(0));
            record.At(wish.Result).Write(uint8_t(199));
            Send(record.Finish());
        };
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
            BelongToRichGuild();
            wish.Act();
            EXPECT_EQ(Show(), "p5* s p5 p5");
            end();
            EXPECT_EQ(Show(), "p5 s p5 p5");
        }
    }
}

TEST_F(BuildingManagerTest, ThingsComeFromAsManyStacksAsItTakes)
{
    BelongToRichGuild();
    EXPECT_EQ(Try([] { GetBuildings().UseSpeedItems(Potion, 16); }), "122");
    GetBuildings().UseSpeedItems(Potion, 7);
    const Fields first = {24631, 89, 2, 0, 0, 245, 1, 0, 0, 65, 31, 0, 0, 5, 0, 0, 0, 0, 0, 0, 0};
    Fields second = first;
    second[11] = 2; // the slot
    second[13] = 2; // so many of them
    EXPECT_EQ(TakeWishes(), (std::vector{first, second}));
    EXPECT_EQ(Show(), "p5* s p5* p5");
    EXPECT_EQ(Try([] { GetBuildings().UseQueueItems(Potion, 6); }), "142");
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
    TellSites({Wood}, {});
    EXPECT_EQ(ShowOrders(), "30.1 6.1 / - - ");
    Send(MakeSites({None, None}, {Store, Store}, Owls));
    EXPECT_EQ(ShowOrders(), "30.1 6.1 / - - ");
    EXPECT_EQ(Try([] { GetBuildings().CancelOrder(SecondWood); }), "");
    EXPECT_EQ(Try([] { GetBuildings().CancelOrder(Store); }), ">24632");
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
        PracticeRecord owner(24616);
        Write(owner.At(12), building);
        owner.At(16).Write(GetMainPlayer().GetRoleId());
        owner.At(20).Write(uint8_t(1));
        Send(owner.Finish());
        const bool isShrine = building == shrine;
        EXPECT_EQ(GetBuildings().IsOwner(building), isShrine);
        EXPECT_EQ(Try([&] { GetBuildings().RequestCandidates(building); }), isShrine ? ">24635" : "");
    }
}

TEST_F(BuildingManagerTest, ANoticeThatIsCutShortLacksNoMoreThanOrders)
{
    constexpr size_t firstOrder = 108, secondOrder = 116;
    Belong(Duty::ViceChairman);
    const std::vector<std::byte> whole = MakeSites({Wood, Store}, {SecondWood, None});
    for (size_t size = NetMessage::HeaderSize; size < whole.size(); ++size)
    {
        Send(std::vector(whole.begin(), whole.begin() + ptrdiff_t(size)));
        ASSERT_EQ(ShowOrders(), size < firstOrder    ? "x x / "
                                : size < secondOrder ? "30.1 6.1 / "
                                                     : "30.1 6.1 / 30.2 ")
            << size;
    }
    Send(whole);
    EXPECT_EQ(ShowOrders(), "30.1 6.1 / 30.2 - ");
}
