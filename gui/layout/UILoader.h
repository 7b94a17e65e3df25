#pragma once

#include "gui/layout/InterfacePackages.h"
#include "gui/layout/LayoutAttributes.h"
#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/Singleton.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Reads layout files, which say what widgets there are and how they look, and template files, whose root is
// "UITemplate". Logic thread only.
class UILoader : public Singleton<UILoader>
{
public:
    // Makes every widget of a file that the game knows by its name, as in "UI/XML/Bag.xml" below the localisation, and
    // answers with the windows among them: those at the top of the tree, and those of modal screens. Nothing when the
    // file has no element; what is wrong in it gets a line in the log, with its place, and the rest is there.
    std::optional<std::vector<UI::ElementRef<>>> Load(std::string_view name);

    // Of the game itself: Load takes it for content that has no such file, or one without an element. The text stays.
    void AddLayout(std::string name, std::string_view text) { Layouts[std::move(name)] = text; }
    // The same in any case; nothing when there is none.
    std::optional<std::vector<UI::ElementRef<>>> LoadBuiltIn(std::string_view name);
    // For content that has none of that name.
    void AddTemplate(std::string name, const UITemplate& look) { Templates.try_emplace(std::move(name), look); }

    // Fonts, colours and templates, which all layouts name. The first thing of the interface, after its scripts.
    void LoadBase();
    // As they were then.
    const std::map<std::string, InterfacePackageInfo>& GetPackages() const { return Packages; }

    // Null when there is none.
    const UITemplate* FindTemplate(std::string_view name) const;
    // For windows, which cannot do without: a missing one gives a line in the log, once, and looks like nothing.
    // The line names the place of the element that asks for it.
    const UITemplate& GetTemplate(std::string_view name, const XMLRow* element = nullptr);

private:
    std::optional<std::vector<UI::ElementRef<>>> LoadFile(const std::string& file);
    std::vector<UI::ElementRef<>> Make(const XMLBase& layout, std::filesystem::path place);
    void ReadElement(const XMLRow& element, UI::ElementRef<> parent);
    UI::ElementRef<> MakeElement(const XMLRow& element, UI::ElementRef<> parent);
    void ReadTemplate(const XMLRow& element);
    UITemplate ReadLook(const XMLRow& element, LayoutKind kind);
    void ReadOtherFile(const XMLRow& element);
    void Report(const XMLRow& element, std::string_view problem, std::string_view value) const;

    std::map<std::string, UITemplate, std::less<>> Templates;
    std::map<std::string, std::string_view, std::less<>> Layouts;
    std::map<std::string, InterfacePackageInfo> Packages;
    std::vector<std::filesystem::path> Loading; // each has named the next one
    std::vector<UI::ElementRef<>> Windows;      // made by these
};
