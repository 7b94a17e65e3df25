/*
 * Two places for a download: a file, which goes on from what is already on the disk, and memory.
 * Both append behind what they have and refuse bytes that would go beyond Largest. For the file,
 * Size is the end of the good bytes and the place of the next write, so the file position does not
 * matter.
 */
#include "platform/http/DLFile.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <fcntl.h>
#include <sys/statvfs.h>
#include <unistd.h>

using enum DownloadErrorCode;

namespace
{
constexpr uint64_t FreeSpace = 1 << 30; // that others still find on the disk
constexpr uint64_t SpaceInterval = 16 << 20;

// Where a power cut has left a file as long as it was to be, there are zeros.
uint64_t FindEnd(int file, off_t end)
{
    std::array<char, 65536> piece;
    while (end > 0)
    {
        // For 100000 bytes the pieces are 34464 to 100000, then 0 to 34464.
        const off_t start = std::max<off_t>(end - off_t(piece.size()), 0);
        const ssize_t count = pread(file, piece.data(), size_t(end - start), start);
        for (ssize_t i = count; i > 0; --i)
        {
            if (piece[size_t(i - 1)] != 0)
            {
                return uint64_t(start + i);
            }
        }
        end = start;
    }
    return 0;
}
}

DLFile::DLFile(const std::filesystem::path& path, uint64_t largest)
    : File(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0644)), Largest(largest)
{
    if (File >= 0)
    {
        const off_t end = lseek(File, 0, SEEK_END);
        Size = FindEnd(File, end);
        // When the zeros cannot be cut off, writing begins again at the start.
        Size = off_t(Size) == end || ftruncate(File, off_t(Size)) == 0 ? Size : 0;
    }
}

DLFile::~DLFile()
{
    if (File >= 0)
    {
        close(File);
    }
}

// An empty one stays as it is: the system writes a file to the disk at once when it was cut to nothing.
bool DLFile::Reset()
{
    const bool isEmpty = File >= 0 && lseek(File, 0, SEEK_END) == 0;
    Size = 0;
    return isEmpty || (File >= 0 && ftruncate(File, 0) == 0);
}

bool DLFile::HasRoom()
{
    if (Size < Checked)
    {
        return true;
    }
    struct statvfs disk;
    // The interval is asked for on top, so that filling it without another look still leaves
    // FreeSpace.
    if (fstatvfs(File, &disk) != 0 || uint64_t(disk.f_bavail) * disk.f_frsize < FreeSpace + SpaceInterval)
    {
        return false;
    }
    Checked = Size + SpaceInterval;
    return true;
}

DownloadErrorCode DLFile::Write(std::span<const std::byte> bytes)
{
    // A file found longer than Largest leaves room for 0 bytes; without min() the subtraction
    // would wrap round.
    if (File < 0 || bytes.size() > Largest - std::min(Size, Largest))
    {
        return NotWritten;
    }
    if (!HasRoom())
    {
        return DiskFull;
    }
    while (!bytes.empty())
    {
        const ssize_t count = pwrite(File, bytes.data(), bytes.size(), off_t(Size));
        if (count < 0)
        {
            return errno == ENOSPC ? DiskFull : NotWritten;
        }
        // The system may take only a part, and Size counts it even when a later round fails.
        Size += uint64_t(count);
        bytes = bytes.subspan(size_t(count));
    }
    return Complete;
}

bool DLMemory::Reset()
{
    Content.clear();
    return true;
}

DownloadErrorCode DLMemory::Write(std::span<const std::byte> bytes)
{
    // Nothing is added when it does not all fit.
    if (bytes.size() > Largest - Content.size())
    {
        return NotWritten;
    }
    Content.append(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    return Complete;
}
