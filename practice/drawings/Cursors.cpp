/*
 * Reads from an SVG drawing where the cursors lie on a sheet, cuts each frame out and writes one
 * file for each group. The pixel that points and the time come from the group, so all its frames
 * share them.
 */
#include "practice/drawings/Cursors.h"

#include "Lib_Base/Inc/XMLBase.h"
#include "practice/folder/Content.h"
#include "practice/formats/CursorFile.h"

#include <stdexcept>

namespace
{
PracticeImage CutOut(const PracticeImage& sheet, const XMLRow& frame)
{
    uint32_t left = 0, top = 0, width = 0, height = 0;
    frame.Read("x", left);
    frame.Read("y", top);
    frame.Read("width", width);
    frame.Read("height", height);
    PracticeImage picture(width, height);
    for (uint32_t i = 0; i < picture.Pixels.size(); ++i)
    {
        // With a sheet 64 wide and a frame 32 wide at x 32, y 0, pixel 33 is row 1, column 1 and
        // comes from 64 + 32 + 1 = 97. An index past the sheet's end throws.
        picture.Pixels[i] = sheet.Pixels.at(size_t(top + i / width) * sheet.Width + left + i % width);
    }
    return picture;
}
}

void WriteCursors(const PracticeImage& sheet, const std::string& drawing, const std::filesystem::path& folder)
{
    XMLBase file;
    if (!file.Load(drawing))
    {
        throw std::runtime_error("no drawing " + drawing);
    }
    for (const XMLRow& cursor : file.GetRows("g"))
    {
        std::string name;
        std::array<uint32_t, 2> hot{};
        uint32_t milliseconds = 0;
        cursor.Read("id", name);
        cursor.Read("data-hot", hot);
        cursor.Read("data-milliseconds", milliseconds);
        std::vector<std::string> pictures;
        for (const XMLRow& frame : cursor.GetRows("svg"))
        {
            pictures.push_back(MakeCursorFile(CutOut(sheet, frame), hot));
        }
        // Without a time only the first frame is written, and a group without frames throws at
        // at(0).
        const bool moves = milliseconds != 0;
        WriteContent(folder / (name + (moves ? ".ani" : ".cur")),
                     moves ? MakeAnimatedCursorFile(pictures, milliseconds) : pictures.at(0));
    }
}
