#pragma once

#include "gui/text/GUIFont.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace UI
{
// How a text stands in its rectangle; bits of the layouts' TextFormat.
enum TextFormat : uint32_t
{
    TextCentre = 0x01,
    TextRight = 0x02,
    TextMiddle = 0x04,
    TextBottom = 0x08,
    TextWrap = 0x10,     // lines end at the rectangle's width and at line feeds
    TextCutAtEdge = 0x20 // without TextWrap: nothing is drawn behind the right edge
};

// Which marks a text may hold. Colour codes always count.
struct TextRules
{
    bool Links = false;     // {words|data}
    bool Segments = false;  // &name&
    bool Emotions = false;  // #123
    int32_t Indent = 0;     // of all lines but the first
    uint32_t MostLines = 0; // what does not fit ends in "…"; 0 for no limit
};

// Letters of one line and one look that follow each other.
struct TextRun
{
    uint32_t Line;
    int32_t Left, Width;
    uint32_t Begin, End;              // in TextLayout::Words
    std::optional<ColorRecord> Color; // nothing: that of the widget
    int32_t Link = -1;                // in TextLayout::Links
    int32_t Picture = -1;             // the number of an emotion, in place of words
};

// A text in lines, ready to be drawn.
struct TextLayout
{
    std::u16string Words; // without marks
    std::vector<TextRun> Runs;
    std::vector<int32_t> LineWidths;   // one for each line; an empty text has one line
    std::vector<std::u16string> Links; // their data
};

// Breaks a text into lines of that width; 0 for no limit. A line ends after a blank or at any character from U+0081 on,
// and what is wider than a line is cut. The text is read up to 4,096 units. The layout's memory is used again.
void LayOutText(std::u16string_view text, const TextRules& rules, const GUIFont& font, int32_t width,
                TextLayout& layout);

// The words alone, as the rules read them.
std::u16string GetPlainText(std::u16string_view text, const TextRules& rules = {});

// Of the longest line.
int32_t GetTextWidth(std::u16string_view text, const GUIFont& font);
int32_t GetTextHeight(std::u16string_view text, const GUIFont& font, int32_t width);

// Draws what has been laid out, for the rectangle's width when the format wraps.
void DrawLayout(GUICanvas& canvas, const TextLayout& layout, const GUIFont& font, const GUIRect& place, uint32_t format,
                const TextLook& look, const GUIRect& clip);
// The same for a text that nobody keeps laid out.
void DrawText(GUICanvas& canvas, std::u16string_view text, const GUIFont& font, const GUIRect& place, uint32_t format,
              const TextLook& look, const GUIRect& clip);
}
