/*
 * Turns the text of one XML attribute into a field of a UITemplate. ReadAttribute looks the name
 * up in a sorted table, whose entry holds a reader and the kinds of element it counts in. Most
 * readers are instances of Into, which lets the type of the field choose the Parse overload; the
 * others handle attributes that touch several fields or need a lookup of their own. Fields are
 * often written even when the answer is false, so a caller must not take false to mean that
 * nothing has changed.
 */
#include "gui/layout/LayoutAttributes.h"

#include "core/config/ClientConfig.h"
#include "gui/script/ScriptLook.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"

#include <algorithm>

using namespace UI;

namespace
{
// The value comes from ToInt and the verdict from the stricter ParseNumber, so the field is
// written even for text that is no number. Being checked as 64 bits, a number too large for the
// field still counts as one.
bool Parse(std::string_view text, int32_t& value)
{
    value = ToInt(text);
    return ParseNumber<int64_t>(text).has_value();
}

bool Parse(std::string_view text, uint32_t& value)
{
    int32_t number = 0;
    bool isNumber = Parse(text, number);
    // A negative number becomes 0 instead of a huge unsigned one, and still counts as valid: "-5"
    // gives 0 and true.
    value = uint32_t(std::max(number, 0));
    return isNumber;
}

bool Parse(std::string_view text, bool& value)
{
    // Only a 1 switches on; "0" and "2" both mean off. No text is refused.
    value = ToInt(text) == 1;
    return true;
}

bool Parse(std::string_view text, float& value)
{
    value = ToFloat(text);
    return ParseNumber<float>(text).has_value();
}

// The next of some whole numbers between commas.
bool Take(std::string_view& text, float& value)
{
    constexpr int32_t farthest = 1 << 20; // single pixels still count there
    // For "10,20" the piece is "10" and three characters go, which leaves "20". The last piece has
    // no comma, so the length is capped there and the text ends up empty. A number that is missing
    // is then read from an empty piece.
    std::string_view piece = text.substr(0, text.find(','));
    text.remove_prefix(std::min(piece.size() + 1, text.size()));
    int32_t number = 0;
    bool isNumber = Parse(piece, number);
    value = float(std::clamp(number, -farthest, farthest));
    return isNumber;
}

bool Parse(std::string_view text, GUIPoint& value)
{
    // The single & has no short cut, so one bad number does not keep the other from being read.
    return Take(text, value.X) & Take(text, value.Y);
}

bool Parse(std::string_view text, GUIRect& value)
{
    return Take(text, value.Left) & Take(text, value.Top) & Take(text, value.Right) & Take(text, value.Bottom);
}

bool Parse(std::string_view text, std::string& value)
{
    value = text;
    return true;
}

bool Parse(std::string_view text, std::u16string& value)
{
    // Layouts write line breaks and tabs as a backslash and a letter; here they become the real
    // characters.
    value = ReplaceAll(ReplaceAll(Utf8ToWide(text), u"\\n", u"\n"), u"\\t", u"\t");
    return true;
}

bool Parse(std::string_view text, GUIElementType& value)
{
    auto name = std::ranges::find(GUIElementTypeNames, text);
    bool isKnown = name != std::end(GUIElementTypeNames);
    // The place of a name in the list is the value of the enum, so the two must keep the same
    // order. An unknown name gives Null.
    value = isKnown ? GUIElementType(name - std::begin(GUIElementTypeNames)) : GUIElementType::Null;
    return isKnown;
}

bool Parse(std::string_view text, ColorRecord& value)
{
    auto color = FindScriptColor(text);
    // An unknown colour puts the default in place of what the field held, whereas an unknown SText
    // leaves the old text.
    value = color.value_or(ColorRecord());
    return color.has_value();
}

bool Parse(std::string_view text, const GUIFont*& value)
{
    value = FindScriptFont(text);
    return value;
}

using Reader = bool (*)(std::string_view text, UITemplate& look);

// Into a field, or a field of a field.
template <auto... Fields>
bool Into(std::string_view text, UITemplate& look)
{
    // Unfolds to one member access after another: Into with Scale and X reads into look.Scale.X.
    return Parse(text, (look.*....*Fields));
}

// The one file that is another for each language.
bool ReadLocalTexture(std::string_view text, UITemplate& look)
{
    // An empty name stays empty; with the path in front it would look like a file.
    look.Texture = text.empty() ? "" : ClientConfig::Instance().GetLocalizationPath() + std::string(text);
    return true;
}

template <ScriptEvent Event>
bool Handler(std::string_view text, UITemplate& look)
{
    // A later handler replaces the earlier one for the same event, so there is at most one for
    // each. Empty text just removes it, which lets a layout switch off a handler that the
    // description already had.
    std::erase_if(look.Handlers, [](const auto& handler) { return handler.first == Event; });
    if (!text.empty())
    {
        look.Handlers.emplace_back(Event, text);
    }
    return true;
}

bool ReadCanHovered(std::string_view text, UITemplate& look)
{
    // Two fields, because MakeWidget.cpp asks the one for texts and the other for windows.
    look.CanHovered = look.WindowCanHovered = ToInt(text) == 1;
    return true;
}

bool ReadHorizontal(std::string_view, UITemplate& look)
{
    look.Horizontal = true; // whatever it says
    return true;
}

bool ReadScriptText(std::string_view text, UITemplate& look)
{
    auto found = FindScriptText(text);
    look.Text = found.value_or(look.Text);
    return found.has_value();
}

// One row of the table. Kinds is a set of LayoutKind bits, and a row that names none counts in
// both: 1 | 2 is 3.
struct Attribute
{
    std::string_view Name;
    Reader Read;
    uint8_t Kinds = uint8_t(LayoutKind::Element) | uint8_t(LayoutKind::Template);
};

constexpr uint8_t ElementOnly = uint8_t(LayoutKind::Element), TemplateOnly = uint8_t(LayoutKind::Template);

// By name.
constexpr Attribute Attributes[] = {
    {"Auto", Into<&UITemplate::AutoSize>},
    {"BtnPos", Into<&UITemplate::BtnPos>},
    {"BtnRect", Into<&UITemplate::BtnRect>},
    {"BtnTopPos", Into<&UITemplate::TopPos>},
    {"BtnTopRect", Into<&UITemplate::TopRect>},
    {"BtnTopTexture", Into<&UITemplate::TopTexture>},
    {"CanHovered", ReadCanHovered},
    {"CloseID", Into<&UITemplate::CloseId>, ElementOnly},
    {"Ctrl", Into<&UITemplate::Ctrl>},
    {"Effect", Into<&UITemplate::Effect>, ElementOnly},
    {"Enable", Into<&UITemplate::Enable>},
    {"Font", Into<&UITemplate::Font>},
    {"FontColor", Into<&UITemplate::FontColor>},
    {"Height", Into<&UITemplate::Height>},
    {"Horizontal", ReadHorizontal},
    {"HotKey", Into<&UITemplate::HotKey>},
    {"ID", Into<&UITemplate::Id>, ElementOnly},
    {"ImageColor", Into<&UITemplate::ImageColor>},
    {"Index", Into<&UITemplate::Index>},
    {"ItemOffset", Into<&UITemplate::ItemOffset>},
    {"LastTime", Into<&UITemplate::LastTime>, TemplateOnly},
    {"Layer", Into<&UITemplate::Layer>},
    {"LocalTexture", ReadLocalTexture},
    {"MaskPos", Into<&UITemplate::MaskPos>},
    {"MaskTexture", Into<&UITemplate::MaskTexture>},
    {"MaxText", Into<&UITemplate::MaxText>},
    {"Modal", Into<&UITemplate::Modal>},
    {"MoveRect", Into<&UITemplate::MoveRect>},
    {"Number", Into<&UITemplate::Number>},
    {"OnChange", Handler<ScriptEvent::Change>},
    {"OnChecked", Handler<ScriptEvent::Checked>},
    {"OnClick", Handler<ScriptEvent::Click>},
    {"OnClose", Handler<ScriptEvent::Close>},
    {"OnEnter", Handler<ScriptEvent::Enter>},
    {"OnEvent", Into<&UITemplate::OnEvent>},
    {"OnHotKey", Handler<ScriptEvent::HotKey>},
    {"OnHovered", Handler<ScriptEvent::Hovered>},
    {"OnLeft", Handler<ScriptEvent::Left>},
    {"OnLoad", Handler<ScriptEvent::Load>},
    {"OnOpen", Handler<ScriptEvent::Open>},
    {"OnRClick", Handler<ScriptEvent::RightClick>},
    {"OnScaleX", Into<&UITemplate::Scale, &GUIPoint::X>},
    {"OnScaleY", Into<&UITemplate::Scale, &GUIPoint::Y>},
    {"OnSelected", Handler<ScriptEvent::Selected>},
    {"OnSound", Handler<ScriptEvent::Sound>},
    {"OnTabChange", Handler<ScriptEvent::TabChange>},
    {"OnTextHovered", Handler<ScriptEvent::TextHovered>},
    {"OnTextLeft", Handler<ScriptEvent::TextLeft>},
    {"OnTextSelect", Handler<ScriptEvent::TextSelect>},
    {"OnUpdate", Handler<ScriptEvent::Update>},
    {"OutLine", Into<&UITemplate::OutLine>},
    {"Parent", Into<&UITemplate::ParentName>},
    {"Password", Into<&UITemplate::Password>},
    {"Phyle", Into<&UITemplate::Phyle>},
    {"Rectangle", Into<&UITemplate::Rectangle>},
    {"ResponseMouse", Into<&UITemplate::ResponseMouse>},
    {"Right", Into<&UITemplate::Right>},
    {"RotCenter", Into<&UITemplate::RotCenter>, ElementOnly},
    {"Rotation", Into<&UITemplate::Rotation>, ElementOnly},
    {"SText", ReadScriptText},
    {"ScrollPos", Into<&UITemplate::ScrollPos>},
    {"ScrollRect", Into<&UITemplate::ScrollRect>},
    {"ScrollTexture", Into<&UITemplate::ScrollTexture>},
    {"Text", Into<&UITemplate::Text>},
    {"TextFormat", Into<&UITemplate::TextFormat>},
    {"TextOffset", Into<&UITemplate::TextOffset>},
    {"TextWeight", Into<&UITemplate::TextWeight>},
    {"Texture", Into<&UITemplate::Texture>},
    {"TexturePos", Into<&UITemplate::TexturePos>},
    {"TextureRect", Into<&UITemplate::TextureRect>},
    {"Type", Into<&UITemplate::Type>},
    {"UseEsc", Into<&UITemplate::UseEsc>},
    {"UserID", Into<&UITemplate::UserId>, ElementOnly},
    {"VertexBase", Into<&UITemplate::VertexBase>},
    {"Visible", Into<&UITemplate::Visible>},
    {"WinBody", Into<&UITemplate::Frame, &GUIFrame::Body>, TemplateOnly},
    {"WinBottom", Into<&UITemplate::Frame, &GUIFrame::Bottom>, TemplateOnly},
    {"WinBottomLeft", Into<&UITemplate::Frame, &GUIFrame::BottomLeft>, TemplateOnly},
    {"WinBottomRight", Into<&UITemplate::Frame, &GUIFrame::BottomRight>, TemplateOnly},
    {"WinLeft", Into<&UITemplate::Frame, &GUIFrame::Left>, TemplateOnly},
    {"WinPixel", Into<&UITemplate::Frame, &GUIFrame::Border>, TemplateOnly},
    {"WinRect", Into<&UITemplate::Frame, &GUIFrame::Corner>, TemplateOnly},
    {"WinRight", Into<&UITemplate::Frame, &GUIFrame::Right>, TemplateOnly},
    {"WinTop", Into<&UITemplate::Frame, &GUIFrame::Top>, TemplateOnly},
    {"WinTopLeft", Into<&UITemplate::Frame, &GUIFrame::TopLeft>, TemplateOnly},
    {"WinTopRight", Into<&UITemplate::Frame, &GUIFrame::TopRight>, TemplateOnly},
};
// The binary search in ReadAttribute needs this order. Capitals come before small letters, so
// "SText" stands before "ScrollPos"; a row added in the wrong place stops the build.
static_assert(std::ranges::is_sorted(Attributes, {}, &Attribute::Name));
}

bool ReadAttribute(LayoutKind kind, std::string_view name, std::string_view value, UITemplate& look)
{
    // The search gives the first name that is not smaller, which need not be the one asked for:
    // "Btn" would land on "BtnPos". Hence the comparison that follows.
    auto attribute = std::ranges::lower_bound(Attributes, name, {}, &Attribute::Name);
    bool counts =
        attribute != std::end(Attributes) && attribute->Name == name && (attribute->Kinds & uint8_t(kind)) != 0;
    // Unknown names and those of the other kind pass as fine: "ID" in a template is ignored, not
    // reported.
    return !counts || attribute->Read(value, look);
}
