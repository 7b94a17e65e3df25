/*
 * Shows settings that other managers keep, and changes them at once. Each is a widget id with
 * functions that read it, write it and give its default as a float, so that boxes and sliders go
 * through the same loops. OnShown remembers all values, OnChanged writes those that the moved
 * widget stands for, and OnHidden writes the remembered ones back unless the OK button has emptied
 * the list. After a box changes, ShowAll reads everything anew, since one setting can bear on
 * others.
 */
#include "UILogic/hud/SystemSetUI.h"

#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIScrollBar.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/trade/TradeManager.h"
#include "Show/sound/SystemSoundManager.h"
#include "UILogic/headtext/HeadTextCfg.h"

#include <algorithm>
#include <functional>

namespace
{
constexpr int32_t FirstMapBox = 530000, FirstHeadTextBox = 530200;
constexpr int32_t RefuseTradesBox = 530050;
constexpr int32_t SilenceBox = 530030, FirstChannelBox = 530031, FirstVolume = 530035;
constexpr int32_t ResetButton = 530100, OkButton = 530101, CancelButton = 530102, Cross = 530103;

// A value that somebody else keeps, and its widget: a box has 0 or 1, a slider all between.
struct Setting
{
    int32_t Widget;
    std::function<float()> Get;
    std::function<void(float value)> Set;
    std::function<float()> GetDefault;
};

using Sound = SystemSoundManager;
// Pointers to member functions let one loop serve all channels, which differ only in the methods
// they call.
struct Channel
{
    bool (Sound::*IsMuted)() const;
    void (Sound::*SetMuted)(bool);
    float (Sound::*GetVolume)() const;
    bool (Sound::*SetVolume)(float);
};
// The place in this table is added to FirstChannelBox and FirstVolume: the third row has box
// 530033 and slider 530037. No more than four rows fit, as a fifth box would get 530035, the id of
// the first slider.
constexpr Channel Channels[] = {
    {&Sound::IsMusicMuted, &Sound::SetMusicMuted, &Sound::GetMusicVolume, &Sound::SetMusicVolume},
    {&Sound::IsSoundMuted, &Sound::SetSoundMuted, &Sound::GetSoundVolume, &Sound::SetSoundVolume},
    {&Sound::IsSound3Muted, &Sound::SetSound3Muted, &Sound::GetSound3Volume, &Sound::SetSound3Volume},
    {&Sound::IsSound4Muted, &Sound::SetSound4Muted, &Sound::GetSound4Volume, &Sound::SetSound4Volume},
};

std::vector<Setting> MakeSettings()
{
    std::vector<Setting> settings;
    for (int32_t i = 0; i < int32_t(MiniMapLogic::OptionCount); ++i)
    {
        // The lambdas outlive this loop, so they capture the option by value.
        const auto option = MiniMapLogic::Option(i);
        settings.push_back({FirstMapBox + i, [=] { return MiniMapLogic::Instance().GetOption(option); },
                            [=](float value) { MiniMapLogic::Instance().SetOption(option, value != 0); },
                            [] { return true; }});
    }
    for (int32_t i = 0; i < int32_t(HeadTextCount); ++i)
    {
        const auto text = HeadText(i);
        settings.push_back({FirstHeadTextBox + i, [=] { return HeadTextCfg::Instance().GetFlag(text); },
                            [=](float value) { HeadTextCfg::Instance().SetFlag(text, value != 0); },
                            [=] { return HeadTextCfg::Instance().GetDefaultFlag(text); }});
    }
    for (int32_t i = 0; const Channel& channel : Channels)
    {
        // The box stands for a channel that is heard, while the manager keeps whether it is muted.
        // Both directions are therefore inverted: a value of 0 mutes.
        settings.push_back({FirstChannelBox + i, [=] { return !(Sound::Instance().*channel.IsMuted)(); },
                            [=](float value) { (Sound::Instance().*channel.SetMuted)(value == 0); },
                            [] { return true; }});
        settings.push_back({FirstVolume + i, [=] { return (Sound::Instance().*channel.GetVolume)(); },
                            [=](float value) { (Sound::Instance().*channel.SetVolume)(value); }, [] { return 0.5f; }});
        ++i;
    }
    settings.push_back({RefuseTradesBox, [] { return TradeManager::Instance().GetRefuseAll(); },
                        [](float value) { TradeManager::Instance().SetRefuseAll(value != 0); }, [] { return false; }});
    return settings;
}

bool IsChannelBox(int32_t widget)
{
    // Rests on the sliders' ids following directly on those of the boxes, 530031 to 530034.
    return widget >= FirstChannelBox && widget < FirstVolume;
}

const std::vector<Setting>& GetSettings()
{
    // Built at the first call and never changed afterwards, so an index into Before keeps meaning
    // the same setting.
    static const std::vector<Setting> settings = MakeSettings();
    return settings;
}
}

void SystemSetUI::SetUp()
{
    Open("SystemSetUI.xml", "SystemSetUI");
}

void SystemSetUI::OnShown()
{
    Before.clear();
    std::ranges::transform(GetSettings(), std::back_inserter(Before), [](const Setting& each) { return each.Get(); });
    ShowAll();
}

bool SystemSetUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Checked) || event.Is(UI::GUINotice::Scrolled))
    {
        OnChanged(*event.Element);
    }
    return false;
}

void SystemSetUI::OnChanged(UI::IGUIElement& widget) const
{
    const int32_t id = widget.GetID();
    const auto* slider = UI::As<UI::GUIScrollBar>(&widget);
    const auto* box = UI::As<UI::GUICheckBox>(&widget);
    const bool isChecked = box && box->IsChecked();
    for (const Setting& setting : GetSettings())
    {
        // The silence box has no setting of its own and drives every channel box with the opposite
        // value. When it is checked, true != true gives 0 and the channels are muted; unchecked,
        // false != true gives 1 and they are heard. For other boxes isSilenced is false, and their
        // own state passes through.
        const bool isSilenced = id == SilenceBox && IsChannelBox(setting.Widget);
        if (setting.Widget == id || isSilenced)
        {
            setting.Set(slider ? slider->GetScrollPos() : float(isChecked != isSilenced));
        }
    }
    // Only a box can alter what other widgets show, as the silence box does; a moved slider
    // affects nothing but its own value.
    if (box)
    {
        using enum MiniMapLogic::Option;
        MiniMapLogic& map = MiniMapLogic::Instance();
        map.SetOption(TeamMembers, map.GetOption(TeamMembers) || map.GetOption(OtherPlayers)); // his team is among them
        ShowAll();
    }
}

// Settings that the layout leaves out stay as they are.
void SystemSetUI::ShowAll() const
{
    using enum MiniMapLogic::Option;
    // While other players are shown, OnChanged keeps the team members on, so their box cannot be
    // used.
    Find(FirstMapBox + int32_t(TeamMembers))->SetEnable(!MiniMapLogic::Instance().GetOption(OtherPlayers));
    bool isHeard = false;
    for (const Setting& setting : GetSettings())
    {
        UI::IGUIElement* widget = GetWindow()->FindChildByID(setting.Widget);
        if (auto* slider = UI::As<UI::GUIScrollBar>(widget))
        {
            slider->SetScrollPos(setting.Get());
        }
        if (auto* box = UI::As<UI::GUICheckBox>(widget))
        {
            box->SetChecked(setting.Get() != 0);
            isHeard |= box->IsChecked() && IsChannelBox(setting.Widget);
        }
    }
    // Derived from the boxes just set, not stored anywhere: muting the last heard channel by its
    // own box checks this one, too.
    Find<UI::GUICheckBox>(SilenceBox)->SetChecked(!isHeard);
}

bool SystemSetUI::OnClick(int32_t id)
{
    switch (id)
    {
    case ResetButton: Reset(); return true;
    // With nothing in Before, OnHidden has nothing to bring back. This must come before Hide.
    case OkButton: Before.clear(); break;
    case CancelButton:
    case Cross: break;
    default: return false;
    }
    Hide();
    return true;
}

void SystemSetUI::OnHidden()
{
    for (size_t i = 0; i < Before.size(); ++i)
    {
        // Before was filled by going through the same list, so equal indices belong together. It
        // is empty after OK, and as long as the window has not been shown.
        GetSettings()[i].Set(Before[i]);
    }
}

// Of the shown page.
void SystemSetUI::Reset() const
{
    for (const Setting& setting : GetSettings())
    {
        const UI::IGUIElement* widget = GetWindow()->FindChildByID(setting.Widget);
        if (widget && widget->IsOnScreen())
        {
            // Takes effect at once like any other change, but Before keeps its values, so that
            // cancelling undoes a reset as well.
            setting.Set(setting.GetDefault());
        }
    }
    ShowAll();
}
