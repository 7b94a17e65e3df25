/*
 * Puts new files in the place of old ones, as nearly all or nothing as can be done. MoveFiles
 * first runs Prepare on every file, which finds out what would fail and brings files from another
 * disk next to their target. Only when all are ready does Move rename them, which is quick and
 * needs no more room.
 */
#include "MapLoader/FileMoves.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/http/DLFile.h"

#include <algorithm>
#include <fstream>
#include <span>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
bool CopyFile(const fs::path& from, const fs::path& to, uint64_t size)
{
    std::ifstream content(from, std::ios::binary);
    DLFile copy(to, size);
    std::vector<char> piece(1 << 20);
    bool isWritten = copy.Reset();
    while (isWritten && content)
    {
        content.read(piece.data(), std::streamsize(piece.size()));
        const auto bytes = std::as_bytes(std::span(piece).first(size_t(content.gcount())));
        isWritten = copy.Write(bytes) == DownloadErrorCode::Complete;
    }
    // The size also shows a source that could not be opened or broke off while it was read, for
    // both simply end the loop.
    return isWritten && copy.GetSize() == size;
}

bool Prepare(FileMove& file)
{
    const fs::path folder = file.To.parent_path();
    struct stat here, there;
    // Renaming needs the right to write to the folder, not to the old file. A target without a
    // folder, such as an empty path, fails here as well.
    if (access(folder.c_str(), W_OK) != 0 || stat(file.From.c_str(), &here) != 0 || stat(folder.c_str(), &there) != 0)
    {
        return false;
    }
    // A rename works only within one file system.
    if (here.st_dev == there.st_dev)
    {
        return true;
    }
    // Set before copying, so that MoveFiles also finds and removes a copy that was left half done.
    file.Copy = file.To; // the player keeps large folders elsewhere
    file.Copy += ".part";
    return CopyFile(file.From, file.Copy, uint64_t(here.st_size));
}

bool Move(const FileMove& file)
{
    std::error_code error;
    fs::rename(file.Copy.empty() ? file.From : file.Copy, file.To, error);
    if (!error)
    {
        // After a copy the source still exists; after a plain rename there is nothing left to
        // remove, which is no error.
        fs::remove(file.From, error);
    }
    return !error;
}
}

bool MoveFiles(std::vector<FileMove> files)
{
    auto failed = std::ranges::find_if_not(files, Prepare);
    if (failed == files.end())
    {
        failed = std::ranges::find_if_not(files, Move);
    }
    if (failed == files.end())
    {
        return true;
    }
    WriteLog("ResourceDownload", "File %s can not be move to work directory, it will be moved next time.",
             failed->From.c_str());
    // Files that were not copied have an empty path here, and the result does not matter. What has
    // been moved already stays in its new place.
    for (const FileMove& file : files)
    {
        std::error_code error;
        fs::remove(file.Copy, error);
    }
    return false;
}
