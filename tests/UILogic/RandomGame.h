#pragma once

#include "core/config/FrameInfo.h"
#include "core/message/MessageBox.h"
#include "platform/VirtualKeys.h"
#include "session/KeepLiveManager.h"
#include "Show/GraphicsManager.h"
#include "tests/GlWindow.h"
#include "tests/UILogic/InterfaceGame.h"

#include <algorithm>
#include <random>

// Each frame waits for the server and for the map, so that every run of a game is the same.
class SteppingWindow final : public GlWindow
{
public:
    uint32_t FrameMilliseconds() const override { return FrameInfo::StepTime; }
    Point CursorPosition() const override { return Cursor; }

    Point Cursor{};
};

// What the camera looks at, and which ends after the game.
struct Screen
{
    ~Screen() { GraphicsManager::Destroy(); }

    SteppingWindow Window;
};

// Throws the dice: --gtest_shuffle --gtest_repeat=N does so N times in other ways.
class Dice
{
protected:
    uint32_t Any(uint32_t count) { return uint32_t(Random() % count); }
    template <typename Value, size_t Count>
    Value AnyOf(const Value (&values)[Count])
    {
        return values[Any(Count)];
    }

    std::mt19937 Random{uint32_t(testing::UnitTest::GetInstance()->random_seed())};
};

// The practice game, in which anything happens at any time.
class RandomGame : public InterfaceGame, protected Dice
{
protected:
    using InterfaceGame::InterfaceGame;

    // What it hears there names objects and players that nobody has.
    void EnterWorld()
    {
        InterfaceGame::EnterWorld();
        Server.SetKnownIds({});
    }

    // On a part of a window that is open, or on the ground.
    UI::GUIPoint AnyPointOnScreen()
    {
        const UI::IGUIElement* widget = &Interface;
        while (true)
        {
            std::vector<const UI::IGUIElement*> seen;
            std::ranges::copy_if(widget->GetChildren(), std::back_inserter(seen), &UI::IGUIElement::IsVisible);
            if (seen.empty() || (widget != &Interface && Any(5) == 0))
            {
                const UI::GUIRect rect = widget->GetRect().CutTo(Interface.GetRect());
                return {rect.Left + float(Any(uint32_t(std::max(rect.GetWidth(), 0.0f)) + 1)),
                        rect.Top + float(Any(uint32_t(std::max(rect.GetHeight(), 0.0f)) + 1))};
            }
            widget = seen[Any(uint32_t(seen.size()))];
        }
    }

    // Before he does anything: whoever is asked something can read it, and does not want to leave the game.
    void Stay()
    {
        constexpr int32_t box = 445000, words = 3;
        EXPECT_TRUE(!GetMessageBox().IsVisible() || !Widget(box).GetChild(words)->GetText().empty());
        if (GetMessageBox().GetSink() == &KeepLiveManager::Instance())
        {
            GetMessageBox().Close();
        }
    }

    // Those of the bar, of windows and of what is typed. Some are held.
    void PressAnyKey()
    {
        const auto key =
            AnyOf<uint32_t>({'B', 'C', 'K', 'Q', VK_RETURN, VK_ESCAPE, VK_TAB, '1' + Any(6), VK_F1 + Any(6)});
        Machine.OnMessage(WM_KEYDOWN, key, 0);
        Any(4) == 0 ? Machine.OnMessage(WM_KEYDOWN, key, KeyRepeats) : void();
        Any(10) != 0 ? Machine.OnMessage(WM_KEYUP, key, 0) : void();
    }

    // Anything that may happen.
    virtual void Act() {}
    // In the middle of what the game tells, too.
    void ActInside()
    {
        constexpr uint32_t deepest = 3;
        if (Depth < deepest && Any(10) == 0)
        {
            ++Depth;
            Act();
            --Depth;
        }
    }

    uint32_t Depth = 0; // of Act
};
