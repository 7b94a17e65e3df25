#include "MapLoader/Unpacker.h"

#include <archive.h>
#include <archive_entry.h>
#include <locale.h>

using enum DownloadErrorCode;

namespace
{
constexpr uint64_t LargestContent = uint64_t(1) << 30; // the library holds much of it in memory
constexpr size_t PieceSize = 1 << 20;
}

Unpacker::Unpacker(const std::filesystem::path& file, Choice choose)
    : Archive(archive_read_new()), Choose(std::move(choose)), Piece(PieceSize)
{
    archive_read_support_format_7zip(Archive);
    IsOpen = archive_read_open_filename(Archive, file.c_str(), PieceSize) == ARCHIVE_OK;
}

Unpacker::~Unpacker()
{
    archive_read_free(Archive);
}

std::optional<DownloadErrorCode> Unpacker::Turn()
{
    return !IsOpen ? BadArchive : IsInside ? Copy() : Next();
}

std::optional<DownloadErrorCode> Unpacker::Next()
{
    // The library gives names in the thread's character set; in "C" there are no Chinese ones.
    static const locale_t utf8 = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    const locale_t before = uselocale(utf8);
    archive_entry* entry = nullptr;
    const int result = archive_read_next_header(Archive, &entry);
    const char* name = result == ARCHIVE_OK ? archive_entry_pathname_utf8(entry) : nullptr;
    uselocale(before);
    if (result == ARCHIVE_EOF)
    {
        return Complete;
    }
    if (result != ARCHIVE_OK && result != ARCHIVE_WARN) // a name that makes no sense is one that nobody wants
    {
        return BadArchive;
    }
    const bool isPlain = archive_entry_filetype(entry) == AE_IFREG && !archive_entry_hardlink(entry);
    const std::filesystem::path place = name && isPlain ? Choose(name) : std::filesystem::path();
    IsInside = true;
    File = place.empty() ? nullptr : std::make_unique<DLFile>(place, LargestContent);
    return !File || File->Reset() ? std::nullopt : std::optional(NotWritten);
}

// What nobody wants is read, too: it may be endless, and the next file is packed behind it.
std::optional<DownloadErrorCode> Unpacker::Copy()
{
    const la_ssize_t count = archive_read_data(Archive, Piece.data(), Piece.size());
    if (count <= 0)
    {
        File.reset();
        IsInside = false;
        return count < 0 ? std::optional(BadArchive) : std::nullopt;
    }
    Unpacked += uint64_t(count);
    if (Unpacked > LargestContent)
    {
        return BadArchive;
    }
    const DownloadErrorCode written = File ? File->Write(std::span(Piece).first(size_t(count))) : Complete;
    return written == Complete ? std::nullopt : std::optional(written);
}
