/*
 * Stacks texts and widgets from top to bottom in a scrolling area. Bottom is where the next row
 * starts, and LastWidget is the place of the widget that another may still stand beside; an empty
 * rectangle means that a new row begins. Content holds what was added, so that Clear() can close
 * it and start again at the top.
 */
#include "UILogic/window/TextColumn.h"

#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "UILogic/tooltip/CoinText.h"

#include <cmath>

namespace
{
constexpr float Rim = 8, Top = 6;
constexpr float Gap = 2; // between widgets of a row
}

void TextColumn::Clear()
{
    // The list is emptied before the first element closes, so it never holds closed ones.
    for (const UI::ElementRef<>& element : std::exchange(Content, {}))
    {
        element->Close();
    }
    Bottom = Top;
    LastWidget = {};
}

// Beside the scroll bar, whether it is there or not: what appears later would not fit.
float TextColumn::GetRight() const
{
    return Area->GetLocalRect().GetWidth() - Area->GetScrollBar().GetLocalRect().GetWidth() - Rim;
}

UI::GUIRichText& TextColumn::AddText(std::u16string_view text, std::string_view look, float indent)
{
    const UITemplate& style = UILoader::Instance().GetTemplate(look);
    // The text starts with no height, grows with its content once SetAuto() is on, and only then
    // tells the new Bottom.
    UI::GUIRichText& widget = UI::GUIManager::Instance().AddRichText(
        UI::GUIRect::FromEdges(Rim + indent, Bottom, GetRight(), Bottom), Area.Get());
    widget.Init("", style.Font, style.FontColor);
    widget.SetTextFormat(UI::TextWrap);
    UI::TextRules rules = widget.GetRules();
    rules.LinksLead = LinksLead;
    rules.FindPicture = FindCoin;
    widget.SetRules(rules);
    widget.SetAuto(true);
    widget.SetText(text);
    Content.emplace_back(widget);
    Bottom = widget.GetLocalRect().Bottom;
    // The next widget must not join a row above this text.
    LastWidget = {};
    return widget;
}

UI::ElementRef<> TextColumn::AddWidget(std::string_view look, float indent)
{
    UITemplate style = UILoader::Instance().GetTemplate(look);
    const float width = style.Rectangle.GetWidth(), height = style.Rectangle.GetHeight();
    // With the right edge at 300 and the last widget ending at 250, one of 40 ends at 292 and
    // stays in the row; one of 60 would end at 312 and starts a new one.
    const bool fits = LastWidget.GetWidth() > 0 && LastWidget.Right + Gap + width <= GetRight();
    style.Rectangle = style.Rectangle.MovedTo(fits ? UI::GUIPoint{LastWidget.Right + Gap, LastWidget.Top}
                                                   : UI::GUIPoint{Rim + indent, Bottom});
    const UI::ElementRef<> widget = MakeWidget(style, *Area, UI::GUIElementType::Button);
    LastWidget = style.Rectangle;
    // The tallest widget of a row decides where the next row starts.
    Bottom = std::max(Bottom, LastWidget.Top + height);
    Content.emplace_back(widget);
    return widget;
}

void TextColumn::AddSeparator()
{
    // Reset before and after, so that the line has a row to itself.
    LastWidget = {};
    const UI::ElementRef<> line = AddWidget("T_Suspend_Separatorline");
    const float room = GetRight() - Rim - line->GetLocalRect().GetWidth();
    // Centred between the rims, on a whole pixel: a room of 91 moves the line by 45.
    line->SetPosition({Rim + std::floor(room / 2), line->GetPosition().Y});
    LastWidget = {};
}
