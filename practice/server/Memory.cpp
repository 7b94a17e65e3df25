/*
 * Turns the named pages into one run of bytes and back. Each page is stored as its name, a 32-bit
 * length and its content, so Read can step over a page whose name is no longer kept.
 */
#include "practice/server/Memory.h"

#include "Lib_Base/Inc/FindMapValue.h"

std::vector<std::byte> PracticeMemory::Write() const
{
    ByteWriter bytes;
    for (const auto& [name, page] : Pages)
    {
        ByteWriter content;
        KeptWriter fields(content);
        page.Write(fields);
        bytes.WriteText8(name, name.size() + 1);
        bytes.Write(uint32_t(content.GetSize()));
        bytes.WriteBytes(content.GetData());
    }
    return bytes.Take();
}

bool PracticeMemory::Read(std::span<const std::byte> bytes)
{
    ByteReader reader(bytes);
    while (reader.Left() != 0)
    {
        const std::string name = reader.ReadText8();
        ByteReader content(reader.ReadBytes(reader.Read<uint32_t>()));
        if (const Page* page = FindMapValue(Pages, name)) // else nobody asks for it any more
        {
            KeptReader fields(content);
            page->Read(fields);
        }
        // Pages read before this one keep what they have read; the ones after it are not reached.
        if (!content.Ok())
        {
            return false;
        }
    }
    return reader.Ok();
}
