/*
 * Checks the ring that lies around the selected object by drawing the scene and looking at its
 * pixels. The fixture writes a monster and the pictures of the ring to the practice folder before
 * the map is loaded, and the wolf arrives through a record as from the server. A test selects it,
 * updates the ring, draws, and either counts coloured pixels or compares whole pictures.
 */
#include "logic/fight/PKSysLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/control/TargetObjectDecal.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "practice/server/Figures.h"
#include "tests/records/TellGame.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"

namespace
{
class TargetObjectDecalTest : public WorldTest
{
protected:
    static constexpr uint32_t Wolf = 2;

    TargetObjectDecalTest()
    {
        // From here on time moves only when a test calls Clock::Sleep, so two pictures drawn in a
        // row can be equal.
        Clock::SetByHand(1000, 1'000'000'000);
        const std::string texts = ClientConfig::Instance().GetLocalizationPath() + "Scene/";
        Folder.Write(texts + "SceneMap.xml", "<Maps><Map Name='Field'/></Maps>");
        Folder.Write(texts + "Field/Monster.Xml", "<Localization><Monster Name='Wolf'/></Localization>");
        Folder.Write("GameObjects/Field/MonsterType.xml", "<MonsterInfo><Monster Type='1' Name='Wolf'>"
                                                          "<FileName>wolf.idx</FileName></Monster></MonsterInfo>");
        // The box is black, so the monster itself adds nothing to the red or blue that GetColour
        // counts.
        BoxFigures::WriteMonster("wolf", BoxFigures::MakeBox({-1, 0, -4}, {1, 1, 4}, 0xFF000000));
        // The first pair is shown around the living, the second around the dead. Both pictures of
        // a pair have the same colour, so the count does not depend on which of them is drawn.
        WriteHalo("targetobject_1_1.DDS", {1, 0, 0, 1});
        WriteHalo("targetobject_1_2.DDS", {1, 0, 0, 1});
        WriteHalo("targetobject_2_1.DDS", {0, 0, 1, 1});
        WriteHalo("targetobject_2_2.DDS", {0, 0, 1, 1});
        StartView(0, 0);
        View().LoadSceneMap("Field");
        Objects.SetUp();
        Objects.GetMainPlayer().SetId(1);
        SetFightRules(&PKSysLogic::BeginAnew());
        Ring.SetUp();
    }
    ~TargetObjectDecalTest() override
    {
        // This runs before the destructor of WorldTest, so the ring and the objects go while the
        // base still exists.
        TargetObjectDecal::Destroy();
        Objects.ClearAll();
    }

    // Only one half shines, so that one sees it turn.
    void WriteHalo(const char* file, const glm::vec4& light)
    {
        PracticeImage image(16, 16, {0, 0, 0, 1});
        for (uint32_t i = 0; i < 7 * 14; ++i)
        {
            // The 98 pixels fill columns 1 to 7 and rows 1 to 14. The right half and a border of
            // one pixel stay dark.
            image.At(1 + i % 7, 1 + i / 7) = light;
        }
        Folder.Write(std::filesystem::path("Mod/Halo") / file, MakeDdsFile(image, DdsFormat::Dxt5));
    }

    GameObject* BringWolf()
    {
        const PracticeMonster wolf(Wolf, {.Type = 1, .Level = 5, .MaxHP = 100}, {0, 0});
        TellGame(wolf.DescribeArrival(0));
        return Objects.FindObject(Wolf);
    }

    const std::vector<D3DCOLOR>& DrawRing()
    {
        // The ring has to take over target and time first, or the picture would show it as it was
        // before.
        Ring.Update();
        return Draw().Pixels;
    }
    std::string GetColour()
    {
        size_t red = 0, blue = 0;
        for (D3DCOLOR pixel : DrawRing())
        {
            const uint32_t r = pixel >> 16 & 0xFF, b = pixel & 0xFF;
            // A pixel counts if one channel is strong and the other weak, and more than 20 are
            // needed, so a few stray ones do not matter. If both colours were there, the answer
            // would be "redblue".
            red += r > 0x80 && b < 0x40;
            blue += b > 0x80 && r < 0x40;
        }
        return std::string(red > 20 ? "red" : "") + (blue > 20 ? "blue" : "");
    }

    GameObjectManager& Objects = GameObjectManager::BeginAnew();
    TargetGameObjectManager& Targets = TargetGameObjectManager::BeginAnew();
    TargetObjectDecal& Ring = TargetObjectDecal::BeginAnew();
};
}

TEST_F(TargetObjectDecalTest, ARingLiesAroundWhomThePlayerHasSelected)
{
    GameObject* wolf = BringWolf();
    EXPECT_EQ(GetColour(), "");
    Targets.SelectTarget(wolf);
    EXPECT_EQ(GetColour(), "red");
    wolf->Set(ObjectProperty::HP, 0);
    EXPECT_EQ(GetColour(), "blue");
    Objects.RemoveObject(Wolf);
    EXPECT_EQ(GetColour(), "");
    BringWolf();
    EXPECT_EQ(GetColour(), "") << "it is another one";
}

TEST_F(TargetObjectDecalTest, TheRingMovesWithTheTimeAndNotWithTheFrames)
{
    Targets.SelectTarget(BringWolf());
    // This is a copy on purpose: DrawRing returns a reference, and the next drawing may change
    // what it refers to.
    const std::vector<D3DCOLOR> first = DrawRing();
    EXPECT_EQ(DrawRing(), first);
    Clock::Sleep(1000);
    EXPECT_NE(DrawRing(), first);
    // With the second before, 6000 milliseconds have passed: two turns of 3000 and three breaths
    // of 2000. That is the first moment at which both are back at their beginning together.
    Clock::Sleep(5000); // two turns and three breaths
    EXPECT_EQ(DrawRing(), first);
}
