#pragma once

#include <cstdint>

// The messages between the host's window and the game. Mouse positions are two signed 16-bit numbers in lParam, x low
// and y high, in client pixels.
enum WindowMessage : uint32_t
{
    WM_DESTROY = 2,
    WM_MOVE = 3,
    WM_SIZE = 5, // lParam: width low, height high
    WM_KILLFOCUS = 8,
    WM_CLOSE = 16, // a request; the window stays until the game posts WM_DESTROY
    WM_SETCURSOR = 0x20,
    WM_KEYDOWN = 0x100, // wParam: virtual key code; lParam: KeyRepeats
    WM_KEYUP = 0x101,
    WM_CHAR = 0x102, // ASCII only; lParam is never 1
    WM_SYSKEYDOWN = 0x104,
    WM_SYSKEYUP = 0x105,
    WM_MOUSEMOVE = 0x200,
    WM_LBUTTONDOWN = 0x201,
    WM_LBUTTONUP = 0x202,
    WM_LBUTTONDBLCLK = 0x203,
    WM_RBUTTONDOWN = 0x204,
    WM_RBUTTONUP = 0x205,
    WM_RBUTTONDBLCLK = 0x206,
    WM_MBUTTONDOWN = 0x207,
    WM_MBUTTONUP = 0x208,
    WM_MBUTTONDBLCLK = 0x209,
    WM_MOUSEWHEEL = 0x20A,       // wParam: signed steps of 120 in the high word
    WM_IME_CHAR = 0x286,         // every other character, one message for each UTF-16 unit
    WM_DEVICE_RESET = 3034,      // wParam: 0 before a lost device is reset, 1 after
    WM_CONNECTION_LOST = 0x103FF // the host hands it back to the game
};

// That of a key which the player holds.
constexpr intptr_t KeyRepeats = 1 << 30;

// Milliseconds. Two presses that are closer are one double click.
constexpr uint64_t DoubleClickTime = 500;

// Two signed 16-bit numbers in one parameter.
constexpr intptr_t PackWords(int32_t low, int32_t high)
{
    return intptr_t(uint32_t(uint16_t(high)) << 16 | uint16_t(low));
}
constexpr int16_t LowWord(intptr_t parameter)
{
    return int16_t(parameter);
}
constexpr int16_t HighWord(intptr_t parameter)
{
    return int16_t(parameter >> 16);
}
