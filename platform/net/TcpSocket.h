#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

// A TCP connection whose thread never waits, but where it is asked to.
class TcpSocket
{
public:
    TcpSocket() = default;
    // Takes over an accepted connection, which does not block.
    explicit TcpSocket(int handle) : Handle(handle) {}
    ~TcpSocket() { Close(); }
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;

    // To an IPv4 address as dotted text. Gives EINPROGRESS until the other side has answered, so call it again then; 0
    // once the connection stands, and else the reason why there is none. Waits for `patience` milliseconds of real time
    // at most.
    int Connect(const std::string& address, uint16_t port, int patience);
    void Close();

    // Keeps what the network does not take at once, until Flush() finds room for it.
    void Send(std::span<const std::byte> bytes);
    void Flush();

    // How many bytes came, 0 when none are there; nothing once the connection has ended and all was received.
    std::optional<size_t> Receive(std::span<std::byte> room);

    // Waits in real time until Receive() has something to tell, and sends meanwhile. Only with a connection.
    void AwaitBytes();

    // For poll(); -1 without a connection.
    int GetHandle() const { return Handle; }

private:
    int Handle = -1;
    std::vector<std::byte> Unsent;
};
