/*
 * Runs a small HTTP server on this machine that hands out stored texts, files of a folder and
 * answers of the caller's making. One thread accepts connections, and each connection has its own
 * Talk, which reads requests; Handle chooses the source and Give sends the content at the set
 * speed. Lock guards what they share with the caller: the sources, the counts and the list of
 * connections. The destructor stops the accepting first and then the talks.
 */
#include "practice/server/Downloads.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"

#include <arpa/inet.h>
#include <fstream>
#include <memory>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sstream>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
// "Old%20Boat" is "Old Boat".
std::string Unescape(std::string_view address)
{
    std::string path;
    for (size_t i = 0; i < address.size(); ++i)
    {
        const bool isCode = address[i] == '%';
        path += isCode ? char(std::stoi(std::string(address.substr(i + 1, 2)), nullptr, 16)) : address[i];
        i += isCode ? 2 : 0;
    }
    return path;
}
}

PracticeDownloads::PracticeDownloads(uint32_t speed)
    : Speed(speed), Listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    // The port stays 0, so the system picks a free one, and getsockname finds out which.
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(Listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(Listener, 16) != 0 ||
        getsockname(Listener, reinterpret_cast<sockaddr*>(&address), &size) != 0)
    {
        throw std::system_error(errno, std::generic_category(), "download server");
    }
    Port = ntohs(address.sin_port);
    Accepting = std::jthread([this] { Accept(); });
}

PracticeDownloads::~PracticeDownloads()
{
    // This wakes accept4, which fails and ends its loop. After the join no connection can be
    // added, so the list below is complete.
    shutdown(Listener, SHUT_RDWR);
    Accepting.join();
    {
        std::scoped_lock guard(Lock);
        for (const int connection : Connections)
        {
            shutdown(connection, SHUT_RDWR);
        }
    }
    // Not under the lock: a talk needs it to take itself off the list and end.
    Talks.clear();
    close(Listener);
}

std::string PracticeDownloads::GetAddress() const
{
    return Format("http://127.0.0.1:%u/", Port);
}

void PracticeDownloads::Put(const std::string& path, std::string content)
{
    std::scoped_lock guard(Lock);
    Contents[path] = std::move(content);
}

void PracticeDownloads::On(const std::string& path, Answer answer)
{
    std::scoped_lock guard(Lock);
    Answers[path] = std::move(answer);
}

uint32_t PracticeDownloads::CountRequests(const std::string& path)
{
    std::scoped_lock guard(Lock);
    return Requests[path];
}

void PracticeDownloads::Serve(const fs::path& folder)
{
    std::scoped_lock guard(Lock);
    Folder = folder;
}

void PracticeDownloads::Accept()
{
    for (int connection; (connection = accept4(Listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;)
    {
        constexpr int on = 1;
        setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        std::scoped_lock guard(Lock);
        Connections.push_back(connection);
        Talks.emplace_back([this, connection] { Talk(connection); });
    }
}

void PracticeDownloads::Talk(int connection)
{
    std::string received;
    char piece[4096];
    bool isOpen = true;
    while (isOpen)
    {
        const size_t end = received.find("\r\n\r\n");
        if (end == received.npos)
        {
            const ssize_t count = recv(connection, piece, sizeof piece, 0);
            isOpen = count > 0;
            received.append(piece, size_t(std::max<ssize_t>(count, 0)));
            continue;
        }
        Request request;
        // "GET /Old%20Boat HTTP/1.1" gives "Old Boat": paths have no leading slash, and those for
        // Put and On must not have one either.
        const size_t start = received.find('/') + 1;
        request.Path = Unescape(received.substr(start, received.find(' ', start) - start));
        // Without the header range is npos, and one behind end belongs to the next request;
        // neither is less than end. Of "bytes=400-" only the 400 is read.
        if (const size_t range = received.find("Range: bytes="); range < end)
        {
            request.From = strtoull(&received[range + 13], nullptr, 10);
        }
        // What came behind the head stays, as the next request may already have begun.
        received.erase(0, end + 4);
        request.Send = [&](std::string_view bytes)
        {
            while (isOpen && !bytes.empty())
            {
                // send may take only a part, so the rest is tried again. MSG_NOSIGNAL turns a
                // closed connection into an error here instead of a signal that would end the
                // program.
                const ssize_t count = send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL);
                isOpen = count > 0;
                bytes.remove_prefix(size_t(std::max<ssize_t>(count, 0)));
            }
            return isOpen;
        };
        Handle(request);
        std::scoped_lock guard(Lock);
        isOpen = isOpen && !Answers.contains(request.Path); // who answers otherwise also ends it
    }
    std::scoped_lock guard(Lock);
    // Off the list before it is closed, and both under the lock, so that the destructor cannot
    // shut down a number that the system has given to something else.
    Connections.remove(connection);
    close(connection);
}

void PracticeDownloads::Handle(const Request& request)
{
    Answer answer;
    std::unique_ptr<std::istream> content;
    {
        // The lock covers the choice alone; sending may take long and would hold up the other
        // talks.
        std::scoped_lock guard(Lock);
        ++Requests[request.Path];
        if (const Answer* own = FindMapValue(Answers, request.Path))
        {
            answer = *own;
        }
        else if (const std::string* known = FindMapValue(Contents, request.Path))
        {
            content = std::make_unique<std::istringstream>(*known);
        }
        else if (!Folder.empty() && fs::is_regular_file(Folder / request.Path))
        {
            content = std::make_unique<std::ifstream>(Folder / request.Path, std::ios::binary);
        }
    }
    if (answer)
    {
        answer(request);
    }
    else if (content)
    {
        Give(request, *content);
    }
    else
    {
        request.Send("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    }
}

void PracticeDownloads::Give(const Request& request, std::istream& content) const
{
    constexpr size_t largestPiece = 1 << 18, piecesInSecond = 20;
    const auto size = uint64_t(content.seekg(0, std::ios::end).tellg());
    content.seekg(std::streamoff(std::min(request.From, size)));
    // From 0 even empty content is a 200, while 1000 bytes asked for from 1000 are a 416.
    if (request.From != 0 && request.From >= size)
    {
        request.Send(Format(
            "HTTP/1.1 416 Range Not Satisfiable\r\nContent-Length: 0\r\nContent-Range: bytes */%u\r\n\r\n", size));
        return;
    }
    // 1000 bytes asked for from 400 give the length 600 and the range 400-999/1000.
    std::string sent =
        request.From == 0
            ? Format("HTTP/1.1 200 OK\r\nContent-Length: %u\r\n\r\n", size)
            : Format("HTTP/1.1 206 Partial Content\r\nContent-Length: %u\r\nContent-Range: bytes %u-%u/%u\r\n\r\n",
                     size - request.From, request.From, size - 1, size);
    // Speed counts units of 1024 bytes in a second: 200 makes pieces of 10240 bytes, one every 50
    // milliseconds. With 0 they have 262144 bytes and follow without a pause.
    const size_t head = sent.size(), piece = Speed == 0 ? largestPiece : Speed * 1024 / piecesInSecond;
    sent.resize(head + piece);
    content.read(&sent[head], std::streamsize(piece)); // small files go with their head
    bool isRead = request.Send({sent.data(), head + size_t(content.gcount())});
    while (isRead && content)
    {
        if (Speed != 0)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1000 / piecesInSecond));
        }
        // The last read comes up short and makes the stream false, which ends the loop; gcount
        // tells how much of the buffer is new.
        content.read(sent.data(), std::streamsize(piece));
        isRead = request.Send({sent.data(), size_t(content.gcount())});
    }
}
