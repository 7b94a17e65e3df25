/*
 * Sends a hero's requests about his things and checks both the records that answer and what the
 * server holds afterwards. Requests go out through Ask, which returns the records of the next
 * frame, while GetBelongings and Count look at the server's own state. A frame brings whatever has
 * piled up, so tests that change the world by direct calls play a frame before they ask. Slots and
 * amounts in the tests rest on what the hero has at first.
 */
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/Services.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "records/ContainerRecords.h"
#include "records/DeathRecords.h"
#include "records/DropRecords.h"
#include "records/ThingUseRecords.h"
#include "tests/practice/PracticeFieldTest.h"
#include "tests/records/RawRecord.h"

#include <algorithm>

namespace
{
constexpr auto Bag = ContainerType::NormalBag, QuestBag = ContainerType::QuestBag,
               Storage = ContainerType::NormalStorage, Rewards = ContainerType::RewardStorage,
               Worn = ContainerType::Worn;

// A warrior of level 10 who has just come, with what everybody has at first.
class PracticeThingsTest : public PracticeFieldTest
{
protected:
    // The last frame takes away the records of his arrival, so that the first request of a test
    // finds only its own answers.
    PracticeThingsTest()
    {
        PlayFrame();
        Field->Enter(1, MakeRole(u"Reed", 10, {1, 2, 1, 1}));
        Arrive();
        PlayFrame();
    }

    // The records that came for it.
    std::vector<NetMessage> Ask(const std::vector<std::byte>& request)
    {
        Client.Send(request);
        return PlayFrame();
    }
    template <typename Kind>
    std::vector<NetMessage> Ask(Kind request)
    {
        return Ask(WriteRecord(std::move(request)));
    }
    // Each identifier is followed by a space, also the last, hence the spaces at the end of the
    // expected lists.
    static std::string ListRecords(const std::vector<NetMessage>& messages)
    {
        std::string list;
        for (const NetMessage& message : messages)
        {
            list += std::to_string(message.GetIdentifier()) + " ";
        }
        return list;
    }
    // A copy, made while the server is held, so a test can keep it and compare it with a later
    // state.
    PracticeBelongings GetBelongings()
    {
        const auto pause = Server.Pause();
        return Field->Get<PracticeThings>().GetBelongings();
    }
    // Adds up the stacks in all containers, not just in the bag. An empty slot is sorted out
    // before its head is looked at.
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
    constexpr uint32_t keeper = 2002;
    // At first the slots 0 to 10 of the bag are filled and 30 and 31 are empty. The bag has 45
    // slots, so 44 is the last and 45 is already closed.
    const auto inBag = [](int32_t from, int32_t to) { return ThingWay{{Bag, from}, {Bag, to}}; };
    const std::pair<const char*, std::vector<std::byte>> cases[] = {
        {"move onto a thing", WriteRecord(MoveRequest{inBag(0, 1)})},
        {"move nothing", WriteRecord(MoveRequest{inBag(30, 31)})},
        {"move to a closed slot", WriteRecord(MoveRequest{inBag(0, 45)})},
        {"move in no container", WriteRecord(MoveRequest{{{ContainerType(9), 0}, {ContainerType(9), 1}}})},
        {"move what he wears", WriteRecord(MoveRequest{{{Worn, 0}, {Worn, 1}}})},
        {"exchange with nothing", WriteRecord(ExchangeRequest{inBag(0, 30)})},
        {"exchange with itself", WriteRecord(ExchangeRequest{inBag(0, 0)})},
        {"split off nothing", WriteRecord(SplitRequest{inBag(0, 30), 0})},
        {"split off all", WriteRecord(SplitRequest{inBag(0, 30), 12})},
        {"split onto a thing", WriteRecord(SplitRequest{inBag(0, 1), 3})},
        {"split a sword", WriteRecord(SplitRequest{inBag(6, 30), 1})},
        {"merge with itself", WriteRecord(MergeRequest{inBag(0, 0)})},
        {"merge potions of two kinds", WriteRecord(MergeRequest{inBag(0, 2)})},
        {"throw away the token", WriteRecord(DestroyRequest{{QuestBag, 0}})},
        {"use a fang", WriteRecord(UseRequest{{Bag, 5}})},
        {"use a letter, which is the game's affair", WriteRecord(UseRequest{{Bag, 4}})},
        {"use a potion of mana with all of it", WriteRecord(UseRequest{{Bag, 2}})},
        {"wear a helmet in his hand", WriteRecord(EquipRequest{{Bag, 7}, 0, EquipAction::Exchange})},
        {"wear a sword that nobody has appraised", WriteRecord(EquipRequest{{Bag, 10}, 0, EquipAction::Exchange})},
        {"wear a potion", WriteRecord(EquipRequest{{Bag, 0}, 0, EquipAction::Exchange})},
        {"take off nothing", WriteRecord(EquipRequest{{Bag, 30}, 5, EquipAction::TakeOff})},
        {"take off into the bag for quests", WriteRecord(EquipRequest{{QuestBag, 5}, 0, EquipAction::TakeOff})},
        {"tidy what he wears", WriteRecord(TidyRequest{Worn})},
        {"tidy his storage from afar", WriteRecord(TidyRequest{Storage, keeper})},
        {"take a reward from afar", WriteRecord(TransferRequest{{Rewards, 0}, {Bag, 30}, keeper})},
    };
    Server.AcceptAll();
    // One copy serves for all cases, since none may change anything. A case that did would make
    // those after it fail as well.
    const PracticeBelongings before = GetBelongings();
    for (const auto& [what, request] : cases)
    {
        const std::vector<NetMessage> answers = Ask(request);
        // Asserted, because the next line looks into the first answer.
        ASSERT_EQ(answers.size(), 1u) << what;
        EXPECT_EQ(answers[0].GetReader().Read<uint8_t>(), 1) << what; // it is refused
        EXPECT_TRUE(GetBelongings().Slots == before.Slots) << what;
    }
}

TEST_F(PracticeThingsTest, NobodyAnswersWhatNoGameMaySend)
{
    // The objects of players count from 1000, which is 0x03E8. The bodies below write the low byte
    // as 0xE8 + player and then 3: for player 1 that is E9 03, or 1001.
    const auto player = uint8_t(Field->GetPlayerId() - 1000);
    const struct
    {
        uint16_t Identifier;
        std::vector<uint8_t> Body;
        const char* Refusal;
    } cases[] = {
        {21504, {1, 0, 30, 0, 0, 0, 0, 0}, "byte 7: cannot be 0"},
        {21504, {1, 0, 45, 1, 0, 0, 0, 0}, "byte 6: cannot be 45"},
        {21502, {1, 1, 0, 30, 0, 0, 0, 0}, "byte 4: is not used, and not zero"},
        {21501, {0, 1, 0, 0, 0xA2, 15, 0, 0}, "byte 8: cannot be 4002"}, // she plays, too
        {20603, {uint8_t(0xE8 + player), 3, 0, 0, 3, 0, 0, 0}, "byte 8: cannot be 3"},
        {24409, {uint8_t(0xE8 + player), 3, 0, 0}, "byte 4: cannot be 1001"}, // his object, and not his role
        {20614, {0}, "its size is wrong, or a number that cannot be"},
        {24405, std::vector<uint8_t>(68, 1), "byte 4: cannot be 16843009"},
        {99, {}, "no game sends it"},
    };
    std::vector<std::string> refused;
    for (const auto& [identifier, body, refusal] : cases)
    {
        RawRecord request(identifier);
        request.At(4).WriteBytes(std::as_bytes(std::span(body)));
        Client.Send(request.Finish());
        EXPECT_EQ(ListRecords(PlayFrame()), "") << refusal;
        refused.push_back("record " + std::to_string(identifier) + ", " + refusal);
    }
    // The record 24405 has two faults but went through the loop once. Its second goes before the
    // last entry, which belongs to record 99, because Close is expected to give them in the order
    // of the requests.
    refused.insert(refused.end() - 1, "record 24405, byte 8: is no text"); // it does not end
    EXPECT_EQ(Server.Close(), refused);
}

TEST_F(PracticeThingsTest, APotionHealsAndIsGone)
{
    // He has 17 of these at first, so one is left, in slot 1, and using it must bring the count to
    // 0.
    Field->Get<PracticeThings>().Take(8001, 16);
    Field->Get<PracticeFighters>().Hurt(Field->GetPlayerId(), 60);
    PlayFrame();
    const std::vector<NetMessage> answers = Ask(UseRequest{{Bag, 1}});
    EXPECT_EQ(ListRecords(answers), "21511 21501 21000 16000 ");
    // Of 190 he loses 60 and gets 40 back, which makes 170.
    EXPECT_EQ(answers.back().GetReader(8).Read<uint32_t>(), 190u - 60 + 40);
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
            // The young wolves have the identifiers from 3001 on, and these wolves follow them.
            UseSkill(1, uint32_t(3001 + std::size(MeadowPlaces::YoungWolves) + wolf));
            for (const NetMessage& message : PlayFrame())
            {
                const SkillCast* cast = message.As<SkillCast>();
                if (cast && !cast->Hits.empty() && cast->Hits[0].What == HitKind::Normal)
                {
                    losses.push_back(uint32_t(cast->Hits[0].Value));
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
    // Slot 30 is empty, so the sword can go there, and it comes back from there below.
    EXPECT_EQ(ListRecords(Ask(EquipRequest{{Bag, 30}, 0, EquipAction::TakeOff})),
              "21512 21501 21500 15009 20201 16000 ");
    EXPECT_EQ(getWeapon(), 0);
    const uint32_t bare = hurt(0, std::ranges::max_element);
    EXPECT_GT(bare, 0u);
    EXPECT_EQ(ListRecords(Ask(EquipRequest{{Bag, 30}, 0, EquipAction::PutOn})), "21512 21501 21500 15009 20201 16000 ");
    // Two things change places, so 21501 and 21500 come twice here and once when he only takes off
    // or puts on.
    EXPECT_EQ(ListRecords(Ask(EquipRequest{{Bag, 6}, 0, EquipAction::Exchange})),
              "21512 21501 21501 21500 21500 15009 20201 16000 ");
    EXPECT_NE(getWeapon(), 0);
    // The weakest blow with the better sword must beat the strongest one without any, so chance
    // cannot decide it.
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
        if (const DropNotice* notice = message.As<DropNotice>())
        {
            drop = notice->Things.at(0).Id;
            EXPECT_EQ(notice->Things[0].Thing, fang);
        }
    }
    // The identifiers of the answers with the result at the end: 1 without room, 0 when he gets
    // it, 3 when it is no longer there. The answer to the request must be the first record.
    const auto pick = [&]
    {
        const std::vector<NetMessage> answers = Ask(PickRequest{drop});
        return ListRecords(answers) + std::to_string(int(answers[0].As<PickAnswer>()->Result));
    };
    // All his fangs go first; otherwise the new one could join their stack and would need no free
    // slot.
    things.Take(fang, 7);
    // Fills the bag until nothing more fits.
    while (things.Give(things.GetTable().Make(20040)))
    {
    }
    PlayFrame();
    EXPECT_EQ(pick(), "20613 1");
    // Makes room again. That the next try succeeds also shows that the refused one has left the
    // fang on the ground.
    things.Take(20040);
    PlayFrame();
    EXPECT_EQ(pick(), "20613 21000 15003 21500 0");
    EXPECT_EQ(pick(), "20613 3");
    EXPECT_EQ(Count(fang), 1u);
}

// Of three hours, in which a wolf falls every five seconds. The game warns below a quarter.
TEST_F(PracticeThingsTest, HisSwordLastsAnEveningOfFightsAndEnergyIsToldWhileItGrows)
{
    // 3 * 3600 / 5 makes 2160 fights.
    constexpr uint32_t wolf = 3001, fights = 3 * 3600 / 5;
    const auto* prey = dynamic_cast<PracticeMonster*>(Field->Get<PracticeNeighbours>().Find(wolf));
    for (uint32_t i = 0; i < fights; ++i)
    {
        const auto pause = Server.Pause();
        // The kill is only reported and the wolf never hurt, so the same one serves for all
        // fights.
        Field->Get<PracticeServices>().OnKilled(*prey);
    }
    uint32_t energy = 60;
    for (const NetMessage& message : PlayFrame())
    {
        if (const EnergyGain* gain = message.As<EnergyGain>())
        {
            // The expected value grows with each record: from 60 by 5 up to 100 makes eight. A
            // further one at the limit would be compared with 105 and fail.
            EXPECT_EQ(gain->Energy, energy += 5);
        }
    }
    EXPECT_EQ(energy, 100u);
    const auto durable = std::get<EquipmentRecord>(GetBelongings().Slots[Worn][0]).CurrentDurable;
    // The sword must not fall below 25, but must have worn enough to be under 50.
    EXPECT_GE(durable, 25);
    EXPECT_LT(durable, 50);
}

TEST_F(PracticeThingsTest, TidyThingsLieInFullStacksAndNoneIsGone)
{
    PracticeThings& things = Field->Get<PracticeThings>();
    // He has 17, so asking for 18 fails and must take none of them: with the 9 that follow there
    // are 26, which tidying turns into 20 and 6.
    EXPECT_FALSE(things.Take(8001, 18));
    EXPECT_TRUE(things.Give(things.GetTable().Make(8001, 9)));
    // One more than he owns is refused whole; the exact sum then goes through, so nothing was paid
    // before.
    EXPECT_FALSE(Field->Get<PracticePurse>().Pay(Currency::Money, 12346));
    EXPECT_TRUE(Field->Get<PracticePurse>().Pay(Currency::Money, 12345));
    EXPECT_EQ(ListRecords(PlayFrame()), "21508 21508 21513 ");
    EXPECT_EQ(ListRecords(Ask(TidyRequest{Bag})), "21516 21507 21509 ");
    const std::vector<ThingRecord> bag = GetBelongings().Slots[ContainerType::NormalBag];
    EXPECT_EQ(std::get<ItemRecord>(bag[0]).Count, 20);
    EXPECT_EQ(std::get<ItemRecord>(bag[1]).Count, 6);
    EXPECT_EQ(Count(8001), 26u);
    // Eleven of the 45 slots stay filled, which leaves 34 empty.
    EXPECT_EQ(std::ranges::count_if(bag, IsEmpty), 45 - 11);
}
