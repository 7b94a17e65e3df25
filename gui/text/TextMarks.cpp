/*
 * Cuts a text into runs of one look each, at line feeds, colour codes, links, segment marks and
 * pictures. ReadMarks puts a copy of the text into the layout, empties the lists it fills and
 * sends a MarkReader over the copy once, from front to back. The reader holds the look of the next
 * run in Run and the first unit not yet used in Begin. A mark closes the run before it with Cut
 * and only then changes Run. All offsets count in the layout's copy.
 */
#include "gui/text/TextMarks.h"

#include "gui/text/ColorMarkup.h"

#include <algorithm>

namespace UI
{
namespace
{
constexpr size_t MostUnits = 4096;
constexpr size_t Block = 16; // units that the processor compares at once

bool CanBeginMark(char16_t unit)
{
    return (unit == u'\n') | (unit == u'|') | (unit == u'{') | (unit == u'&');
}

bool HasMark(const char16_t* block)
{
    // No early exit here and no || in CanBeginMark, so that a block can be compared without
    // branches.
    uint16_t marks = 0;
    for (size_t i = 0; i < Block; ++i)
    {
        marks |= CanBeginMark(block[i]) ? 0xFFFF : 0;
    }
    return marks != 0;
}

class MarkReader
{
public:
    MarkReader(const TextRules& rules, TextLayout& layout, std::vector<TextRun>& runs)
        : Rules(rules), Layout(layout), Text(layout.Text), Runs(runs)
    {
    }

    void Read()
    {
        size_t at = 0;
        BeginSegment(0);
        while ((at = FindMark(at)) < Text.size())
        {
            ReadMark(at);
            at = std::max(at + 1, Begin); // behind the mark, if there was one
        }
        EndLine(Text.size());
    }

private:
    size_t FindMark(size_t at) const
    {
        // A picture may begin at any unit, so with FindPicture nothing is skipped here.
        if (!Rules.FindPicture)
        {
            while (at + Block <= Text.size() && !HasMark(Text.data() + at))
            {
                at += Block;
            }
            while (at < Text.size() && !CanBeginMark(Text[at]))
            {
                ++at;
            }
        }
        return at;
    }

    void ReadMark(size_t at)
    {
        char16_t unit = Text[at];
        if (unit == u'\n')
        {
            EndLine(at);
        }
        else if (unit == u'|' && Text.substr(at + 1).starts_with(u'c'))
        {
            std::u16string_view code = Text.substr(at, ResetColorCode.size());
            // The run before the code is closed first, or it would take on the new colour.
            Cut(at, at + code.size());
            Run.Color = ParseFirstColor(code);
        }
        else if (unit == u'{' && Rules.Links)
        {
            ReadLink(at);
        }
        else if (unit == u'&' && Rules.Segments)
        {
            Cut(at, at + 1);
            BeginSegment(at + 1);
        }
        else if (Rules.FindPicture)
        {
            ReadPicture(at);
        }
    }

    // Each search ends at the next brace, so that a thousand open ones take no longer than other texts.
    void ReadLink(size_t open)
    {
        // In "{Sword|42}" at 0 the bar is at 6 and the brace at 9: the words are 1 to 6, the data
        // 7 to 9, and reading goes on at 10.
        size_t bar = Text.find_first_of(u"{|}", open + 1);
        if (bar == Text.npos || Text[bar] != u'|')
        {
            return;
        }
        size_t close = Text.find_first_of(u"{}", bar + 1);
        if (close != Text.npos && Text[close] == u'}')
        {
            Cut(open, open + 1);
            AddLink(bar, bar + 1, close, close + 1);
        }
    }

    void BeginSegment(size_t begin)
    {
        if (Rules.Segments && begin <= Text.size())
        {
            Run.Segment = int32_t(Layout.Segments.size());
            // "a&b" gives the segments 0 to 1 and 2 to 3; an "&" at the very end opens an empty
            // one.
            const size_t end = std::min(Text.find_first_of(u"&\n", begin), Text.size());
            Layout.Segments.push_back({uint32_t(begin), uint32_t(end)});
        }
    }

    void ReadPicture(size_t at)
    {
        TextPicture picture = Rules.FindPicture(Text.substr(at));
        if (picture.Length != 0)
        {
            Cut(at, at);
            Run.Picture = int32_t(Layout.Pictures.size());
            Layout.Pictures.push_back(picture);
            // A length that goes beyond the text is cut to what is left of it.
            size_t end = std::min(picture.Length, Text.size() - at) + at;
            Cut(end, end);
            Run.Picture = -1;
        }
    }

    void AddLink(size_t wordsEnd, size_t dataBegin, size_t dataEnd, size_t next)
    {
        if (Rules.LinksLead)
        {
            Run.Link = int32_t(Layout.Links.size());
            Layout.Links.push_back({uint32_t(dataBegin), uint32_t(dataEnd)});
        }
        // Read goes on behind the whole link, so line feeds in its words are handled here; the
        // words on both sides keep the same link.
        for (size_t feed; (feed = Text.substr(0, wordsEnd).find(u'\n', Begin)) != Text.npos;)
        {
            EndLine(feed);
        }
        Cut(wordsEnd, next);
        Run.Link = -1;
    }

    void EndLine(size_t end)
    {
        // A line that has no run yet gets an empty one, as between two line feeds, because each
        // line must have at least one.
        if (Begin == end && (Runs.empty() || Runs.back().Line != Run.Line))
        {
            Run.Begin = Run.End = uint32_t(end);
            Runs.push_back(Run);
        }
        Cut(end, end + 1);
        ++Run.Line;
        BeginSegment(end + 1);
    }

    // Ends what is open, and goes on at the next place.
    void Cut(size_t end, size_t next)
    {
        if (Begin < end)
        {
            Run.Begin = uint32_t(Begin);
            Run.End = uint32_t(end);
            Runs.push_back(Run);
        }
        Begin = next;
    }

    const TextRules& Rules;
    TextLayout& Layout;
    std::u16string_view Text;
    std::vector<TextRun>& Runs;
    TextRun Run; // how the next one looks
    size_t Begin = 0;
};
}

void ReadMarks(std::u16string_view text, const TextRules& rules, TextLayout& layout, std::vector<TextRun>& runs)
{
    // Must be set before the reader is made, which keeps a view of this string.
    layout.Text = text.substr(0, MostUnits);
    layout.Links.clear();
    layout.Segments.clear();
    layout.Pictures.clear();
    runs.clear();
    MarkReader(rules, layout, runs).Read();
}
}
