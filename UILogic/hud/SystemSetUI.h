#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/MiniMapLogic.h"
#include "UILogic/headtext/HeadTextCfg.h"
#include "UILogic/LayoutWindow.h"

#include <array>

// What the player wants to see on his map and over heads, and to hear. All of it holds at once; who gives up gets back
// what there was.
class SystemSetUI final : public GameManager, public LayoutWindow, public Singleton<SystemSetUI>
{
public:
    void SetUp() override { Open("SystemSetUI.xml", "SystemSetUI"); }

private:
    static constexpr size_t ChannelCount = 4;
    struct Settings
    {
        std::array<bool, MiniMapLogic::OptionCount> Map{};
        std::array<bool, HeadTextCount> HeadTexts{};
        std::array<bool, ChannelCount> Muted{};
        std::array<float, ChannelCount> Volumes{};
    };
    static Settings GetCurrent();
    static void Apply(const Settings& settings);

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;

    template <typename Widget, typename Call>
    void ForEach(int32_t first, size_t count, Call call) const;
    void ShowSettings(const Settings& settings) const;
    Settings ReadSettings() const;
    void Reset();

    Settings Before; // it was opened
};
