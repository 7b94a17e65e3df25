#include "core/script/LuaSystem.h"
#include "logic/quest/CQuestInfoTips.h"
#include "logic/quest/QstManager.h"
#include "logic/thing/ThingInfo.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/status/StatusConfig.h"
#include "tests/logic/thing/ThingsTest.h"

#include <random>

namespace
{
constexpr uint8_t Acceptable = 1, Completable = 3, InProgress = 4;

// A hero of level 5 with Han, who has all quests. Number 1 is for three wolves, 2 for a word with Han; 3 is for teams,
// 4 for heroes without status 6 and of level 6, and 5 is for good. Those from 10 on have one target more than the one
// before, and 14 begins anew.
class QstManagerTest : public ThingsTest, protected IQuestEvent
{
protected:
    std::string MakeTables()
    {
        const std::string folder = ClientConfig::Instance().GetLocalizationPath();
        const auto write = [&](const char* name, const std::string& rows)
        { Folder.Write(folder + name, "<T>" + rows + "</T>"); };
        std::string quests = "<A ID='3' TeamLimit='0'/><A ID='4' AccStatusID='6' CompQuestNeedPlayerLv='6'/>"
                             "<A ID='5' CannotBeGivenUp='1'/>";
        for (const uint32_t id : {1u, 2u})
        {
            quests += Format("<A ID='%u' Giver='Han' Responder='Han' RewardID='7'/>", id);
        }
        for (uint32_t id = 10; id < 40; ++id)
        {
            quests += Format("<A ID='%u'/>", id);
        }
        write("Settings/Sys/Quest/Quest.xml", quests);
        write("Settings/Sys/Quest/QuestTarget.xml",
              "<A ID='10' QuestTargetType='1' TargetCount='3'/>"
              "<A ID='20' QuestTargetType='2' TargetObjectName='Han' TargetCount='1'/>");
        write("Settings/Sys/Quest/QuestReward.xml",
              "<A ID='7' Money='10203' BindMoney='5' ConstantThing='1,0,2' VariableThing='2,1'/>");
        write("Settings/Sys/Thing/ThingInfo.xml",
              "<Item><A ID='1' ThingID='8001'/></Item><Equipment><A ID='2' ThingID='20001'/></Equipment>");
        write("Text/QuestLocale.xml",
              "<Type><A Type='1' String='Hunt'/></Type><Target><A TargetID='10' String='wolves'/>"
              "</Target><Quest><A ID='1' Level='2' Type='1' Title='Three'/></Quest>");
        write("Settings/Sys/Status.xml", "<Statuses><Status ID='6'><OverlapEffect/></Status></Statuses>");
        Begin<StatusConfig>();
        Begin<CQuestConifg>();
        return folder;
    }

    QstManagerTest()
    {
        Quests.SetUp();
        Quests.AddListener(this);
        BringNPC(Han);
    }
    ~QstManagerTest() override
    {
        QstManager::Destroy();
        CQuestConifg::Destroy();
        GameObjectInfoRegistry::Destroy();
        Hero.GetStatusManager().ClearAllStatus();
        StatusConfig::Destroy();
        LuaSystem::Destroy();
    }

    // Records whose fields have four bytes each, but for the last ones.
    static void TellWords(uint16_t identifier, std::initializer_list<uint32_t> words, const Fields& rest = {})
    {
        PracticeRecord record(identifier);
        ByteWriter& fields = record.At(NetMessage::HeaderSize);
        std::ranges::for_each(words, [&](uint32_t word) { fields.Write(word); });
        std::ranges::for_each(rest, [&](int byte) { fields.Write(uint8_t(byte)); });
        Send(record.Finish());
    }
    static void TellState(uint32_t quest, uint8_t state, uint8_t order = 0)
    {
        TellWords(23907, {Han, Han, quest}, {state, order, 0, 0, 0});
    }
    static void TellTargets(uint32_t quest, std::initializer_list<uint32_t> targets)
    {
        std::vector<uint32_t> words = {quest};
        words.insert(words.end(), targets);
        words.resize(5);
        TellWords(23911, {words[0], words[1], words[2], words[3], words[4]});
    }

    // "1:4 0/3 ?" is a quest in progress, without a wolf so far, and a mark over Han's head.
    std::string ShowQuests() const
    {
        std::string text;
        for (const QuestEntry& entry : Quests.GetQuests())
        {
            text += Format("%u:%u ", entry.Quest->ID, uint32_t(entry.State));
            for (const QuestEntry::Target& target : entry.Targets)
            {
                text += target.Config ? Format("%u/%d ", target.Count, target.Config->TargetCount) : "";
            }
        }
        constexpr const char* marks[] = {"", "!", "", "?", "…"};
        return text + marks[size_t(Quests.GetNPCQuestMark(Han))];
    }

    void OnQuestOffered(uint32_t, uint32_t quest) override { Heard += Format("offer%u ", quest); }
    void OnQuestOfferedByItem(const ThingPlace&, uint32_t quest) override { Heard += Format("item%u ", quest); }
    void OnQuestTalkTarget(uint32_t, uint32_t quest) override { Heard += Format("talk%u ", quest); }
    void OnQuestStateChanged(uint32_t quest, QuestState before) override
    {
        Heard += Format("%u<%u ", quest, uint32_t(before));
        ASSERT_TRUE(Quests.FindQuest(quest));
    }
    void OnQuestTargetChanged(uint32_t quest, size_t target) override { Heard += Format("%u.%u ", quest, target); }
    void OnQuestListUpdated() override { Heard += "updated "; }
    void OnQuestListLoaded() override { Heard += "loaded "; }
    void OnQuestRequestFailed(uint8_t reason, uint32_t) override { Heard += Format("no%u ", reason); }
    void OnQuestSubmitted(uint32_t quest, uint32_t choice) override { Heard += Format("done%u,%u ", quest, choice); }
    std::string TakeHeard() { return std::exchange(Heard, {}); }

    const std::string Tables = MakeTables();
    GameObjectInfoRegistry& Types = Begin<GameObjectInfoRegistry>();
    QstManager& Quests = Begin<QstManager>();
    std::string Heard;
};
}

TEST_F(QstManagerTest, AQuestGoesFromItsOfferToTheReward)
{
    const struct
    {
        const char* What;
        uint16_t Record;
        std::initializer_list<uint32_t> Words;
        Fields Rest;
        const char *Heard, *Shown;
    } steps[] = {
        {"offer", 23903, {Han, 1, 10, 0, 0, 0}, {0, 0}, "offer1 ", "1:1 0/3 !"},
        {"accepted", 23904, {0, Han, 1, 5}, {0, 0, 0, 0}, "1<1 ", "1:4 0/3 …"},
        {"accepted, again", 23904, {0, Han, 1, 5}, {0, 0, 0, 0}, "", "1:4 0/3 …"},
        {"a wolf", 23906, {1}, {0, 0, 0, 0, 0, 0, 1}, "1.0 ", "1:4 1/3 …"},
        {"the same wolf", 23906, {1}, {0, 0, 0, 0, 0, 0, 1}, "", "1:4 1/3 …"},
        {"no such target", 23906, {1}, {4, 0, 0, 0, 0, 0, 1}, "", "1:4 1/3 …"},
        {"all of them", 23907, {Han, Han, 1}, {Completable, 5, 0, 0, 0}, "1<4 ", "1:3 3/3 ?"},
        {"accepted, at last", 23904, {0, Han, 1, 5}, {0, 0, 0, 0}, "", "1:3 3/3 ?"},
        {"one was none", 23906, {1}, {0, 0, 0, 0, 0, 0, 2}, "1.0 ", "1:3 2/3 ?"},
        {"so it goes on", 23907, {Han, Han, 1}, {InProgress, 5, 0, 0, 0}, "1<3 ", "1:4 2/3 …"},
        {"all of them", 23907, {Han, Han, 1}, {Completable, 5, 0, 0, 0}, "1<4 ", "1:3 3/3 ?"},
        {"the next one", 23907, {Han, Han, 2}, {Acceptable, 5, 0, 0, 0}, "2<0 ", "1:3 3/3 2:1 ?"},
        {"handed in", 23905, {0, 1, 1}, {}, "done1,1 1<3 ", "2:1 !"},
        {"handed in, again", 23905, {0, 1, 1}, {}, "", "2:1 !"},
        {"accepted", 23904, {0, Han, 2, 5}, {0, 0, 0, 0}, "2<1 ", "2:4 …"},
        {"a word", 23906, {2}, {0, 0, 0, 0, 0, 1, 1}, "2.0 ", "2:4 …"},
        {"its targets, only now", 23911, {2, 20, 0, 0, 99}, {}, "2.0 2.3 ", "2:4 1/1 …"},
        {"a talk", 23912, {Han, 2}, {}, "talk2 ", "2:4 1/1 …"},
        {"failed", 23907, {Han, Han, 2}, {Acceptable, 5, 0, 0, 0}, "2<4 ", "2:1 0/1 !"},
        {"given up, before", 23908, {Han, 2}, {}, "", "2:1 0/1 !"},
        {"handed in, before", 23905, {0, 2, 1}, {}, "", "2:1 0/1 !"},
        {"accepted anew", 23904, {0, Han, 2, 5}, {0, 0, 0, 0}, "2<1 ", "2:4 0/1 …"},
        {"given up", 23908, {Han, 2}, {}, "2<4 ", ""},
        {"given up, again", 23908, {Han, 2}, {}, "", ""},
        {"unknown", 23904, {0, Han, 99, 5}, {0, 0, 0, 0}, "", ""},
    };
    for (const auto& step : steps)
    {
        TellWords(step.Record, step.Words, step.Rest);
        EXPECT_EQ(TakeHeard(), step.Heard) << step.What;
        EXPECT_EQ(ShowQuests(), step.Shown) << step.What;
    }
}

TEST_F(QstManagerTest, ListsBringWhatHeHasAndWhatHeCanHave)
{
    const auto describe = [](Fields& record, uint8_t quest, uint8_t state, uint8_t target)
    {
        for (const int byte : {int(quest), 0, 0, 0, int(state), 9, 0, 0, 0, int(target), 0, 0, 0, 0, 2})
        {
            record.push_back(byte);
        }
        record.resize(record.size() + 18);
    };
    Fields list = {3};
    describe(list, 1, InProgress, 10);
    describe(list, 99, InProgress, 0);
    describe(list, 2, Acceptable, 20);
    Tell(23900, list);
    EXPECT_EQ(TakeHeard(), "loaded ");
    EXPECT_EQ(ShowQuests(), "1:4 2/3 2:1 2/1 !");

    Fields news = {2, 1};
    describe(news, 2, Acceptable, 20);
    describe(news, 5, Acceptable, 0);
    Tell(23909, news);
    EXPECT_EQ(TakeHeard(), "5<0 updated ") << "an open offer of the second one goes on";
    Tell(23909, {0, 1});
    EXPECT_EQ(ShowQuests(), "1:4 2/3 …");
}

TEST_F(QstManagerTest, WhatCannotBeIsRefusedAndAllElseIsSent)
{
    using Wishes = std::vector<Fields>;
    for (const uint32_t quest : {1u, 3u, 4u})
    {
        TellState(quest, Acceptable);
    }
    TellState(5, InProgress);
    TellState(2, Completable);
    TakeHeard();

    Hero.GetStatusManager().AddStatus({.Status = 6, .Level = 1, .Seconds = 9});
    EXPECT_FALSE(Quests.AcceptQuest(Han, 9) || Quests.AcceptQuest(Han, 5) || Quests.AcceptQuest(Han, 3) ||
                 Quests.AcceptQuest(Han, 4));
    EXPECT_FALSE(Quests.CompleteQuest(Han, 9, 0) || Quests.CompleteQuest(Han, 5, 0));
    EXPECT_FALSE(Quests.GiveUpQuest(9) || Quests.GiveUpQuest(5));
    EXPECT_EQ(TakeHeard(), "no2 no4 no5 no6 no42 no45 no22 no23 ");
    EXPECT_EQ(TakeWishes(), Wishes());

    EXPECT_TRUE(Quests.AcceptQuest(Han, 1) && Quests.CompleteQuest(Han, 2, 3) && Quests.GiveUpQuest(2));
    Quests.RequestQuestList();
    EXPECT_EQ(TakeWishes(), (Wishes{{23904, Han, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
                                    {23905, Han, 0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0},
                                    {23908, 0, 0, 0, 0, 2, 0, 0, 0},
                                    {23909, 0, 0}}));
    TellState(4, Completable);
    EXPECT_FALSE(Quests.CompleteQuest(Han, 4, 0)) << "he is too young";

    for (uint32_t quest = 10; quest < 10 + QstManager::MostAccepted - 4; ++quest)
    {
        TellState(quest, InProgress);
    }
    EXPECT_TRUE(Quests.AcceptQuest(Han, 1)) << "the twentieth";
    TellState(39, InProgress);
    TakeHeard();
    EXPECT_FALSE(Quests.AcceptQuest(Han, 1));
    EXPECT_EQ(TakeHeard(), "no3 ");
}

TEST_F(QstManagerTest, AThingThatOffersAQuestIsHeldUntilTheAnswerOrNotForLong)
{
    Fill(QuestBag, {MakeItem(Clue), MakeItem(Token)});
    const auto accept = [this]
    {
        Things.SetThingState({QuestBag, 0}, ThingLockState::Use); // the answer to that may come later
        TellWords(23903, {0, 1, 10, 0, 0, 0}, {int(QuestBag), 0});
        EXPECT_TRUE(Quests.AcceptQuest(0, 1, ThingLock({QuestBag, 0}, ThingLockState::Quest)));
        EXPECT_EQ(Show(QuestBag), "q1* t1");
    };
    accept();
    EXPECT_EQ(TakeWishes().at(0), (Fields{23904, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 0}));
    Clock::Advance(10'000);
    Quests.SlowTick();
    EXPECT_EQ(Show(QuestBag), "q1 t1");

    accept();
    TellWords(23910, {1}, {47, int(QuestBag), 0, 0});
    EXPECT_EQ(Show(QuestBag), "q1 t1");
    accept();
    TellWords(23904, {0, 0, 1, 5}, {1, int(QuestBag), 0, 0});
    EXPECT_EQ(Show(QuestBag), "q1 t1");
    EXPECT_EQ(TakeHeard(), "item1 item1 no47 item1 1<1 ");
    EXPECT_FALSE(Quests.AcceptQuest(0, 1, ThingLock({QuestBag, 0}, ThingLockState::Quest)));
    EXPECT_EQ(Show(QuestBag), "q1 t1");
}

TEST_F(QstManagerTest, APageOfThePanelHasTwelveLines)
{
    const auto show = [this](size_t page)
    {
        std::string text;
        for (const QuestEntry* entry : Quests.GetTracePage(page))
        {
            text += Format("%u ", entry->Quest->ID);
        }
        return text;
    };
    EXPECT_EQ(show(0), "");
    for (uint8_t order = 1; order <= 5; ++order)
    {
        TellState(10u + order, InProgress, order);
        TellTargets(10u + order, {10, 10, 20, order == 3 ? 0u : 10u}); // 3 has a line less
    }
    TellState(12, Completable, 2);
    EXPECT_EQ(show(0), "15 14 ");
    EXPECT_EQ(show(1), "13 12 11 ");
    EXPECT_EQ(show(2), "");
}

TEST_F(QstManagerTest, AnNPCHasHisQuestsInHisDialogue)
{
    const auto show = [](uint32_t services)
    {
        std::string text;
        for (const NPCTalkEntry& entry : NPCTalkManager::Instance().CollectTalkEntries(Han, services))
        {
            text += Format("%u,%u ", entry.Id >> 24, entry.Id & 0xFFFFFF);
        }
        return text;
    };
    TellState(1, Acceptable);
    TellState(2, InProgress);
    EXPECT_EQ(show(GivesQuests), "0,1 ");
    EXPECT_EQ(show(TakesQuests), "0,2 ");
    TellTargets(2, {20});
    EXPECT_EQ(show(0), "1,2 ") << "he has something to say";
    TellState(2, Completable);
    EXPECT_EQ(show(0), "");

    INPCTalkInjector& injector = Quests;
    for (const uint32_t entry : {1u, 1u << 24 | 2, 2u << 24 | 2})
    {
        injector.OnTalkEntrySelected(Han, entry);
    }
    const std::vector<Fields> wishes = TakeWishes();
    ASSERT_EQ(wishes.size(), 2u);
    EXPECT_EQ(wishes[0].at(0), 23903);
    EXPECT_EQ(wishes[1], (Fields{23912, Han, 0, 0, 0, 2, 0, 0, 0}));
}

TEST_F(QstManagerTest, ThePlayerReadsWhatBecomesOfHisQuests)
{
    std::string texts;
    for (const char* key : {"AcceptQuest", "QuestTargetComplete", "QuestComplete"})
    {
        texts += std::string("<A name='") + key + "' string='" + key + " {%name}. '/>";
    }
    Folder.Write(Tables + "Text/Message.xml",
                 "<T>" + texts +
                     "<A name='QEM_46' string='Level {%Level}!'/><A name='GetMoney' string='Money '/>"
                     "<A name='GetBindMoney' string='Bound '/><A name='GetThing' string='Thing '/>"
                     "<A name='Gold' string='g'/><A name='Silver' string='s'/><A name='Bronze' string='c '/></T>");
    MessageTextManager::Instance().LoadAll(Tables);
    ThingInfo& rewards = Begin<ThingInfo>();
    rewards.SetUp();
    CQuestInfoTips& tips = Begin<CQuestInfoTips>();
    tips.SetUp();

    TellState(1, InProgress);
    TellState(1, InProgress);
    EXPECT_EQ(TakeTold(), "AcceptQuest Three. ");
    TellTargets(1, {10});
    TellWords(23906, {1}, {0, 0, 0, 0, 0, 0, 1});
    EXPECT_EQ(TakeTold(), "wolves 0/3wolves 1/3");
    TellState(1, Completable);
    TellState(1, InProgress);
    EXPECT_EQ(TakeTold(), "QuestTargetComplete Three. ");
    TellWords(23905, {0, 1, 1});
    EXPECT_EQ(TakeTold(), "QuestComplete Three. Money 1g2s3c Bound 5c Thing [p]Thing [s]Thing [p]");
    TellWords(23910, {4}, {46, 0, 0, 0});
    TellWords(23910, {99}, {41, 0, 0, 0});
    EXPECT_EQ(TakeTold(), "Level 6!");
    CQuestInfoTips::Destroy();
    ThingInfo::Destroy();
}

TEST_F(QstManagerTest, OneMistakeAndNoRewardIsShown)
{
    const struct
    {
        const char *Items, *Pieces;
        bool IsSound;
    } cases[] = {
        {"<A ID='1' ThingID='8001' Overlap='3'/>", "<A ID='2' ThingID='20001'/>", true},
        {"<A ID='1' ThingID='8001'/>", "<A ID='1' ThingID='20001'/>", false},
        {"<A ID='1' ThingID='8001'/><A ThingID='8001'/>", "", false},
        {"<A ID='1' ThingID='8001'/><A ID='3' ThingID='7'/>", "", false},
    };
    for (const auto& each : cases)
    {
        Folder.Write(Tables + "Settings/Sys/Thing/ThingInfo.xml",
                     Format("<T><Item>%s</Item><Equipment>%s</Equipment></T>", each.Items, each.Pieces));
        ThingInfo& things = Begin<ThingInfo>();
        things.SetUp();
        EXPECT_EQ(things.Find(1) != nullptr, each.IsSound) << each.Items << each.Pieces;
        EXPECT_TRUE(!each.IsSound || things.Find(1)->GetCount() == 3);
    }
    ThingInfo::Destroy();
}

// Whatever the server says, and whoever answers to it at once: what there is has a place in the tables, and nothing is
// held for long.
TEST_F(QstManagerTest, AServerThatLiesLeavesNothingLocked)
{
    struct Rash final : IQuestEvent
    {
        void OnQuestStateChanged(uint32_t quest, QuestState) override { Act(quest); }
        void OnQuestOfferedByItem(const ThingPlace& item, uint32_t quest) override
        {
            QstManager::Instance().AcceptQuest(0, quest, ThingLock(item, ThingLockState::Quest));
        }
        void OnNPCQuestsChanged(uint32_t) override { Act(1); }
        static void Act(uint32_t quest)
        {
            QstManager::Instance().CompleteQuest(Han, quest, 0);
            QstManager::Instance().GiveUpQuest(quest);
        }
    } rash;
    Quests.AddListener(&rash);
    Fill(QuestBag, {MakeItem(Clue), MakeItem(Token)});
    std::mt19937 random(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
    for (int i = 0; i < 5000; ++i)
    {
        Fields bytes(random() % 60);
        for (int& byte : bytes)
        {
            byte = int(random() % (random() % 4 == 0 ? 256 : 6));
        }
        Tell(uint16_t(23900 + random() % 13), bytes);
        for (const QuestEntry& entry : Quests.GetQuests())
        {
            ASSERT_TRUE(entry.Quest && entry.State != QuestState::Submitted && entry.State != QuestState::Dropped);
        }
    }
    for (int i = 0; i < 40; ++i)
    {
        Clock::Advance(10'000);
        Quests.SlowTick();
    }
    EXPECT_EQ(Show(QuestBag), "q1 t1");
}
