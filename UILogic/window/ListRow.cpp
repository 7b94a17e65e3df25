/*
 * Builds list rows out of text widgets, one for each cell, as children of the row; GetCutTexts()
 * walks the same children to read the texts back.
 */
#include "UILogic/window/ListRow.h"

#include "gui/layout/UILoader.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "UILogic/window/MessageBoxUI.h"

UI::GUIListItem& AddRow(UI::GUIListBox& list, std::string_view font, std::initializer_list<RowCell> cells, int32_t id)
{
    UILoader& looks = UILoader::Instance();
    // Templates without T_Highlight light their rows with T_Hovering instead.
    const UITemplate& light = looks.GetTemplate(looks.FindTemplate("T_Highlight") ? "T_Highlight" : "T_Hovering");
    UI::GUIListItem& item = list.AddItem();
    item.Init("", light.Texture);
    item.SetMaskPos(light.TexturePos);
    item.SetID(id);
    for (const RowCell& cell : cells)
    {
        AddCell(item, font, cell);
    }
    return item;
}

void AddCell(UI::GUIListItem& row, std::string_view font, const RowCell& cell)
{
    const UITemplate& words = UILoader::Instance().GetTemplate(font);
    // A cell takes the whole height of the row, so only its left and right edges have to be given.
    auto place = UI::GUIRect::FromEdges(float(cell.Left), 0, float(cell.Right), row.GetLocalRect().GetHeight());
    UI::GUIText& text = UI::GUIManager::Instance().AddText(place, &row);
    // A template without a font falls back to that of the message box, and a cell without a colour
    // to the template's.
    text.Init("", words.Font ? words.Font : MessageBoxUI::GetFont(), cell.Color.value_or(words.FontColor));
    text.SetTextFormat(UI::TextMiddle | UI::TextCutAtEdge);
    text.SetTextWeight(words.TextWeight);
    text.SetText(cell.Text);
}

std::u16string GetCutTexts(const UI::IGUIElement& row)
{
    if (const auto* alone = dynamic_cast<const UI::GUIText*>(&row))
    {
        return alone->IsCut() ? alone->GetText() : u"";
    }
    std::u16string texts;
    bool isCut = false;
    for (UI::IGUIElement* child : row.GetChildren())
    {
        const auto* text = row.GetType() == UI::GUIElementType::ListItem ? UI::As<UI::GUIText>(child) : nullptr;
        if (text && !text->GetText().empty())
        {
            // Texts that fit are collected as well, because one cut cell makes the whole row be
            // told: "Ann" and a cut "Knight" give two lines, in the order of the children.
            texts += (texts.empty() ? u"" : u"\n") + text->GetText();
            isCut |= text->IsCut();
        }
    }
    return isCut ? texts : u"";
}
