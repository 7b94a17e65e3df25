/*
 * Keeps health, statuses, deaths, revivals and experience in the field, and tells the map about
 * changes. Others name a fighter by id, and Find turns the id into a PracticeFighter whose
 * Strength refers to the lasting record, so writing through it changes the real one. Hurt takes
 * health and calls Die at zero; Die clears the statuses and then goes separate ways for pets, the
 * player, persons and monsters. Work that is put off looks its fighter up again by id, because he
 * may be gone, healed or revived by then.
 */
#include "practice/server/Fighters.h"

#include "practice/land/CavePlaces.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/companions/Pets.h"
#include "practice/server/Feuds.h"
#include "practice/server/Field.h"
#include "practice/server/Fight.h"
#include "practice/server/Guides.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Sounds.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Outfit.h"
#include "practice/server/things/Purse.h"

#include <algorithm>

using namespace PracticeStatus;

namespace
{
// Milliseconds and health: a poison of 9 seconds bites after 2, 4, 6 and 8 seconds and takes 16 in
// all.
constexpr uint32_t PoisonPause = 2000, PoisonLoss = 4;
constexpr uint32_t RecoveryPause = 4000;
constexpr uint8_t LastGivenLevel = 10, LastLevel = 100; // from the first one on, heroes ask for the next level
constexpr uint32_t CorpseTime = 5000, LairTime = 3000, RevivalTime = 10'000;

bool CanRise(const PracticeHero& hero)
{
    // At the last level experience may still pile up, but it buys nothing more.
    return hero.Exp >= hero.GetNextExp() && hero.Strength.Level < LastLevel;
}
}

PracticeFighters::PracticeFighters(PracticeField& field)
    : PracticeArea(field), RevivalPrices(ReadPracticeTable("ReviveCfg.xml"))
{
    On(&PracticeFighters::OnRevivalWanted);
    On(&PracticeFighters::OnRiseWanted);
    On(&PracticeFighters::CancelStatus);
}

glm::vec2 PracticeFighters::GetSafePlace(uint16_t map)
{
    // Any map other than the shore and the cave falls through to the meadow's arrival place.
    return map == ShorePlaces::Map  ? ShorePlaces::Arrival
           : map == CavePlaces::Map ? CavePlaces::Arrival
                                    : MeadowPlaces::Arrival;
}

void PracticeFighters::TellHealth(uint32_t object, const PracticeStrength& strength)
{
    Field.TellOnMap(HealthChange{.Object = object, .HP = strength.HP, .MP = strength.MP});
}

// Whoever has none is dead for the game, and does nothing more that could be heard.
void PracticeFighters::TellHP(const PracticeFighter& fighter)
{
    if (fighter.Strength.IsDead())
    {
        PlaySound(Field, fighter.Id == Field.GetPlayerId() ? PracticeSound::Death : PracticeSound::Fall);
    }
    Field.TellOnMap(HPChange{fighter.Id, fighter.Strength.HP});
}

void PracticeFighters::TellStatus(uint32_t object, uint16_t status, uint32_t seconds)
{
    Field.TellOnMap(StatusAdded{object, {.Status = status, .Seconds = int32_t(seconds)}});
}

// Looks for the player first, then pets, then neighbours. Empty for an unknown id, for a figure
// that is not present and for one without any MaxHP, which cannot fight. The dead are found too,
// so callers must ask IsDead themselves. Place is a copy from this moment, while Strength is a
// reference.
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
    // An entry can outlast its end until a timer or TellStatuses removes it, so finding it is not
    // enough: the end must still lie ahead.
    return found != strength.Statuses.end() && found->second > Field.GetServer().GetTime();
}

void PracticeFighters::StopChant()
{
    // Zero means no chant. Taking the number and clearing it in one step keeps a second call from
    // telling the break twice.
    if (std::exchange(Field.GetPlayer().Chant, 0) != 0)
    {
        Field.TellOnMap(ChantBreak{Field.GetPlayerId()});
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
    // The product is reckoned in 32 bits, so seconds may be 4,294,967 at most before it wraps.
    const uint64_t end = Field.GetServer().GetTime() + seconds * 1000;
    // A new dose replaces the old end, even with an earlier one; times are not added up.
    fighter->Strength.Statuses[status] = end;
    TellStatus(object, status, seconds);
    // Neither of these two lets the player go on chanting.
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
                    // The timer of an earlier dose must not end a later one. Given for 10 seconds
                    // at 0 and again at 4, the status ends at 14: the first timer finds it still
                    // running at 10 and leaves it, and the second removes it.
                    if (healed && healed->Strength.Statuses.contains(status) && !HasStatus(healed->Strength, status))
                    {
                        EndStatus(id, status);
                    }
                });
}

void PracticeFighters::EndStatus(uint32_t id, uint16_t status)
{
    const std::optional<PracticeFighter> fighter = Find(id);
    // The erase count tells whether he had it, so ending a status he lacks sends nothing.
    if (fighter && fighter->Strength.Statuses.erase(status) != 0)
    {
        Field.TellOnMap(StatusRemoved{id, status});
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
                    // The end serves as the mark of a dose: when another one has moved it, this
                    // chain stops and only the newer one goes on biting. Asking contains first
                    // matters, since the brackets would add an entry for somebody who is not
                    // poisoned.
                    if (!fighter || fighter->Strength.IsDead() || !fighter->Strength.Statuses.contains(Poison) ||
                        fighter->Strength.Statuses[Poison] != end)
                    {
                        return;
                    }
                    Field.TellOnMap(StatusNumber{
                        .Object = id, .Status = Poison, .Kind = healthByValue, .Value = -float(PoisonLoss)});
                    Hurt(id, PoisonLoss);
                    // This is also reached when the loss has just killed him. The next round then
                    // finds him dead, or revived without the status, and stops.
                    PoisonLater(id, end);
                });
}

void PracticeFighters::Hurt(uint32_t object, uint32_t loss)
{
    const auto pause = Field.GetServer().Pause();
    const std::optional<PracticeFighter> fighter = Find(object);
    // Turning the dead away here keeps Die from running twice for one death.
    if (!fighter || fighter->Strength.IsDead())
    {
        return;
    }
    // Health is unsigned, so the loss is cut to what is left: with 3 health and a loss of 4, only
    // 3 are taken and the result is 0, not a huge number.
    fighter->Strength.HP -= std::min(fighter->Strength.HP, loss);
    TellHP(*fighter);
    if (fighter->Strength.IsDead())
    {
        // Poison comes this way without a killer, and Die counts a monster that falls so as the
        // player's.
        Die(*fighter, Nobody);
    }
}

void PracticeFighters::CancelStatus(const CancelStatusRequest& request)
{
    // Only these two can be laid down at the player's wish; a request to drop Poison or Frozen is
    // ignored.
    if (request.Status == Shield || request.Status == WolfShape)
    {
        EndStatus(Field.GetPlayerId(), request.Status);
    }
}

void PracticeFighters::Die(const PracticeFighter& dead, uint32_t killer)
{
    // EndStatus finds him again by id and erases from that record. It must be the same Strength as
    // here, or the map would never become empty, so call Die while Find still knows him.
    while (!dead.Strength.Statuses.empty())
    {
        EndStatus(dead.Id, dead.Strength.Statuses.begin()->first);
    }
    PracticeHero& player = Field.GetPlayer();
    Field.TellOnMap(DeathNotice{.Object = dead.Id,
                                .HasKiller = killer != Nobody,
                                .Killer = killer,
                                .CountHere = player.Revivals[size_t(ReviveMode::Here)],
                                .CountHereStronger = player.Revivals[size_t(ReviveMode::HereStronger)]});
    // This is asked before the test for a missing Figure, so that a fallen pet cannot be taken for
    // the player.
    if (Field.Get<PracticePets>().FindFighter(dead.Id))
    {
        return Field.Get<PracticePets>().GoHomeLater(dead.Id);
    }
    if (!dead.Figure)
    {
        // Cleared directly instead of through StopChant, so no ChantBreak follows the death
        // notice.
        player.Chant = 0;
        Field.ForEachArea([](PracticeArea& area) { area.OnPlayerFell(); });
        return; // he chooses himself where he gets up
    }
    Field.Get<PracticeNeighbours>().Stop(*dead.Figure);
    const auto* wolf = dynamic_cast<PracticeMonster*>(dead.Figure);
    if (!wolf)
    {
        const auto* person = dynamic_cast<PracticePerson*>(dead.Figure);
        // Only the player's own blow is blamed on him; a death by poison or by a pet is not.
        if (person && killer == Field.GetPlayerId())
        {
            Field.Get<PracticeFeuds>().Blame(*person);
        }
        Field.Later(RevivalTime,
                    [this, id = dead.Id]
                    {
                        // He may have gone or got up in these ten seconds, so he is looked up
                        // again and revived only if he still lies there.
                        if (const std::optional<PracticeFighter> fallen = Find(id); fallen && fallen->Strength.IsDead())
                        {
                            Revive(*fallen, fallen->Place);
                        }
                    });
        return;
    }
    // Monsters killed by anybody else bring the player no experience and are not reported to the
    // areas.
    if (killer == Field.GetPlayerId() || killer == Nobody || Field.Get<PracticePets>().FindFighter(killer))
    {
        // Twenty for each level, times the guides' factor: a wolf of level 7 brings 280 when the
        // factor is 2.
        GainExperience(20u * wolf->Like.Level * Field.Get<PracticeGuides>().GetFightFactor());
        Field.Get<PracticePets>().LearnFrom(wolf->Like.Level);
        Field.ForEachArea([&](PracticeArea& area) { area.OnKilled(*wolf); });
    }
    Field.Later(CorpseTime, [this, id = wolf->Id] { Field.Get<PracticeNeighbours>().Hide(id); });
    if (wolf->Map == CavePlaces::Map)
    {
        return; // others come with the next visitor
    }
    // Eight seconds after the death, three after the corpse is hidden, a new wolf with the same
    // id, kind, home and map is added. These values are copied into the timer, so it needs nothing
    // of the old wolf.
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
    // What exceeds the most he can hold is lost: at 450 of 500, a gain of 100 becomes 50. Exp must
    // never be above that limit, or the subtraction would wrap.
    const uint32_t gain = std::min(amount, player.GetMostExp() - player.Exp);
    // Remembered before the gain, so that the note comes once, when he first has enough, and not
    // after each further kill.
    const bool couldRise = CanRise(player);
    player.Exp += gain;
    Field.TellOnMap(ExperienceGain{.Gain = int32_t(gain), .Exp = player.Exp});
    // One gain may pay for several levels. Below level 10 they come by themselves; on reaching 10
    // the loop ends, and the rest waits for his request.
    while (player.Exp >= player.GetNextExp() && player.Strength.Level < LastGivenLevel)
    {
        Rise();
    }
    if (!couldRise && CanRise(player))
    {
        Field.Get<PracticeQuests>().TellNote(PracticeQuests::CanRise);
    }
}

void PracticeFighters::OnRiseWanted(const LevelUpRequest&)
{
    const PracticeHero& player = Field.GetPlayer();
    // Rising fills up health, so a dead player who rose would be alive again without a revival.
    if (CanRise(player) && !player.Strength.IsDead())
    {
        Rise();
    }
}

// Callers must have checked that the experience is enough, since the subtraction would wrap
// otherwise.
void PracticeFighters::Rise()
{
    PracticeHero& player = Field.GetPlayer();
    // Paid before the level goes up, so that the price is still read at the old level.
    player.Exp -= player.GetNextExp();
    PracticeStrength& strength = player.Strength;
    ++strength.Level;
    // Dress has to come before the refill, so that health and mana are set to the maxima as it
    // leaves them.
    Field.Get<PracticeOutfit>().Dress(player);
    strength.HP = strength.MaxHP;
    strength.MP = strength.MaxMP;
    strength.SP = PracticeStrength::MaxSP;
    constexpr uint32_t full = 100; // gauge and energy
    PlaySound(Field, PracticeSound::Level);
    Field.TellOnMap(LevelUp{.Object = Field.GetPlayerId(),
                            .Level = strength.Level,
                            .ExpSum = player.GetMostExp(),
                            .NextExp = player.GetNextExp(),
                            .Exp = player.Exp,
                            .MaxHP = strength.MaxHP,
                            .HP = strength.HP,
                            .MaxMP = strength.MaxMP,
                            .MP = strength.MP,
                            .MaxSP = PracticeStrength::MaxSP,
                            .SP = strength.SP,
                            .MaxGauge = full,
                            .MaxEnergy = full});
}

void PracticeFighters::OnRevivalWanted(const RevivalRequest& request)
{
    constexpr uint32_t shieldTime = 60; // seconds
    const std::optional<PracticeFighter> player = Find(Field.GetPlayerId());
    const ReviveMode mode = request.Mode;
    // The order counts: the mode is checked before it is used as an index into Revivals, and
    // payment comes last, so a refused request costs nothing.
    if (mode > ReviveMode::HereStronger || !player->Strength.IsDead() || !Field.IsPlayerHere() || !PayRevival(mode))
    {
        return;
    }
    // Raised only after paying, so the price depends on the earlier revivals of the same mode.
    ++Field.GetPlayer().Revivals[size_t(mode)];
    Revive(*player, mode == ReviveMode::SafePlace ? GetSafePlace(Field.GetPlayer().Map) : player->Place);
    if (mode == ReviveMode::HereStronger)
    {
        // Must follow Revive, because GiveStatus does nothing for the dead.
        GiveStatus(Field.GetPlayerId(), Shield, shieldTime);
    }
}

// With bound money if that is enough, but not for the strength.
bool PracticeFighters::PayRevival(ReviveMode mode)
{
    const uint32_t price = RevivalPrices.GetPrice(mode, Field.GetPlayer().Revivals[size_t(mode)]);
    // The first payment that succeeds ends the line, so he never pays in both currencies.
    // HereStronger skips bound money altogether.
    return price == 0 || (mode == ReviveMode::Here && Field.Get<PracticePurse>().Pay(Currency::BindMoney, price)) ||
           Field.Get<PracticePurse>().Pay(Currency::Money, price);
}

// Health comes first: without it, he could not stand up.
void PracticeFighters::Revive(const PracticeFighter& dead, const glm::vec2& place)
{
    dead.Strength.HP = dead.Strength.MaxHP / 2;
    if (!dead.Figure)
    {
        // Only the player is moved; a figure gets up where it lies.
        Field.GetPlayer().Place = place;
    }
    TellHealth(dead.Id, dead.Strength);
    constexpr uint32_t blessing = 3; // seconds
    GiveStatus(dead.Id, Awake, blessing);
    Field.TellOnMap(Revival{dead.Id, place});
    if (dead.Figure)
    {
        Field.Get<PracticeNeighbours>().GoOnLater(*dead.Figure);
    }
}

// Somebody who lives gets well again by and by, and sooner when nobody is after him.
void PracticeFighters::RecoverLater()
{
    // Each round sets up the next one, even while he is dead, so recovery takes up again by itself
    // after a revival.
    Field.LaterHere(RecoveryPause,
                    [this]
                    {
                        PracticeStrength& player = Field.GetPlayer().Strength;
                        if (!player.IsDead() && player.SP < PracticeStrength::MaxSP)
                        {
                            player.SP = std::min(player.SP + PracticeStrength::MaxSP / 20, PracticeStrength::MaxSP);
                            Field.TellOnMap(SPChange{Field.GetPlayerId(), player.SP});
                        }
                        if (!player.IsDead() && (player.HP < player.MaxHP || player.MP < player.MaxMP))
                        {
                            // A part of the maximum, so a larger number heals less: with 960 MaxHP
                            // he regains 60 each round while hunted, and 160 otherwise.
                            const uint32_t part = Field.Get<PracticeFight>().IsPlayerHunted() ? 16 : 6;
                            player.HP = std::min(player.HP + player.MaxHP / part, player.MaxHP);
                            player.MP = std::min(player.MP + player.MaxMP / 12, player.MaxMP);
                            TellHealth(Field.GetPlayerId(), player);
                        }
                        RecoverLater();
                    });
}

void PracticeFighters::OnPlayerCame()
{
    // A chant does not survive the change of map, and no break is told for it.
    Field.GetPlayer().Chant = 0;
    TellSkills();
    TellStatuses();
    for (const ReviveMode mode : {ReviveMode::Here, ReviveMode::HereStronger}) // he may lie there, and wants the prices
    {
        Field.Tell(RevivalCount{mode, Field.GetPlayer().Revivals[size_t(mode)]});
    }
    RecoverLater();
}

void PracticeFighters::TellSkills()
{
    SkillList list = {Field.GetPlayerId(), {}};
    for (const auto& [skill, level] : Field.GetPlayer().Skills)
    {
        list.Skills.push_back({.Skill = skill, .Level = level});
    }
    Field.TellOnMap(std::move(list));
}

// All of the player's: some may have ended on his way.
void PracticeFighters::TellStatuses()
{
    std::map<uint16_t, uint64_t>& statuses = Field.GetPlayer().Strength.Statuses;
    const uint64_t now = Field.GetServer().GetTime();
    // Ends at this very moment count as over, just as in HasStatus. They go without a
    // StatusRemoved, since the whole list follows, and their timers will later find nothing to
    // end.
    std::erase_if(statuses, [now](const auto& status) { return status.second <= now; });
    StatusList list = {Field.GetPlayerId(), {}};
    for (const auto& [status, end] : statuses)
    {
        // Begun seconds count as whole ones: 2500 milliseconds left are told as 3, and a single
        // one as 1, so no running status is shown with 0.
        list.Statuses.push_back({.Status = status, .Seconds = int32_t(end - now) / 1000 + 1});
    }
    Field.TellOnMap(std::move(list));
}
