/*
 * Plays the hero's mount in the running game: getting on and off with R, what takes him off, and
 * what the mount manager allows. R works as a switch, so a test has to know whether he rides
 * before it presses the key. Success is read from his model and speed together, because a status
 * can hide the horse and leave its speed.
 */
#include "logic/mount/MountGridManager.h"
#include "logic/mount/MountManager.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "session/ChangeLineLogic.h"
#include "Show/object/HVObject.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"

namespace
{
constexpr uint16_t WolfShape = 4, Frozen = 3, Healing = 102;
constexpr float Walking = 0.09f, Riding = 0.15f;
constexpr uint32_t Saddle = 8230;

class RidingTest : public SteppingScreen, public WorkGame
{
protected:
    static MountGridManager& GetMounts() { return MountGridManager::Instance(); }
    void PressR()
    {
        // Pressed sooner after another skill, the key could be lost.
        PlayFor(200); // between two skills
        PressKey('R');
    }
    // He must be on foot, for while he rides the same key takes him off and the wait would not
    // end.
    void GetOn()
    {
        PressR();
        PlayUntil([] { return IsSeen("horse_00.idx", Riding); });
    }
    // What carries him, and how fast he goes.
    static bool IsSeen(const char* mount, float speed)
    {
        // For a moment there may be no model, as when he comes to another map. That counts as not
        // seen, so a wait goes on. On foot the mount's file is the empty name, and the speed has
        // to match exactly.
        const HVObject* model = GetHero().GetModel();
        return model && model->GetDesc().MountFile.Get() == mount && GetHero().GetSpeed() == speed;
    }
};
}

TEST_F(RidingTest, HeStaysInTheSaddleWhereverHeGoes)
{
    // Place 0 is the first place and not a sign for none; R needs an equipped mount.
    PlayUntil([] { return GetMounts().GetEquippedGrid() == 0u; });
    GetOn();
    GoTo(MeadowPlaces::Pier);
    PlayUntil([] { return IsSeen("horse_00.idx", Riding); });
    // The old hero still rides and would satisfy the wait at once. On the other line he has a new
    // number, so the test waits for that as well.
    const uint32_t id = GetHero().GetId();
    ChangeLineLogic::Instance().RequestChangeLine(2);
    PlayUntil([=] { return GetHero().GetId() != id && IsSeen("horse_00.idx", Riding); });
    ReturnToWorld();
    PlayUntil([] { return HasArrived() && IsSeen("horse_00.idx", Riding); });
    PressR();
    PlayUntil([] { return IsSeen("", Walking); });
}

TEST_F(RidingTest, HisLookAndSpeedComeBackAfterEachStatus)
{
    GetOn();
    PracticeFighters& fighters = World->Get<PracticeFighters>();
    // Taken while he sits on the horse, so that it is compared with the same look later.
    const float nameHeight = GetHero().GetModel()->GetDesc().NameHeight;
    fighters.GiveStatus(GetHero().GetId(), WolfShape, 2);
    // The changed kind of model shows that the status has come; before that he still looks as he
    // did.
    PlayUntil([] { return GetHero().GetModel()->GetDesc().Kind == HVObjectDesc::NormalModel; });
    EXPECT_TRUE(IsSeen("", Riding)) << "no wolf sits on a horse";
    PlayUntil([] { return IsSeen("horse_00.idx", Riding); });
    EXPECT_EQ(GetHero().GetModel()->GetDesc().NameHeight, nameHeight);

    fighters.GiveStatus(GetHero().GetId(), Frozen, 2);
    // The key has to fall while the status holds. Afterwards the test waits for its end, when a
    // press that had merely been put off would take effect.
    PlayUntil([] { return GetHero().GetStatusManager().CannotAct(); });
    PressR();
    PlayUntil([] { return !GetHero().GetStatusManager().CannotAct(); });
    EXPECT_TRUE(IsSeen("horse_00.idx", Riding)) << "he could not get off";

    // Using this skill takes him off without R.
    SkillMgr::Instance().UseSkill(Healing, {});
    PlayUntil([] { return IsSeen("", Walking); });
    GetOn();
    fighters.Hurt(GetHero().GetId(), 10'000);
    PlayUntil([] { return !GetHero().CanAct() && IsSeen("", Walking); });
    // A press while he lies dead must not put him on the horse after his revival, which the look
    // on foot confirms.
    PressR();
    GameObjectDeadHandler::Instance().RequestRevive(ReviveMode::SafePlace);
    PlayUntil([] { return GetHero().CanAct(); });
    EXPECT_TRUE(IsSeen("", Walking));
    // Neither death nor the useless press may keep him from riding again.
    GetOn();
}

TEST_F(RidingTest, AMountIsMadeStrongerAndSetFree)
{
    Carry({Make(Saddle, 3)});
    SetMoney(1'200);
    GetOn();
    GetMounts().RequestAbandon(0);
    ExpectTold("Mount_Prompt_12"); // he sits on it
    GetMounts().RequestStrengthen(0);
    // No time passes between the two requests, so the second meets the first still unanswered and
    // is refused.
    GetMounts().RequestStrengthen(0); // one click too many
    ExpectTold("Mount_Prompt_20");
    PlayFor(100);
    EXPECT_EQ(GetMounts().GetGrid(0).Level, 2);
    // 1200 - 700 = 500 was paid, once and not twice, which agrees with level 2.
    EXPECT_EQ(GetMoney(), 700u);
    EXPECT_TRUE(IsSeen("horse_00.idx", Riding)) << "with the statuses of another level";
    GetMounts().RequestStrengthen(0);
    ExpectTold("Mount_Prompt_22");

    PressR();
    PlayUntil([] { return IsSeen("", Walking); });
    // The same request was refused in the saddle; on foot it goes through and leaves no mount
    // equipped, so R has nothing to call.
    GetMounts().RequestAbandon(0);
    ExpectTold("Mount_Prompt_10");
    EXPECT_FALSE(GetMounts().GetEquippedGrid());
    PressR();
    ExpectTold("Mount_Prompt_60");
    // Requests count places from 0, the texts from 1: 0 is told as place 1 and 5 as place 6.
    GetMounts().RequestEquip(0);
    EXPECT_EQ(TakeTold(), u"Place 1 is empty.");
    GetMounts().RequestEquip(5);
    EXPECT_EQ(TakeTold(), u"Place 6 is not open yet.");
}
