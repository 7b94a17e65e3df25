#include "platform/net/TcpSocket.h"

#include "platform/Clock.h"

#include <arpa/inet.h>
#include <cerrno>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace
{
constexpr uint32_t PollMilliseconds = 5;

// A server that does not confirm what was sent is gone. The system itself would wait a quarter of an hour.
constexpr unsigned UnansweredMilliseconds = 30000;

bool WouldWait(int error)
{
    return error == EAGAIN || error == EINTR;
}

// Waits on the game's clock; 0 or the reason why there is no connection.
int FinishConnect(int handle, uint32_t milliseconds)
{
    uint64_t start = Clock::Milliseconds();
    pollfd waiting = {handle, POLLOUT, 0};
    while (poll(&waiting, 1, 0) <= 0)
    {
        if (Clock::Milliseconds() - start >= milliseconds)
        {
            return ETIMEDOUT;
        }
        Clock::Sleep(PollMilliseconds);
    }
    int error = 0;
    socklen_t size = sizeof(error);
    getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size);
    return error;
}
}

bool TcpSocket::Connect(const std::string& address, uint16_t port, uint32_t milliseconds)
{
    Close();
    sockaddr_in server = {};
    server.sin_family = AF_INET;
    server.sin_port = htons(port);
    if (inet_pton(AF_INET, address.c_str(), &server.sin_addr) != 1)
    {
        errno = EDESTADDRREQ;
        return false;
    }
    Handle = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (Handle < 0)
    {
        return false;
    }
    int error = connect(Handle, reinterpret_cast<sockaddr*>(&server), sizeof(server)) == 0 ? 0 : errno;
    if (error == EINPROGRESS)
    {
        error = FinishConnect(Handle, milliseconds);
    }
    if (error != 0)
    {
        Close();
        errno = error;
        return false;
    }
    int on = 1;
    setsockopt(Handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
    setsockopt(Handle, IPPROTO_TCP, TCP_USER_TIMEOUT, &UnansweredMilliseconds, sizeof(UnansweredMilliseconds));
    return true;
}

void TcpSocket::Close()
{
    if (Handle >= 0)
    {
        close(Handle);
        Handle = -1;
    }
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
    Unsent.erase(Unsent.begin(), Unsent.begin() + ptrdiff_t(sent));
}

void TcpSocket::AwaitBytes()
{
    pollfd waiting = {Handle, POLLIN, 0};
    while (poll(&waiting, 1, PollMilliseconds) <= 0)
    {
        Flush();
    }
}

std::optional<size_t> TcpSocket::Receive(std::span<std::byte> room)
{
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
