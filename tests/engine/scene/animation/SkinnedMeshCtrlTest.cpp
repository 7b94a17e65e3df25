/*
 * Checks the controller that plays a skeleton's animations, and what hangs on its bones. SetIndex
 * chooses an action, SetTime moves its clock, calls listeners whose moment has come, and Update
 * works out the bones; PlaceAt does all three in the order an entity uses. With blending on, a new
 * action fades in over the old one, and further ones wait their turn. The later tests follow the
 * pose onwards: to a second entity that shares it, to billboards, to attachments and into shader
 * registers.
 */
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/animation/qzTextureAnimCtrl.h"
#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzAttachment.h"
#include "engine/scene/node/qzSceneNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"
#include "tests/engine/math/ExpectNear.h"

#include <functional>

using namespace QZ3D;

namespace
{
// One bone with three animations: it goes from 0 to 4800 along x in a second, stands at (0, 0, 100), or stands at rest.
qzSkeleton MakeSkeleton(qzBillboard billboard = qzBillboard::None)
{
    // Milliseconds become 4.8 ticks each, and the first animation has x equal to its tick, so a
    // place tells the time: 500 ms is 2400.
    qzBone bone;
    bone.Billboard = billboard;
    const glm::mat4 end = ComposeMatrix({.Translation = {4800, 0, 0}}),
                    aside = ComposeMatrix({.Translation = {0, 0, 100}});
    bone.Tracks = {qzAnimationTrack(qzTrackMode::Smooth, {{0, IdentityMatrix}, {4800, end}}),
                   qzAnimationTrack(qzTrackMode::Smooth, {{0, aside}, {4800, aside}}),
                   qzAnimationTrack(qzTrackMode::Smooth, {{0, IdentityMatrix}})};
    return qzSkeleton({bone});
}

class Listener : public qzSkinnedMeshTimePosListener
{
public:
    Listener(uint32_t ticks, uint32_t animation = 0) : Ticks(ticks), Animation(animation) {}
    void OnTimePos() override
    {
        // Counted before Then runs, because Then may destroy this listener; nothing is touched
        // afterwards.
        ++Calls;
        if (Then)
        {
            Then();
        }
    }
    uint32_t GetTimePos() const override { return Ticks; }
    uint32_t GetAnimationIndex() const override { return Animation; }

    int Calls = 0;
    std::function<void()> Then;

private:
    uint32_t Ticks, Animation;
};
}

class SkinnedMeshCtrlTest : public testing::Test
{
protected:
    // Where the bone has moved the origin.
    glm::vec3 PlaceAt(uint32_t animation, uint32_t milliseconds)
    {
        Ctrl.SetIndex(animation);
        Ctrl.SetTime(milliseconds);
        Ctrl.Update(Entity);
        return TransformCoord({0, 0, 0}, ToMatrix(Ctrl.GetBones()[0]));
    }

    qzSkeleton Skeleton = MakeSkeleton();
    // Refers to the skeleton above, so it has to be declared after it.
    qzSkinnedMeshCtrl Ctrl{Skeleton};
    qzSceneNode Node;
    qzEntity Entity{nullptr, 1};
};

TEST_F(SkinnedMeshCtrlTest, StopsAtTheEndOrStartsAnew)
{
    ExpectNear(PlaceAt(0, 500), {2400, 0, 0});
    // 1500 ms are 7200 ticks, which wrap at 4800 to 2400.
    ExpectNear(PlaceAt(0, 1500), {2400, 0, 0}, 0.01f);
    Ctrl.SetLoop(false);
    // Without the loop an action stops one tick before its end, as 4800 would already read as the
    // start.
    ExpectNear(PlaceAt(0, 2000), {4799, 0, 0}, 0.01f);
    EXPECT_EQ(Ctrl.GetTime(), 4799u);
    // The skeleton has the animations 0 to 2.
    EXPECT_FALSE(Ctrl.SetIndex(3));
    ExpectNear(PlaceAt(2, 2000), {0, 0, 0});
    Ctrl.SetTime(100'000'000); // more than a day
    Ctrl.SetLoop(true);
    Ctrl.SetTime(100'000'000);
    // A looping clock is not cut to the length. Multiplying by 4800 before dividing by 1000 would
    // overflow 32 bits here.
    EXPECT_EQ(Ctrl.GetTime(), 480'000'000u);

    qzSkeleton boneless({});
    // With no bones there is no animation to choose, and the calls that follow must simply leave
    // no bones behind.
    Ctrl.Bind(boneless);
    EXPECT_FALSE(Ctrl.SetIndex(0));
    Ctrl.SetTime(10);
    Ctrl.Update(Entity);
    EXPECT_TRUE(Ctrl.GetBones().empty());
}

TEST_F(SkinnedMeshCtrlTest, FadesToTheNextAnimation)
{
    Ctrl.SetBlendEnable(true);
    ExpectNear(PlaceAt(1, 0), {0, 0, 100}); // nobody has seen another one
    Ctrl.SetBlendEnable(false);
    PlaceAt(0, 500);
    Ctrl.SetBlendEnable(true);
    // The new action starts at 0, and the old one goes on from where it is.
    ExpectNear(PlaceAt(1, 0), {2400, 0, 0});
    // A fade takes 100 ms, so a quarter has passed: the old action is at 525 ms, or 2520, and
    // weighs 0.75, while the new one adds a quarter of its z = 100.
    ExpectNear(PlaceAt(1, 25), {0.75f * 2520, 0, 25}, 0.01f);
    ExpectNear(PlaceAt(1, 101), {0, 0, 100});

    Ctrl.SetBlendTime(0);
    // Without a fade time the new action is there at once, even with blending on.
    ExpectNear(PlaceAt(2, 0), {0, 0, 0});

    // An action that is over stays so, and one that is over before the fade does not hold it up.
    Ctrl.SetBlendTime(100);
    Ctrl.SetLoop(false);
    PlaceAt(0, 0);
    PlaceAt(0, 2000);
    Ctrl.SetLoop(true);
    // The old action stopped at its end while the loop was off, and it stays there although the
    // loop is on again.
    ExpectNear(PlaceAt(2, 0), {4799, 0, 0}, 0.01f);
    ExpectNear(PlaceAt(2, 50), {4799 / 2.0f, 0, 0}, 0.01f);
    PlaceAt(2, 200);
    ExpectNear(PlaceAt(1, 0), {0, 0, 0});
    // The new action is the current one from the start of its fade.
    EXPECT_EQ(Ctrl.GetIndex(), 1u);
}

TEST_F(SkinnedMeshCtrlTest, AnotherAnimationWaitsForTheFade)
{
    Ctrl.SetBlendEnable(true);
    PlaceAt(1, 0);
    PlaceAt(0, 0);
    // Halfway from action 1 to 0: half of 240 along x and half of 100 along z.
    ExpectNear(PlaceAt(0, 50), {120, 0, 50}, 0.01f);
    Ctrl.SetLoop(false);
    // The fade from 1 to 0 is still under way, so action 2 waits and the picture must not jump.
    ExpectNear(PlaceAt(2, 0), {120, 0, 50}, 0.01f); // its clock is not that of the one before it
    // The first fade goes on, now at 75 ms: 0.75 of 360 along x and a quarter of 100 along z.
    ExpectNear(PlaceAt(2, 25), {270, 0, 25}, 0.01f);
    // At 101 ms that fade is over. Action 0 stands at 484, with the fraction of 484.8 cut off, and
    // from here the fade to action 2 begins.
    ExpectNear(PlaceAt(2, 51), {484, 0, 0}, 0.01f);
    // 25 ms into the second fade, action 0 is at 126 ms, or 604, and weighs 0.75.
    ExpectNear(PlaceAt(2, 76), {0.75f * 604, 0, 0}, 0.01f);
}

TEST_F(SkinnedMeshCtrlTest, CallsListenersOnceWhenTheirTimeComes)
{
    Ctrl.SetLoop(false);
    Listener start(0), middle(2400), end(4799), other(2400, 1);
    for (Listener* listener : {&start, &middle, &end, &other})
    {
        Ctrl.AddTimePosListener(*listener);
    }
    struct Step
    {
        uint32_t Animation, Milliseconds;
        std::vector<int> Calls; // of start, middle, end, other, so far
    };
    // A listener at tick 0 is called once the clock has moved on from 0, while the one at 2400 is
    // called at exactly 500 ms. Repeating a time calls nobody. A time that goes back, 20 after
    // 6000, means that the action plays again, so the start is called anew; a jump to 1000 then
    // reaches both middle and end. Listeners of another animation stay quiet.
    const Step steps[] = {
        {0, 0, {0, 0, 0, 0}},    {0, 100, {1, 0, 0, 0}},  {0, 500, {1, 1, 0, 0}},  {0, 500, {1, 1, 0, 0}},
        {0, 600, {1, 1, 0, 0}},  {0, 5000, {1, 1, 1, 0}}, {0, 6000, {1, 1, 1, 0}}, {0, 20, {2, 1, 1, 0}}, // anew
        {0, 1000, {2, 2, 2, 0}}, {1, 10, {2, 2, 2, 0}},   {1, 700, {2, 2, 2, 1}},
    };
    for (const Step& step : steps)
    {
        PlaceAt(step.Animation, step.Milliseconds);
        EXPECT_EQ((std::vector{start.Calls, middle.Calls, end.Calls, other.Calls}), step.Calls)
            << "step " << &step - steps;
    }

    Ctrl.SetLoop(true);
    PlaceAt(0, 0);
    PlaceAt(0, 900);
    // An action that loops calls no listeners: 900 ms is past 2400, yet the count has not changed.
    EXPECT_EQ(middle.Calls, 2);
}

TEST_F(SkinnedMeshCtrlTest, ListenersMayLeaveInTheirCall)
{
    Ctrl.SetLoop(false);
    auto first = std::make_unique<Listener>(10), second = std::make_unique<Listener>(10);
    Listener third(10);
    first->Then = [&]
    {
        // The first one has to go last: resetting it destroys the very function that is running,
        // along with what it captured.
        for (std::unique_ptr<Listener>* gone : {&second, &first})
        {
            Ctrl.RemoveTimePosListener(**gone);
            gone->reset();
        }
    };
    // Binding drops the listeners, even from within their calls, which is why the replay below
    // does not reach this one again.
    third.Then = [&] { Ctrl.Bind(Skeleton); };
    Ctrl.AddTimePosListener(*first);
    Ctrl.AddTimePosListener(*second);
    Ctrl.AddTimePosListener(third);
    PlaceAt(0, 100);
    PlaceAt(0, 0);
    PlaceAt(0, 100);
    EXPECT_EQ(third.Calls, 1);
}

TEST_F(SkinnedMeshCtrlTest, EndsInItsOwnEvent)
{
    auto ctrl = std::make_unique<qzSkinnedMeshCtrl>(Skeleton);
    Listener first(10), second(10);
    first.Then = [&]
    {
        // The entity must let go of the controller before it is destroyed, or it would keep a
        // pointer to it in the middle of its loop.
        Entity.RemoveController(*ctrl);
        ctrl.reset();
    };
    ctrl->AddTimePosListener(first);
    ctrl->AddTimePosListener(second);
    ctrl->SetLoop(false);
    Entity.AddController(*ctrl);
    Entity.AdvanceControllers(100);
    Entity.UpdateControllers();
    EXPECT_FALSE(ctrl);
    // Both wait for tick 10 and 100 ms reach 480, but the controller is gone after the first call.
    EXPECT_EQ(second.Calls, 0);
}

TEST_F(SkinnedMeshCtrlTest, PartsHaveThePoseThatTheBodyDrives)
{
    Ctrl.SetLoop(false);
    Listener end(4799);
    Ctrl.AddTimePosListener(end);
    Entity.AddController(Ctrl);
    qzEntity sleeve(nullptr, 2);
    // The sleeve borrows the pose without having the controller added, so its own advance and
    // update do not move the clock a second time.
    sleeve.Pose = &Ctrl;
    for (int frame = 0; frame < 60; ++frame)
    {
        for (qzEntity* entity : {&Entity, &sleeve})
        {
            entity->AdvanceControllers(20);
            entity->UpdateControllers();
        }
    }
    // 60 frames of 20 ms make 1200, past the end of the action, and the listener there is called
    // once for both entities.
    EXPECT_EQ(end.Calls, 1);
    std::array<glm::vec4, 3> registers;
    // A bone takes three registers; the w of the first is its shift along x.
    EXPECT_EQ(WriteBones(sleeve, registers), registers.size());
    EXPECT_EQ(registers[0].w, 4799);
}

TEST_F(SkinnedMeshCtrlTest, ListenersThatJoinInACallWaitForTheirTime)
{
    Ctrl.SetLoop(false);
    Listener first(10), second(10);
    // Joins at tick 480, past its own tick 10, and so is not called in this run. The replay adds
    // it once more, and it is still called just once.
    first.Then = [&] { Ctrl.AddTimePosListener(second); }; // for when the action plays again
    Ctrl.AddTimePosListener(first);
    PlaceAt(0, 100);
    EXPECT_EQ(second.Calls, 0);
    PlaceAt(0, 0);
    PlaceAt(0, 100);
    EXPECT_EQ(second.Calls, 1);
}

TEST_F(SkinnedMeshCtrlTest, BillboardsFaceTheCamera)
{
    // The bone has to undo the node's turn to face the camera, while the node's scale stays.
    Node.SetRotation(MakeAxisRotation(AxisY, 1.0f));
    Node.SetScale({3, 3, 3});
    Node.AttachObject(Entity);
    qzCamera camera;
    for (qzBillboard billboard : {qzBillboard::Free, qzBillboard::KeepY})
    {
        qzSkeleton skeleton = MakeSkeleton(billboard);
        Ctrl.Bind(skeleton);
        Ctrl.SetCamera(&camera);
        for (float angle : {0.5f, 1.5f}) // the animation stands still, the camera does not
        {
            glm::quat turn = MakeAxisRotation(AxisY, angle);
            camera.SetAxes(RotateVector(turn, AxisX), AxisY, RotateVector(turn, AxisZ));
            PlaceAt(2, 0);
            glm::mat4 bone = ToMatrix(Ctrl.GetBones()[0]);
            // Seen from the camera, x and y point along the picture's axes with length 3, so
            // nothing but the scale is left.
            glm::mat4 seen = Multiply(Multiply(bone, Node.GetWorldMatrix()), camera.GetViewMatrix());
            ExpectNear(TransformCoord(AxisX, seen), {3, 0, 0});
            ExpectNear(TransformCoord(AxisY, seen), {0, 3, 0});
            // Now the camera tilts up or down. A free billboard tilts with it, while KeepY leaves
            // its y axis upright.
            camera.SetAxes(AxisX, RotateVector(MakeAxisRotation(AxisX, angle), AxisY),
                           RotateVector(MakeAxisRotation(AxisX, angle), AxisZ));
            PlaceAt(2, 0);
            bone = ToMatrix(Ctrl.GetBones()[0]);
            EXPECT_EQ(glm::distance(TransformCoord(AxisY, bone), AxisY) < 1e-5f, billboard == qzBillboard::KeepY);
        }
    }
}

TEST_F(SkinnedMeshCtrlTest, AttachmentsFollowABone)
{
    qzAttachment hand;
    qzEntity box(nullptr, 2);
    hand.SetPosition({0, 1, 0});
    hand.AttachObject(box);
    hand.SetAttachParent(&Node);
    hand.SetBone(&Ctrl, 0);
    Entity.SetBoundingBox({{-1, -1, -1}, {1, 1, 1}});
    Entity.AddAttachment(hand);
    Node.AttachObject(Entity);

    Node.SetPosition({0, 0, 7});
    PlaceAt(0, 500);
    ExpectNear(TransformCoord({0, 0, 0}, hand.GetWorldMatrix()), {0, 0, 7}); // where its parent is
    // Until this is set, the attachment sits at its parent and ignores both its bone and its own
    // position.
    hand.SetUseTransform(true);
    // The bone's 2400 along x, its own 1 along y and the node's 7 along z.
    ExpectNear(TransformCoord({0, 0, 0}, hand.GetWorldMatrix()), {2400, 1, 7});
    Node.SetScale({2, 2, 2});
    PlaceAt(1, 500);
    // The node's scale applies to the bone and to the attachment's position: 2 * 100 + 7 along z,
    // and 2 along y.
    ExpectNear(TransformCoord({0, 0, 0}, hand.GetWorldMatrix()), {0, 2, 207});
    hand.SetBone(&Ctrl, 1); // the skeleton has one
    // A bone that does not exist counts as none; the attachment keeps its own position under the
    // node.
    ExpectNear(TransformCoord({0, 0, 0}, hand.GetWorldMatrix()), {0, 2, 7});
    // These are the bounds of the owner's box, scaled by 2 about z = 7, without the attachment's
    // own shift.
    EXPECT_EQ(hand.GetWorldBounds(), (qzBoundingBox{{-2, -2, 5}, {2, 2, 9}}));

    qzEntity rider(nullptr, 3);
    // Adding it to another entity takes it from the first.
    rider.AddAttachment(hand);
    EXPECT_EQ(hand.GetOwner(), &rider);
    EXPECT_EQ(hand.GetWorldBounds(), Node.GetWorldBounds()); // the rider hangs nowhere
}

TEST_F(SkinnedMeshCtrlTest, ShaderGetsTheValuesOfTheMoment)
{
    qzCamera camera;
    camera.SetFov(HalfPi);
    camera.SetAspect(1.0f);
    camera.SetNear(1.0f);
    camera.SetFar(3.0f);
    qzTextureAnimCtrl scrolling;
    // The offset has its v in the third component; the 7 in the second must not show up in the
    // registers.
    scrolling.Offsets = {{0, 1000}, {{0, 0, 0}, {1, 7, 0.5f}}};
    gfxPass pass;
    pass.TextureUnits.resize(1);
    gfxMaterial material(pass);
    Entity.Material = &material;
    Node.AttachObject(Entity);
    Entity.AddController(Ctrl);
    Entity.AddController(scrolling);
    float fog = 0.25f;
    const SMShaderConstListener listener(camera, &fog);
    std::array<glm::vec4, 255> registers;
    auto setData = [&] { return listener.SetData(Entity, *material.GetFirstPass(), registers); };
    // Fills the registers once before everything moves, so values kept from this call would show
    // below.
    setData();

    Node.SetPosition({1, 2, 3});
    camera.SetPosition({4, 5, 6});
    Entity.AdvanceControllers(500);
    Entity.UpdateControllers();
    // 12 registers for the matrices, texture, camera and colour, then three for the one bone.
    EXPECT_EQ(setData(), 15u);
    EXPECT_EQ(registers[0], glm::vec4(1, 0, 0, 1));
    EXPECT_EQ(registers[2], glm::vec4(0, 0, 1, 3));
    // Registers 4 to 7 hold the view and projection by rows; the camera's place shows as -4 and,
    // in the row for w, as -6.
    EXPECT_EQ(registers[4], glm::vec4(1, 0, 0, -4));
    EXPECT_EQ(registers[7], glm::vec4(0, 0, 1, -6));
    // Half of the 1000 ms have passed, so u has moved by 0.5 and v by 0.25.
    EXPECT_EQ(registers[8], glm::vec4(1, 0, 0.5f, 0)); // (u, v, 1, 0)
    EXPECT_EQ(registers[9], glm::vec4(0, 1, 0.25f, 0));
    // The camera's place, with the fog value in w.
    EXPECT_EQ(registers[10], glm::vec4(4, 5, 6, 0.25f));
    EXPECT_EQ(registers[11], glm::vec4(1, 1, 1, 1));
    EXPECT_EQ(registers[12], glm::vec4(1, 0, 0, 2400));

    // Bones that do not fit stay away.
    qzSkeleton crowd(std::vector<qzBone>(200));
    Ctrl.Bind(crowd);
    // The skeleton has 200 bones, but no more than MaxBones are written.
    EXPECT_EQ(setData(), 12 + 3 * MaxBones);
    Entity.ClearControllers();
    // Without a controller there is still room for one bone, so the count is that of a skeleton
    // with one.
    EXPECT_EQ(setData(), 15u);
}
