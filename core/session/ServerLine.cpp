/*
 * Reads pairs of id and state, one byte each, and turns state values beyond the known ones into
 * Unknown.
 */
#include "core/session/ServerLine.h"

#include <algorithm>

std::vector<ServerLine> ReadServerLines(ByteReader& reader, size_t count)
{
    ByteReader entries(reader.ReadBytes(count * 2));
    std::vector<ServerLine> lines(entries.Left() / 2);
    for (ServerLine& line : lines)
    {
        line.Id = entries.Read<uint8_t>();
        line.State = std::min(entries.Read<LineState>(), LineState::Unknown);
    }
    return lines;
}
