/*
 * Measures a second of crowded chat, a thousand lines spread over sixty frames, against only
 * breaking the same texts into lines. Talk makes its records beforehand, then brings them in
 * portions and updates ChatLogic after each portion. Hear checks at the end that the last line has
 * reached the list. BreakIntoLines also plays one second first, because it takes the width for its
 * layout from a row that is really shown.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PracticeMeadow.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/chat/ChatLogic.h"
#include "practice/server/social/Chat.h"
#include "UILogic/chat/ChatList.h"
#include "UILogic/chat/ChatPictures.h"

namespace
{
constexpr uint32_t LineCount = 1000, FramesPerSecond = 60;

std::u16string MakeName(uint32_t number)
{
    return Format(u"Player %u", number % 40);
}

std::u16string MakeText(uint32_t number)
{
    constexpr std::u16string_view ends[] = {u"who comes along to the wolves behind the wall? #001",
                                            u"I sell {[Sword]|c25ffffff|cffffffff} and {[Bow]|c25ffffff|cffffffff}",
                                            u"草地上的狼群很多，谁来帮忙？ #003", u"thanks"};
    // The number in front tells the texts apart, and its remainder chooses the ending: 5 gets the
    // second one, 1000 the first.
    return Format(u"%u ", number) + std::u16string(ends[number % std::size(ends)]);
}

std::vector<std::byte> MakeRecord(uint32_t number)
{
    return WriteRecord(ChatMessage{
        {.Id = int32_t(number), .Channel = ChatChannel::Local, .Text = MakeText(number), .Speaker = MakeName(number)}});
}

// Everybody near the player talks at once.
class Talk : public PracticeMeadow
{
public:
    Talk()
    {
        for (uint32_t number = 1; number <= LineCount; ++number)
        {
            Records.push_back(MakeRecord(number));
        }
    }

    void HearForASecond()
    {
        // The line number carries on from frame to frame, while the inner loop brings only those
        // that are due.
        for (uint32_t line = 0, frame = 1; frame <= FramesPerSecond; ++frame)
        {
            // Multiplying before dividing loses no lines: frame 1 stops at 16, frame 2 at 33,
            // frame 3 at 50 and frame 60 at 1000.
            for (; line < LineCount * frame / FramesPerSecond; ++line)
            {
                Bring(Records[line]);
            }
            ChatLogic::Instance().Update();
            UI::WidgetPools::Instance().RenewClosed(); // as after each drawing
        }
    }

    // The text of the newest row.
    static const UI::IGUIElement& GetNewest()
    {
        constexpr int32_t history = 881051;
        const auto& list = static_cast<UI::GUIListBox&>(*UI::GUIManager::Instance().FindElementByID(history));
        // The list must have at least one row, since the last index is the count less one.
        return *list.GetListItem(list.GetListCount() - 1)->GetChild(0);
    }

private:
    std::vector<std::vector<std::byte>> Records;
};

void Hear(benchmark::State& state)
{
    Talk talk;
    for (auto _ : state)
    {
        talk.HearForASecond();
    }
    for (uint32_t frame = 0; frame < FramesPerSecond; ++frame) // the last lines wait for some frames
    {
        ChatLogic::Instance().Update();
    }
    if (Talk::GetNewest().GetText().find(MakeText(LineCount)) == std::u16string::npos)
    {
        state.SkipWithError("the last line is missing");
    }
}

// The same texts alone.
void BreakIntoLines(benchmark::State& state)
{
    Talk talk;
    talk.HearForASecond();
    const auto width = int32_t(Talk::GetNewest().GetLocalRect().GetWidth());
    const UI::GUIFont& font = *UILoader::Instance().GetTemplate("T_ChatHistoryFont").Font;
    const UI::TextRules rules{.Links = true, .FindPicture = FindChatPicture};
    std::vector<std::u16string> texts;
    for (uint32_t number = 1; number <= LineCount; ++number)
    {
        // Name, colon and text are joined here, before the loop, so that only the layout is
        // measured.
        texts.push_back(MarkName(MakeName(number)) + u": " + MakeText(number));
    }
    // One layout serves all texts, and each call gets it with what the call before has left in it.
    UI::TextLayout layout;
    for (auto _ : state)
    {
        for (const std::u16string& text : texts)
        {
            UI::LayOutText(text, rules, font, width, layout);
            benchmark::DoNotOptimize(layout.Runs.data());
        }
    }
}

const bool Added = Compare("chat", Hear, BreakIntoLines);
}
