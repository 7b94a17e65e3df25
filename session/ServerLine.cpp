/*
 * Reads a counted list of lines, each an id followed by a state.
 */
#include "session/ServerLine.h"

#include "records/ReadList.h"

#include <algorithm>

static ServerLine ReadLine(ByteReader& reader)
{
    ServerLine line;
    reader.ReadAll(line.Id, line.State);
    // A state above 4 becomes Unknown: 9 reads as 4, and IsOpen answers false.
    line.State = std::min(line.State, LineState::Unknown);
    return line;
}

std::vector<ServerLine> ReadServerLines(ByteReader& reader, size_t count)
{
    return ReadList(reader, count, ReadLine);
}
