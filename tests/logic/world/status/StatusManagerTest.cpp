/*
 * Gives statuses to players through records and checks what follows from them: the look of the
 * model, the time left, and whether the main player may act. The fixture writes a table of six
 * statuses and loads it anew, then starts the status logic and brings a second player. The
 * statuses of an object are read from its own manager, while the records and the listeners go
 * through the shared one. At the end the statuses have to go before the table they come from.
 */
#include "logic/skill/StatusLogicManager.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/status/StatusConfig.h"
#include "Show/object/HVObject.h"
#include "tests/Damage.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/RawRecord.h"
#include "tests/records/TellGame.h"

#include <algorithm>

namespace
{
// Status 1 makes a wolf, 2 a boar, and 3 gives another head; 4 binds, 5 silences.
class StatusManagerTest : public ObjectsTest
{
protected:
    // The values are the ids in the table below, so both have to change together.
    enum : uint16_t
    {
        WolfShape = 1,
        BoarShape,
        Hat,
        Bonds,
        Silence
    };

    StatusManagerTest()
    {
        // Each OverlapEffect is one level. Status 4 binds at level 1 and does nothing at level 2,
        // and status 6 has no level at all.
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Status.xml", R"(<Table><Statuses>
            <Status ID="1"><OverlapEffect Time="10" IsAvatarChange="1" Model="wolf.idx" NameHeight="2"/></Status>
            <Status ID="2"><OverlapEffect IsAvatarChange="1" Model="boar.idx"/></Status>
            <Status ID="3"><OverlapEffect IsAvatarChange="1" IsAvatar="1" HeadID="77"/></Status>
            <Status ID="4"><OverlapEffect StatusKind="16"/><OverlapEffect StatusKind="0"/></Status>
            <Status ID="5"><OverlapEffect StatusKind="36"/></Status>
            <Status ID="6"/>
        </Statuses></Table>)");
        // The table of another test may still be loaded and has to go, or the file just written
        // would not be read.
        StatusConfig::Destroy();
        StatusConfig::BeginAnew();
        Statuses.SetUp();
        BringPlayer(Lin);
    }
    ~StatusManagerTest() override
    {
        StatusLogicManager::Destroy();
        Objects.GetMainPlayer().OnRemove(); // before the table that its statuses are of
        Objects.ClearAll();
    }

    // The object has to be there, since the answer of FindObject is used without a check.
    static StatusManager& Of(uint32_t object)
    {
        return GameObjectManager::Instance().FindObject(object)->GetStatusManager();
    }
    static void Give(uint32_t object, uint16_t status, uint8_t level = 1, int32_t seconds = 10)
    {
        TellGame(StatusAdded{object, {status, level, seconds}});
    }
    static void Take(uint32_t object, uint16_t status) { TellGame(StatusRemoved{object, status}); }

    StatusLogicManager& Statuses = StatusLogicManager::BeginAnew();
};
}

TEST_F(StatusManagerTest, TheLatestLookIsSeenAndHisOwnComesBack)
{
    auto& lin = *Objects.Find<PlayerObject>(Lin);
    // Sorted at first, because next_permutation goes through all six orders only from there and
    // then ends the loop.
    std::vector<uint16_t> leaving = {WolfShape, BoarShape, Hat};
    uint16_t clothes = 1;
    const auto check = [&](const std::vector<uint16_t>& inForce)
    {
        AvatarParts parts;
        // A new body each time shows whether his own clothes are kept up to date even while
        // another shape hides them.
        parts[AvatarPart::Body].Id = ++clothes;
        parts[AvatarPart::Head].Id = 5;
        lin.SetAppearance(parts); // he changes his clothes each time
        const uint16_t latest = inForce.empty() ? 0 : inForce.back();
        const HVObjectDesc& look = lin.GetModel()->GetDesc();
        // Only the two shapes bring a model file. The hat changes a part of the avatar, whose file
        // name stays empty.
        EXPECT_EQ(look.ModelFile.Get(), latest == WolfShape ? "wolf.idx" : latest == BoarShape ? "boar.idx" : "");
        if (latest == 0 || latest == Hat)
        {
            EXPECT_EQ(look[AvatarPart::Body].Id, clothes);
            // The hat replaces the head with 77 and leaves the body his own. Without it the head
            // of 5 returns.
            EXPECT_EQ(look[AvatarPart::Head].Id, latest == Hat ? 77 : 5);
        }
    };
    do
    {
        std::vector<uint16_t> inForce;
        for (const uint16_t status : {WolfShape, BoarShape, Hat})
        {
            Give(Lin, status);
            inForce.push_back(status);
            check(inForce);
        }
        // A renewal moves the status behind the others, so the wolf is seen again although it was
        // given first.
        TellGame(StatusRenewed{Lin, {WolfShape, 1, 10}}); // and is the latest now
        inForce = {BoarShape, Hat, WolfShape};
        check(inForce);
        // Takes the statuses away in the order of this round. The look has to follow the latest
        // that remains, whether or not the one taken was visible.
        for (const uint16_t status : leaving)
        {
            Take(Lin, status);
            std::erase(inForce, status);
            check(inForce);
        }
    } while (std::ranges::next_permutation(leaving).found);
}

TEST_F(StatusManagerTest, TimeIsCountedWithoutTicks)
{
    Give(Lin, WolfShape, 200, 10);
    // 40 days are 3,456,000,000 ms, while a signed 32-bit number ends at 2,147,483,647.
    Give(Lin, BoarShape, 0, 40 * 24 * 3600); // more milliseconds than 31 bits hold
    // -1 stands for a status without an end, which later has no number of seconds left.
    Give(Lin, Hat, 1, -1);
    Clock::Advance(2500);
    const Status* wolf = Of(Lin).FindStatus(WolfShape);
    ASSERT_TRUE(wolf);
    // 7.5 seconds remain and are rounded down.
    EXPECT_EQ(wolf->GetSecondsLeft(), 7u);
    // 7.5 of the 10 seconds in the table.
    EXPECT_FLOAT_EQ(wolf->GetPartLeft(), 0.75f);
    // 2.5 seconds have passed, and rounding down makes it 3 fewer.
    EXPECT_EQ(Of(Lin).FindStatus(BoarShape)->GetSecondsLeft(), 40u * 24 * 3600 - 3);
    EXPECT_EQ(Of(Lin).FindStatus(BoarShape)->GetPartLeft(), 0); // its table has no time
    EXPECT_EQ(Of(Lin).FindStatus(Hat)->GetSecondsLeft(), std::nullopt);
    Clock::Advance(60'000);
    // The time left stops at 0 and does not wrap around, and the status itself stays.
    EXPECT_EQ(wolf->GetSecondsLeft(), 0u); // the server has yet to end it
    EXPECT_EQ(wolf->GetPartLeft(), 0);
}

TEST_F(StatusManagerTest, OnlyThePlayerIsRestrained)
{
    const StatusManager& own = Of(Self);
    for (const uint32_t object : {Self, Lin})
    {
        Give(object, Bonds);
        Give(object, Silence);
    }
    // Lin has the same two statuses, but only those of the main player restrain.
    EXPECT_FALSE(Of(Lin).CannotAct() || Of(Lin).CannotUseSkills());
    EXPECT_TRUE(own.CannotAct() && own.CannotUseSkills());
    // The kinds are bits that are joined: 16 | 36 is 52.
    EXPECT_EQ(own.GetCombinedKinds(), 16 | 36);
    TellGame(StatusRenewed{Self, {Bonds, 2, 10}});
    // Level 2 of the bonds has kind 0, so the renewal sets him free.
    EXPECT_FALSE(own.CannotAct());
    // A status with 0 seconds must not take effect. If it did, level 1 would bind him again.
    Give(Self, Bonds, 1, 0); // resisted
    EXPECT_FALSE(own.CannotAct());
    Take(Self, Silence);
    EXPECT_FALSE(own.CannotUseSkills());
}

TEST_F(StatusManagerTest, AListReplacesAll)
{
    struct Listener : CLGStatusEvent
    {
        void OnStatusAdded(uint32_t object, uint16_t status) override
        {
            EXPECT_EQ(object, Lin);
            Added.push_back(status);
        }
        std::vector<uint16_t> Added;
    } listener;
    Give(Lin, WolfShape);
    Give(Lin, Bonds);
    Statuses.AddListener(&listener);
    // Number 999 is not in the table, and 6 is there but without an effect.
    constexpr uint16_t unknown = 999, withoutLevels = 6;
    RawRecord list(25000);
    list.At(4).Write(Lin);
    ByteWriter& entries = list.At(8);
    // The number claims 200 entries, but four follow, and reading has to end with the record.
    entries.Write(uint8_t(200)); // more than there are
    // An entry has 7 bytes: 2 for the status, 4 for the time and 1 for the level.
    for (const uint16_t status : {uint16_t(Hat), withoutLevels, unknown, uint16_t(Silence)})
    {
        entries.Write(status);
        entries.Write(uint32_t(10));
        entries.Write(uint8_t(1));
    }
    const std::vector<std::byte> whole(list.Finish().begin(), list.Finish().end());
    Send(whole);
    // The listener hears of all four in their order, even of the two that are not kept.
    EXPECT_EQ(listener.Added, (std::vector<uint16_t>{Hat, withoutLevels, unknown, Silence}));
    // The wolf shape and the bonds from before are gone, since the list replaces what was there.
    ASSERT_EQ(Of(Lin).GetStatuses().size(), 2u);
    EXPECT_TRUE(Of(Lin).FindStatus(Hat) && Of(Lin).FindStatus(Silence));
    EXPECT_FALSE(Of(Lin).FindStatus(unknown));
    // The id lies at 4 to 7 and the number of entries at 8, so the first entry begins at 9 and is
    // whole from 16 bytes on.
    constexpr size_t start = 9, entrySize = 7;
    // Below 16 bytes nothing remains, not even what the previous list gave. From there on it is
    // the hat alone, because the last entry, Silence, is never complete.
    for (size_t size = start; size < whole.size(); ++size) // as many as are whole: the first one, and two unknown ones
    {
        Send(std::span(whole).first(size));
        EXPECT_EQ(Of(Lin).GetStatuses().size(), size_t(size >= start + entrySize)) << size;
    }
}

TEST_F(StatusManagerTest, NumbersFromTheServerMayBeAnything)
{
    // There is nothing to compare: the records only have to pass. Lin has no bonds here, so the
    // numbers also concern a status that he does not have.
    for (const float value : {-5.0f, 0.0f, 1e30f, -INFINITY, NAN})
    {
        for (uint8_t kind = 44; kind < 52; ++kind)
        {
            // The levels run from 0 to 3, although the bonds have only two in the table.
            TellGame(
                StatusNumber{.Object = Lin, .Status = Bonds, .Level = uint8_t(kind % 4), .Kind = kind, .Value = value});
        }
    }
}
