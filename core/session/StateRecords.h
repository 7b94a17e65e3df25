#pragma once

#include <cstdint>

// Records of the server that lead through the game's states. Each has several observers.
constexpr uint16_t LoginAnswer = 3;      // into the login state
constexpr uint16_t RoleList = 10002;     // into the adapter state
constexpr uint16_t WorldEntered = 10006; // into the main state
constexpr uint16_t LineEntered = 10007;  // the same on another line
