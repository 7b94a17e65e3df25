#include "UILogic/layouts/BuiltInLayouts.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "UILogic/window/MessageBoxUI.h"

#include <initializer_list>
#include <utility>

using UI::GUIElementType, UI::GUIRect;

namespace
{
struct LayoutFile
{
    std::string_view Name, Content;
};

constexpr LayoutFile Files[] = {
#include <BuiltInLayouts.inc> // CMake writes it
};

const UITemplate& Get(std::string_view name)
{
    return UILoader::Instance().GetTemplate(name);
}

// In the font and the colour of the message box.
UITemplate MakeText(GUIElementType type = GUIElementType::Text, uint32_t format = 0)
{
    const UITemplate& words = Get("T_Warning");
    UITemplate look;
    look.Type = type;
    look.Font = MessageBoxUI::GetFont();
    look.FontColor = words.FontColor;
    look.TextFormat = format;
    look.OutLine = Get("T_SimpleWindow").Texture.empty(); // over the world
    return look;
}

// The frame of the message box with a title in its upper edge.
UITemplate MakeWindow()
{
    const UITemplate& frame = Get("T_SimpleWindow");
    UITemplate look = MakeText(GUIElementType::Window, UI::TextCentre);
    look.Texture = frame.Texture;
    look.Frame = frame.Frame;
    look.TextOffset = GUIRect::FromEdges(0, 9, 0, 0);
    look.BtnPos = {-1, -1}; // nowhere in the picture
    return look;
}

// A button of the message box, stretched.
UITemplate MakeButton(GUIElementType type = GUIElementType::Button)
{
    UITemplate look = MakeText(type, UI::TextCentre | UI::TextMiddle);
    look.Texture = Get("T_SimpleWindow").Texture;
    look.VertexBase = true;
    look.TextureRect = Get("MessageBoxWinOKBtn").GetSource();
    return look;
}

// What else has to stand out is a shade of the colour of the texts, since they can be read on whatever frame there is.
// Each is a row of a picture, and the states of a widget follow each other.
constexpr const char* ShadesName = "BuiltIn_Shades";
constexpr uint8_t Shades[] = {
    150,              // the thumb of a scroll bar
    45,  70,  90, 25, // a cell
    60,  240, 25,     // a check box
    0,   40,  60, 0,  // a row
    25,               // the ground of others
};
constexpr float Cell = 1, Check = 5, CheckedBox = 6, Row = 8, Ground = 12;

void MakeShades()
{
    std::vector<uint32_t> texels;
    for (const uint8_t alpha : Shades)
    {
        texels.push_back(uint32_t(alpha) << 24 | 0xFFFFFF);
    }
    UI::GUIRenderManager::Instance().CreateTexture(ShadesName, 1, std::move(texels));
}

UITemplate MakeShade(GUIElementType type, float shade, uint32_t format = 0)
{
    UITemplate look = MakeText(type, format);
    look.WindowCanHovered = false; // one that only lies behind others
    look.Texture = ShadesName;
    look.VertexBase = true;
    look.TextureRect = GUIRect::FromEdges(0, shade, 1, shade + 1);
    look.ImageColor = look.FontColor;
    return look;
}

// For names, numbers and all that has a colour of its own, which is made for a dark ground.
UITemplate MakeBoard()
{
    UITemplate look = MakeShade(GUIElementType::Window, CheckedBox);
    look.ImageColor = {0, 0, 0, 0.75f};
    return look;
}

// On a board, a picture, or the dark of the prologue.
UITemplate MakeLight(UITemplate look, uint32_t weight = 0)
{
    look.FontColor = look.ImageColor = {};
    look.TextWeight = weight;
    return look;
}

UITemplate MakeCheck()
{
    UITemplate look = MakeShade(GUIElementType::CheckBox, Check, UI::TextMiddle);
    look.TextOffset = GUIRect::FromEdges(24, 0, 240, 0); // beside it
    return look;
}

UITemplate MakeEdit(uint32_t format)
{
    UITemplate look = MakeShade(GUIElementType::EditBox, Cell, format);
    look.TextOffset = GUIRect::FromEdges(4, 0, -4, 0);
    look.Number = look.Right = (format & UI::TextRight) != 0;
    look.MaxText = look.Number ? 3 : 32;
    look.ResponseMouse = look.Ctrl = true;
    return look;
}

// For lists, areas and trees.
UITemplate MakeScroll()
{
    constexpr float outside = 10'000; // there, the first and the last row go on
    UITemplate look;
    look.Type = GUIElementType::Container;
    look.ScrollTexture = ShadesName;
    look.ScrollPos = {0, outside};
    look.BtnPos = {0, -outside};
    look.BtnRect = GUIRect::FromEdges(0, 0, 14, 36);
    return look;
}

UITemplate MakeRow(GUIElementType type)
{
    UITemplate look = MakeShade(type, Row, UI::TextMiddle);
    look.Rectangle = GUIRect::FromEdges(0, 0, 136, 20);
    look.TextOffset = GUIRect::FromEdges(6, 0, 0, 0);
    return MakeLight(look);
}
}

void AddBuiltInLayouts()
{
    constexpr uint32_t rim = 2;
    const UITemplate centred = MakeText(GUIElementType::Text, UI::TextCentre);
    MakeShades();
    UILoader& loader = UILoader::Instance();
    for (const auto& [name, look] : std::initializer_list<std::pair<const char*, UITemplate>>{
             {"BuiltIn_Window", MakeWindow()},
             {"BuiltIn_Board", MakeBoard()},
             {"BuiltIn_Sheet", MakeShade(GUIElementType::Window, Ground)},
             {"BuiltIn_Line", MakeText()},
             {"BuiltIn_Label", MakeText()}, // on the window
             {"BuiltIn_Heading", MakeText()},
             {"BuiltIn_Text", MakeLight(MakeText())}, // on a board
             {"BuiltIn_Note", MakeLight(MakeText())},
             {"BuiltIn_Button", MakeButton()},
             {"BuiltIn_MainButton", MakeButton()}, // for what the window is there
             {"BuiltIn_SmallButton", MakeButton()},
             {"BuiltIn_Tab", MakeButton(GUIElementType::Tab)},
             {"BuiltIn_Cell", MakeShade(GUIElementType::Button, Cell)},
             {"BuiltIn_Check", MakeCheck()},
             {"BuiltIn_Edit", MakeEdit(UI::TextMiddle)},
             {"BuiltIn_Number", MakeEdit(UI::TextMiddle | UI::TextRight)},
             {"BuiltIn_Scroll", MakeScroll()},
             {"BuiltIn_Node", MakeRow(GUIElementType::TreeNode)},
             {"BuiltIn_Entry", MakeRow(GUIElementType::Button)},
             {"BuiltIn_PlaceName", MakeLight(MakeText(), rim)},
             {"BuiltIn_ProloguePicture", MakeText()},
             {"BuiltIn_PrologueWords", MakeLight(centred, rim)},
             {"BuiltIn_PrologueKey", MakeLight(centred, rim)},
         })
    {
        loader.AddTemplate(name, look);
    }
    for (const LayoutFile& file : Files)
    {
        loader.AddLayout("UI/XML/" + std::string(file.Name), file.Content);
    }
}
