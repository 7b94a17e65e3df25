#pragma once

#include "platform/CursorShape.h"

#include <cstddef>
#include <optional>
#include <span>

// A cursor file, ".cur" or ".ani". Of a picture in several sizes, it takes the one that is nearest to the cursors of
// most desktops. Nothing when the file is damaged.
std::optional<CursorShape> ReadCursorFile(std::span<const std::byte> bytes);
