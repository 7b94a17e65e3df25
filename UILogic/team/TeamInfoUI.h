#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/TeamRecords.h"
#include "UILogic/hud/ObjectStatusGroupUI.h"
#include "UILogic/window/GaugeBar.h"
#include "UILogic/window/LayoutWindow.h"

// The other members of the player's team, each in a small frame below his own portrait. It looks at them in each slow
// tick: whatever has changed, it is right again. A click selects one, and the right button has a menu for him.
class TeamInfoUI final : public GameManager, public LayoutWindow, public Singleton<TeamInfoUI>
{
public:
    void SetUp() override;
    void SlowTick() override;

private:
    struct Frame
    {
        uint32_t Role = 0; // of the member that it shows
        UI::ElementRef<> Window, Name, Troughs, LeaderMark, Face;
        GaugeBar Life, Mana;
        ObjectStatusGroupUI Statuses;
    };

    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void Show(Frame& frame, const TeamMember& member) const;

    std::array<Frame, TeamInfo::MostMembers - 1> Frames;
};
