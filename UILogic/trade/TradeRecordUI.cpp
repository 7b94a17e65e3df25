/*
 * Writes the log of a trade as lines of text and opens the thing or pet that a line speaks of.
 * Refresh writes the lines anew from TradeManager's log, and Describe puts the number of the
 * record into the link. OnWidgetEvent finds the record again by that number, which it expects as
 * the name of the element under the mouse.
 */
#include "UILogic/trade/TradeRecordUI.h"

#include "core/message/TellPlayer.h"
#include "gui/text/TextLayout.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/thing/CurrencyManager.h"
#include "UILogic/pet/PetViewUI.h"
#include "UILogic/tooltip/SuspendMng.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 114601; // the area of the lines

// By what has happened, and to whom.
constexpr const char* Keys[][2] = {{"TradeAddOperation", "TarTraderAddOperation"},
                                   {"TradeDelOperation", "TarTraderDelOperation"},
                                   {"TradeMoney", "TarTraderMoney"},
                                   {"TradeLock", "TarTraderLock"},
                                   {"TradeConfirm", "TarTraderConfirm"}};

// What and Side index Keys directly, so its rows and columns must stay in the order of those
// values.
std::u16string Describe(const TradeLogRecord& record)
{
    const Coins coins = SplitMoney(record.Amount);
    // Slots count from 0 and the text keys from 1: slot 0 reads TradeIndex1. Place and coins are
    // passed for each kind of record, whatever its text uses.
    std::u16string line = TimeTools::FormatHourMinute(record.Time) + u" " +
                          FillText(Keys[size_t(record.What)][size_t(record.Side)],
                                   {{u"{%location}", GetMessageText(Format("TradeIndex%u", uint32_t(record.Slot + 1)))},
                                    {u"{%Gold}", Format(u"%u", coins.Gold)},
                                    {u"{%Silver}", Format(u"%u", coins.Silver)},
                                    {u"{%Copper}", Format(u"%u", coins.Copper)}});
    if (record.Copy)
    {
        // The number of the record goes behind the bar: three of a thing in record 17 end as
        // {[name x3]|17}.
        line +=
            Format(u"{[%s x%u]|%u}", UI::GetPlainText(record.Copy->GetName()), record.Copy->GetCount(), record.Number);
    }
    if (record.Pet)
    {
        line += Format(u"{[%s]|%u}", UI::GetLinkWords(record.Pet->Name), record.Number);
    }
    return line;
}
}

void TradeRecordUI::SetUp()
{
    Area = UI::As<UI::GUIContainer>(Open("TradeUI.xml", WindowId).Get());
    Lines = TextColumn(Area);
    TradeManager::Instance().AddListener(this);
}

void TradeRecordUI::Refresh()
{
    Lines.Clear();
    for (const TradeLogRecord& record : TradeManager::Instance().GetLog())
    {
        Lines.AddText(Describe(record), "T_TradeHistoryFont");
    }
    // After the lines are in, so that the last record is in view.
    Area->ScrollToBottom();
}

bool TradeRecordUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::Left))
    {
        SuspendMng::Instance().HideAll();
    }
    const auto& log = TradeManager::Instance().GetLog();
    const bool isClicked = event.Is(UI::GUINotice::TextClicked);
    // Other events get the end of the log, as does an element whose name is no record's number;
    // then nothing is shown.
    const auto record = isClicked || event.Is(UI::GUINotice::Hovered)
                            ? std::ranges::find(log, event.Element->GetName(),
                                                [](const TradeLogRecord& each) { return Format("%u", each.Number); })
                            : log.end();
    // A thing is shown when hovered or clicked, a pet on a click alone.
    if (record != log.end() && record->Copy)
    {
        SuspendMng::Instance().Show(record->Copy.get(), event.Element->GetRect());
    }
    else if (record != log.end() && record->Pet && isClicked)
    {
        PetViewUI::Instance().Show(*record->Pet);
    }
    // LayoutWindow can still use the event, for instance a hover for its own hints.
    return false;
}
