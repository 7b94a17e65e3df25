/*
 * Shows a tooltip page as a window with its rows stacked from top to bottom. The constructor hands
 * each row to the Add for its type, which places widgets below Bottom and then moves Bottom to
 * where they end, so each row depends on those before it. AddText and AddPicture return the place
 * that a widget really took, and the rows go on from there. The window gets its size last, when
 * the widest row and the final Bottom are known.
 */
#include "UILogic/tooltip/MultiSuspendUI.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/tooltip/CoinText.h"
#include "UILogic/tooltip/ShowIcon.h"

#include <algorithm>

using UI::GUIPoint;
using UI::GUIRect;

namespace
{
constexpr int32_t TopLayer = 3;
// This leaves 228 for a row, the widest that a text gets before it wraps.
constexpr float Left = 15, Right = 243; // of the rows
constexpr float Spacing = 4, Rim = 6;   // above most rows, and below the last
constexpr float WordSpacing = 6;        // between what stands side by side

const UITemplate& GetLook(std::string_view name)
{
    return UILoader::Instance().GetTemplate(name);
}

UI::GUIFrame GetFrame()
{
    auto place = [](const char* piece) { return GetLook(std::string("T_Suspend_") + piece).TexturePos; };
    return {.Texture = &UI::GUIRenderManager::Instance().LoadTexture(GetLook("T_Suspend_Body").Texture),
            .Corner = 7,
            .Border = 7,
            .TopLeft = place("TopLeft"),
            .Top = place("Top"),
            .TopRight = place("TopRight"),
            .Left = place("Left"),
            .Body = place("Body"),
            .Right = place("Right"),
            .BottomLeft = place("BottomLeft"),
            .Bottom = place("Bottom"),
            .BottomRight = place("BottomRight")};
}

const UI::GUIFont* GetFont()
{
    return GetLook("T_Hovering").Font;
}

float GetTextWidth(std::u16string_view text)
{
    const UI::GUIFont* font = GetFont();
    // Without a font each text counts as 0 wide.
    return font ? float(UI::GetTextWidth(text, *font)) : 0;
}

// A text alone needs no more room than it takes.
float GetWidth(const TooltipRow& row)
{
    const auto* line = std::get_if<TooltipLine>(&row);
    // Centred and right-aligned texts are laid out up to Right before the window has its width, so
    // only a lone left text may make it narrower. A longer one wraps, hence the limit.
    return line && line->Right.empty() ? std::min(GetTextWidth(line->Left), Right - Left) : Right - Left;
}
}

MultiSuspendUI::MultiSuspendUI(const TooltipPage& page)
    : Window(UI::GUIManager::Instance().AddWindow({}, false, TopLayer))
{
    Window->SetCanHover(false);
    Window->InitFrame(GetFrame(), nullptr, {});
    float width = 0;
    for (const TooltipRow& row : page.Rows)
    {
        width = std::max(width, GetWidth(row));
        // The type of the row picks the overload, so a new type of row needs an Add of its own.
        std::visit([&](const auto& each) { Add(each); }, row);
    }
    // The left margin is repeated on the right: a full row of 228 gives 258, which is 15 beyond
    // Right.
    Window->SetRect(GUIRect::FromEdges(0, 0, width + 2 * Left, Bottom + Rim));
}

void MultiSuspendUI::Add(const TooltipTitle& row)
{
    Bottom = AddText(row.Text, {Left, Bottom + Spacing}, UI::TextCentre).Bottom;
}

void MultiSuspendUI::Add(const TooltipIcon& row)
{
    constexpr float size = 64, distance = 10;
    const float top = Bottom + Spacing;
    UI::GUIText& icon =
        UI::GUIManager::Instance().AddText(GUIRect::FromEdges(Left, top, Left + size, top + size), Window.Get());
    ShowIcon(icon, row.Texture, row.Source);
    float bottom = top;
    for (const std::u16string& text : row.Texts)
    {
        // The texts stand under each other beside the picture, from 89 to Right.
        bottom = AddText(text, {Left + size + distance, bottom}).Bottom;
    }
    // Few texts end above the lower edge of the picture and many below it; the next row has to
    // clear both.
    Bottom = std::max(bottom, top + size) + Spacing;
}

// Where both have no room on one line, the right one follows on the next.
void MultiSuspendUI::Add(const TooltipLine& row)
{
    const float top = Bottom + Spacing;
    // Widths of 120 and 100 need 226 with the space between and fit into 228; 120 and 110 need 236
    // and take two lines.
    const bool fits = GetTextWidth(row.Left) + WordSpacing + GetTextWidth(row.Right) <= Right - Left;
    // Without a left part no widget is made and no height is used, so the right part begins at the
    // top either way.
    Bottom = row.Left.empty() ? top : AddText(row.Left, {Left, top}).Bottom;
    if (!row.Right.empty())
    {
        Bottom = std::max(Bottom, AddText(row.Right, {Left, fits ? top : Bottom}, UI::TextRight).Bottom);
    }
}

void MultiSuspendUI::Add(const TooltipSeparator&)
{
    // Takes no spacing above it, unlike a line or a title.
    Bottom = AddPicture("T_Suspend_Separatorline", {Left, Bottom}).Bottom;
}

void MultiSuspendUI::Add(const TooltipPrice& row)
{
    // A row without a label gets the general word for the price.
    const std::u16string& label = row.Label.empty() ? GetMessageText("SspndPrice") : row.Label;
    Bottom =
        AddText(label + u' ' + GetMoneyText(row.Amount, row.IsBound, LastCoin::ThatCounts), {Left, Bottom + Spacing})
            .Bottom;
}

void MultiSuspendUI::Add(const TooltipInlay& row)
{
    // The place of the hole steers the rest of the row: the gem is centred in it and the text
    // begins to its right.
    const GUIRect hole = AddPicture(Format("T_Suspend_InlayGrid_%d", row.Hole), {Left, Bottom + Spacing});
    if (row.Gem != 0)
    {
        const std::string gem = Format("T_Suspend_InlayStone_%d", row.Gem);
        const GUIRect& size = GetLook(gem).Rectangle;
        // In a hole 40 wide, a gem of 30 begins 5 from the left. The size comes from the template
        // because the gem has no widget yet.
        AddPicture(gem, hole.GetPosition() + GUIPoint{(hole.GetWidth() - size.GetWidth()) / 2,
                                                      (hole.GetHeight() - size.GetHeight()) / 2});
    }
    // A long text may wrap below the hole, and a short one ends above its lower edge.
    Bottom = std::max(hole.Bottom, AddText(row.Text, {hole.Right + WordSpacing, hole.Top}).Bottom);
}

// Each count has its own kind of star.
void MultiSuspendUI::Add(const TooltipStars& row)
{
    constexpr int32_t most = 15, inRow = 10;
    GUIPoint corner{Left, Bottom};
    for (int32_t i = 0; i < std::min(row.Count, most); ++i)
    {
        // The count is part of the look's name, so seven stars are seven times the picture for 7.
        const GUIRect star = AddPicture(Format("T_Suspend_Star_%d", row.Count), corner);
        // After the tenth star the next begins at the left under it: 12 stars make a row of ten
        // and one of two.
        corner = (i + 1) % inRow == 0 ? GUIPoint{Left, star.Bottom} : GUIPoint{star.Right, star.Top};
        Bottom = star.Bottom;
    }
}

GUIRect MultiSuspendUI::AddText(std::u16string_view text, GUIPoint corner, uint32_t format)
{
    // Starts without height. The callers need the height of the finished text, so the place is
    // read only after font, format, rules and text are set.
    UI::GUIText& words =
        UI::GUIManager::Instance().AddText(GUIRect::FromEdges(corner.X, corner.Y, Right, corner.Y), Window.Get());
    words.SetFont(GetFont());
    words.SetTextFormat(format | UI::TextWrap);
    // Without this rule the coin characters from GetMoneyText would have no picture.
    words.SetRules({.FindPicture = FindCoin});
    words.SetAuto(true);
    words.SetText(text);
    return words.GetLocalRect();
}

GUIRect MultiSuspendUI::AddPicture(std::string_view look, GUIPoint corner)
{
    UI::IGUIElement* picture = MakeWidget(GetLook(look), *Window);
    if (!picture)
    {
        // An empty place at the corner lets the row go on as if the picture had no size.
        return GUIRect().MovedTo(corner);
    }
    picture->SetPosition(corner);
    picture->SetCanHover(false);
    return picture->GetLocalRect();
}
