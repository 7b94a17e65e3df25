#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/PopUpWindow.h"

#include <functional>
#include <vector>

// Takes somebody from the list that he was clicked in.
struct ListRemoval
{
    const char* TextKey = nullptr;
    std::function<void()> Act = [] {};
};

// What the player can do about somebody whose name he clicks: one menu for all windows. It offers what makes sense by
// what he is to the player.
class PlayerMenu final : public PopUpWindow, public Singleton<PlayerMenu>
{
public:
    void SetUp();

    // At the pointer. Nobody has one for himself.
    void OpenFor(const std::u16string& name, ListRemoval removal = {});

private:
    struct Entry
    {
        UI::ElementRef<> Button;
        UI::GUIRect Place; // in the window, as the layout has it
    };

    bool OnClick(int32_t id) override;
    bool IsOffered(int32_t id) const;
    void Arrange();

    std::vector<Entry> Entries; // the highest first
    float Margin = 0;           // below the last one
    std::u16string Name;
    ListRemoval Remove;
};
