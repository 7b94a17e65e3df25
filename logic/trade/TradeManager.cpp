#include "logic/trade/TradeManager.h"

#include "core/config/UserFlags.h"
#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/bag/BagManage.h"
#include "logic/pet/PetSysManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"

#include <algorithm>

using enum TradeSide;
using enum TradeLogRecord::Kind;

namespace
{
constexpr char OptionsFile[] = "Trade.dat";
constexpr size_t MostLogRecords = 100; // somebody may put the same thing in and out all day

// Milliseconds for which an offer has to stand before it can be confirmed: nobody sees in less that the sword is
// another one now.
constexpr uint64_t ReadingTime = 1000;

void SendCancel()
{
    SendRecord(24101);
}

void SendReply(uint32_t asker, TradeReply::Answer answer)
{
    SendRecord(TradeReply::Identifier, asker, GetMainPlayer().GetId(), answer);
}

std::shared_ptr<const PetRecord> Copy(const PetLock& pet)
{
    return std::make_shared<const PetRecord>(*pet.GetPet());
}

void TellThing(const char* key, const Thing* thing)
{
    if (thing)
    {
        TellPlayerText(key, GetMessageText(key) + thing->GetName() + Format(u"*%u", thing->GetCount()));
    }
}

// The server takes it; the player only reads how much it is.
void TellTax(uint32_t money)
{
    constexpr float tax = 0.05f;
    const Coins coins = SplitMoney(uint64_t(double(money) * double(tax)));
    TellPlayer("TradeTaxTip", {{u"{%Gold}", Format(u"%u", coins.Gold)},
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
    ReadUserFlags(OptionsFile, {&RefusesAll, 1});
}

void TradeManager::Release()
{
    Reset();
    Visit.Finish();
    Asker = 0;
    Invited = {};
    WriteUserFlags(OptionsFile, {&RefusesAll, 1});
}

void TradeManager::RequestTrade(const std::u16string& name)
{
    const GameObject* partner = GameObjectManager::Instance().FindProxyPlayerByName(name);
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
    if (partner.GetId() == Asker)
    {
        Accept();
        return;
    }
    Refuse(); // whoever else asks
    Invited = ObjectRef(&partner);
    InvitationTime = now;
    SendRecord(TradeInvitation::Identifier, GetMainPlayer().GetId(), partner.GetId());
    TellPlayer("TradeSendRequest", {{u"{%TraderName}", partner.GetName()}});
}

void TradeManager::OnInvitation(const TradeInvitation& invitation)
{
    if (invitation.Asker == GetMainPlayer().GetId())
    {
        const GameObject* invited = Invited.Find();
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
    if (RefusesAll || isBusy || !asker || !Visit.Begin(invitation.Asker))
    {
        SendReply(invitation.Asker, TradeReply::Refused);
        return;
    }
    Asker = invitation.Asker;
    PartnerName = asker->GetName();
    Listeners.Notify([=](ITradeEvent& listener) { listener.OnTradeWanted(asker); });
}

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
    SendReply(Asker, answer);
    ForgetAsker();
}

// His question needs no answer any more.
void TradeManager::ForgetAsker()
{
    if (std::exchange(Asker, 0) != 0)
    {
        Visit.Finish();
        Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeWanted(nullptr); });
    }
}

void TradeManager::OnReply(const TradeReply& reply)
{
    const uint32_t player = GetMainPlayer().GetId();
    const uint32_t other = reply.Asker == player ? reply.Asked : reply.Asker;
    const GameObject* partner = Invited.Find();
    const bool isInvited = partner && partner->GetId() == other;
    if (reply.Given == TradeReply::Refused && isInvited)
    {
        Invited = {};
        if (other == reply.Asked)
        {
            TellPlayer("TraderRefuseRequest");
        }
    }
    if (reply.Given != TradeReply::Accepted || Now != Stage::None)
    {
        return;
    }
    isInvited ? Begin(*partner) : SendCancel(); // nobody trades with the player unless he wants to
}

void TradeManager::Begin(const GameObject& partner)
{
    partner.GetId() == Asker ? ForgetAsker() : Refuse(); // both have asked each other, or somebody else asks
    Invited = {};
    if (!Visit.Begin(partner.GetId()))
    {
        SendCancel();
        TellPlayer("TraderDistanceFar");
        return;
    }
    Now = Stage::Open;
    PartnerName = partner.GetName();
    LastChange = Clock::Milliseconds();
    BagManage::Instance().ShowBag(true);
    Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeOpened(true); });
}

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
    Now = Stage::Ending;
    Visit.Finish();
    SendCancel();
    Await();
    Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeOpened(false); });
}

void TradeManager::Break()
{
    IsToldWhy = true;
    TellPlayer("TradeFailed");
    Cancel();
}

// Who hears that the things are free finds no trade any more.
void TradeManager::Reset()
{
    const bool wasOpen = std::exchange(Now, Stage::None) == Stage::Open;
    const Trade ended = std::exchange(Offers, {});
    AskedMoney.reset();
    IsConfirming = IsToldWhy = false;
    Log.clear();
    TimerManager::Instance().RemoveTimers(this);
    if (wasOpen)
    {
        Visit.Finish();
        Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeOpened(false); });
    }
}

void TradeManager::OnCancelled(const TradeNotice<24101>& notice)
{
    if (Now == Stage::None)
    {
        ForgetAsker();
        return;
    }
    if (!IsToldWhy)
    {
        TellPlayer(notice.Value ? "TraderCancle" : "TradeCancle");
    }
    Reset();
}

void TradeManager::OnFailed(const TradeNotice<24116>& notice)
{
    if (Now == Stage::None)
    {
        ForgetAsker();
        return;
    }
    Reset();
    switch (notice.Value)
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
    if (Now != Stage::None)
    {
        TellResult();
        Reset();
        TellPlayer("TradeSuccess", {{u"{%wname}", PartnerName}});
    }
}

void TradeManager::TellResult() const
{
    for (const OwnSlot& slot : Offers.OwnThings)
    {
        TellThing("Trade_You_Lost", Thing::Create(slot.Shown).get());
    }
    for (const auto& thing : Offers.OtherThings)
    {
        TellThing("Trade_You_Get", thing.get());
    }
    if (const uint32_t money = GetMoney(Own))
    {
        TellTax(money);
    }
}

void TradeManager::TellChanged()
{
    Listeners.Notify([](ITradeEvent& listener) { listener.OnTradeChanged(); });
}

void TradeManager::Note(TradeLogRecord record)
{
    record.Number = Log.empty() ? 0 : Log.back().Number + 1;
    record.Time = TimeTools::GetServerTime();
    Log.push_back(std::move(record));
    if (Log.size() > MostLogRecords)
    {
        Log.pop_front();
    }
}

bool TradeManager::IsWaiting() const
{
    return AskedMoney ||
           std::ranges::any_of(Offers.OwnThings, [](const OwnSlot& slot) { return slot.Asked || slot.IsLeaving; }) ||
           std::ranges::any_of(Offers.OwnPets, &OwnPet::IsWaiting);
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

const Thing* TradeManager::GetThing(TradeSide side, int32_t slot) const
{
    if (slot < 0 || slot >= SlotCount)
    {
        return nullptr;
    }
    if (side == Other)
    {
        return Offers.OtherThings[size_t(slot)].get();
    }
    const std::optional<ThingPlace> place = Offers.OwnThings[size_t(slot)].Offered.GetPlace();
    return place ? FindThing(*place) : nullptr;
}

int32_t TradeManager::FindFreeSlot() const
{
    const auto free =
        std::ranges::find_if(Offers.OwnThings, [](const OwnSlot& slot) { return !slot.Asked && !slot.Offered; });
    return free == Offers.OwnThings.end() ? -1 : int32_t(free - Offers.OwnThings.begin());
}

void TradeManager::Put(const ThingPlace& place, int32_t slot)
{
    const Thing* thing = FindThing(place);
    const bool isSlot = slot >= 0 && slot < SlotCount;
    if (!CanChange() || !isSlot || place.Container != ContainerType::NormalBag || !thing || thing->IsLocked())
    {
        return;
    }
    if (thing->GetHead().IsBound)
    {
        TellPlayer("TradeThingisBind");
        return;
    }
    OwnSlot& own = Offers.OwnThings[size_t(slot)];
    if (!own.Asked && !own.Offered)
    {
        own.Asked = ThingLock(place, ThingLockState::Trade);
        SendRecord(TradeThingAnswer::Identifier, place.Container, uint8_t(place.Slot), uint8_t(slot));
        Await();
        TellChanged();
    }
}

void TradeManager::OnThingAnswer(const TradeThingAnswer& answer)
{
    if (!IsOpen() || answer.Slot >= SlotCount)
    {
        return;
    }
    OwnSlot& slot = Offers.OwnThings[answer.Slot];
    const bool isAsked = slot.Asked.GetPlace() == answer.Place;
    const bool isOffered = slot.Offered.GetPlace() == answer.Place;
    if (!isAsked)
    {
        if (answer.IsDone && !isOffered)
        {
            Break(); // the player would give what he does not see
        }
        return;
    }
    ThingLock asked = std::exchange(slot.Asked, {});
    if (answer.IsDone)
    {
        slot.Shown = FindThing(answer.Place)->GetRecord();
        slot.Offered = std::move(asked);
        Note({.Side = Own, .What = Added, .Slot = answer.Slot, .Copy = Thing::Create(slot.Shown)});
    }
    TellChanged();
}

void TradeManager::Remove(int32_t slot)
{
    if (CanChange() && GetThing(Own, slot) && !std::exchange(Offers.OwnThings[size_t(slot)].IsLeaving, true))
    {
        SendRecord(TradeRemovalAnswer::Identifier, uint8_t(slot));
        Await();
        TellChanged();
    }
}

void TradeManager::OnRemovalAnswer(const TradeRemovalAnswer& answer)
{
    if (!IsOpen() || answer.Slot >= SlotCount)
    {
        return;
    }
    OwnSlot& slot = Offers.OwnThings[answer.Slot];
    slot.IsLeaving = false;
    if (answer.IsDone && slot.Offered)
    {
        if (!CanChange())
        {
            Break(); // the other one has locked for it, and he may still give it
            return;
        }
        Note({.Side = Own, .What = Removed, .Slot = answer.Slot, .Copy = Thing::Create(slot.Shown)});
        const OwnSlot freed = std::exchange(slot, {});
    }
    TellChanged();
}

// What lies in the bag can still change: somebody uses it up, or finds more of it.
void TradeManager::OnThingsChanged()
{
    if (!IsOpen())
    {
        return;
    }
    for (OwnSlot& slot : Offers.OwnThings)
    {
        const std::optional<ThingPlace> place = slot.Offered.GetPlace();
        const ThingRecord record = place ? FindThing(*place)->GetRecord() : ThingRecord();
        const bool isTaken = IsConfirming && !place; // as the trade is carried out
        if (record == slot.Shown || isTaken)
        {
            continue;
        }
        if (!CanChange())
        {
            Break();
            return;
        }
        slot.Shown = record;
    }
    TellChanged();
}

const PetRecord* TradeManager::GetPet(TradeSide side, size_t slot) const
{
    if (slot >= PetSlotCount)
    {
        return nullptr;
    }
    const OwnPet& own = Offers.OwnPets[slot];
    return side == Other ? Offers.OtherPets[slot].get() : own.IsOffered ? own.Lock.GetPet() : nullptr;
}

void TradeManager::PutPet(uint32_t pet)
{
    const auto find = [this](uint32_t id)
    { return std::ranges::find(Offers.OwnPets, id, [](const OwnPet& own) { return own.Lock.GetId(); }); };
    if (!CanChange() || find(pet) != Offers.OwnPets.end()) // a double click
    {
        return;
    }
    const auto free = find(0);
    PetLock lock = free == Offers.OwnPets.end() ? PetLock() : PetLock(pet, PetSysManager::InTrade);
    if (!lock)
    {
        TellPlayer(free == Offers.OwnPets.end() ? "Trade_PetUpLimit" : "Trade_PetBusy");
        return;
    }
    *free = {.Lock = std::move(lock), .IsWaiting = true};
    SendRecord(24112, Gap{4}, uint32_t(free - Offers.OwnPets.begin()), pet);
    Await();
    TellChanged();
}

void TradeManager::OnPetAnswer(const TradePetAnswer<24112>& answer)
{
    if (!IsOpen() || answer.Slot >= PetSlotCount)
    {
        return;
    }
    OwnPet& own = Offers.OwnPets[answer.Slot];
    const bool isHere = own.Lock && own.Lock.GetId() == answer.Pet;
    if (answer.IsDone && !isHere)
    {
        Break(); // the player would give one that he does not see
        return;
    }
    if (!isHere || own.IsOffered)
    {
        return;
    }
    own.IsWaiting = false;
    own.IsOffered = answer.IsDone;
    if (answer.IsDone)
    {
        Note({.Side = Own, .What = Added, .Slot = answer.Slot, .Pet = Copy(own.Lock)});
        TellChanged();
        return;
    }
    const OwnPet refused = std::exchange(own, {});
    TellChanged();
}

void TradeManager::RemovePet(size_t slot)
{
    if (CanChange() && GetPet(Own, slot) && !std::exchange(Offers.OwnPets[slot].IsWaiting, true))
    {
        SendRecord(24113, Gap{4}, uint32_t(slot), Offers.OwnPets[slot].Lock.GetId());
        Await();
        TellChanged();
    }
}

void TradeManager::OnPetRemovalAnswer(const TradePetAnswer<24113>& answer)
{
    if (!IsOpen() || !GetPet(Own, answer.Slot))
    {
        return;
    }
    OwnPet& own = Offers.OwnPets[answer.Slot];
    own.IsWaiting = false;
    if (answer.IsDone)
    {
        if (!CanChange())
        {
            Break(); // as with a thing
            return;
        }
        Note({.Side = Own, .What = Removed, .Slot = answer.Slot, .Pet = Copy(own.Lock)});
        const OwnPet freed = std::exchange(own, {});
    }
    TellChanged();
}

// One can leave the player, or be called out by the server.
void TradeManager::OnPetsChanged()
{
    const auto isGone = [](const OwnPet& own) { return own.Lock.GetId() != 0 && !own.Lock; };
    if (!IsOpen() || std::ranges::none_of(Offers.OwnPets, isGone) || IsConfirming) // as the trade is carried out
    {
        return;
    }
    if (!CanChange())
    {
        Break();
        return;
    }
    for (OwnPet& own : Offers.OwnPets)
    {
        if (isGone(own))
        {
            own = {};
        }
    }
    TellChanged();
}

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
    AskedMoney = uint32_t(money);
    SendRecord(TradeMoneyAnswer::Identifier, *AskedMoney);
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
    const std::optional<uint32_t> asked = std::exchange(AskedMoney, {});
    if (answer.IsDone && answer.Amount != asked.value_or(GetMoney(Own)))
    {
        Break();
        return;
    }
    if (!asked)
    {
        return;
    }
    if (answer.IsDone)
    {
        Get(Own).Money = answer.Amount;
        Note({.Side = Own, .What = Money, .Amount = answer.Amount});
        SendLock();
    }
    else
    {
        TellPlayer("TradeMoneyRefused");
        TellChanged();
    }
}

// It holds at once: the server may confirm it, or only tell the other one.
void TradeManager::SendLock()
{
    SendRecord(24109);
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
    LastChange = Clock::Milliseconds();
    if (!CanChange())
    {
        TellPlayer("TradeOfferChanged", {{u"{%TraderName}", PartnerName}});
    }
    return true;
}

template <typename Offer>
void TradeManager::SetOther(std::shared_ptr<const Offer>& there, std::shared_ptr<const Offer> now, size_t slot,
                            std::shared_ptr<const Offer> TradeLogRecord::*copy)
{
    if (!MayOtherChange())
    {
        return;
    }
    const auto note = [&](TradeLogRecord::Kind what)
    {
        TradeLogRecord record{.Side = Other, .What = what, .Slot = slot};
        record.*copy = there;
        there ? Note(std::move(record)) : void();
    };
    note(Removed);
    there = std::move(now);
    note(Added);
    TellChanged();
}

void TradeManager::SetOtherThing(size_t slot, std::shared_ptr<const Thing> thing)
{
    const auto getRecord = [](const auto& each) { return each ? each->GetRecord() : ThingRecord(); };
    if (slot < SlotCount && getRecord(Offers.OtherThings[slot]) != getRecord(thing))
    {
        SetOther(Offers.OtherThings[slot], std::move(thing), slot, &TradeLogRecord::Copy);
    }
}

void TradeManager::SetOtherPet(size_t slot, std::shared_ptr<const PetRecord> pet)
{
    const auto getRecord = [](const auto& each) { return each ? *each : PetRecord(); };
    if (slot < PetSlotCount && getRecord(Offers.OtherPets[slot]) != getRecord(pet))
    {
        SetOther(Offers.OtherPets[slot], std::move(pet), slot, &TradeLogRecord::Pet);
    }
}

void TradeManager::OnOtherThing(const TradeThingNotice& notice)
{
    SetOtherThing(notice.Slot, Thing::Create(notice.Thing));
}

void TradeManager::OnOtherRemoval(const TradeNotice<24106>& notice)
{
    SetOtherThing(notice.Value, nullptr);
}

void TradeManager::OnOtherPet(const TradePetNotice& notice)
{
    SetOtherPet(notice.Slot, notice.Pet);
}

void TradeManager::OnOtherPetRemoval(const TradePetRemoval& notice)
{
    SetOtherPet(notice.Slot, nullptr);
}

void TradeManager::OnOtherMoney(const TradeMoneyNotice& notice)
{
    if (notice.Amount != GetMoney(Other) && MayOtherChange())
    {
        Get(Other).Money = notice.Amount;
        Note({.Side = Other, .What = Money, .Amount = notice.Amount});
        TellChanged();
    }
}

void TradeManager::SetLocked(TradeSide side)
{
    if (IsOpen() && !std::exchange(Get(side).IsLocked, true))
    {
        Note({.Side = side, .What = Locked});
        TellChanged();
    }
}

bool TradeManager::CanConfirm() const
{
    return IsOpen() && IsLocked(Own) && IsLocked(Other) && !IsConfirming && !IsWaiting() &&
           Clock::Milliseconds() - LastChange >= ReadingTime;
}

bool TradeManager::HasRoomForPets() const
{
    const size_t given = size_t(std::ranges::count_if(Offers.OwnPets, &OwnPet::IsOffered));
    const size_t gained =
        size_t(std::ranges::count_if(Offers.OtherPets, [](const auto& pet) { return pet != nullptr; }));
    return PetSysManager::Instance().GetPetList().size() - given + gained <= PetSysManager::MostPets;
}

void TradeManager::Confirm()
{
    if (!CanConfirm())
    {
        return;
    }
    const uint32_t given = GetMoney(Own), gained = GetMoney(Other);
    if (gained > given && !CurrencyManager::Instance().CanAdd(Currency::Money, gained - given))
    {
        TellPlayer("eNPCSellError_8");
        return;
    }
    if (!HasRoomForPets())
    {
        TellPlayer("PetSys_BirthFull");
        return;
    }
    IsConfirming = true;
    SendRecord(24110);
    TellChanged();
}

void TradeManager::OnConfirmed(const TradeNotice<24110>& notice)
{
    const TradeSide side = notice.Value ? Other : Own;
    if (!IsOpen())
    {
        return;
    }
    if (side == Own && !IsConfirming)
    {
        Break(); // he has not
        return;
    }
    if (!std::exchange(Get(side).IsConfirmed, true))
    {
        Note({.Side = side, .What = Confirmed});
        TellChanged();
    }
}
