/*
 * Writes money as numbers, each followed by one private-use character for its coin, which a text
 * layout later swaps for a picture. GetMoneyText puts these characters in and FindCoin reads them
 * back, so Looks has to keep the order of the counts, with the bound looks three places later.
 */
#include "UILogic/tooltip/CoinText.h"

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

std::u16string GetMoneyText(uint64_t amount, bool isBound, LastCoin last)
{
    const Coins coins = SplitMoney(amount);
    const uint64_t counts[] = {coins.Gold, coins.Silver, coins.Copper};
    size_t end = std::size(counts);
    // 1 gold without silver or copper ends at the gold; an amount of 0 keeps its copper and reads
    // 0.
    while (last == LastCoin::ThatCounts && end > 1 && counts[end - 1] == 0 && amount > 0)
    {
        --end;
    }
    std::u16string text;
    for (size_t i = 0; i < end; ++i)
    {
        if (counts[i] > 0 || !text.empty() || i + 1 == end)
        {
            text += Format(text.empty() ? u"%u" : u" %u", counts[i]) + char16_t(FirstCoin + i + (isBound ? 3 : 0));
        }
    }
    return text;
}

UI::TextPicture FindCoin(std::u16string_view rest)
{
    const size_t coin = rest.empty() ? std::size(Looks) : size_t(rest.front()) - FirstCoin;
    // A character below FirstCoin wraps round to a huge number, so one test turns away both sides.
    if (coin >= std::size(Looks))
    {
        return {};
    }
    const UITemplate& look = UILoader::Instance().GetTemplate(Looks[coin]);
    return {.Length = 1,
            .Texture = &UI::GUIRenderManager::Instance().LoadTexture(look.Texture),
            .Source = look.GetSource()};
}
