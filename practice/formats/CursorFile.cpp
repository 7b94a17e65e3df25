/*
 * Builds cursor files in memory. A single cursor is a fixed head followed by one uncompressed
 * bitmap, whose size goes into the head once it is known. An animated cursor takes such finished
 * files as they are and nests them in tagged parts, each made by WritePart from bytes already
 * complete.
 */
#include "practice/formats/CursorFile.h"

#include "practice/formats/FileWriter.h"

#include <glm/common.hpp>

namespace
{
uint8_t ToByte(float channel)
{
    return uint8_t(glm::round(channel * 255));
}

// Alpha says what is seen. The mask that ends each picture leaves out nothing.
void WriteBitmap(PracticeFileWriter& file, const PracticeImage& picture)
{
    // These fields take 16 bytes, and the 24 zeros after them fill up the 40 given here.
    file.Write(uint32_t(40));
    file.Write(picture.Width);
    // Twice the height, since the rows of the mask count as well as those of the colours.
    file.Write(2 * picture.Height);
    file.Write(uint16_t(1));
    file.Write(uint16_t(32)); // bits
    file.WriteZeros(24);
    for (uint32_t i = 0; i < picture.Pixels.size(); ++i)
    {
        // Bitmaps store the bottom row first, so i = 0 reads the first pixel of the last row.
        const glm::vec4& pixel = picture.At(i % picture.Width, picture.Height - 1 - i / picture.Width);
        for (float channel : {pixel.b, pixel.g, pixel.r, pixel.a})
        {
            file.Write(ToByte(channel));
        }
    }
    // The mask has one bit per pixel, and its rows are padded to 32 bits: a width of 33 takes 8
    // bytes a row.
    file.WriteZeros((picture.Width + 31) / 32 * 4 * picture.Height);
}

void WritePart(PracticeFileWriter& file, const char* name, std::span<const std::byte> content)
{
    file.WriteBytes(std::as_bytes(std::span(name, 4)));
    file.Write(uint32_t(content.size()));
    file.WriteBytes(content);
    // Parts begin at even places. The filling zero is not counted in the size above.
    file.WriteZeros(content.size() % 2);
}
}

std::string MakeCursorFile(const PracticeImage& picture, const std::array<uint32_t, 2>& hot)
{
    constexpr uint32_t headSize = 22;
    PracticeFileWriter file(2);
    file.Write(uint16_t(2)); // a cursor
    file.Write(uint16_t(1)); // in one size
    // A side of 256 becomes 0 in a byte, which is how the format writes it.
    file.Write(uint8_t(picture.Width));
    file.Write(uint8_t(picture.Height));
    file.WriteZeros(2);
    file.Write(uint16_t(hot[0]));
    file.Write(uint16_t(hot[1]));
    file.WriteZeros(4); // size
    file.Write(headSize);
    WriteBitmap(file, picture);
    file.Overwrite(14, uint32_t(file.GetSize() - headSize));
    return file.Finish();
}

std::string MakeAnimatedCursorFile(std::span<const std::string> pictures, uint32_t milliseconds)
{
    constexpr uint32_t ticksPerSecond = 60;
    PracticeFileWriter head(0), list(0), file(0);
    // Durations are in sixtieths of a second, rounded down: 100 ms give 6, and less than 17 ms
    // give 0.
    for (uint32_t field : {36u, uint32_t(pictures.size()), uint32_t(pictures.size()), 0u, 0u, 0u, 0u,
                           milliseconds * ticksPerSecond / 1000, 1u})
    {
        head.Write(field);
    }
    list.WriteBytes(std::as_bytes(std::span("fram", 4)));
    for (const std::string& picture : pictures)
    {
        WritePart(list, "icon", std::as_bytes(std::span(picture)));
    }
    file.WriteBytes(std::as_bytes(std::span("ACON", 4)));
    WritePart(file, "anih", head.GetData());
    WritePart(file, "LIST", list.GetData());
    PracticeFileWriter whole(0);
    WritePart(whole, "RIFF", file.GetData());
    return whole.Finish();
}
