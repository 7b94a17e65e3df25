/*
 * Times the breaking of mixed text into lines against merely adding up the advances of its
 * characters. Both sides work on equal texts, since the numbers that pick the words start from 1
 * in each.
 */
#include "benchmarks/Compare.h"
#include "gui/text/TextLayout.h"
#include "tests/gui/text/FontFolder.h"

namespace
{
constexpr int32_t LineWidth = 300; // of the chat

// 100 texts of 1,000 characters, Latin and Chinese.
class Texts
{
public:
    Texts()
    {
        constexpr std::u16string_view words[] = {u"the ",   u"wolves ", u"blacksmith, ",    u"needs ",
                                                 u"狼群在", u"帮忙",    u"草地上走来走去，"};
        for (uint32_t i = 0, random = 1; i < 100; ++i)
        {
            std::u16string& text = All.emplace_back();
            while (text.size() < 1000)
            {
                // Wraps around at 32 bits on purpose. The low bits of such a sequence repeat soon,
                // so the high ones pick the word: the first number is 1103527590, its upper half
                // is 16838, and 16838 % 7 = 3 picks "needs ".
                random = random * 1103515245 + 12345;
                text += words[(random >> 16) % std::size(words)];
            }
            // Cuts the last word where needed, so that all texts are equally long.
            text.resize(1000);
        }
    }

    const FontFolder Folder;
    // Comes from Folder, which therefore has to be declared first.
    const UI::GUIFont& Font = Folder.MakeFont(10);
    std::vector<std::u16string> All;
};

void Break(benchmark::State& state)
{
    Texts texts;
    UI::TextLayout layout;
    for (auto _ : state)
    {
        for (const std::u16string& text : texts.All)
        {
            UI::LayOutText(text, {}, texts.Font, LineWidth, layout);
            benchmark::DoNotOptimize(layout.Runs.data());
        }
    }
    // For one text, fewer than 20 lines would mean more than 50 characters to a line.
    if (layout.LineWidths.size() < 20)
    {
        state.SkipWithError("the lines are too long");
    }
}

void AddUp(benchmark::State& state)
{
    Texts texts;
    for (auto _ : state)
    {
        for (const std::u16string& text : texts.All)
        {
            int32_t width = 0;
            for (char16_t unit : text)
            {
                // A unit is a whole character here, as none of the words needs surrogate pairs.
                width += texts.Font.GetAdvance(unit);
            }
            benchmark::DoNotOptimize(width);
        }
    }
}

const bool Added = Compare("lines", Break, AddUp);
}
