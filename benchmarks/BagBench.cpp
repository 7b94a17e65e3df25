/*
 * Measures one frame of an open bag window whose twenty cells all cool down, against writing a
 * comparable set of quads directly. WriteItems supplies the item definitions, and OpenBag fills
 * the bag with those items, starts their cool-downs and shows the window. OpenBag::DrawFrame then
 * moves the clock, ticks the interface and draws, and restarts one cool-down at a time so that the
 * load stays even. DrawBag checks once that all cells are covered, and only then puts EmptyOpenGl
 * in place for the measured frames.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PlainQuads.h"
#include "benchmarks/PracticeMeadow.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingContainers.h"
#include "Show/GraphicsManager.h"
#include "tests/EmptyOpenGl.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/UIModule.h"

#include <optional>

namespace
{
constexpr uint32_t CellCount = 20;
constexpr uint32_t SlowTick = 50, CoolDown = 20'000; // milliseconds

// A thing for each cell, with a cool-down of its own.
void WriteItems(const GameFolder& world)
{
    std::string items = "<Items>";
    for (uint32_t id = 1; id <= CellCount; ++id)
    {
        items += Format("<Item ID=\"%u\" BagFlag=\"1\" Overlap=\"20\" CDTime=\"%u\" Icon=\"0,0,64,64\" "
                        "Texture=\"UI/Icon/Icons.dds\"/>",
                        id, CoolDown);
    }
    world.Write(ClientConfig::Instance().GetSysSettingsPath() + "Thing/ItemBaseAttribute.xml", items + "</Items>");
}

// The attribute is dereferenced at once, so the id must be one that WriteItems defines, from 1 to
// CellCount.
void StartCoolDown(uint32_t id)
{
    const ItemBaseAttribute* item = ThingAttributeManager::Instance().FindItemAttribute(id);
    CDConfiguration::Instance().StartConfigured(ThingAttributeManager::GetOwnCoolDown(*item));
}

// The player looks into his bag, in which all that he sees cools down.
class OpenBag : public PracticeMeadow
{
public:
    OpenBag() : PracticeMeadow(WriteItems)
    {
        // The slot count is reached only after some frames, and the twenty things need a slot
        // each. Without enough slots this loop does not end.
        while (ThingContainers::Instance().Get(ContainerType::NormalBag).GetSlotCount() < int32_t(CellCount))
        {
            PlayFrame();
        }
        ContainerContent content{.Container = ContainerType::NormalBag, .Things = {}};
        for (uint32_t id = 1; id <= CellCount; ++id)
        {
            ItemRecord item;
            item.Id = id;
            item.Count = CellCount;
            content.Things.push_back(item);
            StartCoolDown(id);
        }
        Bring(WriteRecord(content));
        ItemBagsUI::Instance().Show();
        Stage.emplace("Interface", *QZ3D::GetRenderer())
            .AddQueue(*GraphicsManager::Instance().GetPipeline()->GetQueue("ui_system_effect"));
    }

    // Cells have consecutive identifiers, 110100 to 110119. The first child of a cell is its icon,
    // and the first child of the icon is the cover that is on screen during a cool-down. Each bool
    // adds 0 or 1.
    static bool IsCoveredWhole()
    {
        constexpr int32_t firstCell = 110100;
        uint32_t covered = 0;
        for (uint32_t i = 0; i < CellCount; ++i)
        {
            const UI::IGUIElement& icon =
                *UI::GUIManager::Instance().FindElementByID(firstCell + int32_t(i))->GetChild(0);
            covered += icon.GetChild(0)->IsOnScreen();
        }
        return covered == CellCount;
    }

    void DrawFrame()
    {
        Clock::Advance(SlowTick);
        // 20'000 / 50 / 20 gives 20 frames, so a round over all cells takes 400 frames or 20'000
        // milliseconds, exactly one cool-down.
        constexpr uint32_t framesPerCell = CoolDown / SlowTick / CellCount; // each begins anew when it is over
        if (++Frame % framesPerCell == 0)
        {
            // Frame 20 restarts thing 2, frame 40 thing 3, and frame 400 thing 1 again, because 20
            // % 20 is 0.
            StartCoolDown(1 + Frame / framesPerCell % CellCount);
        }
        UITick();
        UI::GUIManager::Instance().Render();
        Stage->Draw(0);
    }

private:
    std::optional<QZ3D::qzStageSceneRender> Stage;
    uint32_t Frame = 0;
};

void DrawBag(benchmark::State& state)
{
    OpenBag bag;
    // The window is brought up to date by one frame before its covers are counted.
    bag.DrawFrame();
    if (!OpenBag::IsCoveredWhole())
    {
        state.SkipWithError("not all cells cool down");
    }
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        bag.DrawFrame();
    }
}

// The quads of the same window: its frames, coins and captions, and in each cell a frame, an icon, a sweep and a count.
void WriteBag(benchmark::State& state)
{
    // These make 18 + 8 + 7 = 33 quads, written before those of the cells.
    constexpr int frames = 2 * 9, coins = 8, buttons = 7;
    constexpr std::string_view captions[] = {
        "Bag", "1",  "2",  "3", "Quest", "Money", "Bound", "Crystals", "Bound crystals", "Tidy", "Split",
        "1",   "23", "45", "0", "50",    "0",     "0",     "0"};
    PlainQuads quads;
    for (auto _ : state)
    {
        quads.Begin();
        for (int i = 0; i < frames + coins + buttons; ++i)
        {
            quads.Add(float(i), 0);
        }
        for (uint32_t i = 0; i < CellCount; ++i)
        {
            // Five cells to a row, 48 apart: cell 7 stands at left 96, top 48.
            const float left = float(i % 5) * 48, top = float(i / 5) * 48;
            quads.Add(left, top);
            quads.Add(left + 5, top + 5);
            // The sweep lies exactly over the icon, so the same quad is added twice.
            quads.Add(left + 5, top + 5);
            quads.AddCaption(left + 20, top + 20, "20");
        }
        for (std::string_view caption : captions)
        {
            quads.AddCaption(0, 300, caption);
        }
        quads.End();
    }
}

const bool Registered = Compare("bag", DrawBag, WriteBag);
}
