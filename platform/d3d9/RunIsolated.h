#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <vector>

// Runs a function in a copy of this process and gives what it returns, or nothing when it crashed or did not end within
// ten seconds. For libraries that broken input can bring down. It must not touch threads, windows or OpenGL.
std::optional<std::vector<std::byte>> RunIsolated(const std::function<std::vector<std::byte>()>& function);
