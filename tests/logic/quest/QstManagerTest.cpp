/*
 * Drives the client's quest log by the server's messages. A told record ends in QstManager, which
 * calls its listeners, and the fixture is one of them and writes what it hears into one string.
 * The tests compare that string with the text of ShowQuests, so order, repetition and silence all
 * count. Requests go the other way and are read from what the server was sent. The last tests look
 * at the texts for the player, the table of rewards and a flood of random messages.
 */
#include "core/script/LuaSystem.h"
#include "logic/quest/CQuestInfoTips.h"
#include "logic/quest/QstManager.h"
#include "logic/thing/ThingInfo.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/status/StatusConfig.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

#include <random>

namespace
{
using enum QuestState;

// A hero of level 5 with Han, who has all quests. Number 1 is for three wolves, 2 for a word with Han; 3 is for teams,
// 4 for heroes without status 6 and of level 6, and 5 is for good. Those from 10 on have one target more than the one
// before, and 14 begins anew.
class QstManagerTest : public ThingsTest, protected IQuestEvent
{
protected:
    // Writes all the tables and begins the two configs that read them. It runs as the initializer
    // of Tables, before the other managers of this fixture are begun.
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
        // Thirty plain quests, more than a hero can have at one time, to fill his log up to the
        // limit.
        for (uint32_t id = 10; id < 40; ++id)
        {
            quests += Format("<A ID='%u'/>", id);
        }
        write("Settings/Sys/Quest/Quest.xml", quests);
        // Target 10 is done at a count of 3 and target 20 at 1. Other numbers, such as 99, have no
        // row, and the tests use them for targets that the tables do not know.
        write("Settings/Sys/Quest/QuestTarget.xml",
              "<A ID='10' QuestTargetType='1' TargetCount='3'/>"
              "<A ID='20' QuestTargetType='2' TargetObjectName='Han' TargetCount='1'/>");
        // The 0 among the constant things stands for no thing and is passed over when the reward
        // is told.
        write("Settings/Sys/Quest/QuestReward.xml",
              "<A ID='7' Money='10203' BindMoney='5' ConstantThing='1,0,2' VariableThing='2,1'/>");
        // A reward names its things by the ID of these rows and not by the ThingID: number 1 means
        // thing 8001, and 2 means 20001.
        write("Settings/Sys/Thing/ThingInfo.xml",
              "<Item><A ID='1' ThingID='8001'/></Item><Equipment><A ID='2' ThingID='20001'/></Equipment>");
        write("Text/QuestLocale.xml",
              "<Type><A Type='1' String='Hunt'/></Type><Target><A TargetID='10' String='wolves'/>"
              "</Target><Quest><A ID='1' Level='2' Type='1' Title='Three'/></Quest>");
        write("Settings/Sys/Status.xml", "<Statuses><Status ID='6'><OverlapEffect/></Status></Statuses>");
        // The files have to be there before this, as the configs are begun from them.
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
        // The manager goes before the tables that its entries were made from, and the hero loses
        // his statuses while StatusConfig is still there.
        QstManager::Destroy();
        CQuestConifg::Destroy();
        GameObjectInfoRegistry::Destroy();
        Hero.GetStatusManager().ClearAllStatus();
        StatusConfig::Destroy();
        LuaSystem::Destroy();
    }

    static void TellState(uint32_t quest, QuestState state, uint32_t order = 0)
    {
        TellGame(QuestStateNotice{.Giver = Han, .Responder = Han, .Quest = quest, .State = state, .OrderValue = order});
    }
    static void TellAccepted(uint32_t quest)
    {
        TellGame(QuestAccepted{.Responder = Han, .Quest = quest, .OrderValue = 5});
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
                // A target without a row in the tables has no Config and is left out, so a change
                // of it can be heard while nothing of it is shown.
                text += target.Config ? Format("%u/%d ", target.Count, target.Config->TargetCount) : "";
            }
        }
        // The number of the mark picks its text. Where Han has several quests, the tests expect
        // one to hand in before one to accept, and that before one in progress: "1:3 3/3 2:1"
        // shows "?", and "1:4 2/3 2:1 2/1" shows "!".
        constexpr const char* marks[] = {"", "!", "", "?", "…"};
        return text + marks[size_t(Quests.GetNPCQuestMark(Han))];
    }

    void OnQuestOffered(uint32_t, uint32_t quest) override { Heard += Format("offer%u ", quest); }
    void OnQuestOfferedByItem(const ThingPlace&, uint32_t quest) override { Heard += Format("item%u ", quest); }
    void OnQuestTalkTarget(uint32_t, uint32_t quest) override { Heard += Format("talk%u ", quest); }
    void OnQuestStateChanged(uint32_t quest, QuestState before) override
    {
        // "1<4" means that quest 1 has just left state 4. The quest must still be found at this
        // moment, even if it was handed in or given up and is gone from the log right after.
        Heard += Format("%u<%u ", quest, uint32_t(before));
        ASSERT_TRUE(Quests.FindQuest(quest));
    }
    void OnQuestTargetChanged(uint32_t quest, size_t target) override { Heard += Format("%u.%u ", quest, target); }
    void OnQuestListUpdated() override { Heard += "updated "; }
    void OnQuestListLoaded() override { Heard += "loaded "; }
    void OnQuestRequestFailed(uint8_t reason, uint32_t) override { Heard += Format("no%u ", reason); }
    void OnQuestSubmitted(uint32_t quest, uint32_t choice) override { Heard += Format("done%u,%u ", quest, choice); }
    // Empties the string too, so each step is compared with its own events only.
    std::string TakeHeard() { return std::exchange(Heard, {}); }

    // The order of these fields matters: the tables are written first, then the registry and the
    // manager are begun.
    const std::string Tables = MakeTables();
    GameObjectInfoRegistry& Types = Begin<GameObjectInfoRegistry>();
    QstManager& Quests = Begin<QstManager>();
    std::string Heard;
};
}

TEST_F(QstManagerTest, AQuestGoesFromItsOfferToTheReward)
{
    // Each row tells one message and says what is heard and what the log shows after it. The log
    // goes on from row to row, so a row cannot be moved or left out without a change to those
    // below.
    const struct
    {
        const char* What;
        std::function<void()> Tell;
        const char *Heard, *Shown;
    } steps[] = {
        {"offer",
         [] {
             TellGame(QuestOffer{Han, 1, {10}});
         },
         "offer1 ", "1:1 0/3 !"},
        {"accepted", [] { TellAccepted(1); }, "1<1 ", "1:4 0/3 …"},
        {"accepted, again", [] { TellAccepted(1); }, "", "1:4 0/3 …"},
        {"a wolf",
         [] {
             TellGame(QuestProgress{1, 0, false, 1});
         },
         "1.0 ", "1:4 1/3 …"},
        {"the same wolf",
         [] {
             // The server tells the whole count and not what is added, so the same message twice
             // changes nothing and is not heard.
             TellGame(QuestProgress{1, 0, false, 1});
         },
         "", "1:4 1/3 …"},
        {"no such target",
         [] {
             // Index 4 lies past the last target, so the message is dropped.
             TellGame(QuestProgress{1, 4, false, 1});
         },
         "", "1:4 1/3 …"},
        {"all of them", [] { TellState(1, Completable); }, "1<4 ", "1:3 3/3 ?"},
        {"accepted, at last", [] { TellAccepted(1); }, "", "1:3 3/3 ?"},
        {"one was none",
         [] {
             // State 3 has filled the count from 1 to 3 without a word on the wolves. Now the
             // count falls to 2, but a count alone moves no state: the quest stays at 3 until the
             // server says otherwise.
             TellGame(QuestProgress{1, 0, false, 2});
         },
         "1.0 ", "1:3 2/3 ?"},
        {"so it goes on", [] { TellState(1, InProgress); }, "1<3 ", "1:4 2/3 …"},
        {"all of them", [] { TellState(1, Completable); }, "1<4 ", "1:3 3/3 ?"},
        {"the next one", [] { TellState(2, Acceptable); }, "2<0 ", "1:3 3/3 2:1 ?"},
        {"handed in",
         [] {
             // The listeners hear of the submission first and of the change of state after it, and
             // then the entry is gone.
             TellGame(QuestSubmitted{1, 1});
         },
         "done1,1 1<3 ", "2:1 !"},
        {"handed in, again",
         [] {
             TellGame(QuestSubmitted{1, 1});
         },
         "", "2:1 !"},
        {"accepted", [] { TellAccepted(2); }, "2<1 ", "2:4 …"},
        {"a word",
         [] {
             // The targets of quest 2 are not known yet. The count is kept all the same, and shows
             // up with the targets in the next step.
             TellGame(QuestProgress{2, 0, true, 1});
         },
         "2.0 ", "2:4 …"},
        {"its targets, only now",
         [] {
             // Only the places that change are heard, 0 and 3, as the zeros between them were
             // empty before. Target 99 has no row and is not shown, while target 20 comes with the
             // 1 that was counted earlier.
             TellGame(QuestTargetsNotice{2, {20, 0, 0, 99}});
         },
         "2.0 2.3 ", "2:4 1/1 …"},
        {"a talk",
         [] {
             TellGame(QuestTalk{Han, 2});
         },
         "talk2 ", "2:4 1/1 …"},
        {"failed", [] { TellState(2, Acceptable); }, "2<4 ", "2:1 0/1 !"},
        {"given up, before",
         [] {
             // The failure has put the quest back to state 1 with its count at 0. From there it
             // can be neither given up nor handed in, so this message and the next are ignored.
             TellGame(QuestGivenUp{Han, 2});
         },
         "", "2:1 0/1 !"},
        {"handed in, before",
         [] {
             TellGame(QuestSubmitted{2, 1});
         },
         "", "2:1 0/1 !"},
        {"accepted anew", [] { TellAccepted(2); }, "2<1 ", "2:4 0/1 …"},
        {"given up",
         [] {
             TellGame(QuestGivenUp{Han, 2});
         },
         "2<4 ", ""},
        {"given up, again",
         [] {
             TellGame(QuestGivenUp{Han, 2});
         },
         "", ""},
        {"unknown", [] { TellAccepted(99); }, "", ""},
    };
    for (const auto& step : steps)
    {
        step.Tell();
        EXPECT_EQ(TakeHeard(), step.Heard) << step.What;
        EXPECT_EQ(ShowQuests(), step.Shown) << step.What;
    }
}

TEST_F(QstManagerTest, ListsBringWhatHeHasAndWhatHeCanHave)
{
    const auto describe = [](uint32_t quest, QuestState state, uint32_t target)
    {
        return QuestDescription{
            .Quest = quest, .State = state, .OrderValue = 9, .Targets = {{{.Id = target, .Count = 2}}}};
    };
    // Quest 99 is not in the tables and is left out. A count above its goal is kept as it was
    // told, so target 20 shows 2/1. One event stands for the whole list.
    TellGame(QuestList{{describe(1, InProgress, 10), describe(99, InProgress, 0), describe(2, Acceptable, 20)}});
    EXPECT_EQ(TakeHeard(), "loaded ");
    EXPECT_EQ(ShowQuests(), "1:4 2/3 2:1 2/1 !");

    // Quest 2 is there already in the same state, so only 5 is heard as new.
    TellGame(QuestListUpdate{true, {describe(2, Acceptable, 20), describe(5, Acceptable, 0)}});
    EXPECT_EQ(TakeHeard(), "5<0 updated ") << "an open offer of the second one goes on";
    // Such an update names what he can accept. An empty one takes away 2 and 5, but quest 1 is in
    // progress and stays.
    TellGame(QuestListUpdate{true, {}});
    EXPECT_EQ(ShowQuests(), "1:4 2/3 …");
}

TEST_F(QstManagerTest, WhatCannotBeIsRefusedAndAllElseIsSent)
{
    // The log now has 1, 3 and 4 to accept, 5 in progress and 2 to hand in, and 9 is in no table.
    // The refusals below rest on this.
    for (const uint32_t quest : {1u, 3u, 4u})
    {
        TellState(quest, Acceptable);
    }
    TellState(5, InProgress);
    TellState(2, Completable);
    TakeHeard();

    Hero.GetStatusManager().AddStatus({.Status = 6, .Level = 1, .Seconds = 9});
    // Each call must fail for the next one to be made, so all four reasons are heard: 2 for an
    // unknown quest, 4 for one that he has already, 5 for one for teams and 6 for the status.
    EXPECT_FALSE(Quests.AcceptQuest(Han, 9) || Quests.AcceptQuest(Han, 5) || Quests.AcceptQuest(Han, 3) ||
                 Quests.AcceptQuest(Han, 4));
    // Here 42 is for the unknown quest and 45 for one not done yet. Of the two that cannot be
    // given up, 22 is for the unknown one and 23 for the one that is for good.
    EXPECT_FALSE(Quests.CompleteQuest(Han, 9, 0) || Quests.CompleteQuest(Han, 5, 0));
    EXPECT_FALSE(Quests.GiveUpQuest(9) || Quests.GiveUpQuest(5));
    EXPECT_EQ(TakeHeard(), "no2 no4 no5 no6 no42 no45 no22 no23 ");
    EXPECT_TRUE(Server.TakeSent().empty());

    // A request changes nothing in the log until the server answers, so quest 2 can be handed in
    // and given up in one go.
    EXPECT_TRUE(Quests.AcceptQuest(Han, 1) && Quests.CompleteQuest(Han, 2, 3) && Quests.GiveUpQuest(2));
    Quests.RequestQuestList();
    EXPECT_EQ(Server.TakeSent(), (std::vector{WriteRecord(AcceptQuestRequest{.Npc = Han, .Quest = 1}),
                                              WriteRecord(SubmitQuestRequest{.Npc = Han, .Quest = 2, .Choice = 3}),
                                              WriteRecord(GiveUpQuestRequest{2}), WriteRecord(QuestListRequest())}));
    TellState(4, Completable);
    EXPECT_FALSE(Quests.CompleteQuest(Han, 4, 0)) << "he is too young";

    // Quests 2, 4 and 5 take up room already, the finished ones too. With a limit of 20, these 16
    // from 10 to 25 make it 19, so one more may be asked for. Quest 39 then fills the last place,
    // and the same request is refused with 3.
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
        // An offer without a giver but with a thing is heard as one by item.
        TellGame(QuestOffer{.Quest = 1, .Targets = {10}, .Thing = {QuestBag, 0}});
        // The lock goes over to the manager, which holds the thing until an answer comes. The star
        // after q1 is the mark of a held thing.
        EXPECT_TRUE(Quests.AcceptQuest(0, 1, ThingLock({QuestBag, 0}, ThingLockState::Quest)));
        EXPECT_EQ(Show(QuestBag), "q1* t1");
    };
    accept();
    EXPECT_EQ(Server.TakeSent().at(0), WriteRecord(AcceptQuestRequest{.Quest = 1, .Thing = {QuestBag, 0}}));
    // No answer has come for 10'000, so the tick lets the thing go.
    Clock::Advance(10'000);
    Quests.SlowTick();
    EXPECT_EQ(Show(QuestBag), "q1 t1");

    accept();
    TellGame(QuestRefusal{1, 47});
    EXPECT_EQ(Show(QuestBag), "q1 t1");
    accept();
    TellGame(QuestAccepted{.Quest = 1, .OrderValue = 5});
    EXPECT_EQ(Show(QuestBag), "q1 t1");
    EXPECT_EQ(TakeHeard(), "item1 item1 no47 item1 1<1 ");
    // He has the quest by now, so the request is refused at once, and the lock that came with it
    // must not stay on the thing.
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
        // A title and a line for each target make five lines for a quest with four targets. Quests
        // 15 and 14 take ten, and 13 with its four would make 14, so it begins the next page. The
        // latest order comes first.
        TellGame(QuestTargetsNotice{10u + order, {10, 10, 20, order == 3 ? 0u : 10u}}); // 3 has a line less
    }
    TellState(12, Completable, 2);
    // On the second page 13 and 11 take nine lines. Quest 12 still fits into the other three, as a
    // finished one is shown shorter.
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
            // The top byte of an entry is its kind and the other three are the quest, so "1,2" is
            // kind 1 for quest 2, or 16777218 as one number.
            text += Format("%u,%u ", entry.Id >> 24, entry.Id & 0xFFFFFF);
        }
        return text;
    };
    TellState(1, Acceptable);
    TellState(2, InProgress);
    EXPECT_EQ(show(GivesQuests), "0,1 ");
    EXPECT_EQ(show(TakesQuests), "0,2 ");
    // Target 20 names Han and is not done, so he has an entry for it even with no services asked
    // for. It goes away once the quest can be handed in.
    TellGame(QuestTargetsNotice{2, {20}});
    EXPECT_EQ(show(0), "1,2 ") << "he has something to say";
    TellState(2, Completable);
    EXPECT_EQ(show(0), "");

    INPCTalkInjector& injector = Quests;
    // Kind 0 asks for the offer of quest 1, and kind 1 sends the talk for quest 2. There is no
    // kind 2, so the last one sends nothing.
    for (const uint32_t entry : {1u, 1u << 24 | 2, 2u << 24 | 2})
    {
        injector.OnTalkEntrySelected(Han, entry);
    }
    EXPECT_EQ(Server.TakeSent(), (std::vector{WriteRecord(QuestOfferRequest{Han, 1}), WriteRecord(QuestTalk{Han, 2})}));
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

    // The second message changes no state, so the player reads of it once.
    TellState(1, InProgress);
    TellState(1, InProgress);
    EXPECT_EQ(TakeTold(), "AcceptQuest Three. ");
    TellGame(QuestTargetsNotice{1, {10}});
    TellGame(QuestProgress{.Quest = 1, .Count = 1});
    EXPECT_EQ(TakeTold(), "wolves 0/3wolves 1/3");
    TellState(1, Completable);
    // Back from finished to in progress is not a new quest, so nothing is told for this step.
    TellState(1, InProgress);
    EXPECT_EQ(TakeTold(), "QuestTargetComplete Three. ");
    TellGame(QuestSubmitted{1, 1});
    // 10203 is split by hundreds into 1 gold, 2 silver and 3 bronze, and the parts that are zero
    // are left out of the 5. Things 1 and 2 follow in the order of the table, and then thing 1
    // again for the choice.
    EXPECT_EQ(TakeTold(), "QuestComplete Three. Money 1g2s3cBound 5cThing [p]Thing [s]Thing [p]");
    // The level in the text is the one that quest 4 asks for, and not his own. Quest 99 with
    // reason 41 has neither a row nor a text, so nothing is told.
    TellGame(QuestRefusal{4, 46});
    TellGame(QuestRefusal{99, 41});
    EXPECT_EQ(TakeTold(), "Level 6!");
    CQuestInfoTips::Destroy();
    ThingInfo::Destroy();
}

TEST_F(QstManagerTest, OneMistakeAndNoRewardIsShown)
{
    // The three bad tables have a number used twice across both groups, a row without a number,
    // and a thing that does not exist.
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
        // Row 1 is sound by itself in each case. If it is not found, the whole table was thrown
        // away for a mistake in another row.
        EXPECT_EQ(things.Find(1) != nullptr, each.IsSound) << each.Items << each.Pieces;
        // Find gives null for a bad table, so the count is asked for only where the table is
        // sound.
        EXPECT_TRUE(!each.IsSound || things.Find(1)->GetCount() == 3);
    }
    ThingInfo::Destroy();
}

// Whatever the server says, and whoever answers to it at once: what there is has a place in the tables, and nothing is
// held for long.
TEST_F(QstManagerTest, AServerThatLiesLeavesNothingLocked)
{
    // This listener answers from inside the calls, so the log is asked to change while it is still
    // telling of a change.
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
    // The seed is that of the test run, so a run that has failed can be repeated.
    std::mt19937 random(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
    for (int i = 0; i < 5000; ++i)
    {
        Fields bytes(random() % 60);
        for (int& byte : bytes)
        {
            // Three bytes of four stay below 6, so that known quests and real states come up
            // often. The fourth may be anything up to 255.
            byte = int(random() % (random() % 4 == 0 ? 256 : 6));
        }
        Tell(uint16_t(23900 + random() % 13), bytes);
        for (const QuestEntry& entry : Quests.GetQuests())
        {
            // These two states are only passed through on the way out of the log, so no entry may
            // be left in them.
            ASSERT_TRUE(entry.Quest && entry.State != QuestState::Submitted && entry.State != QuestState::Dropped);
        }
    }
    // Nobody answers any more, so whatever is still held must be let go by time alone.
    for (int i = 0; i < 40; ++i)
    {
        Clock::Advance(10'000);
        Quests.SlowTick();
    }
    EXPECT_EQ(Show(QuestBag), "q1 t1");
}
