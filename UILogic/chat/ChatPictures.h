#pragma once

#include "gui/text/TextLayout.h"

// The face or picture that a text of the chat begins with, as TextRules::FindPicture wants it.
UI::TextPicture FindChatPicture(std::u16string_view text);
