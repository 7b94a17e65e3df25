/*
 * Settles skills, statuses, deaths and revivals for the player and the figures around him. A skill
 * comes from OnSkillWanted, perhaps by way of Chant, or from a wolf's Hunt; TakeEffect has Strike
 * change the health at once, and Land tells of it later and brings status, death or anger.
 * Whatever has to wait goes through Later, and steps that concern a fighter find him again by id,
 * as he may have gone, died or stood up meanwhile. Tell drops records while the player is away,
 * but the state goes on changing.
 */
#include "practice/Fight.h"

#include "core/config/FrameInfo.h"
#include "core/message/ReadPlace.h"
#include "practice/Field.h"
#include "practice/MeadowPlaces.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
// The killer when health is lost through Hurt, as by poison.
constexpr uint32_t Nobody = UINT32_MAX;
// The record of TakeEffect has room for no more: ids of 4 bytes from 9 on reach 29, where the
// skill's id stands.
constexpr size_t MostTargets = 5;
constexpr uint16_t Bite = 1001;

// These numbers go to the game in the status records, so they cannot be changed here alone.
enum Status : uint16_t
{
    Poison = 1,
    Shield = 2,
    Frozen = 3,
    WolfShape = 4,
    Mist = 5
};

// The game has the player further on than he has told, and so may wolves be.
constexpr float Tolerance = 3;

constexpr uint32_t Lag = 40;         // until the game has begun to play a blow
constexpr float FlightSpeed = 0.64f; // of missiles, for each step of the game

constexpr uint32_t PoisonPause = 2000, PoisonLoss = 4;
constexpr uint32_t RecoveryPause = 4000;

// How wolves hunt: in strides, as they have to see where their enemy is.
constexpr float BiteReach = 2.1f, Stride = 1.1f, LongestHunt = 22;
// A hunting wolf plans its next stride 60 milliseconds before the last one ends. When frozen or
// near enough to bite, it looks again every 200.
constexpr uint32_t Anticipation = 60, Alertness = 200, BitePause = 2000;
constexpr uint32_t Flinch = 500; // before it runs

// The corpse goes after 5 seconds, and a new wolf comes 3 seconds later, 8 after the death.
constexpr uint32_t CorpseTime = 5000, LairTime = 3000, DropTime = 20'000, RevivalTime = 10'000;
}

// As the game's tables have them, where both have to agree.
struct PracticeFight::Skill
{
    struct Growing
    {
        // Level 1 gives First. {30, 4} is 38 at level 3, and fractions are cut off: {12, 0.2} is
        // still 12 at level 5 and 13 at level 6.
        uint32_t At(uint8_t level) const { return uint32_t(First + Increase * float(level - 1)); }
        float First = 0, Increase = 0; // with each level
    };
    uint16_t Id;
    float Distance = 0;   // 0: oneself
    Growing Power = {};   // health that it takes
    bool Heals = false;   // it gives that
    bool IsPlain = false; // its level is that of the fighter
    uint32_t Lands = 420; // milliseconds after it began: as SkillManifest.xml has it
    bool Flies = false;   // from then on, to the target
    float Area = 0;       // around the place that it meets
    Growing MP = {};
    uint32_t SP = 0;
    uint32_t ChantTime = 0; // milliseconds
    uint16_t Status = 0, Seconds = 0;
    Growing Exp = {}; // to learn a level
};

// What Strike has settled for one target, kept until Land tells of it.
struct PracticeFight::Hit
{
    // The order counts: Strike takes its factor by this number, and the record carries it.
    enum class Kind : uint8_t
    {
        Critical,
        Normal,
        Missed
    };
    uint32_t Target;
    Kind What = Kind::Normal;
    // Below zero when it heals.
    int32_t Loss = 0;
    bool Dies = false;
};

// The table is static, so a Use may keep the pointer through all delays. Unknown ids give null.
const PracticeFight::Skill* PracticeFight::FindSkill(uint16_t id)
{
    static constexpr Skill skills[] = {
        {.Id = 1, .Distance = 3, .Power = {12, 0.2f}, .IsPlain = true},
        {.Id = 2, .Distance = 15, .Power = {11, 0.2f}, .IsPlain = true, .Lands = 700, .Flies = true},
        {.Id = 3, .Distance = 12, .Power = {11, 0.2f}, .IsPlain = true, .Lands = 460, .Flies = true},
        {.Id = 4, .Distance = 3, .Power = {11, 0.2f}, .IsPlain = true},
        {.Id = 101,
         .Distance = 15,
         .Power = {30, 4},
         .Lands = 540,
         .Flies = true,
         .MP = {12, 2},
         .ChantTime = 2000,
         .Exp = {60, 30}},
        {.Id = 102, .Power = {25, 5}, .Heals = true, .Lands = 500, .MP = {10, 2}, .Exp = {60, 30}},
        {.Id = 103,
         .Distance = 12,
         .Power = {14, 3},
         .Lands = 900,
         .Area = 3,
         .MP = {15, 2},
         .Status = Frozen,
         .Seconds = 3,
         .Exp = {80, 40}},
        {.Id = 104, .MP = {14, 1}, .Status = Shield, .Seconds = 30, .Exp = {120, 60}},
        {.Id = 105, .Distance = 12, .Lands = 540, .MP = {10, 1}, .Status = Poison, .Seconds = 12, .Exp = {80, 40}},
        {.Id = 106, .SP = 20, .Status = WolfShape, .Seconds = 20, .Exp = {150}},
        {.Id = Bite, .Distance = 3, .Power = {4, 1}, .IsPlain = true, .Lands = 340},
    };
    const Skill* skill = std::ranges::find(skills, id, &Skill::Id);
    return skill == std::end(skills) ? nullptr : skill;
}

// Level 3 starts with 75 Exp and the numbers 120 and 100 for its strength. Reward also builds a
// hero, just to take over the strength of the next level.
PracticeHero::PracticeHero(uint8_t level)
    : Place(MeadowPlaces::Arrival), Strength(level, 90u + 10u * level, 100), Exp(25u * level), ExpSum(Exp)
{
}

// Runs the action on the server's clock, unless the field has gone by then. The weak pointer keeps
// waiting steps from holding the field alive, and the lock keeps it alive while the action, which
// uses a bare this, runs.
template <typename Action>
void PracticeFight::Later(uint32_t milliseconds, Action action)
{
    Field.Server.After(milliseconds,
                       [field = Field.weak_from_this(), action]
                       {
                           if (const auto present = field.lock())
                           {
                               action();
                           }
                       });
}

// Whatever is told while the player is away is lost to him; OnPlayerCame tells skills and statuses
// anew.
void PracticeFight::Tell(PracticeRecord record)
{
    if (Field.IsPlayerHere())
    {
        Field.Tell(std::move(record));
    }
}

// Used with 16002 for health, 16003 for MP and 16004 for SP.
void PracticeFight::TellNumber(uint16_t identifier, uint32_t object, uint32_t value)
{
    PracticeRecord record(identifier);
    record.At(4).Write(object);
    record.At(8).Write(value);
    Tell(std::move(record));
}

void PracticeFight::TellStatus(uint32_t object, uint16_t status, uint32_t seconds)
{
    PracticeRecord record(25001);
    record.At(4).Write(object);
    record.At(8).Write(status);
    record.At(10).Write(uint8_t(1)); // its level
    record.At(12).Write(seconds);
    Tell(std::move(record));
}

// Strength refers to the fighter's own, so changes through the result last. A null Figure means
// the player. Figures that are not present or have no health by nature are not found.
std::optional<PracticeFight::Fighter> PracticeFight::Find(uint32_t id)
{
    if (id == Field.PlayerId)
    {
        PracticeHero& player = Field.GetPlayer();
        return Fighter{id, player.Place, player.Strength, nullptr};
    }
    const auto found = Field.Figures.find(id);
    if (found == Field.Figures.end() || !found->second->IsPresent || found->second->Strength.MaxHP == 0)
    {
        return {};
    }
    PracticeFigure& figure = *found->second;
    return Fighter{id, figure.GetPlace(Field.Server.GetTime()), figure.Strength, &figure};
}

// A status is over once its end is reached, even if its entry is still there and EndStatus has yet
// to tell of it.
bool PracticeFight::HasStatus(const PracticeStrength& strength, uint16_t status)
{
    const auto found = strength.Statuses.find(status);
    return found != strength.Statuses.end() && found->second > Field.Server.GetTime();
}

// Who can be hit now: enemies that live and are near enough, or the caster himself.
std::vector<PracticeFight::Fighter> PracticeFight::FindTargets(const Use& use)
{
    std::vector<Fighter> targets;
    const std::optional<Fighter> caster = Find(use.Caster);
    if (!caster || caster->Strength.IsDead())
    {
        return targets;
    }
    if (use.How->Distance == 0)
    {
        return {*caster};
    }
    // With an area, distances count from the place aimed at and without tolerance; otherwise from
    // the caster, so that a skill of distance 3 reaches 6.
    const glm::vec2 middle = use.How->Area > 0 ? use.Aim : caster->Place;
    const float reach = use.How->Area > 0 ? use.How->Area : use.How->Distance + Tolerance;
    const auto add = [&](uint32_t id)
    {
        const std::optional<Fighter> target = Find(id);
        const auto* person = target ? dynamic_cast<const PracticePerson*>(target->Figure) : nullptr;
        // Persons can be hit only while their PK flag is set; wolves need no such thing.
        if (target && id != use.Caster && !target->Strength.IsDead() && (!person || person->PK.Flag) &&
            targets.size() < MostTargets && glm::distance(target->Place, middle) <= reach)
        {
            targets.push_back(*target);
        }
    };
    if (use.How->Area == 0)
    {
        add(use.Target);
    }
    else if (glm::distance(caster->Place, use.Aim) <= use.How->Distance + Tolerance)
    {
        // First the place has to be within the caster's reach; then all figures are tried, until
        // five are found.
        std::ranges::for_each(Field.Figures, [&](const auto& figure) { add(figure.first); });
    }
    return targets;
}

// Begins a skill for the player, or drops the request without an answer. It is refused during a
// chant, without enough MP or SP, while frozen or in mist, and without a target. Skills with an
// area need none, as they go to a place.
void PracticeFight::OnSkillWanted(const NetMessage& request)
{
    ByteReader reader = request.GetReader(8);
    Use use = {};
    use.Caster = Field.PlayerId;
    use.Target = reader.Read<uint32_t>();
    use.How = FindSkill(reader.Read<uint16_t>());
    reader.Skip(10); // its level, and where the player is
    use.Aim = ReadGroundPlace(reader);
    if (!reader.Ok() || !use.How || !Field.IsPlayerHere())
    {
        return;
    }
    // Taken from what the player has learned, not from the request.
    use.Level = GetLevel(use.How->Id);
    const PracticeStrength& player = Field.GetPlayer().Strength;
    if (Chanted || player.MP < use.How->MP.At(use.Level) || player.SP < use.How->SP || HasStatus(player, Frozen) ||
        HasStatus(player, Mist) || (use.How->Area == 0 && FindTargets(use).empty()))
    {
        return;
    }
    if (use.How->ChantTime != 0)
    {
        Chant(use);
    }
    else
    {
        TakeEffect(use);
    }
}

// Tells that the chant begins and keeps the use until its time is over. MP and SP are not taken
// before TakeEffect, so a chant that is broken off costs nothing.
void PracticeFight::Chant(const Use& use)
{
    PracticeRecord record(21000);
    record.At(4).Write(use.Caster);
    record.At(8).Write(use.Target);
    record.At(12).Write(use.How->Id);
    record.At(14).Write(use.Level);
    record.At(15).Write(uint8_t(0)); // it begins
    record.At(24).Write(use.Aim.x);
    record.At(28).Write(use.Aim.y);
    Tell(std::move(record));
    Chanted = use;
    ChantPlace = Field.GetPlayer().Place;
    // Each chant has its number. If the fourth is broken off and a fifth begun, the step of the
    // fourth finds another number and leaves the fifth alone.
    Later(use.How->ChantTime,
          [this, chant = ++Chants]
          {
              if (!Chanted || chant != Chants)
              {
                  return;
              }
              // The target may have died or gone out of reach meanwhile.
              if (Chanted->How->Area == 0 && FindTargets(*Chanted).empty())
              {
                  StopChant();
                  return;
              }
              // Cleared before the effect, so that another skill may follow and StopChant has
              // nothing left to tell.
              TakeEffect(*std::exchange(Chanted, {}));
          });
}

// Does nothing without a chant, so callers need not ask first.
void PracticeFight::StopChant()
{
    if (std::exchange(Chanted, {}))
    {
        PracticeRecord record(21009);
        record.At(4).Write(Field.PlayerId);
        Tell(std::move(record));
    }
}

// A report of the steps before may still come.
void PracticeFight::OnPlayerWalked()
{
    constexpr float leastWalk = 0.8f;
    // Measured from where the chant began, so many small steps add up.
    if (Chanted && glm::distance(ChantPlace, Field.GetPlayer().Place) >= leastWalk)
    {
        StopChant();
    }
}

// The hits are settled now, and told of when they are seen to land.
void PracticeFight::TakeEffect(const Use& use)
{
    // The caster has to exist, as the result is used unchecked; both ways here look at him before.
    const std::optional<Fighter> caster = Find(use.Caster);
    std::vector<Fighter> targets = FindTargets(use);
    std::vector<Hit> hits;
    PracticeRecord record(21006);
    record.At(4).Write(use.Caster);
    record.At(8).Write(uint8_t(targets.size()));
    for (Fighter& target : targets)
    {
        // The count of hits so far is the index of this target, so its id goes in before its hit
        // is added.
        record.At(9 + 4 * hits.size()).Write(target.Id);
        hits.push_back(Strike(use, caster->Strength, target));
    }
    record.At(29).Write(use.How->Id);
    record.At(31).Write(use.Level);
    record.At(32).Write(use.Aim.x);
    record.At(36).Write(use.Aim.y);
    // Skills without power, such as shield or poison, name their targets above but list no hits.
    record.At(40).Write(uint8_t(use.How->Power.First == 0 ? 0 : hits.size()));
    for (size_t i = 0; i < hits.size() && use.How->Power.First != 0; ++i)
    {
        // Each hit takes 13 bytes: the first starts at 41, the second at 54.
        const size_t start = 41 + 13 * i;
        record.At(start + 1).Write(hits[i].Target);
        record.At(start + 5).Write(hits[i].What);
        record.At(start + 8).Write(hits[i].Loss);
        record.At(start + 12).Write(uint8_t(hits[i].Dies));
    }
    Tell(std::move(record));
    if (const uint32_t price = use.How->MP.At(use.Level); price != 0)
    {
        // The minimum keeps the unsigned number from wrapping below zero.
        caster->Strength.MP -= std::min(caster->Strength.MP, price);
        TellNumber(16003, use.Caster, caster->Strength.MP);
    }
    if (use.How->SP != 0)
    {
        caster->Strength.SP -= std::min(caster->Strength.SP, use.How->SP);
        TellNumber(16004, use.Caster, caster->Strength.SP);
    }
    for (size_t i = 0; i < hits.size(); ++i)
    {
        // Missiles need time for their way, in whole steps of the game. Skill 2 at a distance of
        // 6.6 flies 10 steps and lands after 40 + 700 milliseconds and those steps.
        const float way = use.How->Flies ? glm::distance(caster->Place, targets[i].Place) : 0;
        Later(Lag + use.How->Lands + uint32_t(way / FlightSpeed) * FrameInfo::StepTime,
              [this, use, hit = hits[i]] { Land(use, hit); });
    }
}

// A young wolf falls after four or five plain blows, a grown one after about nine.
PracticeFight::Hit PracticeFight::Strike(const Use& use, const PracticeStrength& caster, Fighter& target)
{
    Hit hit = {target.Id};
    PracticeStrength& strength = target.Strength;
    // Plain blows and bites grow with the fighter, other skills with their learned level.
    const uint8_t level = use.How->IsPlain ? caster.Level : use.Level;
    const uint32_t power = use.How->Power.At(level);
    if (use.How->Heals)
    {
        hit.Loss = -int32_t(power);
        strength.HP = std::min(strength.HP + power, strength.MaxHP);
    }
    else if (power > 0)
    {
        const float luck = Chance.Between(0, 1);
        // Below 0.06 it misses, above 0.9 it is critical. Skills without power do not come here
        // and stay normal, so that their status takes hold.
        hit.What = luck < 0.06f ? Hit::Kind::Missed : luck > 0.9f ? Hit::Kind::Critical : Hit::Kind::Normal;
        constexpr float parts[] = {1.8f, 1, 0}; // of a critical hit, a normal one, and a miss
        const float shielded = HasStatus(strength, Shield) ? 0.8f : 1.0f;
        // A critical hit of power 12 on a shielded target, with an even 1 for chance, is 12 * 1.8
        // * 0.8 = 17.28, so 17.
        hit.Loss =
            int32_t(std::lround(float(power) * Chance.Between(0.88f, 1.12f) * parts[size_t(hit.What)] * shielded));
        // Asked before the health is lowered. From then on the target counts as dead for
        // FindTargets and Hurt, so no second blow can kill it again before this one lands.
        hit.Dies = uint32_t(hit.Loss) >= strength.HP;
        strength.HP -= std::min(strength.HP, uint32_t(hit.Loss));
    }
    return hit;
}

// Shows the outcome of a hit and brings what follows from it. Health was changed in Strike
// already, so the number told is that of now and may include later blows.
void PracticeFight::Land(const Use& use, const Hit& hit)
{
    const std::optional<Fighter> target = Find(hit.Target);
    if (!target)
    {
        return;
    }
    if (use.How->Power.First != 0)
    {
        TellNumber(16002, hit.Target, target->Strength.HP);
    }
    if (hit.Dies)
    {
        // The dead get no status and no anger.
        Die(*target, use.Caster);
        return;
    }
    if (use.How->Status != 0 && hit.What != Hit::Kind::Missed)
    {
        GiveStatus(hit.Target, use.How->Status, use.How->Seconds);
    }
    // A wolf grows angry even when the blow has missed or took no health.
    if (auto* wolf = dynamic_cast<PracticeMonster*>(target->Figure))
    {
        Anger(*wolf, use.Caster);
    }
}

// Giving a status again replaces its end, be it later or sooner.
void PracticeFight::GiveStatus(uint32_t object, uint16_t status, uint32_t seconds)
{
    const auto pause = Field.Server.Pause();
    const std::optional<Fighter> fighter = Find(object);
    if (!fighter || fighter->Strength.IsDead())
    {
        return;
    }
    const uint64_t end = Field.Server.GetTime() + seconds * 1000;
    fighter->Strength.Statuses[status] = end;
    TellStatus(object, status, seconds);
    // The two that also keep OnSkillWanted from beginning a skill.
    if (object == Field.PlayerId && (status == Frozen || status == Mist))
    {
        StopChant();
    }
    if (status == Poison)
    {
        PoisonLater(object, end);
    }
    // Each dose has such a step, and one that comes too early does nothing: with 30 seconds given
    // at 0 and again at 10, the step at 30 finds an end at 40 and leaves the status to the next.
    Later(seconds * 1000,
          [=, this]
          {
              const std::optional<Fighter> healed = Find(object);
              if (healed && healed->Strength.Statuses.contains(status) && !HasStatus(healed->Strength, status))
              {
                  EndStatus(object, status);
              }
          });
}

// Tells the game only if there was something to remove, so it may be called twice.
void PracticeFight::EndStatus(uint32_t id, uint16_t status)
{
    const std::optional<Fighter> fighter = Find(id);
    if (fighter && fighter->Strength.Statuses.erase(status) != 0)
    {
        PracticeRecord record(25002);
        record.At(4).Write(id);
        record.At(8).Write(uint32_t(status));
        Tell(std::move(record));
    }
}

// It goes on until that end, unless another dose has come.
void PracticeFight::PoisonLater(uint32_t id, uint64_t end)
{
    constexpr uint8_t healthByValue = 46;
    Later(PoisonPause,
          [=, this]
          {
              // Each dose starts its own chain of steps. A new one changes the end, by which the
              // older chain sees that it is over; otherwise both would take health.
              const std::optional<Fighter> fighter = Find(id);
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
              Tell(std::move(record));
              Hurt(id, PoisonLoss);
              // If that was deadly, Die has removed the poison, and the next step stops there.
              PoisonLater(id, end);
          });
}

// Takes health without a fighter behind it. It stops at 0, and the dead lose nothing more.
void PracticeFight::Hurt(uint32_t object, uint32_t loss)
{
    const auto pause = Field.Server.Pause();
    const std::optional<Fighter> fighter = Find(object);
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

void PracticeFight::OnStatusCancelled(const NetMessage& request)
{
    const auto status = request.GetReader(8).Read<uint16_t>();
    // The player may lay down just these two; the others last until their time or death.
    if (status == Shield || status == WolfShape)
    {
        EndStatus(Field.PlayerId, status);
    }
}

void PracticeFight::Die(const Fighter& dead, uint32_t killer)
{
    // EndStatus erases the entry, so the first is taken anew each time; a loop over the map would
    // lose its place.
    while (!dead.Strength.Statuses.empty())
    {
        EndStatus(dead.Id, dead.Strength.Statuses.begin()->first);
    }
    PracticeHero& player = Field.GetPlayer();
    PracticeRecord record(20602);
    record.At(4).Write(dead.Id);
    record.At(8).Write(uint32_t(killer != Nobody));
    record.At(12).Write(killer);
    record.At(16).Write(player.Deaths);
    record.At(20).Write(player.Deaths);
    Tell(std::move(record));
    if (dead.Figure)
    {
        Field.Stop(*dead.Figure);
    }
    else
    {
        // The chant ends without the record that StopChant would send.
        Chanted.reset();
    }
    const auto* wolf = dynamic_cast<PracticeMonster*>(dead.Figure);
    // All but wolves stand up again, the player included; a wolf is replaced by a new one further
    // down.
    if (!wolf)
    {
        ReviveLater(dead.Id, RevivalTime);
        return;
    }
    // Nobody stands for poison, which counts as the player's deed.
    if (killer == Field.PlayerId || killer == Nobody)
    {
        Reward(*wolf);
        DropThing(*wolf);
    }
    Later(CorpseTime, [this, id = wolf->Id] { Field.Hide(id); });
    // The values are copied, as the old wolf may be gone by then. The new one has its id, kind and
    // home.
    Later(CorpseTime + LairTime,
          [this, id = wolf->Id, like = wolf->Like, home = wolf->Home]
          {
              std::vector<std::unique_ptr<PracticeFigure>> cub;
              cub.push_back(std::make_unique<PracticeMonster>(id, like, home));
              Field.Add(std::move(cub));
          });
}

// A wolf of level 3 gives 60. One kill raises the player by one level at most; what is left over
// stays in Exp and counts for the next.
void PracticeFight::Reward(const PracticeMonster& prey)
{
    PracticeHero& player = Field.GetPlayer();
    const uint32_t gain = 20u * prey.Like.Level;
    player.Exp += gain;
    player.ExpSum += gain;
    PracticeRecord record(20606);
    record.At(4).Write(gain);
    record.At(8).Write(player.Exp);
    record.At(12).Write(uint8_t(0)); // his own
    Tell(std::move(record));
    if (player.Exp < player.GetNextExp())
    {
        return;
    }
    player.Exp -= player.GetNextExp();
    PracticeStrength& strength = player.Strength;
    // Kept aside, because the strength of the next level replaces the old one as a whole, statuses
    // included.
    std::map<uint16_t, uint64_t> statuses = std::move(strength.Statuses);
    // At level 100 the level stays as it is.
    strength = PracticeHero(uint8_t(std::min(strength.Level + 1, 100))).Strength;
    strength.Statuses = std::move(statuses);
    PracticeRecord rise(20605);
    ByteWriter& fields = rise.At(4);
    fields.Write(Field.PlayerId);
    // The record has these numbers one after the other behind the id, so their order must stay.
    for (uint32_t number :
         {uint32_t(strength.Level), player.ExpSum, player.GetNextExp(), player.Exp, strength.MaxHP, strength.HP,
          strength.MaxMP, strength.MP, 100u, strength.SP, 100u, 100u}) // the last are gauge and energy
    {
        fields.Write(number);
    }
    Tell(std::move(rise));
}

void PracticeFight::DropThing(const PracticeMonster& prey)
{
    // Ids go from 7001 to 7900 and then begin again, long after the first thing has vanished at
    // any usual pace.
    const uint32_t id = 7001 + Drops++ % 900;
    const glm::vec2 place = prey.GetPlace(Field.Server.GetTime()) + Chance.Direction() * 1.2f;
    PracticeRecord record(20610);
    record.At(4).Write(prey.Id);
    record.At(8).Write(uint8_t(1)); // the player may pick it up
    record.At(9).Write(uint8_t(1)); // one thing
    record.At(12).Write(id);
    record.At(16).Write(uint32_t(1));
    record.At(20).Write(place.x);
    record.At(28).Write(place.y);
    // Drops has been raised above already, so the first thing is of kind 2; kinds go from 1 to 8.
    record.At(32).Write(uint8_t(1 + Drops % 8)); // its kind
    record.At(33).Write(uint8_t(1));
    record.At(203).Write(uint8_t());
    Tell(std::move(record));
    // The thing is not kept anywhere here; after 20 seconds the game is told that it has gone.
    Later(DropTime,
          [this, id]
          {
              PracticeRecord left(15003);
              left.At(4).Write(id);
              Tell(std::move(left));
          });
}

// A skill that is not among the learned ones counts as level 1.
uint8_t PracticeFight::GetLevel(uint16_t skill)
{
    const auto& skills = Field.GetPlayer().Skills;
    const auto learned = skills.find(skill);
    return learned == skills.end() ? 1 : learned->second;
}

void PracticeFight::OnLevelWanted(const NetMessage& request)
{
    PracticeHero& player = Field.GetPlayer();
    const auto learned = player.Skills.find(request.GetReader().Read<uint16_t>());
    if (learned == player.Skills.end())
    {
        return;
    }
    // Whatever the player has learned must stand in the table of FindSkill, as the result is used
    // unchecked.
    const Skill& skill = *FindSkill(learned->first);
    // The price is that of the level to come: skill 101 costs 60 + 30 = 90 to go from 1 to 2.
    // ExpSum is not lowered by it.
    const uint32_t price = skill.Exp.At(uint8_t(learned->second + 1));
    if (price <= player.Exp)
    {
        player.Exp -= price;
        ++learned->second;
        PracticeRecord record(21014);
        record.At(4).Write(learned->first);
        Tell(std::move(record));
    }
}

// Nobody has a bag yet.
void PracticeFight::OnDropWanted()
{
    PracticeRecord record(20613);
    record.At(4).Write(Field.PlayerId);
    record.At(8).Write(Field.PlayerId);
    record.At(12).Write(uint8_t(1)); // the bag is full
    record.At(130).Write(uint8_t());
    Tell(std::move(record));
}

void PracticeFight::ReviveLater(uint32_t id, uint32_t milliseconds)
{
    // Deaths goes up with each revival of the player. If he dies, is revived after 4 seconds and
    // dies again at 8, the first step finds another number at 10 and leaves him to the second, at
    // 18.
    Later(milliseconds,
          [=, this, deaths = Field.GetPlayer().Deaths]
          {
              const std::optional<Fighter> dead = Find(id);
              if (dead && dead->Strength.IsDead() && (dead->Figure || deaths == Field.GetPlayer().Deaths))
              {
                  Revive(*dead, dead->Place);
              }
          });
}

void PracticeFight::OnRevivalWanted(const NetMessage& request)
{
    constexpr uint32_t safe = 0;
    const std::optional<Fighter> player = Find(Field.PlayerId);
    if (player->Strength.IsDead() && Field.IsPlayerHere())
    {
        // Zero takes him to the place of arrival; anything else lets him stand up where he fell.
        const bool isSafe = request.GetReader(8).Read<uint32_t>() == safe;
        Revive(*player, isSafe ? MeadowPlaces::Arrival : player->Place);
    }
}

// Who has no health yet could not stand up.
void PracticeFight::Revive(const Fighter& dead, const glm::vec2& place)
{
    dead.Strength.HP = dead.Strength.MaxHP / 2;
    if (!dead.Figure)
    {
        Field.GetPlayer().Place = place;
        // Raised here and not in Die, so it tells ReviveLater whether he has been up since.
        ++Field.GetPlayer().Deaths;
    }
    PracticeRecord numbers(16000);
    numbers.At(4).Write(dead.Id);
    numbers.At(8).Write(dead.Strength.HP);
    numbers.At(12).Write(dead.Strength.MP);
    Tell(std::move(numbers));
    PracticeRecord record(20608);
    record.At(4).Write(dead.Id);
    record.At(8).Write(place.x);
    record.At(12).Write(place.y);
    Tell(std::move(record));
    if (dead.Figure)
    {
        Field.GoOnLater(*dead.Figure);
    }
}

void PracticeFight::Anger(PracticeMonster& wolf, uint32_t enemy)
{
    // Zero means that it had no enemy. Otherwise the hunt runs already, and the wolf just turns to
    // the new enemy; a second chain of steps would make it hunt twice.
    if (std::exchange(wolf.Enemy, enemy) == 0)
    {
        Field.Stop(wolf);
        wolf.NextBite = Field.Server.GetTime() + Flinch;
        // After Stop, which may change the walk that HuntLater remembers.
        HuntLater(wolf, Flinch);
    }
}

// The step holds just for the walk that the wolf has now. If it has another one by then, the step
// does nothing, so this is to be called after a change of the walk.
void PracticeFight::HuntLater(const PracticeMonster& wolf, uint32_t milliseconds)
{
    Later(milliseconds,
          [this, id = wolf.Id, walk = wolf.Walk]
          {
              auto* hunter = dynamic_cast<PracticeMonster*>(Field.Figures.at(id).get());
              if (hunter->Walk == walk)
              {
                  Hunt(*hunter);
              }
          });
}

// One step of the hunt: give up, wait, run a stride or bite. All but giving up plan the next step.
void PracticeFight::Hunt(PracticeMonster& wolf)
{
    const uint64_t now = Field.Server.GetTime();
    const std::optional<Fighter> enemy = Find(wolf.Enemy);
    // The distance counts from the wolf's home, not from the wolf, so it cannot be lured away
    // without end.
    if (!enemy || enemy->Strength.IsDead() || !Field.IsSeen(wolf) ||
        glm::distance(enemy->Place, wolf.Home) > LongestHunt)
    {
        wolf.Strength.HP = wolf.Strength.MaxHP;
        TellNumber(16002, wolf.Id, wolf.Strength.HP);
        Field.GoOn(wolf);
        return;
    }
    // From the goal and not from where it is now, since the last stride may still have a little
    // way to go.
    const glm::vec2 line = enemy->Place - wolf.GetGoal();
    const float distance = glm::length(line);
    if (HasStatus(wolf.Strength, Frozen))
    {
        HuntLater(wolf, Alertness);
    }
    else if (distance > BiteReach + 0.3f)
    {
        // At 5 it runs a full stride of 1.1; at 2.9 just 0.8, to stop at 2.1. The 0.3 above spares
        // it tiny steps and keeps the distance well above zero for the division.
        wolf.WalkTo(wolf.GetGoal() + line / distance * std::min(Stride, distance - BiteReach), now);
        Field.TellWalk(wolf);
        HuntLater(wolf, uint32_t(wolf.GetArrivalTime() - now) - Anticipation);
    }
    else
    {
        if (wolf.NextBite <= now)
        {
            wolf.NextBite = now + BitePause;
            // The level 1 is just told to the game: a bite is plain, so its power follows the
            // wolf's own level.
            TakeEffect({FindSkill(Bite), 1, wolf.Id, wolf.Enemy, enemy->Place});
        }
        HuntLater(wolf, Alertness);
    }
}

// Somebody who lives gets well again by and by.
void PracticeFight::RecoverLater()
{
    // Each visit starts its own chain, and one from an earlier visit ends here; otherwise the
    // player would recover faster with each coming.
    Later(RecoveryPause,
          [this, visit = Field.Visit]
          {
              if (!Field.IsPlayerHere() || visit != Field.Visit)
              {
                  return;
              }
              PracticeStrength& player = Field.GetPlayer().Strength;
              if (!player.IsDead() && (player.HP < player.MaxHP || player.MP < player.MaxMP))
              {
                  // With 120 health he gains 4 each time, with 100 MP 8, as fractions are cut off.
                  player.HP = std::min(player.HP + player.MaxHP / 25, player.MaxHP);
                  player.MP = std::min(player.MP + player.MaxMP / 12, player.MaxMP);
                  PracticeRecord record(16000);
                  record.At(4).Write(Field.PlayerId);
                  record.At(8).Write(player.HP);
                  record.At(12).Write(player.MP);
                  Tell(std::move(record));
              }
              // Goes on for the dead and the healthy too, so that recovery sets in again when it
              // is needed.
              RecoverLater();
          });
}

void PracticeFight::OnPlayerCame()
{
    // A chant from before is dropped, and its waiting step then finds nothing to do.
    Chanted.reset();
    TellSkills();
    TellStatuses();
    if (Field.GetPlayer().Strength.IsDead())
    {
        // If the step from his death is still waiting, the first of the two revives him, and the
        // other does nothing.
        ReviveLater(Field.PlayerId, RevivalTime);
    }
    RecoverLater();
}

void PracticeFight::TellSkills()
{
    const std::map<uint16_t, uint8_t>& learned = Field.GetPlayer().Skills;
    PracticeRecord record(21003);
    record.At(4).Write(Field.PlayerId);
    record.At(8).Write(uint16_t(learned.size()));
    // Five bytes for each skill, one behind the other from 10 on.
    for (ByteWriter& writer = record.At(10); const auto& [skill, level] : learned)
    {
        writer.Write(skill);
        writer.Write(level);
        writer.Write(uint16_t()); // seconds that it has to cool down
    }
    Tell(std::move(record));
}

// All of the player's: some may have ended on his way.
void PracticeFight::TellStatuses()
{
    const std::map<uint16_t, uint64_t>& statuses = Field.GetPlayer().Strength.Statuses;
    PracticeRecord record(25000);
    record.At(4).Write(Field.PlayerId);
    record.At(8).Write(uint8_t(statuses.size()));
    for (ByteWriter& writer = record.At(9); const auto& [status, end] : statuses)
    {
        const uint64_t now = Field.Server.GetTime();
        writer.Write(status);
        // The maximum keeps an end in the past from wrapping around. 2500 milliseconds left are
        // told as 3 seconds, and one that has just ended as 1.
        writer.Write(uint32_t(std::max(end, now) - now) / 1000 + 1);
        writer.Write(uint8_t(1)); // its level
    }
    Tell(std::move(record));
}
