#include "benchmarks/Compare.h"
#include "benchmarks/PlainQuads.h"
#include "benchmarks/PracticeMeadow.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/widget/GUIManager.h"
#include "logic/skill/CDConfiguration.h"
#include "logic/thing/ThingContainers.h"
#include "Show/GraphicsManager.h"
#include "tests/EmptyOpenGl.h"
#include "UILogic/ItemBagsUI.h"
#include "UILogic/UIModule.h"

#include <optional>

namespace
{
constexpr int CellCount = 20;
constexpr uint32_t Potion = 8001, PotionCoolDown = 2;

// The player looks into his bag, in which all that he sees cools down.
class OpenBag : public PracticeMeadow
{
public:
    OpenBag()
    {
        while (ThingContainers::Instance().Get(ContainerType::NormalBag).GetSlotCount() < CellCount)
        {
            PlayFrame();
        }
        ItemRecord potions;
        potions.Id = Potion;
        potions.Count = CellCount;
        PracticeRecord content(21509);
        content.At(4).Write(ContainerType::NormalBag);
        content.At(6).Write(uint8_t(CellCount));
        ByteWriter& things = content.At(9);
        for (int i = 0; i < CellCount; ++i)
        {
            WriteThingRecord(things, potions);
        }
        Bring(content.Finish());
        ItemBagsUI::Instance().Show();
        Stage.emplace("Interface", *QZ3D::GetRenderer())
            .AddQueue(*GraphicsManager::Instance().GetPipeline()->GetQueue("ui_system_effect"));
    }

    static bool IsCoveredWhole()
    {
        constexpr int32_t firstCell = 110100;
        int covered = 0;
        for (int i = 0; i < CellCount; ++i)
        {
            const UI::IGUIElement& icon = *UI::GUIManager::Instance().FindElementByID(firstCell + i)->GetChild(0);
            covered += icon.GetChild(0)->IsOnScreen();
        }
        return covered == CellCount;
    }

    void DrawFrame()
    {
        constexpr uint32_t slowTick = 50;
        Clock::Advance(slowTick);
        if (CDConfiguration::Instance().GetRemaining(PotionCoolDown) == 0)
        {
            CDConfiguration::Instance().StartConfigured(PotionCoolDown);
        }
        UITick();
        UI::GUIManager::Instance().Render();
        Stage->Draw(0);
    }

private:
    std::optional<QZ3D::qzStageSceneRender> Stage;
};

void DrawBag(benchmark::State& state)
{
    OpenBag bag;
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
        for (int i = 0; i < CellCount; ++i)
        {
            const float left = float(i % 5) * 48, top = float(i / 5) * 48;
            quads.Add(left, top);
            quads.Add(left + 5, top + 5);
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
