/*
 * Times a frame with 40 open windows, once left alone and once with one window changed each time,
 * against writing such quads from tables. MakeLayout describes the windows as a layout file,
 * Interface loads and draws it as the game does, and WriteQuads repeats the positions and captions
 * by hand. The managers are shared by the whole process, so Interface makes them anew and takes
 * them down for the next benchmark.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PlainQuads.h"
#include "core/script/LuaSystem.h"
#include "engine/gfx/gfxRenderer.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "practice/folder/World.h"
#include "Show/GraphicsManager.h"
#include "tests/EmptyOpenGl.h"
#include "tests/GameFolder.h"
#include "tests/GlWindow.h"

#include <optional>

using UI::GUIRect;

namespace
{
constexpr int WindowCount = 40;
constexpr int RowCount = 37; // a label and a button each; with the window and its cross, 3,040 widgets
// Three digits for each row, so all captions have 11 characters, here and in WriteQuads.
constexpr const char* Caption = "Caption %03d";

std::string MakeLayout()
{
    std::string layout = "<Bench>";
    for (int i = 0; i < WindowCount; ++i)
    {
        // Each window lies 5 to the right of the one before and 4 below it. The last, number 39,
        // spans 195,156 to 595,756 and still fits the screen of 1024 by 768.
        layout +=
            Format("<W%d Template='T_Window' Rectangle='%d,%d,%d,%d'>", i, i * 5, i * 4, i * 5 + 400, i * 4 + 600);
        for (int j = 0; j < RowCount; ++j)
        {
            const std::string text = Format(Caption, j);
            layout +=
                Format("<L%d Template='T_Label' Rectangle='20,%d,200,%d' Text='%s'/>", j, j * 15, j * 15 + 20, text);
            // Buttons are 28 high but only 15 apart, so neighbours overlap. The last one ends at
            // 540 + 28 = 568, within the window's 600.
            layout +=
                Format("<B%d Template='T_Button' Rectangle='220,%d,330,%d' Text='%s'/>", j, j * 15, j * 15 + 28, text);
        }
        layout += Format("</W%d>", i);
    }
    return layout + "</Bench>";
}

// The open windows, and what a frame does for them: preparing and drawing.
class Interface
{
public:
    Interface()
    {
        // Folder and Screen are members and exist before this body runs, so there is a place for
        // the files and a window to draw in.
        AnySingleton::StartNextGame();
        WriteWorld(".", 0);
        Folder.Write("Localization/zh_cn/Bench.xml", MakeLayout());
        LuaSystem::BeginAnew();
        GraphicsManager::BeginAnew().Init(Screen);
        UI::GUIManager::BeginAnew().SetRect(GUIRect::FromEdges(0, 0, 1024, 768));
        // The bench layout uses templates that it does not define, such as T_Window, so the base
        // has to be loaded before it.
        UILoader::BeginAnew().LoadBase();
        UILoader::Instance().Load("Bench.xml");
        Stage.emplace("Interface", *QZ3D::GetRenderer())
            .AddQueue(*GraphicsManager::Instance().GetPipeline()->GetQueue("ui_system_effect"));
    }
    ~Interface()
    {
        // The constructor's order turned round: what was made last goes first.
        UILoader::Destroy();
        UI::GUIManager::Destroy();
        GraphicsManager::Destroy();
        LuaSystem::Destroy();
        AnySingleton::StartNextGame(); // other benchmarks begin anew
    }

    void DrawFrame()
    {
        UI::GUIManager::Instance().Render();
        Stage->Draw(0);
    }

private:
    GameFolder Folder;
    GlWindow Screen;
    std::optional<QZ3D::qzStageSceneRender> Stage;
};

template <bool IsChanged>
void DrawInterface(benchmark::State& state)
{
    Interface interface;
    // Comes before EmptyOpenGl and the loop, so that the first frame's extra work is not timed.
    interface.DrawFrame();
    // The last of the 40. Null means that the layout did not give all windows.
    UI::IGUIElement* window = UI::GUIManager::Instance().GetChild(WindowCount - 1);
    if (!window || !GraphicsManager::Instance().GetPipeline())
    {
        state.SkipWithError("there are no windows to draw");
        return;
    }
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        if (IsChanged)
        {
            window->Changed();
        }
        interface.DrawFrame();
    }
}

// All quads of the same windows, written from tables: nine pieces of a frame, and for each row a picture and two
// captions.
void WriteQuads(benchmark::State& state)
{
    std::vector<std::string> captions;
    for (int i = 0; i < RowCount; ++i)
    {
        captions.push_back(Format(Caption, i));
    }
    PlainQuads quads;
    for (auto _ : state)
    {
        quads.Begin();
        for (int i = 0; i < WindowCount; ++i)
        {
            const float left = float(i * 5), top = float(i * 4);
            for (int piece = 0; piece < 9; ++piece)
            {
                // Three by three, 40 apart: piece 5 lies in column 2 and row 1, so 80 to the right
                // and 40 down.
                quads.Add(left + float(piece % 3) * 40, top + float(piece / 3) * 40);
            }
            for (int row = 0; row < RowCount; ++row)
            {
                const float rowTop = top + float(row) * 15;
                quads.Add(left + 220, rowTop);
                quads.AddCaption(left + 20, rowTop, captions[size_t(row)]);
                quads.AddCaption(left + 240, rowTop, captions[size_t(row)]);
            }
        }
        quads.End();
    }
}

// Compare returns true, so the second one is registered as well. Its name begins with
// "interface-", which makes it a variant that runs in the process of the first.
const bool Added = Compare("interface", DrawInterface<false>, WriteQuads) &&
                   Compare("interface-changed", DrawInterface<true>, WriteQuads);
}
