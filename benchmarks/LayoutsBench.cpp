/*
 * Times how the loader makes the widgets of all layouts in the practice world, against only
 * parsing the same XML files. Layouts sets up the managers, loads what the layouts share and
 * collects the file names; both sides then go through that list.
 */
#include "benchmarks/Compare.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "practice/folder/World.h"
#include "tests/GameFolder.h"

namespace
{
// Every layout of the practice world, after what they all share.
class Layouts
{
public:
    Layouts()
    {
        LuaSystem::BeginAnew();
        UI::GUIManager::BeginAnew();
        WriteWorld(".", 0);
        UILoader::BeginAnew().LoadBase();
        UILoader::Instance().Load("UI/XML/RoleFace_Template.xml"); // before all windows, as in the game
        // The files come in no promised order, so whatever others depend on has to be loaded
        // above.
        for (const auto& entry : std::filesystem::directory_iterator(Root + "UI/XML"))
        {
            if (entry.path().extension() == ".xml")
            {
                // Kept without Root, as the loader wants it. ParseFiles puts Root in front itself.
                Files.push_back("UI/XML/" + entry.path().filename().string());
            }
        }
    }
    ~Layouts()
    {
        UILoader::Destroy();
        UI::GUIManager::Destroy();
        LuaSystem::Destroy();
    }

    const std::string Root = "Localization/zh_cn/";
    std::vector<std::string> Files; // there

private:
    GameFolder Folder;
};

void MakeWidgets(benchmark::State& state)
{
    Layouts layouts;
    UI::GUIManager& manager = UI::GUIManager::Instance();
    for (auto _ : state)
    {
        for (const std::string& file : layouts.Files)
        {
            UILoader::Instance().Load(file);
        }
        // Closing is not timed, but without it the windows would pile up from round to round. The
        // loop ends only because a closed window is no longer child 0.
        state.PauseTiming();
        while (UI::IGUIElement* window = manager.GetChild(0))
        {
            window->Close();
        }
        UI::WidgetPools::Instance().RenewClosed();
        state.ResumeTiming();
    }
}

void ParseFiles(benchmark::State& state)
{
    Layouts layouts;
    for (auto _ : state)
    {
        for (const std::string& file : layouts.Files)
        {
            XMLBase layout;
            layout.Load(layouts.Root + file);
            benchmark::DoNotOptimize(layout);
        }
    }
}

const bool Added = Compare("layouts", MakeWidgets, ParseFiles);
}
