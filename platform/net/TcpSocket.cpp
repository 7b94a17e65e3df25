/*
 * Runs a TCP connection on a non-blocking socket. The first Connect() makes the socket, and
 * further calls ask how the attempt stands until it succeeds or fails. What is sent goes through
 * Unsent, from which Flush() feeds the system in order. A broken connection is reported by
 * Receive() and not by sending.
 */
#include "platform/net/TcpSocket.h"

#include <arpa/inet.h>
#include <cerrno>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace
{
constexpr int PollMilliseconds = 5;

// A server that does not confirm what was sent is gone. The system itself would wait a quarter of an hour.
constexpr unsigned UnansweredMilliseconds = 30000;

bool WouldWait(int error)
{
    return error == EAGAIN || error == EINTR;
}

int BeginConnect(int handle, const std::string& address, uint16_t port)
{
    sockaddr_in server = {};
    server.sin_family = AF_INET;
    server.sin_port = htons(port);
    if (inet_pton(AF_INET, address.c_str(), &server.sin_addr) != 1)
    {
        return EDESTADDRREQ;
    }
    int on = 1;
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
    setsockopt(handle, IPPROTO_TCP, TCP_USER_TIMEOUT, &UnansweredMilliseconds, sizeof(UnansweredMilliseconds));
    return connect(handle, reinterpret_cast<sockaddr*>(&server), sizeof(server)) == 0 ? 0 : errno;
}

int ContinueConnect(int handle, int patience)
{
    pollfd waiting = {handle, POLLOUT, 0};
    // The socket becomes writable when the attempt has ended, well or badly; SO_ERROR then tells
    // which, with 0 for success.
    if (poll(&waiting, 1, patience) <= 0)
    {
        return EINPROGRESS;
    }
    int error = 0;
    socklen_t size = sizeof(error);
    getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size);
    return error;
}
}

int TcpSocket::Connect(const std::string& address, uint16_t port, int patience)
{
    int error = EINPROGRESS;
    if (Handle < 0)
    {
        Handle = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        error = Handle < 0 ? errno : BeginConnect(Handle, address, port);
    }
    if (error == EINPROGRESS)
    {
        error = ContinueConnect(Handle, patience);
    }
    if (error != 0 && error != EINPROGRESS)
    {
        // Without a handle the next Connect() starts afresh with a new socket.
        Close();
    }
    return error;
}

void TcpSocket::Close()
{
    if (Handle >= 0)
    {
        close(Handle);
        Handle = -1;
    }
    // What was meant for this connection must not reach the next one.
    Unsent.clear();
}

void TcpSocket::Send(std::span<const std::byte> bytes)
{
    Unsent.insert(Unsent.end(), bytes.begin(), bytes.end());
    Flush();
}

void TcpSocket::Flush()
{
    size_t sent = 0;
    while (sent < Unsent.size())
    {
        // Without MSG_NOSIGNAL a broken connection would raise SIGPIPE, which ends the process by
        // default.
        ssize_t count = send(Handle, &Unsent[sent], Unsent.size() - sent, MSG_NOSIGNAL);
        if (count < 0 && !WouldWait(errno))
        {
            // The connection has ended. Receive() tells so, after all that the other side sent before.
            sent = Unsent.size();
        }
        if (count <= 0)
        {
            break;
        }
        sent += count;
    }
    // Of 1000 bytes with 600 taken, the last 400 stay. After a lost connection nothing stays.
    Unsent.erase(Unsent.begin(), Unsent.begin() + ptrdiff_t(sent));
}

void TcpSocket::AwaitBytes()
{
    pollfd waiting = {Handle, POLLIN, 0};
    // An end or error of the connection stops the wait, too. A handle of -1 is ignored by poll(),
    // so this would never return.
    while (poll(&waiting, 1, PollMilliseconds) <= 0)
    {
        Flush();
    }
}

std::optional<size_t> TcpSocket::Receive(std::span<std::byte> room)
{
    // The room must not be empty: recv() would give 0, which counts as the end here.
    ssize_t count = recv(Handle, room.data(), room.size(), 0);
    if (count > 0)
    {
        return size_t(count);
    }
    if (count < 0 && WouldWait(errno))
    {
        return 0;
    }
    return {};
}
