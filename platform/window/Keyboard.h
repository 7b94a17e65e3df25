#pragma once

#include <cstdint>
#include <functional>
#include <SDL.h>

// Gets the window's messages.
using MessageReceiver = std::function<void(uint32_t message, uintptr_t wParam, intptr_t lParam)>;

// A key that went down or up. Keys that the game has no code for are left out.
void TranslateKey(const SDL_KeyboardEvent& key, const MessageReceiver& receiver);

// What was typed or chosen in an input method.
void TranslateText(const char* utf8, const MessageReceiver& receiver);
