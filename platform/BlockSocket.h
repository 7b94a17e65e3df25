#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

// What the game and programs of its own tell each other: blocks of bytes, each behind its size.
bool SendBlock(int socket, std::span<const std::byte> block);
// Nothing when the other side has ended or the socket's time is up.
std::optional<std::vector<std::byte>> ReceiveBlock(int socket);
