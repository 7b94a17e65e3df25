#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/LayoutWindow.h"

#include <functional>
#include <initializer_list>

// What the player can do about somebody whose name he clicks: one menu for all windows.
class PlayerMenu final : public LayoutWindow, public Singleton<PlayerMenu>
{
public:
    // By their buttons.
    enum Entry : int32_t
    {
        Remove = 880003,
        Befriend = 880004,
        Talk = 880005,
        Block = 880006,
        Trade = 880008
    };

    // At the pointer. `remove` takes him from the list that he was clicked in.
    void OpenFor(const std::u16string& name, std::initializer_list<Entry> entries = {Talk, Befriend, Trade, Block},
                 std::function<void()> remove = {});

private:
    bool OnClick(int32_t id) override;

    std::u16string Name;
    std::function<void()> OnRemove;
};
