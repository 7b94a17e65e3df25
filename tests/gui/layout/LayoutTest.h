/*
 * Base for tests that load widgets from XML. It starts a loader, a Lua state and a picture store
 * anew and keeps the files in a game folder. LoadText writes a file and loads it, answering what
 * was logged; Find and Show then look at the widgets that the manager holds.
 */
#pragma once

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "tests/GameFolder.h"
#include "tests/gui/widget/WidgetTest.h"

// Widgets from files of a game folder.
class LayoutTest : public WidgetTest
{
protected:
    LayoutTest()
    {
        UI::GUIRenderManager::BeginAnew();
        Folder.AddFont();
        // Layouts name a font by a Lua global; this is the one behind Font="Normal".
        Lua.DoString("Normal = {name = 'Normal', path = './Font.ttf', size = 10}");
    }
    ~LayoutTest() override
    {
        UILoader::Destroy();
        UI::GUIRenderManager::Destroy();
    }

    void Write(const std::string& file, const std::string& content) { Folder.Write(Root + file, content); }

    // Answers the lines of the log.
    std::string Load(const std::string& file)
    {
        testing::internal::CaptureStderr();
        IsLoaded = Loader.Load(file).has_value();
        return testing::internal::GetCapturedStderr();
    }
    std::string LoadText(const std::string& content)
    {
        // Each call replaces the same file, but widgets from earlier calls stay in the manager.
        Write("UI/XML/Test.xml", content);
        return Load("UI/XML/Test.xml");
    }

    template <typename Widget = UI::IGUIElement>
    Widget& Find(std::string_view name)
    {
        auto* widget = UI::As<Widget>(Manager.FindElement(name));
        EXPECT_TRUE(widget) << name;
        return widget ? *widget : UI::WidgetPools::Instance().GetStandIn<Widget>();
    }

    // The names in the tree, as in "Window(Button Text) Other".
    static std::string Show(const UI::IGUIElement& parent)
    {
        // A child without a name is left out together with all that it holds.
        std::string shown;
        for (const UI::IGUIElement* child : parent.GetChildren())
        {
            if (!child->GetName().empty()) // not the parts of a widget
            {
                std::string inside = Show(*child);
                shown += (shown.empty() ? "" : " ") + child->GetName() + (inside.empty() ? "" : "(" + inside + ")");
            }
        }
        return shown;
    }

    const std::string Root = "Localization/zh_cn/";
    GameFolder Folder;
    UILoader& Loader = UILoader::BeginAnew();
    LuaSystem& Lua = LuaSystem::BeginAnew();
    bool IsLoaded = false;
};
