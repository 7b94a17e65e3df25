#include "gui/widget/GUIMultilineEdit.h"

#include "platform/VirtualKeys.h"

namespace UI
{
// Enter is a character here, and nobody else's key.
bool GUIMultilineEdit::OnKey(const GUIEvent& event)
{
    return (!event.IsCharacter && event.Key == VK_RETURN) || GUIEditBase::OnKey(event);
}
}
