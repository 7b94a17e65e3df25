/*
 * Fetches files for several owners over one request at a time. Turn drives it: it reports a
 * finished file, looks for the first owner in the queue who needs one, and breaks off the current
 * request if that is somebody else. Current, File and Request are set together in Start and
 * cleared together in AbortCurrent. The queue holds plain pointers, so owners must call Remove
 * before they go.
 */
#include "MapLoader/HttpDownloader.h"

#include "Lib_Base/Inc/Format.h"
#include "platform/Window.h"

#include <algorithm>
#include <system_error>

namespace
{
constexpr uint32_t QuietSpeed = 512; // kilobytes a second: the game needs the line, too
// Four gigabytes for all files together since the game began.
constexpr uint64_t LargestSum = uint64_t(4) << 30;
}

std::string EscapePath(std::string_view path)
{
    constexpr std::string_view plain = "-._~/";
    std::string escaped;
    for (const char c : path)
    {
        const bool isPlain =
            (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || plain.find(c) != plain.npos;
        // Works byte by byte, so a character of several bytes in UTF-8 becomes several groups. A
        // space turns into "%20", while slashes stay, as they part the folders.
        escaped += isPlain ? std::string(1, c) : Format("%%%02X", uint8_t(c));
    }
    return escaped;
}

void HttpDownloader::Add(IDownloadEvent& who, Haste haste)
{
    Remove(who); // what is under way begins anew with the other speed
    // The queue falls in haste, and upper_bound with greater finds the place behind the last equal
    // entry: first come, first served.
    Queue.insert(std::ranges::upper_bound(Queue, haste, std::greater(), &Entry::How), {&who, haste});
}

void HttpDownloader::Remove(const IDownloadEvent& who)
{
    if (Current == &who)
    {
        AbortCurrent();
    }
    std::erase_if(Queue, [&](const Entry& entry) { return entry.Who == &who; });
}

void HttpDownloader::Turn()
{
    if (Request && Request->GetResult())
    {
        Finish();
    }
    // Searched only after Finish, since the owner's OnFileDone may change the queue or his next
    // file. As Finish clears Current, the same owner can start his next file in this very turn.
    const auto next = std::ranges::find_if(Queue, [](const Entry& entry) { return entry.Who->GetNextFile(); });
    if (next != Queue.end() && next->Who != Current)
    {
        AbortCurrent();
        Start(*next);
    }
    else if (Request)
    {
        Current->OnProgress(Request->GetPercent());
    }
}

void HttpDownloader::Start(const Entry& entry)
{
    const DownloadItem& item = *entry.Who->GetNextFile();
    std::error_code error;
    std::filesystem::create_directories(item.File.parent_path(), error); // without it, the file takes nothing
    Current = entry.Who;
    // What is left of the sum limits the file as well: with 3 GB received, a file that may have 2
    // GB gets 1 GB. The inner minimum keeps the difference from wrapping around below zero.
    File = std::make_unique<DLFile>(item.File, std::min(item.Largest, LargestSum - std::min(Received, LargestSum)));
    const bool isFast = entry.How == Haste::Held || GameWindow::IsRepeatable();
    Request = std::make_unique<HttpRequest>(Session, Address + EscapePath(item.Path), *File, isFast ? 0 : QuietSpeed);
}

// What has come of the file stays.
void HttpDownloader::AbortCurrent()
{
    // Broken-off requests count, too. The request goes before the file, because it writes into it.
    Received += Request ? Request->GetReceived() : 0;
    Request.reset();
    File.reset();
    Current = nullptr;
}

void HttpDownloader::Finish()
{
    const DownloadErrorCode result = *Request->GetResult();
    const uint32_t status = Request->GetStatus();
    IDownloadEvent& who = *Current;
    // Result and status are taken out before, as this destroys the request. The owner is called
    // last, when nothing is under way, so he may add or remove himself.
    AbortCurrent();
    who.OnFileDone(result, status);
}
