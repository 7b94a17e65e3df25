/*
 * Plays pets, mounts, souls, trade and the stall at random against the practice server and checks
 * that the game survives it and comes to rest. Both tests run DoAnything, where each frame is a
 * click at some point, two calls of Act and a short stretch of play. The fixture is also a pet
 * listener, so ActInside is called from within the pet notifications as well. One test then takes
 * the game's state away with everything still open. The other closes what may hold something,
 * waits, and compares locks, looks and speed.
 */
#include "core/message/MessageSubject.h"
#include "logic/artifact/ArtifactManager.h"
#include "logic/mount/MountGridManager.h"
#include "logic/mount/MountManager.h"
#include "logic/pet/PetActivityManager.h"
#include "logic/pet/PetFightManager.h"
#include "logic/pet/PetPropertyManager.h"
#include "logic/pet/PetSkillManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/trade/TradeManager.h"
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
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/pet/PetActivityWindows.h"
#include "UILogic/pet/PetSysMainUI.h"
#include "UILogic/pet/PetViewUI.h"
#include "UILogic/trade/StallProviderUI.h"

namespace
{
constexpr uint32_t YoungWolf = 3001;
constexpr int32_t HatchingPanel = 415000;
// HearAnything picks the kind of each made-up record from this list, so a new kind of notice is
// tried here only once its number is added.
constexpr uint16_t Notices[] = {26200, 26202, 26204, 26206, 26207, 26208, 26209, 26211, 26213, 26215, 26217,
                                26218, 26220, 26223, 26225, 26228, 26230, 26233, 28000, 28001, 28003, 28005,
                                28007, 28600, 28601, 28602, 28603, 28604, 28605, 28606, 28607};

// A player who does anything with his pets, mounts and souls, a server that takes and changes them at any time, and a
// listener that does the same in each of its calls.
class PetsAtRandomTest : public Screen, public RandomGame, public IPetEvent
{
protected:
    PetsAtRandomTest()
    {
        Screen::Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        EXPECT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
        EnterWorld();
        // Without a pet in the list AnyPet gives nothing but made-up numbers, so the run starts
        // only when a main pet is known.
        PlayUntil([] { return PetSysManager::Instance().GetMainPetId() != 0; });
        // The ranges hold 13, 5 and 1 kinds, which fill slots 0 to 18. AnySlot draws from 0 to 19,
        // so it can also name a slot that this loop has not filled.
        constexpr std::pair<uint32_t, uint32_t> kinds[] = {{8200, 8212}, {8220, 8224}, {8230, 8230}};
        for (int32_t slot = 0; const auto& [first, last] : kinds)
        {
            for (uint32_t thing = first; thing <= last; ++thing)
            {
                World->Get<PracticeThings>().Change({ContainerType::NormalBag, slot++},
                                                    World->Get<PracticeThings>().GetTable().Make(thing, 5));
            }
        }
        // Registered last, so that the waiting above is not disturbed by random acts.
        PetEventHub::Instance().Add(this);
    }

    uint32_t AnyPet()
    {
        // The list is read anew on each call, since pets come and go during the run. The test for
        // an empty list comes first and also keeps the index draw from being made with a size of
        // 0. One call in twenty gives a number below 10'000 even when there are pets, so requests
        // for unknown pets are tried too.
        const std::vector<Ref<PetData>>& pets = PetSysManager::Instance().GetPetList();
        return pets.empty() || Any(20) == 0 ? Any(10'000) : pets[Any(uint32_t(pets.size()))]->Id;
    }
    int32_t AnySlot() { return int32_t(Any(20)); }
    static Player& GetHero() { return GetMainPlayer(); }

    // Of the right length or cut short. Small numbers make sense more often.
    void HearAnything()
    {
        constexpr size_t most = 8 + 2 * 356;
        RawRecord record(AnyOf(Notices));
        // Half of the records name a pet in the style of AnyPet; purely random numbers would
        // hardly ever meet one that exists.
        record.At(4).Write(Any(2) == 0 ? AnyPet() : Any(8));
        for (size_t offset = 8; offset < most; offset += 4)
        {
            // Two words in three are 0 to 3. The others hold one random byte at a random place: 5
            // moved by 16 bits is 327680, and 200 moved by 24 bits is negative for whoever reads
            // it as signed.
            record.At(offset).Write(Any(3) == 0 ? Any(256) << 8 * Any(4) : Any(4));
        }
        const auto bytes = record.Finish();
        // A shortened record keeps its whole header, because the header's size is the least that
        // can be drawn. The cut may fall in the middle of a field.
        const size_t size = Any(10) == 0 ? NetMessage::HeaderSize + Any(uint32_t(bytes.size()) - 3) : bytes.size();
        MessageSubject::Instance().SetMessage(NetMessage(bytes.first(size)));
    }

    void Travel()
    {
        Any(2) == 0 ? void(ChangeLineLogic::Instance().RequestChangeLine(uint8_t(1 + Any(2))))
                    : MapManager::Instance().ChangeMap(1, {});
    }

    void Ride()
    {
        MountGridManager& mounts = MountGridManager::Instance();
        PracticeFighters& fighters = World->Get<PracticeFighters>();
        // The draws 5 to 8 have no case of their own, so four rides in nine call the mount. Harm
        // and revival are among the cases, so he may fall and rise again while mounted.
        switch (Any(9))
        {
        case 0: return mounts.RequestEquip(Any(MountGridCount));
        case 1: return Any(5) == 0 ? mounts.RequestAbandon(Any(MountGridCount)) : void();
        case 2: return mounts.RequestStrengthen(Any(2));
        case 3: return fighters.GiveStatus(GetHero().GetId(), uint16_t(1 + Any(6)), int32_t(Any(5)));
        case 4: return fighters.Hurt(GetHero().GetId(), Any(100));
        case 5: return GameObjectDeadHandler::Instance().RequestRevive(ReviveMode::SafePlace);
        default: return MountManager::Instance().CallMount();
        }
    }
    void WorkOnSouls()
    {
        ArtifactManager& souls = ArtifactManager::Instance();
        // Drawn apart from what is open at the moment, so Request may name a window other than the
        // one Open has shown.
        const auto window = int32_t(2 + Any(3));
        switch (Any(6))
        {
        case 0: return souls.Open(window);
        case 1: return souls.Close();
        case 2: return souls.Remove(int32_t(Any(4)));
        case 3: return souls.Request(window, Any(ArtifactHoleCount));
        default: return void(souls.Put({ContainerType::NormalBag, AnySlot()}, int32_t(Any(4))));
        }
    }
    void OfferPet()
    {
        TradeManager& trade = TradeManager::Instance();
        OwnStall& stall = StallManager::Instance().GetOwn();
        // Trade and stall are mixed on purpose within one switch: the same pet can be put into
        // both, in either order, and each of them can be closed, locked or confirmed in between.
        switch (Any(10))
        {
        case 0: return trade.RequestTrade(u"Mei");
        case 1: return trade.RemovePet(Any(4));
        case 2: return Any(2) == 0 ? trade.Cancel() : void(trade.Lock(0));
        case 3: return trade.Confirm();
        case 4:
            StallProviderUI::Instance().Show(); // he does it in that window
            return stall.Open(stall.GetName());
        case 5: return stall.Close();
        case 6:
        case 7: return stall.PutPet(AnyPet(), Any(300));
        default: return trade.PutPet(AnyPet());
        }
    }

    void Act() override
    {
        Stay();
        PetSysManager& pets = PetSysManager::Instance();
        const ThingPlace thing{ContainerType::NormalBag, AnySlot()};
        // Cases 0 to 22 are named and the draws 23 to 26 fall to HearAnything, which thus gets
        // four acts in 27. A new case must raise the 27 as well, or it takes its share from there.
        switch (Any(27))
        {
        case 0: return PetEventHub::Instance().NotifyHatchingWanted(thing);
        case 1:
            // RequestCatch is given only the thing from the bag, so the wolf has to be the
            // selected target before it is called.
            TargetGameObjectManager::Instance().SelectTarget(GameObjectManager::Instance().FindObject(YoungWolf));
            return pets.RequestCatch(thing);
        case 2: return pets.AskReleasePet(AnyPet());
        case 3: return Any(2) == 0 ? pets.RequestRecall() : pets.RequestCallOut(AnyPet());
        case 4: return pets.RequestRestore(AnyPet(), AnyOf({PetNeed::HP, PetNeed::MP, PetNeed::Energy}));
        // Thing 8211 is one of those the constructor lays into the bag, in slot 11.
        case 5: return pets.AskArtifice(AnyPet(), 8211, uint16_t(Any(4)));
        case 6: return OfferPet();
        case 7: return PetSkillManager::Instance().Open(int32_t(Any(2)));
        case 8: return void(PetSkillManager::Instance().Put(thing, int32_t(Any(2))));
        case 9: return PetSkillManager::Instance().RequestLearn(AnyPet());
        case 10: return PetSkillManager::Instance().RequestLock(AnyPet(), Any(12));
        case 11:
            return Any(2) == 0 ? PetWorkUI::Instance().OpenFor(AnyPet()) : PetDrillUI::Instance().OpenFor(AnyPet());
        case 12: return PetActivityManager::Instance().AskStop(AnyPet());
        case 13: return PetSysMainUI::Instance().ShowRenamePanel(AnyPet());
        case 14: return PetSysMainUI::Instance().Show();
        case 15: return PetExamineJobUI::Instance().Show();
        // One act in 270 travels. With 600 acts from the loop that makes about two journeys in a
        // run, which leaves long stretches of play between them.
        case 16: return Any(10) == 0 ? Travel() : void();
        case 17:
            return void(PetSkillManager::Instance().UseSkill(
                Any(12), GameObjectManager::Instance().FindObject(YoungWolf), Any(2) == 0));
        case 18:
        case 19: return Ride();
        case 20:
        case 21: return WorkOnSouls();
        case 22: return OfferPet();
        default: return HearAnything();
        }
    }
    void OnPetsChanged() override { ActInside(); }
    void OnPetCalled(uint32_t) override { ActInside(); }

    void DoAnything()
    {
        // Ends at the first failure, so that its message is not buried under those that follow
        // from it.
        for (int frame = 0; frame < 300 && !HasFailure(); ++frame)
        {
            const UI::GUIPoint point = AnyPointOnScreen();
            // The cursor is set to the point of the click, so that code asking the window for it
            // and code reading the message see the same place.
            Screen::Window.Cursor = {int32_t(point.X), int32_t(point.Y)};
            // A right button press and its release are drawn apart from each other, so one may
            // come without the other.
            Any(5) == 0 ? Mouse(AnyOf<uint32_t>({WM_RBUTTONDOWN, WM_RBUTTONUP}), point) : ClickAt(point);
            Act();
            Act();
            // A question is mostly left open for a click to answer, and one frame in five it is
            // closed without one.
            Any(5) == 0 ? GetMessageBox().Close() : void();
            PlayFor(FrameTime);
            Screen::Window.HandleMessages(0);
        }
        // What the tests do after the loop also changes pets, and must not set off random acts
        // again.
        StopListening();
    }
};
}

TEST_F(PetsAtRandomTest, TheGameMayEndAtAnyTime)
{
    const EmptyOpenGl empty;
    DoAnything();
    // Nothing is closed beforehand: the state goes while requests, windows and locks may still be
    // pending. The test has no check of its own, it is enough that this and the fixture's end are
    // survived.
    Machine.SetState(nullptr);
}

// Whatever has happened, nothing of his is held in the end, and he looks and walks as one who rides, or does not.
TEST_F(PetsAtRandomTest, AllIsWellInTheEnd)
{
    const EmptyOpenGl empty;
    DoAnything();
    GetMessageBox().Close();
    PetSkillManager::Instance().Close();
    ArtifactManager::Instance().Close();
    TradeManager::Instance().Cancel();
    StallManager::Instance().GetOwn().Close();
    StallProviderUI::Instance().Hide();
    Widget(HatchingPanel).SetVisible(false);
    // The clock jumps without the time being played out; the frames after it let whatever waits
    // for a time notice that it has passed.
    Clock::Advance(10'000);
    PlayFor(10 * FrameTime);
    World->MovePlayer(1, MeadowPlaces::Arrival); // where he hears of everything anew
    PlayUntil(
        []
        {
            GameObjectDeadHandler& dead = GameObjectDeadHandler::Instance();
            // He may have fallen during the random acts. The revival is asked for in each look
            // until it works, otherwise CanAct might never become true and the wait would not end.
            dead.HasMainPlayerFallen() ? dead.RequestRevive(ReviveMode::SafePlace) : void();
            return !MapManager::Instance().IsChangingMap() && GetHero().CanAct();
        });
    PlayUntil(
        []
        {
            const bool isRiding = GetHero().GetStatusManager().IsRiding();
            const bool isSeenRiding = !GetHero().GetModel()->GetDesc().MountFile.Get().empty();
            // Status, model and speed must agree: on foot all three say no, on a mount all three
            // say yes. It is waited for rather than checked once, as model and speed may follow
            // the status later.
            return isSeenRiding == isRiding && (GetHero().GetSpeed() > WalkSpeed) == isRiding;
        });
    for (const Ref<PetData>& pet : PetSysManager::Instance().GetPetList())
    {
        EXPECT_NE(pet->State, PetState::Locked) << pet->Id;
    }
    ThingContainers::Instance()
        .Get(ContainerType::NormalBag)
        .ForEachThing([](const ThingPlace& place, const Thing& thing)
                      { EXPECT_FALSE(thing.IsLocked()) << place.Slot << " by " << int(thing.GetLockState()); });
}
