/*
 * Checks how an NPC behaves while it stands: it stretches at times, returns to its usual behaviour
 * after another, turns to the player who has selected it, and greets some who come near. The
 * fixture brings one NPC to the origin, and the tests move the player along x and let time pass
 * with Play. Turning and greeting need NPCDeportmentMgr, which those tests set up themselves.
 */
#include "core/message/TellPlayer.h"
#include "logic/world/deportment/NPCDeportment.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/NPCDeportmentMgr.h"
#include "tests/logic/world/object/ObjectsTest.h"

namespace
{
class NPCDeportmentTest : public ObjectsTest
{
protected:
    NPCDeportmentTest()
    {
        BringNPC(Han); // in the middle of the map, looking to +z
        Play();
    }
    NPC& GetNPC() { return *Objects.FindNPC(Han); }
    void StepTo(float x)
    {
        Objects.GetMainPlayer().SetPosition({x, 0, 0});
        // Setting the position is followed by this notice, from which the NPC learns that the
        // player has come or gone.
        MapManager::Instance().NotifyMainPlayerStep();
    }
};
}

TEST_F(NPCDeportmentTest, StretchesNowAndThen)
{
    int stretches = 0;
    for (uint64_t end = Clock::Milliseconds() + 200'000; Clock::Milliseconds() < end;)
    {
        Play();
        stretches += GetNPC().GetAction() == ObjectAction::Idle2;
    }
    // The bounds fit one stretch in 10 to 21 seconds: in whole numbers, 200 / 21 is 9 and 200 / 10
    // is 20.
    EXPECT_GE(stretches, 200 / 21);
    EXPECT_LE(stretches, 200 / 10);
    EXPECT_FALSE(GetNPC().WalkOnTo({5, 5}));
}

TEST_F(NPCDeportmentTest, ComesBackAfterAnotherBehaviour)
{
    const DeportmentState* usual = GetNPC().GetCurrentDeportment();
    EXPECT_TRUE(usual);
    GetNPC().SetDeportment(Ref<DeportmentState>(new NPCDeportment));
    EXPECT_NE(GetNPC().GetCurrentDeportment(), usual);
    // Taking the other behaviour away is enough: the next Play brings back the very same object as
    // before, not a new one of its kind.
    GetNPC().SetDeportment(nullptr);
    Play();
    EXPECT_EQ(GetNPC().GetCurrentDeportment(), usual);
}

TEST_F(NPCDeportmentTest, WhoeverIsSpokenToLooksAtThePlayer)
{
    TargetGameObjectManager& targets = TargetGameObjectManager::Instance();
    targets.SetUp();
    NPCDeportmentMgr::BeginAnew().SetUp();
    const auto stepTo = [&](float x)
    {
        StepTo(x);
        return GetNPC().GetDirection();
    };
    const float ahead = 0, aside = GetFacing({1, 0});
    // Nearness alone does not turn it; it must also be the target. The limit lies between 9 and 11
    // units, as the steps below show.
    EXPECT_EQ(stepTo(5), ahead);
    targets.SelectTarget(&GetNPC());
    EXPECT_EQ(GetNPC().GetDirection(), aside);
    EXPECT_EQ(stepTo(11), ahead);
    EXPECT_EQ(stepTo(9), aside);

    // It is the target already, so this click speaks to it: one gesture, after which it stands
    // idle again.
    ShowLayerEventList::Instance().Notify([](ShowLayerEvent& view)
                                          { view.OnMouseObjects(MouseButton::LeftDown, std::array{Han}, {}); });
    EXPECT_EQ(GetNPC().GetAction(), ObjectAction::Attack);
    Play();
    EXPECT_EQ(GetNPC().GetAction(), ObjectAction::Idle);

    targets.ClearTarget();
    EXPECT_EQ(GetNPC().GetDirection(), ahead);

    targets.SelectTarget(&GetNPC());
    TakeAway(Han);
    BringNPC(Han); // another one
    // The new NPC has the same id but was not selected, so it keeps looking ahead.
    EXPECT_EQ(stepTo(5), ahead);
}

TEST_F(NPCDeportmentTest, NearlyEachThirdWhoComesByHearsAWord)
{
    struct Bubbles : IPlayerNotices
    {
        void ShowMessage(const std::u16string& text, uint8_t areas, uint8_t, uint32_t speaker) override
        {
            // Only a bubble with this text from this NPC counts, so other messages cannot raise
            // the number.
            Count += areas == Bubble && speaker == Han && text == u"Hey!";
        }
        int Count = 0;
    } bubbles;
    SetPlayerNotices(&bubbles);
    NPCDeportmentMgr::BeginAnew().SetUp();
    for (int visit = 0; visit < 300; ++visit)
    {
        // One visit comes near and leaves again; the step to 11 is beyond the limit, so that the
        // next visit is a new one. A third of 300 would be 100, and the bounds leave room for
        // chance.
        for (const float x : {9, 5, 9, 11})
        {
            StepTo(x);
        }
    }
    EXPECT_GT(bubbles.Count, 50);
    EXPECT_LT(bubbles.Count, 135);
    // The receiver is a local variable, so it must be taken out before the test returns.
    SetPlayerNotices(nullptr);
}
