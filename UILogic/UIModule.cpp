#include "UILogic/UIModule.h"

#include "core/config/ClientConfig.h"
#include "core/message/AskPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/UILoader.h"
#include "gui/script/WidgetScripts.h"
#include "gui/widget/GUIManager.h"
#include "gui/world/ImageUIManager.h"
#include "gui/world/TextOutFactory.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Text.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/layouts/BuiltInLayouts.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/MessageBoxUI.h"

// In the game's own box: one of the desktop would hold up the world until somebody finds it behind a full screen.
static void ShowScriptError(const std::string& error)
{
    LogSys("lua error: %s", error.c_str());
    InformPlayer(Utf8ToWide("lua error:\n" + error));
}

void InitUI()
{
    PrintLine("create and initialize UI module ...");
    const ClientConfig& config = ClientConfig::Instance();
    UI::GUIManager::Instance().SetRect(
        UI::GUIRect::FromEdges(0, 0, float(config.GetScreenWidth()), float(config.GetScreenHeight())));
    LuaSystem::Instance().SetErrorReporter(ShowScriptError);
    BindWidgetScripts();
    UILoader::Instance().LoadBase();
    UILoader::Instance().Load("UI/XML/RoleFace_Template.xml"); // for the layouts of all windows with faces
    SuspendMng::Instance();                                    // scripts call it
    MessageBoxUI::Instance();
    AddBuiltInLayouts();
}

void UITick()
{
    if (!MessageBoxUI::Exists()) // the interface has not begun
    {
        return;
    }
    MessageBoxUI::Instance().Tick();
    SuspendMng::Instance().Tick();
    LayoutWindow::UpdateAll();
    CellGroup::UpdateAll();
    UI::GUIManager::Instance().UpdateAll();
}

void ReleaseUI()
{
    MessageBoxUI::Destroy();
    LayoutWindow::LeaveAll();
    SuspendMng::Destroy(); // which windows may hide until then
    UILoader::Destroy();
    ImageUIManager::Destroy();
    TextOutFactory::Destroy();
    UI::GUIManager::Destroy(); // with the pictures and fonts that all of them use
}
