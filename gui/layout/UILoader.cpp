#include "gui/layout/UILoader.h"

#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "gui/layout/MakeWidget.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Files.h"

#include <algorithm>

bool UILoader::Load(std::string_view path)
{
    std::string file = ClientConfig::Instance().GetContentPath(path);
    std::filesystem::path place = Files::Find(file).value_or(file);
    if (std::ranges::find(Loading, place) != Loading.end())
    {
        LogSys("%s includes itself", file.c_str());
        return false;
    }
    const XMLBase layout = Read(path, file);
    std::vector<XMLRow> roots = layout.GetRoots();
    if (roots.empty())
    {
        return false;
    }
    bool isTemplate = roots[0].GetName() == "UITemplate";
    PrintLine("Load %s %s", isTemplate ? "UITemplate" : "UI", file.c_str());
    Loading.push_back(std::move(place));
    for (const XMLRow& element : isTemplate ? roots[0].GetRows() : roots)
    {
        isTemplate ? ReadTemplate(element) : ReadElement(element, UI::GUIManager::Instance());
    }
    Loading.pop_back();
    return true;
}

// What stands before a damage is there.
XMLBase UILoader::Read(std::string_view path, const std::string& file) const
{
    const std::string_view* ownText = FindMapValue(Layouts, path);
    XMLBase layout;
    if (!ownText || Files::Find(file))
    {
        layout.Load(file);
    }
    if (ownText && layout.GetRoots().empty())
    {
        layout.Parse(std::string(*ownText), file);
    }
    return layout;
}

void UILoader::LoadBase()
{
    Packages = FindInterfacePackages();
    Load("UI/Base/base.xml");
    Load("UI/Base/template.xml");
}

const UITemplate* UILoader::FindTemplate(std::string_view name) const
{
    return FindMapValue(Templates, name);
}

const UITemplate& UILoader::GetTemplate(std::string_view name, const XMLRow* element)
{
    const UITemplate* found = FindTemplate(name);
    if (!found)
    {
        element ? Report(*element, "no template", name) : LogSys("no template %.*s", int(name.size()), name.data());
        found = &Templates[std::string(name)]; // one line is enough
    }
    return *found;
}

// A script may close what is being made.
void UILoader::ReadElement(const XMLRow& element, UI::ElementRef<> parent)
{
    if (UI::ElementRef<> inside = parent ? MakeElement(element, parent) : parent)
    {
        for (const XMLRow& child : element.GetRows())
        {
            ReadElement(child, inside);
        }
    }
}

// Answers in what the elements in this one lie.
UI::ElementRef<> UILoader::MakeElement(const XMLRow& element, UI::ElementRef<> parent)
{
    ReadOtherFile(element);
    UITemplate look = ReadLook(element, LayoutKind::Element);
    if (!look.ParentName.empty())
    {
        UI::IGUIElement* named = UI::GUIManager::Instance().FindElement(look.ParentName);
        parent = named ? *named : UI::GUIManager::Instance();
        if (!named)
        {
            Report(element, "no element", look.ParentName);
        }
    }
    if (!parent || !HasWidget(look.Type))
    {
        return parent;
    }
    UI::IGUIElement* widget = MakeWidget(look, *parent);
    if (!widget)
    {
        Report(element, "wrong parent for the type", UI::GUIElementTypeNames[size_t(look.Type)]);
        return parent;
    }
    widget->SetName(element.GetName());
    UI::ElementRef made(*widget);
    if (look.Type == UI::GUIElementType::Window)
    {
        widget->NotifyLoaded();
    }
    return HoldsChildren(look.Type) ? made : parent;
}

void UILoader::ReadTemplate(const XMLRow& element)
{
    ReadOtherFile(element);
    Templates.insert_or_assign(std::string(element.GetName()), ReadLook(element, LayoutKind::Template));
}

UITemplate UILoader::ReadLook(const XMLRow& element, LayoutKind kind)
{
    UITemplate look;
    for (auto [name, value] : element.GetAttributes())
    {
        if (name == "Template")
        {
            look = GetTemplate(value, &element); // whatever stood before it is gone
            if (kind == LayoutKind::Element)
            {
                look.ParentName.clear(); // it is for what scripts make from the template
            }
        }
        else if (!ReadAttribute(kind, name, value, look))
        {
            Report(element, name, value);
        }
    }
    return look;
}

// Fonts and colours come with scripts, and widgets of several windows with layouts. Their widgets are at the top.
void UILoader::ReadOtherFile(const XMLRow& element)
{
    bool isScript = element.GetName() == "Script", isLayout = element.GetName() == "XML";
    std::string file;
    if ((isScript || isLayout) && element.Read("File", file))
    {
        isScript ? LuaSystem::Instance().LoadScript(ClientConfig::Instance().GetContentPath(file)) : Load(file);
    }
}

void UILoader::Report(const XMLRow& element, std::string_view problem, std::string_view value) const
{
    LogSys("%s: %s: %.*s \"%.*s\"", Loading.back().c_str(), element.GetPath().c_str(), int(problem.size()),
           problem.data(), int(value.size()), value.data());
}
