#pragma once

#include "Lib_Base/Inc/ByteWriter.h"

#include <span>
#include <string>

// Writes a file whose head names the places of its tables. A table goes to the end, and its place into the head.
class PracticeFileWriter : public ByteWriter
{
public:
    static constexpr uint32_t Nowhere = 0xFFFFFFFF;

    explicit PracticeFileWriter(size_t headSize) { WriteZeros(headSize); }

    // The next thing that is written can be found through the offset at `position`. Tables begin at multiples of 4.
    void BeginTable(size_t position)
    {
        WriteZeros(-GetSize() % 4);
        Overwrite(position, uint32_t(GetSize()));
    }

    // A table of plain values; an empty one stands nowhere.
    template <typename Value>
    void WriteTable(size_t position, const std::vector<Value>& values)
    {
        if (values.empty())
        {
            Overwrite(position, Nowhere);
            return;
        }
        BeginTable(position);
        WriteBytes(std::as_bytes(std::span(values)));
    }

    // Texts that end with a zero, one after the other.
    void WriteNames(std::span<const std::string> names)
    {
        for (const std::string& name : names)
        {
            WriteText8(name, name.size() + 1);
        }
    }

    std::string Finish() const { return {reinterpret_cast<const char*>(GetData().data()), GetSize()}; }
};
