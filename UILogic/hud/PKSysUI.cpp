/*
 * Ties a row of buttons to the modes for fights: the position of a mode in Modes is the offset of
 * its button's id, and clicks, hints and GetModeButton all count on that.
 */
#include "UILogic/hud/PKSysUI.h"

#include <algorithm>

namespace
{
constexpr int32_t FirstButton = 901002;
// The order has to be that of the ids: 901004 has offset 2 and so means Team.
constexpr PKMode Modes[] = {PKMode::Peace, PKMode::Global, PKMode::Team, PKMode::Guild, PKMode::Secure}; // of them

std::optional<PKMode> FindMode(int32_t button)
{
    const int32_t index = button - FirstButton;
    return index >= 0 && index < int32_t(std::size(Modes)) ? std::optional(Modes[index]) : std::nullopt;
}
}

UI::ElementRef<> PKSysUI::GetModeButton(PKMode mode) const
{
    const auto found = std::ranges::find(Modes, mode);
    return Find(FirstButton + (found == std::end(Modes) ? 0 : int32_t(found - Modes)));
}

bool PKSysUI::OnClick(int32_t id)
{
    const std::optional<PKMode> mode = FindMode(id);
    if (mode)
    {
        PKSysLogic::Instance().SetPKMode(*mode);
        Hide();
    }
    return mode.has_value();
}

std::u16string PKSysUI::GetHint(const UI::IGUIElement& element) const
{
    const std::optional<PKMode> mode = FindMode(element.GetID());
    return mode ? PKSysLogic::GetModeMeaning(*mode) : u"";
}
