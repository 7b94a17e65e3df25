/*
 * Keeps a picture of another player's stall while the main player stands at it, and asks the
 * server for what he buys. A visit goes from the walk, through Begin and its request, to the
 * server's records: one opens the stall, others fill Data, and purchase results take from it.
 * Leave undoes all this and also runs before each new visit. GetOwner gives 0 until the stall is
 * open, which keeps Buy and OnPurchase idle before then.
 */
#include "logic/trade/stall/VisitedStall.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "records/StallRecords.h"

void VisitedStall::SetUp()
{
    Receive(&VisitedStall::OnShown);
    Receive(&VisitedStall::OnEntry);
    Receive(&VisitedStall::OnSales);
    Receive(&VisitedStall::OnPurchase);
    Receive(&VisitedStall::OnClosed);
}

void VisitedStall::TellChanged()
{
    Listeners.Notify([](IStallEvent& listener) { listener.OnVisitedStallChanged(); });
}

void VisitedStall::Visit(uint32_t owner)
{
    if (const ProxyPlayer* keeper = GameObjectManager::Instance().FindProxyPlayer(owner))
    {
        ApproachNpc(*keeper, Reach, [=, this] { Begin(owner); });
    }
}

void VisitedStall::Begin(uint32_t owner)
{
    // What is left of the former stall must go first, or its entries and a pending purchase would
    // mix with the new ones.
    Leave();
    if (With.Begin(owner))
    {
        SendRecord(VisitStallRequest{owner});
    }
}

void VisitedStall::Leave()
{
    With.Finish();
    StopWaiting();
    Data.Clear();
    // Listeners hear of the end only if they heard of the opening, and GetOwner already gives 0
    // when they do.
    if (std::exchange(IsOpen, false))
    {
        Listeners.Notify([](IStallEvent& listener) { listener.OnStallVisited(false); });
    }
}

void VisitedStall::StopWaiting()
{
    // A timer left over from an answered purchase would cut short the wait for the next one.
    TimerManager::Instance().RemoveTimers(this);
    if (std::exchange(IsAsking, false))
    {
        TellChanged();
    }
}

void VisitedStall::OnShown(const StallShown& shown)
{
    // The exchange comes last, so a record from another owner leaves IsOpen alone, and a second
    // one for this stall is not told again.
    if (With && With.GetNpc() == shown.Owner && !std::exchange(IsOpen, true))
    {
        Listeners.Notify([](IStallEvent& listener) { listener.OnStallVisited(true); });
    }
}

void VisitedStall::OnEntry(const VisitedStallEntry& entry)
{
    // Entries count from the start of the visit, even before the stall is open; one whose thing
    // cannot be made is dropped.
    const std::shared_ptr<const Thing> thing = Thing::Create(entry.Thing);
    if (thing && With && With.GetNpc() == entry.Owner)
    {
        Data.Put(entry.Cell, {.Id = entry.Id, .Price = entry.Price, .Count = thing->GetCount(), .Sample = thing});
        TellChanged();
    }
}

void VisitedStall::OnSales(const VisitedStallSales& sales)
{
    for (const VisitedStallSales::Sale& sale : sales.Sales)
    {
        Data.AddSale({sale.Name, sale.Count, sale.Price, TimeTools::Now()});
    }
}

void VisitedStall::Buy(const StallEntry& seen, uint32_t count)
{
    if (GetOwner() == 0 || IsAsking || count == 0 || count > seen.Count)
    {
        return;
    }
    // Looked up by id, since what he saw may be out of date by now.
    const StallEntry* now = Data.Get(Data.Find(seen.Id));
    if (!now || !now->IsLike(seen))
    {
        TellPlayer("StallTip_102");
        return;
    }
    if (!CurrencyManager::Instance().CanPay(seen.GetTotal(count), Currency::Money))
    {
        TellPlayer("StallTip_104"); // the server decides, and may know of more
    }
    IsAsking = true;
    TimerManager::Instance().AddTimer(this, 0, LongestAnswer, false, 0);
    SendRecord(BuyFromStallRequest{GetOwner(), uint16_t(count), seen.Id});
    TellChanged();
}

void VisitedStall::OnPurchase(const StallPurchase& purchase)
{
    if (GetOwner() != purchase.Owner || GetOwner() == 0)
    {
        return;
    }
    // An answer may come after the timer has ended the wait. It still lowers the stock, but he
    // reads no cue of a purchase.
    const bool wasAsked = IsAsking;
    const int32_t cell = Data.Find(purchase.Id);
    const StallEntry* entry = purchase.Result == StallPurchase::Done ? Data.Get(cell) : nullptr;
    if (entry && wasAsked)
    {
        TellPlayer("BuyCueInfo", {{u"{%name}", entry->GetName()}, {u"{%num}", Format(u"%u", purchase.Count)}});
    }
    if (purchase.Result == StallPurchase::Gone || purchase.Result == StallPurchase::NoRoom)
    {
        TellPlayer(Format("StallTip_%u", purchase.Result));
    }
    if (entry)
    {
        Data.TakeAway(cell, purchase.Count);
    }
    // This tells the listeners only if an answer was awaited; the call below also covers a late
    // one.
    StopWaiting();
    TellChanged();
}

// Whichever it is, the player has to look anew.
void VisitedStall::OnClosed(const StallClosed& closed)
{
    if (closed.IsDone)
    {
        Leave();
    }
}
