/*
 * Plays small effects on figures without models and checks where they are, how long they last and
 * what they report. The tests create effects by number through the view's effect manager and move
 * time on with Update or Draw; places are read from the scene, ends arrive in OnEffectFinished,
 * and sounds in a Speaker. An effect finds its figures by their numbers, so the tests can replace
 * or remove a figure while the effect runs. Ended and Heard gather reports until a test clears
 * them.
 */
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzNode.h"
#include "tests/CountAllocations.h"
#include "tests/Show/effect/CardEffect.h"
#include "tests/Show/WorldTest.h"

#include <glm/geometric.hpp>

using namespace QZ3D;

namespace
{
// Figures without models in an empty world, and "Card.eff", which lasts for a second.
class HVEffectTest : public WorldTest, protected ShowLayerEvent
{
protected:
    static constexpr uint32_t Source = 1, Target = 2, Length = 30 * PracticeAnimation::FrameTime;
    using Frame = PracticeAnimation::Frame;

    HVEffectTest()
    {
        WriteCardEffect("Card.eff", std::vector<Frame>(30));
        ShowLayerEventList::Instance().Add(this);
    }
    ~HVEffectTest() override
    {
        Figures.clear(); // before the view
    }
    void SetUp() override { StartView(0, 0); }

    HVObject& AddFigure(uint32_t id, const glm::vec3& position, float bodyHeight = 0)
    {
        // Lets go of an earlier figure with this number before the new one is made, so the two do
        // not exist side by side.
        Figures[id].reset();
        HVObjectPtr& figure = Figures[id] = View().CreateObject(id);
        HVObjectDesc look;
        look.BodyHeight = bodyHeight;
        figure->Create(look);
        figure->SetPosition(position);
        return *figure;
    }

    // Where the only effect is seen; null for none.
    static qzNode* FindEffect()
    {
        ScenePipeline& pipeline = *View().GetPipeline();
        const std::vector<qzEntity*>& seen = pipeline.GetScene().CullEntities(pipeline.GetCamera());
        // The figures have no models, so what is seen belongs to effects. With two or more in
        // sight this gives null as well, which the tests use to notice one too many.
        return seen.size() == 1 ? seen.front()->GetAttachedNode() : nullptr;
    }

    void OnEffectFinished(uint32_t effect, uint32_t source) override
    {
        EXPECT_EQ(source, Source);
        // Noted before OnEnd runs, so the list is already right when that creates or stops
        // effects.
        Ended.push_back(effect);
        if (OnEnd)
        {
            OnEnd(effect);
        }
    }

    HVEffectManager& Effects() { return View().GetEffects(); }
    std::map<uint32_t, HVObjectPtr> Figures;
    std::vector<uint32_t> Ended;
    std::function<void(uint32_t effect)> OnEnd;
};

struct Speaker : CHVEffectSoundEventPolicy
{
    void OnSoundEvent(uint32_t sound, uint32_t source, uint32_t target) override
    {
        EXPECT_EQ(source, 1u);
        EXPECT_EQ(target, 2u);
        Heard.push_back(sound);
        if (OnSound)
        {
            OnSound();
        }
    }
    std::vector<uint32_t> Heard;
    std::function<void()> OnSound;
};
}

TEST_F(HVEffectTest, AMissileFliesTheSameWayAtAnyFrameRate)
{
    const struct
    {
        EffectMotion Motion;
        // The figures stand 10 apart, so the straight flight takes 10 / 0.64 * 20 = 312.5 and
        // stays at their height of 1, while the arc rises to about 6.1.
        float Time, Top;
    } flights[] = {{EffectMotion::Fly, 10 / 0.64f * 20, 1.0f}, {EffectMotion::FlyInArc, 465, 6.1f}};
    AddFigure(Source, {-5, 0, 0}, 1);
    AddFigure(Target, {5, 0, 0}, 1);
    for (const auto& flight : flights)
    {
        for (uint32_t frame : {5, 16, 20, 50})
        {
            ASSERT_TRUE(Effects().CreateEffect(1, "Card.eff", {flight.Motion, Source, Target}));
            float top = 0, time = 0;
            glm::vec3 place(0);
            // The limit of 2000 ends the loop even if the missile never lands; the check of the
            // time then fails.
            for (Ended.clear(); Ended.empty() && time < 2000; time += float(frame))
            {
                // Looks before the update, since the effect is gone after the last one. So place
                // keeps the last point at which it was seen.
                if (qzNode* effect = FindEffect())
                {
                    place = effect->GetPosition();
                    top = std::max(top, place.y);
                }
                Effects().Update(frame);
            }
            EXPECT_LT(glm::distance(place, glm::vec3(5, 1, 0)), 0.2f) << frame; // it lands before it ends
            // Time is counted in whole frames, so the tolerance grows with them: 12.5 for frames
            // of 5, and 125 for frames of 50.
            EXPECT_NEAR(time, flight.Time, 2.5f * float(frame)) << frame;
            EXPECT_NEAR(top, flight.Top, 0.1f) << frame;
        }
    }
}

TEST_F(HVEffectTest, EachMotionHasItsPlaceAndItsEnd)
{
    const qzCamera& camera = View().GetCamera().GetCamera();
    // A point 25 in front of the camera, where the screen motions belong whatever the figure does.
    const glm::vec3 before = camera.GetPosition() + 25.0f * camera.GetLook();
    const glm::vec3 start(1, 0, 0), end(3, 0, 2), stand(-2, 1, 0), above(0, 0.5f, 0);
    const struct
    {
        EffectMotion Motion;
        glm::vec3 Place;
        // Of these motions, FollowLooping alone turns with the figure. The height lifts both
        // following motions and StandLooping but not StandOnce, and the screen motions heed
        // neither height nor position.
        bool Turns, Loops;
    } cases[] = {
        {EffectMotion::FollowLooping, end + above, true, true},   {EffectMotion::FollowOnce, end + above, false, false},
        {EffectMotion::StandLooping, stand + above, false, true}, {EffectMotion::StandOnce, stand, false, false},
        {EffectMotion::ScreenLooping, before, false, true},       {EffectMotion::ScreenOnce, before, false, false}};
    for (const auto& [motion, place, turns, loops] : cases)
    {
        HVObject& figure = AddFigure(Source, start);
        figure.SetOrientation(IdentityRotation);
        ASSERT_TRUE(Effects().CreateEffect(
            1, "Card.eff", {.Motion = motion, .Source = Source, .Position = stand, .Height = above.y, .Scale = 2}));
        Effects().Update(20);
        // The figure moves after the first update, so an effect that took its place just once, at
        // the start, would be found in the wrong spot.
        figure.SetPosition(end);
        figure.SetOrientation(MakeAxisRotation(AxisY, HalfPi));
        // An effect that is already running must move on without allocating.
        EXPECT_EQ(CountAllocations([&] { Effects().Update(20); }), 0u);
        qzNode* effect = FindEffect();
        ASSERT_TRUE(effect) << int(motion);
        EXPECT_LT(glm::distance(effect->GetPosition(), place), 0.001f) << int(motion);
        EXPECT_EQ(effect->GetRotation() == figure.GetOrientation(), turns) << int(motion);
        EXPECT_EQ(effect->GetScale(), glm::vec3(2));

        Ended.clear();
        // A whole pass on top of the 40 already played brings those that play once to their end.
        Effects().Update(Length);
        Effects().Update(20);
        EXPECT_EQ(Ended.empty(), loops) << int(motion);
        // For an effect that has ended this must do nothing; for one that loops, the next update
        // reports the end. Either way the list holds a single 1.
        Effects().StopEffect(1);
        Effects().Update(20);
        EXPECT_EQ(Ended, std::vector{1u});
        EXPECT_FALSE(FindEffect());
    }
}

TEST_F(HVEffectTest, AFigureMadeAnewKeepsItsEffects)
{
    AddFigure(Source, {0, 0, 0});
    Effects().CreateEffect(1, "Card.eff", {EffectMotion::FollowLooping, Source});
    // The effect was bound to the figure that this one replaces, and has to go on with the new
    // one.
    AddFigure(Source, {2, 0, 0});
    Effects().Update(20);
    ASSERT_TRUE(FindEffect());
    EXPECT_EQ(FindEffect()->GetPosition(), glm::vec3(2, 0, 0));
    // Far enough away that the missile is still flying when its target vanishes, so its end comes
    // from that and not from landing.
    AddFigure(Target, {50, 0, 0});
    Effects().CreateEffect(2, "Card.eff", {EffectMotion::Fly, Source, Target});
    Figures.erase(Target);
    Effects().Update(20);
    EXPECT_EQ(Ended, std::vector{2u});
    Figures.erase(Source);
    Effects().Update(20);
    EXPECT_EQ(Ended, (std::vector{2u, 1u}));
    // An effect that follows a figure cannot begin without one.
    EXPECT_FALSE(Effects().CreateEffect(3, "Card.eff", {EffectMotion::FollowLooping, Source}));
}

TEST_F(HVEffectTest, WhoeverHearsOfEffectsMayCreateAndStopThem)
{
    AddFigure(Source, {0, 0, 0});
    const HVEffectDesc glow{EffectMotion::FollowLooping, Source, Target};
    std::vector<Frame> frames(2);
    frames[0].Sound = 5;
    frames[1].Sound = 6;
    WriteCardEffect("Loud.eff", frames);

    Speaker speaker;
    speaker.OnSound = [&]
    {
        // Called from within Update while this very effect is being played, so the manager must
        // bear changes to its effects in the middle of its own pass.
        Effects().StopEffect(1); // itself
        Effects().CreateEffect(3, "Loud.eff", glow, &speaker);
    };
    OnEnd = [&](uint32_t effect)
    {
        Effects().StopEffect(effect); // is gone
        Effects().StopEffect(2);
        Effects().CreateEffect(effect + 10, "Card.eff", glow);
    };
    Effects().CreateEffect(1, "Loud.eff", glow, &speaker);
    Effects().CreateEffect(2, "Card.eff", glow);
    // 40 reaches the second frame, yet sound 6 stays silent because the first sound stopped its
    // effect. Effect 3, made meanwhile, does not sound in this update either. The end of effect 1
    // stops effect 2, whose own end is reported one update later.
    Effects().Update(40);
    EXPECT_EQ(speaker.Heard, std::vector{5u});
    EXPECT_EQ(Ended, std::vector{1u});
    // Otherwise the end of effect 2 would create a further one, and effect 3 would stop and create
    // others at its first sound.
    OnEnd = nullptr;
    speaker.OnSound = nullptr;
    Effects().Update(20);
    EXPECT_EQ(Ended, (std::vector{1u, 2u}));
    // 3 was made by the sound, and 11 by the end of effect 1, as 1 + 10.
    for (uint32_t left : {3, 11})
    {
        Effects().StopEffect(left);
        Effects().Update(20);
        EXPECT_EQ(Ended.back(), left);
    }
    EXPECT_FALSE(FindEffect());
}

TEST_F(HVEffectTest, ThereAreNeverTooManyForAFrame)
{
    AddFigure(Source, {0, 0, 0}, 1);
    const HVEffectDesc look = {EffectMotion::FollowLooping, Source};
    uint32_t count = 0;
    // The bound of 10'000 ends the loop even if the manager never refuses.
    while (count < 10'000 && Effects().CreateEffect(count, "Card.eff", look))
    {
        ++count;
    }
    EXPECT_GT(count, 1000u);
    EXPECT_LT(count, 5000u);
    Effects().StopEffect(0);
    // The place of a stopped effect is free again after the next update.
    Effects().Update(20);
    EXPECT_TRUE(Effects().CreateEffect(count, "Card.eff", look));
}

TEST_F(HVEffectTest, EachPassMakesAllItsSounds)
{
    std::vector<Frame> frames(4);
    frames[0].Sound = 1;
    frames[3].Sound = 2;
    frames[3].Shake = 1;
    WriteCardEffect("Loud.eff", frames);
    AddFigure(Source, {0, 0, 0});
    {
        // Lives in a block of its own, so that it is gone while effect 1 still loops.
        Speaker speaker;
        Effects().CreateEffect(1, "Loud.eff", {EffectMotion::StandLooping, Source, Target}, &speaker);
        Effects().Update(20);
        EXPECT_EQ(speaker.Heard, std::vector{1u});
        EXPECT_EQ(View().GetCamera().TakeShake(20), glm::vec3(0));
        // Four frames last about 133. The time goes from 20 to 140, so it passes the last frame,
        // with sound 2 and the shake, and enters the next pass, with sound 1 again.
        Effects().Update(120); // past the frame, and into the next pass
        EXPECT_EQ(speaker.Heard, (std::vector{1u, 2u, 1u}));
        EXPECT_NE(View().GetCamera().TakeShake(20), glm::vec3(0));
        speaker.Heard.clear();
        // Hundreds of passes fit into this time, but their sounds are not made up for; one sound
        // is heard.
        Effects().Update(60000); // the game has stood still
        EXPECT_EQ(speaker.Heard, std::vector{1u});
    }
    // The speaker has been destroyed, and this update passes frames with sounds all the same.
    Effects().Update(200); // nobody hears it any more
}

TEST_F(HVEffectTest, AMovingTextureRunsOnWhenTheEffectBeginsAnew)
{
    WriteCardEffect("Short.eff", std::vector<Frame>(3), 1000);
    AddFigure(Source, {0, 0, 0});
    ASSERT_TRUE(Effects().CreateEffect(1, "Short.eff", {EffectMotion::ScreenLooping, Source}));
    // 25 pictures of 20 each make 500, half of the scroll's 1000. The effect itself lasts about
    // 100 and begins anew several times; if the texture did so too, it would never get much past
    // 0.1.
    for (uint32_t time = 0; time < 500; time += 20)
    {
        Draw();
    }
    ScenePipeline& pipeline = *View().GetPipeline();
    const std::vector<qzEntity*>& seen = pipeline.GetScene().CullEntities(pipeline.GetCamera());
    ASSERT_EQ(seen.size(), 1u);
    EXPECT_NEAR(seen.front()->Material->GetFirstPass()->TextureUnits.front().Matrix[2][0], 0.5f, 0.03f);
}

TEST_F(HVEffectTest, WhatIsMissingIsLookedForAgain)
{
    AddFigure(Source, {0, 0, 0});
    const HVEffectDesc glow{EffectMotion::FollowLooping, Source};
    EXPECT_FALSE(Effects().CreateEffect(1, "", glow));
    EXPECT_FALSE(Effects().CreateEffect(1, "Late.eff", glow));
    WriteCardEffect("Late.eff", std::vector<Frame>(3));
    // WriteCardEffect writes the mesh as well, so it is moved away to leave an effect whose mesh
    // cannot be found. Such an effect is created but shows nothing.
    std::filesystem::rename("Mod/Effect/Mesh/Card.msh", "Card.msh");
    EXPECT_TRUE(Effects().CreateEffect(1, "Late.eff", glow));
    EXPECT_FALSE(FindEffect());
    std::filesystem::rename("Card.msh", "Mod/Effect/Mesh/Card.msh");
    EXPECT_TRUE(Effects().CreateEffect(2, "Late.eff", glow));
    // One entity is in sight, that of effect 2, as FindEffect would give null for two. Effect 1
    // stays without its mesh.
    EXPECT_TRUE(FindEffect());
}

TEST_F(HVEffectTest, FramesSayHowItMixesWithTheWorld)
{
    using enum PracticeAnimation::Blend;
    // Adding raises each channel of the sky by 0x40. Alpha 0x80 puts the transparent square about
    // half-way between sky and white, while the opaque one ignores the same alpha and is pure
    // white. An invisible frame leaves the sky as it was.
    const struct
    {
        Frame Shown;
        D3DCOLOR Seen;
    } cases[] = {{{.Colour = 0x40404040, .BlendMode = AddByColour}, SkyWithoutMap + 0x404040},
                 {{.Colour = 0x80FFFFFF, .BlendMode = Transparent}, 0xFFA9BDC0},
                 {{.Colour = 0x80FFFFFF, .BlendMode = Opaque}, 0xFFFFFFFF},
                 {{.Colour = 0xFFFFFFFF, .Visible = false, .BlendMode = Opaque}, SkyWithoutMap}};
    AddFigure(Source, {0, 0, 0});
    for (const auto& [frame, seen] : cases)
    {
        // Colour and blend mode together differ in all four cases, so each has a file of its own
        // name.
        const std::string name = Format("%08X-%d.eff", frame.Colour, int(frame.BlendMode));
        WriteCardEffect(name, {frame});
        ASSERT_TRUE(
            Effects().CreateEffect(1, name, {.Motion = EffectMotion::ScreenLooping, .Source = Source, .Scale = 9}));
        EXPECT_TRUE(Near(Draw().At(32, 24), seen));
        // Looping effects do not end by themselves, and this one would cover the next case.
        Effects().StopEffect(1);
    }
}

TEST_F(HVEffectTest, SparksAreBornFromTheFrameOnThatShowsTheirModel)
{
    PracticeMesh sparks;
    // Three corners without indices make no triangle, so what is drawn comes from the sparks.
    sparks.Positions = {{-1, 1, 0}, {1, 1, 0}, {-1, -1, 0}};
    sparks.TextureCoordinates.resize(3);
    PracticeMesh::Particles& emitter = sparks.Emitters.emplace_back();
    // A life of 10 outlasts the test, so no spark dies and their number can only grow.
    emitter.Life = PracticeMesh::Always(10);
    emitter.Rate = PracticeMesh::Always(100);
    WriteContent("Mod/Effect/Mesh/Sparks.msh", MakeMeshFile(sparks));
    std::vector<Frame> frames(60);
    // The first 40 of 60 frames hide the model, about 1333 of 2000. The test stops at 1500, which
    // leaves some eight pictures with sparks.
    std::fill_n(frames.begin(), 40, Frame{.Visible = false});
    WriteContent("Mod/Effect/Sparks.eff", MakeEffFile({{{.Mesh = "Sparks.msh", .Frames = frames}}}));
    AddFigure(Source, {0, 0, 0});
    ASSERT_TRUE(Effects().CreateEffect(1, "Sparks.eff", {EffectMotion::FollowOnce, Source}));

    std::vector<uint32_t> counts; // in the frames that show any
    ScenePipeline& pipeline = *View().GetPipeline();
    for (uint32_t time = 0; time < 1500; time += 20)
    {
        Draw();
        qzRenderOp op;
        for (qzEntity* entity : pipeline.GetScene().CullEntities(pipeline.GetCamera()))
        {
            entity->FillRenderOp(op);
        }
        if (op.PrimitiveCount != 0)
        {
            // A spark is a square of two triangles.
            counts.push_back(op.PrimitiveCount / 2);
        }
    }
    ASSERT_GT(counts.size(), 5u);
    // 100 a second are 2 for each picture of 20. Had they been born while the model was hidden,
    // the first count would be above 100.
    EXPECT_LE(counts[0], 4u);
    // Five pictures later there are 5 * 2 = 10 more.
    EXPECT_NEAR(counts[5], counts[0] + 10, 2);
}
