/*
 * Checks the objects of the world by what can be seen of them and by the events they send. The
 * fixture writes a hero, a mount, a monster and the model that stands in for missing ones; a test
 * starts the view, gets an object from Show and counts the pixels of a colour to learn which parts
 * are drawn. Files are often written between two calls of Create, because an object has to find
 * what arrived since. Time passes in View().Render, where the ends of actions are reported to
 * Ends.
 */
#include "Show/asset/IDXResourceManager.h"
#include "tests/engine/math/ExpectNear.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"

#include <thread>

using namespace QZ3D;
using BoxFigures::MakeMonster;

namespace
{
// The models have 15 actions, numbered from 0, so 100 is one that none of them has.
constexpr uint32_t Walk = 0, Strike = 2, Lacking = 100, StrikeLength = 200;
// None of these is the colour of a part of the hero, so a count belongs to one model.
constexpr D3DCOLOR MountColour = 0xFF800000, MonsterColour = 0xFF000080, FallbackColour = 0xFF008080;

class HVObjectTest : public WorldTest
{
protected:
    HVObjectTest()
    {
        std::vector<BoxFigures::Action> actions(15, {1000, glm::vec3(0)});
        // This one alone moves: all bones go one unit along z until 100 milliseconds and are back
        // at 200.
        actions[Strike] = {StrikeLength, {0, 0, 1}};
        Hero = BoxFigures::WriteHero(1, 20, actions);
        // The same hero in the other colour, for tests that exchange a part by its id.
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
        BoxFigures::WriteMonster(name, BoxFigures::MakeBox({-0.5f, 0, -0.5f}, {0.5f, 1, 0.5f}, colour));
    }

    // From near by.
    void StartView()
    {
        WorldTest::StartView(0, 0);
        View().LoadSceneMap("Field");
        qzCamera& camera = View().GetCamera().GetCamera();
        // The ground of this map lies at a height of 1, and the camera looks along z at whatever
        // stands at the origin.
        camera.SetPosition({0, 2.5f, -6});
        camera.SetAxes(AxisX, AxisY, AxisZ);
    }

    HVObjectPtr Show(const HVObjectDesc& look, uint32_t id = 1)
    {
        HVObjectPtr object = View().CreateObject(id);
        object->Create(look);
        // The height is counted from the ground, so a figure at 0 stands at y = 1 in this map.
        object->SetGroundPosition(glm::vec3(0));
        return object;
    }

    // How many pixels of the next frame have that colour.
    ptrdiff_t Count(D3DCOLOR colour)
    {
        // A new frame is drawn for each count, so changes made just before are already in it.
        return std::ranges::count_if(Draw().Pixels, [=](D3DCOLOR pixel) { return bool(Near(pixel, colour)); });
    }

    // Whether anything in view has them by now.
    static bool HasCoarserNets()
    {
        ScenePipeline& pipeline = *View().GetPipeline();
        return std::ranges::any_of(pipeline.GetScene().CullEntities(pipeline.GetCamera()), [](const qzEntity* entity)
                                   { return entity->CoarserRanges && !entity->CoarserRanges->empty(); });
    }

    void AwaitCoarserNets()
    {
        // The coarser nets come some frames after the model. The limit ends the wait if they never
        // do.
        for (int frame = 0; frame < 1000 && !HasCoarserNets(); ++frame)
        {
            Draw();
        }
        // A failure here leaves only this function, not the test that called it.
        ASSERT_TRUE(HasCoarserNets());
    }

    HVObjectDesc Hero;
};

// Notes when an action is over, and does something then.
struct Ends : CHVAnimationEvent
{
    void OnAnimationEvent(uint32_t object, uint32_t action) override
    {
        // The event is noted first, so Then already finds it in the list.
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
    // The ground at 1 and the top of the cap at 2.5 make 3.5.
    EXPECT_GE(hero->GetRoot()->GetNode().GetWorldBounds().Max.y, 3.5f) << "the mouse meets his cap, too";
    const D3DCOLOR head = BoxFigures::HeroParts[3].Colour, weapon = BoxFigures::HeroParts[5].Colour;
    // It is only compared as an address later on, to see whether Create kept the instance.
    const ModelInstance* body = hero->GetRoot();
    EXPECT_TRUE(hero->ChangeHead(2, 0));
    EXPECT_EQ(Count(head), 0);
    EXPECT_GT(Count(BoxFigures::OtherColour), 0);
    EXPECT_GT(Count(weapon), 0);

    HVObjectDesc look = hero->GetDesc();
    // For a weapon 0 means none, so nothing stands in for it.
    look[AvatarPart::RightHold].Id = 0;
    hero->Create(look);
    EXPECT_EQ(Count(weapon), 0);
    EXPECT_EQ(hero->GetRoot(), body) << "what stays the same is not loaded anew";

    look[AvatarPart::RightHold].Id = 3; // its file has not arrived yet
    hero->Create(look);
    BoxFigures::Write("Mod/Object/Avatar", "01_01_0003_weapones_00",
                      BoxFigures::MakeBox({-0.1f, 0, -1}, {0.1f, 0.2f, 0}, weapon));
    // The description is the same as before, yet Create has to look again for the part that was
    // missing.
    hero->Create(look);
    EXPECT_GT(Count(weapon), 0);

    look[AvatarPart::Gloves].Id = 3; // and there are no plain ones
    hero->Create(look);
    // Missing gloves are left out on their own and take nothing else with them.
    EXPECT_EQ(Count(BoxFigures::HeroParts[2].Colour), 0);
    EXPECT_GT(Count(weapon), 0) << "all else is there";

    look[AvatarPart::Body].Id = 3; // there is no avatar without a body
    hero->Create(look);
    // The weapon shows whether there is a hero at all: without a body he is gone as a whole, and
    // ChangeHead has nothing to change.
    EXPECT_EQ(Count(weapon), 0);
    EXPECT_FALSE(hero->ChangeHead(1, 0));

    BoxFigures::WriteHero(0, 20, {}); // while it is on its way, he wears the plain one
    hero->Create(look);
    EXPECT_GT(Count(weapon), 0);
    PracticeMesh own = BoxFigures::MakeBox({-0.4f, 0.9f, -0.2f}, {0.4f, 1.8f, 0.2f}, MonsterColour);
    own.Bones = BoxFigures::MakeBones(20, {});
    BoxFigures::Write("Mod/Object/Avatar", "01_01_0003_body_00", own);
    hero->Create(look);
    // The own body takes the place of the plain one as soon as Create finds its file.
    EXPECT_GT(Count(MonsterColour), 0);
}

// Nobody sees what they leave out.
TEST_F(HVObjectTest, FarAwayPartsHaveFewerTriangles)
{
    const struct
    {
        AvatarPart Part;
        const char* Name;
        std::vector<bool> HasAll; // from near by, from the other side of a square, and from far away
    } cases[] = {{AvatarPart::Body, "body", {true, false, false}},
                 {AvatarPart::Head, "head", {true, true, false}},
                 {AvatarPart::RightHold, "weapones", {true, true, true}}};
    StartView();
    for (const auto& [part, name, hasAll] : cases)
    {
        PracticeMesh ball = BoxFigures::MakeBall({-0.5f, 0, -0.5f}, {0.5f, 1, 0.5f}, MonsterColour);
        ball.Bones = BoxFigures::MakeBones(20, {});
        BoxFigures::Write("Mod/Object/Avatar", Format("01_01_0003_%s_00", name), ball);
        HVObjectDesc look = Hero;
        look[part].Id = 3;
        HVObjectPtr hero = Show(look);
        AwaitCoarserNets();

        std::vector<bool> found;
        // The camera is at z = -6, so these distances put the hero at z = -2, 6 and 54.
        for (float distance : {4, 12, 60})
        {
            hero->SetGroundPosition({0, 0, distance - 6});
            Draw();
            uint32_t most = 0;
            ScenePipeline& pipeline = *View().GetPipeline();
            for (qzEntity* entity : pipeline.GetScene().CullEntities(pipeline.GetCamera()))
            {
                qzRenderOp op;
                entity->FillRenderOp(op);
                most = std::max(most, op.PrimitiveCount);
            }
            // The ball has 23 * 32 * 2 = 1472 triangles and the boxes of the hero 12 each, so the
            // largest number belongs to the ball, unless a coarser net is drawn.
            found.push_back(most == ball.Indices.size() / 3);
        }
        EXPECT_EQ(found, hasAll) << name;
    }
}

TEST_F(HVObjectTest, NoFrameWaitsForTheCoarserNetsOfALargeModel)
{
    StartView();
    // 2000 rings of 32 columns make 64001 points and 127936 triangles, still few enough points for
    // 16-bit indices.
    HVObjectPtr large = Show(BoxFigures::WriteMonster(
        "large", BoxFigures::MakeBall({-0.5f, 0, -0.5f}, {0.5f, 1, 0.5f}, MonsterColour, 0, 2000)));
    IDXResourceManager::Instance().CoarsenNewModels();
    // Right after the call there must be none yet: the work is not done while the caller waits.
    EXPECT_FALSE(HasCoarserNets());
    AwaitCoarserNets();
}

// Their own files only say to which of them the skin belongs.
TEST_F(HVObjectTest, AvatarsHaveTheBonesOfTheirAnimations)
{
    constexpr uint8_t arm = 5;
    const std::filesystem::path folder = "Mod/Object/Avatar";
    PracticeMesh animations;
    animations.Bones = BoxFigures::MakeBones(20, {{1000, glm::vec3(0)}});
    // The three keys of the only action are alike, so the time of the frame does not matter.
    animations.Bones[arm].KeyMatrices.assign(3, ComposeMatrix({.Translation = {-50, 0, 0}}));
    WriteContent(folder / "Animation/01_01.ani", MakeMeshFile(animations));
    // The skin lies 50 units to the right. The bone from the animations moves it back to
    // -0.4..0.4, so it is in view only if that bone is used.
    PracticeMesh far = BoxFigures::MakeBox({49.6f, 0.9f, 0.3f}, {50.4f, 1.8f, 0.4f}, MonsterColour, arm);
    far.Bones = BoxFigures::MakeBones(1, {});
    StartView();
    for (const auto& [part, name] : {std::pair(AvatarPart::Body, "body"), {AvatarPart::Gloves, "gloves"}})
    {
        BoxFigures::Write(folder, Format("01_01_0003_%s_00", name), far);
        HVObjectDesc look = Hero;
        look[part].Id = 3;
        HVObjectDesc dropped;
        dropped.Kind = HVObjectDesc::NormalModel;
        dropped[part] = look[part];
        // The object goes at once, but its files have now been read with their own single bone.
        // The hero who uses them next must still get the bones of his animations.
        Show(dropped); // there it has no bones but its own
        HVObjectPtr hero = Show(look);
        hero->SetRootEntityFlag(false); // it seems to be out of view
        EXPECT_GT(Count(MonsterColour), 0) << name;
    }
}

TEST_F(HVObjectTest, RidersSitOnTheirMounts)
{
    StartView();
    HVObjectPtr hero = Show(Hero);
    EXPECT_FALSE(hero->GetSeatTransform());
    // Taken on foot, to compare with the place of the name when he rides.
    const glm::vec2 name = hero->GetScreenPosition().value();

    HVObjectDesc rider = Hero;
    rider.MountFile = "horse.idx";
    rider.SeatBone = 1;
    rider.SeatOffset = {0, 0.5f, 0.25f};
    rider.NameHeight = 3.2f;
    hero->Create(rider);
    EXPECT_GT(Count(MountColour), 0);
    EXPECT_GT(Count(BoxFigures::HeroParts[5].Colour), 0) << "his weapon";
    // Rows count from the top, so a smaller y is higher up.
    EXPECT_LT(hero->GetScreenPosition()->y, name.y);
    // The ground at 1, the seat at 0.5 above it and the cap at 2.5 make 4.
    EXPECT_GE(hero->GetRoot()->GetNode().GetWorldBounds().Max.y, 4.0f) << "the mouse meets the rider, too";
    hero->SetDirection(HalfPi);
    hero->SetGroundPosition({2, 0, 0});
    ASSERT_TRUE(hero->GetSeatTransform());
    // The height is 1 + 0.5. The quarter turn makes the offset of 0.25 along z one of -0.25 along
    // x, hence 2 - 0.25 = 1.75.
    ExpectNear(hero->GetSeatTransform()->Translation, {1.75f, 1.5f, 0}); // models look along -z
    // The entity is that of the mount, but it still leads to the rider's object.
    EXPECT_EQ(View().FindObjectByEntity(hero->GetRoot()->GetEntity()), hero.get());

    View().Render(1000);
    hero->PlayAction(Strike, false); // the mount does, and its seat moves with it
    View().Render(StrikeLength / 2);
    // Halfway through the action the bone is one unit along z, which is -1 along x after the turn:
    // 1.75 becomes 0.75.
    ExpectNear(hero->GetSeatTransform()->Translation, {0.75f, 1.5f, 0});

    rider.MountFile = "cow.idx"; // there is none
    hero->Create(rider);
    EXPECT_GT(Count(BoxFigures::HeroParts[5].Colour), 0) << "he stands";

    hero->Create(Hero);
    EXPECT_EQ(Count(MountColour), 0);
    // He keeps the place to which he rode.
    EXPECT_EQ(hero->GetRoot()->GetNode().GetPosition(), glm::vec3(2, 1, 0));
}

TEST_F(HVObjectTest, AnotherModelStandsInForOneThatIsMissing)
{
    struct Requests : ShowLayerEvent
    {
        void OnModelRequested(const std::string& name, uint32_t object) override
        {
            Heard.emplace_back(name, object);
            // Then is taken out before it is called. It may call Create, and a request from there
            // must not run it again.
            std::exchange(Then, [] {})();
        }
        std::vector<std::pair<std::string, uint32_t>> Heard;
        std::function<void()> Then = [] {};
    } requests;
    ShowLayerEventList::Instance().Add(&requests);
    StartView();
    HVObjectPtr monster = Show(MakeMonster("bear.idx"), 7);
    EXPECT_EQ(requests.Heard, (std::vector{std::pair<std::string, uint32_t>("bear.idx", 7)}));
    EXPECT_GT(Count(FallbackColour), 0);

    requests.Then = [&] // somebody has it
    {
        WriteMonster("bear", MonsterColour);
        // This runs inside the Create that asked for the model. What it loads has to stay when the
        // outer call goes on.
        monster->Create(monster->GetDesc());
    };
    monster->Create(monster->GetDesc());
    EXPECT_EQ(Count(FallbackColour), 0);
    EXPECT_GT(Count(MonsterColour), 0);

    HVObjectDesc nobody; // numbers that no avatar has
    for (uint32_t kind : {0u, 5u, 8u, UINT32_MAX})
    {
        // The monster is put back in each turn, so that the next look has something to remove.
        monster->Create(MakeMonster("")); // a table forgot its name
        EXPECT_GT(Count(FallbackColour), 0);
        nobody.Kind = nobody.SubKind = kind;
        monster->Create(nobody);
        // A kind without an avatar shows nothing at all, not even the model that stands in for
        // others.
        EXPECT_FALSE(monster->GetRoot()) << kind;
    }
}

TEST_F(HVObjectTest, ClothesThatNobodyWearsLieOnTheGround)
{
    StartView();
    HVObjectDesc clothes;
    clothes.Kind = HVObjectDesc::NormalModel;
    clothes.SubKind = 5;
    // Parts from earlier calls stay in the description, so the second call drops the boots
    // together with the cap.
    auto drop = [&](AvatarPart part, float height)
    {
        clothes[part].Id = 1;
        HVObjectPtr shown = Show(clothes);
        shown->SetDirection(HalfPi);
        std::vector<std::string> seen;
        for (const BoxFigures::HeroPart& each : BoxFigures::HeroParts)
        {
            if (Count(each.Colour) > 0)
            {
                seen.push_back(each.Name);
            }
        }
        const qzBoundingBox& bounds = shown->GetRoot()->GetNode().GetWorldBounds();
        EXPECT_NEAR(bounds.Min.y, 1, 0.01f) << "at the height of the ground";
        // Together, boots and cap lie on their back, and their depth becomes their height: the cap
        // is the deeper one with 0.6. The weapon stays upright and is 0.4 high.
        EXPECT_NEAR(bounds.Max.y, 1 + height, 0.01f);
        // The clothes are centred on their place, even the weapon, whose box reaches from -1.2 to
        // 0.1 along z.
        EXPECT_NEAR(bounds.Min.x, -bounds.Max.x, 0.01f);
        EXPECT_NEAR(bounds.Min.z, -bounds.Max.z, 0.01f);
        return seen;
    };
    using Names = std::vector<std::string>;
    EXPECT_EQ(drop(AvatarPart::Top, 0.2f), Names{"cap"});
    EXPECT_EQ(drop(AvatarPart::Boots, 0.6f), (Names{"shoes", "cap"})) << "on their back";
    clothes.Parts = {};
    EXPECT_EQ(drop(AvatarPart::RightHold, 0.4f), Names{"weapones"});

    clothes[AvatarPart::RightHold].Id = 9;
    HVObjectPtr missing = Show(clothes);
    EXPECT_GT(Count(FallbackColour), 0) << "no hero has them";
}

TEST_F(HVObjectTest, FilesMayBeReadAhead)
{
    Folder.Write("config.ini", "[SYSTEM]\nWINDOW=1\nOBJECTLOAD=2\n");
    // The setting has to be read before the view starts.
    ClientConfig::Instance().Reload();
    ASSERT_TRUE(View().Init(Window));
    EXPECT_TRUE(Show(MakeMonster("wolf.idx"), View().MakePreviewId())->GetRoot()) << "nobody looks at an empty window";
    Ends ends;
    HVObjectPtr hero = Show(Hero);
    hero->AddTrackEvent(ends, Strike);
    // The action is asked for before there is a model and has to be kept until it comes.
    hero->PlayAction(Strike, false);
    EXPECT_FALSE(hero->GetRoot());
    for (int turns = 0; !hero->GetRoot(); ++turns)
    {
        ASSERT_LT(turns, 10'000);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // No time passes in these frames, so the wait does not use up any of the action.
        View().Render(0);
    }
    EXPECT_TRUE(ends.Heard.empty());
    // The action lasts its full length from the moment the model is there.
    View().Render(StrikeLength);
    EXPECT_EQ(ends.Heard.size(), 1u);
}

TEST_F(HVObjectTest, ActionsEndOnTimeWhoeverLooks)
{
    constexpr uint32_t step = 20;
    for (bool isShown : {true, false})
    {
        // Both turns begin with a new game. The second one never starts the view, so actions have
        // to end without anything being drawn.
        GraphicsManager::Destroy();
        AnySingleton::StartNextGame();
        if (isShown)
        {
            StartView();
        }
        Ends ends;
        HVObjectPtr hero = Show(Hero, 5);
        hero->SetPosition({0, 0, -1000}); // behind the camera
        for (uint32_t action : {Walk, Strike, Lacking})
        {
            hero->AddTrackEvent(ends, action);
        }
        hero->PlayAction(Strike, false);
        // Nine frames take it to 180 of 200 milliseconds; the tenth, below, ends it.
        for (uint32_t time = step; time < StrikeLength; time += step)
        {
            View().Render(step);
        }
        EXPECT_TRUE(ends.Heard.empty());
        View().Render(step);
        EXPECT_EQ(ends.Heard, (std::vector{std::pair(5u, Strike)})) << isShown;
        // An action that is over is not reported a second time.
        View().Render(StrikeLength);
        EXPECT_EQ(ends.Heard.size(), 1u);
        hero->SetAnimationTime(0);
        View().Render(StrikeLength);
        EXPECT_EQ(ends.Heard.size(), 2u) << "it has started anew";
        ends.Heard.pop_back();

        hero->PlayAction(Walk, true);
        // Five rounds of an action of 1000 milliseconds, and none of them counts as an end.
        View().Render(5000);
        EXPECT_EQ(ends.Heard.size(), 1u) << "it goes on";
        hero->PlayAction(Lacking, false);
        // An action that the model lacks is over at once, but this is told in the next frame and
        // not inside PlayAction.
        EXPECT_EQ(ends.Heard.size(), 1u);
        View().Render(step);
        EXPECT_EQ(ends.Heard.back(), std::pair(5u, Lacking));

        hero->Create(MakeMonster("nobody.idx")); // has no actions at all
        hero->PlayAction(Strike, false);
        // Nobody listens for Lacking any more, so the third entry has to be Strike. Its end is not
        // lost, although another action follows before the next frame.
        hero->RemoveTrackEvent(ends, Lacking);
        hero->PlayAction(Lacking, false);
        View().Render(step);
        EXPECT_EQ(ends.Heard.size(), 3u);
        EXPECT_EQ(ends.Heard.back(), std::pair(5u, Strike));
    }
}

TEST_F(HVObjectTest, ObjectsComeAndGoInsideCallbacks)
{
    StartView();
    std::array<HVObjectPtr, 3> heroes;
    std::array<Ends, 3> ends;
    for (uint32_t i = 0; i < 3; ++i)
    {
        heroes[i] = Show(Hero, i + 1);
        heroes[i]->AddTrackEvent(ends[i], Strike);
        heroes[i]->PlayAction(Strike, false);
    }
    ends[1].Then = [&]
    {
        // All three actions end in the same frame. The third hero is gone before his turn, so his
        // end must not be reported.
        heroes[0].reset();
        heroes[2].reset();
        heroes[1] = Show(MakeMonster("wolf.idx"), 2); // the old one goes after the new one has come
    };
    View().Render(StrikeLength);
    EXPECT_EQ(ends[1].Heard.size(), 1u);
    EXPECT_TRUE(ends[2].Heard.empty());
    // Releasing the old object must not remove the new one that has the same id.
    EXPECT_EQ(View().FindObject(2), heroes[1].get());
    EXPECT_EQ(View().FindObject(1), nullptr);
    EXPECT_GT(Count(MonsterColour), 0);
    EXPECT_EQ(Count(BoxFigures::HeroParts[1].Colour), 0);

    ends[2].Then = [&] // each is followed by another one
    {
        heroes[2] = View().CreateObject(3);
        heroes[2]->AddTrackEvent(ends[2], Lacking);
        // Such an action is over in the next frame, which calls this again and makes another
        // object.
        heroes[2]->PlayAction(Lacking, false);
        ASSERT_LT(ends[2].Heard.size(), 5u);
    };
    ends[2].Then();
    View().Render(20);
    // The follower that was made during the frame waits for the next one. Otherwise a single frame
    // could go on without end.
    EXPECT_EQ(ends[2].Heard.size(), 1u);
}

TEST_F(HVObjectTest, MayOutliveTheGame)
{
    StartView();
    HVObjectPtr hero = Show(Hero);
    GraphicsManager::Destroy();
    // The object itself lives as long as its pointer, but what was shown of it went with the game.
    EXPECT_FALSE(hero->GetRoot());
    hero->SetDirection(1);
    hero.reset();
    EXPECT_EQ(AnySingleton::TakeLateCall(), nullptr);
}

TEST_F(HVObjectTest, TurnsTheShorterWay)
{
    constexpr struct
    {
        float From, To;
        std::array<float, 3> Seen; // in the next frames
    } turns[] = {
        {1, 1.4f, {1.4f, 1.4f, 1.4f}}, {1, 1.6f, {1.5f, 1.6f, 1.6f}}, {0.2f, 5, {5.98319f, 5.48319f, 5}},
        {5, 0.2f, {5.5f, 6, 0.2f}},    {1, -1, {0.5f, 0, 5.78319f}},  {NAN, 0.4f, {0.4f, 0.4f, 0.4f}},
        {1, INFINITY, {0.5f, 0, 0}},
    };
    for (const auto& [from, to, seen] : turns)
    {
        // The view is not started here; turning works without it.
        HVObjectPtr hero = View().CreateObject(1);
        hero->SetDirection(from);
        hero->TurnTo(to);
        for (float facing : seen)
        {
            View().Render(20);
            EXPECT_NEAR(hero->GetDirection(), facing, 1e-4f) << from << " to " << to;
        }
    }
}

TEST_F(HVObjectTest, ShowsWhatFollowsItsBones)
{
    constexpr D3DCOLOR sparkColour = 0xFFFF0080, streakColour = 0xFFFFFF00;
    Folder.Write("Mod/Object/Avatar/Texture/White.dds", MakeDdsFile(Paint(4, 4, ~0u), DdsFormat::Dxt1));
    PracticeMesh sword = BoxFigures::MakeBox({-0.1f, 0, -0.1f}, {0.1f, 0.2f, 0.1f}, 0xFF00FFFF);
    sword.TextureCoordinates.clear(); // nothing but its effects is seen
    PracticeMesh::Ribbon& streak = sword.Ribbons.emplace_back();
    streak.SectionLength = 0.1f;
    streak.SectionCount = 20;
    // One entry for each action up to Strike. The first two stay empty, so the weapon leaves a
    // streak in Strike alone.
    streak.Actions.resize(Strike + 1);
    streak.Actions[Strike] = {{0, streakColour, 1}};
    PracticeMesh::Particles& spark = sword.Emitters.emplace_back();
    spark.Life = {{0}, {1}};
    spark.Rate = {{0}, {100}};
    spark.Colours = {sparkColour, sparkColour, sparkColour};
    spark.Sizes = {0.4f, 0.4f, 0.4f};
    spark.Texture = streak.Texture = "White.dds";
    spark.BlendMode = streak.BlendMode = PracticeMesh::Blend::Transparent;
    // This replaces the weapon of hero 1 and has to happen before he is shown.
    BoxFigures::Write("Mod/Object/Avatar", "01_01_0001_weapones_00", sword);

    StartView();
    HVObjectPtr hero = Show(Hero);
    // The action moves along z; after a quarter turn it goes across the picture, where the streak
    // can be seen from the side.
    hero->SetDirection(HalfPi);
    auto strike = [&]
    {
        hero->PlayAction(Strike, false);
        View().Render(20);
        View().Render(20);
        return Count(streakColour);
    };
    // The streak has to be switched on by SetSubMeshFlag, while the sparks show without it.
    EXPECT_EQ(strike(), 0);
    EXPECT_GT(Count(sparkColour), 0);
    hero->SetSubMeshFlag(true);
    EXPECT_GT(strike(), 0);
    hero->SetEntityFlag(false);
    // No count is below zero, so the sum is zero only if all three are.
    EXPECT_EQ(Count(streakColour) + Count(sparkColour) + Count(BoxFigures::HeroParts[1].Colour), 0);
}

TEST_F(HVObjectTest, KeepsItsLookWhenTheDeviceIsLost)
{
    StartView();
    HVObjectPtr hero = Show(Hero);
    const Picture before = Draw();
    hero->UseHighlightMaterial();
    EXPECT_NE(Draw().Pixels, before.Pixels);
    PlayedLoss::Set(PlayedLoss::Device::Lost);
    Draw();
    hero->UseNormalMaterial();
    // The models are exchanged and put back while the device is lost, so the hero is built at a
    // time when nothing can be drawn.
    hero->Create(MakeMonster("wolf.idx"));
    hero->Create(Hero);
    PlayedLoss::Set(PlayedLoss::Device::CanBeReset);
    Draw();
    // The frame before brings the device back; this one has to equal the first picture to the last
    // pixel.
    EXPECT_EQ(Draw().Pixels, before.Pixels);
}
