/*
 * Sends and receives blocks over a socket, each as a 32-bit size followed by its bytes. Both
 * directions loop in MoveAll, since one call may move just a part. The size goes in the machine's
 * own byte order, so both ends must agree on it.
 */
#include "platform/BlockSocket.h"

#include <cerrno>
#include <cstdint>
#include <sys/socket.h>

namespace
{
constexpr uint32_t LargestBlock = 64 << 20;

// `move` sends or receives a part.
template <typename Move>
bool MoveAll(size_t size, Move move)
{
    for (size_t moved = 0; moved < size;)
    {
        ssize_t count = move(moved, size - moved);
        if (count == 0 || (count < 0 && errno != EINTR))
        {
            return false;
        }
        moved += count > 0 ? size_t(count) : 0;
    }
    return true;
}

bool Send(int socket, std::span<const std::byte> bytes)
{
    // MSG_NOSIGNAL turns a closed connection into an error instead of a SIGPIPE that would end the
    // process.
    return MoveAll(bytes.size(),
                   [&](size_t at, size_t size) { return send(socket, bytes.data() + at, size, MSG_NOSIGNAL); });
}

bool Receive(int socket, std::span<std::byte> bytes)
{
    return MoveAll(bytes.size(), [&](size_t at, size_t size) { return recv(socket, bytes.data() + at, size, 0); });
}
}

bool SendBlock(int socket, std::span<const std::byte> block)
{
    auto size = uint32_t(block.size());
    return block.size() <= LargestBlock && Send(socket, std::as_bytes(std::span(&size, 1))) && Send(socket, block);
}

std::optional<std::vector<std::byte>> ReceiveBlock(int socket)
{
    uint32_t size = 0;
    // The size is checked before the memory is taken, so a wrong one can't claim up to 4 GB.
    if (!Receive(socket, std::as_writable_bytes(std::span(&size, 1))) || size > LargestBlock)
    {
        return {};
    }
    std::vector<std::byte> block(size);
    return Receive(socket, block) ? std::optional(std::move(block)) : std::nullopt;
}
