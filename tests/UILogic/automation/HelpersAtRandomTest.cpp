/*
 * Plays the game at random to find states from which it cannot recover. For up to 300 frames,
 * DoAnything moves the pointer, clicks and calls Act, which picks a wish of the player, a deed of
 * the practice server or a made-up message. The test also listens to the managers and acts from
 * within their notices. One test then ends the game on the spot; the other tidies up, waits until
 * the player is free and expects fighting and walking to work again. Steps that need time go
 * through Watch, which gives up after a minute of game time.
 */
#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageSubject.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/automation/AutoPickLogic.h"
#include "logic/automation/BattleHelpManager.h"
#include "logic/automation/RepetitionLogic.h"
#include "logic/mount/MountManager.h"
#include "logic/prologue/PrologueSceneManager.h"
#include "logic/quest/QstManager.h"
#include "logic/skill/SkillMgr.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/things/Things.h"
#include "session/ChangeLineLogic.h"
#include "Show/object/HVObject.h"
#include "tests/EmptyOpenGl.h"
#include "tests/records/RawRecord.h"
#include "tests/UILogic/RandomGame.h"
#include "UILogic/automation/BattleHelpUI.h"
#include "UILogic/trade/StallProviderUI.h"

namespace
{
constexpr glm::vec2 Den(-32, 3); // of the young wolves
// Potions, food, what wolves leave, eggs, food for pets, incense and a ticket.
constexpr uint32_t Things[] = {8001, 8002, 8003, 8010, 8011, 8100, 8200, 8205, 8207, 8212, 8240, 8241};
// A number that stands here twice is meant to be drawn more often.
constexpr uint16_t Notices[] = {26100, 26100, 26101, 26102, 29600, 29602, 25600,
                                25601, 25602, 25604, 25605, 25610, 10011, 16005};

// A player for whom the game fights, drinks and plays scenes, who does anything else meanwhile, and a server that says
// what it likes of it.
class HelpersAtRandomTest : public Screen,
                            public RandomGame,
                            public IAutoFightEvent,
                            public ISkillEvent,
                            public IMapEvent
{
protected:
    HelpersAtRandomTest()
    {
        Screen::Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        EXPECT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
        EnterWorld();
        GrowUp();
        // Five of each go into the bag, one kind to a slot, from slot 0 up to slot 11.
        for (int32_t slot = 0; const uint32_t thing : Things)
        {
            World->Get<PracticeThings>().Change({ContainerType::NormalBag, slot++},
                                                World->Get<PracticeThings>().GetTable().Make(thing, 5));
        }
        World->MovePlayer(1, Den);
        // Listening begins last, so that entering the world and growing up set off no random acts.
        AutoFightLogic::Instance().AddListener(this);
        SkillMgr::Instance().AddListener(this);
        MapManager::Instance().AddListener(this);
    }
    // The managers outlive the test and must not keep pointers to it.
    ~HelpersAtRandomTest() override { StopListening(); }

    static Player& GetHero() { return GetMainPlayer(); }
    // The role is replaced as a whole, so name and look have to be handed back to keep them.
    static void GrowUp() { GetHero().SetRole({.Name = GetHero().GetName(), .Level = 60, .Look = GetHero().GetLook()}); }
    // Any stays below its argument, so each offset runs from -15 to 14: x from -47 to -18, y from
    // -12 to 17.
    glm::vec2 AnyPlace() { return Den + glm::vec2(float(Any(30)) - 15, float(Any(30)) - 15); }
    // One in ten is just some number, which may belong to no thing at all.
    uint32_t AnyThing() { return Any(10) == 0 ? Any(9000) : AnyOf(Things); }
    uint16_t AnySkill()
    {
        const std::vector<uint16_t>& skills = SkillMgr::Instance().GetClassSkills();
        // The empty list is tested first, because there would be nothing to pick by index.
        return skills.empty() || Any(10) == 0 ? uint16_t(Any(9)) : skills[Any(uint32_t(skills.size()))];
    }

    // Of the right length or cut short. Small numbers make sense more often.
    void HearAnything()
    {
        constexpr size_t most = 128;
        RawRecord record(AnyOf(Notices));
        // The hero's id stands twice, since a message about a stranger would often be dropped
        // early.
        record.At(4).Write(AnyOf({GetHero().GetId(), GetHero().GetId(), Any(3), Any(UINT32_MAX)}));
        for (size_t offset = 8; offset < most; offset += 4)
        {
            // A third of the words may be anything. Two ninths hold one byte moved by 0, 8, 16 or
            // 24 bits, so that a small field in the middle of a word is met as well: 5 moved by 16
            // is 0x50000. The rest are 0 to 3.
            record.At(offset).Write(Any(3) == 0 ? Any(UINT32_MAX) : Any(3) == 0 ? Any(256) << 8 * Any(4) : Any(4));
        }
        Receive(record, Any(10) == 0);
    }
    // Hands the record to the client as if it had come over the net. The practice server knows
    // nothing of it, so the two may disagree afterwards.
    void Receive(RawRecord& record, bool isCut = false)
    {
        const auto bytes = record.Finish();
        // A cut record keeps its header. Any gives at most the size less 4, so the cut stays
        // within the record as long as the header has no more than 4 bytes.
        const size_t size = isCut ? NetMessage::HeaderSize + Any(uint32_t(bytes.size()) - 3) : bytes.size();
        DataStreamControlManager::Instance().OnNetMessage(NetMessage(bytes.first(size)));
    }
    // He is there at once, or anew.
    void BePlaced()
    {
        const glm::vec2 place = AnyPlace();
        const uint16_t map = AnyOf<uint16_t>({1, 99});
        const bool isKnown =
            World->Get<PracticeFighters>().Find(GetHero().GetId()).has_value(); // or he is about to get another id
        // The first two cases tell the client alone that he is elsewhere, while the last one moves
        // him on the server too.
        switch (Any(4))
        {
        case 0:
        {
            if (!isKnown)
            {
                return;
            }
            RawRecord record(10006);
            record.At(4).Write(GetHero().GetId());
            record.At(8).Write(GetHero().GetRoleId());
            record.At(12).Write(place.x);
            record.At(20).Write(place.y);
            record.At(24).Write(map);
            record.At(70).Write(uint8_t(Any(2)));
            return Receive(record);
        }
        case 1:
        {
            RawRecord record(15008);
            record.At(8).Write(place.x);
            record.At(16).Write(place.y);
            record.At(22).Write(map);
            return Receive(record);
        }
        case 2: return void(ChangeLineLogic::Instance().RequestChangeLine(uint8_t(1 + Any(2))));
        default: return World->MovePlayer(map, place);
        }
    }

    void Choose()
    {
        AutoFightLogic& fight = AutoFightLogic::Instance();
        BattleHelpManager& help = BattleHelpManager::Instance();
        const auto slot = BattleHelpSlot(Any(BattleHelpSlotCount));
        switch (Any(10))
        {
        case 0:
        {
            // Begins with the options in force, so that those not drawn here, such as the
            // intervals, stay as they are.
            AutoFightOptions options = fight.GetOptions();
            options.UsesSkills = Any(2) == 0;
            options.UsesEnergyItem = Any(2) == 0;
            options.ReturnsToAnchor = Any(2) == 0;
            options.EnergyThreshold = uint16_t(Any(200));
            options.Radius = uint16_t(Any(31));
            return fight.SetOptions(options);
        }
        case 1: return fight.SetItem(AnyThing());
        case 2:
        // Two of the ten numbers lead here, so skills are put in and replaced more often than the
        // options change.
        case 3: return fight.SetSkill(Any(5), AnySkill());
        case 4: return AutoPickLogic::Instance().SetPickEnabled(Any(3) != 0);
        case 5: return help.RequestService();
        case 6: return BattleHelpUI::Instance().Toggle();
        // Up to 149 on purpose: the window would stop at 100, but this call goes past it.
        case 7: return help.SetUnit(slot, {Any(4) != 0, Any(5000), Any(150)});
        default: return help.SetShortcut(slot, AnyThing());
        }
    }

    void MeetOthers()
    {
        TeamLogic& team = TeamLogic::Instance();
        OwnStall& stall = StallManager::Instance().GetOwn();
        switch (Any(10))
        {
        case 0: return team.CreateTeam();
        case 1: return team.InvitePlayer(u"Lin");
        case 2: return team.RequestFollow();
        // One number serves both, since following has to be given up by another call than the
        // team.
        case 3: return team.IsFollowing() ? team.StopFollow() : team.LeaveTeam();
        case 4: return TradeManager::Instance().RequestTrade(u"Mei");
        case 5: return TradeManager::Instance().Cancel();
        case 6: StallProviderUI::Instance().Show(); return stall.Open(u"Buns");
        case 7: return stall.Close();
        default:
            // He may be standing where there is no keeper, and then nothing happens.
            if (NPC* keeper = GameObjectManager::Instance().FindNPC(FindVillager("Keeper")))
            {
                NPCTalkManager::Instance().TalkTo(*keeper);
            }
        }
    }

    void Act() override
    {
        Stay();
        AutoFightLogic& fight = AutoFightLogic::Instance();
        PracticeFighters& fighters = World->Get<PracticeFighters>();
        // The numbers 22 to 25 have no case of their own, so 4 of 26 acts are made-up messages.
        switch (Any(26))
        {
        case 0:
        case 1:
        case 2: return fight.Start();
        // Stopping is twelve times rarer than starting (1 in 104 against 3 in 26), so that the
        // fight is often running when something else happens.
        case 3: return Any(4) == 0 ? fight.Stop() : void();
        case 4:
        case 5:
        case 6: return Choose();
        // Kept rare, as each change of place interrupts what is going on.
        case 7: return Any(4) == 0 ? BePlaced() : void();
        case 8: return fighters.GiveStatus(GetHero().GetId(), uint16_t(1 + Any(6)), Any(5));
        // One blow in four takes 1000, the others less than 100, so he can fall at once or little
        // by little.
        case 9: return fighters.Hurt(GetHero().GetId(), Any(4) == 0 ? 1000 : Any(100));
        case 10: return GameObjectDeadHandler::Instance().RequestRevive(ReviveMode::SafePlace);
        case 11: return MountManager::Instance().CallMount();
        case 12: return void(ObjectWalk::Instance().WalkTo(AnyPlace()));
        case 13: return void(Any(3) == 0 && PrologueSceneManager::Instance().StartFlight());
        case 14: return MeetOthers();
        case 15: return QstManager::Instance().GoToQuestPlace(1 + Any(3), QuestSpot::Giver);
        case 16: return void(TargetGameObjectManager::Instance().SelectNext(Any(2) == 0));
        case 17: return AutoPickLogic::Instance().PickNearby();
        // The skill may be one he doesn't have and there may be no target, so a refusal is
        // expected and ignored.
        case 18: return void(SkillMgr::Instance().UseSkill(AnySkill(), {.WalksCloser = true, .IsTold = true}));
        case 19: return RepetitionLogic::Instance().RequestActivate();
        case 20:
        case 21: return PressAnyKey();
        default: return HearAnything();
        }
    }
    // Acting from within a notice tries out the hardest moment: the manager that calls is still in
    // the middle of its own work when the fight is stopped or the map is changed.
    void OnAutoFightChanged() override { ActInside(); }
    void OnSkillLearned(uint16_t, uint8_t) override { ActInside(); }
    void OnMapUnloading() override { ActInside(); }
    void OnMapLoaded(const glm::vec3&) override { ActInside(); }
    void OnSkillCast(GameObject& caster, uint16_t, std::span<const uint32_t>) override
    {
        // The comparison counts as 0 or 1, so the casts of others add nothing.
        Blows += &caster == &GetHero();
        ActInside();
    }

    void DoAnything()
    {
        // Ends at the first failure, before later frames bury its cause.
        for (int frame = 0; frame < 300 && !HasFailure(); ++frame)
        {
            const UI::GUIPoint point = AnyPointOnScreen();
            // The pointer moves in each frame, even without a click, so that things under it are
            // hovered over as well.
            Screen::Window.Cursor = {int32_t(point.X), int32_t(point.Y)};
            Any(5) == 0 ? ClickAt(point) : void();
            Any(2) == 0 ? Act() : void();
            // A question often stays open for some frames, so that other things happen behind it.
            Any(5) == 0 ? GetMessageBox().Close() : void();
            // Half of the choices are longer than a frame, as when the game stutters.
            PlayFor(FrameTime * AnyOf({1, 1, 5, 20}));
            Screen::Window.HandleMessages(0);
        }
        // The acts from within notices end here too. Otherwise they would disturb the tests while
        // they put things in order.
        Depth = UINT32_MAX; // from now on, nobody does anything else
    }

    // In frames of the usual length.
    template <typename Condition>
    void Watch(Condition condition)
    {
        constexpr int32_t longest = 60'000;
        for (int32_t time = 0; !condition(); time += FrameTime)
        {
            // Leaves Watch but not the test that called it, which goes on with its next step after
            // the failure.
            ASSERT_LT(time, longest);
            PlayFor(FrameTime);
        }
    }

    // Nothing plays, and he can do what he likes.
    static bool IsFree()
    {
        // Another control than the user's is in charge during scenes, so this has to be the first
        // thing to have come back.
        auto& controls = DataStreamControlManager::Instance();
        const PrologueScreen& screen = PrologueSceneManager::Instance().GetScreen();
        return controls.GetCurrentControl() == &controls.GetUserControl() && !MapManager::Instance().IsChangingMap() &&
               screen.GetDarkness() == 0 && screen.GetPicture() == 0 && UI::GUIManager::Instance().IsVisible() &&
               GetHero().CanAct() && GetHero().GetModel();
    }

    uint32_t Blows = 0;
};
}

TEST_F(HelpersAtRandomTest, TheGameMayEndAtAnyTime)
{
    const EmptyOpenGl empty;
    DoAnything();
    // Nothing is tidied up before: fights, walks, trades or scenes may still be under way.
    Machine.SetState(nullptr);
}

// Whatever has happened, he can go on by hand, and have the game fight for him.
TEST_F(HelpersAtRandomTest, AllIsWellInTheEnd)
{
    const EmptyOpenGl empty;
    DoAnything();
    // Called in each frame until he is free. It closes what asks him, skips a scene that waits for
    // a key and has him revived, as one of these may appear after another is gone.
    const auto comeBack = [this]
    {
        GetMessageBox().Close();
        PrologueSceneManager::Instance().GetScreen().AwaitsKey() ? PressKey(VK_ESCAPE) : void();
        GameObjectDeadHandler& dead = GameObjectDeadHandler::Instance();
        dead.HasMainPlayerFallen() ? dead.RequestRevive(ReviveMode::SafePlace) : void();
        return IsFree();
    };
    Watch(comeBack);
    // Takes back what the random acts may have left open: trade, stall, team and walk.
    TradeManager::Instance().Cancel();
    StallManager::Instance().GetOwn().Close();
    StallProviderUI::Instance().Hide();
    TeamLogic::Instance().LeaveTeam();
    ObjectWalk::Instance().StopWalk(GetHero());
    // Goes through the server, so that both sides agree again on where he is.
    World->MovePlayer(1, Den);
    // Without this pause he could count as free before the move has even reached the client.
    PlayFor(1000);
    Watch(comeBack);
    // A made-up message may have changed his role meanwhile.
    GrowUp();

    AutoFightLogic& fight = AutoFightLogic::Instance();
    fight.SetOptions({});
    // A start may be refused or ended soon after, so it is tried again in about one of 50 frames
    // while the fight isn't running. The fight may also fell him, hence the call to comeBack,
    // whose answer doesn't matter here.
    Watch(
        [&]
        {
            comeBack();
            Any(50) == 0 && !fight.IsRunning() ? fight.Start() : void();
            return fight.IsRunning();
        });
    // Casts from the random part must not count. The wait then ends with the sixth new one.
    Blows = 0;
    Watch([&] { return Blows > 5; });
    fight.Stop();
    Watch(comeBack);
    bool hasArrived = false;
    // A walk that is cut short leaves hasArrived false and him standing, so the next frame sends
    // him off again. The flag lives outside the lambda because the answer comes frames later.
    const auto walk = [&]
    {
        if (!hasArrived && !GetHero().IsOnTheWay()) // what he still picked up has ended the walk before
        {
            EXPECT_TRUE(
                ObjectWalk::Instance().WalkTo(Den, ObjectWalk::ThisMap, [&](bool arrived) { hasArrived = arrived; }));
        }
        return hasArrived;
    };
    Watch(walk);
}
