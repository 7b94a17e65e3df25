#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

// What has become of a download. The numbers stand in the log.
enum class DownloadErrorCode : uint32_t
{
    Stopped = 1,
    NoConnection = 3,
    BadAddress = 4,
    NotSent = 5,
    NoAnswer = 6,
    NoStatus = 7,
    BadStatus = 8,
    BadRange = 9,
    NotRead = 10,
    CutOff = 11,
    NotWritten = 12,
    Complete = 17,
    // What may follow
    BadDigest = 18,
    DiskFull = 19,
    BadName = 20,
    BadArchive = 21
};

// Takes a file as it arrives.
class IDLFile
{
public:
    // How much of it is there already: only the rest is asked for.
    virtual uint64_t GetSize() const { return 0; }
    // Begins anew with nothing, since the server sends all of it. False when that cannot be.
    virtual bool Reset() = 0;
    // Complete when it has taken the bytes; anything else ends the request.
    virtual DownloadErrorCode Write(std::span<const std::byte> bytes) = 0;

protected:
    ~IDLFile() = default;
};

class HttpRequest;

// The requests of one thread. One after the other to the same server share a connection.
class HttpSession
{
public:
    HttpSession();
    ~HttpSession(); // after its requests
    HttpSession(const HttpSession&) = delete;
    HttpSession& operator=(const HttpSession&) = delete;

    // Goes on with all of them. Waits for the network for so long at most, or until somebody wakes it.
    void Turn(uint32_t milliseconds);
    void Wake(); // on any thread

private:
    friend HttpRequest;
    void* Transfers; // of the library
};

// One file of a server, in up to three attempts. The server may send what it likes: the file decides when it is too
// much.
class HttpRequest
{
public:
    // The file outlives it. The speed is in kilobytes a second; 0 is as fast as can be.
    HttpRequest(HttpSession& session, const std::string& address, IDLFile& file, uint32_t speed = 0);
    ~HttpRequest(); // gives it up
    HttpRequest(const HttpRequest&) = delete;
    HttpRequest& operator=(const HttpRequest&) = delete;

    std::optional<DownloadErrorCode> GetResult() const { return Result; } // nothing while it is under way
    uint32_t GetStatus() const { return Status; }                         // what the server has answered; 0 for nothing
    uint32_t GetPercent() const { return Total == 0 ? 0 : uint32_t(std::min(Position, Total) * 100 / Total); }
    uint64_t GetReceived() const { return Received; } // in all attempts

private:
    friend HttpSession;
    void Begin();
    void End(int code);
    bool ReadHead();
    void ReadRange();
    size_t Take(std::span<const std::byte> bytes);

    HttpSession& Session;
    IDLFile& File;
    void* Transfer; // of the library
    uint32_t Attempts = 0;
    uint64_t Position = 0, Total = 0; // of the file; the total is 0 while the server has not told it
    uint64_t Received = 0;
    uint32_t Status = 0;
    bool KnowsHead = false;
    uint64_t HeadSize = 0;
    std::optional<DownloadErrorCode> Verdict; // from its head, or from the file
    std::optional<DownloadErrorCode> Result;
};
