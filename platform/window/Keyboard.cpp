#include "platform/window/Keyboard.h"

#include "platform/Text.h"
#include "platform/WindowMessages.h"

#include <algorithm>

namespace
{
// The left one alone: the right one writes further characters on many keyboards.
constexpr int CommandAlt = KMOD_LALT;

// A typed character has a scan code in bits 16 to 23. The game ignores one whose lParam is 1 alone.
constexpr intptr_t Typed = 1 << 16;

struct Key
{
    SDL_Keycode Symbol;
    uint8_t Code;
    uint8_t CodeWithoutNumLock = Code;
};
constexpr Key Keys[] = {{SDLK_BACKSPACE, 0x08},    {SDLK_TAB, 0x09},          {SDLK_RETURN, 0x0D},
                        {SDLK_KP_ENTER, 0x0D},     {SDLK_LSHIFT, 0x10},       {SDLK_RSHIFT, 0x10},
                        {SDLK_LCTRL, 0x11},        {SDLK_RCTRL, 0x11},        {SDLK_LALT, 0x12},
                        {SDLK_RALT, 0x12},         {SDLK_PAUSE, 0x13},        {SDLK_CAPSLOCK, 0x14},
                        {SDLK_ESCAPE, 0x1B},       {SDLK_SPACE, 0x20},        {SDLK_PAGEUP, 0x21},
                        {SDLK_PAGEDOWN, 0x22},     {SDLK_END, 0x23},          {SDLK_HOME, 0x24},
                        {SDLK_LEFT, 0x25},         {SDLK_UP, 0x26},           {SDLK_RIGHT, 0x27},
                        {SDLK_DOWN, 0x28},         {SDLK_PRINTSCREEN, 0x2C},  {SDLK_INSERT, 0x2D},
                        {SDLK_DELETE, 0x2E},       {SDLK_KP_0, 0x60, 0x2D},   {SDLK_KP_1, 0x61, 0x23},
                        {SDLK_KP_2, 0x62, 0x28},   {SDLK_KP_3, 0x63, 0x22},   {SDLK_KP_4, 0x64, 0x25},
                        {SDLK_KP_5, 0x65, 0x0C},   {SDLK_KP_6, 0x66, 0x27},   {SDLK_KP_7, 0x67, 0x24},
                        {SDLK_KP_8, 0x68, 0x26},   {SDLK_KP_9, 0x69, 0x21},   {SDLK_KP_MULTIPLY, 0x6A},
                        {SDLK_KP_PLUS, 0x6B},      {SDLK_KP_MINUS, 0x6D},     {SDLK_KP_PERIOD, 0x6E, 0x2E},
                        {SDLK_KP_DIVIDE, 0x6F},    {SDLK_F1, 0x70},           {SDLK_F2, 0x71},
                        {SDLK_F3, 0x72},           {SDLK_F4, 0x73},           {SDLK_F5, 0x74},
                        {SDLK_F6, 0x75},           {SDLK_F7, 0x76},           {SDLK_F8, 0x77},
                        {SDLK_F9, 0x78},           {SDLK_F10, 0x79},          {SDLK_F11, 0x7A},
                        {SDLK_F12, 0x7B},          {SDLK_NUMLOCKCLEAR, 0x90}, {SDLK_SCROLLLOCK, 0x91},
                        {SDLK_SEMICOLON, 0xBA},    {SDLK_EQUALS, 0xBB},       {SDLK_COMMA, 0xBC},
                        {SDLK_MINUS, 0xBD},        {SDLK_PERIOD, 0xBE},       {SDLK_SLASH, 0xBF},
                        {SDLK_BACKQUOTE, 0xC0},    {SDLK_LEFTBRACKET, 0xDB},  {SDLK_BACKSLASH, 0xDC},
                        {SDLK_RIGHTBRACKET, 0xDD}, {SDLK_QUOTE, 0xDE}};

// 0 for a key without one. Digits go by their place, since some keyboards write them with shift; letters go by what
// is printed on the key, or by their place when that is no Latin letter.
uint8_t VirtualKey(const SDL_Keysym& key)
{
    if (key.scancode >= SDL_SCANCODE_1 && key.scancode <= SDL_SCANCODE_0)
    {
        return uint8_t('0' + (key.scancode - SDL_SCANCODE_1 + 1) % 10);
    }
    if (key.sym >= SDLK_a && key.sym <= SDLK_z)
    {
        return uint8_t('A' + key.sym - SDLK_a);
    }
    const Key* found = std::ranges::find(Keys, key.sym, &Key::Symbol);
    if (found != std::end(Keys))
    {
        return key.mod & KMOD_NUM ? found->Code : found->CodeWithoutNumLock;
    }
    if (key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z)
    {
        return uint8_t('A' + key.scancode - SDL_SCANCODE_A);
    }
    return 0;
}

// SDL reports only printable characters as text; 0 for a key that gives no other.
uint8_t ControlCharacter(uint8_t key, int modifiers)
{
    if (modifiers & KMOD_CTRL)
    {
        return key >= 'A' && key <= 'Z' ? key - 'A' + 1 : 0;
    }
    return key == '\b' || key == '\t' || key == '\r' || key == 0x1B ? key : 0;
}
}

void TranslateKey(const SDL_KeyboardEvent& key, const MessageReceiver& receiver)
{
    uint8_t code = VirtualKey(key.keysym);
    if (code == 0)
    {
        return;
    }
    int modifiers = key.keysym.mod | (key.keysym.sym == SDLK_LALT ? CommandAlt : 0);
    bool system = (modifiers & CommandAlt) && !(modifiers & KMOD_CTRL);
    if (key.type == SDL_KEYUP)
    {
        receiver(system ? WM_SYSKEYUP : WM_KEYUP, code, 0);
        return;
    }
    receiver(system ? WM_SYSKEYDOWN : WM_KEYDOWN, code, key.repeat ? KeyRepeats : 0);
    uint8_t character = system ? 0 : ControlCharacter(code, modifiers);
    if (character != 0)
    {
        receiver(WM_CHAR, character, Typed);
    }
}

void TranslateText(const char* utf8, const MessageReceiver& receiver)
{
    if (SDL_GetModState() & (KMOD_CTRL | CommandAlt))
    {
        return; // a command; the key has told
    }
    for (char16_t unit : Utf8ToWide(utf8))
    {
        receiver(unit < 0x80 ? WM_CHAR : WM_IME_CHAR, unit, Typed);
    }
}
