/*
 * Lets a hero live through a day on one server, has a PracticeHeroFile keep him, and starts a
 * second server from the same file to see what is left of him. A PracticeHeroFile sits in an inner
 * block, so that it is gone before Tomorrow is built, and Tomorrow reads the file while its
 * members are constructed. Enter turns an arrival into bytes by kind of record, by which the two
 * days are compared. Other tests put an older file or damaged ones in the same place, or hand
 * broken bytes straight to the field.
 */
#include "practice/land/ShorePlaces.h"
#include "practice/server/Fighters.h"
#include "practice/server/HeroFile.h"
#include "practice/server/Login.h"
#include "practice/server/Memory.h"
#include "practice/server/People.h"
#include "practice/server/things/Things.h"
#include "records/ActivityRecords.h"
#include "records/ArtifactRecords.h"
#include "records/AuctionRecords.h"
#include "records/AutomationRecords.h"
#include "records/ConsortiaRecords.h"
#include "records/ContainerRecords.h"
#include "records/GoodsRecords.h"
#include "records/GuideRecords.h"
#include "records/LoginRecords.h"
#include "records/MountRecords.h"
#include "records/PetRecords.h"
#include "records/PKRecords.h"
#include "records/RelationRecords.h"
#include "records/ServiceRecords.h"
#include "records/ShortcutRecords.h"
#include "records/ThingUseRecords.h"
#include "tests/GameFolder.h"
#include "tests/practice/PracticeFieldTest.h"

#include <algorithm>
#include <fstream>

namespace
{
constexpr auto Bag = ContainerType::NormalBag;
constexpr uint32_t Role = 1, Smith = 2001, Keeper = 2002, Trainer = 2004;
// Writer and reader must name the same path. A file that is put aside gets this name with ".aside"
// and a number.
const std::string Place = "Heroes/Heroes";

// The same world on the next day: its server reads what the one before has written.
struct Tomorrow
{
    // The members are built before this body runs, so the heroes have been read by the time the
    // client connects. The client is shared: from here on the fixture's requests go to this server
    // and no longer to the first.
    Tomorrow() { NetClient::Instance().Connect("127.0.0.1", Server.GetPort()); }

    // The order of these members matters: Field is made from Server and Heroes from Field, and
    // they go in the opposite order.
    PracticeServer Server;
    const std::shared_ptr<PracticeField> Field = ServeWorld(Server);
    const PracticeHeroFile Heroes{Field, Place};
};

class PracticeHeroFileTest : public PracticeFieldTest
{
protected:
    // What his game hears when he comes to his map, by the kinds of records. How much time is left for something goes
    // down, and the others walk on.
    using Arrival = std::map<uint16_t, std::vector<std::byte>>;
    // Records of one kind are strung together in the order in which they came, so one that is
    // missing, doubled or out of place changes the bytes. Entering again under the same Role is
    // how a test asks for the whole state anew.
    Arrival Enter(PracticeField& field)
    {
        field.Enter(Role, MakeRole(u"Reed", 60, {1, 2, 1, 1}));
        Send(MapReadyRequest{uint16_t(field.GetPlayerId())});
        Arrival heard;
        for (const NetMessage& message : PlayFrame())
        {
            const auto* gift = message.As<RookieGiftState>();
            const auto* doubled = message.As<DoubleExpState>();
            // Both are written again with only the fields that must last. The time left falls back
            // to its default, so arrivals at different moments can be equal.
            const auto& bytes = gift      ? WriteRecord(RookieGiftState{gift->IsWaiting, gift->Number})
                                : doubled ? WriteRecord(DoubleExpState{doubled->IsOn})
                                          : std::vector(message.GetData().begin(), message.GetData().end());
            heard[message.GetIdentifier()].insert(heard[message.GetIdentifier()].end(), bytes.begin(), bytes.end());
        }
        for (const uint16_t others : {MonsterArrival::Identifier, PlayerArrival::Identifier, WalkNotice::Identifier})
        {
            heard.erase(others);
        }
        return heard;
    }

    // Returns the first slot that holds such a thing, for the requests that name a slot. If there
    // were none, the result would be the size of the bag, which is no slot.
    int32_t Give(uint32_t thing)
    {
        PracticeThings& things = Field->Get<PracticeThings>();
        EXPECT_TRUE(things.Give(things.GetTable().Make(thing)));
        const std::vector<ThingRecord>& bag = things.GetBelongings().Slots.at(Bag);
        return int32_t(std::ranges::find_if(bag, [=](const ThingRecord& slot)
                                            { return !IsEmpty(slot) && GetHead(slot)->Id == thing; }) -
                       bag.begin());
    }

    // A file that cannot be opened gives an empty string.
    static std::string Read(const std::string& file)
    {
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    GameFolder Folder;
};
}

TEST_F(PracticeHeroFileTest, AHeroHasTomorrowWhatHeHasToday)
{
    Arrival last;
    {
        const PracticeHeroFile heroes(Field, Place);
        PlayFrame();
        // Heard before the day's requests, to tell later which records they have changed.
        const Arrival first = Enter(*Field);
        constexpr uint32_t egg = 8200, soul = 8220, saddle = 8230, wolf = 3001;
        Send(ShopBuyRequest{Smith, 1, 1, 0, 3});
        Send(ShopSellRequest{Smith, {Bag, 0}, 12});
        Send(EquipRequest{{Bag, 7}, 1, EquipAction::PutOn});
        Send(EnlargeRequest{Bag, 2});
        Send(AcceptQuestRequest{Smith, 1});
        Field->Get<PracticeFighters>().Hurt(wolf, 1000);
        Send(GuideStepRequest{4, 2});
        Send(BeginDoubleExpRequest());
        Send(HatchPetRequest{uint8_t(Give(egg))});
        Send(InlaySoulRequest{0, {Bag, Give(soul)}, {ContainerType::None, 0}, Trainer});
        Give(saddle);
        Send(StrengthenMountRequest{0});
        Send(SetSignatureRequest{Role, u"Back soon"});
        Send(PKModeRequest{PKMode::Global});
        Send(ConsortiaFounding{.Founder = Role, .Npc = Keeper, .Name = u"Owls"});
        Send(AuctionSaleRequest{{Bag, 2}, 1, 1, 500, Keeper});
        Send(AutoFightOptions{.UsesSkills = true, .Radius = 7});
        Send(ShortcutNotice{});
        PlayFrame();
        last = Enter(*Field);
        // A kind that the day has left as it was would prove nothing tomorrow, so each of these
        // must differ from the first arrival. One that was not heard then counts as empty.
        for (const uint16_t kind :
             {ContainerContent::Identifier, EnlargeCount::Identifier, BalanceNotice::Identifier, QuestList::Identifier,
              GuideList::Identifier, DoubleExpState::Identifier, PetListNotice::Identifier, ArtifactNotice::Identifier,
              MountGridList::Identifier, RelationList::Identifier, PKModeChange::Identifier, ConsortiaList::Identifier,
              OwnLotAdded::Identifier, AutoFightOptions::Identifier, ShortcutNotice::Identifier,
              PlayerNumbers::Identifier})
        {
            EXPECT_NE(first.contains(kind) ? first.at(kind) : std::vector<std::byte>(), last[kind]) << kind;
        }
        // What there is no more tomorrow costs only itself.
        const auto pause = Server.Pause();
        // Under the two casts below this becomes 77777 - 65536 = 12241. All four changes are made
        // after last was heard, so tomorrow must equal last without them.
        constexpr uint32_t unknown = 77'777;
        PracticeHero& hero = Field->GetPlayer();
        hero.Map = uint16_t(unknown);
        hero.Quests[unknown] = {QuestState::InProgress};
        hero.Skills[uint16_t(unknown)] = 1;
        hero.Belongings.Slots[ContainerType::RewardStorage][9].emplace<ItemRecord>().Id = unknown;
    }
    const Tomorrow next;
    PlayFrame();
    Enter(*next.Field);
    // As on the day before, it is a later arrival that counts, and not the first one on this
    // server.
    const Arrival now = Enter(*next.Field);
    // The loop below looks only for the kinds of yesterday; the equal sizes rule out that a new
    // one has joined them.
    EXPECT_EQ(now.size(), last.size());
    for (const auto& [kind, bytes] : last)
    {
        EXPECT_TRUE(now.contains(kind) && now.at(kind) == bytes) << "record " << kind;
    }
}

TEST_F(PracticeHeroFileTest, AnAccountHasTheHeroesThatItsPlayerHasLeftThere)
{
    // Logs in and writes each hero as his name, his face as one digit and a space, so Cloud with
    // face 5 becomes "Cloud5 ". The very next record must be the list.
    const auto list = [this](const char16_t* account)
    {
        Send(GameServerLogin{account, PracticeTicket});
        const NetMessage answer = Receive();
        std::u16string names;
        for (const RoleRecord& role : answer.As<RoleList>()->Roles)
        {
            names += role.Name + char16_t(u'0' + role.Look.Face) + u' ';
        }
        return names;
    };
    {
        const PracticeHeroFile heroes(Field, Place);
        // This login must come right before the creation: that request names no account, and Cloud
        // is later found under "new".
        EXPECT_EQ(list(u"new"), u"");
        Send(CreateRoleRequest{u"Cloud", {2, 1, 4, 5}, 1, 101});
        EXPECT_EQ(Receive().As<RoleAnswer>()->Given, RoleAnswer::Result::Created);
        EXPECT_EQ(list(u"old"), u"Old Reed1 Yun 云3 ");
        Send(DeleteRoleRequest{u"old", u"Old Reed"});
        EXPECT_EQ(Receive().As<RoleAnswer>()->Given, RoleAnswer::Result::Deleted);
    }
    const Tomorrow next;
    EXPECT_EQ(list(u"new"), u"Cloud5 ");
    EXPECT_EQ(list(u"old"), u"Yun 云3 ");
}

// Whoever changes what is kept would lose everybody's heroes without a word. After a new Version, the file is that of
// "./play --offscreen --keep-heroes --input .ci/hour.txt".
TEST_F(PracticeHeroFileTest, AHeroFromAnEarlierBuildIsThereToo)
{
    // The file must lie there before the next line, which reads it.
    Folder.Write(Place, Read(TEST_FOLDER "/practice/server/Heroes.kept"));
    const Tomorrow next;
    constexpr uint32_t role = 500'003, sword = 20101, quest = 1;
    ASSERT_TRUE(next.Field->GetHeroes().contains(role));
    const PracticeHero& hero = next.Field->GetHeroes().at(role);
    EXPECT_EQ(hero.Strength.Level, 2);
    EXPECT_EQ(hero.Map, ShorePlaces::Map);
    EXPECT_EQ(GetHead(hero.Belongings.Slots.at(ContainerType::Worn)[0])->Id, sword);
    EXPECT_EQ(hero.Quests.at(quest).State, QuestState::Submitted);
}

TEST_F(PracticeHeroFileTest, ADamagedFileIsPutAsideAndAllBeginAnew)
{
    PlayFrame();
    Enter(*Field);
    {
        // Made and gone at once: after this block the file holds the hero who entered above.
        const PracticeHeroFile heroes(Field, Place);
    }
    const std::string good = Read(Place);
    std::string changed = good, newer = good;
    ++changed[good.size() / 2];
    ++newer[8]; // its version
    // In turn: nothing at all, too short to reach the version, one byte missing at the end, one
    // changed in the middle, and another version.
    const std::string cases[] = {"", "Heroes", good.substr(0, good.size() - 1), changed, newer};
    for (size_t i = 0; i < std::size(cases); ++i)
    {
        Folder.Write(Place, cases[i]);
        const Tomorrow next;
        EXPECT_FALSE(next.Field->GetHeroes().contains(Role)) << i;
        // Each refused file keeps its bytes under a number of its own, so the five cases end as
        // .aside1 to .aside5.
        EXPECT_EQ(Read(Place + ".aside" + std::to_string(i + 1)), cases[i]);
    }
    Folder.Write(Place, good);
    // The same bytes without damage are accepted, so it was the damage that kept the hero away
    // above.
    EXPECT_TRUE(Tomorrow().Field->GetHeroes().contains(Role));
}

// Also when its sum is right.
TEST_F(PracticeHeroFileTest, NonsenseDoesNoHarm)
{
    PlayFrame();
    Enter(*Field);
    const auto pause = Server.Pause();
    const std::vector<std::byte> good = Field->GetMemory().Write();
    for (size_t size = 0; size < good.size(); ++size)
    {
        // The result is ignored, since only survival counts here. As a length, size runs from 0 to
        // all but the last byte.
        Field->GetMemory().Read(std::span(good).first(size));
        if (size % 5 == 0)
        {
            std::vector<std::byte> changed = good;
            // Here size is a position: at every fifth byte all eight bits are flipped, 0x01
            // becoming 0xFE.
            changed[size] = ~changed[size];
            Field->Remember(changed, Server.GetTime());
        }
    }
    // After all that nonsense the same field must still take the whole memory.
    EXPECT_TRUE(Field->Remember(good, Server.GetTime()));
}
