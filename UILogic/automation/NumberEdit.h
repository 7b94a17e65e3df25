#pragma once

#include "gui/widget/GUIEdit.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"

#include <algorithm>
#include <cstdint>

// An edit with a number, which is empty for 0. While the player types there, his text stays.
inline void ShowNumber(UI::GUIEdit& edit, uint32_t number)
{
    if (!edit.IsEditing())
    {
        edit.SetText(number == 0 ? u"" : Format(u"%u", number));
    }
}

// The Enter key ends the typing, as a click somewhere else does. True when it was that.
inline bool EndOnEnter(const UI::GUIEvent& event)
{
    const bool isEnter = event.IsRelease(VK_RETURN);
    if (isEnter)
    {
        UI::GUIManager::Instance().KillFocus();
    }
    return isEnter;
}

// More than a few digits count as a few.
inline uint32_t ReadNumber(const UI::GUIEdit& edit)
{
    constexpr int32_t most = 99'999;
    return uint32_t(std::clamp(ToInt(WideToUtf8(edit.GetText())), 0, most));
}
