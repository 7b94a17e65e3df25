/*
 * Tests the pet windows and managers against a practice server: hatching, catching, calling,
 * fighting, naming, working, teaching and turning a pet into a soul. Most steps follow one path: a
 * click or a script call sends a request, the things it needs are locked in the bag, and
 * PlayUntil() runs the game until the answer shows in the pet list or the world. Some tests hand
 * the client a notice directly or hold a request back, to reach states that the server would not
 * produce at that moment. Messages to the player pile up until TakeTold() collects them, so the
 * tests empty them before a step whose message counts.
 */
#include "core/config/ClientConfig.h"
#include "core/message/LongestAnswer.h"
#include "core/script/LuaSystem.h"
#include "gui/widget/GUIListBox.h"
#include "logic/activity/AddictionSystem.h"
#include "logic/pet/PetActivityManager.h"
#include "logic/pet/PetFightManager.h"
#include "logic/pet/PetSkillManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/Pet.h"
#include "practice/server/People.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/pet/PetActivityWindows.h"
#include "UILogic/pet/PetArtficeUI.h"
#include "UILogic/pet/PetSysMainUI.h"

namespace
{
constexpr uint32_t Egg = 8200, Snare = 8201, Nest = 8202, Meat = 8203, RiceBall = 8207, Book = 8209, JadeLock = 8210;
constexpr uint32_t YoungWolf = 3001;
constexpr int32_t PetRows = 410015, CallButton = 410017, Portrait = 416000, SkillBar = 416300;

// The player has a fox, which runs beside him.
class PetWindowsTest : public WorkGame
{
protected:
    // The fox arrives some time after the player, and the tests rely on it being there. What was
    // told on the way is thrown away, so that it does not mix with a test's own messages.
    PetWindowsTest()
    {
        PlayUntil([] { return FindObject() != nullptr; });
        TakeTold();
    }

    static const std::vector<Ref<PetData>>& GetPets() { return PetSysManager::Instance().GetPetList(); }
    // Null while the pet is recalled or has not yet arrived, though it is still in the list.
    static Pet* FindObject()
    {
        return GameObjectManager::Instance().Find<Pet>(PetSysManager::Instance().GetMainPetId());
    }
    // Runs the script function as the bag would, with the container and the slot as its arguments.
    static void Use(const char* script, int32_t slot)
    {
        LuaSystem::Instance().DoString(Format("%s(%d, %d)", script, int(ContainerType::NormalBag), slot));
    }
    // Lays the egg in slot 0 and locks it for the request. It returns once the list has grown, so
    // the new pet can be used at once.
    void HatchAnother()
    {
        const size_t count = GetPets().size();
        Lay(Bag(0), Egg);
        PetSysManager::Instance().RequestHatch(ThingLock(Bag(0), ThingLockState::Pet));
        PlayUntil([=] { return GetPets().size() > count; });
        TakeTold();
    }
    // The cast is to a reference, so an id that is no list box throws instead of giving a null
    // row.
    const UI::IGUIElement& GetRow(int32_t list, int32_t row)
    {
        return *dynamic_cast<UI::GUIListBox&>(Widget(list)).GetListItem(row);
    }
    void ChoosePet(int32_t row)
    {
        Click(GetRow(PetRows, row));
        PlayFor(FrameTime);
    }
};
}

TEST_F(PetWindowsTest, AnEggAndItsNestAreHeldUntilItHatches)
{
    constexpr int32_t inNest = 415001, without = 415002, cancel = 415006;
    // Slot 0 holds an egg, 1 the nest, 2 another egg and 3 a stack of five. ListLocked() names
    // container and slot, so " 1/0 1/1" is the first egg with the nest.
    Carry({Make(Egg), Make(Nest), Make(Egg), Make(Egg, 5)});
    Use("HatchEgg", 0);
    EXPECT_EQ(ListLocked(), " 1/0 1/1");
    // Another egg takes the place of the first: slot 0 is freed, slot 2 is locked and the nest
    // stays held.
    Use("HatchEgg", 2);
    EXPECT_EQ(ListLocked(), " 1/1 1/2") << "he has thought better of it";
    Click(Widget(cancel));
    EXPECT_EQ(ListLocked(), "");

    Use("HatchEgg", 0);
    Click(Widget(inNest));
    // The choice alone frees nothing. Both stay locked until the server has answered, and then
    // both slots are empty.
    EXPECT_EQ(ListLocked(), " 1/0 1/1");
    PlayUntil([] { return GetPets().size() == 2; });
    EXPECT_EQ(ListLocked() + Describe(Bag(0)) + Describe(Bag(1)), "");
    // The nest is used up, so its button is off and the rest hatch without one. The stack of five
    // has to cover MostPets less the two that he already has.
    for (size_t count = 3; count <= PetSysManager::MostPets; ++count)
    {
        Use("HatchEgg", 3);
        EXPECT_FALSE(Widget(inNest).IsEnable());
        Click(Widget(without));
        PlayUntil([=] { return GetPets().size() == count; });
    }
    TakeTold();
    Use("HatchEgg", 2);
    Click(Widget(without));
    EXPECT_EQ(TakeTold(), GetMessageText("PetSys_BirthFull"));
    EXPECT_EQ(ListLocked(), "");
}

TEST_F(PetWindowsTest, ASnareIsFreeWithoutAnAnswer)
{
    Carry({Make(Snare, 2)});
    Use("ThrowSnare", 0);
    EXPECT_EQ(TakeTold(), GetMessageText("PetSys_NoTarget"));
    EXPECT_EQ(ListLocked(), "");

    GoTo(MeadowPlaces::YoungWolves[0] + glm::vec2(2, 0));
    PlayUntil([] { return GameObjectManager::Instance().FindObject(YoungWolf); });
    TargetGameObjectManager::Instance().SelectTarget(GameObjectManager::Instance().FindObject(YoungWolf));
    // The request is held back, so no answer comes. The lock has to end by itself once the longest
    // wait for an answer is over.
    Keep(CatchPetRequest::Identifier);
    Use("ThrowSnare", 0);
    EXPECT_EQ(ListLocked(), " 1/0");
    Clock::Advance(LongestAnswer);
    PlayUntil([] { return ListLocked().empty(); });
}

TEST_F(PetWindowsTest, ItComesAndGoesWithTheServersWord)
{
    PetSysMainUI::Instance().Show();
    PlayFor(FrameTime);
    const uint32_t fox = GetPets().front()->Id;
    const auto isSeen = [this] { return FindObject() && Widget(Portrait).IsVisible() && Widget(SkillBar).IsVisible(); };
    PlayUntil(isSeen);
    // A pet that is out cannot be set free. It has to be refused here, as the steps below still
    // need the fox.
    PetSysManager::Instance().AskReleasePet(fox);
    EXPECT_EQ(TakeTold(), GetMessageText("PetSys_CallNoFree"));
    GoTo(MeadowPlaces::Smith);
    PlayUntil(isSeen);

    Click(Widget(CallButton));
    PlayUntil([this] { return !Widget(Portrait).IsVisible() && !Widget(SkillBar).IsVisible(); });
    EXPECT_FALSE(GameObjectManager::Instance().FindObject(fox));
    Click(Widget(CallButton));
    PlayUntil(isSeen);

    // The object goes with the notice itself, while the portrait and the skill bar need a few
    // frames to follow.
    TellGame(PetReleased{fox});
    EXPECT_FALSE(GameObjectManager::Instance().FindObject(fox));
    PlayUntil([this] { return !Widget(Portrait).IsVisible() && !Widget(SkillBar).IsVisible(); });
    EXPECT_EQ(Read(410060), u"");
}

TEST_F(PetWindowsTest, APetThatTakesItsOwnersIdStaysAlone)
{
    PlayUntil([] { return GameObjectManager::Instance().FindProxyPlayer(MeadowPeople::Lin); });
    // A pet under a player's id would make one id stand for two beings, so the notice must leave
    // no object behind.
    TellGame(PetArrival{.Owner = MeadowPeople::Lin, .Id = MeadowPeople::Lin});
    EXPECT_FALSE(GameObjectManager::Instance().FindObject(MeadowPeople::Lin));
}

TEST_F(PetWindowsTest, AnotherPlayersPetGoesWithoutHim)
{
    const auto findPet = [] { return PetObjectManager::FindPetOf(MeadowPeople::Mei); };
    PlayUntil([&] { return findPet() != 0; });
    TellGame(PetDismissed{findPet()});
    EXPECT_EQ(findPet(), 0u);
    EXPECT_TRUE(FindObject()) << "his own stays";
}

TEST_F(PetWindowsTest, ItFightsWithHimUnlessItWaits)
{
    PetFightManager& fights = PetFightManager::Instance();
    GoTo(MeadowPlaces::YoungWolves[0] + glm::vec2(2, 0));
    PlayUntil([] { return FindObject() && GameObjectManager::Instance().FindObject(YoungWolf); });
    GameObject& wolf = *GameObjectManager::Instance().FindObject(YoungWolf);
    const uint32_t fox = FindObject()->GetId();
    // Tells the client of a blow at the wolf as if the server had reported it, whoever the caster
    // is.
    const auto cast = [](uint32_t caster)
    {
        constexpr uint16_t blow = 1;
        TellGame(SkillCast{
            .Caster = caster, .Targets = {YoungWolf}, .Skill = blow, .Level = 1, .Hits = {{.Target = YoungWolf}}});
    };
    cast(GetHero().GetId());
    EXPECT_EQ(fights.GetTargetObjectId(), YoungWolf);
    PlayUntil([&] { return wolf.GetHP() < wolf.GetMaxHP(); });

    fights.SetPetMode(PetMode::Waits);
    // Neither a blow of the pet that arrives late nor a new one of its master may give a waiting
    // pet a target.
    cast(fox); // it was under way
    cast(GetHero().GetId());
    EXPECT_EQ(fights.GetTargetObjectId(), 0u);
    // The pet's skill may still be cooling down from the fight, and UseSkill() would then not
    // send.
    PlayUntil(
        []
        {
            return PetSkillManager::GetCoolDown(
                       *PetSkillManager::Instance().FindSkill(PetSysManager::Instance().GetMainPetId(), 1)) == 0;
        });
    // A direct order counts even while the pet waits, and sets its target again.
    EXPECT_EQ(PetSkillManager::Instance().UseSkill(1, &wolf, true), SkillUse::Sent);
    EXPECT_EQ(fights.GetTargetObjectId(), YoungWolf);
}

TEST_F(PetWindowsTest, HeIsAskedBeforeItBecomesASoul)
{
    constexpr uint32_t pearl = 8211, soul = 8220;
    const uint32_t fox = GetPets().front()->Id;
    const auto ask = [=] { PetSysManager::Instance().AskArtifice(fox, pearl, 3); };
    Carry({Make(pearl, 3)});
    // Money and pearls are exactly what it costs, so both must end at zero: nothing was taken for
    // the attempts that were refused or called off.
    SetMoney(PetConfig::Instance().GetArtificeCost(GetPets().front()->Level));
    ask();
    EXPECT_EQ(TakeTold(), GetMessageText("Pet_SysPetBusy"));
    PetSysManager::Instance().RequestRecall();
    PlayUntil([] { return !FindObject(); });
    ask();
    ASSERT_TRUE(IsAsked());
    // Escape declines, and the pet is still there when he is asked again. Only Return lets the
    // request go.
    PressKey(VK_ESCAPE);
    ask();
    EXPECT_EQ(GetPets().size(), 1u);
    PressKey(VK_RETURN);
    PlayUntil([] { return BagManage::Instance().CountThings(soul) == 1; });
    EXPECT_TRUE(GetPets().empty());
    EXPECT_EQ(BagManage::Instance().CountThings(pearl), 0u);
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::Money), 0u);
}

TEST_F(PetWindowsTest, TheirListMayLieInAWindowBeside)
{
    constexpr int32_t pets = 416508;
    // Writes a layout in which the list has a window of its own. The interface has to be loaded
    // again to use it, hence the lost connection and the return.
    Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "UI/XML/PetRefineryUI.xml", R"(
        <PetRefineryUI Type="Window" Rectangle="200,200,500,500"><NameText Type="Text"/></PetRefineryUI>
        <RefineryPetListWin Type="Window" Rectangle="510,200,700,500">
            <Pets Type="ListBox" ID="416508" Height="20" Rectangle="10,10,180,290"/>
        </RefineryPetListWin>)");
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    PlayUntil(HasArrived);
    HatchAnother();
    EXPECT_FALSE(Widget(pets).IsOnScreen());
    GoToNpc(Trainer, MeadowPlaces::Trainer);
    Choose(Trainer, 0, PetArtficeUI::Instance());
    PlayUntil([&] { return Widget(pets).IsOnScreen(); });
    // The name is set here only to tell the pets apart: if it appears in the other window, the
    // click has chosen the second row.
    PetSysManager::Instance().GetPetList()[1]->Name = u"Red";
    Click(GetRow(pets, 1));
    PlayFor(FrameTime);
    EXPECT_EQ(Widget("NameText").GetText(), u"Red");
}

TEST_F(PetWindowsTest, WhatItIsAtEndsWithIt)
{
    HatchAnother();
    const uint32_t young = GetPets()[1]->Id;
    const PetActivityManager& activities = PetActivityManager::Instance();
    Carry({Make(RiceBall), Make(Meat)});
    PetWorkUI::Instance().OpenFor(young);
    PlayFor(FrameTime);
    ItemBagsUI::Instance().Show();
    Fill({0});
    Click(Widget(412005));
    PlayUntil([&] { return activities.FindActivity(young); });
    EXPECT_EQ(activities.FindActivity(young)->Item, RiceBall);
    // The whole award is 3 * 4 = 12. By the stage of his play time it shows half of that, 6, then
    // nothing, then all 12 again.
    EXPECT_EQ(activities.FindActivity(young)->GetTotalAward(), 3u * 4);
    EXPECT_EQ(activities.FindActivity(young)->GetCurrentAward(), 0u);
    for (const auto& [stage, award] : {std::pair(2u, u"6"), {3u, u"0"}, {1u, u"12"}}) // of how long he has played
    {
        TellGame(PlayTimeNotice{PlayStage(stage)});
        EXPECT_EQ(ReadAll({412004}), award) << stage;
    }
    GoTo(MeadowPlaces::Smith);
    // The list and the work must both be there after the journey, and the pet still counts as
    // busy.
    PlayUntil([&] { return GetPets().size() == 2 && activities.FindActivity(young); });
    EXPECT_EQ(GetPets()[1]->State, PetState::Busy);

    TellGame(PetReleased{young});
    EXPECT_TRUE(activities.GetActivities().empty());
    PlayUntil([] { return !PetWorkUI::Instance().IsShown(); });
}

TEST_F(PetWindowsTest, ItIsCalledWhatHeCouldType)
{
    PetSysMainUI::Instance().ShowRenamePanel(GetPets().front()->Id);
    Type(u"Red as the leaves of autumn");
    // Of the 27 characters typed the field keeps 19. The name that the server returns must be the
    // shortened one.
    const std::u16string name = Read(414001);
    EXPECT_EQ(name, u"Red as the leaves o");
    PressKey(VK_RETURN);
    PlayUntil([&] { return GetPets().front()->Name == name; });
}

TEST_F(PetWindowsTest, HisPointsAreForThePetThatHeHasChosen)
{
    constexpr int32_t plus = 410200, minus = 410210, points = 410019, strength = 410100, assign = 410084;
    HatchAnother();
    PetSysMainUI::Instance().Show();
    PlayFor(FrameTime);
    const uint16_t before = GetPets()[0]->Attributes[0];
    const auto readPoints = [&] { return Read(points) + u" " + Read(strength) + u" " + Read(strength + 1); };
    const std::u16string none = readPoints();
    // With no point laid out yet there is nothing to take back, so the numbers stay as they are.
    Click(Widget(minus));
    EXPECT_EQ(readPoints(), none);
    // Five clicks on the second attribute and one on the first, with four points to spend: the
    // last two clicks do nothing, and the first attribute stays as it was.
    for (const int32_t button : {plus + 1, plus + 1, plus + 1, plus + 1, plus + 1, plus}) // there are four
    {
        Click(Widget(button));
    }
    EXPECT_EQ(readPoints(), Format(u"0 %u %u", before, GetPets()[0]->Attributes[1] + 4u));
    // Points laid out but not assigned belong to no pet for good. Choosing another drops them, so
    // both show four again.
    ChoosePet(1);
    EXPECT_EQ(Read(points), u"4");
    ChoosePet(0);
    EXPECT_EQ(Read(points), u"4");
    Click(Widget(plus));
    Click(Widget(assign));
    PlayUntil([&] { return GetPets()[0]->Attributes[0] == before + 1; });
    EXPECT_EQ(GetPets()[0]->PotentialPoints, 3);
    Click(Widget(plus));
    Click(Widget(assign));
    // Waits for any change rather than for 2, so that a wrong count is reported by the check
    // below. Had the first point been sent again, only 1 would be left.
    PlayUntil([] { return GetPets()[0]->PotentialPoints != 3; });
    EXPECT_EQ(GetPets()[0]->PotentialPoints, 2) << "the first one does not count again";
}

TEST_F(PetWindowsTest, ItsSkillGoesFromItsOwnerToWhomHeHasSelected)
{
    GoTo(MeadowPlaces::YoungWolves[0] + glm::vec2(2, 0));
    PlayUntil([] { return GameObjectManager::Instance().FindObject(YoungWolf); });
    GameObject& wolf = *GameObjectManager::Instance().FindObject(YoungWolf);
    TargetGameObjectManager::Instance().SelectTarget(&wolf);
    // Held back so that the request itself can be read: it must start at the owner and not at the
    // pet, and aim at the selected wolf although no target was given.
    Keep(PetSkillRequest::Identifier);
    // The call is repeated until it is sent, as the skill may not be ready at the first try.
    PlayUntil([] { return PetSkillManager::Instance().UseSkill(1, nullptr, true) == SkillUse::Sent; });
    const glm::vec2 owner = GetHero().GetGroundPosition(), enemy = wolf.GetGroundPosition();
    const NetMessage kept = TakeKept();
    const auto* request = kept.As<PetSkillRequest>();
    ASSERT_TRUE(request);
    EXPECT_EQ(request->Pet, GetPets().front()->Id);
    EXPECT_EQ(request->Target, YoungWolf);
    EXPECT_EQ(request->Place, owner);
    EXPECT_EQ(request->Aim, enemy);
}

TEST_F(PetWindowsTest, TheTrainerTeachesAndProtects)
{
    constexpr int32_t learn = 416131, protect = 416231, firstSkill = 416203, rows = 416251;
    PetSkillManager& skills = PetSkillManager::Instance();
    const uint32_t fox = GetPets().front()->Id;
    GoTo(MeadowPlaces::Trainer - glm::vec2(2, 3));
    // Slot 0 holds the books, 1 the lock and 2 the meat; Fill() takes these slots. The second book
    // is there for the attempt to learn the same again.
    Carry({Make(Book, 2), Make(JadeLock), Make(Meat)});
    skills.Open(PetSkillManager::Learning, Trainer);
    PlayFor(FrameTime);
    Click(Widget(learn));
    EXPECT_EQ(TakeTold(), GetMessageText("PetSys_LearnNoSkillBook"));
    Fill({2});
    EXPECT_EQ(TakeTold(), GetMessageText("PetSys_LearnNotAllowedItem"));
    Fill({0});
    Click(Widget(learn));
    PlayUntil([&] { return skills.FindSkill(fox, 1)->Level == 2; });
    TakeTold();
    // A click that follows too soon is taken for the same one, and the message would not come.
    PlayFor(2 * DoubleClickTime); // else he is only impatient
    Click(Widget(learn));
    EXPECT_EQ(TakeTold(), GetMessageText("PetSys_HaveLearnSkill"));

    // Closing the window must give back the book that still lies in it.
    skills.Close();
    EXPECT_EQ(ListLocked(), "");
    HatchAnother();
    skills.Open(PetSkillManager::Locking, Trainer);
    PlayFor(FrameTime);
    Click(Widget(firstSkill));
    // Choosing the other pet voids the skill picked for the first, so protecting is refused until
    // a skill of this one is picked. Then only the second pet's skill may be locked.
    Click(GetRow(rows, 1));
    Fill({1});
    PlayFor(FrameTime);
    Click(Widget(protect));
    EXPECT_EQ(TakeTold(), GetMessageText("PetSys_LockNoSelected")) << "he has chosen another one's";
    Click(Widget(firstSkill));
    Click(Widget(protect));
    PlayUntil([&] { return GetPets()[1]->Skills[1].IsLocked; });
    EXPECT_FALSE(GetPets()[0]->Skills[1].IsLocked);
    PlayUntil([] { return ListLocked().empty(); });
}
