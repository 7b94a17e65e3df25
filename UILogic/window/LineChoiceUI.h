#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/ListChoiceUI.h"

#include <functional>
#include <span>

// The lines of a server, of which the player chooses one.
class LineChoiceUI final : public GameManager, public ListChoiceUI, public Singleton<LineChoiceUI>
{
public:
    void SetUp() override;

    // The answer may come again and again, until somebody hides the window. It is 0 when the player wants to go back.
    using Answer = std::function<void(uint8_t line)>;
    void ShowLines(const std::u16string& server, std::span<const ServerLine> lines, uint8_t chosen, Answer answer);

    // In the world, he can do without an answer: it opens in the middle, and Escape hides it.
    void MoveIntoWorld();

private:
    void OnChosen(int32_t id) override { Tell(uint8_t(id)); }
    void OnReturn() override { Tell(0); }
    void Tell(uint8_t line);

    Answer Told = [](uint8_t) {}; // a script may show the window before anybody asks
};
