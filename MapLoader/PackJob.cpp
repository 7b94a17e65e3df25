/*
 * Fetches what a pack lacks, out of archives or file by file, and counts a file as good once its
 * digest fits. OnFileDone() hands what has come to the unpacker or to Arrived, and Turn() then
 * unpacks or reads one piece. A right file moves from the part folder to the virtual one; the job
 * is complete when Good reaches the size of Files. The queues point into Files, so nothing may be
 * erased from it.
 */
#include "MapLoader/PackJob.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "platform/Text.h"

#include <utility>

namespace fs = std::filesystem;
using enum DownloadErrorCode;

namespace
{
constexpr uint64_t LargestFile = 256 << 20, LargestArchive = 1 << 30;
constexpr size_t PieceSize = 1 << 20;

// Both are ours, so nobody has to look for another spelling.
bool Move(const std::string& from, const std::string& to)
{
    std::error_code error;
    fs::rename(from, to, error);
    if (error)
    {
        fs::create_directories(fs::path(to).parent_path(), error);
        fs::rename(from, to, error);
    }
    return !error;
}
}

// IsPacked looks at the member that has just been filled, so Archives must stay declared before
// it. It remains true when the archives run out.
PackJob::PackJob(const VnFlatList& lacking, std::deque<std::string> archives)
    : Archives(std::move(archives)), IsPacked(!Archives.empty()), Piece(PieceSize)
{
    for (const auto& [key, listed] : lacking)
    {
        File& file = Files[key];
        file.Place = key;
        file.Address = listed.NameWithPath;
        file.Digest = ToLower(listed.MD5);
        std::error_code error;
        // It goes back to the part folder to have its digest made again, as the list may have
        // changed since. If it can't be moved, it is fetched anew.
        if (fs::exists(VirtualFolder + file.Place, error) && // the last game has got so far
            Move(VirtualFolder + file.Place, PartFolder + file.Place))
        {
            file.IsLacking = false;
            Arrived.push_back(&file);
        }
        else
        {
            ToFetch.push_back(&file);
        }
    }
    ChooseNext();
}

void PackJob::ChooseNext()
{
    Next.reset();
    if (IsPacked && !HasWork() && !Archives.empty())
    {
        Next = {Archives.front(), PartFolder + Archives.front(), LargestArchive};
    }
    else if (!IsPacked && !ToFetch.empty())
    {
        const File& file = *ToFetch.front();
        Next = {file.Address, PartFolder + file.Place, LargestFile};
    }
}

void PackJob::OnProgress(uint32_t percent)
{
    // Of 4 files with 2 still to fetch, the current one at 50 percent gives (2 * 100 + 50) / 4 =
    // 62. A wrong file that is queued again lowers the number.
    const size_t count = IsPacked ? 1 : Files.size(), done = IsPacked ? 0 : count - ToFetch.size();
    Percent = uint32_t((done * 100 + percent) / count);
}

void PackJob::OnFileDone(DownloadErrorCode result, uint32_t status)
{
    Status = status;
    if (result == BadStatus && Archives.size() > 1) // the server does not have this one
    {
        Archives.pop_front();
        ChooseNext();
    }
    else if (result != Complete)
    {
        Failure = result;
        Next.reset();
    }
    else if (IsPacked)
    {
        Unpacking = std::make_unique<Unpacker>(PartFolder + Archives.front(),
                                               [this](const std::string& name) { return MakePlaceFor(name); });
        Next.reset();
    }
    else
    {
        ToFetch.front()->IsLacking = false;
        Arrived.push_back(ToFetch.front());
        ToFetch.pop_front();
        ChooseNext();
    }
}

// Of a file in the archive; empty for one that nobody needs.
fs::path PackJob::MakePlaceFor(const std::string& name)
{
    File* file = FindMapValue(Files, ToLower(name));
    if (!file || !file->IsLacking)
    {
        return {};
    }
    // Set before its content is written, so a second entry of the same name is passed over. Turn()
    // reads nothing from Arrived while Unpacking exists.
    file->IsLacking = false;
    Arrived.push_back(file);
    const fs::path place = PartFolder + file->Place;
    std::error_code error;
    fs::create_directories(place.parent_path(), error);
    return place;
}

std::optional<DownloadErrorCode> PackJob::Turn()
{
    if (Unpacking)
    {
        if (const std::optional<DownloadErrorCode> result = Unpacking->Turn())
        {
            OnUnpacked(*result);
        }
    }
    else if (!Arrived.empty())
    {
        ReadOn();
    }
    if (Good == Files.size())
    {
        return Complete;
    }
    // An archive is used up and its files are read, but some are still missing. The next archive
    // gets its chance; without one the job fails.
    if (IsPacked && !Next && !HasWork() && !Failure)
    {
        ChooseNext();
        Failure = Next ? std::nullopt : std::optional(BadArchive); // the last one lacks something, too
    }
    return Failure;
}

void PackJob::OnUnpacked(DownloadErrorCode result)
{
    Unpacking.reset();
    std::error_code error;
    fs::remove(PartFolder + Archives.front(), error);
    Archives.pop_front();
    // These would befall the next archive, too. A broken archive is no failure yet: what came out
    // of it is still compared, and another may bring the rest.
    if (result == DiskFull || result == NotWritten)
    {
        Failure = result;
    }
}

// The digest of the first file that has arrived.
void PackJob::ReadOn()
{
    File& file = *Arrived.front();
    if (!Now)
    {
        Now.emplace().Content.open(PartFolder + file.Place, std::ios::binary);
    }
    Now->Content.read(Piece.data(), std::streamsize(Piece.size()));
    Now->Digest.Add({Piece.data(), size_t(Now->Content.gcount())});
    // A short read ends the file: 2.5 MiB take three turns, and exactly 1 MiB takes two, the
    // second with no bytes. A file that can't be opened ends here at once, with the digest of
    // nothing.
    if (!Now->Content)
    {
        const bool isRight = Now->Digest.Finish() == file.Digest;
        Now.reset();
        Arrived.pop_front();
        Judge(file, isRight);
    }
}

void PackJob::Judge(File& file, bool isRight)
{
    if (isRight)
    {
        const bool isKept = Move(PartFolder + file.Place, VirtualFolder + file.Place);
        Good += isKept;
        Failure = isKept ? Failure : NotWritten;
        return;
    }
    std::error_code error;
    fs::remove(PartFolder + file.Place, error);
    file.IsLacking = true;
    if (IsPacked)
    {
        return; // the next archive may have it
    }
    // The first wrong digest sends the file to the end of the queue, the second ends the job. A
    // wrong file left by the last game uses up that first chance.
    if (std::exchange(file.WasWrong, true))
    {
        Failure = BadDigest;
        return;
    }
    ToFetch.push_back(&file);
    // While something is on its way, Next has to stay: it belongs to the front of ToFetch, which
    // OnFileDone() will take off.
    if (!Next)
    {
        ChooseNext();
    }
}
