#include "core/message/RecordSizes.h"
#include "logic/world/effect/SkillHit.h"
#include "practice/MeadowPlaces.h"
#include "practice/server/Fighters.h"
#include "practice/server/People.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "tests/practice/PracticeFieldTest.h"

#include <algorithm>

namespace
{
constexpr uint8_t Bag = 1, QuestBag = 2, Storage = 4, Rewards = 5, Worn = 6;

// A warrior of level 10 who has just come, with what everybody has at first.
class PracticeThingsTest : public PracticeFieldTest
{
protected:
    PracticeThingsTest()
    {
        PlayFrame();
        Field->Enter(1, MakeRole(u"Reed", 10, {1, 2, 1, 1}));
        Arrive();
        PlayFrame();
    }

    // The records that came for it; the body begins after the header.
    std::vector<NetMessage> Ask(uint16_t identifier, std::initializer_list<uint8_t> body)
    {
        MessageRecord request(identifier);
        std::ranges::for_each(body, [&](uint8_t value) { request.Write(value); });
        Client.Send(request.Finish());
        return PlayFrame();
    }
    static std::string ListRecords(const std::vector<NetMessage>& messages)
    {
        std::string list;
        for (const NetMessage& message : messages)
        {
            list += std::to_string(message.GetIdentifier()) + " ";
        }
        return list;
    }
    PracticeBelongings GetBelongings()
    {
        const auto pause = Server.Pause();
        return Field->Get<PracticeThings>().GetBelongings();
    }
    uint32_t Count(uint32_t id)
    {
        uint32_t count = 0;
        for (const auto& [type, slots] : GetBelongings().Slots)
        {
            for (const ThingRecord& thing : slots)
            {
                count += !IsEmpty(thing) && GetHead(thing)->Id == id ? GetCount(thing) : 0;
            }
        }
        return count;
    }
};
}

TEST_F(PracticeThingsTest, WhatCannotBeIsRefusedAndChangesNothing)
{
    struct
    {
        const char* What;
        uint16_t Identifier;
        std::initializer_list<uint8_t> Body;
    } const cases[] = {
        {"move onto a thing", 21502, {0, Bag, 0, 1}},
        {"move nothing", 21502, {0, Bag, 30, 31}},
        {"move to a closed slot", 21502, {0, Bag, 0, 45}},
        {"move in no container", 21502, {0, 9, 0, 1}},
        {"move what he wears", 21502, {0, Worn, 0, 1}},
        {"exchange with nothing", 21503, {0, Bag, 0, 30}},
        {"exchange with itself", 21503, {0, Bag, 0, 0}},
        {"split off nothing", 21504, {Bag, 0, 30, 0}},
        {"split off all", 21504, {Bag, 0, 30, 12}},
        {"split onto a thing", 21504, {Bag, 0, 1, 3}},
        {"split a sword", 21504, {Bag, 6, 30, 1}},
        {"merge with itself", 21506, {0, Bag, 0, 0}},
        {"merge potions of two kinds", 21506, {0, Bag, 0, 2}},
        {"throw away the token", 21501, {0, QuestBag, 0}},
        {"use a fang", 21510, {0, Bag, 5}},
        {"use a letter, which is the game's affair", 21510, {0, Bag, 4}},
        {"use a potion of mana with all of it", 21510, {0, Bag, 2}},
        {"wear a helmet in his hand", 21512, {0, Bag, 7, 0, 3}},
        {"wear a sword that nobody has appraised", 21512, {0, Bag, 10, 0, 3}},
        {"wear a potion", 21512, {0, Bag, 0, 0, 3}},
        {"take off nothing", 21512, {0, Bag, 30, 5, 2}},
        {"take off into the bag for quests", 21512, {0, QuestBag, 5, 0, 2}},
        {"tidy what he wears", 21516, {0, Worn}},
        {"tidy his storage from afar", 21516, {0, Storage, 0, 0, 0xd2, 7}},
        {"take a reward from afar", 21514, {0, Rewards, 0, Bag, 30, 0, 0, 0, 0xd2, 7, 0, 0}},
    };
    Server.AcceptAll();
    const PracticeBelongings before = GetBelongings();
    for (const auto& c : cases)
    {
        const std::vector<NetMessage> answers = Ask(c.Identifier, c.Body);
        ASSERT_EQ(answers.size(), 1u) << c.What;
        EXPECT_EQ(answers[0].GetReader().Read<uint8_t>(), 1) << c.What;
        EXPECT_TRUE(GetBelongings().Slots == before.Slots) << c.What;
    }
}

TEST_F(PracticeThingsTest, NobodyAnswersWhatNoGameMaySend)
{
    const auto player = uint8_t(Field->GetPlayerId() - 1000);
    const struct
    {
        uint16_t Identifier;
        std::vector<uint8_t> Body;
        const char* Refusal;
    } cases[] = {
        {21504, {Bag, 0, 30, 0}, "count: 0"},
        {21504, {Bag, 0, 45, 1}, "to: 45"},
        {21502, {1, Bag, 0, 30}, "byte 4: is not zero"},
        {21501, {0, Bag, 0, 0, 0xA2, 15}, "npc: 4002"}, // she plays, too
        {20603, {uint8_t(0xE8 + player), 3, 0, 0, 3}, "mode: 3"},
        {24409, {uint8_t(0xE8 + player), 3, 0, 0}, "byte 4: cannot be 1001"}, // his object, and not his role
        {20614, {0}, "size: 5"},
        {24405, std::vector<uint8_t>(68, 1), "byte 4: cannot be 16843009"},
        {99, {}, "record: no game sends it"},
    };
    std::vector<std::string> refused;
    for (const auto& [identifier, body, refusal] : cases)
    {
        PracticeRecord request(identifier);
        request.At(4).WriteBytes(std::as_bytes(std::span(body)));
        const auto known = std::ranges::find(RecordSizes, identifier, &RecordSize::Identifier);
        Client.Send(request.Finish(known == std::end(RecordSizes) ? 4 : known->Size));
        EXPECT_EQ(ListRecords(PlayFrame()), "") << refusal;
        refused.push_back("record " + std::to_string(identifier) + ", " + refusal);
    }
    refused.insert(refused.end() - 1, "record 24405, byte 8: is no text"); // it does not end
    EXPECT_EQ(Server.Close(), refused);
}

TEST_F(PracticeThingsTest, APotionHealsAndIsGone)
{
    Field->Get<PracticeThings>().Take(8001, 16);
    PlayFrame();
    const std::vector<NetMessage> answers = Ask(21510, {0, Bag, 1});
    EXPECT_EQ(ListRecords(answers), "21511 21501 16000 ");
    EXPECT_EQ(answers.back().GetReader(8).Read<uint32_t>(), 190u * 3 / 5 + 40);
    EXPECT_EQ(Count(8001), 0u);
}

TEST_F(PracticeThingsTest, ABetterSwordIsSeenAndHurtsMore)
{
    // The loss by plain hits: the largest, or the smallest.
    const auto hurt = [this](size_t wolf, const auto& choose)
    {
        Field->MovePlayer(1, MeadowPlaces::Wolves[wolf]);
        Arrive();
        PlayFrame();
        std::vector<uint32_t> losses;
        for (int blow = 0; blow < 5; ++blow)
        {
            UseSkill(1, uint32_t(3001 + std::size(MeadowPlaces::YoungWolves) + wolf));
            for (const NetMessage& message : PlayFrame())
            {
                if (message.GetIdentifier() == 21006 &&
                    message.GetReader(46).Read<SkillHit::Kind>() == SkillHit::Kind::Normal)
                {
                    losses.push_back(message.GetReader(49).Read<uint32_t>());
                }
            }
        }
        return losses.empty() ? 0 : *choose(losses);
    };
    const auto getWeapon = [this]
    {
        RoleRecord role;
        Field->Update(1, role);
        return role.Parts[AvatarPart::RightHold].Id;
    };
    EXPECT_EQ(ListRecords(Ask(21512, {0, Bag, 30, 0, 2})), "21512 21501 21500 15009 20201 16000 ");
    EXPECT_EQ(getWeapon(), 0);
    const uint32_t bare = hurt(0, std::ranges::max_element);
    EXPECT_GT(bare, 0u);
    EXPECT_EQ(ListRecords(Ask(21512, {0, Bag, 30, 0, 1})), "21512 21501 21500 15009 20201 16000 ");
    EXPECT_EQ(ListRecords(Ask(21512, {0, Bag, 6, 0, 3})), "21512 21501 21501 21500 21500 15009 20201 16000 ");
    EXPECT_NE(getWeapon(), 0);
    EXPECT_GT(hurt(1, std::ranges::min_element), bare);
}

TEST_F(PracticeThingsTest, WhatAWolfLeavesIsPickedUpOnceAndOnlyWithRoomForIt)
{
    constexpr uint32_t wolf = 3001, fang = 8011;
    PracticeThings& things = Field->Get<PracticeThings>();
    Field->MovePlayer(1, MeadowPlaces::YoungWolves[0]);
    Arrive();
    PlayFrame();
    Field->Get<PracticeFighters>().Hurt(wolf, 1000);
    uint32_t drop = 0;
    for (const NetMessage& message : PlayFrame())
    {
        if (message.GetIdentifier() == 20610)
        {
            drop = message.GetReader(12).Read<uint32_t>();
            EXPECT_EQ(message.GetReader(16).Read<uint32_t>(), fang);
        }
    }
    const auto pick = [&]
    {
        PracticeRecord request(20611);
        request.At(4).Write(drop);
        Client.Send(request.Finish());
        const std::vector<NetMessage> answers = PlayFrame();
        return ListRecords(answers) + std::to_string(answers[0].GetReader(12).Read<uint8_t>());
    };
    things.Take(fang, 7);
    while (things.Give(things.GetTable().Make(20040)))
    {
    }
    PlayFrame();
    EXPECT_EQ(pick(), "20613 1");
    things.Take(20040);
    PlayFrame();
    EXPECT_EQ(pick(), "20613 15003 21500 0");
    EXPECT_EQ(pick(), "20613 3");
    EXPECT_EQ(Count(fang), 1u);
}

TEST_F(PracticeThingsTest, TidyThingsLieInFullStacksAndNoneIsGone)
{
    PracticeThings& things = Field->Get<PracticeThings>();
    EXPECT_FALSE(things.Take(8001, 18));
    EXPECT_TRUE(things.Give(things.GetTable().Make(8001, 9)));
    EXPECT_FALSE(Field->Get<PracticePurse>().Pay(Currency::Money, 12346));
    EXPECT_TRUE(Field->Get<PracticePurse>().Pay(Currency::Money, 12345));
    EXPECT_EQ(ListRecords(PlayFrame()), "21508 21508 21513 ");
    EXPECT_EQ(ListRecords(Ask(21516, {0, Bag})), "21516 21507 21509 ");
    const std::vector<ThingRecord> bag = GetBelongings().Slots[ContainerType::NormalBag];
    EXPECT_EQ(std::get<ItemRecord>(bag[0]).Count, 20);
    EXPECT_EQ(std::get<ItemRecord>(bag[1]).Count, 6);
    EXPECT_EQ(Count(8001), 26u);
    EXPECT_EQ(std::ranges::count_if(bag, IsEmpty), 45 - 11);
}
