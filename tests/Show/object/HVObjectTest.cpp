#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"

using namespace QZ3D;

namespace
{
constexpr uint32_t Walk = 0, Strike = 2, Lacking = 100, StrikeLength = 200;
constexpr D3DCOLOR MountColour = 0xFF800000, MonsterColour = 0xFF000080, FallbackColour = 0xFF008080;

class HVObjectTest : public WorldTest
{
protected:
    HVObjectTest()
    {
        std::vector<BoxFigures::Action> actions(15, {1000, glm::vec3(0)});
        actions[Strike] = {StrikeLength, {0, 0, 1}};
        Hero = BoxFigures::WriteHero(1, 20, actions);
        BoxFigures::WriteHero(2, 20, actions);
        Hero.NameHeight = 2.7f;

        PracticeMesh mount = BoxFigures::MakeBox({-0.6f, 0, -0.6f}, {0.6f, 1, 0.6f}, MountColour);
        mount.Bones = BoxFigures::MakeBones(2, actions);
        BoxFigures::Write("Mod/Object/Mount", "horse", mount);
        WriteMonster("wolf", MonsterColour);
        WriteMonster("monster_ceshi_0001_00", FallbackColour);
    }

    static void WriteMonster(const char* name, D3DCOLOR colour)
    {
        BoxFigures::Write("Mod/Object/Normal", name, BoxFigures::MakeBox({-0.5f, 0, -0.5f}, {0.5f, 1, 0.5f}, colour));
    }
    static HVObjectDesc MakeMonster(const char* file)
    {
        HVObjectDesc monster;
        monster.Kind = HVObjectDesc::NormalModel;
        monster.ModelFile = file;
        return monster;
    }

    // From near by.
    void StartView()
    {
        WorldTest::StartView(0, 0);
        View().LoadSceneMap("Field");
        qzCamera& camera = View().GetCamera().GetCamera();
        camera.SetPosition({0, 2.5f, -6});
        camera.SetAxes(AxisX, AxisY, AxisZ);
    }

    HVObjectPtr Show(const HVObjectDesc& look, uint32_t id = 1)
    {
        HVObjectPtr object = View().CreateObject(id);
        object->Create(look);
        object->SetGroundPosition(glm::vec3(0));
        return object;
    }

    // How many pixels of the next frame have that colour.
    ptrdiff_t Count(D3DCOLOR colour)
    {
        return std::ranges::count_if(Draw().Pixels, [=](D3DCOLOR pixel) { return bool(Near(pixel, colour)); });
    }

    HVObjectDesc Hero;
};

// Notes when an action is over, and does something then.
struct Ends : CHVAnimationEvent
{
    void OnAnimationEvent(uint32_t object, uint32_t action) override
    {
        Heard.emplace_back(object, action);
        Then();
    }
    std::vector<std::pair<uint32_t, uint32_t>> Heard;
    std::function<void()> Then = [] {};
};
}

TEST_F(HVObjectTest, AvatarsExchangeTheirParts)
{
    StartView();
    HVObjectPtr hero = Show(Hero);
    for (const BoxFigures::HeroPart& part : BoxFigures::HeroParts)
    {
        EXPECT_GT(Count(part.Colour), 0) << part.Name;
    }
    const D3DCOLOR head = BoxFigures::HeroParts[3].Colour, weapon = BoxFigures::HeroParts[5].Colour;
    const ModelInstance* body = hero->GetRoot();
    EXPECT_TRUE(hero->ChangeHead(2, 0));
    EXPECT_EQ(Count(head), 0);
    EXPECT_GT(Count(BoxFigures::OtherColour), 0);
    EXPECT_GT(Count(weapon), 0);

    HVObjectDesc look = hero->GetDesc();
    look[AvatarPart::RightHold].Id = 0;
    hero->Create(look);
    EXPECT_EQ(Count(weapon), 0);
    EXPECT_EQ(hero->GetRoot(), body) << "what stays the same is not loaded anew";

    look[AvatarPart::RightHold].Id = 3; // its file has not arrived yet
    hero->Create(look);
    BoxFigures::Write("Mod/Object/Avatar", "01_01_0003_weapones_00",
                      BoxFigures::MakeBox({-0.1f, 0, -1}, {0.1f, 0.2f, 0}, weapon));
    hero->Create(look);
    EXPECT_GT(Count(weapon), 0);

    look[AvatarPart::Body].Id = 3; // there is no avatar without a body
    hero->Create(look);
    EXPECT_EQ(Count(weapon), 0);
    EXPECT_FALSE(hero->ChangeHead(1, 0));
}
