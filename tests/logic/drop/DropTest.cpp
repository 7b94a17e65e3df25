/*
 * Checks dropped things from the notice that announces them to the texts after a pick-up. The
 * fixture writes small tables for looks, colours, names and texts, and then begins the managers
 * anew. MakeDrop builds a notice and TellGame delivers it; the drop manager puts the things into
 * the world, where Objects.Step moves them until they land. Messages and floating texts both go to
 * Told, in the order in which they come.
 */
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/activity/AddictionSystem.h"
#include "logic/drop/CDropManager.h"
#include "logic/drop/DropConfig.h"
#include "logic/drop/DropMode.h"
#include "logic/team/TeamLogic.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/FloatText.h"
#include "platform/Text.h"
#include "Show/object/HVObject.h"
#include "tests/Damage.h"
#include "tests/logic/team/TellTeam.h"
#include "tests/logic/world/object/ObjectsTest.h"
#include "tests/records/TellGame.h"
#include "tests/Show/effect/CardEffect.h"

namespace
{
class DropTest : public ObjectsTest, public IPlayerNotices, public IFloatTextEvent
{
protected:
    static constexpr uint32_t Thing = 50, Fang = 7;

    DropTest()
    {
        const ClientConfig& config = ClientConfig::Instance();
        Folder.Write(config.GetSysSettingsPath() + "Drop.xml",
                     "<Drop><CanPickEffect EffectFile='Card.eff'/><DropAction HSpeed='0.2' Gravity='0.01'/>"
                     "<NameColor Quality='FFFFFFFF,FF00FF00'/></Drop>");
        WriteCardEffect("Card.eff", std::vector<PracticeAnimation::Frame>(9));
        Folder.Write("GameObjects/DropObject/DropMode.xml",
                     "<Modes><mode Type='0'><Prefix ModelFile='bag.idx'/></mode>"
                     "<mode Type='1'><Prefix NameHeight='1'/><Prefix NameHeight='2'/></mode>"
                     "<mode Type='2'><Prefix ModelFile='bag.idx' Avatar='1' TopID='701' TopLevel='2'/>"
                     "<Prefix ModelFile='bag.idx' Avatar='1'/></mode></Modes>");
        Folder.Write(config.GetSysSettingsPath() + "Thing/ItemBaseAttribute.xml", "<A><A ID='7' DropMode='1'/></A>");
        Folder.Write(config.GetLocalizationPath() + "Text/ThingDescription.xml", "<A><A ID='7' Name='Fang'/></A>");
        ThingAttributeManager::BeginAnew().SetUp();
        Folder.Write(config.GetLocalizationPath() + "Text/Message.xml",
                     "<Texts><Text name='GetEXP' string='EXP '/>"
                     "<Text name='PickDropSelf' string='Got {%ThingName}'/><Text name='NBagFull' string='Full'/>"
                     "<Text name='PickDropFree' string='{%PickPlayer} got {%ThingName}'/>"
                     "<Text name='PickDrop' string='{%PickPlayer} found {%ThingName} for {%Owner}'/>"
                     "<Text name='DropError' string='No'/><Text name='GetEXPInfo' string='{%Exp} more'/>"
                     "<Text name='Addiction_Stage1' string='Fresh'/><Text name='Addiction_Stage2' string='Tired'/>"
                     "<Text name='Addiction_Drop' string='Rest'/></Texts>");
        MessageTextManager::BeginAnew().LoadAll(config.GetLocalizationPath());
        // Thrown away and begun again after the files are written, so that no tables of an earlier
        // test remain.
        DropConfig::Destroy();
        DropConfig::BeginAnew();
        DropMode::Destroy();
        DropMode::BeginAnew();
        Drops.SetUp();
        SetPlayerNotices(this);
        FloatTextList::Instance().Add(this);
        BringMonster(Wolf);
    }
    ~DropTest() override
    {
        // The receiver is this very object, so it is taken back before the object ends.
        SetPlayerNotices(nullptr);
        CDropManager::Destroy();
        ThingAttributeManager::Destroy();
        Objects.ClearAll();
        EffectManager::Destroy();
    }

    void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override
    {
        Told += WideToUtf8(text) + ";";
    }
    void OnFloatText(const GameObject& object, std::u16string_view text, FloatTextLane, uint32_t) override
    {
        Told += std::to_string(object.GetId()) + ":" + WideToUtf8(std::u16string(text)) + ";";
    }

    static DropNotice MakeDrop(uint32_t count, bool canPick = true)
    {
        DropNotice notice{.Dropper = Wolf, .CanPick = canPick, .Things = {}};
        for (uint32_t i = 0; i < count; ++i)
        {
            // Thing i has the id 50 + i and lies at (i, 0, 3). The first is of number 0, which the
            // tables do not know; the others are fangs.
            notice.Things.push_back(
                {.Id = Thing + i, .Thing = i == 0 ? 0 : Fang, .Position = {float(i), 0, 3}, .Kind = 2, .Look = 1});
        }
        return notice;
    }
    DropObject* FindThing(uint32_t id = Thing) { return Objects.Find<DropObject>(id); }

    CDropManager& Drops = CDropManager::BeginAnew();
    EffectManager& Effects = EffectManager::BeginAnew();
    std::string Told;
};
}

TEST_F(DropTest, TheTableKnowsClothes)
{
    // The first prefix of mode 2 names part 701 at level 2 and so becomes clothes; the second is
    // marked as Avatar too, but keeps its model file.
    const HVObjectDesc& hat = DropMode::Instance().GetPrefix(2, 0)->Model;
    EXPECT_TRUE(hat.IsClothes());
    EXPECT_EQ(hat[AvatarPart::Top], (AvatarPartLook{701, 2}));
    EXPECT_EQ(DropMode::Instance().GetPrefix(2, 1)->Model.ModelFile.Get(), "bag.idx") << "it names none";
}

TEST_F(DropTest, ThingsFlyToWhereTheyLie)
{
    TellGame(MakeDrop(2));
    DropObject* thing = FindThing(Thing + 1);
    ASSERT_TRUE(thing && FindThing());
    EXPECT_EQ(thing->GetNameColor(), 0xFFC0C0C0) << "it flies";
    float top = 0;
    int steps = 0;
    for (; !thing->IsLanded() && steps < 1000; ++steps)
    {
        Objects.Step();
        top = std::max(top, thing->GetPosition().y);
    }
    // 0.2 upwards and 0.01 less in each step: up for 20 steps, and down again.
    EXPECT_NEAR(float(steps), 41, 1);
    // The sum 0.20 + 0.19 + ... + 0.01 is 2.1.
    EXPECT_NEAR(top, 2.1f, 0.1f);
    EXPECT_EQ(thing->GetPosition(), glm::vec3(1, 0, 3));
    EXPECT_EQ(thing->GetNameColor(), 0xFF00FF00);
    EXPECT_EQ(thing->GetName(), u"Fang");
    // Item 7 has drop mode 1, and look 1 picks the second prefix there, whose NameHeight is 2.
    EXPECT_EQ(thing->GetModel()->GetNameHeight(), 2);
    EXPECT_EQ(FindThing()->GetName(), u"") << "the tables do not have it";
    EXPECT_EQ(thing->GetKind(), 2);
    EXPECT_FALSE(thing->WalkOnTo({9, 9})) << "nothing else moves it";
}

TEST_F(DropTest, OfAnotherPlayerTheyCanBePickedUpLater)
{
    Objects.RemoveObject(Wolf);
    TellGame(MakeDrop(1, false));
    ASSERT_TRUE(FindThing());
    EXPECT_EQ(FindThing()->GetPosition(), glm::vec3(0, 0, 3)) << "nobody is there whom it could fly from";
    // It lies in its place already, but does not count as landed until the release comes.
    EXPECT_FALSE(FindThing()->IsLanded());
    TellGame(DropRelease{Thing});
    EXPECT_TRUE(FindThing()->IsLanded());
}

TEST_F(DropTest, ALightStaysWithItsThing)
{
    constexpr uint32_t light = 2; // the dropper's effect comes first
    TellGame(MakeDrop(1));
    EXPECT_TRUE(Effects.IsPlaying(light));
    TakeAway(Thing);
    // It has the same id as the thing before, so a light that went by the id alone would pass over
    // to it.
    TellGame(MakeDrop(1, false)); // of another player
    Play();
    EXPECT_FALSE(Effects.IsPlaying(light));
}

TEST_F(DropTest, ThePlayerReadsWhatHeGains)
{
    constexpr uint32_t nobody = 77;
    // Plays the answer to a pick-up: 0 is success, 1 a full bag, and 7 leads to the general error
    // text.
    auto answer = [&](uint32_t receiver, uint8_t result, uint32_t thing = 0)
    {
        ItemRecord picked;
        picked.Id = thing;
        TellGame(PickAnswer{.Picker = Self, .Receiver = receiver, .Result = PickResult(result), .Thing = picked});
    };
    answer(Self, 0, Fang);
    // Thing 0 has no name, so nothing follows Got. For a stranger, the next answer gives no text.
    answer(Self, 0);
    answer(nobody, 0);
    answer(Self, 1);
    answer(Self, 7);
    EXPECT_EQ(std::exchange(Told, ""), "Got Fang;Got ;Full;No;");

    // In a team, he also reads what the others get.
    constexpr uint32_t hero = 601, mate = 602;
    GiveRole(Self, hero);
    Objects.GetMainPlayer().SetName(u"Hero");
    TeamLogic::BeginAnew().SetUp();
    BringPlayer(Lin, mate);
    Told.clear();
    for (const TeamPick pick : {TeamPick::Free, TeamPick::Turn})
    {
        // With Free, the text names the one who got the thing, and the hero reads a short form for
        // himself. With Turn, it names both the finder and the receiver, even if they are the
        // same. A stranger gives no text in either.
        TellTeam(1, hero, {{hero}, {mate}}, pick);
        answer(Lin, 0, Fang);
        answer(Self, 0, Fang);
        answer(nobody, 0, Fang);
    }
    TeamLogic::Destroy();
    EXPECT_EQ(std::exchange(Told, ""), "B got Fang;Got Fang;Hero found Fang for B;Hero found Fang for Hero;");

    // A gain of 25 is told twice, as a floating text at object 1 and as a message; 0 and -3 are
    // passed over.
    for (int32_t gain : {25, 0, -3})
    {
        TellGame(ExperienceGain{.Gain = gain});
    }
    EXPECT_EQ(Told, "1:EXP +25;25 more;");
}

TEST_F(DropTest, WhoHasPlayedForTooLongFindsNothing)
{
    AddictionSystem::BeginAnew().SetUp();
    const auto tell = [](uint32_t stage) { TellGame(PlayTimeNotice{PlayStage(stage)}); };
    TellGame(MakeDrop(1));
    tell(2);
    Drops.PickUp(Thing);
    EXPECT_EQ(std::exchange(Told, ""), "Tired;Rest;");
    // Taken away so that the next check cannot find the old thing.
    TakeAway(Thing);
    TellGame(MakeDrop(1));
    EXPECT_FALSE(FindThing());
    tell(1);
    TellGame(MakeDrop(1));
    EXPECT_TRUE(FindThing());
    AddictionSystem::Destroy();
}

TEST_F(DropTest, NoRecordBreaksTheGame)
{
    const size_t before = Objects.GetCount();
    constexpr size_t unread = 2; // at the end of each thing
    std::vector<std::byte> bytes = WriteRecord(MakeDrop(8));
    // The count now claims 255 things where 8 follow, so reading has to stop at the end of the
    // record.
    bytes[9] = std::byte(255); // as many as there cannot be
    const std::string whole(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    for (size_t length = 4; length < whole.size(); ++length)
    {
        Send(CutShort(whole, length));
        // There are 12 bytes before the things and 24 for each, of which the last 2 may be
        // missing: length 34 gives (22 + 2) / 24 = 1 thing, and 33 none. The maximum keeps the
        // unsigned subtraction from wrapping below 12. Things from earlier rounds have the same
        // ids and do not count twice.
        ASSERT_EQ(Objects.GetCount(), before + (std::max<size_t>(length, 12) - 12 + unread) / 24) << length;
    }
    Send(bytes);
    EXPECT_EQ(Objects.GetCount(), before + 8);

    // The dropper's own id, the player's, and one thing twice.
    for (uint32_t id : {Wolf, Self, Thing + 1})
    {
        DropNotice odd = MakeDrop(2);
        odd.Things[0].Id = id;
        TellGame(odd);
        Play();
    }
    // The very same object has to stand there, not a dropped thing that took over its id.
    EXPECT_TRUE(Objects.FindObject(Self) == &Objects.GetMainPlayer());
}
