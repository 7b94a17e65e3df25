#include "core/message/RecordReceiver.h"
#include "tests/core/message/Records.h"

#include <gtest/gtest.h>

namespace
{
struct Name
{
    static constexpr uint16_t Identifier = 7;
    void Pass(auto& fields) { fields(As::Text(Text, 8)); }

    std::string Text;
};

struct Number
{
    static constexpr uint16_t Identifier = 8;
    void Pass(auto& fields) { fields(Value); }

    uint32_t Value = 0;
};

std::string Calls;

class Receiver final : public RecordReceiver
{
public:
    explicit Receiver(char name) : Called(name) { Join(); }
    void Join()
    {
        Receive(&Receiver::OnName);
        Receive(&Receiver::OnNumber);
    }

    std::function<void()> Inside = [] {};

private:
    void OnName(const Name& name)
    {
        char called = Called;
        Inside();
        Calls += called + name.Text + ' ';
    }
    void OnNumber(const Number& number) { Calls += Called + std::to_string(number.Value) + ' '; }

    char Called;
};

template <typename Value>
std::string Send(uint16_t identifier, const Value& value)
{
    Calls.clear();
    std::vector<std::byte> record = MakeRecord(identifier, 4 + sizeof(value));
    std::memcpy(&record[4], &value, sizeof(value));
    MessageSubject::Instance().SetMessage(NetMessage(record));
    return Calls;
}
}

TEST(RecordReceiver, EachGetsTheRecordsOfHisKinds)
{
    Receiver a('a'), b('b');
    EXPECT_EQ(Send(Name::Identifier, std::array{'w', 'o', 'l', 'f', '\0', '?', '?', '?'}), "awolf bwolf ");
    EXPECT_EQ(Send(Number::Identifier, 5), "a5 b5 ");

    testing::internal::CaptureStderr();
    EXPECT_EQ(Send(Name::Identifier, std::array{'w', 'o', 'l', 'f'}), "");
    std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(std::ranges::count(log, '\n'), 1) << log; // for both
}

TEST(RecordReceiver, MayLeaveReturnAndEndInItsOwnCall)
{
    constexpr std::array wolf{'w', 'o', 'l', 'f', ' ', 'p', 'u', 'p'};
    auto a = std::make_unique<Receiver>('a');
    Receiver b('b');
    a->Inside = [&]
    {
        a->StopListening();
        a->Join();
    };
    EXPECT_EQ(Send(Name::Identifier, wolf), "awolf pup bwolf pup ");
    EXPECT_EQ(Send(Number::Identifier, 5), "b5 a5 ");

    a->Inside = [&] { a.reset(); };
    EXPECT_EQ(Send(Name::Identifier, wolf), "awolf pup bwolf pup ");
    EXPECT_EQ(Send(Name::Identifier, wolf), "bwolf pup ");
}
