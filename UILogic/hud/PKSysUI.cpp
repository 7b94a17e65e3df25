#include "UILogic/hud/PKSysUI.h"

#include "Lib_Base/Inc/MessageTextManager.h"

#include <algorithm>

namespace
{
constexpr PKModeText Modes[] = {
    {PKMode::Peace, 901002, "PK_ModePEACE", "PK_ModePEACEIns"},
    {PKMode::Global, 901003, "PK_ModeGLOBAL", "PK_ModeGLOBALIns"},
    {PKMode::Team, 901004, "PK_ModeTEAM", "PK_ModeTEAMIns"},
    {PKMode::Guild, 901005, "PK_ModeCONSORT", "PK_ModeCONSORTIns"},
    {PKMode::Secure, 901006, "PK_ModeSECURE", "PK_ModeSECUREIns"},
};

const PKModeText* FindMode(int32_t button)
{
    const auto found = std::ranges::find(Modes, button, &PKModeText::Button);
    return found == std::end(Modes) ? nullptr : &*found;
}
}

const PKModeText& GetPKModeText(PKMode mode)
{
    const auto found = std::ranges::find(Modes, mode, &PKModeText::Mode);
    return found == std::end(Modes) ? Modes[0] : *found;
}

bool PKSysUI::OnClick(int32_t id)
{
    const PKModeText* mode = FindMode(id);
    if (mode)
    {
        PKSysLogic::Instance().SetPKMode(mode->Mode);
        Hide();
    }
    return mode != nullptr;
}

std::u16string PKSysUI::GetHint(const UI::IGUIElement& element) const
{
    const PKModeText* mode = FindMode(element.GetID());
    return mode ? GetMessageText(mode->Meaning) : u"";
}
