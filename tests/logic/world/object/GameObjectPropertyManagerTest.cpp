/*
 * Follows the numbers of objects from the records that bring them to the getters that windows use.
 * The fixture gives the main player a full set of numbers, then begins to listen and brings a
 * second player. Heard collects each notice in its order, so a test clears it before the records
 * whose notices it compares. The tests cover limits by a maximum, new levels, raw attributes and a
 * change of clothes.
 */
#include "Show/object/HVObject.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/TellGame.h"

using enum ObjectProperty;

namespace
{
class GameObjectPropertyManagerTest : public ObjectsTest, protected IGameObjectPropertyEvent
{
protected:
    GameObjectPropertyManagerTest()
    {
        // The numbers differ from each other and rise by 10 in the order of the fields, so that
        // two exchanged fields would be noticed.
        TellGame(PlayerNumbers{.Exp = 10,
                               .NextExp = 20,
                               .ExpSum = 30,
                               .Gauge = 40,
                               .MaxGauge = 50,
                               .Energy = 60,
                               .MaxEnergy = 70,
                               .HP = 80,
                               .MP = 90,
                               .SP = 100,
                               .MaxHP = 110,
                               .MaxMP = 120,
                               .MaxSP = 130,
                               .Speed = 0.09f});
        // Listens only now, so that the numbers above are not in Heard.
        Numbers.AddListener(this);
        BringPlayer(Lin);
    }

    void OnPropertyChanged(uint32_t object, ObjectProperty property) override { Heard.emplace_back(object, property); }

    Player& Hero = Objects.GetMainPlayer();
    std::vector<std::pair<uint32_t, ObjectProperty>> Heard;
};
}

TEST_F(GameObjectPropertyManagerTest, RecordsBringSingleNumbers)
{
    // Grows by 10 with each property, which works only as long as the list below keeps the order
    // of the record.
    uint32_t told = 0;
    for (ObjectProperty number :
         {Exp, NextExp, ExpSum, Gauge, MaxGauge, Energy, MaxEnergy, HP, MP, SP, MaxHP, MaxMP, MaxSP})
    {
        EXPECT_EQ(Hero.Get(number), told += 10) << int(number);
    }

    struct Case
    {
        // A plain function pointer is enough, because the lambdas capture nothing.
        void (*Tell)(uint32_t value);
        ObjectProperty Value, Most;
    };
    for (const Case& c : {Case{[](uint32_t value) {
                                   TellGame(HPChange{Self, value});
                               },
                               HP, MaxHP},
                          {[](uint32_t value) {
                               TellGame(MPChange{Self, value});
                           },
                           MP, MaxMP},
                          {[](uint32_t value) {
                               TellGame(SPChange{Self, value});
                           },
                           SP, MaxSP},
                          {[](uint32_t value) {
                               TellGame(GaugeChange{Self, value});
                           },
                           Gauge, MaxGauge}})
    {
        // 7 lies below each of the four maxima and 1000 above them, so HP becomes 7 and then 110,
        // and Gauge 7 and then 50.
        for (uint32_t value : {7u, 1000u})
        {
            Heard.clear();
            c.Tell(value);
            // One record causes a single notice, which names the current number and not its
            // maximum.
            EXPECT_EQ(Heard, (decltype(Heard){{Self, c.Value}}));
            EXPECT_EQ(Hero.Get(c.Value), std::min(value, Hero.Get(c.Most))) << int(c.Value);
        }
    }
    TellGame(HealthChange{.Object = Self, .HP = 5, .MP = 6});
    EXPECT_EQ(Hero.GetHP(), 5u);
    EXPECT_EQ(Hero.GetMP(), 6u);
}

TEST_F(GameObjectPropertyManagerTest, ANewLevelBringsAllItsNumbers)
{
    // The same record is for the main player and for others, whose kind of object keeps fewer
    // numbers.
    for (uint32_t player : {Self, Lin})
    {
        // The numbers fall by one from 30 to 20 in the order in which the loop below asks for
        // them.
        TellGame(LevelUp{.Object = player,
                         .Level = 13,
                         .ExpSum = 30,
                         .NextExp = 29,
                         .Exp = 28,
                         .MaxHP = 27,
                         .HP = 26,
                         .MaxMP = 25,
                         .MP = 24,
                         .MaxSP = 23,
                         .SP = 22,
                         .MaxGauge = 21,
                         .MaxEnergy = 20});
        const GameObject& leveled = *Objects.FindObject(player);
        EXPECT_EQ(leveled.GetLevel(), 13u);
        uint32_t told = 30;
        for (ObjectProperty number : {ExpSum, NextExp, Exp, MaxHP, HP, MaxMP, MP, MaxSP, SP, MaxGauge, MaxEnergy})
        {
            // A number that this type of object does not have reads as 0. The expected value still
            // falls by one, because the record carried it.
            EXPECT_EQ(leveled.Get(number), HasProperty(leveled.GetType(), number) ? told : 0) << int(number);
            --told;
        }
    }
}

// A status may give him more than he has by himself, and only the attributes say so.
TEST_F(GameObjectPropertyManagerTest, HealthIsNotLostBeforeItsMaximumIsTold)
{
    // The HP are above the maximum of the same record. Cutting them to 100 here would lose 50 that
    // the next record could not bring back.
    TellGame(PlayerNumbers{.HP = 150, .MaxHP = 100});
    // The first attribute is the maximum, which now allows the 150.
    TellGame(OwnAttributes{{{150}}});
    EXPECT_EQ(Hero.GetHP(), 150u);

    // Limiting the HP by a maximum of 0 would leave the wolf without any, and then it could not
    // act.
    TellGame(MonsterArrival{.Id = Wolf, .HP = 50}); // and no maximum
    EXPECT_TRUE(Objects.FindObject(Wolf)->CanAct());
}

TEST_F(GameObjectPropertyManagerTest, AttributesStandWhereWindowsLookForThem)
{
    AttributesChange change = {.Object = Lin, .HP = 90};
    change.Attributes[0] = 300; // the maximum of his HP
    // Attributes are kept as 32 raw bits. Whoever reads one has to know whether it is signed or,
    // like number 13 below, a float.
    change.Attributes[9] = uint32_t(-5);
    change.Attributes[13] = std::bit_cast<uint32_t>(0.5f);
    change.Attributes[35] = 36;
    TellGame(change);
    const auto& lin = *Objects.FindProxyPlayer(Lin);
    EXPECT_EQ(lin.GetHP(), 90u);
    EXPECT_EQ(lin.GetMaxHP(), 300u);
    EXPECT_EQ(lin.GetAttribute(0), 300u);
    EXPECT_EQ(int32_t(lin.GetAttribute(9)), -5);
    EXPECT_EQ(std::bit_cast<float>(lin.GetAttribute(13)), 0.5f);
    EXPECT_EQ(lin.GetAttribute(35), 36u);
    // 35 is the last index. The next one reads as 0 instead of reaching behind the array.
    EXPECT_EQ(lin.GetAttribute(36), 0u);

    Heard.clear();
    // Index 1 is the maximum of MP and has a property of its own, 20 is a plain attribute, and 36
    // is the first that does not exist.
    for (uint8_t index : {1, 20, 36})
    {
        TellGame(AttributeChange{Lin, index, 400u + index});
        EXPECT_EQ(lin.GetAttribute(index), index < 36 ? 400u + index : 0u);
    }
    // Only index 1 is told by its own name, the others as Attributes. Even the index that does not
    // exist causes a notice.
    EXPECT_EQ(Heard, (decltype(Heard){{Lin, MaxMP}, {Lin, Attributes}, {Lin, Attributes}}));
}

TEST_F(GameObjectPropertyManagerTest, ClothesChangeOnTheSameFigure)
{
    // Remembers the life of the model, which has to be the same after the change: other clothes
    // must not lead to a new figure.
    const uint64_t figure = Objects.FindObject(Lin)->GetModel()->GetLife();
    AppearanceChange change = {.Object = Lin};
    change.Parts[AvatarPart::Body].Id = 3;
    TellGame(change);
    // Asks the object for its model again, since a pointer from before the record would be of no
    // use if the model had been replaced.
    const HVObject& model = *Objects.FindObject(Lin)->GetModel();
    EXPECT_EQ(model.GetLife(), figure);
    EXPECT_EQ(model.GetDesc()[AvatarPart::Body].Id, 3);
}
