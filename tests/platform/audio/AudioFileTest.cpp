/*
 * Checks that sound files of many sample formats are read as 16-bit stereo frames, and that
 * damaged or forged files do no more than yield fewer of them. The first test builds WAV files
 * piece by piece and compares each frame. The second cuts files short and alters numbers in their
 * heads, comparing the count of frames with that of the whole file. The last flips bytes of an OGG
 * file and mends its checksums, so that the pages are not dropped before they are decoded.
 */
#include "Lib_Base/Inc/ByteWriter.h"
#include "platform/audio/AudioFile.h"
#include "practice/formats/WavFile.h"
#include "tests/Damage.h"

#include <array>
#include <fstream>
#include <gtest/gtest.h>

namespace
{
std::unique_ptr<AudioFile> Open(std::span<const std::byte> content)
{
    return AudioFile::Open({content.begin(), content.end()});
}

// Reads all of it twice, as a loop does, and answers how many frames that were.
size_t ReadTwice(std::span<const std::byte> content)
{
    auto file = Open(content);
    size_t sum = 0;
    // A file that does not open counts as 0 frames. The step rewinds after each round, so the
    // second one starts at the beginning again.
    for (int round = 0; file && round < 2; ++round, file->Rewind())
    {
        std::array<AudioFrame, 5000> frames;
        // A full buffer means that more may follow, and a shorter one is the end: 12,000 frames
        // come as 5000, 5000 and 2000.
        for (size_t count = frames.size(); count == frames.size(); sum += count)
        {
            count = file->Read(frames);
        }
    }
    return sum;
}

// A tune of the practice world, up to the first page of music.
std::string ReadShortOgg()
{
    std::string content(9000, '\0');
    std::ifstream(BINARY_FOLDER "/art/Mod/BGM/login.ogg", std::ios::binary).read(content.data(), content.size());
    return content;
}

// A forger gives each page of an OGG file a checksum that holds.
void MendChecksums(std::string& ogg)
{
    for (size_t page = ogg.find("OggS"); page != ogg.npos && page + 27 < ogg.size(); page = ogg.find("OggS", page + 1))
    {
        // The head of a page has 27 bytes, and the last of them tells how many length bytes
        // follow. The sum of those is the size of the content.
        size_t parts = uint8_t(ogg[page + 26]), size = 27 + parts;
        for (size_t i = 0; i < parts && page + 27 + i < ogg.size(); ++i)
        {
            size += uint8_t(ogg[page + 27 + i]);
        }
        // The checksum covers its own four bytes as zeros, so the old one has to be cleared before
        // the sum is taken.
        std::memset(&ogg[page + 22], 0, 4);
        uint32_t sum = 0;
        for (char byte : ogg.substr(page, size))
        {
            sum ^= uint32_t(uint8_t(byte)) << 24;
            for (int bit = 0; bit < 8; ++bit)
            {
                // One step of the CRC, highest bit first: the polynomial is applied only if the
                // bit shifted out was 1.
                sum = sum << 1 ^ (sum >> 31) * 0x04C11DB7;
            }
        }
        std::memcpy(&ogg[page + 22], &sum, 4);
    }
}
}

TEST(AudioFile, ReadsSamplesOfEverySize)
{
    struct Case
    {
        const char* Name;
        uint16_t Kind, Channels, Bits, BlockSize;
        std::vector<uint16_t> More; // of the format
        std::vector<uint8_t> Data;
        // Empty where the file must not open at all.
        std::vector<std::pair<int, int>> Frames;
    };
    // Samples become 16 bits wide: of 8 bits, 0 gives (0 - 128) * 256 = -32768; of 24 or 32 bits,
    // the lowest bytes are dropped. Floating point gives -0.5 * 32768 = -16384, and 2.0 is held at
    // 32767. The lone 9 after the stereo samples is no whole frame and is left out. Mono goes to
    // both sides. In the Microsoft block the older sample, 50, comes first; then the half bytes 1
    // and F, which is -1, go 16 up to 116 and 16 down to 100.
    const Case cases[] = {
        {"8 bits, mono", 1, 1, 8, 1, {}, {128, 0, 255}, {{0, 0}, {-32768, -32768}, {32512, 32512}}},
        {"16 bits, stereo", 1, 2, 16, 4, {}, {1, 0, 0xFF, 0xFF, 0, 0x80, 0xFF, 0x7F, 9}, {{1, -1}, {-32768, 32767}}},
        {"24 bits, mono", 1, 1, 24, 3, {}, {9, 1, 0, 9, 0xFE, 0xFF}, {{1, 1}, {-2, -2}}},
        {"32 bits, extensible",
         0xFFFE,
         2,
         32,
         8,
         {22, 32, 3, 0, 1, 0, 0, 0x10, 0x80, 0xAA00, 0x3800, 0x719B},
         {9, 9, 3, 0, 9, 9, 4, 0},
         {{3, 4}}},
        {"floating point", 3, 1, 32, 4, {}, {0, 0, 0, 0xBF, 0, 0, 0, 0x40}, {{-16384, -16384}, {32767, 32767}}},
        // Each block begins with one or two samples; then half a byte says how far it is to the next one.
        {"Microsoft ADPCM",
         2,
         1,
         4,
         8,
         {32, 4, 7, 256, 0, 512, 0xFF00, 0, 0, 192, 64, 240, 0, 460, 0xFF30, 392, 0xFF18},
         {0, 16, 0, 100, 0, 50, 0, 0x1F},
         {{50, 50}, {100, 100}, {116, 116}, {100, 100}}},
        {"IMA ADPCM",
         0x11,
         1,
         4,
         8,
         {2, 9},
         {100, 0, 0, 0, 7, 0, 0, 0},
         {{100, 100}, {111, 111}, {113, 113}, {114, 114}, {115, 115}, {116, 116}, {117, 117}, {118, 118}, {119, 119}}},
        {"a compression for telephones", 0x31, 1, 0, 65, {2, 320}, {1, 0}, {}},
        {"no channel", 1, 0, 16, 2, {}, {1, 0}, {}},
        {"three channels", 1, 3, 16, 6, {}, {1, 0, 1, 0, 1, 0}, {}},
        {"no bits", 1, 1, 0, 1, {}, {1, 0}, {}},
        {"empty", 1, 1, 16, 2, {}, {}, {}},
    };
    for (const Case& c : cases)
    {
        ByteWriter file;
        auto writeName = [&](const char* name) { file.WriteBytes(std::as_bytes(std::span(name, 4))); };
        writeName("RIFF");
        file.WriteZeros(4);
        writeName("WAVE");
        writeName("LIST"); // of an odd size
        file.Write(uint32_t(3));
        // Three bytes of content and the one that fills an odd chunk up to an even length, without
        // which the next name would be missed.
        file.WriteZeros(4);
        writeName("fmt ");
        file.Write(uint32_t(16 + 2 * c.More.size()));
        file.Write(c.Kind);
        file.Write(c.Channels);
        file.Write(int32_t(22'050));
        file.WriteZeros(4);
        file.Write(c.BlockSize);
        file.Write(c.Bits);
        file.WriteBytes(std::as_bytes(std::span(c.More)));
        writeName("data");
        file.Write(0xFFFFFFFFu); // whoever recorded it did not know
        file.WriteBytes(std::as_bytes(std::span(c.Data)));

        auto sound = Open(file.GetData());
        ASSERT_EQ(sound != nullptr, !c.Frames.empty()) << c.Name;
        if (sound)
        {
            std::array<AudioFrame, 9> frames;
            ASSERT_EQ(sound->Read(frames), c.Frames.size()) << c.Name;
            for (size_t i = 0; i < c.Frames.size(); ++i)
            {
                EXPECT_EQ(std::pair(int(frames[i].Left), int(frames[i].Right)), c.Frames[i]) << c.Name;
            }
            EXPECT_EQ(sound->GetRate(), 22'050) << c.Name;
        }
    }
}

TEST(AudioFile, DamagedFilesAreShorterAtMost)
{
    const std::vector<int16_t> samples(50, 100);
    for (const std::string& file : {MakeWavFile(samples, 8000, 2), ReadShortOgg()})
    {
        const size_t whole = ReadTwice(AsBytes(file));
        ASSERT_GT(whole, 0u);
        // Every length in the heads; then a page that is not whole is as good as none.
        for (size_t size = 0; size < file.size(); size += size < 300 ? 1 : 23)
        {
            ASSERT_LE(ReadTwice(AsBytes(file).first(size)), whole) << size;
        }
        // The limit is that of the whole file, although only its first 300 bytes are altered and
        // read here.
        ForEachWrongNumber(file.substr(0, 300),
                           [&](std::span<const std::byte> content) { ASSERT_LE(ReadTwice(content), whole); });
    }
}

TEST(AudioFile, ForgedFilesAreHarmless)
{
    const std::string file = ReadShortOgg();
    for (size_t position = 30; position < 5000; position += 7)
    {
        // A fresh copy each time, so that just one byte differs, apart from the checksums.
        std::string forged = file;
        forged[position] = char(~forged[position]);
        MendChecksums(forged);
        // No count is compared; the test passes if reading comes to an end without a crash.
        ReadTwice(AsBytes(forged));
    }
}
