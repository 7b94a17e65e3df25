/*
 * Times a frame of the player's HUD in a fight against writing as many plain quads. Screen sets up
 * the crowd, the target and the bar once. Prepare then moves the clock, ticks the parts of the HUD
 * and renders the widgets, after which DrawFrame draws the queues, while CountQuads only counts
 * what they hold. The member Frame steers the slow work, so one Screen has to live through the
 * whole timed loop.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PlainQuads.h"
#include "benchmarks/PracticeMeadow.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "practice/server/People.h"
#include "Show/GraphicsManager.h"
#include "Show/view/QZ3DAlphaBlendOutput.h"
#include "tests/EmptyOpenGl.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/hud/CStatusUI.h"
#include "UILogic/hud/InformationSys.h"
#include "UILogic/hud/IntoneUI.h"
#include "UILogic/hud/MiniMapUI.h"
#include "UILogic/hud/TargetInfoUI.h"
#include "UILogic/UIModule.h"

#include <optional>

namespace
{
constexpr uint32_t ObjectCount = 100, StatusCount = 20;
constexpr const char* Queues[] = {"ui_system_second", "ui_system_effect"};

void WriteStatuses(const GameFolder& world)
{
    std::string statuses = "<StatusConfig><Statuses>";
    for (uint32_t id = 1; id <= StatusCount; ++id)
    {
        statuses += Format("<Status ID='%u' Name='Status' Style='%u' FilePathName='UI/Icon/Icons.dds' IconPos='0,0' "
                           "IconSize='64,64'><OverlapEffect Time='60' Note='Ticks.'/></Status>",
                           id, id % 2);
    }
    world.Write(ClientConfig::Instance().GetSysSettingsPath() + "Status.xml", statuses + "</Statuses></StatusConfig>");
}

// The player fights in the middle of others. He and his enemy share the statuses, and his bar is full.
class Screen : public PracticeMeadow
{
public:
    Screen() : PracticeMeadow(WriteStatuses)
    {
        const std::vector<std::unique_ptr<PracticeFigure>> people = MakeCrowd(ObjectCount / 2);
        for (uint32_t i = 0; i < ObjectCount / 2; ++i)
        {
            // Ten to a row, from -11.7 to 11.7, in five rows from -18 to -0.4: i = 23 stands at
            // (-3.9, -9.2).
            const glm::vec2 place(float(i % 10) * 2.6f - 11.7f, float(i / 10) * 4.4f - 18);
            const auto& like = static_cast<const PracticePerson&>(*people[i]);
            // People take the odd numbers 1 to 99 and monsters the even ones 2 to 100, so none
            // collide. The crowd lends only its roles.
            Bring(WriteRecord(PracticePerson(1 + 2 * i, like.Role, place, place + glm::vec2(0, 1)).DescribeArrival(0)));
            Bring(WriteRecord(PracticeMonster(2 + 2 * i, {1, 5, 100}, place + glm::vec2(1.3f, 0)).DescribeArrival(0)));
        }
        // Number 2 is the monster beside the first person. GiveStatuses uses the target without a
        // check, so it has to be chosen before a frame is prepared.
        TargetGameObjectManager::Instance().SelectTarget(Objects().FindObject(2));
        ShortcutGroups shortcuts;
        for (uint32_t i = 0; i < shortcuts[1].size(); ++i)
        {
            // Six skills in turn, 101 to 106: index 7 shows 102 again.
            shortcuts[1][i] = {ShortcutKind::Skill, 101 + i % 6};
        }
        BottomBarUI::Instance().SetShortcuts(shortcuts);

        Stage.emplace("Interface", *QZ3D::GetRenderer());
        for (const char* queue : Queues)
        {
            Stage->AddQueue(*GraphicsManager::Instance().GetPipeline()->GetQueue(queue));
        }
    }

    // With the slow ticks of the game.
    void DrawFrame()
    {
        Prepare();
        Stage->Draw(0);
    }

    uint32_t CountQuads()
    {
        // Frame starts at 0, where a test before the first round would pass at once with nothing
        // rendered. So a new Screen prepares three frames and stops right after the slow ticks.
        do
        {
            Prepare();
        } while (Frame % FramesPerTick != 0); // which draws what changes slowly
        uint32_t triangles = 0;
        for (const char* name : Queues)
        {
            QZ3D::qzRenderQueue& queue = *GraphicsManager::Instance().GetPipeline()->GetQueue(name);
            queue.BeginIterate();
            while (const QZ3D::qzEntity* entity = queue.Next())
            {
                triangles += entity->DrawRange.PrimitiveCount;
            }
            queue.EndIterate();
        }
        // Two triangles make a quad.
        return triangles / 2;
    }

private:
    static constexpr uint32_t FramesPerTick = 3; // more than 50 ms
    static constexpr uint32_t FramesPerStatus = 1500;

    // In less than a minute, their icons tell each second.
    static void GiveStatuses()
    {
        std::vector<StatusNotice> statuses;
        for (uint16_t id = 1; id <= StatusCount; ++id)
        {
            statuses.push_back({id, 1, 60 - id});
        }
        // The player gets statuses 1 to 10 with 59 down to 50 left, his target 11 to 20 with 49
        // down to 40.
        const auto half = std::span(statuses).first<StatusCount / 2>();
        Objects().GetMainPlayer().GetStatusManager().SetStatuses(half);
        TargetGameObjectManager::Instance().GetTargetObject()->GetStatusManager().SetStatuses(
            std::span(statuses).subspan(half.size()));
    }

    void Prepare()
    {
        Clock::Advance(FrameInfo::StepTime);
        // Tested before Frame is raised, so the very first frame already has its statuses.
        if (Frame % FramesPerStatus == 0)
        {
            GiveStatuses();
        }
        // Here the raised Frame counts: the first slow ticks come with the third frame.
        if (++Frame % FramesPerTick == 0)
        {
            CStatusUI::Instance().SlowTick();
            TargetInfoUI::Instance().SlowTick();
            MiniMapUI::Instance().SlowTick();
            UITick();
        }
        AlphaBlendOutputRegistry::Instance().Update();
        InformationSys::Instance().Update();
        IntoneUI::Instance().Update();
        MiniMapUI::Instance().Update();
        // Comes last, so that it renders what the ticks and updates of this frame have changed.
        UI::GUIManager::Instance().Render();
    }

    std::optional<QZ3D::qzStageSceneRender> Stage;
    uint32_t Frame = 0;
};

void DrawHud(benchmark::State& state)
{
    Screen screen;
    for (uint32_t i = 0; i < 10; ++i) // links the programs, too
    {
        screen.DrawFrame();
    }
    // Made only after the ten frames, so that work done just once stays out of the timing.
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        screen.DrawFrame();
    }
}

// As many quads as the same screen shows.
void WriteHud(benchmark::State& state)
{
    // The library may call this function several times. The static builds the costly Screen at the
    // first call only, and it is gone again before the quads are made.
    static const uint32_t count = Screen().CountQuads();
    PlainQuads quads;
    for (auto _ : state)
    {
        quads.Begin();
        for (uint32_t i = 0; i < count; ++i)
        {
            // 1,024 to a line: quad 1500 goes to (476, 1).
            quads.Add(float(i % 1024), float(i / 1024));
        }
        quads.End();
    }
}

const bool Registered = Compare("hud", DrawHud, WriteHud);
}
