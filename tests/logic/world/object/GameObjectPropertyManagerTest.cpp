#include "Show/object/HVObject.h"
#include "tests/logic/world/object/ObjectsTest.h"

using enum ObjectProperty;

namespace
{
class GameObjectPropertyManagerTest : public ObjectsTest, protected IGameObjectPropertyEvent
{
protected:
    GameObjectPropertyManagerTest()
    {
        PracticeRecord entry(20200);
        uint32_t value = 0;
        for (size_t offset = 68; offset < 120; offset += 4)
        {
            entry.At(offset).Write(value += 10); // so the maxima are the last and the greatest
        }
        entry.At(120).Write(0.09f);
        Send(entry.Finish(128));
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
    uint32_t told = 0;
    for (ObjectProperty number :
         {Exp, NextExp, ExpSum, Gauge, MaxGauge, Energy, MaxEnergy, HP, MP, SP, MaxHP, MaxMP, MaxSP})
    {
        EXPECT_EQ(Hero.Get(number), told += 10) << int(number);
    }

    struct Case
    {
        uint16_t Record;
        ObjectProperty Value, Most;
    };
    for (const Case& c : {Case{16002, HP, MaxHP}, {16003, MP, MaxMP}, {16004, SP, MaxSP}, {16005, Gauge, MaxGauge}})
    {
        for (uint32_t value : {7u, 1000u})
        {
            Heard.clear();
            PracticeRecord record(c.Record);
            record.At(4).Write(Self);
            record.At(8).Write(value);
            Send(record.Finish());
            EXPECT_EQ(Heard, (decltype(Heard){{Self, c.Value}}));
            EXPECT_EQ(Hero.Get(c.Value), std::min(value, Hero.Get(c.Most))) << c.Record;
        }
    }
    PracticeRecord both(16000);
    both.At(4).Write(Self);
    both.At(8).Write(uint32_t(5));
    both.At(12).Write(uint32_t(6));
    Send(both.Finish());
    EXPECT_EQ(Hero.GetHP(), 5u);
    EXPECT_EQ(Hero.GetMP(), 6u);
}

TEST_F(GameObjectPropertyManagerTest, ANewLevelBringsAllItsNumbers)
{
    for (uint32_t player : {Self, Lin})
    {
        PracticeRecord record(20605);
        record.At(4).Write(player);
        record.At(8).Write(uint32_t(13));
        for (uint32_t offset = 12; offset < 56; offset += 4)
        {
            record.At(offset).Write(5000 - offset); // so each maximum is greater than its number
        }
        Send(record.Finish());
        const GameObject& leveled = *Objects.FindObject(player);
        EXPECT_EQ(leveled.GetLevel(), 13u);
        uint32_t told = 5000 - 12;
        for (ObjectProperty number : {ExpSum, NextExp, Exp, MaxHP, HP, MaxMP, MP, MaxSP, SP, MaxGauge, MaxEnergy})
        {
            EXPECT_EQ(leveled.Get(number), HasProperty(leveled.GetType(), number) ? told : 0) << int(number);
            told -= 4;
        }
    }
}

// A status may give him more than he has by himself, and only the attributes say so.
TEST_F(GameObjectPropertyManagerTest, HealthIsNotLostBeforeItsMaximumIsTold)
{
    PracticeRecord numbers(20200);
    numbers.At(96).Write(uint32_t(150));
    numbers.At(108).Write(uint32_t(100));
    Send(numbers.Finish(128));
    PracticeRecord attributes(20201);
    attributes.At(4).Write(uint32_t(150));
    Send(attributes.Finish(140));
    EXPECT_EQ(Hero.GetHP(), 150u);

    PracticeRecord wolf(15002);
    wolf.At(8).Write(Wolf);
    wolf.At(12).Write(uint32_t(50)); // and no maximum
    Send(wolf.Finish(42));
    EXPECT_TRUE(Objects.FindObject(Wolf)->CanAct());
}

TEST_F(GameObjectPropertyManagerTest, AttributesStandWhereWindowsLookForThem)
{
    PracticeRecord record(20202);
    record.At(4).Write(Lin);
    record.At(8).Write(uint32_t(90));
    record.At(20).Write(uint32_t(300)); // the first: the maximum of his HP
    record.At(56).Write(int16_t(-5));   // the tenth
    record.At(64).Write(0.5f);          // the 14th
    record.At(152).Write(uint32_t(36)); // the last
    Send(record.Finish());
    const auto& lin = *Objects.FindProxyPlayer(Lin);
    EXPECT_EQ(lin.GetHP(), 90u);
    EXPECT_EQ(lin.GetMaxHP(), 300u);
    EXPECT_EQ(lin.GetAttribute(0), 300u);
    EXPECT_EQ(int32_t(lin.GetAttribute(9)), -5);
    EXPECT_EQ(std::bit_cast<float>(lin.GetAttribute(13)), 0.5f);
    EXPECT_EQ(lin.GetAttribute(35), 36u);
    EXPECT_EQ(lin.GetAttribute(36), 0u);

    Heard.clear();
    for (uint8_t index : {1, 20, 36})
    {
        PracticeRecord single(20203);
        single.At(4).Write(Lin);
        single.At(8).Write(index);
        single.At(12).Write(uint32_t(400 + index));
        Send(single.Finish());
        EXPECT_EQ(lin.GetAttribute(index), index < 36 ? 400u + index : 0u);
    }
    EXPECT_EQ(Heard, (decltype(Heard){{Lin, MaxMP}, {Lin, Attributes}, {Lin, Attributes}}));
}

TEST_F(GameObjectPropertyManagerTest, ClothesChangeOnTheSameFigure)
{
    const uint64_t figure = Objects.FindObject(Lin)->GetModel()->GetLife();
    PracticeRecord record(15009);
    record.At(4).Write(Lin);
    record.At(8).Write(uint16_t(3)); // the body
    Send(record.Finish(52));
    const HVObject& model = *Objects.FindObject(Lin)->GetModel();
    EXPECT_EQ(model.GetLife(), figure);
    EXPECT_EQ(model.GetDesc()[AvatarPart::Body].Id, 3);
}
