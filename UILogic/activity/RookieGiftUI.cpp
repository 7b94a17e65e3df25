/*
 * Shows a waiting gift in one of two windows, a big and a small one, of which at most one is
 * visible. The manager's events drive it: a changed gift resets the state, the countdown fills
 * both windows, and the giving is told line by line. IsSmall holds the player's choice of window,
 * and IsReady remembers whether the end of the countdown has been announced.
 */
#include "UILogic/activity/RookieGiftUI.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/prologue/PrologueSceneManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/Thing.h"
#include "logic/world/map/MapManager.h"

namespace
{
constexpr int32_t BigWindow = 300001, BigGift = 300002, SmallerButton = 300003, BigTime = 300004, MessageText = 300005,
                  DrawButton = 300006, SmallWindow = 300011, SmallGift = 300012, SmallTime = 300013,
                  BiggerButton = 300014;

struct Line
{
    const char* Key; // of its place
    std::u16string Text;
};

// What is in it, line by line.
std::vector<Line> DescribeGift()
{
    // Needs a gift, which is used without a test, so callers make sure that there is one. Amounts
    // of 0 get no line, and a thing gets its "×3" only when there is more than one of it.
    const RookieGiftManager& manager = RookieGiftManager::Instance();
    const RookieGiftRecord& gift = *manager.GetGift();
    std::vector<Line> lines;
    const auto add = [&](const char* key, uint32_t amount, std::u16string text)
    {
        if (amount != 0)
        {
            lines.push_back({key, GetMessageText(key) + std::move(text)});
        }
    };
    add("RG_Exp", gift.Exp, Format(u"%u", gift.Exp));
    add("RG_Money", gift.Money, DescribeMoney(gift.Money, true));
    add("RG_BindMoney", gift.BindMoney, DescribeMoney(gift.BindMoney, true));
    add("RG_EquipEnergy", gift.EquipEnergy, Format(u"%u", gift.EquipEnergy));
    for (const Thing* thing : manager.GetThings())
    {
        lines.push_back(
            {"RG_draw", thing->GetName() + (thing->GetCount() > 1 ? Format(u" ×%u", thing->GetCount()) : u"")});
    }
    return lines;
}
}

void RookieGiftUI::SetUp()
{
    Big = Open("RookieGiftBigUI.xml", BigWindow, Placing::AsDrawn);
    Small = Open("RookieGiftSmallUI.xml", SmallWindow, Placing::AsDrawn);
    // Both windows are moved by the same distance, which keeps them as they were drawn relative to
    // each other. If the big one goes from (100, 50) to (300, 80), the small one also moves by
    // (200, 30).
    const UI::GUIPoint corner = FindCorner(Big->GetLocalRect()), move = corner - Big->GetPosition();
    Big->SetPosition(corner);
    Small->SetPosition(Small->GetPosition() + move); // what grows and what shrinks it are at one place
    Cells.Add(Find(BigGift));
    Cells.Add(Find(SmallGift));
    RookieGiftManager::Instance().AddListener(this);
    MapManager::Instance().AddListener(this);
}

// Nothing disturbs the story at the beginning.
void RookieGiftUI::ShowWindows()
{
    const bool isShown =
        RookieGiftManager::Instance().GetGift() && MapManager::Instance().GetCurMapID() != PrologueSceneManager::Map;
    Big->SetVisible(isShown && !IsSmall);
    Small->SetVisible(isShown && IsSmall);
}

void RookieGiftUI::OnGiftChanged()
{
    // Another gift starts in the big window, and its countdown may announce its end again.
    IsSmall = IsReady = false;
    Cells.RefreshAll();
    ShowWindows();
}

void RookieGiftUI::OnGiftCountDown(uint32_t seconds)
{
    constexpr uint32_t few = 10;
    const RookieGiftRecord& gift = *RookieGiftManager::Instance().GetGift();
    // Red begins below ten seconds: 10 is still green, 9 is red. At 0 the small window replaces
    // the clock with green words.
    const std::u16string time =
        (seconds < few ? u"|cffff0000" : u"|cff00ff00") + TimeTools::FormatDurationClock(seconds);
    Find(BigTime)->SetText(time);
    Find(SmallTime)->SetText(seconds == 0 ? u"|cff00ff00" + GetMessageText("RG_ready") : time);
    Find(MessageText)->SetText(seconds == 0 ? gift.OverMessage : gift.Message);
    Find(DrawButton)->SetVisible(seconds == 0);
    // Takes the old state out while storing the new one, so that only the step from waiting to
    // ready opens the big window. A second call with 0 leaves it small if the player has shrunk it
    // since.
    const bool wasReady = std::exchange(IsReady, seconds == 0);
    if (IsReady && !wasReady)
    {
        IsSmall = false; // he hears of it once
        ShowWindows();
    }
}

void RookieGiftUI::OnGiftGiven()
{
    TellPlayer("RG_drawSucceed");
    // The gift must still be with the manager at this moment, as the lines are read from it.
    for (const auto& [key, text] : DescribeGift())
    {
        TellPlayerText(key, GetMessageText("RG_draw") + text);
    }
}

// The id does not matter, since the cells of both windows show the same gift.
CellView RookieGiftUI::GetCell(int32_t) const
{
    const RookieGiftRecord* gift = RookieGiftManager::Instance().GetGift();
    if (!gift)
    {
        return {};
    }
    CellView view{.Icon = gift->Texture};
    // Left, top, right and bottom of the picture's part. With any other number of values the cell
    // keeps its default rectangle.
    if (gift->Icon.size() == 4)
    {
        const std::vector<int32_t>& icon = gift->Icon;
        view.IconRect = UI::GUIRect::FromEdges(float(icon[0]), float(icon[1]), float(icon[2]), float(icon[3]));
    }
    std::u16string words = gift->GiftName;
    for (const auto& [key, text] : DescribeGift())
    {
        words += u"\n" + text;
    }
    view.Tip = words;
    return view;
}

bool RookieGiftUI::OnClick(int32_t id)
{
    switch (id)
    {
    case SmallerButton:
    case BiggerButton:
        IsSmall = id == SmallerButton;
        ShowWindows();
        return true;
    case DrawButton:
        // Prevents a second request by another click. A countdown call with 0 seconds brings the
        // button back.
        Find(DrawButton)->SetVisible(false); // until the answer
        RookieGiftManager::Instance().RequestDraw();
        return true;
    default: return false;
    }
}
