/*
 * Turns a tooltip page into plain text that a test can compare with one string. The free Write
 * goes through the page's rows in order, lets RowWriter make the text of each by its type, and
 * ends each with a line break. Texts pass through RowWriter::Write, which keeps red as a "!" and
 * drops the other colour codes.
 */
#pragma once

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"
#include "UILogic/tooltip/TooltipPage.h"

// A row each, with "!" before what the player lacks. Other colours are left out.
struct RowWriter
{
    std::string operator()(const TooltipTitle& row) const { return "[" + Write(row.Text) + "]"; }
    std::string operator()(const TooltipLine& row) const
    {
        return Write(row.Left) + (row.Right.empty() ? "" : " | " + Write(row.Right));
    }
    std::string operator()(const TooltipSeparator&) const { return "-"; }
    std::string operator()(const TooltipStars& row) const { return Format("%d stars", row.Count); }
    std::string operator()(const TooltipPrice& row) const
    {
        return Format("%u", row.Amount) + (row.IsBound ? " bound" : "") +
               (row.Label.empty() ? "" : " " + Write(row.Label));
    }
    std::string operator()(const TooltipInlay& row) const
    {
        return Format("(%d %d) ", row.Hole, row.Gem) + Write(row.Text);
    }
    std::string operator()(const TooltipIcon& row) const
    {
        std::string texts;
        for (const std::u16string& text : row.Texts)
        {
            texts += (texts.empty() ? "" : "; ") + Write(text);
        }
        return "icon: " + texts;
    }

    static std::string Write(std::u16string text)
    {
        constexpr std::u16string_view red = u"|cffff0000";
        text = ReplaceAll(text, red, u"!");
        // Red must have been replaced before this loop, which cuts out whichever codes are left,
        // ten characters each: "|cff00ff00Level 5" becomes "Level 5", while "|cffff0000Level 5" is
        // "!Level 5" by now.
        for (size_t code; (code = text.find(u"|c")) != text.npos;)
        {
            text.erase(code, red.size());
        }
        return WideToUtf8(text);
    }
};

inline std::string Write(const TooltipPage& page)
{
    std::string rows;
    for (const TooltipRow& row : page.Rows)
    {
        rows += std::visit(RowWriter(), row) + "\n";
    }
    return rows;
}
