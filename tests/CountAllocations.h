#pragma once

#include <cstddef>
#include <functional>

// How often this thread takes memory from the heap during the call. Only sanitized builds can tell.
size_t CountAllocations(const std::function<void()>& call);
