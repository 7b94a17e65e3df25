/*
 * Asks the fallen player how he wants to get up, and sends his choice. SlowTick drives it: it
 * notices the fall, starts his time, opens the window, and tidies up once he stands again. A click
 * and the end of the time both lead to Choose, which sends the request, hides the window and
 * starts Answer. While Answer runs, SlowTick leaves a fallen player alone; if he still lies there
 * afterwards, the window opens again with the time that is left.
 */
#include "UILogic/hud/SelfReviveUI.h"

#include "core/message/TellPlayer.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "Show/GraphicsManager.h"
#include "UILogic/tooltip/CoinText.h"

namespace
{
constexpr int32_t TimeText = 480011, FirstButton = 480012; // in the order of ReviveMode
constexpr std::pair<ReviveMode, const char*> PriceTexts[] = {{ReviveMode::Here, "HerePrice"},
                                                             {ReviveMode::HereStronger, "StrongerPrice"}};

std::optional<ReviveMode> FindMode(int32_t button)
{
    const int32_t index = button - FirstButton;
    // The offset is cast to the mode, so the ids have to follow the values of the enum without a
    // gap: 480013 is ReviveMode(1).
    return index >= 0 && index < int32_t(ReviveModeCount) ? std::optional(ReviveMode(index)) : std::nullopt;
}
}

void SelfReviveUI::SetUp()
{
    Open("ReviveChooseUI.xml", 480010);
    PlaceInMiddle();
    for (const auto& [mode, text] : PriceTexts)
    {
        if (const UI::ElementRef<UI::GUIText> price = FindOptional<UI::GUIText>(text))
        {
            // Starts from the rules the text already has, so that only the search for pictures
            // changes.
            UI::TextRules rules = price->GetRules();
            rules.FindPicture = FindCoin;
            price->SetRules(rules);
        }
    }
    // Whatever he wants, he has to get up first. But he did not expect it, and ends the line that he is writing.
    UI::GUIManager::Instance().MakeModal(*GetWindow(), true);
}

void SelfReviveUI::SlowTick()
{
    if (!GameObjectDeadHandler::Instance().HasMainPlayerFallen())
    {
        // TimeLeft runs only for a fall, so this is done once after he is up and not in each tick
        // of his life.
        if (TimeLeft.IsStarted())
        {
            TimeLeft.Stop();
            Answer.Stop();
            Hide();
        }
        return;
    }
    if (!TimeLeft.IsStarted())
    {
        constexpr int32_t seconds = 300;
        // Started once for each fall. A request does not start it anew, so the waiting for answers
        // uses it up as well.
        TimeLeft.Start(seconds);
    }
    // Has to come before the test of TimeLeft, or each tick after its end would send another
    // request. Answer must count as up when it was never started, or he would never be asked.
    if (!Answer.IsTimeUp())
    {
        return;
    }
    if (TimeLeft.IsTimeUp())
    {
        // After 300 seconds the choice is made for him, and made again after each wait of five
        // seconds until he is up.
        Choose(ReviveMode::SafePlace);
        return;
    }
    if (!IsShown())
    {
        Ask();
    }
    Find(TimeText)->SetText(TimeTools::FormatDurationClock(TimeLeft.GetRemaining()));
    for (const auto& [mode, text] : PriceTexts)
    {
        const uint32_t price = GameObjectDeadHandler::Instance().GetPrice(mode);
        FindOptional(text)->SetText(GetMoneyText(price, false, LastCoin::ThatCounts));
    }
}

void SelfReviveUI::Ask()
{
    Show();
    // He may be turning the camera at the moment he falls, and the window now takes his input.
    GraphicsManager::Instance().GetCamera().StopCameraDrag();
    // Read only when the window opens; a later change counts from the next opening on. The button
    // for the safe place is not touched here.
    const bool mayPay = PKSysLogic::Instance().IsAutoReliveAllowed();
    for (ReviveMode mode : {ReviveMode::Here, ReviveMode::HereStronger})
    {
        Find(FirstButton + int32_t(mode))->SetEnable(mayPay);
    }
}

void SelfReviveUI::Choose(ReviveMode mode)
{
    constexpr int32_t patience = 5; // seconds
    GameObjectDeadHandler::Instance().RequestRevive(mode);
    Answer.Start(patience);
    Hide();
}

bool SelfReviveUI::OnClick(int32_t id)
{
    const std::optional<ReviveMode> mode = FindMode(id);
    if (mode && !GameObjectDeadHandler::Instance().CanPay(*mode))
    {
        // The window stays open, so he can still choose another way.
        TellPlayer("RV_NoEnoughGold");
    }
    else if (mode)
    {
        Choose(*mode);
    }
    return mode.has_value();
}

std::u16string SelfReviveUI::GetHint(const UI::IGUIElement& button) const
{
    constexpr const char* texts[] = {"RV_SafeReviveHover", "RV_ImeReviveHover", "RV_ImeBufeReviveHover"};
    const std::optional<ReviveMode> mode = FindMode(button.GetID());
    if (!mode)
    {
        return {};
    }
    const GameObjectDeadHandler& rules = GameObjectDeadHandler::Instance();
    const Coins price = SplitMoney(rules.GetPrice(*mode));
    const std::u16string text = FillText(texts[size_t(*mode)], {{u"{%num}", Format(u"%u", rules.GetCount(*mode))},
                                                                {u"{%gold}", Format(u"%u", price.Gold)},
                                                                {u"{%silver}", Format(u"%u", price.Silver)},
                                                                {u"{%copper}", Format(u"%u", price.Copper)}});
    // The texts write a line break as a backslash and an n, which become a real one here.
    return ReplaceAll(text, u"\\n", u"\n");
}
