#pragma once

#include "gui/text/GUIFont.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace UI
{
class GUITexture;

// How a text stands in its rectangle; bits of the layouts' TextFormat.
enum TextFormat : uint32_t
{
    TextCentre = 0x01, // each line for itself, as with TextRight
    TextRight = 0x02,
    TextMiddle = 0x04,
    TextBottom = 0x08,
    TextWrap = 0x10,     // lines end at the rectangle's width, too
    TextCutAtEdge = 0x20 // without TextWrap: no letter goes over the right edge, and "…" stands for the rest
};

// What is shown in place of some units of a text.
struct TextPicture
{
    size_t Length = 0;             // of those units; 0 for no picture
    GUITexture* Texture = nullptr; // null leaves the place empty
    GUIRect Source = {};           // in texels; the first frame of a moving one
    GUIPoint Scale{1, 1};

    uint32_t Frames = 1, FrameTime = 0; // milliseconds
    GUIPoint NextFrame = {};            // from one to the next, in texels

    GUIPoint GetSize() const { return {Source.GetWidth() * Scale.X, Source.GetHeight() * Scale.Y}; }
};

// Which marks a text may hold. Colour codes always count.
struct TextRules
{
    bool Links = false;    // {words|data}; words that begin with a bracket stay on one line
    bool LinksLead = true; // otherwise their words are like the others
    bool Segments = false; // every "&" ends a piece of its line, which can react to the pointer
    // At the beginning of that text.
    std::function<TextPicture(std::u16string_view rest)> FindPicture = nullptr;

    int32_t Indent = 0;     // of all lines but the first
    uint32_t MostLines = 0; // what does not fit ends in "…"; 0 for no limit
};

// Letters of one line and one look that follow each other, or a picture. Each line has at least one.
struct TextRun
{
    uint32_t Line = 0;
    int32_t Left = 0, Width = 0;
    uint32_t Begin = 0, End = 0;      // in TextLayout::Text
    std::optional<ColorRecord> Color; // nothing: that of the widget
    int32_t Link = -1;                // in TextLayout::Links
    int32_t Segment = -1;             // in TextLayout::Segments
    int32_t Picture = -1;             // in TextLayout::Pictures
};

// A text in lines, ready to be drawn.
struct TextLayout
{
    struct Part // of Text
    {
        uint32_t Begin, End;
    };

    std::u16string Text; // with its marks, as far as it was read; a cut one has "…" behind it
    std::vector<TextRun> Runs;
    std::vector<int32_t> LineWidths;  // without the blanks at which a line was broken; an empty text has one line
    std::vector<int32_t> LineBottoms; // one with a tall picture is higher than the others
    std::vector<Part> Links;          // their data
    std::vector<Part> Segments;
    std::vector<TextPicture> Pictures;

    std::u16string_view GetWords(const TextRun& run) const { return Get({run.Begin, run.End}); }
    std::u16string_view GetLinkData(int32_t link) const { return Get(Links[link]); }
    std::u16string_view GetSegment(int32_t segment) const { return Get(Segments[segment]); } // with its marks
    int32_t GetWidth() const;                                                                // of the longest line
    int32_t GetHeight() const { return LineBottoms.empty() ? 0 : LineBottoms.back(); }

private:
    std::u16string_view Get(Part part) const
    {
        return std::u16string_view(Text).substr(part.Begin, part.End - part.Begin);
    }
};

// Breaks a text into lines of that width; 0 for no limit. A line ends after a blank or at any character from U+0081 on,
// and what is wider than a line is cut. The text is read up to 4,096 units. The layout's memory is used again.
void LayOutText(std::u16string_view text, const TextRules& rules, const GUIFont& font, int32_t width,
                TextLayout& layout);

// The words alone, with their line feeds.
std::u16string GetPlainText(std::u16string_view text, const TextRules& rules = {});

// A name as the words of a link, which a brace in it would end.
std::u16string GetLinkWords(std::u16string_view name);

int32_t GetTextWidth(std::u16string_view text, const GUIFont& font); // of its longest line
int32_t GetTextHeight(std::u16string_view text, const GUIFont& font, int32_t width);

// Where a run of the layout stands when it is drawn at that place.
GUIRect GetRunRect(const TextLayout& layout, const TextRun& run, const GUIRect& place, uint32_t format);

// Draws what has been laid out, for the width of the place when the format wraps. Its moving pictures show the frame of
// this moment, all in step, and the canvas knows when that changes.
void DrawLayout(GUICanvas& canvas, const TextLayout& layout, const GUIFont& font, const GUIRect& place, uint32_t format,
                const TextLook& look, const GUIRect& clip);
// The same for a text that nobody keeps laid out.
void DrawText(GUICanvas& canvas, std::u16string_view text, const GUIFont& font, const GUIRect& place, uint32_t format,
              const TextLook& look, const GUIRect& clip);
}
