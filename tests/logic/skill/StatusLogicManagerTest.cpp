#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/skill/StatusLogicManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/effect/FloatText.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Record.h"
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

    void Tell(uint16_t record, uint16_t status, uint8_t kind, auto value)
    {
        PracticeRecord notice(record);
        notice.At(4).Write(GetHero().GetId());
        notice.At(8).Write(status);
        notice.At(10).Write(uint8_t(1));
        notice.At(11).Write(kind);
        notice.At(12).Write(value);
        Server.Send(notice.Finish());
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
    GetHero().WalkOnTo(GetHero().GetGroundPosition() + glm::vec2(0, 5));
    Tell(25001, Frozen, 0, 3);
    PlayUntil([&] { return statuses.CannotAct(); });
    EXPECT_TRUE(GetHero().GetMoveSteps().IsEmpty());
    EXPECT_FALSE(walk.CanMainPlayerWalk());

    Tell(25001, Poison, 0, 0);
    PlayUntil([&] { return !Texts.empty(); });
    EXPECT_EQ(Texts.back(), GetMessageText("Immunity"));
    EXPECT_FALSE(statuses.FindStatus(Poison));
    Tell(25004, Poison, 47, -0.25f);
    PlayUntil([&] { return Texts.size() == 2; });
    EXPECT_EQ(Texts.back(), Format(u"-%u", GetHero().GetHP() / 4));

    std::vector<std::byte> wish;
    Server.On(25002,
              [&](const NetMessage& request)
              {
                  wish.assign(request.GetData().begin(), request.GetData().end());
                  Server.Send(request.GetData());
              });
    StatusLogicManager::Instance().RequestCancel(Frozen);
    PlayUntil([&] { return walk.CanMainPlayerWalk(); });
    EXPECT_EQ(wish.size(), 12u);

    World->Get<PracticeFighters>().GiveStatus(GetHero().GetId(), Frozen, 100);
    PlayUntil([&] { return statuses.CannotAct(); });
    World->Get<PracticeFighters>().Hurt(GetHero().GetId(), UINT32_MAX); // the dead have none
    PlayUntil([&] { return !statuses.CannotAct(); });
}
