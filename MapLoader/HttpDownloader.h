#pragma once

#include "MapLoader/PackKind.h"
#include "platform/http/DLFile.h"

#include <memory>
#include <vector>

struct DownloadItem
{
    std::string Path; // on the server
    std::filesystem::path File;
    uint64_t Largest;
};

// Somebody with files to fetch.
class IDownloadEvent
{
public:
    // The next one; null when he needs none now. It stays the same until it is done.
    virtual const DownloadItem* GetNextFile() = 0;
    virtual void OnProgress(uint32_t percent) = 0;
    virtual void OnFileDone(DownloadErrorCode result, uint32_t status) = 0;

protected:
    ~IDownloadEvent() = default;
};

// Fetches one file after the other. Who is waited for most comes first: others give way to him in the middle of a file,
// and go on there later.
class HttpDownloader
{
public:
    // The address ends with a slash.
    HttpDownloader(HttpSession& session, std::string address) : Session(session), Address(std::move(address)) {}

    // Behind those with the same haste. One that is there already changes his place.
    void Add(IDownloadEvent& who, Haste haste);
    void Remove(const IDownloadEvent& who);
    void Turn();

    const std::string& GetAddress() const { return Address; }

private:
    struct Entry
    {
        IDownloadEvent* Who;
        Haste How;
    };

    void Start(const Entry& entry);
    void AbortCurrent();
    void Finish();

    HttpSession& Session;
    const std::string Address;
    std::vector<Entry> Queue; // the most urgent first
    uint64_t Received = 0;    // since the game began

    IDownloadEvent* Current = nullptr;
    std::unique_ptr<DLFile> File;
    std::unique_ptr<HttpRequest> Request;
};

// The path of a file as it stands in an address.
std::string EscapePath(std::string_view path);
