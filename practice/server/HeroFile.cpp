/*
 * Loads the kept heroes into the field once, then saves them from a thread of its own. Each round
 * compares a fresh copy with the last written one and replaces the whole file if they differ. The
 * constructor must read before the thread starts, or the file could be overwritten before it is
 * remembered. The destructor must join the thread before the last write, which runs without the
 * lock.
 */
#include "practice/server/HeroFile.h"

#include "practice/server/Field.h"
#include "practice/server/Memory.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>

using namespace std::chrono_literals;
namespace fs = std::filesystem;

namespace
{
constexpr auto Pause = 2s;               // between two looks at what has changed
constexpr uintmax_t MostBytes = 1 << 28; // nobody plays so many heroes

// Before what is kept.
struct Head
{
    void Pass(auto& fields) { fields(Mark, Version, Sum); }

    std::array<char, 8> Mark = std::to_array({'H', 'e', 'r', 'o', 'e', 's', '\n', '\0'});
    uint32_t Version = PracticeHeroFile::Version;
    uint64_t Sum = 0; // of all bytes behind it: the server's time when it was written, and what is kept
};

uint64_t Sum(std::span<const std::byte> bytes)
{
    uint64_t sum = 14695981039346656037u; // FNV-1a
    for (const std::byte byte : bytes)
    {
        sum = (sum ^ uint64_t(byte)) * 1099511628211u;
    }
    return sum;
}

// Until it is on the disk.
bool WriteAll(const fs::path& place, std::span<const std::byte> bytes)
{
    const int file = open(place.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    ssize_t count = file < 0 ? -1 : 0;
    while (count >= 0 && !bytes.empty())
    {
        // write() may take fewer bytes than asked, so the rest is offered again.
        count = write(file, bytes.data(), bytes.size());
        bytes = bytes.subspan(size_t(std::max<ssize_t>(count, 0)));
    }
    // Without fsync(), the rename in Replace() could reach the disk before the bytes do.
    const bool isWritten = count >= 0 && fsync(file) == 0;
    const int error = errno;
    if (file >= 0)
    {
        close(file);
    }
    // close() may change errno, which Write() still prints.
    errno = error;
    return isWritten;
}

// At no time is there less than the old file or the new one.
bool Replace(const fs::path& place, std::span<const std::byte> bytes)
{
    fs::path part = place;
    part += ".part";
    // The part lies beside the old file, because rename() works only within one file system, where
    // it replaces the old file in one step.
    return WriteAll(part, bytes) && rename(part.c_str(), place.c_str()) == 0;
}
}

PracticeHeroFile::PracticeHeroFile(std::shared_ptr<PracticeField> field, fs::path place)
    : Field(std::move(field)), Place(std::move(place))
{
    std::error_code ignored; // the first attempt to write says it
    fs::create_directories(Place.parent_path(), ignored);
    Read();
    Thread = std::thread(&PracticeHeroFile::WriteChanges, this);
}

PracticeHeroFile::~PracticeHeroFile()
{
    {
        // Taken so that the thread cannot miss the notice between its look at IsEnding and its
        // sleep.
        std::lock_guard guard(Lock);
        IsEnding = true;
    }
    Ended.notify_all();
    Thread.join();
    Write(true);
}

void PracticeHeroFile::Read()
{
    std::error_code error;
    const uintmax_t size = fs::file_size(Place, error);
    if (error == std::errc::no_such_file_or_directory)
    {
        return;
    }
    if (!fs::is_regular_file(Place, error))
    {
        return PutAside("is no file");
    }
    // Of a file that is too big nothing is read, and it ends below as damaged.
    std::vector<std::byte> bytes(size > MostBytes ? 0 : size_t(size));
    std::ifstream file(Place, std::ios::binary);
    if (!file.read(reinterpret_cast<char*>(bytes.data()), std::streamsize(bytes.size())))
    {
        return PutAside("cannot be read");
    }
    ByteReader reader(bytes);
    Head head;
    FieldReader fields(reader);
    fields(head);
    // Cut off before the time is read, as the sum covers the time too.
    const auto summed = std::span<const std::byte>(bytes).subspan(reader.GetPosition());
    const auto time = reader.Read<uint64_t>();
    if (!reader.Ok() || head.Mark != Head().Mark || head.Sum != Sum(summed))
    {
        return PutAside("is damaged");
    }
    if (head.Version != Version)
    {
        return PutAside("belongs to another version of the practice world");
    }
    if (!Field->Remember(summed.subspan(sizeof(time)), time))
    {
        PutAside("makes no sense");
    }
}

void PracticeHeroFile::PutAside(const char* reason) const
{
    fs::path aside;
    std::error_code error;
    // Looks for the first free number, so that what was put aside earlier stays.
    for (int number = 1; aside.empty() || fs::exists(aside, error); ++number)
    {
        aside = Place;
        aside += ".aside" + std::to_string(number);
    }
    fs::rename(Place, aside, error);
    fprintf(stderr, "All heroes begin anew: %s %s. It is %s now.\n", Place.c_str(), reason,
            (error ? Place : aside).c_str());
}

void PracticeHeroFile::WriteChanges()
{
    std::unique_lock guard(Lock);
    while (!Ended.wait_for(guard, Pause, [this] { return IsEnding; }))
    {
        Write();
    }
}

// The game waits only until its heroes have been copied.
void PracticeHeroFile::Write(bool isLast)
{
    ByteWriter summed;
    std::vector<std::byte> kept;
    {
        // Time and heroes must be of the same moment. The pause ends with this block, before the
        // slow work on the disk.
        const auto pause = Field->GetServer().Pause();
        summed.Write(Field->GetServer().GetTime());
        kept = Field->GetMemory().Write();
    }
    // The time moves on between rounds, so only the heroes are compared. The last write happens
    // anyway and keeps the time of the end.
    if (kept == Last && !isLast)
    {
        return;
    }
    summed.WriteBytes(kept);
    Head head;
    head.Sum = Sum(summed.GetData());
    std::vector<std::byte> bytes = WriteFields(head);
    bytes.insert(bytes.end(), summed.GetData().begin(), summed.GetData().end());
    const bool isWritten = Replace(Place, bytes);
    if (!isWritten && !IsFailing)
    {
        fprintf(stderr, "The heroes cannot be kept in %s: %s\n", Place.c_str(), strerror(errno));
    }
    IsFailing = !isWritten;
    // After a failure Last is empty, so the next round tries again even if no hero has changed.
    Last = isWritten ? std::move(kept) : std::vector<std::byte>();
}
