/*
 * Listens on a loopback port that the system picks and at once connects to itself, so that the
 * queue of length 0 is taken up and later connections wait unanswered. Accept takes one out and so
 * makes room.
 */
#pragma once

#include "platform/net/TcpSocket.h"

#include <arpa/inet.h>
#include <memory>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

// A computer that swallows what is sent to it: it listens, but its queue is full.
class SilentServer
{
public:
    SilentServer() : Listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        sockaddr_in address = {};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof(address);
        auto* place = reinterpret_cast<sockaddr*>(&address);
        // The order matters: getsockname fills in the port that was picked, which Connect needs
        // and Port keeps.
        if (bind(Listener, place, size) != 0 || listen(Listener, 0) != 0 || getsockname(Listener, place, &size) != 0 ||
            Filling.Connect("127.0.0.1", Port = ntohs(address.sin_port), 1000) != 0)
        {
            throw std::system_error(errno, std::generic_category(), "The silent server cannot listen");
        }
    }
    ~SilentServer() { close(Listener); }

    uint16_t GetPort() const { return Port; }

    // The next connection in the queue.
    std::unique_ptr<TcpSocket> Accept()
    {
        // The first one accepted is Filling's own. SOCK_NONBLOCK holds for the new socket; the
        // call itself waits while the queue is empty.
        return std::make_unique<TcpSocket>(accept4(Listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC));
    }

private:
    int Listener;
    uint16_t Port = 0;
    TcpSocket Filling;
};
