/*
 * Moves and clicks the mouse over box-shaped figures and compares what listeners are told. Stand
 * places an object and At gives the pixel of its feet; the tests that pick objects call Draw after
 * placing or moving them. Listener writes its calls into one string, so a comparison covers their
 * order and number as well, and Take empties it for the next step.
 */
#include "platform/Clock.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"

namespace
{
struct Listener : ShowLayerEvent
{
    Listener() { ShowLayerEventList::Instance().Add(this); }

    void OnMouseObject(MouseButton action, uint32_t object, const glm::vec3& ground) override
    {
        Heard += "button " + std::to_string(int(action)) + " on " + Name(object) + " ";
        Ground = ground;
    }
    void OnMouseObjects(MouseButton, std::span<const uint32_t> objects, const glm::vec3&) override { List(objects); }
    void OnHoverObject(uint32_t object) override { Heard += "over " + Name(object) + " "; }
    void OnHoverObjectsChanged(std::span<const uint32_t> objects) override { List(objects); }

    static std::string Name(uint32_t object) { return object == NoObject ? "none" : std::to_string(object); }
    void List(std::span<const uint32_t> objects)
    {
        Heard += "[ ";
        for (uint32_t object : objects)
        {
            Heard += Name(object) + " ";
        }
        Heard += "]";
    }
    std::string Take() { return std::exchange(Heard, ""); }

    std::string Heard;
    glm::vec3 Ground{0.0f};
};

class MousePickTest : public WorldTest
{
protected:
    MousePickTest()
    {
        StartView(0, 0);
        View().LoadSceneMap("Field");
    }

    HVObjectPtr Stand(uint32_t id, float x)
    {
        HVObjectPtr object = View().CreateObject(id);
        object->Create(Look);
        object->SetGroundPosition({x, 0, 0});
        return object;
    }
    // Of its feet, of which the picture has 64 x 48 pixels.
    static Window::Point At(const HVObject& object)
    {
        const glm::vec2 point = object.GetScreenPosition().value();
        return {int32_t(point.x), int32_t(point.y)};
    }

    // Stand hands this to Create, so a test that wants another figure replaces it before calling
    // Stand.
    HVObjectDesc Look = BoxFigures::WriteMonster("box", BoxFigures::MakeBox({-1.5f, 0, -1.5f}, {1.5f, 3, 1.5f}, ~0u));
    Listener Player;
};
}

TEST_F(MousePickTest, ListenersHearWhatIsBelowTheMouse)
{
    HVObjectPtr left = Stand(1, -6), right = Stand(2, 6), other = Stand(3, 6);
    const Window::Point onLeft = At(*left), onRight = At(*right), onGround = {32, 40};
    Draw();
    auto move = [&](Window::Point position)
    {
        View().OnMouseMove(position);
        return Player.Take();
    };
    EXPECT_EQ(move(onGround), "");
    EXPECT_EQ(move(onLeft), "over 1 [ 1 ]");
    // One pixel on, the same object is below the mouse, and nothing is told.
    EXPECT_EQ(move({onLeft.X + 1, onLeft.Y}), "");
    // OnHoverObject comes for each object that joins the list, then the list comes once. Both
    // stand at the same place, and the click below goes to 3, the last in the list.
    EXPECT_EQ(move(onRight), "over 2 over 3 [ 2 3 ]");
    View().OnMouseButton(MouseButton::LeftDown, onRight);
    EXPECT_EQ(Player.Take(), "button 0 on 3 [ 2 3 ]");
    other->SetPosition({-6, 1, 9});
    Draw();
    // Object 2 was below the mouse before, so just the list has changed.
    EXPECT_EQ(move(onRight), "[ 2 ]");
    EXPECT_EQ(move(onGround), "over none [ ]");
    View().OnMouseButton(MouseButton::RightUp, onGround);
    EXPECT_EQ(Player.Take(), "button 3 on none [ ]");
}

TEST_F(MousePickTest, ASecondClickMeansWhomTheFirstOneMet)
{
    HVObjectPtr object = Stand(1, 0);
    const Window::Point place = At(*object);
    Draw();
    // The clock moves by the pauses given to click, so the time between two clicks is exact.
    Clock::SetByHand(1000, 0);
    auto click = [&](uint32_t pause)
    {
        Clock::Advance(pause);
        View().OnMouseButton(MouseButton::LeftDown, place);
        return Player.Take();
    };
    EXPECT_EQ(click(0), "button 0 on 1 [ 1 ]");
    object->SetGroundPosition({9, 0, 9});
    Draw();
    // The object has left the place, but 400 after the first click the second still goes to it.
    EXPECT_EQ(click(400), "button 0 on 1 [ 1 ]");
    // 600 after the second click and 1000 after the first, the object is no longer remembered.
    EXPECT_EQ(click(600), "button 0 on none [ ]");
    // Quick enough again, but the click before met nobody, and that is what is repeated.
    EXPECT_EQ(click(400), "button 0 on none [ ]");
}

TEST_F(MousePickTest, ARiderIsOneObject)
{
    const std::vector<BoxFigures::Action> actions(15, {1000, glm::vec3(0)});
    // Horse and rider are two meshes with bones made from the same actions. A pick must give the
    // rider's id, and once in the list.
    PracticeMesh horse = BoxFigures::MakeBox({-1, 0, -1}, {1, 1, 1}, ~0u);
    horse.Bones = BoxFigures::MakeBones(2, actions);
    BoxFigures::Write("Mod/Object/Mount", "horse", horse);
    Look = BoxFigures::WriteHero(1, 20, actions);
    Look.MountFile = "horse.idx";
    HVObjectPtr rider = Stand(1, 0);
    Draw();
    View().OnMouseMove(At(*rider));
    EXPECT_EQ(Player.Take(), "over 1 [ 1 ]");
    View().OnMouseButton(MouseButton::LeftDown, At(*rider));
    EXPECT_EQ(Player.Take(), "button 0 on 1 [ 1 ]");
}

TEST_F(MousePickTest, NobodyHearsOfAnObjectThatHasEnded)
{
    HVObjectPtr object = Stand(1, 0);
    const Window::Point place = At(*object);
    Draw();
    View().OnMouseMove(place);
    EXPECT_EQ(Player.Take(), "over 1 [ 1 ]");
    // Letting go of the test's pointer ends the object; FrameUpdate then tells the listeners
    // although the mouse has not moved.
    object.reset();
    View().FrameUpdate();
    EXPECT_EQ(Player.Take(), "over none [ ]");

    object = Stand(1, 0);
    Draw();
    View().OnMouseMove(place);
    Player.Take();
    object.reset();
    // The id is the same, so hearing "over 1" again shows that the view does not go by ids alone.
    object = Stand(1, 0); // is another one
    Draw();
    View().OnMouseMove(place);
    EXPECT_EQ(Player.Take(), "over 1 [ 1 ]");

    // Ends the object in the middle of a click. It refers to the test's own pointer, so that reset
    // acts on that one.
    struct Hunter : ShowLayerEvent
    {
        void OnMouseObject(MouseButton, uint32_t, const glm::vec3&) override { Prey.reset(); }
        HVObjectPtr& Prey;
        Hunter(HVObjectPtr& prey) : Prey(prey) {}
    } hunter(object);
    // Player joined the list first, so it is taken out and added again to be called after the
    // hunter. By then the object is gone, and both the single call and the list must say so.
    ShowLayerEventList::Instance().Remove(&Player);
    ShowLayerEventList::Instance().Add(&hunter);
    ShowLayerEventList::Instance().Add(&Player);
    View().OnMouseButton(MouseButton::LeftDown, place);
    EXPECT_EQ(Player.Take(), "button 0 on none [ ]");
}

TEST_F(MousePickTest, ACrowdOfMoreThanFiftyChangesNothing)
{
    std::vector<HVObjectPtr> crowd;
    for (uint32_t id = 1; id <= 50; ++id)
    {
        crowd.push_back(Stand(id, 0));
    }
    const Window::Point place = At(*crowd[0]);
    Draw();
    View().OnMouseMove(place);
    EXPECT_TRUE(Player.Take().ends_with("49 50 ]"));
    // With 51 at one place the hover state stays as it was, so nothing is heard, while a click
    // still finds the last of them.
    crowd.push_back(Stand(51, 0));
    Draw();
    View().OnMouseMove(place);
    EXPECT_EQ(Player.Take(), "");
    View().OnMouseButton(MouseButton::LeftDown, place);
    EXPECT_TRUE(Player.Take().starts_with("button 0 on 51 "));
}

TEST_F(MousePickTest, AClickTellsWhereItMeetsTheGround)
{
    Write("Field.map", MakeField(40, 80, 0.2f));
    // Field is already loaded; going by way of another name makes the view load it anew, with the
    // file just written.
    View().LoadSceneMap("Nowhere");
    View().LoadSceneMap("Field");
    HVObjectPtr object = Stand(1, 5);
    View().OnMouseButton(MouseButton::LeftUp, At(*object));
    // The pixel is that of the feet, so the ground is met near x = 5, z = 0. One pixel of 64 x 48
    // covers a good piece of ground, hence the wide ranges.
    EXPECT_NEAR(Player.Ground.x, 5.0f, 0.5f);
    EXPECT_NEAR(Player.Ground.y, 2.0f, 0.1f);
    EXPECT_NEAR(Player.Ground.z, 0.0f, 1.0f);

    View().GetCamera().EnterLoginCamera();
    View().GetCamera().GetCamera().SetAxes({1, 0, 0}, {0, 0, -1}, {0, 1, 0}); // up into the sky
    View().OnMouseButton(MouseButton::LeftUp, {32, 24});
    // The call comes even when the ground is missed, and its zeros replace the point kept from the
    // click before.
    EXPECT_EQ(Player.Ground, glm::vec3(0.0f));
}
