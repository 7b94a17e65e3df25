/*
 * Runs thousands of random steps on a handful of figures and effects, and checks that nothing is
 * left in the scene at the end. Step picks a slot and creates, changes or releases what is there;
 * the callbacks for animations, sounds, effects and missing models call Step again, so slots also
 * change in the midst of a call. Since Step may be entered anew at such a moment, it does not
 * touch a figure again after the last call in each branch.
 */
#include "practice/formats/EffFile.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/Show/WorldTest.h"

#include <random>

using namespace QZ3D;

namespace
{
// Figures, and the effects that follow them, come, change and go in a random order that is the same in each run, also
// inside the callbacks of each other. The sanitizers find whoever holds on to one that has gone.
class FigureSeriesTest : public WorldTest,
                         protected ShowLayerEvent,
                         protected CHVAnimationEvent,
                         protected CHVEffectSoundEventPolicy
{
protected:
    static constexpr uint32_t FigureCount = 5, EffectCount = 10, ActionCount = 3;

    FigureSeriesTest()
    {
        // An action lasts five frames of 20 milliseconds, so ends come often.
        const std::vector<BoxFigures::Action> actions(ActionCount, {100, AxisZ});
        PracticeMesh mesh = BoxFigures::MakeBox({-0.5f, 0, -0.5f}, {0.5f, 1, 0.5f}, 0xFF000080);
        mesh.Bones = BoxFigures::MakeBones(2, actions);
        PracticeMesh::Ribbon& streak = mesh.Ribbons.emplace_back();
        streak.SectionLength = 0.1f;
        streak.SectionCount = 9;
        streak.Bone = 1;
        PracticeMesh::Particles& sparks = mesh.Emitters.emplace_back();
        sparks.Life = {{0}, {1}};
        sparks.Rate = {{0}, {100}};
        sparks.Bone = 1;
        // The empty description is meant to be there: a figure may be given a look that shows
        // nothing.
        Looks = {BoxFigures::WriteHero(1, 20, actions), BoxFigures::WriteMonster("wolf", mesh), {}};
        BoxFigures::Write("Mod/Object/Mount", "horse", mesh);
        BoxFigures::Write("Mod/Object/Avatar", "01_01_0001_shield_00", mesh);
        // This refers into the list, which may move when the next look is added, so the rider is
        // finished first.
        HVObjectDesc& rider = Looks.emplace_back(Looks[0]);
        rider.MountFile = "horse.idx";
        rider[AvatarPart::Shield].Id = 1;
        Looks.emplace_back(Looks[1]).ModelFile = "missing.idx";

        Folder.Write("Mod/Effect/Mesh/Glow.msh", MakeMeshFile(mesh));
        std::vector<PracticeAnimation::Frame> frames(4);
        // The second frame of the effect has a sound, which leads to OnSoundEvent.
        frames[1].Sound = 1;
        Folder.Write("Mod/Effect/Glow.eff", MakeEffFile({{{.Mesh = "Glow.msh", .Frames = frames}}}));
        ShowLayerEventList::Instance().Add(this);
    }
    // The figures go while the other members still exist, as a callback could still call Step.
    ~FigureSeriesTest() override { Figures = {}; }

    uint32_t Roll(size_t count) { return uint32_t(Dice() % count); }

    void Step()
    {
        const uint32_t id = Roll(FigureCount);
        // A reference to the slot, not a copy, so a step inside a callback may replace the figure
        // behind it.
        HVObjectPtr& figure = Figures[id];
        const HVObjectDesc& look = Looks[Roll(Looks.size())];
        if (!figure)
        {
            figure = View().CreateObject(id);
            // One action more than there are, so number 3 is one that no figure has.
            figure->AddTrackEvent(*this, Roll(ActionCount + 1));
            // This may ask for a missing model and so enter Step again, which is why it comes
            // last.
            figure->Create(look);
            return;
        }
        switch (Roll(9))
        {
        // The slot is empty before the old figure is destroyed at the end of the statement.
        case 0: std::exchange(figure, nullptr); return;
        // The new figure exists before the old one with the same id is released.
        case 1: figure = View().CreateObject(id); return;
        case 2: figure->Create(look); return;
        case 3: figure->PlayAction(Roll(ActionCount + 1), Roll(2)); return;
        case 4: figure->SetPosition({Roll(9), 0, Roll(9)}); return;
        case 5: figure->SetEntityFlag(Roll(2)); return;
        case 6: Roll(2) ? figure->UseHighlightMaterial() : figure->UseNormalMaterial(); return;
        case 7: View().GetEffects().StopEffect(Roll(EffectCount)); return;
        default:
            // Either figure may be absent; an effect has to cope with ids that nobody has.
            View().GetEffects().CreateEffect(Roll(EffectCount), "Glow.eff",
                                             {EffectMotion(Roll(11)), id, Roll(FigureCount)}, this);
        }
    }

    void OnAnimationEvent(uint32_t, uint32_t) override { Step(); }
    void OnSoundEvent(uint32_t, uint32_t, uint32_t) override { Step(); }
    void OnEffectFinished(uint32_t, uint32_t) override { Step(); }
    void OnModelRequested(const std::string&, uint32_t) override { Step(); }

    // It keeps its default seed, which makes the order the same in each run.
    std::minstd_rand Dice;
    std::vector<HVObjectDesc> Looks;
    std::array<HVObjectPtr, FigureCount> Figures;
};
}

TEST_F(FigureSeriesTest, NobodyHoldsOnToWhatHasGone)
{
    StartView(1, 0);
    for (int frame = 0; frame < 300; ++frame)
    {
        for (int step = 0; step < 10; ++step)
        {
            Step();
        }
        View().Render(20);
    }
    Figures = {};
    // The effects were not stopped by hand, but nothing of them may be in view two frames after
    // the figures went.
    View().Render(20);
    View().Render(20);
    ScenePipeline& pipeline = *View().GetPipeline();
    EXPECT_TRUE(pipeline.GetScene().CullEntities(pipeline.GetCamera()).empty());
}
