#pragma once

#include "platform/Window.h"

#include <cstddef>
#include <span>

// What the window of a page and the program behind it tell each other: events, and one answer to some of them.

struct PageEvent
{
    enum class Kind : uint8_t
    {
        Load,   // Text is the page, the value the file with its letters
        Resize, // X and Y are the new size
        Call,   // Text is the function
        Move,   // the mouse, to X and Y
        Leave,
        Press, // the left button
        Wheel, // Y steps away from the player
        Key,   // X is SDL's code
        Type   // Text
    };
    Kind What;
    int32_t X = 0, Y = 0;
    std::string Text{};
    std::vector<PageCall::Value> Values{};

    // Only then the page may ask something of the game.
    bool IsByHand() const { return What == Kind::Press || What == Kind::Key || What == Kind::Type; }
};

struct PageAnswer
{
    std::vector<PageCall> Calls{};
    std::vector<uint32_t> Pixels{};          // 0xAARRGGBB, the top row first; none when nothing has changed
    std::optional<Window::Area> TextPlace{}; // where the player writes
    std::string Error{};                     // the first of its script
};

std::vector<std::byte> WritePageEvents(std::span<const PageEvent> events);
std::vector<PageEvent> ReadPageEvents(std::span<const std::byte> block);
std::vector<std::byte> WritePageAnswer(const PageAnswer& answer);
// Nothing for a damaged one.
std::optional<PageAnswer> ReadPageAnswer(std::span<const std::byte> block);
