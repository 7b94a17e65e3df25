#include "gui/script/WidgetScripts.h"

#include "core/config/ClientConfig.h"
#include "core/script/LuaSystem.h"
#include "gui/input/UIWindowsMessage.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/script/ScriptLook.h"
#include "gui/script/WidgetValue.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIEdit.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUITabBar.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Window.h"

#include <algorithm>

using namespace UI;

namespace
{
using Element = IGUIElement*;
using MaybeElement = std::optional<Element>; // for getters that have an answer without one
using Handle = std::optional<ElementRef<>>;
using ElementKey = std::variant<int32_t, std::string>; // an id or index, or a name

MaybeElement GetThis()
{
    Element element = GUIManager::Instance().GetScriptElement();
    return element ? MaybeElement(element) : std::nullopt;
}

Handle ToHandle(Element element)
{
    return element ? Handle(*element) : std::nullopt;
}

// Says so when there is none.
Handle ToHandle(Element element, const char* function, const ElementKey& key)
{
    if (!element)
    {
        const int32_t* number = std::get_if<int32_t>(&key);
        PrintLine("%s(%s) faild.", function, (number ? std::to_string(*number) : std::get<std::string>(key)).c_str());
    }
    return ToHandle(element);
}

Handle GetChild(const IGUIElement& element, const ElementKey& key)
{
    const int32_t* index = std::get_if<int32_t>(&key);
    if (!index)
    {
        return ToHandle(element.FindChild(std::get<std::string>(key)), "GetChild", key);
    }
    const int32_t pieces = element.GetPieceCount();
    if (0 <= *index && *index < pieces)
    {
        return ElementRef<>(); // no widget: what is done to it does nothing
    }
    return ToHandle(*index < 0 ? nullptr : element.GetChild(*index - pieces), "GetChild", key);
}

// Alpha first.
std::tuple<uint8_t, uint8_t, uint8_t, uint8_t> ToBytes(const ColorRecord& color)
{
    uint32_t packed = color.Packed();
    return {uint8_t(packed >> 24), uint8_t(packed >> 16), uint8_t(packed >> 8), uint8_t(packed)};
}

ColorRecord WithAlpha(ColorRecord color, uint8_t alpha)
{
    color.Alpha = alpha / 255.0f;
    return color;
}

GUIPoint ToPoint(int32_t x, int32_t y)
{
    return {float(x), float(y)};
}

std::u16string ToText(int32_t number)
{
    return Utf8ToWide(std::to_string(number));
}

// As the player sees it: passwords are nothing for scripts.
std::u16string GetShownText(const IGUIElement& element)
{
    const auto* edit = dynamic_cast<const GUIEditBase*>(&element);
    const std::u16string& text = element.GetText();
    return edit && edit->IsPassword() ? std::u16string(text.size(), u'*') : text;
}

int32_t GetNumber(const IGUIElement& element)
{
    return ToInt(WideToUtf8(GetShownText(element)));
}

void BindTreeMethods(auto bind)
{
    bind("RegisterEvent", [](Element element, int32_t event, const std::optional<std::string>& source)
         { element->RegisterScriptEvent(ScriptEvent(event), source ? *source : element->GetDefaultHandler()); });
    bind("UpdateRenderBuffer", [](Element element) { element->UpdateRenderBuffer(); });
    bind("Top", [](Element element) { GUIManager::Instance().Top(*element); });

    bind("Instance", [](Element element) { return ToHandle(element); });
    bind("GetParent", [](Element element) { return ToHandle(element->GetParent(), "GetParent", ""); });
    bind("GetChild", [](Element element, const ElementKey& key) { return GetChild(*element, key); });
    bind("GetType", [](Element element) { return GUIElementTypeNames[size_t(element->GetType())]; });
    bind("ID", [](Element element) { return element->GetID(); });
    bind("Name", [](Element element) { return element->GetName(); });
}

void BindPlaceMethods(auto bind)
{
    bind("IsVisible", [](Element element) { return element->IsVisible(); });
    bind("Visible",
         [](Element element, bool visible)
         {
             if (element != &GUIManager::Instance()) // the game itself hides all of them, and shows them again
             {
                 element->SetVisible(visible);
             }
         });
    bind("BindEffect", [](Element element) { element->BindEffect(); });
    bind("UnbindEffect", [](Element element) { element->UnbindEffect(); });
    bind("IsEnable", [](Element element) { return element->IsEnable(); });
    bind("Enable", [](Element element, bool enable) { element->SetEnable(enable); });

    bind("SetPosition", [](Element element, int32_t x, int32_t y) { element->SetPosition(ToPoint(x, y)); });
    bind("GetPosition",
         [](MaybeElement element)
         {
             GUIPoint position = element ? (*element)->GetPosition() : GUIPoint();
             return std::tuple(position.X, position.Y);
         });
    bind("GetWidth", [](MaybeElement element) { return element ? (*element)->GetLocalRect().GetWidth() : 0; });
    bind("GetHeight", [](MaybeElement element) { return element ? (*element)->GetLocalRect().GetHeight() : 0; });
    bind("OnScale", [](Element element, float x, float y) { element->OnScale(x, y); });
    bind("Auto", [](Element element) { element->Auto(); });
}

void BindPictureMethods(auto bind)
{
    bind("SetTexture", [](Element element, const std::string& path) { element->SetTexture(path); });
    bind("SetTexturePos", [](Element element, int32_t x, int32_t y) { element->SetTexturePos(ToPoint(x, y)); });
    bind("SetImageColor", [](Element element, uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha)
         { element->SetImageColor(ColorRecord::FromBytes(red, green, blue, alpha)); });
    bind("GetImageColor",
         [](MaybeElement element) { return ToBytes(element ? (*element)->GetImageColor() : ColorRecord()); });
    bind("SetImageAlpha",
         [](Element element, uint8_t alpha) { element->SetImageColor(WithAlpha(element->GetImageColor(), alpha)); });
    bind("GetImageAlpha", [](MaybeElement element)
         { return std::get<0>(ToBytes(element ? (*element)->GetImageColor() : ColorRecord())); });
    bind("SetImageRotation", [](Element element, float angle) { element->SetImageRotation(angle); });
    bind("GetImageRotation", [](Element element) { return element->GetImageRotation(); });
    bind("SetImageRotCenter", [](Element element, int32_t x, int32_t y) { element->SetImageRotCenter(ToPoint(x, y)); });
}

void BindTextMethods(auto bind)
{
    bind("SetText", [](Element element, const std::u16string& text) { element->SetText(text); });
    bind("GetText", [](MaybeElement element) { return element ? GetShownText(**element) : u"nil"; });
    bind("SetNumber", [](Element element, int32_t number) { element->SetText(ToText(number)); });
    bind("Number", [](Element element) { return GetNumber(*element); });
    bind("GetTextWidth",
         [](MaybeElement element)
         {
             const GUIFont* font = element ? (*element)->GetFont() : nullptr;
             return font ? GetTextWidth(GetShownText(**element), *font) : 0;
         });
    bind("SetTextFormat", [](Element element, uint32_t format) { element->SetTextFormat(format); });
    bind("GetTextFormat", [](MaybeElement element) { return element ? int32_t((*element)->GetTextFormat()) : -1; });
    bind("SetFontColor", [](Element element, uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha)
         { element->SetFontColor(ColorRecord::FromBytes(red, green, blue, alpha)); });
    bind("GetFontColor",
         [](MaybeElement element) { return ToBytes(element ? (*element)->GetFontColor() : ColorRecord()); });
    bind("SetFontAlpha",
         [](Element element, uint8_t alpha) { element->SetFontColor(WithAlpha(element->GetFontColor(), alpha)); });
    bind("GetFontAlpha", [](MaybeElement element)
         { return std::get<0>(ToBytes(element ? (*element)->GetFontColor() : ColorRecord())); });
    bind("SetFontRotation", [](Element element, float angle) { element->SetFontRotation(angle); });
    bind("GetFontRotation", [](Element element) { return element->GetFontRotation(); });
    bind("SetFontRotCenter", [](Element element, int32_t x, int32_t y) { element->SetFontRotCenter(ToPoint(x, y)); });
}

// The same methods for "this" and for handles.
template <auto Receiver = nullptr>
void BindMethods(const std::string& table)
{
    auto bind = [&](const char* name, auto method)
    { LuaSystem::Instance().Bind<Receiver>(table + "." + name, method); };
    BindTreeMethods(bind);
    BindPlaceMethods(bind);
    BindPictureMethods(bind);
    BindTextMethods(bind);
}

// The latest input; every one of these handles is the same.
struct ScriptInput
{
    static constexpr char ScriptName[] = "SIGUIEvent";
};

void BindInput()
{
    auto bind = [](const char* name, auto method)
    { LuaSystem::Instance().Bind(std::string("SIGUIEvent.") + name, method); };
    static constexpr auto get = []() -> const GUIEvent& { return UIWindowsMessage::Instance().GetLastEvent(); };

    bind("GetType", [](ScriptInput) { return get().Type; });
    bind("MouseX", [](ScriptInput) { return get().MouseX; });
    bind("MouseY", [](ScriptInput) { return get().MouseY; });
    bind("MouseWheel", [](ScriptInput) { return get().WheelSteps; });
    bind("Char", [](ScriptInput) { return get().Character; });
    bind("Shift", [](ScriptInput) { return get().Shift; });
    bind("Ctrl", [](ScriptInput) { return get().Ctrl; });
    bind("Alt", [](ScriptInput) { return get().Alt; });
}

// What the template says, but for its type. The template may name another parent. Null without a template or parent.
Element MakeFromTemplate(const std::string& name, GUIElementType type, Element parent)
{
    const UITemplate* found = UILoader::Instance().FindTemplate(name);
    if (!found)
    {
        return nullptr;
    }
    UITemplate look = *found;
    look.Type = type;
    if (!look.ParentName.empty())
    {
        parent = GUIManager::Instance().FindElement(look.ParentName);
    }
    return parent ? MakeWidget(look, *parent) : nullptr;
}

// At the top without a parent.
Handle AddWidget(GUIElementType type, const std::string& name, const Handle& parent)
{
    return ToHandle(MakeFromTemplate(name, type, parent ? parent->Get() : &GUIManager::Instance()));
}

template <typename Function>
void BindApi(const char* name, Function function)
{
    LuaSystem::Instance().Bind(std::string("UIAPI.") + name, function);
}

// The help pop-up binds "Helper" itself.
void BindCommonApi()
{
    BindApi("GetElement",
            [](const ElementKey& key)
            {
                const GUIManager& manager = GUIManager::Instance();
                const int32_t* id = std::get_if<int32_t>(&key);
                Element found = id ? manager.FindElementByID(*id) : manager.FindElement(std::get<std::string>(key));
                return ToHandle(found, "GetElement", key);
            });
    BindApi("AddText", [](const std::string& name, const Handle& parent)
            { return AddWidget(GUIElementType::Text, name, parent); });
    BindApi("AddButton", [](const std::string& name, const Handle& parent)
            { return AddWidget(GUIElementType::Button, name, parent); });
    BindApi("Remove", [](Element element) { element->Detach(); });
    BindApi("Release",
            [](Element element)
            {
                if (element != &GUIManager::Instance())
                {
                    element->Close();
                }
            });

    BindApi("GetEvent", [] { return ScriptInput(); });
    BindApi("GetWindowWidth", [] { return ClientConfig::Instance().GetScreenWidth(); });
    BindApi("GetWindowHeight", [] { return ClientConfig::Instance().GetScreenHeight(); });
    BindApi("HyperLink", [](const std::string& address) { GameWindow::OpenAddress(address); });
    BindApi("Message", [](const std::string&) {}); // these two are called, but have no effect
    BindApi("RunScript", [](const std::string&) {});
}

// What only some widgets can do. For others nothing happens.
void BindKindsApi()
{
    BindApi("AddItem",
            [](const std::string& name, const Handle& list) -> std::variant<Handle, std::string>
            {
                Element item = MakeFromTemplate(name, GUIElementType::ListItem, list ? list->Get() : nullptr);
                return item ? std::variant<Handle, std::string>(ToHandle(item)) : "nil";
            });
    BindApi("RmoveItem", [](int32_t index, GUIListBox* list) { list->RemoveItem(index); });
    BindApi("ClearItem", [](GUIListBox* list) { list->ClearItem(); });
    BindApi("GetListCount", [](std::optional<GUIListBox*> list) { return list ? (*list)->GetListCount() : 0; });
    BindApi("GetListItem", [](int32_t index, GUIListBox* list) { return ToHandle(list->GetListItem(index)); });
    BindApi("ActiveList", [](int32_t index, GUIListBox* list) { list->ActiveList(index); });
    BindApi("GetActiveList", [](GUIListBox* list) { return list->GetActiveList(); });

    BindApi("ActiveTab", [](int32_t index, GUITabBar* tabs) { tabs->SelectTab(index); });
    BindApi("GetActiveTab", [](GUITabBar* tabs) { return tabs->GetCurrentTab(); });
    BindApi("SetChecked", [](bool checked, GUICheckBox* box) { box->SetChecked(checked); });
    BindApi("IsChecked", [](GUICheckBox* box) { return box->IsChecked(); });
    BindApi("SetScrollPos", [](float position, GUIScrollBar* bar) { bar->SetScrollPos(position); });
    BindApi("GetScrollPos", [](GUIScrollBar* bar) { return bar->GetScrollPos(); });

    BindApi("SetEdit", [](bool edits, GUIEditBase* edit) { edit->SetEdit(edits); });
    for (const char* name : {"SetEditNumIncrease", "SetEditNumDecrease"}) // the script has counted already
    {
        BindApi(name, [](int32_t number, GUIEdit* edit) { edit->SetText(ToText(std::max(number, 0))); });
    }
    BindApi("GetEditNum", [](GUIEdit* edit) { return std::max(GetNumber(*edit), 0); });

    BindApi("GetTextSelect", [](std::optional<GUIText*> text) { return text ? (*text)->GetHoverText() : u""; });
    BindApi("SetTextSelectKey",
            [](int32_t index, const std::u16string& key, GUIText* text)
            {
                TextSegment* segment = text->GetSegment(size_t(index));
                segment ? segment->Keys.push_back(key) : text->AddSegment({{key}, {}});
            });
    BindApi("SetTextSelectColor",
            [](int32_t index, const std::string& name, GUIText* text)
            {
                ColorRecord color = FindScriptColor(name).value_or(ColorRecord());
                TextSegment* segment = text->GetSegment(size_t(index));
                segment ? void(segment->Color = color) : text->AddSegment({{}, color});
            });
    BindApi("ClearTextSelectKey", [](GUIText* text) { text->ClearSegments(); });
}
}

void BindWidgetScripts()
{
    BindMethods("SIGUIElement");
    BindMethods<GetThis>("this");
    BindInput();
    BindCommonApi();
    BindKindsApi();
}
