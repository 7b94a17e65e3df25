/*
 * Runs one trade at a time between the player and a person of the meadow, whose side is played by
 * timers. Invite, or Lin's proposal in OnPlayerWalked, sets Partner; Begin opens the trade, Lock
 * freezes the offers, Confirm leads to Complete, and End clears it all. Offers are only noted
 * until Complete, which checks them against the belongings again and then moves everything
 * together. End also counts Trades up, which silences the timers of the trade that is over.
 */
#include "practice/server/trade/Exchange.h"

#include "practice/server/companions/Pets.h"
#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint32_t Gem = 9201, OtherMoney = 500;
constexpr float Reach = 8;
constexpr uint32_t Pause = 800; // before the partner does something

TradeResult GetResult(bool isDone)
{
    return isDone ? TradeResult::Done : TradeResult::Refused;
}
}

PracticeExchange::PracticeExchange(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeExchange::Invite);
    On(&PracticeExchange::Cancel);
    On(&PracticeExchange::OnAnswered);
    On(&PracticeExchange::Put);
    On(&PracticeExchange::Remove);
    On(&PracticeExchange::SetMoney);
    On(&PracticeExchange::Lock);
    On(&PracticeExchange::Confirm);
    On(&PracticeExchange::PutPet);
    On(&PracticeExchange::RemovePet);
    field.GetMemory().KeepOfRoles("exchange", HaveWolf);
}

bool PracticeExchange::IsNear(const PracticePerson& person)
{
    return glm::distance(person.GetPlace(Field.GetServer().GetTime()), Field.GetPlayer().Place) <= Reach;
}

void PracticeExchange::Later(uint32_t milliseconds, std::function<void()> action)
{
    // The action keeps the number of the trade it was planned in. If End has run in the meantime,
    // Trades is higher and the action is dropped instead of acting on the next trade or on a
    // cleared Partner.
    Field.Later(milliseconds,
                [this, trade = Trades, action = std::move(action)]
                {
                    if (trade == Trades)
                    {
                        action();
                    }
                });
}

// Until the trade is over. Games let everybody finish the lines that they have heard of, unless he comes into view
// anew.
void PracticeExchange::Stop(PracticePerson& person)
{
    if (!person.Way.empty())
    {
        const uint64_t now = Field.GetServer().GetTime();
        Field.Get<PracticeNeighbours>().Stop(person);
        person.Halt(now);
        Field.Tell(person.DescribeArrival(now));
        Field.Get<PracticeNeighbours>().TellWalk(person);
    }
}

void PracticeExchange::End()
{
    if (PracticePerson* person = Field.Get<PracticeNeighbours>().FindPerson(std::exchange(Partner, 0)))
    {
        Field.Get<PracticeNeighbours>().GoOnLater(*person);
    }
    IsOpen = IsLocked = IsConfirmed = false;
    Things = {};
    Pets = {};
    Wolf.reset();
    Money = 0;
    ++Trades;
}

void PracticeExchange::OnPlayerWalked()
{
    constexpr float earshot = 6;
    // Null also stands for a trade under way and for Lin having asked before. End leaves HasAsked
    // alone, so she does not ask again after a refusal.
    PracticePerson* lin =
        HasAsked || Partner != 0 ? nullptr : Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Lin);
    if (!lin || glm::distance(lin->GetPlace(Field.GetServer().GetTime()), Field.GetPlayer().Place) > earshot)
    {
        return;
    }
    HasAsked = true;
    Partner = MeadowPeople::Lin;
    Stop(*lin);
    Field.Tell(TradeInvitation{.Asker = MeadowPeople::Lin, .Asked = Field.GetPlayerId()});
    constexpr uint32_t patience = 30'000;
    Later(patience,
          [this]
          {
              if (!IsOpen)
              {
                  Field.Tell(TradeCancelled{.IsOther = true});
                  End();
              }
          });
}

void PracticeExchange::Cancel(const CancelTradeRequest&)
{
    Field.Tell(TradeCancelled());
    End();
}

void PracticeExchange::OnAnswered(const TradeReply& reply)
{
    // Only an answer to the one who waits counts, and only before the trade is open; anything but
    // Accepted ends it.
    if (reply.Asker == Partner && !IsOpen)
    {
        reply.Given == TradeReply::Accepted ? Begin(reply.Asker, Field.GetPlayerId()) : End();
    }
}

void PracticeExchange::Invite(const TradeRequest& request)
{
    using enum TradeInvitation::Result;
    PracticePerson* person = Field.Get<PracticeNeighbours>().FindPerson(request.Asked);
    // Busy is decided first, so a second invitation during a trade changes nothing. A person who
    // is not found and one farther off than Reach are both refused.
    const TradeInvitation::Result result = Partner != 0 ? Busy : person && IsNear(*person) ? Delivered : Refused;
    Field.Tell(TradeInvitation{Field.GetPlayerId(), request.Asked, result});
    if (result == Delivered)
    {
        Partner = request.Asked;
        Stop(*person);
        Later(Pause, [this] { Begin(Field.GetPlayerId(), Partner); });
    }
}

void PracticeExchange::Begin(uint32_t asker, uint32_t asked)
{
    IsOpen = true;
    Field.Tell(TradeReply{asker, asked, TradeReply::Accepted});
    Later(Pause,
          [this]
          {
              Field.Tell(TradeThingNotice{.Thing = Field.Get<PracticeThings>().GetTable().Make(Gem)});
              Field.Tell(TradeMoneyNotice{OtherMoney});
              OfferWolf();
          });
}

void PracticeExchange::Put(const OfferThingRequest& request)
{
    const auto& [place, slot] = request;
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(place);
    const bool isOffered =
        std::ranges::any_of(Things, [&](const auto& offer) { return offer && offer->Place == request.Place; });
    // The checks run from left to right, so Things[slot] is read only for a slot in range and
    // GetHead only for a thing that is there. One place cannot fill two slots, and bound things
    // are refused.
    const bool isDone = IsOpen && !IsLocked && place.Container == ContainerType::NormalBag && slot < Things.size() &&
                        !Things[slot] && !isOffered && thing && !IsEmpty(*thing) && !GetHead(*thing)->IsBound;
    if (isDone)
    {
        // The thing stays in the bag; the copy lets Complete see whether it has changed since.
        Things[slot] = {place, *thing};
    }
    Field.Tell(TradeThingAnswer{place, slot, GetResult(isDone)});
}

void PracticeExchange::Remove(const TakeThingBackRequest& request)
{
    const uint8_t slot = request.Slot;
    // The exchange stands last because it empties the slot, which must not happen in a locked
    // trade. It returns the old content, so a slot that was empty already is answered with
    // Refused.
    const bool isDone = IsOpen && !IsLocked && slot < Things.size() && std::exchange(Things[slot], {});
    Field.Tell(TradeRemovalAnswer{slot, GetResult(isDone)});
}

// Of Mei, who has one to give away.
void PracticeExchange::OfferWolf()
{
    constexpr uint8_t level = 5;
    if (Partner == MeadowPeople::Mei && !HaveWolf[Field.GetRole()])
    {
        // HaveWolf is set only in Complete, so after a trade that fails or is cancelled Mei offers
        // the wolf again.
        Wolf = Field.Get<PracticePets>().MakePet(PracticePets::Wolf, level);
        Field.Tell(TradePetNotice{.Pet = PracticePets::Describe(*Wolf)});
    }
}

void PracticeExchange::PutPet(const OfferPetRequest& request)
{
    // Since 0 marks a free slot, a request for pet 0 counts as offered already while any slot is
    // free, and is refused.
    const bool isOffered = std::ranges::find(Pets, request.Pet) != Pets.end();
    const bool isFree = request.Slot < Pets.size() && Pets[request.Slot] == 0;
    const bool isDone = IsOpen && !IsLocked && isFree && !isOffered && Field.Get<PracticePets>().FindIdle(request.Pet);
    if (isDone)
    {
        Pets[request.Slot] = request.Pet;
    }
    Field.Tell(PetOffered{isDone, request.Slot, request.Pet});
}

void PracticeExchange::RemovePet(const TakePetBackRequest& request)
{
    const bool isDone = IsOpen && !IsLocked && request.Slot < Pets.size() && Pets[request.Slot] == request.Pet;
    if (isDone)
    {
        Pets[request.Slot] = 0;
    }
    Field.Tell(PetTakenBack{isDone, request.Slot, request.Pet});
}

void PracticeExchange::SetMoney(const OfferMoneyRequest& request)
{
    const uint32_t amount = request.Amount;
    const bool isDone =
        IsOpen && !IsLocked && amount <= Field.Get<PracticeThings>().GetBelongings().Money.at(Currency::Money);
    // A refused amount leaves the earlier one in place. Nothing is paid yet, so Complete has to
    // compare with the purse again.
    Money = isDone ? amount : Money;
    Field.Tell(TradeMoneyAnswer{amount, GetResult(isDone)});
}

void PracticeExchange::Lock(const LockTradeRequest&)
{
    // From here on the offers can no longer be changed, so what gets confirmed is what was locked.
    // A second request is ignored.
    if (IsOpen && !std::exchange(IsLocked, true))
    {
        Field.Tell(TradeLocked());
        Later(Pause, [this] { Field.Tell(TradeLocked{.IsOther = true}); });
    }
}

void PracticeExchange::Confirm(const ConfirmTradeRequest&)
{
    if (IsLocked && !std::exchange(IsConfirmed, true))
    {
        Field.Tell(TradeConfirmed());
        Later(Pause,
              [this]
              {
                  Field.Tell(TradeConfirmed{.IsOther = true});
                  Complete();
              });
    }
}

// All of it or nothing.
void PracticeExchange::Complete()
{
    constexpr uint8_t bagFull = 102, changed = 104;
    const ThingRecord gem = Field.Get<PracticeThings>().GetTable().Make(Gem);
    PracticeBelongings& belongings = Field.GetPlayer().Belongings;
    // An offer stands only if an equal record still lies at its place; a stack that has lost a
    // piece differs from the copy.
    const bool isThere = std::ranges::all_of(Things, [&](const auto& offer)
                                             { return !offer || *belongings.Find(offer->Place) == offer->Thing; });
    std::vector<uint32_t> given;
    std::ranges::copy_if(Pets, std::back_inserter(given),
                         [this](uint32_t pet) { return Field.Get<PracticePets>().FindIdle(pet); });
    // Pets that are no longer idle are left out of given, so the counts differ. With Pets at {7,
    // 0, 0} two slots are free, and 3 - 2 = 1 pet has to be found.
    const bool arePetsThere = given.size() == Pets.size() - size_t(std::ranges::count(Pets, 0u)) &&
                              Field.Get<PracticePets>().CanExchange(given.size(), Wolf ? 1 : 0);
    const bool canPay = Money <= belongings.Money[Currency::Money];
    // A change is reported before a full bag, and 0 lets the trade go through. Nothing has been
    // moved up to here, so a failure leaves the belongings as they were.
    const uint8_t failure = !isThere || !arePetsThere || !canPay           ? changed
                            : !Field.Get<PracticeThings>().HasRoomFor(gem) ? bagFull
                                                                           : 0;
    if (failure)
    {
        Field.Tell(TradeFailure{failure});
        return End();
    }
    Field.Tell(TradeCompletion());
    for (const std::optional<Offer>& offer : Things)
    {
        if (offer)
        {
            Field.Get<PracticeThings>().Change(offer->Place, {});
        }
    }
    Field.Get<PracticePurse>().Pay(Currency::Money, Money);
    Field.Get<PracticePurse>().Earn(Currency::Money, OtherMoney);
    Field.Get<PracticeThings>().Give(gem);
    HaveWolf[Field.GetRole()] |= Wolf.has_value();
    Field.Get<PracticePets>().Exchange(given, Wolf ? std::vector{*Wolf} : std::vector<PracticePets::PracticePet>());
    End();
}
