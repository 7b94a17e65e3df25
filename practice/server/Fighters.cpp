#include "practice/server/Fighters.h"

#include "practice/MeadowPlaces.h"
#include "practice/server/companions/Pets.h"
#include "practice/server/Feuds.h"
#include "practice/server/Field.h"
#include "practice/server/Guides.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Outfit.h"
#include "practice/server/things/Purse.h"
#include "practice/ShorePlaces.h"

#include <algorithm>

using namespace PracticeStatus;

namespace
{
constexpr uint32_t PoisonPause = 2000, PoisonLoss = 4;
constexpr uint32_t RecoveryPause = 4000;
constexpr uint8_t LastGivenLevel = 10, LastLevel = 100; // from the first one on, heroes ask for the next level
constexpr uint32_t CorpseTime = 5000, LairTime = 3000, RevivalTime = 10'000;
}

PracticeFighters::PracticeFighters(PracticeField& field)
    : PracticeArea(field), RevivalPrices(ReadPracticeTable("ReviveCfg.xml"))
{
    On(20603, &PracticeFighters::OnRevivalWanted);
    On(20614, &PracticeFighters::OnRiseWanted);
    On(25002, &PracticeFighters::CancelStatus);
}

void PracticeFighters::TellNumber(uint16_t identifier, uint32_t object, uint32_t value)
{
    PracticeRecord record(identifier);
    record.At(4).Write(object);
    record.At(8).Write(value);
    Field.TellOnMap(std::move(record));
}

void PracticeFighters::TellHealth(uint32_t object, const PracticeStrength& strength)
{
    PracticeRecord record(16000);
    record.At(4).Write(object);
    record.At(8).Write(strength.HP);
    record.At(12).Write(strength.MP);
    Field.TellOnMap(std::move(record));
}

void PracticeFighters::TellStatus(uint32_t object, uint16_t status, uint32_t seconds)
{
    PracticeRecord record(25001);
    record.At(4).Write(object);
    record.At(8).Write(status);
    record.At(10).Write(uint8_t(1)); // its level
    record.At(12).Write(seconds);
    Field.TellOnMap(std::move(record));
}

std::optional<PracticeFighter> PracticeFighters::Find(uint32_t id)
{
    if (id == Field.GetPlayerId())
    {
        PracticeHero& player = Field.GetPlayer();
        return PracticeFighter{id, player.Place, player.Strength, nullptr};
    }
    if (const std::optional<PracticeFighter> pet = Field.Get<PracticePets>().FindFighter(id))
    {
        return pet;
    }
    PracticeFigure* figure = Field.Get<PracticeNeighbours>().Find(id);
    if (!figure || !figure->IsPresent || figure->Strength.MaxHP == 0)
    {
        return {};
    }
    return PracticeFighter{id, figure->GetPlace(Field.GetServer().GetTime()), figure->Strength, figure};
}

bool PracticeFighters::HasStatus(const PracticeStrength& strength, uint16_t status)
{
    const auto found = strength.Statuses.find(status);
    return found != strength.Statuses.end() && found->second > Field.GetServer().GetTime();
}

void PracticeFighters::StopChant()
{
    if (std::exchange(Field.GetPlayer().Chant, 0) != 0)
    {
        PracticeRecord record(21009);
        record.At(4).Write(Field.GetPlayerId());
        Field.TellOnMap(std::move(record));
    }
}

void PracticeFighters::GiveStatus(uint32_t object, uint16_t status, uint32_t seconds)
{
    const auto pause = Field.GetServer().Pause();
    const std::optional<PracticeFighter> fighter = Find(object);
    if (!fighter || fighter->Strength.IsDead())
    {
        return;
    }
    const uint64_t end = Field.GetServer().GetTime() + seconds * 1000;
    fighter->Strength.Statuses[status] = end;
    TellStatus(object, status, seconds);
    if (object == Field.GetPlayerId() && (status == Frozen || status == Mist))
    {
        StopChant();
    }
    if (status == Poison)
    {
        PoisonLater(object, end);
    }
    Field.Later(seconds * 1000,
                [=, this, isPlayer = object == Field.GetPlayerId()]
                {
                    const uint32_t id = isPlayer ? Field.GetPlayerId() : object; // he may have changed the line
                    const std::optional<PracticeFighter> healed = Find(id);
                    if (healed && healed->Strength.Statuses.contains(status) && !HasStatus(healed->Strength, status))
                    {
                        EndStatus(id, status);
                    }
                });
}

void PracticeFighters::EndStatus(uint32_t id, uint16_t status)
{
    const std::optional<PracticeFighter> fighter = Find(id);
    if (fighter && fighter->Strength.Statuses.erase(status) != 0)
    {
        PracticeRecord record(25002);
        record.At(4).Write(id);
        record.At(8).Write(uint32_t(status));
        Field.TellOnMap(std::move(record));
    }
}

// It goes on until that end, unless another dose has come.
void PracticeFighters::PoisonLater(uint32_t id, uint64_t end)
{
    constexpr uint8_t healthByValue = 46;
    Field.Later(PoisonPause,
                [=, this]
                {
                    const std::optional<PracticeFighter> fighter = Find(id);
                    if (!fighter || fighter->Strength.IsDead() || !fighter->Strength.Statuses.contains(Poison) ||
                        fighter->Strength.Statuses[Poison] != end)
                    {
                        return;
                    }
                    PracticeRecord record(25004);
                    record.At(4).Write(id);
                    record.At(8).Write(Poison);
                    record.At(10).Write(uint8_t(1)); // its level
                    record.At(11).Write(healthByValue);
                    record.At(12).Write(-float(PoisonLoss));
                    Field.TellOnMap(std::move(record));
                    Hurt(id, PoisonLoss);
                    PoisonLater(id, end);
                });
}

void PracticeFighters::Hurt(uint32_t object, uint32_t loss)
{
    const auto pause = Field.GetServer().Pause();
    const std::optional<PracticeFighter> fighter = Find(object);
    if (!fighter || fighter->Strength.IsDead())
    {
        return;
    }
    fighter->Strength.HP -= std::min(fighter->Strength.HP, loss);
    TellNumber(16002, object, fighter->Strength.HP);
    if (fighter->Strength.IsDead())
    {
        Die(*fighter, Nobody);
    }
}

void PracticeFighters::CancelStatus(const NetMessage& request)
{
    const auto status = request.GetReader(8).Read<uint16_t>();
    if (status == Shield || status == WolfShape)
    {
        EndStatus(Field.GetPlayerId(), status);
    }
}

void PracticeFighters::Die(const PracticeFighter& dead, uint32_t killer)
{
    while (!dead.Strength.Statuses.empty())
    {
        EndStatus(dead.Id, dead.Strength.Statuses.begin()->first);
    }
    PracticeHero& player = Field.GetPlayer();
    PracticeRecord record(20602);
    record.At(4).Write(dead.Id);
    record.At(8).Write(uint32_t(killer != Nobody));
    record.At(12).Write(killer);
    record.At(16).Write(player.Revivals[size_t(ReviveMode::Here)]);
    record.At(20).Write(player.Revivals[size_t(ReviveMode::HereStronger)]);
    Field.TellOnMap(std::move(record));
    if (Field.Get<PracticePets>().FindFighter(dead.Id))
    {
        return Field.Get<PracticePets>().GoHomeLater(dead.Id);
    }
    if (!dead.Figure)
    {
        player.Chant = 0;
        Field.ForEachArea([](PracticeArea& area) { area.OnPlayerFell(); });
        return; // he chooses himself where he gets up
    }
    Field.Get<PracticeNeighbours>().Stop(*dead.Figure);
    const auto* wolf = dynamic_cast<PracticeMonster*>(dead.Figure);
    if (!wolf)
    {
        const auto* person = dynamic_cast<PracticePerson*>(dead.Figure);
        if (person && killer == Field.GetPlayerId())
        {
            Field.Get<PracticeFeuds>().Blame(*person);
        }
        Field.Later(RevivalTime,
                    [this, id = dead.Id]
                    {
                        if (const std::optional<PracticeFighter> fallen = Find(id); fallen && fallen->Strength.IsDead())
                        {
                            Revive(*fallen, fallen->Place);
                        }
                    });
        return;
    }
    if (killer == Field.GetPlayerId() || killer == Nobody || Field.Get<PracticePets>().FindFighter(killer))
    {
        GainExperience(20u * wolf->Like.Level * Field.Get<PracticeGuides>().GetFightFactor());
        Field.Get<PracticePets>().LearnFrom(wolf->Like.Level);
        Field.ForEachArea([&](PracticeArea& area) { area.OnKilled(*wolf); });
    }
    Field.Later(CorpseTime, [this, id = wolf->Id] { Field.Get<PracticeNeighbours>().Hide(id); });
    Field.Later(CorpseTime + LairTime,
                [this, id = wolf->Id, like = wolf->Like, home = wolf->Home, map = wolf->Map]
                {
                    std::vector<std::unique_ptr<PracticeFigure>> cub;
                    cub.push_back(std::make_unique<PracticeMonster>(id, like, home));
                    cub.back()->Map = map;
                    Field.Get<PracticeNeighbours>().Add(std::move(cub));
                });
}

void PracticeFighters::GainExperience(uint32_t amount)
{
    PracticeHero& player = Field.GetPlayer();
    const uint32_t gain = std::min(amount, player.GetMostExp() - player.Exp);
    player.Exp += gain;
    PracticeRecord record(20606);
    record.At(4).Write(gain);
    record.At(8).Write(player.Exp);
    record.At(12).Write(uint8_t(0)); // his own
    Field.TellOnMap(std::move(record));
    if (player.Exp >= player.GetNextExp() && player.Strength.Level < LastGivenLevel)
    {
        Rise();
    }
}

void PracticeFighters::OnRiseWanted(const NetMessage&)
{
    const PracticeHero& player = Field.GetPlayer();
    if (player.Exp >= player.GetNextExp() && player.Strength.Level < LastLevel && !player.Strength.IsDead())
    {
        Rise();
    }
}

void PracticeFighters::Rise()
{
    PracticeHero& player = Field.GetPlayer();
    player.Exp -= player.GetNextExp();
    PracticeStrength& strength = player.Strength;
    ++strength.Level;
    Field.Get<PracticeOutfit>().Dress(player);
    strength.HP = strength.MaxHP;
    strength.MP = strength.MaxMP;
    strength.SP = PracticeStrength::MaxSP;
    PracticeRecord rise(20605);
    ByteWriter& fields = rise.At(4);
    fields.Write(Field.GetPlayerId());
    for (uint32_t number :
         {uint32_t(strength.Level), player.GetMostExp(), player.GetNextExp(), player.Exp, strength.MaxHP, strength.HP,
          strength.MaxMP, strength.MP, 100u, strength.SP, 100u, 100u}) // the last are gauge and energy
    {
        fields.Write(number);
    }
    Field.TellOnMap(std::move(rise));
}

void PracticeFighters::OnRevivalWanted(const NetMessage& request)
{
    constexpr uint32_t shieldTime = 60; // seconds
    const std::optional<PracticeFighter> player = Find(Field.GetPlayerId());
    const auto wanted = request.GetReader(8).Read<uint32_t>();
    const auto mode = ReviveMode(wanted);
    if (wanted >= ReviveModeCount || !player->Strength.IsDead() || !Field.IsPlayerHere() || !PayRevival(mode))
    {
        return;
    }
    ++Field.GetPlayer().Revivals[wanted];
    const glm::vec2 arrival = Field.GetPlayer().Map == ShorePlaces::Map ? ShorePlaces::Arrival : MeadowPlaces::Arrival;
    Revive(*player, mode == ReviveMode::SafePlace ? arrival : player->Place);
    if (mode == ReviveMode::HereStronger)
    {
        GiveStatus(Field.GetPlayerId(), Shield, shieldTime);
    }
}

// With bound money if that is enough, but not for the strength.
bool PracticeFighters::PayRevival(ReviveMode mode)
{
    const uint32_t price = RevivalPrices.GetPrice(mode, Field.GetPlayer().Revivals[size_t(mode)]);
    return price == 0 || (mode == ReviveMode::Here && Field.Get<PracticePurse>().Pay(Currency::BindMoney, price)) ||
           Field.Get<PracticePurse>().Pay(Currency::Money, price);
}

// Who has no health yet could not stand up.
void PracticeFighters::Revive(const PracticeFighter& dead, const glm::vec2& place)
{
    dead.Strength.HP = dead.Strength.MaxHP / 2;
    if (!dead.Figure)
    {
        Field.GetPlayer().Place = place;
    }
    TellHealth(dead.Id, dead.Strength);
    constexpr uint32_t blessing = 3; // seconds
    GiveStatus(dead.Id, Awake, blessing);
    PracticeRecord record(20608);
    record.At(4).Write(dead.Id);
    record.At(8).Write(place.x);
    record.At(12).Write(place.y);
    Field.TellOnMap(std::move(record));
    if (dead.Figure)
    {
        Field.Get<PracticeNeighbours>().GoOnLater(*dead.Figure);
    }
}

// Somebody who lives gets well again by and by.
void PracticeFighters::RecoverLater()
{
    Field.Later(RecoveryPause,
                [this, visit = Field.GetServer().GetConnection()]
                {
                    if (!Field.IsPlayerHere() || visit != Field.GetServer().GetConnection())
                    {
                        return;
                    }
                    PracticeStrength& player = Field.GetPlayer().Strength;
                    if (!player.IsDead() && (player.HP < player.MaxHP || player.MP < player.MaxMP))
                    {
                        player.HP = std::min(player.HP + player.MaxHP / 25, player.MaxHP);
                        player.MP = std::min(player.MP + player.MaxMP / 12, player.MaxMP);
                        TellHealth(Field.GetPlayerId(), player);
                    }
                    RecoverLater();
                });
}

void PracticeFighters::OnPlayerCame()
{
    Field.GetPlayer().Chant = 0;
    TellSkills();
    TellStatuses();
    RecoverLater();
}

void PracticeFighters::TellSkills()
{
    const std::map<uint16_t, uint8_t>& learned = Field.GetPlayer().Skills;
    PracticeRecord record(21003);
    record.At(4).Write(Field.GetPlayerId());
    record.At(8).Write(uint16_t(learned.size()));
    for (ByteWriter& writer = record.At(10); const auto& [skill, level] : learned)
    {
        writer.Write(skill);
        writer.Write(level);
        writer.Write(uint16_t()); // seconds that it has to cool down
    }
    Field.TellOnMap(std::move(record));
}

// All of the player's: some may have ended on his way.
void PracticeFighters::TellStatuses()
{
    std::map<uint16_t, uint64_t>& statuses = Field.GetPlayer().Strength.Statuses;
    const uint64_t now = Field.GetServer().GetTime();
    std::erase_if(statuses, [now](const auto& status) { return status.second <= now; });
    PracticeRecord record(25000);
    record.At(4).Write(Field.GetPlayerId());
    record.At(8).Write(uint8_t(statuses.size()));
    for (ByteWriter& writer = record.At(9); const auto& [status, end] : statuses)
    {
        writer.Write(status);
        writer.Write(uint32_t(end - now) / 1000 + 1);
        writer.Write(uint8_t(1)); // its level
    }
    Field.TellOnMap(std::move(record));
}
