/*
 * Turns a script of mouse, keyboard and picture commands into steps, each with the frame it is due
 * in and its SDL events. ReadInput hands the lines one by one to a single InputReader; its Take
 * checks the frame, appends a step and lets the Actions table choose the method that reads the
 * rest. Those methods write to the latest step, so it has to be appended before they run. The
 * mouse position and the held modifiers pass from one line to the next.
 */
#include "host/Input.h"

#include "Lib_Base/Inc/Strings.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <string>
#include <utility>

namespace
{
struct Button
{
    std::string_view Name;
    uint8_t Number;
};
constexpr Button Buttons[] = {{"left", SDL_BUTTON_LEFT}, {"middle", SDL_BUTTON_MIDDLE}, {"right", SDL_BUTTON_RIGHT}};

// What a key adds to the modifier state while it is down; left and right keys have flags of their
// own.
struct Modifier
{
    SDL_Scancode Key;
    uint16_t Flag;
};
constexpr Modifier Modifiers[] = {{SDL_SCANCODE_LSHIFT, KMOD_LSHIFT}, {SDL_SCANCODE_RSHIFT, KMOD_RSHIFT},
                                  {SDL_SCANCODE_LCTRL, KMOD_LCTRL},   {SDL_SCANCODE_RCTRL, KMOD_RCTRL},
                                  {SDL_SCANCODE_LALT, KMOD_LALT},     {SDL_SCANCODE_RALT, KMOD_RALT}};

using Words = std::vector<std::string_view>;

// All up to the first that begins a comment.
Words GetWords(std::string_view line)
{
    // The words are views into the line, which has to outlive them.
    Words words = SplitString(line, " \t\r");
    // Only a # at the start of a word counts: "a#b" stays whole.
    auto comment = std::ranges::find_if(words, [](std::string_view word) { return word.starts_with('#'); });
    words.erase(comment, words.end());
    return words;
}

// With what stands between them.
std::string Join(const Words& words)
{
    // Needs at least one word, and all of them from the same line. Two spaces in between stay two,
    // which matters for typed text and file names.
    return std::string(words.front().data(), words.back().data() + words.back().size());
}

// False for a word that is more than a number, or whose number does not fit.
template <typename Number>
bool Read(std::string_view word, Number& number)
{
    // "12x" leaves a rest, and 40000 is out of range for an int16_t. from_chars takes no plus sign
    // either, so Take has to cut it off.
    auto [rest, error] = std::from_chars(word.begin(), word.end(), number);
    return rest == word.end() && error == std::errc();
}

// Takes one line after the other, and knows how each leaves the mouse and the keyboard.
class InputReader
{
public:
    explicit InputReader(std::vector<InputStep>& steps) : Steps(steps) {}

    // False when it makes no sense.
    bool Take(std::string_view line, const std::string& place);

private:
    struct Action
    {
        std::string_view Name;
        bool (InputReader::*Take)(const Action& action, const Words& words); // at least one
        std::vector<uint32_t> Events;                                        // of the button or the key
    };
    static const Action Actions[];

    bool TakeMouse(const Action& action, const Words& words);
    bool TakeWheel(const Action& action, const Words& words);
    bool TakeKey(const Action& action, const Words& words);
    bool TakeText(const Action& action, const Words& words);
    bool TakePicture(const Action& action, const Words& words);
    bool TakeAwaited(const Action& action, const Words& words);

    SDL_Event& Add(uint32_t type);

    std::vector<InputStep>& Steps;
    // Where the last mouse line left the pointer; the next motion is relative to it.
    int16_t X = 0, Y = 0;
    // Modifiers that are still down after the lines so far.
    uint16_t Held = KMOD_NONE;
};

// Actions that share a method differ in their events: click goes down and up, press only down, and
// move has none, so that it leaves just the motion.
const InputReader::Action InputReader::Actions[] = {
    {"move", &InputReader::TakeMouse, {}},
    {"click", &InputReader::TakeMouse, {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}},
    {"press", &InputReader::TakeMouse, {SDL_MOUSEBUTTONDOWN}},
    {"release", &InputReader::TakeMouse, {SDL_MOUSEBUTTONUP}},
    {"wheel", &InputReader::TakeWheel, {}},
    {"key", &InputReader::TakeKey, {SDL_KEYDOWN, SDL_KEYUP}},
    {"down", &InputReader::TakeKey, {SDL_KEYDOWN}},
    {"up", &InputReader::TakeKey, {SDL_KEYUP}},
    {"type", &InputReader::TakeText, {}},
    {"picture", &InputReader::TakePicture, {}},
    {"await", &InputReader::TakeAwaited, {}},
};

bool InputReader::Take(std::string_view line, const std::string& place)
{
    Words words = GetWords(line);
    if (words.empty())
    {
        return true;
    }
    const uint64_t latest = Steps.empty() ? 0 : Steps.back().Frame;
    const bool isLater = words[0].starts_with('+'); // than the line before
    InputStep step{};
    if (words.size() > 1 && words[1] == "page")
    {
        // With "page" gone, the action and its arguments have the same places as in a line without
        // it.
        words.erase(words.begin() + 1);
        step.OnPage = true;
    }
    if (words.size() < 3 || !Read(words[0].substr(isLater), step.Frame))
    {
        return false;
    }
    // After a line for frame 100, "+20" means 120 and "+0" means 100 again, while a plain 90 is
    // refused below.
    step.Frame += isLater ? latest : 0;
    // HostWindow counts frames from 1 and looks only at the next step, so a step whose frame had
    // gone by would hold up those behind it.
    if (step.Frame < std::max<uint64_t>(latest, 1))
    {
        return false;
    }
    step.Line = place + ": " + std::string(line);
    Steps.push_back(std::move(step));
    const Action* action = std::ranges::find(Actions, words[1], &Action::Name);
    return action != std::end(Actions) && (this->*action->Take)(*action, {words.begin() + 2, words.end()});
}

// [BUTTON] X Y
bool InputReader::TakeMouse(const Action& action, const Words& words)
{
    const Button* button = std::ranges::find(Buttons, words[0], &Button::Name);
    // The button may be left out, so this is the index of X: 0 in "10 20", 1 in "right 10 20".
    size_t place = button == std::end(Buttons) ? 0 : 1;
    int16_t x, y;
    if (words.size() != place + 2 || !Read(words[place], x) || !Read(words[place + 1], y))
    {
        return false;
    }
    // The pointer moves before a button changes. After "move 100 50", "click right 110 45" gives a
    // motion by 10 and -5, then the right button down and up at 110, 45.
    SDL_MouseMotionEvent& motion = Add(SDL_MOUSEMOTION).motion;
    motion.x = x;
    motion.y = y;
    motion.xrel = x - std::exchange(X, x);
    motion.yrel = y - std::exchange(Y, y);
    for (uint32_t type : action.Events)
    {
        SDL_MouseButtonEvent& event = Add(type).button;
        event.button = place == 0 ? SDL_BUTTON_LEFT : button->Number;
        event.clicks = 1;
        event.x = x;
        event.y = y;
    }
    return true;
}

// STEPS, away from the player
bool InputReader::TakeWheel(const Action&, const Words& words)
{
    int16_t steps;
    if (words.size() != 1 || !Read(words[0], steps))
    {
        return false;
    }
    Add(SDL_MOUSEWHEEL).wheel.y = steps;
    return true;
}

// NAME; of two keys the left one needs no "Left".
bool InputReader::TakeKey(const Action& action, const Words& words)
{
    std::string name = Join(words);
    if (SDL_GetScancodeFromName(name.c_str()) == SDL_SCANCODE_UNKNOWN)
    {
        // SDL has no key named "Shift", but one named "Left Shift".
        name = "Left " + name;
    }
    SDL_Scancode key = SDL_GetScancodeFromName(name.c_str());
    const Modifier* modifier = std::ranges::find(Modifiers, key, &Modifier::Key);
    int flag = modifier == std::end(Modifiers) ? 0 : modifier->Flag;
    for (uint32_t type : action.Events)
    {
        // Changed before the event is made, so the press of a modifier already carries its flag
        // and the release no longer does. Keys between "down Shift" and "up Shift" carry it, too;
        // their own flag is 0 and changes nothing.
        Held = uint16_t(type == SDL_KEYDOWN ? Held | flag : Held & ~flag);
        Add(type).key.keysym = {key, SDL_GetKeyFromName(name.c_str()), Held, 0};
    }
    return key != SDL_SCANCODE_UNKNOWN;
}

// One event for each character, as a keyboard gives them.
bool InputReader::TakeText(const Action&, const Words& words)
{
    std::string text = Join(words);
    for (size_t start = 0, end; start < text.size(); start = end)
    {
        end = start + 1;
        // Bytes of the form 10xxxxxx continue a UTF-8 character: of "aé", the first event gets one
        // byte and the second two.
        while (end < text.size() && (text[end] & 0xC0) == 0x80)
        {
            ++end;
        }
        SDL_TextInputEvent& event = Add(SDL_TEXTINPUT).text;
        // copy adds no terminator; the last byte is left alone and is still zero from Add.
        text.copy(event.text, std::min(end - start, sizeof(event.text) - 1), start);
    }
    return true;
}

// FILE, from the folder of the caller on
bool InputReader::TakePicture(const Action&, const Words& words)
{
    // Made absolute now, so that a later change of the working directory does not matter.
    Steps.back().Picture = std::filesystem::absolute(Join(words));
    return true;
}

// LEFT TOP RIGHT BOTTOM FILE
bool InputReader::TakeAwaited(const Action& action, const Words& words)
{
    // HostWindow tells by Awaited whether to compare the screen with the picture or to write it.
    Window::Area& area = Steps.back().Awaited.emplace();
    // The count comes first, since the words after it are read by index.
    return words.size() > 4 && Read(words[0], area.Left) && Read(words[1], area.Top) && Read(words[2], area.Right) &&
           Read(words[3], area.Bottom) && TakePicture(action, {words.begin() + 4, words.end()});
}

SDL_Event& InputReader::Add(uint32_t type)
{
    // The new event is all zeros, so callers set just what differs. The reference holds until the
    // next Add, which may move the events.
    SDL_Event& event = Steps.back().Events.emplace_back();
    event.type = type;
    return event;
}
}

bool ReadInput(const char* file, std::vector<InputStep>& steps)
{
    std::ifstream input(file);
    InputReader reader(steps);
    std::string line;
    for (int number = 1; std::getline(input, line); ++number)
    {
        const std::string place = file + (", line " + std::to_string(number));
        if (!reader.Take(line, place))
        {
            fprintf(stderr, "%s makes no sense: %s\n", place.c_str(), line.c_str());
            return false;
        }
    }
    // getline also stops when the file could not be opened or read; only its end counts as
    // success. An empty file is one, without steps.
    return input.eof();
}
