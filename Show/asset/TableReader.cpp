/*
 * Reads consecutive names as UTF-8 until the count is reached or the bytes fail; a count of 0
 * never fails, wherever the place.
 */
#include "Show/asset/TableReader.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "platform/Text.h"

std::vector<std::string> TableReader::ReadNames(size_t place, size_t count)
{
    std::vector<std::string> names;
    ByteReader reader(Bytes, place);
    while (names.size() < count && reader.Ok())
    {
        names.push_back(AnsiToUtf8(reader.ReadText8()));
    }
    Failed |= count != 0 && !reader.Ok();
    return names;
}
