/*
 * Builds tooltip pages from rows and reads back the texts of the window they open, to check which
 * words appear and where lines break. ReadTopWindow turns the widgets into one string, which the
 * test compares with the expected text for each set of rows.
 */
#include "gui/widget/GUIText.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/tooltip/CoinText.h"
#include "UILogic/tooltip/MultiSuspendUI.h"

namespace
{
// The texts of the topmost window, in the order in which they are read.
std::u16string ReadTopWindow()
{
    std::u16string words;
    float top = 0;
    // The last child of the manager is the topmost window, here the page just made.
    for (UI::IGUIElement* child : UI::GUIManager::Instance().GetChildren().back()->GetChildren())
    {
        if (child->IsTextEmpty())
        {
            continue;
        }
        // A text that starts lower than the one before begins a new line; one at the same height
        // is joined with a space.
        bool isLower = child->GetLocalRect().Top > top;
        words += (words.empty() ? u"" : isLower ? u"\n" : u" ") + child->GetText();
        top = child->GetLocalRect().Top;
    }
    // Coins are single characters within the text, and they are dropped so that the amounts alone
    // remain.
    std::erase_if(words, [](char16_t unit) { return FindCoin({&unit, 1}).Length > 0; });
    return words;
}
}

TEST_F(InterfaceGame, APageOfATooltipCanBeRead)
{
    const std::u16string sentence = u"A sentence that takes most of a line";
    // 120'007 is read as 12, 0 and 7: a zero in the middle stays, while those at the end go, as
    // 120'000 shows. Two long sentences do not fit side by side, so the second moves down. Numbers
    // out of range, such as 99 stars, must do no harm to the texts.
    const std::pair<std::vector<TooltipRow>, std::u16string> cases[] = {
        {{TooltipPrice{120'007}}, u"Sells for 12 0 7"},
        {{TooltipPrice{120'000}}, u"Sells for 12"},
        {{TooltipPrice{300, true, u"Costs"}}, u"Costs 3"},
        {{TooltipPrice{}}, u"Sells for 0"},
        {{TooltipLine{u"Durability", u"86/100"}, TooltipLine{u"Bound"}}, u"Durability 86/100\nBound"},
        {{TooltipLine{sentence, sentence}}, sentence + u"\n" + sentence},
        {{TooltipInlay{1, 0, u"Empty"}, TooltipInlay{99, 99, u"No such colour"}}, u"Empty\nNo such colour"},
        {{TooltipTitle{u"Sword"}, TooltipSeparator{}, TooltipStars{99}, TooltipIcon{"", {}, {u"Level 22", u"Bound"}}},
         u"Sword\nLevel 22\nBound"},
    };
    for (const auto& [rows, expected] : cases)
    {
        MultiSuspendUI page({rows});
        EXPECT_EQ(ReadTopWindow(), expected);
        EXPECT_EQ(Interface.HitTest({20, 10}), &Interface) << "it takes the pointer from what it explains";
    }
}
