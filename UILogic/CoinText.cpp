/*
 * Writes an amount of money as numbers, each followed by a private character that stands for its
 * coin, and finds the picture for such a character again. Both directions count from FirstCoin in
 * the order of Looks, so neither may change alone.
 */
#include "UILogic/CoinText.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CurrencyManager.h"

namespace
{
// Characters that no font has. Those of bound money follow the others.
constexpr char16_t FirstCoin = u'\uE000';
constexpr const char* Looks[] = {"GoldPic", "SilverPic", "CopperPic", "BindGoldPic", "BindSilverPic", "BindCopperPic"};
}

std::u16string GetMoneyText(uint64_t amount, bool isBound)
{
    const Coins coins = SplitMoney(amount);
    char16_t coin = char16_t(FirstCoin + (isBound ? 3 : 0));
    std::u16string text;
    for (uint32_t count : {coins.Gold, coins.Silver, coins.Copper})
    {
        const bool isLast = coin == FirstCoin + (isBound ? 5 : 2);
        // Leading zeros are left out, but copper is written even for nothing. 1 gold, 0 silver and
        // 5 copper give all three numbers.
        if (count > 0 || isLast || !text.empty())
        {
            text += Format(u"%u", count) + coin + (isLast ? u"" : u" ");
        }
        ++coin;
    }
    return text;
}

UI::TextPicture FindCoin(std::u16string_view rest)
{
    // A character below FirstCoin wraps round to a huge index, and an empty rest takes the one
    // past the end, so both find no picture.
    const size_t coin = rest.empty() ? std::size(Looks) : size_t(rest.front()) - FirstCoin;
    if (coin >= std::size(Looks))
    {
        return {};
    }
    const UITemplate& look = UILoader::Instance().GetTemplate(Looks[coin]);
    return {.Length = 1,
            .Texture = &UI::GUIRenderManager::Instance().LoadTexture(look.Texture),
            .Source = look.Rectangle.MovedTo(look.TexturePos)};
}
