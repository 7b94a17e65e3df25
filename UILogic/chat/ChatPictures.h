#pragma once

#include "gui/text/TextLayout.h"

// The face or picture that a text begins with, as TextRules::FindPicture wants it: it is asked for nearly each letter.
// There are none before the chat begins.
UI::TextPicture FindChatPicture(std::u16string_view text);
