#pragma once

#include "platform/http/DLFile.h"

#include <functional>
#include <memory>
#include <vector>

struct archive;

// Takes the wanted files out of a 7z archive, piece by piece. It makes plain files and nothing else, whatever the
// archive says that they are.
class Unpacker
{
public:
    // Where the file of that name goes; empty when nobody wants it.
    using Choice = std::function<std::filesystem::path(const std::string& name)>;

    Unpacker(const std::filesystem::path& file, Choice choose);
    ~Unpacker();
    Unpacker(const Unpacker&) = delete;
    Unpacker& operator=(const Unpacker&) = delete;

    // Goes on for a moment. Nothing until it is at the end: then Complete or BadArchive, or why a file could not be
    // written.
    std::optional<DownloadErrorCode> Turn();

private:
    std::optional<DownloadErrorCode> Next();
    std::optional<DownloadErrorCode> Copy();

    archive* Archive;
    Choice Choose;
    std::unique_ptr<DLFile> File; // the one that is written; null for one that nobody wants
    bool IsInside = false;        // of a file
    bool IsOpen;
    uint64_t Unpacked = 0;
    std::vector<std::byte> Piece;
};
