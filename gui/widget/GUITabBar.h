#pragma once

#include "gui/widget/GUIButton.h"

namespace UI
{
// One page of a tab bar, as large as the bar.
class GUITab final : public IGUIElement
{
public:
    GUITab() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::Tab; }
    int32_t GetIndex() const { return Index; }

private:
    friend class GUITabBar;
    int32_t Index = -1;
};

// Pages of which one is shown, and a button for each.
class GUITabBar final : public IGUIElement
{
public:
    GUITabBar() { CanHover = false; }

    GUIElementType GetType() const override { return GUIElementType::TabBar; }

    // The texture is that of the page's button. The first page is shown.
    GUITab& AddTab(std::string_view texture, int32_t id);
    GUITab* GetTab(int32_t index) const; // null when there is none
    GUIButton* GetTabButton(int32_t index) const;
    int32_t GetTabCount() const { return int32_t(Pages.size()); }
    int32_t FindTab(const IGUIElement& content) const; // the page that has it; -1 for none

    int32_t GetCurrentTab() const { return Current; } // -1 without any
    bool SelectTab(int32_t index);
    // A disabled button stays so whatever page is shown.
    void SetTabEnable(int32_t index, bool enable);

    void RemoveChild(IGUIElement& child) override;
    bool OnEvent(const GUIEvent& event) override;

private:
    struct Page
    {
        GUITab* Content;
        GUIButton* Button;
        bool Enabled = true;
    };
    void ShowCurrent();

    std::vector<Page> Pages;
    int32_t Current = -1;
};
}
