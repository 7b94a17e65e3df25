#include "practice/server/trade/Exchange.h"

#include "logic/thing/ContainerRecords.h"
#include "practice/server/Field.h"
#include "practice/server/People.h"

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

bool PracticeExchange::IsNear(const PracticePerson& person)
{
    return glm::distance(person.GetPlace(Field.Server.GetTime()), Field.GetPlayer().Place) <= Reach;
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
        const uint64_t now = Field.Server.GetTime();
        Field.Stop(person);
        person.Halt(now);
        Field.Tell(person.DescribeArrival(now));
        Field.TellWalk(person);
    }
}

void PracticeExchange::End()
{
    if (PracticePerson* person = Field.FindPerson(std::exchange(Partner, 0)))
    {
        Field.GoOnLater(*person);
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
    PracticePerson* lin = HasAsked || Partner != 0 ? nullptr : Field.FindPerson(MeadowPeople::Lin);
    if (!lin || glm::distance(lin->GetPlace(Field.Server.GetTime()), Field.GetPlayer().Place) > earshot)
    {
        return;
    }
    HasAsked = true;
    Partner = MeadowPeople::Lin;
    Stop(*lin);
    Field.Tell(MakeInvitation(24100, MeadowPeople::Lin, Field.PlayerId, 0));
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

void PracticeExchange::OnRequest(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    switch (request.GetIdentifier())
    {
    case 24100: reader.Skip(4); return Invite(reader.Read<uint32_t>());
    case 24101: Field.Tell(MakeNotice(24101, 0)); return End();
    case 24102:
    {
        const auto asker = reader.Read<uint32_t>();
        reader.Skip(4);
        const bool accepts = reader.Read<uint8_t>() == Done;
        if (asker == Partner && !IsOpen)
        {
            accepts ? Begin(asker, Field.PlayerId) : End();
        }
        return;
    }
    case 24103:
    {
        const ThingPlace place = ReadThingPlace(reader);
        return Put(place, reader.Read<uint8_t>());
    }
    case 24104: return Remove(reader.Read<uint8_t>());
    case 24112:
    case 24113:
    {
        reader.Skip(4);
        const auto slot = reader.Read<uint32_t>();
        return SetPet(request.GetIdentifier(), slot, reader.Read<uint32_t>());
    }
    case 24107: return SetMoney(reader.Read<uint32_t>());
    case 24109: return Lock();
    case 24110: return Confirm();
    default: return;
    }
}

void PracticeExchange::Invite(uint32_t asked)
{
    constexpr uint8_t delivered = 1, busy = 2, refused = 3;
    PracticePerson* person = Field.FindPerson(asked);
    const uint8_t result = Partner != 0 ? busy : person && IsNear(*person) ? delivered : refused;
    Field.Tell(MakeInvitation(24100, Field.PlayerId, asked, result));
    if (result == delivered)
    {
        Partner = asked;
        Stop(*person);
        Later(Pause, [=, this] { Begin(Field.PlayerId, asked); });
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
              WriteThingRecord(thing.At(5), Field.Things.GetTable().Make(Gem));
              Field.Tell(std::move(thing));
              PracticeRecord money(24108);
              money.At(4).Write(OtherMoney);
              Field.Tell(std::move(money));
              OfferWolf();
          });
}

void PracticeExchange::Put(const ThingPlace& place, uint8_t slot)
{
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

void PracticeExchange::Remove(uint8_t slot)
{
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
        Wolf = Field.Pets.MakePet(PracticePets::Wolf, level);
        PracticeRecord record(24114);
        PracticePets::WriteListed(record.At(8), *Wolf);
        Field.Tell(std::move(record));
    }
}

// Puts it in or takes it back, as the request says.
void PracticeExchange::SetPet(uint16_t request, uint32_t slot, uint32_t pet)
{
    const bool isPut = request == 24112;
    const bool isOffered = std::ranges::find(Pets, pet) != Pets.end();
    const bool isThere = slot < Pets.size() && Pets[slot] == (isPut ? 0 : pet);
    const bool isDone = IsOpen && !IsLocked && isThere && (!isPut || (!isOffered && Field.Pets.FindIdle(pet)));
    if (isDone)
    {
        Pets[slot] = isPut ? pet : 0;
    }
    PracticeRecord answer(request);
    answer.At(4).Write(isDone);
    answer.At(8).Write(slot);
    answer.At(12).Write(pet);
    Field.Tell(std::move(answer));
}

void PracticeExchange::SetMoney(uint32_t amount)
{
    const bool isDone = IsOpen && !IsLocked && amount <= Field.Things.GetBelongings().Money.at(Currency::Money);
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

void PracticeExchange::Lock()
{
    if (IsOpen && !std::exchange(IsLocked, true))
    {
        TellStep(24109, false);
        Later(Pause, [this] { TellStep(24109, true); });
    }
}

void PracticeExchange::Confirm()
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
    const ThingRecord gem = Field.Things.GetTable().Make(Gem);
    PracticeBelongings& belongings = Field.GetPlayer().Belongings;
    const bool isThere = std::ranges::all_of(Things, [&](const auto& offer)
                                             { return !offer || *belongings.Find(offer->Place) == offer->Thing; });
    std::vector<uint32_t> given;
    std::ranges::copy_if(Pets, std::back_inserter(given), [this](uint32_t pet) { return Field.Pets.FindIdle(pet); });
    const bool arePetsThere = given.size() == Pets.size() - size_t(std::ranges::count(Pets, 0u)) &&
                              Field.Pets.CanExchange(given.size(), Wolf ? 1 : 0);
    const bool canPay = Money <= belongings.Money[Currency::Money];
    const uint8_t failure = !isThere || !arePetsThere || !canPay ? changed
                            : !Field.Things.HasRoomFor(gem)      ? bagFull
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
            Field.Things.Change(offer->Place, {});
        }
    }
    Field.Things.Pay(Currency::Money, Money);
    Field.Things.Earn(Currency::Money, OtherMoney);
    Field.Things.Give(gem);
    HasGivenWolf |= Wolf.has_value();
    Field.Pets.Exchange(given, Wolf ? std::vector{*Wolf} : std::vector<PracticePets::PracticePet>());
    End();
}
