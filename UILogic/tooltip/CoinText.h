#pragma once

#include "gui/text/TextLayout.h"

enum class LastCoin
{
    Copper,
    ThatCounts // as prices are written
};

// An amount of money for texts in which coins are pictures: a widget's rules have to find these.
std::u16string GetMoneyText(uint64_t amount, bool isBound = false, LastCoin last = LastCoin::Copper);
UI::TextPicture FindCoin(std::u16string_view rest);
