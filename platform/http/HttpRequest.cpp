/*
 * Downloads files over plain HTTP with libcurl's multi interface, so that one thread can drive
 * several transfers. Turn() lets libcurl run; from inside it Take() passes the bytes of a body on
 * to the file, and a finished transfer goes to End() of its request, found by the private pointer.
 * ReadHead() judges the status before the first byte and leaves a refusal in Verdict, which
 * outranks libcurl's own code. End() then sets Result or calls Begin() again, which asks for what
 * the file still lacks.
 */
#include "platform/http/HttpRequest.h"

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <curl/curl.h>
#include <new>
#include <utility>

using enum DownloadErrorCode;

namespace
{
constexpr char Agent[] = "Mozilla/4.0 (compatible; MSIE 9.0; Windows NT 5.1; Trident/4.0)";
constexpr uint32_t MostAttempts = 3;
constexpr long MostRedirections = 3;
constexpr long ConnectSeconds = 10;
constexpr long SlowestSpeed = 1024, SlowSeconds = 15; // who sends less for so long is given up
// In all answers to one request, and behind the file: the library keeps all of it.
constexpr uint64_t LargestHead = 256 << 10;

// NoConnection is not among them, nor is what would end the same way again, such as BadStatus or
// NotWritten.
constexpr DownloadErrorCode WorthAnotherAttempt[] = {NotSent, NoAnswer, NoStatus, BadRange, NotRead, CutOff};

DownloadErrorCode Translate(CURLcode code)
{
    switch (code)
    {
    case CURLE_OK: return Complete;
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT:
    case CURLE_OPERATION_TIMEDOUT: return NoConnection;
    case CURLE_SEND_ERROR: return NotSent;
    case CURLE_GOT_NOTHING: return NoAnswer;
    case CURLE_WEIRD_SERVER_REPLY:
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_HTTP2: return NoStatus;
    case CURLE_PARTIAL_FILE: return CutOff;
    // Also what a head over LargestHead ends as, since its callback refuses the bytes without
    // setting a Verdict.
    case CURLE_WRITE_ERROR: return NotWritten;
    case CURLE_URL_MALFORMAT:
    case CURLE_TOO_MANY_REDIRECTS: return BadAddress;
    default: return NotRead;
    }
}
}

HttpSession::HttpSession()
{
    curl_global_init(CURL_GLOBAL_NOTHING); // no TLS is asked for
    Transfers = curl_multi_init();
    if (!Transfers)
    {
        throw std::bad_alloc();
    }
}

HttpSession::~HttpSession()
{
    curl_multi_cleanup(Transfers);
    curl_global_cleanup();
}

void HttpSession::Turn(uint32_t milliseconds)
{
    int running;
    curl_multi_perform(Transfers, &running);
    int left;
    bool hasNews = false;
    while (const CURLMsg* message = curl_multi_info_read(Transfers, &left))
    {
        HttpRequest* request = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &request);
        // The message is not valid after End() has taken the handle out, so its result is read
        // before, as the argument.
        request->End(message->data.result);
        hasNews = true;
    }
    // After news there is no wait: the caller can look at the results at once, and an attempt that
    // End() has just begun gets driven by the next call.
    if (!hasNews && milliseconds != 0)
    {
        curl_multi_poll(Transfers, nullptr, 0, int(milliseconds), nullptr);
    }
}

void HttpSession::Wake()
{
    // A wake between two waits makes the next curl_multi_poll() return at once, so it is not lost.
    curl_multi_wakeup(Transfers);
}

HttpRequest::HttpRequest(HttpSession& session, const std::string& address, IDLFile& file, uint32_t speed)
    : Session(session), File(file), Transfer(curl_easy_init())
{
    if (!Transfer)
    {
        throw std::bad_alloc();
    }
    // The plus makes a plain function pointer of the lambda, as the variadic curl_easy_setopt()
    // needs. Returning less than was offered makes libcurl end the transfer.
    const auto take = +[](char* bytes, size_t one, size_t size, void* request)
    { return static_cast<HttpRequest*>(request)->Take(std::as_bytes(std::span(bytes, one * size))); };
    const auto takeHead = +[](char*, size_t one, size_t size, void* request)
    { return (static_cast<HttpRequest*>(request)->HeadSize += one * size) <= LargestHead ? one * size : 0; };
    // The value goes through as the type it has, so numbers must be long, or curl_off_t for the
    // options that take one. libcurl copies the strings.
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(Transfer, option, value); };
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_USERAGENT, Agent);
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_WRITEFUNCTION, take);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_HEADERFUNCTION, takeHead);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L); // a silent name server does not hold up the end of the game
    set(CURLOPT_PROTOCOLS_STR, "http");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, MostRedirections);
    set(CURLOPT_CONNECTTIMEOUT, ConnectSeconds);
    set(CURLOPT_LOW_SPEED_LIMIT, SlowestSpeed);
    set(CURLOPT_LOW_SPEED_TIME, SlowSeconds);
    // A hundred of them are read before the library looks at the speed.
    set(CURLOPT_BUFFERSIZE, speed == 0 ? 200L * 1024 : long(speed) * 1024 / 100);
    set(CURLOPT_MAX_RECV_SPEED_LARGE, curl_off_t(speed) * 1024);
    Begin();
}

HttpRequest::~HttpRequest()
{
    curl_multi_remove_handle(Session.Transfers, Transfer);
    curl_easy_cleanup(Transfer);
}

void HttpRequest::Begin()
{
    ++Attempts;
    KnowsHead = false;
    HeadSize = 0;
    Verdict.reset();
    Position = File.GetSize();
    const std::string range = std::to_string(Position) + "-";
    // Asks for the rest: with 1000 bytes there the range is "1000-". Null also takes away the
    // range of an earlier attempt, after which the file may have been emptied.
    curl_easy_setopt(Transfer, CURLOPT_RANGE, Position == 0 ? nullptr : range.c_str());
    curl_multi_add_handle(Session.Transfers, Transfer);
}

void HttpRequest::End(int code)
{
    if (code == CURLE_OK)
    {
        ReadHead(); // of an answer without a body
    }
    // It has to be out before Begin() can add it again.
    curl_multi_remove_handle(Session.Transfers, Transfer);
    DownloadErrorCode result = Verdict.value_or(Translate(CURLcode(code)));
    // A server may send less than the rest. With 200 bytes there, "bytes 200-499/1000" ends well
    // at Position 500, so CutOff makes the next attempt go on from 500. A Total of 0 is unknown
    // and cannot be checked.
    if (!Verdict && result == Complete && Total != 0 && Position != Total)
    {
        result = CutOff; // it was a part, and not the last one
    }
    if (Attempts < MostAttempts && std::ranges::find(WorthAnotherAttempt, result) != std::end(WorthAnotherAttempt))
    {
        Begin();
    }
    else
    {
        Result = result;
    }
}

// Once, before the first byte is taken. False when none is.
bool HttpRequest::ReadHead()
{
    // Later calls repeat the first decision; Begin() makes it open again.
    if (std::exchange(KnowsHead, true))
    {
        return !Verdict;
    }
    long status = 0;
    curl_off_t length = -1;
    curl_easy_getinfo(Transfer, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(Transfer, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    Status = uint32_t(status);
    if (Status == 200) // all of it, whatever was asked for
    {
        Position = 0;
        // libcurl gives -1 for an unknown length, which becomes the 0 of an untold total.
        Total = uint64_t(std::max<curl_off_t>(length, 0));
        Verdict = File.Reset() ? std::nullopt : std::optional(NotWritten);
    }
    else if (Status == 206 || (Status == 416 && Position != 0))
    {
        ReadRange();
    }
    else
    {
        Verdict = BadStatus;
    }
    return !Verdict;
}

// A part has to begin where the file ends; else the next attempt begins anew. There may be nothing left to send.
void HttpRequest::ReadRange()
{
    curl_header* range = nullptr;
    // The -1 means the last answer, since redirections have heads of their own.
    const bool isTold = curl_easy_header(Transfer, "Content-Range", 0, CURLH_HEADER, -1, &range) == CURLHE_OK;
    uint64_t first = 0, last = 0;
    bool fits;
    if (Status == 416)
    {
        fits = !isTold || (sscanf(range->value, "bytes */%" SCNu64, &Total) == 1 && Total == Position);
        // Take() now refuses the body of this answer, which is no part of the file, and End()
        // reports Complete in spite of the write error that follows.
        Verdict = Complete;
    }
    else
    {
        constexpr char format[] = "bytes %" SCNu64 "-%" SCNu64 "/%" SCNu64;
        fits = isTold && sscanf(range->value, format, &first, &last, &Total) == 3 && first == Position;
    }
    if (!fits)
    {
        // The emptied file makes the next attempt start at 0. If it cannot be emptied, NotWritten
        // rules out another attempt.
        Verdict = File.Reset() ? BadRange : NotWritten;
    }
}

size_t HttpRequest::Take(std::span<const std::byte> bytes)
{
    if (!ReadHead())
    {
        return 0;
    }
    const DownloadErrorCode written = File.Write(bytes);
    if (written != Complete)
    {
        Verdict = written;
        return 0;
    }
    Position += bytes.size();
    Received += bytes.size();
    return bytes.size();
}
