#include "UILogic/hud/SystemSetUI.h"

#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIScrollBar.h"
#include "gui/widget/GUITabBar.h"
#include "Show/sound/SystemSoundManager.h"

#include <algorithm>

namespace
{
constexpr int32_t FirstMapBox = 530000, FirstHeadTextBox = 530200;
constexpr int32_t SilenceBox = 530030, FirstChannelBox = 530031, FirstVolume = 530035;
constexpr int32_t ResetButton = 530100, OkButton = 530101, CancelButton = 530102, Cross = 530103;

// Of the player's settings of sound, in the order of their widgets.
struct Channel
{
    bool (SystemSoundManager::*IsMuted)() const;
    void (SystemSoundManager::*SetMuted)(bool);
    float (SystemSoundManager::*GetVolume)() const;
    bool (SystemSoundManager::*SetVolume)(float);
};
using Sound = SystemSoundManager;
constexpr Channel Channels[] = {
    {&Sound::IsMusicMuted, &Sound::SetMusicMuted, &Sound::GetMusicVolume, &Sound::SetMusicVolume},
    {&Sound::IsSoundMuted, &Sound::SetSoundMuted, &Sound::GetSoundVolume, &Sound::SetSoundVolume},
    {&Sound::IsSound3Muted, &Sound::SetSound3Muted, &Sound::GetSound3Volume, &Sound::SetSound3Volume},
    {&Sound::IsSound4Muted, &Sound::SetSound4Muted, &Sound::GetSound4Volume, &Sound::SetSound4Volume},
};
}

SystemSetUI::Settings SystemSetUI::GetCurrent()
{
    Settings settings;
    for (size_t i = 0; i < settings.Map.size(); ++i)
    {
        settings.Map[i] = MiniMapLogic::Instance().GetOption(MiniMapLogic::Option(i));
    }
    for (size_t i = 0; i < settings.HeadTexts.size(); ++i)
    {
        settings.HeadTexts[i] = HeadTextCfg::Instance().GetFlag(HeadText(i));
    }
    const SystemSoundManager& sound = SystemSoundManager::Instance();
    for (size_t i = 0; i < ChannelCount; ++i)
    {
        settings.Muted[i] = (sound.*Channels[i].IsMuted)();
        settings.Volumes[i] = (sound.*Channels[i].GetVolume)();
    }
    return settings;
}

void SystemSetUI::Apply(const Settings& settings)
{
    for (size_t i = 0; i < settings.Map.size(); ++i)
    {
        MiniMapLogic::Instance().SetOption(MiniMapLogic::Option(i), settings.Map[i]);
    }
    for (size_t i = 0; i < settings.HeadTexts.size(); ++i)
    {
        HeadTextCfg::Instance().SetFlag(HeadText(i), settings.HeadTexts[i]);
    }
    SystemSoundManager& sound = SystemSoundManager::Instance();
    for (size_t i = 0; i < ChannelCount; ++i)
    {
        (sound.*Channels[i].SetMuted)(settings.Muted[i]);
        (sound.*Channels[i].SetVolume)(settings.Volumes[i]);
    }
}

// What the layout leaves out stays as it is.
template <typename Widget, typename Call>
void SystemSetUI::ForEach(int32_t first, size_t count, Call call) const
{
    for (size_t i = 0; i < count; ++i)
    {
        if (auto* widget = UI::As<Widget>(GetWindow()->FindChildByID(first + int32_t(i))))
        {
            call(*widget, i);
        }
    }
}

void SystemSetUI::ShowSettings(const Settings& settings) const
{
    using Box = UI::GUICheckBox;
    ForEach<Box>(FirstMapBox, settings.Map.size(), [&](Box& box, size_t i) { box.SetChecked(settings.Map[i]); });
    ForEach<Box>(FirstHeadTextBox, HeadTextCount, [&](Box& box, size_t i) { box.SetChecked(settings.HeadTexts[i]); });
    ForEach<Box>(FirstChannelBox, ChannelCount, [&](Box& box, size_t i) { box.SetChecked(!settings.Muted[i]); });
    ForEach<UI::GUIScrollBar>(FirstVolume, ChannelCount,
                              [&](UI::GUIScrollBar& slider, size_t i) { slider.SetScrollPos(settings.Volumes[i]); });
    const bool isSilent = std::ranges::all_of(settings.Muted, std::identity());
    Find<Box>(SilenceBox)->SetChecked(isSilent);
}

SystemSetUI::Settings SystemSetUI::ReadSettings() const
{
    using Box = UI::GUICheckBox;
    Settings settings = GetCurrent();
    ForEach<Box>(FirstMapBox, settings.Map.size(), [&](Box& box, size_t i) { settings.Map[i] = box.IsChecked(); });
    ForEach<Box>(FirstHeadTextBox, HeadTextCount, [&](Box& box, size_t i) { settings.HeadTexts[i] = box.IsChecked(); });
    ForEach<Box>(FirstChannelBox, ChannelCount, [&](Box& box, size_t i) { settings.Muted[i] = !box.IsChecked(); });
    ForEach<UI::GUIScrollBar>(FirstVolume, ChannelCount,
                              [&](UI::GUIScrollBar& slider, size_t i) { settings.Volumes[i] = slider.GetScrollPos(); });
    return settings;
}

bool SystemSetUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Shown) && event.Element == GetWindow().Get())
    {
        Before = GetCurrent();
        ShowSettings(Before);
    }
    else if (event.Is(UI::GUINotice::Checked) || event.Is(UI::GUINotice::Scrolled))
    {
        Settings settings = ReadSettings();
        if (event.Element->GetID() == SilenceBox)
        {
            settings.Muted.fill(Find<UI::GUICheckBox>(SilenceBox)->IsChecked());
        }
        Apply(settings);
        ShowSettings(settings);
    }
    return false;
}

bool SystemSetUI::OnClick(int32_t id)
{
    switch (id)
    {
    case ResetButton: Reset(); return true;
    case CancelButton:
    case Cross: Apply(Before); break;
    case OkButton: break;
    default: return false;
    }
    Hide();
    return true;
}

// Of the shown page.
void SystemSetUI::Reset()
{
    enum Page
    {
        Map = 0,
        HeadTexts = 3
    };
    Settings settings = GetCurrent();
    const int32_t page = Find<UI::GUITabBar>("TabWin")->GetCurrentTab();
    if (page == Map)
    {
        settings.Map.fill(true);
    }
    for (size_t i = 0; page == HeadTexts && i < HeadTextCount; ++i)
    {
        settings.HeadTexts[i] = HeadTextCfg::Instance().GetDefaultFlag(HeadText(i));
    }
    Apply(settings);
    ShowSettings(settings);
}
