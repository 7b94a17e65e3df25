#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIListBox.h"

#include <deque>
#include <string>

// A line as a list shows it.
struct ChatRow
{
    // Its first link is the name, if there is one: MarkName() writes it.
    std::u16string Text;
    ColorRecord Color;
    std::u16string Name{}; // whose menu that opens
    int32_t Line = 0;      // of ChatLogic, whose links it has
    int32_t Indent = 0;    // of what does not fit on its first line
};

// A name that can be clicked in a row.
std::u16string MarkName(std::u16string_view name);

// Lines of the chat below each other, the newest at the bottom. When more come than anybody could read, a frame shows a
// few, and only the latest wait. Who has scrolled up to read is left there.
class ChatList
{
public:
    static constexpr size_t MostRows = 61;

    ChatList() = default;
    ChatList(UI::ElementRef<UI::GUIListBox> list, std::string_view font);

    void Add(ChatRow row);
    void Clear();
    // In each frame.
    void Update();
    void ShowNewest();

    // For the window that the list lies in. True for a click on a name or a link of its rows.
    bool OnEvent(const UI::GUIEvent& event) const;

private:
    struct Entry
    {
        ChatRow Row;
        UI::ElementRef<> Item;
    };
    UI::ElementRef<> AddItem(const ChatRow& row) const;
    UI::ElementRef<UI::GUIListItem> FindRead() const;

    UI::ElementRef<UI::GUIListBox> List;
    std::string Font; // a template
    std::deque<Entry> Rows;
    std::deque<ChatRow> New; // that are not shown yet
};
