#pragma once

#include "Lib_Base/Inc/MD5.h"
#include "MapLoader/HttpDownloader.h"
#include "MapLoader/Unpacker.h"
#include "MapLoader/VnFileMng.h"

#include <deque>
#include <fstream>

// Downloads lie here until all of a pack is there: first what has arrived, then what is as it has to be. Their names
// are in lower case, as the spelling may change from list to list.
constexpr char DownloadFolder[] = "DLTEMP", PartFolder[] = "DLTEMP/Part/", VirtualFolder[] = "DLTEMP/Virtual/";

// Brings the files that a pack lacks, and compares their digests with those of the list.
class PackJob final : public IDownloadEvent
{
public:
    // Archives are tried one after the other until nothing lacks. Without any, each file comes by itself.
    PackJob(const VnFlatList& lacking, std::deque<std::string> archives);

    // Goes on for a moment with what has arrived. Nothing until it is over: then Complete, or what went wrong.
    std::optional<DownloadErrorCode> Turn();
    bool HasWork() const { return Unpacking || !Arrived.empty(); }

    bool IsUnpacking() const { return Unpacking != nullptr; }
    uint32_t GetPercent() const { return Percent; }
    uint32_t GetStatus() const { return Status; } // of the server's last answer

    const DownloadItem* GetNextFile() override { return Next ? &*Next : nullptr; }
    void OnProgress(uint32_t percent) override;
    void OnFileDone(DownloadErrorCode result, uint32_t status) override;

private:
    struct File
    {
        std::string Place;   // in the game folder, in lower case
        std::string Address; // the same as the server spells it
        std::string Digest;
        bool IsLacking = true;
        bool WasWrong = false;
    };
    struct Reading
    {
        std::ifstream Content;
        MD5 Digest;
    };

    void ChooseNext();
    std::filesystem::path MakePlaceFor(const std::string& name);
    void OnUnpacked(DownloadErrorCode result);
    void ReadOn();
    void Judge(File& file, bool isRight);

    std::map<std::string, File> Files; // by their places in lower case
    std::deque<File*> ToFetch;         // one by one
    std::deque<std::string> Archives;
    const bool IsPacked;
    std::optional<DownloadItem> Next;

    std::unique_ptr<Unpacker> Unpacking;
    std::deque<File*> Arrived;  // whose digests are still to be made
    std::optional<Reading> Now; // the first of them
    std::vector<char> Piece;
    size_t Good = 0;

    uint32_t Percent = 0, Status = 0;
    std::optional<DownloadErrorCode> Failure;
};
