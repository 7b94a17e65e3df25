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

std::optional<std::vector<UI::ElementRef<>>> UILoader::Load(std::string_view name)
{
    const std::string file = ClientConfig::Instance().GetLocalizationPath() + std::string(name);
    const bool isExpected = !Layouts.contains(name) || Files::Find(file);
    auto made = isExpected ? LoadFile(file) : std::nullopt;
    return made ? std::move(made) : LoadBuiltIn(name);
}

std::optional<std::vector<UI::ElementRef<>>> UILoader::LoadBuiltIn(std::string_view name)
{
    const std::string_view* text = FindMapValue(Layouts, name);
    XMLBase layout;
    return text && layout.Parse(std::string(*text), std::string(name)) ? std::optional(Make(layout, name))
                                                                       : std::nullopt;
}

std::optional<std::vector<UI::ElementRef<>>> UILoader::LoadFile(const std::string& file)
{
    std::filesystem::path place = Files::Find(file).value_or(file);
    if (std::ranges::find(Loading, place) != Loading.end())
    {
        LogSys("%s includes itself", file.c_str());
        return std::nullopt;
    }
    XMLBase layout;
    layout.Load(file); // what stands before a damage is there
    return layout.GetRoots().empty() ? std::nullopt : std::optional(Make(layout, std::move(place)));
}

std::vector<UI::ElementRef<>> UILoader::Make(const XMLBase& layout, std::filesystem::path place)
{
    const std::vector<XMLRow> roots = layout.GetRoots();
    const bool isTemplate = roots[0].GetName() == "UITemplate";
    PrintLine("Load %s %s", isTemplate ? "UITemplate" : "UI", place.c_str());
    Loading.push_back(std::move(place));
    for (const XMLRow& element : isTemplate ? roots[0].GetRows() : roots)
    {
        isTemplate ? ReadTemplate(element) : ReadElement(element, UI::GUIManager::Instance());
    }
    Loading.pop_back();
    return Loading.empty() ? std::exchange(Windows, {}) : std::vector<UI::ElementRef<>>();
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
    if (&widget->GetWindow() == widget)
    {
        Windows.push_back(made);
    }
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
    if (isScript && element.Read("File", file))
    {
        LuaSystem::Instance().LoadScript(file);
    }
    if (isLayout && element.Read("File", file))
    {
        LoadFile(file);
    }
}

void UILoader::Report(const XMLRow& element, std::string_view problem, std::string_view value) const
{
    LogSys("%s: %s: %.*s \"%.*s\"", Loading.back().c_str(), element.GetPath().c_str(), int(problem.size()),
           problem.data(), int(value.size()), value.data());
}
