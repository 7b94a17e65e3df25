/*
 * Sends records to the object manager and checks who is there afterwards, under which id and with
 * what left of a former bearer. The fixture listens to both managers and passes their calls on to
 * functions that a test can exchange, and Intruder does the same for the calls of a behaviour.
 * With these, objects are removed in the middle of the calls that concern them. Other tests send
 * shortened and damaged records, or far more objects than a map would have.
 */
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/object/Pet.h"
#include "Show/ShowLayerEvent.h"
#include "tests/Damage.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/RawRecord.h"
#include "tests/records/TellGame.h"

#include <functional>

namespace
{
// Checks at each arrival and departure that the object can be found by its id, and then runs the
// function that the test has set. A test that changes these functions in a loop has to put empty
// ones back before it cleans up.
class GameObjectManagerTest : public ObjectsTest, protected IGameObjectManagerEvent, protected IGameObjectPropertyEvent
{
protected:
    GameObjectManagerTest()
    {
        Objects.AddListener(this);
        Numbers.AddListener(this);
    }
    ~GameObjectManagerTest() override { StopListening(); } // objects may still be there

    void OnObjectAdded(GameObject& object) override
    {
        EXPECT_EQ(Objects.FindObject(object.GetId()), &object);
        Added(object);
    }
    void OnObjectRemoved(GameObject& object) override
    {
        // A listener may still look the object up while it is told of the removal.
        EXPECT_EQ(Objects.FindObject(object.GetId()), &object);
        Removed(object);
    }
    void OnPropertyChanged(uint32_t object, ObjectProperty) override { Changed(object); }

    std::function<void(GameObject&)> Added = [](GameObject&) {}, Removed = Added;
    std::function<void(uint32_t)> Changed = [](uint32_t) {};
};

// Does something in one of its calls, once.
struct Intruder : DeportmentState
{
    enum Call
    {
        Entry,
        End,
        Tick,
        Step,
        ActionEnd
    };
    Intruder(Call when, std::function<void()> then) : When(when), Then(std::move(then)) {}

    uint32_t GetType() const override { return 1; }
    void Enter() override { On(Entry); }
    void Exit() override { On(End); }
    void OnSlowTick() override { On(Tick); }
    void OnFixedStep() override { On(Step); }
    void OnActionEnded(ObjectAction) override { On(ActionEnd); }
    void On(Call call)
    {
        if (call == When)
        {
            // The function is taken out of the member before it is called. A second call of the
            // same kind, even from within the first, finds an empty one, and the running function
            // stays alive when it causes the end of this Intruder.
            std::exchange(Then, [] {})();
        }
    }

    const Call When;
    std::function<void()> Then;
};
}

TEST_F(GameObjectManagerTest, EachIdHasOneObject)
{
    BringMonster(Wolf);
    BringPlayer(Lin);
    BringNPC(Han);
    EXPECT_TRUE(Objects.Find<Monster>(Wolf)); // whose type no table has
    EXPECT_TRUE(Objects.FindProxyPlayer(Lin));
    EXPECT_TRUE(Objects.FindNPC(Han));
    EXPECT_EQ(Objects.FindProxyPlayerByName(u"Lin")->GetId(), Lin);

    // The id belonged to a monster, and the newcomer of another kind replaces it.
    BringPlayer(Wolf, 601);
    EXPECT_FALSE(Objects.Find<Monster>(Wolf));
    EXPECT_TRUE(Objects.FindProxyPlayer(Wolf));
    // Nobody can take the id of the main player, so this arrival changes nothing.
    BringMonster(Self);
    EXPECT_EQ(Objects.FindObject(Self), &Objects.GetMainPlayer());
    // The players under Wolf and Lin and the NPC count, but the main player does not.
    EXPECT_EQ(Objects.GetCount(), 3u);

    // The main player gets the id of the NPC, who has to give way, so that the count falls from 3
    // to 2.
    TellGame(MapTransfer{.PlayerId = Han}); // which somebody has
    EXPECT_EQ(Objects.FindObject(Han), &Objects.GetMainPlayer());
    EXPECT_EQ(Objects.GetCount(), 2u);

    RawRecord leaving(15004);
    // The record claims 1000 ids and carries two. Those two must still be taken away.
    leaving.At(4).Write(uint16_t(1000)); // they would not fit into the record
    leaving.At(8).Write(Wolf);
    leaving.At(12).Write(Lin);
    Send(leaving.Finish());
    EXPECT_EQ(Objects.GetCount(), 0u);
}

TEST_F(GameObjectManagerTest, ANameIsNoMarkup)
{
    TellGame(PlayerArrival{.Name = u"|cff0000ffLin\n{King|Role1}", .Id = Lin});
    // Both bars, the line break and the closing brace are dropped, while the opening brace and the
    // letters of the colour remain.
    EXPECT_EQ(Objects.FindProxyPlayer(Lin)->GetName(), u"cff0000ffLin{KingRole1}");
}

TEST_F(GameObjectManagerTest, NothingIsLeftOfTheOneWhoHadTheId)
{
    // Three ways in which the id of Lin passes to a new object: he leaves first, another role
    // arrives over him, or a monster has the id in between.
    const std::function<void()> exchanges[] = {
        [] { TakeAway(Lin), BringPlayer(Lin); },
        [] { BringPlayer(Lin, 601); }, // another role
        [] { BringMonster(Lin), BringPlayer(Lin); },
    };
    for (const std::function<void()>& exchange : exchanges)
    {
        BringPlayer(Lin);
        // The pet takes its speed from its owner, which is the 0.09 that BringPlayer gives him.
        auto& pet = *Objects.Obtain<ProxyPet>(5);
        pet.Arrive({.Owner = Lin});
        EXPECT_EQ(pet.GetOwner(), Objects.FindObject(Lin));
        EXPECT_EQ(pet.GetSpeed(), 0.09f);

        auto& before = *Objects.FindProxyPlayer(Lin);
        // Must not find the newcomer, although he has the same id.
        const ObjectRef known(&before);
        before.TeamName = u"Cranes";
        before.WalkOnTo({9, 9});
        // The test holds its own reference, so that the behaviour outlives its owner and can be
        // asked for him afterwards.
        const Ref<DeportmentState> behaviour(new Intruder(Intruder::End, [] {}));
        before.SetDeportment(behaviour);

        exchange();
        const auto& now = *Objects.FindProxyPlayer(Lin);
        EXPECT_FALSE(known.Find());
        EXPECT_FALSE(behaviour->GetOwner());
        EXPECT_EQ(now.TeamName, u"");
        EXPECT_FALSE(now.GetCurrentDeportment());
        EXPECT_TRUE(now.GetMoveSteps().IsEmpty());
        // The pet does not pass to the newcomer. Without an owner it has no speed either.
        EXPECT_FALSE(pet.GetOwner());
        EXPECT_EQ(pet.GetSpeed(), 0);
        Objects.ClearAll();
    }
}

TEST_F(GameObjectManagerTest, ObjectsLeaveInEachCall)
{
    const auto leave = [] { TakeAway(Lin); };
    const auto leaveWithAll = [&] { Objects.ClearAll(); };
    // Makes a way in which Lin is taken away during the given call of his own behaviour.
    const auto behave = [&](Intruder::Call call)
    {
        // Copies what it needs, because it runs after behave has returned and its parameter is
        // gone.
        return [=, this]
        {
            GameObject& lin = *Objects.FindObject(Lin);
            lin.SetDeportment(Ref<DeportmentState>(new Intruder(call, leave)));
            // Looks him up again, because Entry may already have removed him inside SetDeportment,
            // and lin would then refer to nobody.
            if (GameObject* present = Objects.FindObject(Lin))
            {
                // An action that is played once comes to an end, which gives ActionEnd its
                // occasion.
                present->PlayActionOnce(ObjectAction::Attack);
            }
            Play();
            // He may still be there if his behaviour has waited for another call. If he is gone,
            // an unknown id is removed, which must do no harm.
            Objects.RemoveObject(Lin);
        };
    };
    const std::function<void()> ways[] = {
        [&]
        {
            // He is taken away while his own arrival is being told.
            Added = [&](GameObject&) { leave(); };
            BringPlayer(Lin);
        },
        [&]
        {
            // Asks for the same removal again, clears everything and brings a monster under the id
            // that is just being given up. The check after each way expects that not even this
            // monster remains.
            Removed = [&](GameObject&) { leave(), leaveWithAll(), BringMonster(Lin); };
            leave();
        },
        [&]
        {
            // Everybody vanishes at the first number that changes, while the record may have more
            // to set. Lin is brought back after each record, so that the next one finds him.
            Changed = [&](uint32_t) { leaveWithAll(); };
            TellGame(AttributesChange{.Object = Lin});
            BringPlayer(Lin);
            TellGame(LevelUp{.Object = Lin});
            BringPlayer(Lin);
            leave();
        },
        [&] { Objects.ForEach([&](GameObject&) { leaveWithAll(); }); },
        [&]
        {
            GameObject& lin = *Objects.FindObject(Lin);
            lin.SetDeportment(Ref<DeportmentState>(new Intruder(Intruder::End, leave)));
            // Taking the behaviour off calls its Exit, and there its owner is removed.
            lin.SetDeportment(nullptr);
        },
        behave(Intruder::Entry),
        behave(Intruder::End),
        behave(Intruder::Tick),
        behave(Intruder::Step),
        behave(Intruder::ActionEnd),
    };
    for (const std::function<void()>& way : ways)
    {
        // The difference of the addresses is the index of the way, which a failure then shows.
        SCOPED_TRACE(&way - ways);
        BringPlayer(Lin);
        BringMonster(Wolf);
        way();
        // Set back before the cleaning, so that neither ClearAll nor the arrivals of the next
        // round run the functions of this one.
        Changed = [](uint32_t) {};
        Added = Removed = [](GameObject&) {};
        EXPECT_FALSE(Objects.FindObject(Lin));
        // Steps, draws and ticks once more, since something that still refers to the removed
        // object would be used here.
        Play();
        Objects.ClearAll();
        EXPECT_EQ(Objects.GetCount(), 0u);
    }
}

TEST_F(GameObjectManagerTest, ANameSaysWhomItsBearerBelongsTo)
{
    Folder.Write("L/Text/Message.xml", "<a><b name='HeadTxt_Team' string=' team'/>"
                                       "<b name='HeadTxt_Consortia' string=' guild'/></a>");
    MessageTextManager::Instance().LoadAll("L");
    BringMonster(Wolf);
    using enum OwnerNotice::Kind;
    // The text of the kind follows the name in brackets. A kind that is neither team nor guild
    // leaves the brackets alone.
    constexpr std::pair<OwnerNotice::Kind, const char16_t*> owners[] = {
        {Team, u"(Cranes) team"}, {Guild, u"(Cranes) guild"}, {OwnerNotice::Kind(), u"(Cranes)"}};
    for (auto [kind, text] : owners)
    {
        TellGame(OwnerNotice{Wolf, kind, u"Cranes"});
        EXPECT_EQ(Objects.Find<Monster>(Wolf)->GetHeadText(), text);
    }
}

TEST_F(GameObjectManagerTest, NoRecordBreaksTheGame)
{
    BringPlayer(Lin);
    BringNPC(Han);
    // Pairs of a record's identifier and its whole size in bytes.
    constexpr std::pair<uint16_t, size_t> records[] = {
        {10006, 72},  {10508, 20},  {15000, 176}, {15001, 32}, {15002, 42}, {15003, 8},
        {15004, 16},  {15009, 52},  {15010, 40},  {16000, 16}, {16002, 12}, {16006, 12},
        {20200, 128}, {20201, 140}, {20202, 156}, {20203, 16}, {20605, 56}, {20606, 13}};
    for (auto [identifier, size] : records)
    {
        RawRecord record(identifier);
        // With the id of a present object the records are not turned away just because nobody is
        // meant.
        record.At(4).Write(Lin);
        const auto bytes = record.Finish(size);
        const std::string whole(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        // Begins with the four bytes in front of the id and ends with the whole record.
        for (size_t length = 4; length <= size; ++length)
        {
            Send(CutShort(whole, length));
        }
        const auto sendDamaged = [&](std::vector<std::byte>& damaged)
        {
            // Restores the first four bytes, so that the damage lies only behind them.
            std::ranges::copy(bytes.first(4), damaged.begin());
            Send(damaged);
            Play();
            const auto check = [](const GameObject& object)
            {
                // A number that is NaN fails this comparison too, so the check covers more than
                // the range.
                EXPECT_LE(std::fabs(object.GetPosition().x), 256);
                EXPECT_LE(std::fabs(object.GetSpeed()), 256);
            };
            Objects.ForEach(check);
        };
        ForEachWrongNumber(whole, sendDamaged);
    }
}

TEST_F(GameObjectManagerTest, AFloodOfObjectsPasses)
{
    constexpr uint32_t count = 100'000;
    // The ids begin with Han, which is 4, so that Lin with his 3 is not among them.
    for (uint32_t id = Han; id < Han + count; ++id)
    {
        BringMonster(id);
    }
    Play();
    // Fewer than 10,000 of the 100,000 may stay, so the manager has to stop taking them at some
    // point.
    EXPECT_LT(Objects.GetCount(), count / 10);
    // Han was the first of the flood and is surely there. His place must be free for the next
    // arrival.
    TakeAway(Han);
    BringPlayer(Lin);
    EXPECT_TRUE(Objects.FindProxyPlayer(Lin));
    Objects.ClearAll();
    EXPECT_EQ(Objects.GetCount(), 0u);
}
