#pragma once

#include "MapLoader/PackBoard.h"
#include "MapLoader/PackJob.h"

#include <optional>

// One kind of what the server has: which packs lack something here, and how they come. It belongs to the download
// thread, but for its beginning.
class PackDownload
{
public:
    // Brings what the last game has downloaded to its place, and asks for the server's list.
    PackDownload(PackKind kind, HttpSession& session, HttpDownloader& queue, PackBoard& board);
    ~PackDownload();

    void Want(const std::string& pack, Haste haste); // the last one says how urgent it is
    // Goes on for a moment.
    void Turn();

    bool IsIdle() const { return !ListRequest && Jobs.empty(); }
    bool HasWork() const;

private:
    struct Job
    {
        Job(const VnFlatList& lacking, std::deque<std::string> archives, Haste haste)
            : Work(lacking, std::move(archives)), How(haste)
        {
        }
        PackJob Work;
        Haste How;
        uint32_t ToldPercent = 0;
        bool ToldUnpacking = false;
    };

    void WantLater(const std::string& pack, Haste haste);
    void AskForList();
    void OnList();
    void ReadServerList();
    void RemoveStrangers() const;
    bool IsLacking(const VnFlatList::value_type& entry) const;
    VnFlatList FindLacking(const VnFlatList& files) const;
    std::deque<std::string> ChooseArchives() const;
    void TellProgress(const std::string& pack, Job& job);
    void End(const std::string& pack, const Job& job, DownloadErrorCode result);
    enum class Extent
    {
        All,
        OnlyNew // what takes nobody's place
    };
    bool Install(const VnFileList& packs, Extent extent = Extent::All);
    void LogError(const std::string& what, DownloadErrorCode result, uint32_t status) const;
    std::string GetNoteFile(const std::string& pack) const;
    VnFileList Cut(const std::string& pack) const;

    const PackKind Kind;
    HttpSession& Session;
    HttpDownloader& Queue;
    PackBoard& Board;

    VnFileList Here, There;                     // the list of what was installed, and the server's
    std::map<std::string, std::string> Digests; // in the list here, by place
    std::map<std::string, VnFlatList> Packs;    // of the server, by name; their files by place
    bool KnowsList = false;
    DLMemory List;
    std::unique_ptr<HttpRequest> ListRequest;
    uint64_t NextTry = 0;
    std::vector<PackWish> Waiting; // for the list, or for the pack before them
    std::map<std::string, Job> Jobs;
    std::set<std::string> Wrong; // other bytes came than the list says
};
