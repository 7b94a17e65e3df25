#include "practice/server/trade/Exchange.h"

#include "logic/thing/ContainerRecords.h"
#include "practice/server/companions/Pets.h"
#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
constexpr uint8_t Done = 1, Refused = 2;
constexpr uint32_t Gem = 9201, OtherMoney = 500;
constexpr float Reach = 8;
constexpr uint32_t Pause = 800; // before the partner does something

PracticeRecord MakeInvitation(uint16_t identifier, uint32_t asker, uint32_t asked, uint8_t result)
{
    PracticeRecord record(identifier);
    record.At(4).Write(asker);
    record.At(8).Write(asked);
    record.At(12).Write(result);
    record.At(16);
    return record;
}

PracticeRecord MakeNotice(uint16_t identifier, uint8_t value)
{
    PracticeRecord record(identifier);
    record.At(4).Write(value);
    record.At(6);
    return record;
}
}

PracticeExchange::PracticeExchange(PracticeField& field) : PracticeArea(field)
{
    On(24100, &PracticeExchange::Invite);
    On(24101, &PracticeExchange::Cancel);
    On(24102, &PracticeExchange::OnAnswered);
    On(24103, &PracticeExchange::Put);
    On(24104, &PracticeExchange::Remove);
    On(24107, &PracticeExchange::SetMoney);
    On(24109, &PracticeExchange::Lock);
    On(24110, &PracticeExchange::Confirm);
    On(24112, &PracticeExchange::SetPet);
    On(24113, &PracticeExchange::SetPet);
}

bool PracticeExchange::IsNear(const PracticePerson& person)
{
    return glm::distance(person.GetPlace(Field.GetServer().GetTime()), Field.GetPlayer().Place) <= Reach;
}

void PracticeExchange::Later(uint32_t milliseconds, std::function<void()> action)
{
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
    PracticePerson* lin =
        HasAsked || Partner != 0 ? nullptr : Field.Get<PracticeNeighbours>().FindPerson(MeadowPeople::Lin);
    if (!lin || glm::distance(lin->GetPlace(Field.GetServer().GetTime()), Field.GetPlayer().Place) > earshot)
    {
        return;
    }
    HasAsked = true;
    Partner = MeadowPeople::Lin;
    Stop(*lin);
    Field.Tell(MakeInvitation(24100, MeadowPeople::Lin, Field.GetPlayerId(), 0));
    constexpr uint32_t patience = 30'000;
    Later(patience,
          [this]
          {
              if (!IsOpen)
              {
                  Field.Tell(MakeNotice(24101, 1));
                  End();
              }
          });
}

void PracticeExchange::Cancel(const NetMessage&)
{
    Field.Tell(MakeNotice(24101, 0));
    End();
}

void PracticeExchange::OnAnswered(const NetMessage& request)
{
    const auto asker = request.GetReader(4).Read<uint32_t>();
    const bool accepts = request.GetReader(12).Read<uint8_t>() == Done;
    if (asker == Partner && !IsOpen)
    {
        accepts ? Begin(asker, Field.GetPlayerId()) : End();
    }
}

void PracticeExchange::Invite(const NetMessage& request)
{
    const auto asked = request.GetReader(8).Read<uint32_t>();
    constexpr uint8_t delivered = 1, busy = 2, refused = 3;
    PracticePerson* person = Field.Get<PracticeNeighbours>().FindPerson(asked);
    const uint8_t result = Partner != 0 ? busy : person && IsNear(*person) ? delivered : refused;
    Field.Tell(MakeInvitation(24100, Field.GetPlayerId(), asked, result));
    if (result == delivered)
    {
        Partner = asked;
        Stop(*person);
        Later(Pause, [=, this] { Begin(Field.GetPlayerId(), asked); });
    }
}

void PracticeExchange::Begin(uint32_t asker, uint32_t asked)
{
    IsOpen = true;
    Field.Tell(MakeInvitation(24102, asker, asked, Done));
    Later(Pause,
          [this]
          {
              PracticeRecord thing(24105);
              thing.At(4).Write(uint8_t(0));
              WriteThingRecord(thing.At(5), Field.Get<PracticeThings>().GetTable().Make(Gem));
              Field.Tell(std::move(thing));
              PracticeRecord money(24108);
              money.At(4).Write(OtherMoney);
              Field.Tell(std::move(money));
              OfferWolf();
          });
}

void PracticeExchange::Put(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    const ThingPlace place = ReadThingPlace(reader);
    const auto slot = reader.Read<uint8_t>();
    const ThingRecord* thing = Field.GetPlayer().Belongings.Find(place);
    const bool isOffered =
        std::ranges::any_of(Things, [&](const auto& offer) { return offer && offer->Place == place; });
    const bool isDone = IsOpen && !IsLocked && place.Container == ContainerType::NormalBag && slot < Things.size() &&
                        !Things[slot] && !isOffered && thing && !IsEmpty(*thing) && !GetHead(*thing)->IsBound;
    if (isDone)
    {
        Things[slot] = {place, *thing};
    }
    PracticeRecord answer(24103);
    WritePlace(answer.At(4), place);
    answer.At(6).Write(slot);
    answer.At(7).Write(isDone ? Done : Refused);
    Field.Tell(std::move(answer));
}

void PracticeExchange::Remove(const NetMessage& request)
{
    const auto slot = request.GetReader().Read<uint8_t>();
    const bool isDone = IsOpen && !IsLocked && slot < Things.size() && std::exchange(Things[slot], {});
    PracticeRecord answer(24104);
    answer.At(4).Write(slot);
    answer.At(5).Write(isDone ? Done : Refused);
    Field.Tell(std::move(answer));
}

// Of Mei, who has one to give away.
void PracticeExchange::OfferWolf()
{
    constexpr uint8_t level = 5;
    if (Partner == MeadowPeople::Mei && !HasGivenWolf)
    {
        Wolf = Field.Get<PracticePets>().MakePet(PracticePets::Wolf, level);
        PracticeRecord record(24114);
        PracticePets::WriteListed(record.At(8), *Wolf);
        Field.Tell(std::move(record));
    }
}

// Puts it in or takes it back, as the request says.
void PracticeExchange::SetPet(const NetMessage& request)
{
    const bool isPut = request.GetIdentifier() == 24112;
    const auto slot = request.GetReader(8).Read<uint32_t>(), pet = request.GetReader(12).Read<uint32_t>();
    const bool isOffered = std::ranges::find(Pets, pet) != Pets.end();
    const bool isThere = slot < Pets.size() && Pets[slot] == (isPut ? 0 : pet);
    const bool isDone =
        IsOpen && !IsLocked && isThere && (!isPut || (!isOffered && Field.Get<PracticePets>().FindIdle(pet)));
    if (isDone)
    {
        Pets[slot] = isPut ? pet : 0;
    }
    PracticeRecord answer(request.GetIdentifier());
    answer.At(4).Write(isDone);
    answer.At(8).Write(slot);
    answer.At(12).Write(pet);
    Field.Tell(std::move(answer));
}

void PracticeExchange::SetMoney(const NetMessage& request)
{
    const auto amount = request.GetReader().Read<uint32_t>();
    const bool isDone =
        IsOpen && !IsLocked && amount <= Field.Get<PracticeThings>().GetBelongings().Money.at(Currency::Money);
    Money = isDone ? amount : Money;
    PracticeRecord answer(24107);
    answer.At(4).Write(amount);
    answer.At(8).Write(isDone ? Done : Refused);
    answer.At(12);
    Field.Tell(std::move(answer));
}

void PracticeExchange::TellStep(uint16_t identifier, bool isPartner)
{
    Field.Tell(MakeNotice(identifier, isPartner));
}

void PracticeExchange::Lock(const NetMessage&)
{
    if (IsOpen && !std::exchange(IsLocked, true))
    {
        TellStep(24109, false);
        Later(Pause, [this] { TellStep(24109, true); });
    }
}

void PracticeExchange::Confirm(const NetMessage&)
{
    if (IsLocked && !std::exchange(IsConfirmed, true))
    {
        TellStep(24110, false);
        Later(Pause,
              [this]
              {
                  TellStep(24110, true);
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
    const bool isThere = std::ranges::all_of(Things, [&](const auto& offer)
                                             { return !offer || *belongings.Find(offer->Place) == offer->Thing; });
    std::vector<uint32_t> given;
    std::ranges::copy_if(Pets, std::back_inserter(given),
                         [this](uint32_t pet) { return Field.Get<PracticePets>().FindIdle(pet); });
    const bool arePetsThere = given.size() == Pets.size() - size_t(std::ranges::count(Pets, 0u)) &&
                              Field.Get<PracticePets>().CanExchange(given.size(), Wolf ? 1 : 0);
    const bool canPay = Money <= belongings.Money[Currency::Money];
    const uint8_t failure = !isThere || !arePetsThere || !canPay           ? changed
                            : !Field.Get<PracticeThings>().HasRoomFor(gem) ? bagFull
                                                                           : 0;
    if (failure)
    {
        Field.Tell(MakeNotice(24116, failure));
        return End();
    }
    Field.Tell(PracticeRecord(24111));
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
    HasGivenWolf |= Wolf.has_value();
    Field.Get<PracticePets>().Exchange(given, Wolf ? std::vector{*Wolf} : std::vector<PracticePets::PracticePet>());
    End();
}
