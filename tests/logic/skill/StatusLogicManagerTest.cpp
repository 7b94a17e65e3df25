/*
 * Sends status records to the hero through the practice server and checks what they do to his
 * walking, his status list and the texts that float up. The fixture is itself the listener for
 * those texts and keeps them in order. The steps of the test build on each other: the frozen hero
 * of the first step is the one whose cancelling is asked for later.
 */
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/skill/StatusLogicManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/effect/FloatText.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "tests/session/PracticeGame.h"

namespace
{
class StatusLogicManagerTest : public PracticeGame, protected IFloatTextEvent
{
protected:
    static constexpr uint16_t Poison = 1, Frozen = 3;

    void OnFloatText(const GameObject&, std::u16string_view text, FloatTextLane, uint32_t) override
    {
        Texts.emplace_back(text);
    }

    void Give(uint16_t status, int32_t seconds)
    {
        Server.Send(StatusAdded{GetHero().GetId(), {.Status = status, .Seconds = seconds}});
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }

    std::vector<std::u16string> Texts;
};
}

TEST_F(StatusLogicManagerTest, AStatusHoldsThePlayerUntilItsEnd)
{
    EnterWorld();
    FloatTextList::Instance().Add(this);
    const ObjectWalk& walk = ObjectWalk::Instance();
    const StatusManager& statuses = GetHero().GetStatusManager();
    PlayUntil([&] { return walk.CanMainPlayerWalk(); });
    // He has to be on his way when the status comes, or the empty list of steps below would prove
    // nothing.
    GetHero().WalkOnTo(GetHero().GetGroundPosition() + glm::vec2(0, 5));
    Give(Frozen, 3);
    PlayUntil([&] { return statuses.CannotAct(); });
    EXPECT_TRUE(GetHero().GetMoveSteps().IsEmpty());
    EXPECT_FALSE(walk.CanMainPlayerWalk());

    // Zero seconds bring the immunity text and leave no status behind.
    Give(Poison, 0);
    PlayUntil([&] { return !Texts.empty(); });
    EXPECT_EQ(Texts.back(), GetMessageText("Immunity"));
    EXPECT_FALSE(statuses.FindStatus(Poison));
    Server.Send(StatusNumber{.Object = GetHero().GetId(), .Status = Poison, .Kind = 47, .Value = -0.25f});
    PlayUntil([&] { return Texts.size() == 2; });
    // The value is a share of his hit points: with 200 of them, -0.25 shows as "-50".
    EXPECT_EQ(Texts.back(), Format(u"-%u", GetHero().GetHP() / 4));

    size_t wishes = 0;
    Server.On<CancelStatusRequest>(
        [&](const CancelStatusRequest& request)
        {
            ++wishes;
            // The hero walks again only after this answer; the count shows that one cancel makes
            // one request.
            Server.Send(StatusRemoved{request.Player, request.Status});
        });
    StatusLogicManager::Instance().RequestCancel(Frozen);
    PlayUntil([&] { return walk.CanMainPlayerWalk(); });
    EXPECT_EQ(wishes, 1u);

    // A hundred seconds are long enough that death, and not the time running out, ends the status.
    World->Get<PracticeFighters>().GiveStatus(GetHero().GetId(), Frozen, 100);
    PlayUntil([&] { return statuses.CannotAct(); });
    World->Get<PracticeFighters>().Hurt(GetHero().GetId(), UINT32_MAX); // the dead have none
    PlayUntil([&] { return !statuses.CannotAct(); });
}
