/*
 * Leads a trade with another player from the first question to the server's last word. A request
 * or an accepted invitation only marks the other one in Invited; the trade opens when the server's
 * reply arrives and names him. While it is open, the player's wishes go to the server as requests
 * and are applied with its answers, while notices change the other side. Both sides then lock and
 * confirm, and a record from the server or a timeout ends in Reset. One visit serves first the
 * asker and then the trade, so the former must be finished before the latter begins.
 */
#include "logic/trade/TradeManager.h"

#include "core/config/UserFlags.h"
#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"

#include <algorithm>

using enum TradeSide;
using enum TradeLogRecord::Kind;

namespace
{
constexpr char OptionsFile[] = "Trade.dat";

// Milliseconds for which an offer has to stand before it can be confirmed: nobody sees in less that the sword is
// another one now.
constexpr uint64_t ReadingTime = 1000;

void SendReply(uint32_t asker, TradeReply::Answer answer)
{
    SendRecord(TradeReply{asker, GetMainPlayer().GetId(), answer});
}

// The server takes it; the player only reads how much it is.
void TellTax(uint32_t money)
{
    constexpr float tax = 0.05f;
    const auto amount = uint64_t(double(money) * double(tax));
    const Coins coins = SplitMoney(amount);
    TellPlayer("TradeTaxTip", {{u"{%Money}", DescribeMoney(amount, true)},
                               {u"{%Gold}", Format(u"%u", coins.Gold)},
                               {u"{%Silver}", Format(u"%u", coins.Silver)},
                               {u"{%Copper}", Format(u"%u", coins.Copper)}});
}
}

void TradeManager::SetUp()
{
    Receive(&TradeManager::OnInvitation);
    Receive(&TradeManager::OnReply);
    Receive(&TradeManager::OnThingAnswer);
    Receive(&TradeManager::OnRemovalAnswer);
    Receive(&TradeManager::OnMoneyAnswer);
    Receive(&TradeManager::OnOtherThing);
    Receive(&TradeManager::OnOtherRemoval);
    Receive(&TradeManager::OnOtherMoney);
    Receive(&TradeManager::OnPetAnswer);
    Receive(&TradeManager::OnPetRemovalAnswer);
    Receive(&TradeManager::OnOtherPet);
    Receive(&TradeManager::OnOtherPetRemoval);
    Receive(&TradeManager::OnLocked);
    Receive(&TradeManager::OnConfirmed);
    Receive(&TradeManager::OnCancelled);
    Receive(&TradeManager::OnCompleted);
    Receive(&TradeManager::OnFailed);
    ThingContainers::Instance().AddListener(this);
    PetEventHub::Instance().Add(this);
    // The file holds this one flag, and Release writes it back in the same form.
    ReadUserFlags(OptionsFile, {&RefusesAll, 1});
}

void TradeManager::Release()
{
    Reset();
    // Reset finishes the visit only for an open trade; an invitation that still waits for its
    // answer has one too.
    Visit.Finish();
    Asker = 0;
    Invited = {};
    WriteUserFlags(OptionsFile, {&RefusesAll, 1});
}

void TradeManager::RequestTrade(const std::u16string& name)
{
    const GameObject* partner = GameObjectManager::Instance().FindProxyPlayerByName(name);
    // His own name is tested before the result of the search, so he reads the fitting text even
    // when the search finds nobody.
    if (name == GetMainPlayer().GetName())
    {
        TellPlayer("TraderNotMyself");
    }
    else if (!partner)
    {
        TellPlayer("TradeErrorObj");
    }
    else
    {
        RequestTrade(*partner);
    }
}

void TradeManager::RequestTrade(const GameObject& partner)
{
    const uint64_t now = Clock::Milliseconds();
    // The same player is not asked again while his answer may still come. Somebody else may be
    // asked meanwhile and then takes his place in Invited, so that a late acceptance by the first
    // one opens nothing.
    const bool isAskedAlready = Invited == ObjectRef(&partner) && now - InvitationTime < LongestAnswer;
    if (Now != Stage::None || isAskedAlready || !GetMainPlayer().CanAct())
    {
        return;
    }
    if (partner.GetType() != GameObjectType::ProxyPlayer)
    {
        TellPlayer("TradeErrorObj");
        return;
    }
    if (GetGroundDistance(partner, GetMainPlayer()) > Reach)
    {
        TellPlayer("TraderDistanceFar");
        return;
    }
    // He has asked already, so the wish to trade with him is an acceptance: a second request would
    // cross his own.
    if (partner.GetId() == Asker)
    {
        Accept();
        return;
    }
    Refuse(); // whoever else asks
    Invited = ObjectRef(&partner);
    InvitationTime = now;
    SendRecord(TradeRequest{GetMainPlayer().GetId(), partner.GetId()});
    TellPlayer("TradeSendRequest", {{u"{%TraderName}", partner.GetName()}});
}

// The record has two meanings. With the player as the asker it tells what became of his own
// request; otherwise somebody wants to trade with him.
void TradeManager::OnInvitation(const TradeInvitation& invitation)
{
    if (invitation.Asker == GetMainPlayer().GetId())
    {
        const GameObject* invited = Invited.Find();
        // Bad news counts only while that player is still the invited one. Delivered changes
        // nothing here: the decision follows as a TradeReply.
        if (invitation.Given != TradeInvitation::Result::Delivered && invited && invited->GetId() == invitation.Asked)
        {
            Invited = {};
            TellPlayer(invitation.Given == TradeInvitation::Result::Busy ? "TraderUnderTrading"
                                                                         : "TraderRefuseRequest");
        }
        return;
    }
    if (invitation.Asker == Asker)
    {
        return; // he is impatient
    }
    const PlayerObject* asker = GameObjectManager::Instance().FindProxyPlayer(invitation.Asker);
    const bool isBusy = Now != Stage::None || Asker != 0;
    // The visit is begun last, when nothing else speaks against the trade: a refusal for another
    // reason must not leave one running, nor disturb the one of a present asker or partner.
    if (RefusesAll || isBusy || !asker || !Visit.Begin(invitation.Asker))
    {
        SendReply(invitation.Asker, TradeReply::Refused);
        return;
    }
    Asker = invitation.Asker;
    PartnerName = asker->GetName();
    Listeners.Notify([=](ITradeEvent& listener) { listener.OnTradeWanted(asker); });
}

// An acceptance does not open the trade. It marks the asker as invited, and OnReply opens it once
// the server has passed the acceptance on.
void TradeManager::Answer(TradeReply::Answer answer)
{
    if (Asker == 0)
    {
        return;
    }
    if (answer == TradeReply::Accepted)
    {
        Invited = ObjectRef(GameObjectManager::Instance().FindObject(Asker));
    }
    // Sent before ForgetAsker, which sets the number to 0.
    SendReply(Asker, answer);
    ForgetAsker();
}

// His question needs no answer any more.
void TradeManager::ForgetAsker()
{
    // Cleared before anybody is told, so a listener that answers now finds no asker and sends no
    // second reply.
    if (std::exchange(Asker, 0) != 0)
    {
        Visit.Finish();
        Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeWanted(nullptr); });
    }
}

void TradeManager::OnReply(const TradeReply& reply)
{
    const uint32_t player = GetMainPlayer().GetId();
    // The player may stand on either side of the reply; the other one is whoever is not he.
    const uint32_t other = reply.Asker == player ? reply.Asked : reply.Asker;
    const GameObject* partner = Invited.Find();
    const bool isInvited = partner && partner->GetId() == other;
    if (reply.Given == TradeReply::Refused && isInvited)
    {
        Invited = {};
        // Only the one who has asked reads of a refusal; if the player himself was asked, the mark
        // is just cleared.
        if (other == reply.Asked)
        {
            TellPlayer("TraderRefuseRequest");
        }
    }
    if (reply.Given != TradeReply::Accepted || Now != Stage::None)
    {
        return;
    }
    // An invited player who can no longer be found counts as not invited, and the server is told
    // to cancel.
    isInvited ? Begin(*partner) : SendRecord(CancelTradeRequest()); // nobody trades with the player unless he wants to
}

void TradeManager::Begin(const GameObject& partner)
{
    // This has to come before the visit below: forgetting or refusing the asker finishes the visit
    // they share, which would otherwise be that of the new trade.
    partner.GetId() == Asker ? ForgetAsker() : Refuse(); // both have asked each other, or somebody else asks
    Invited = {};
    // The server already considers the trade open at this point, so a visit that cannot begin has
    // to be answered with a cancellation.
    if (!Visit.Begin(partner.GetId()))
    {
        SendRecord(CancelTradeRequest());
        TellPlayer("TraderDistanceFar");
        return;
    }
    Now = Stage::Open;
    PartnerName = partner.GetName();
    // The time for reading runs from the opening too, not only from the first change.
    LastChange = Clock::Milliseconds();
    BagManage::Instance().ShowBag(true);
    Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeOpened(true); });
}

// The visit belongs to the asker as long as there is one, and to the trade otherwise. Cancel does
// nothing if no trade is open.
void TradeManager::OnVisitEnded()
{
    Asker != 0 ? Refuse() : Cancel();
}

// The things stay held until the server has answered: the trade may have been carried out just before.
void TradeManager::Cancel()
{
    if (Now != Stage::Open)
    {
        return;
    }
    // The stage changes first, so that a Cancel called from the steps below returns at the check
    // above and sends nothing twice.
    Now = Stage::Ending;
    Visit.Finish();
    SendRecord(CancelTradeRequest());
    // Without any answer OnTimer clears the trade after this time.
    Await();
    Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeOpened(false); });
}

void TradeManager::Break()
{
    // OnCancelled stays silent about the end that follows, because the reason has been told here.
    // Reset takes the mark back.
    IsToldWhy = true;
    TellPlayer("TradeFailed");
    Cancel();
}

// Things and pets are freed at the end: their listeners find no trade any more.
void TradeManager::Reset()
{
    const bool wasOpen = std::exchange(Now, Stage::None) == Stage::Open;
    // The offers move into locals, which are destroyed when the method returns. By then the stage
    // is None, so changes reported by the release are not reviewed as changes of an offer.
    const OfferedThings things = std::exchange(Things, {});
    const OfferedPets pets = std::exchange(Pets, {});
    Sides = {};
    AskedMoney.reset();
    IsConfirming = IsToldWhy = false;
    Log.Clear();
    TimerManager::Instance().RemoveTimers(this);
    // After Ending this has been done already: Cancel has finished the visit and told the
    // listeners.
    if (wasOpen)
    {
        Visit.Finish();
        Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeOpened(false); });
    }
}

void TradeManager::OnCancelled(const TradeCancelled& notice)
{
    // Without a trade the notice can only concern the question of an asker.
    if (Now == Stage::None)
    {
        ForgetAsker();
        return;
    }
    if (!IsToldWhy)
    {
        TellPlayer(notice.IsOther ? "TraderCancle" : "TradeCancle");
    }
    Reset();
}

void TradeManager::OnFailed(const TradeFailure& failure)
{
    if (Now == Stage::None)
    {
        ForgetAsker();
        return;
    }
    // Comes before the choice of a text, since some reasons return without one and the trade is
    // over for all of them.
    Reset();
    switch (failure.Reason)
    {
    case 100:
    case 101:
    case 103:
    case 200:
    case 201:
    case 203: return; // they have read it already
    case 102: return TellPlayer("TradeBagNotEnoughFailed");
    case 202: return TellPlayer("TradeTarBagNotEnoughFailed");
    default: return TellPlayer("TradeFailed");
    }
}

void TradeManager::OnCompleted(const TradeCompletion&)
{
    // Ending counts as well: the server may have carried out the trade before the cancellation
    // reached it.
    if (Now != Stage::None)
    {
        // Things and money are read before Reset empties them. PartnerName outlives it and can
        // still be used below.
        Things.TellResult();
        if (const uint32_t money = GetMoney(Own))
        {
            TellTax(money);
        }
        Reset();
        TellPlayer("TradeSuccess", {{u"{%wname}", PartnerName}});
    }
}

void TradeManager::TellChanged()
{
    Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeChanged(); });
}

// True while the server owes an answer about money, a thing or a pet. This keeps the offer from
// being locked and lets the timer break the trade.
bool TradeManager::IsWaiting() const
{
    return AskedMoney || Things.IsWaiting() || Pets.IsWaiting();
}

void TradeManager::Await()
{
    TimerManager::Instance().AddTimer(this, 0, LongestAnswer, false, 0);
}

// Nobody knows then what the server holds.
void TradeManager::OnTimer(int32_t, uintptr_t)
{
    if (Now == Stage::Ending)
    {
        Reset();
    }
    else if (IsWaiting())
    {
        Break();
    }
}

// False means that nothing was asked, because the offer is fixed or the wish was turned down, so
// no answer is awaited.
void TradeManager::Follow(bool isAsked)
{
    if (isAsked)
    {
        Await();
        TellChanged();
    }
}

void TradeManager::Follow(OfferChange change)
{
    // Wrong ends the trade, Made is told to the listeners, and None does nothing; void() gives
    // that last branch the type of the others.
    change == OfferChange::Wrong ? Break() : change == OfferChange::Made ? TellChanged() : void();
}

void TradeManager::Put(const ThingPlace& place, int32_t slot)
{
    // CanChange stands first: with a locked offer or money on its way, the wish does not even
    // reach Things.
    Follow(CanChange() && Things.Put(place, slot));
}

void TradeManager::Remove(int32_t slot)
{
    Follow(CanChange() && Things.Remove(slot));
}

void TradeManager::PutPet(uint32_t pet)
{
    Follow(CanChange() && Pets.Put(pet));
}

void TradeManager::RemovePet(size_t slot)
{
    Follow(CanChange() && Pets.Remove(slot));
}

void TradeManager::OnThingAnswer(const TradeThingAnswer& answer)
{
    // An answer that arrives after the player has left changes nothing; the offers are only kept
    // until Reset then.
    Follow(IsOpen() ? Things.Settle(answer, Log) : OfferChange::None);
}

void TradeManager::OnRemovalAnswer(const TradeRemovalAnswer& answer)
{
    Follow(IsOpen() ? Things.Settle(answer, CanChange(), Log) : OfferChange::None);
}

void TradeManager::OnPetAnswer(const PetOffered& answer)
{
    Follow(IsOpen() ? Pets.Settle(answer, Log) : OfferChange::None);
}

void TradeManager::OnPetRemovalAnswer(const PetTakenBack& answer)
{
    Follow(IsOpen() ? Pets.Settle(answer, CanChange(), Log) : OfferChange::None);
}

void TradeManager::OnThingsChanged()
{
    // Unlike the pets, things are still reviewed while the player confirms, but the review is told
    // of it.
    Follow(IsOpen() ? Things.Review(CanChange(), IsConfirming) : OfferChange::None);
}

// They leave as the trade is carried out.
void TradeManager::OnPetsChanged()
{
    Follow(IsOpen() && !IsConfirming ? Pets.Review(CanChange()) : OfferChange::None);
}

// True does not mean locked: it also comes back when locking is not possible now, and while the
// money is still being asked for. With other money than before, the lock takes two steps. From 0
// to 500, for example, 500 is offered first, and OnMoneyAnswer sends the lock once the server has
// confirmed 500.
bool TradeManager::Lock(uint64_t money)
{
    if (!CanLock())
    {
        return true;
    }
    if (!CurrencyManager::Instance().CanPay(money, Currency::Money))
    {
        TellPlayer("TradeMoneyCorrected");
        return false;
    }
    if (money == GetMoney(Own))
    {
        SendLock();
        return true;
    }
    // From here until the answer CanChange is false, so nothing can be put in between the money
    // and its lock.
    AskedMoney = uint32_t(money);
    SendRecord(OfferMoneyRequest{*AskedMoney});
    Await();
    TellChanged();
    return true;
}

void TradeManager::OnMoneyAnswer(const TradeMoneyAnswer& answer)
{
    if (!IsOpen())
    {
        return;
    }
    // Taken out at once: the trade no longer waits for money, whatever the answer is.
    const std::optional<uint32_t> asked = std::exchange(AskedMoney, {});
    const bool isDone = answer.Given == TradeResult::Done;
    // The amount must be the one asked for, or without a question the one already known. If 500
    // was asked and 300 is confirmed, the trade breaks instead of being locked with the wrong sum.
    if (isDone && answer.Amount != asked.value_or(GetMoney(Own)))
    {
        Break();
        return;
    }
    if (!asked)
    {
        return;
    }
    if (isDone)
    {
        Get(Own).Money = answer.Amount;
        Log.Note({.Side = Own, .What = Money, .Amount = answer.Amount});
        SendLock();
    }
    else
    {
        // With AskedMoney empty and no lock sent, the player may change his offer again and try
        // another sum.
        TellPlayer("TradeMoneyRefused");
        TellChanged();
    }
}

// It holds at once: the server may confirm it, or only tell the other one.
void TradeManager::SendLock()
{
    SendRecord(LockTradeRequest());
    SetLocked(Own);
}

// False, and the trade is over, when he has locked his offer: an honest one cannot change then.
bool TradeManager::MayOtherChange()
{
    if (!IsOpen())
    {
        return false;
    }
    if (IsLocked(Other))
    {
        Break();
        return false;
    }
    // Starts the time for reading anew, so a change just before the confirmation delays it.
    LastChange = Clock::Milliseconds();
    // The player has locked already or is about to, so he may no longer be looking closely: a text
    // points him to the change.
    if (!CanChange())
    {
        TellPlayer("TradeOfferChanged", {{u"{%TraderName}", PartnerName}});
    }
    return true;
}

void TradeManager::SetOtherThing(size_t slot, std::shared_ptr<const Thing> thing)
{
    // IsNew is asked first. A repeated notice of what already lies there must neither break a
    // locked trade nor restart the time for reading.
    if (Things.IsNew(slot, thing.get()) && MayOtherChange())
    {
        Things.SetOther(slot, std::move(thing), Log);
        TellChanged();
    }
}

void TradeManager::SetOtherPet(size_t slot, std::shared_ptr<const PetRecord> pet)
{
    if (Pets.IsNew(slot, pet.get()) && MayOtherChange())
    {
        Pets.SetOther(slot, std::move(pet), Log);
        TellChanged();
    }
}

void TradeManager::OnOtherThing(const TradeThingNotice& notice)
{
    // A thing that could not be read becomes null and so empties the slot.
    SetOtherThing(notice.Slot, notice.Thing ? Thing::Create(*notice.Thing) : nullptr);
}

void TradeManager::OnOtherRemoval(const TradeThingRemoval& notice)
{
    SetOtherThing(notice.Slot, nullptr);
}

void TradeManager::OnOtherPet(const TradePetNotice& notice)
{
    SetOtherPet(notice.Slot, notice.Pet ? std::make_shared<const PetRecord>(*notice.Pet) : nullptr);
}

void TradeManager::OnOtherPetRemoval(const TradePetRemoval& notice)
{
    SetOtherPet(notice.Slot, nullptr);
}

void TradeManager::OnOtherMoney(const TradeMoneyNotice& notice)
{
    // The same order as for things: the known sum again is no change.
    if (notice.Amount != GetMoney(Other) && MayOtherChange())
    {
        Get(Other).Money = notice.Amount;
        Log.Note({.Side = Other, .What = Money, .Amount = notice.Amount});
        TellChanged();
    }
}

void TradeManager::SetLocked(TradeSide side)
{
    // The exchange lets a lock count once. The own side is locked when the request is sent, so the
    // server's notice of it is neither logged nor told again.
    if (IsOpen() && !std::exchange(Get(side).IsLocked, true))
    {
        Log.Note({.Side = side, .What = Locked});
        TellChanged();
    }
}

// With the last change at 5000, this is false at 5999 and true from 6000 on. Nothing is told when
// the time is up, so whoever shows it has to ask again.
bool TradeManager::CanConfirm() const
{
    return IsOpen() && IsLocked(Own) && IsLocked(Other) && !IsConfirming && !IsWaiting() &&
           Clock::Milliseconds() - LastChange >= ReadingTime;
}

void TradeManager::Confirm()
{
    if (!CanConfirm())
    {
        return;
    }
    const uint32_t given = GetMoney(Own), gained = GetMoney(Other);
    // Only the difference needs room: who gives 300 and gains 500 must be able to hold 200 more.
    // The comparison before it keeps the unsigned subtraction from wrapping round.
    if (gained > given && !CurrencyManager::Instance().CanAdd(Currency::Money, gained - given))
    {
        TellPlayer("eNPCSellError_8");
        return;
    }
    if (!Pets.HasRoom())
    {
        TellPlayer("PetSys_BirthFull");
        return;
    }
    // Stays set until Reset. It blocks a second confirmation, and from now on pets may leave
    // without a review.
    IsConfirming = true;
    SendRecord(ConfirmTradeRequest());
    TellChanged();
}

void TradeManager::OnConfirmed(const TradeConfirmed& notice)
{
    const TradeSide side = notice.IsOther ? Other : Own;
    if (!IsOpen())
    {
        return;
    }
    // The server speaks of a confirmation that the player has not given, so the trade is not left
    // to go on.
    if (side == Own && !IsConfirming)
    {
        Break(); // he has not
        return;
    }
    if (!std::exchange(Get(side).IsConfirmed, true))
    {
        Log.Note({.Side = side, .What = Confirmed});
        TellChanged();
    }
}
