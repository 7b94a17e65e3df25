/*
 * Settles blows and skills between the player and those around him, and drives the hunts of
 * wolves. UseSkill checks a request and goes through Chant or straight to TakeEffect, where Strike
 * takes the HP at once; a timer then calls Land, which tells of the loss and what follows from it.
 * Land angers a wolf, as does Watch when the player comes too near, and from then on Hunt and
 * HuntLater call each other until it gives up. Its bites pass through TakeEffect like the player's
 * skills. Timers carry ids and look the fighters up anew, as much may happen in between.
 */
#include "practice/server/Fight.h"

#include "core/config/FrameInfo.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/companions/Mounts.h"
#include "practice/server/companions/Souls.h"
#include "practice/server/Feuds.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Prologue.h"
#include "practice/server/Sounds.h"
#include "practice/server/things/Purse.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

using namespace PracticeStatus;

namespace
{
constexpr size_t MostTargets = 5;
constexpr uint16_t WolfBite = 1001;

// The game has the player further on than he has told, and so may wolves be.
constexpr float Tolerance = 3;

constexpr uint32_t Lag = 40;         // until the game has begun to play a blow
constexpr float FlightSpeed = 0.64f; // of missiles, for each step of the game

// How wolves hunt: in strides, as they have to see where their enemy is.
constexpr float BiteReach = 2.1f, Stride = 1.1f, LongestHunt = 22;
// Those that attack first: how near somebody may come to their home, and how far they chase him from there unless he
// hits back.
constexpr float Territory = 5.5f, LongestChase = 10;
constexpr uint32_t WatchPause = 500;
constexpr uint32_t Anticipation = 60, Alertness = 200, BitePause = 2000;
constexpr uint32_t Flinch = 500; // before it runs

// Nobody in the meadow has a team or a guild that the player could spare.
bool IsFoe(const PracticePerson& person, PKMode mode)
{
    // Secure spares whoever has no flag, Peace spares everybody, and any other mode nobody.
    return mode == PKMode::Secure ? person.PK.Flag : mode != PKMode::Peace;
}
}

// PracticeFighters has to be added to the field before this area, as the reference to it is taken
// here.
PracticeFight::PracticeFight(PracticeField& field) : PracticeArea(field), Fighters(field.Get<PracticeFighters>())
{
    On(&PracticeFight::UseSkill);
    On(&PracticeFight::BreakChant);
    On(&PracticeFight::LearnLevel);
}

// Whoever was left where nobody can sleep has done so in the village, or above the beach.
void PracticeFight::OnRemembered(uint64_t asleep)
{
    constexpr uint64_t night = 6 * 3'600'000;
    for (auto& [role, hero] : Field.GetHeroes())
    {
        // Drops what the table does not have at the level that was kept.
        std::erase_if(hero.Skills, [this](const auto& skill) { return !Skills.Get(skill.first, skill.second); });
        PracticeStrength& strength = hero.Strength;
        constexpr uint16_t maps[] = {MeadowPlaces::Map, ShorePlaces::Map, PracticePrologue::Map};
        const bool isOutside = std::ranges::find(maps, hero.Map) != std::end(maps);
        hero.Map = isOutside ? hero.Map : MeadowPlaces::Map;
        if (!isOutside || !IsSafe(hero))
        {
            hero.Place = PracticeFighters::GetSafePlace(hero.Map);
            // The dead are not safe either, so they come through here and live again with half of
            // their HP. Whoever has more keeps it.
            strength.HP = std::max(strength.HP, strength.MaxHP / 2);
        }
        if (asleep >= night)
        {
            strength.HP = strength.MaxHP;
            strength.MP = strength.MaxMP;
            strength.SP = PracticeStrength::MaxSP;
            hero.Revivals = {}; // they are cheap again
        }
    }
}

bool PracticeFight::IsSafe(const PracticeHero& hero)
{
    // Any other map goes by the bounds of the meadow and by the monsters that are not at the
    // shore.
    const bool isAtShore = hero.Map == ShorePlaces::Map;
    const glm::vec2 low = isAtShore ? ShorePlaces::ReachLow : MeadowPlaces::ReachLow,
                    high = isAtShore ? ShorePlaces::ReachHigh : MeadowPlaces::ReachHigh;
    const auto isNear = [&](const auto& each)
    {
        const auto* monster = dynamic_cast<const PracticeMonster*>(each.second.get());
        return monster && monster->Like.AttacksFirst() && (monster->Map == ShorePlaces::Map) == isAtShore &&
               glm::distance(monster->Home, hero.Place) <= Territory;
    };
    // clamp leaves a point within the bounds as it is, so equality means that he is inside them.
    // Monsters count by their homes, wherever they are now and whether or not they live.
    return !hero.Strength.IsDead() && hero.Place == glm::clamp(hero.Place, low, high) &&
           std::ranges::none_of(Field.Get<PracticeNeighbours>().GetAll(), isNear);
}

void PracticeFight::OnRoleBegun(PracticeHero& hero)
{
    hero.Skills = Skills.GetFirst(hero.Look, hero.Strength.Level);
}

bool PracticeFight::IsKnown(const RequestId& id)
{
    return id.What == IdKind::Skill && Skills.Get(uint16_t(id.Id), 1);
}

// The targets that can be hit now: enemies that live and are near enough, or the caster himself.
std::vector<PracticeFighter> PracticeFight::FindTargets(const Use& use)
{
    std::vector<PracticeFighter> targets;
    const std::optional<PracticeFighter> caster = Fighters.Find(use.Caster);
    if (!caster || caster->Strength.IsDead())
    {
        return targets;
    }
    // A skill without a distance meets the caster himself, whatever target was asked for.
    if (use.How.Distance == 0)
    {
        return {*caster};
    }
    // An area is measured from its aim, by Range alone. A single target is measured from the
    // caster with the tolerance added: a distance of 4 reaches 7.
    const glm::vec2 middle = use.How.MeetsArea() ? use.Aim : caster->Place;
    const float reach = use.How.MeetsArea() ? float(use.How.Range) : float(use.How.Distance) + Tolerance;
    const auto add = [&](uint32_t id)
    {
        const std::optional<PracticeFighter> target = Fighters.Find(id);
        const auto* person = target ? dynamic_cast<const PracticePerson*>(target->Figure) : nullptr;
        // A fighter without a figure need not be seen, and the player's mode matters for persons
        // alone. Once five are found, the others are left out, by the order of the neighbours and
        // not by nearness.
        if (target && id != use.Caster && !target->Strength.IsDead() &&
            (!target->Figure || Field.Get<PracticeNeighbours>().IsSeen(*target->Figure)) &&
            (!person || IsFoe(*person, Field.Get<PracticeFeuds>().GetMode())) && targets.size() < MostTargets &&
            glm::distance(target->Place, middle) <= reach)
        {
            targets.push_back(*target);
        }
    };
    if (!use.How.MeetsArea())
    {
        add(use.Target);
    }
    else if (glm::distance(caster->Place, use.Aim) <= float(use.How.Distance) + Tolerance)
    {
        std::ranges::for_each(Field.Get<PracticeNeighbours>().GetAll(), [&](const auto& figure) { add(figure.first); });
    }
    return targets;
}

void PracticeFight::UseSkill(const UseSkillRequest& request)
{
    const uint16_t id = request.Skill;
    if (constexpr uint16_t riding = 10000; id == riding)
    {
        return Field.Get<PracticeMounts>().Ride();
    }
    const PracticeHero& player = Field.GetPlayer();
    const uint8_t* learned = FindMapValue(player.Skills, id);
    // The level that he has learned goes before the one from his souls, and without either it is
    // 1.
    const uint8_t level = learned ? *learned : std::max<uint8_t>(Field.Get<PracticeSouls>().GetSkillLevel(id), 1);
    const std::optional<PracticeSkill> skill = Skills.Get(id, level);
    // Sounds have numbers among those of the skills, and a request for one of these is ignored.
    const bool isSound = id >= uint16_t(PracticeSound::Bite) && id <= uint16_t(PracticeSound::Swallow);
    if (!skill || isSound || !Field.IsPlayerHere())
    {
        return;
    }
    const Use use = {*skill, level, Field.GetPlayerId(), request.Target, request.Aim};
    const PracticeStrength& strength = player.Strength;
    // Refused without an answer. A skill for one target needs it within reach, while one for an
    // area may go off with nobody there.
    if (player.Chant != 0 || strength.MP < skill->MP || strength.SP < skill->SP ||
        Fighters.HasStatus(strength, Frozen) || Fighters.HasStatus(strength, Mist) ||
        (!skill->MeetsArea() && FindTargets(use).empty()))
    {
        return;
    }
    Field.Get<PracticeMounts>().GetOff();
    Field.Get<PracticeSouls>().OnSkillUsed(id);
    if (skill->IntonateTime != 0)
    {
        Chant(use);
    }
    else
    {
        TakeEffect(use);
    }
}

// Leaves out the chant and the question whether MP and SP suffice; Pay takes what there is. The
// empty skill from value_or is never put to use, since skill itself is asked first.
void PracticeFight::UseFor(uint32_t caster, uint16_t id, uint8_t level, uint32_t target)
{
    const std::optional<PracticeSkill> skill = Skills.Get(id, level);
    const Use use = {skill.value_or(PracticeSkill()), level, caster, target, Field.GetPlayer().Place};
    if (skill && !FindTargets(use).empty())
    {
        TakeEffect(use);
    }
}

void PracticeFight::Chant(const Use& use)
{
    PlaySound(Field, PracticeSound::Chant);
    Field.TellOnMap(SkillStart{
        .Caster = use.Caster, .Target = use.Target, .Skill = use.How.Id, .Level = use.Level, .Place = use.Aim});
    ChantPlace = Field.GetPlayer().Place;
    // Each chant gets a number of its own, and 0 stands for none. If chant 4 is broken and 5 has
    // begun, the timer of 4 finds 5 and does nothing.
    Field.GetPlayer().Chant = ++Chants;
    Field.Later(use.How.IntonateTime * 1000,
                [this, use, chant = Chants]
                {
                    if (Field.GetPlayer().Chant != chant)
                    {
                        return;
                    }
                    // The target may have died or walked off during the chant.
                    if (!use.How.MeetsArea() && FindTargets(use).empty())
                    {
                        Fighters.StopChant();
                        return;
                    }
                    Field.GetPlayer().Chant = 0;
                    TakeEffect(use);
                });
}

void PracticeFight::BreakChant(const BreakChantRequest&)
{
    // The timer still runs, and finds by the 0 that its chant is over.
    Field.GetPlayer().Chant = 0;
}

// A report of the steps before may still come.
void PracticeFight::OnPlayerWalked()
{
    constexpr float leastWalk = 0.8f;
    // 0.8 is a little more than two reports of 0.36. This is also asked when no chant is under
    // way, from the place where the last one began.
    if (glm::distance(ChantPlace, Field.GetPlayer().Place) >= leastWalk)
    {
        Fighters.StopChant();
    }
}

// The hits are settled now, and told of when they are seen to land.
void PracticeFight::TakeEffect(const Use& use)
{
    const std::optional<PracticeFighter> caster = Fighters.Find(use.Caster);
    std::vector<PracticeFighter> targets = FindTargets(use);
    std::vector<HitRecord> hits;
    // Strike lowers the HP right away, so a skill that is used before this one lands already meets
    // what is left. The hits keep the order of the targets, on which the common index below
    // relies.
    for (PracticeFighter& target : targets)
    {
        hits.push_back(Strike(use.How, caster->Strength, target));
    }
    TellEffect(use, hits);
    Pay(*caster, use.How);
    for (size_t i = 0; i < hits.size(); ++i)
    {
        const float way = use.How.Landing.IsFlight ? glm::distance(caster->Place, targets[i].Place) : 0;
        // A flight counts in whole steps: a way of 7 gives 7 / 0.64 = 10.9, so ten steps are added
        // to Lag and to the skill's own time.
        Field.Later(Lag + use.How.Landing.Time + uint32_t(way / FlightSpeed) * FrameInfo::StepTime,
                    [this, use, hit = hits[i]] { Land(use, hit); });
    }
}

void PracticeFight::TellEffect(const Use& use, const std::vector<HitRecord>& hits)
{
    SkillCast cast = {.Caster = use.Caster, .Skill = use.How.Id, .Level = use.Level, .Place = use.Aim};
    std::ranges::transform(hits, std::back_inserter(cast.Targets), &HitRecord::Target);
    // A skill without power names its targets but no hits.
    if (use.How.Power != 0)
    {
        cast.Hits = hits;
    }
    Field.TellOnMap(std::move(cast));
    if (use.Caster != Field.GetPlayerId())
    {
        PlaySound(Field, PracticeSound::Bite);
    }
}

void PracticeFight::Pay(const PracticeFighter& caster, const PracticeSkill& skill)
{
    PracticeStrength& strength = caster.Strength;
    if (skill.MP != 0)
    {
        // No more than there is, since the unsigned value would wrap. UseFor does not ask
        // beforehand, and a chant has asked at its beginning.
        strength.MP -= std::min<uint32_t>(strength.MP, skill.MP);
        Field.TellOnMap(MPChange{caster.Id, strength.MP});
    }
    if (skill.SP != 0)
    {
        strength.SP -= std::min<uint32_t>(strength.SP, skill.SP);
        Field.TellOnMap(SPChange{caster.Id, strength.SP});
    }
}

// A young wolf falls after four or five plain blows, a grown one after about nine.
HitRecord PracticeFight::Strike(const PracticeSkill& skill, const PracticeStrength& attacker, PracticeFighter& target)
{
    using enum HitKind;
    HitRecord hit = {.Target = target.Id, .What = Normal};
    PracticeStrength& strength = target.Strength;
    // Healing is told as a negative value, of the full Power even where the HP stop at their
    // maximum.
    if (skill.Style)
    {
        hit.Value = -int32_t(skill.Power);
        strength.HP = std::min(strength.HP + skill.Power, strength.MaxHP);
    }
    else if (skill.Power > 0)
    {
        const float luck = Chance.Between(0, 1);
        // Six in a hundred miss and ten are critical. The result is the index into parts, so these
        // have to stay in the order of HitKind.
        hit.What = luck < 0.06f ? Missed : luck > 0.9f ? Critical : Normal;
        constexpr float parts[] = {1.8f, 1, 0}; // of a critical hit, a normal one, and a miss
        const float shielded = Fighters.HasStatus(strength, Shield) ? 0.8f : 1.0f;
        // A defence of 100 halves the loss, and one of 300 leaves a quarter of it.
        const float armoured = 100 / (100 + float(strength.Gains.Get(AttributeKind::Defence)));
        const auto getGain = [&](AttributeKind weapon, AttributeKind magic) // what suits his calling is greater
        { return float(std::max(attacker.Gains.Get(weapon), attacker.Gains.Get(magic))); };
        const float weapon = Chance.Between(getGain(AttributeKind::MinAttack, AttributeKind::MinMagicAk),
                                            getGain(AttributeKind::MaxAttack, AttributeKind::MaxMagicAk));
        const float power = float(skill.Power) * Chance.Between(0.88f, 1.12f) + weapon;
        // With a power of 100 at a factor of 1, a weapon's 20 and a defence of 50, a normal hit
        // takes 120 * 100 / 150 = 80. A shield makes it 64, and a critical hit without one takes
        // 144.
        const float loss = power * parts[size_t(hit.What)] * shielded * armoured;
        hit.Value = int32_t(std::lround(loss));
        // Compared before the HP change. The minimum below keeps them from wrapping when the blow
        // is greater than what is left.
        hit.Dies = uint32_t(hit.Value) >= strength.HP;
        strength.HP -= std::min(strength.HP, uint32_t(hit.Value));
    }
    return hit;
}

void PracticeFight::Land(const Use& use, const HitRecord& hit)
{
    // It may have gone while the blow was on its way.
    const std::optional<PracticeFighter> target = Fighters.Find(hit.Target);
    if (!target)
    {
        return;
    }
    if (use.How.Power != 0)
    {
        Fighters.TellHP(*target);
    }
    if (hit.Dies)
    {
        // A deadly blow gives no status any more, and angers nobody.
        Fighters.Die(*target, use.Caster);
        return;
    }
    if (use.How.Status != 0 && hit.What != HitKind::Missed)
    {
        Fighters.GiveStatus(hit.Target, use.How.Status, use.How.Power3[0]);
    }
    if (auto* wolf = dynamic_cast<PracticeMonster*>(target->Figure))
    {
        // A miss angers it too.
        Anger(*wolf, use.Caster);
    }
}

bool PracticeFight::CanLearn(const PracticeHero& hero, const PracticeSkill& lesson, uint8_t level) const
{
    // For a PrefixId of -1, this looks for 65535, and the result is not used.
    const uint8_t* other = FindMapValue(hero.Skills, uint16_t(lesson.PrefixId));
    // The other skill has to be at least as far as the level to be learned: level 3 needs it at 3.
    return (lesson.PrefixId == -1 || (other && *other >= level)) && (lesson.Class & hero.Look.Job) &&
           lesson.PrefixRank <= hero.Strength.Level && lesson.UpgradeExp <= hero.Exp && !hero.Strength.IsDead();
}

void PracticeFight::LearnLevel(const LearnSkillRequest& request)
{
    PracticeHero& player = Field.GetPlayer();
    const uint16_t id = request.Skill;
    const uint8_t* known = FindMapValue(player.Skills, id);
    const auto level = uint8_t(known ? *known + 1 : 1);
    const std::optional<PracticeSkill> lesson = Skills.Get(id, level);
    // Payment comes last, so that nothing is taken unless all else holds. CanLearn has made sure
    // that Exp covers the price, so the subtraction cannot wrap.
    if (lesson && CanLearn(player, *lesson, level) && Field.Get<PracticePurse>().PayWithBound(lesson->UpgradeSilver))
    {
        player.Exp -= lesson->UpgradeExp;
        player.Skills[id] = level;
        Field.TellOnMap(SkillLevelGained{id});
    }
}

void PracticeFight::OnPlayerCame()
{
    WatchLater();
}

// Renews itself after each look. LaterHere ends the chain when the player leaves or comes anew,
// and OnPlayerCame begins the next, so that two do not run side by side.
void PracticeFight::WatchLater()
{
    Field.LaterHere(WatchPause,
                    [this]
                    {
                        Watch();
                        WatchLater();
                    });
}

bool PracticeFight::IsPlayerHunted() const
{
    // Watch renews LastHunt every 500 while a hunt lasts, so the player counts as hunted for up to
    // 1000 after the last time.
    return Field.GetServer().GetTime() < LastHunt + 2 * WatchPause;
}

// Fierce animals look for the player. One that hunts him already is enough, and after a fight he gets his breath back.
void PracticeFight::Watch()
{
    constexpr uint64_t breath = 6000;
    const PracticeHero& player = Field.GetPlayer();
    const uint64_t now = Field.GetServer().GetTime();
    PracticeMonster* next = nullptr;
    for (const auto& [id, figure] : Field.Get<PracticeNeighbours>().GetAll())
    {
        auto* monster = dynamic_cast<PracticeMonster*>(figure.get());
        if (!monster || monster->Strength.IsDead() || !Field.Get<PracticeNeighbours>().IsSeen(*monster))
        {
            continue;
        }
        // This also gives up a candidate that was found earlier in the loop, so the order of the
        // neighbours does not matter here.
        if (monster->Enemy != 0)
        {
            LastHunt = now;
            return;
        }
        // Its home counts, not where it walks just now. Of several, the last one is taken.
        if (monster->Like.AttacksFirst() && glm::distance(monster->Home, player.Place) <= Territory)
        {
            next = monster;
        }
    }
    if (next && !player.Strength.IsDead() && now >= LastHunt + breath)
    {
        Anger(*next, Field.GetPlayerId());
    }
}

void PracticeFight::Anger(PracticeMonster& wolf, uint32_t enemy)
{
    // A wolf that has an enemy already just turns to the new one and goes on with its hunt.
    // Calling HuntLater again would have two hunts run at once.
    if (std::exchange(wolf.Enemy, enemy) == 0)
    {
        PlaySound(Field, PracticeSound::Growl);
        Field.Get<PracticeNeighbours>().Stop(wolf);
        wolf.NextBite = Field.GetServer().GetTime() + Flinch;
        // Comes after Stop, because HuntLater remembers Walk as it is at that moment.
        HuntLater(wolf, Flinch);
    }
}

void PracticeFight::HuntLater(const PracticeMonster& wolf, uint32_t milliseconds)
{
    Field.Later(milliseconds,
                [this, id = wolf.Id, walk = wolf.Walk]
                {
                    auto* hunter = dynamic_cast<PracticeMonster*>(Field.Get<PracticeNeighbours>().Find(id));
                    // Once Walk has changed, this turn belongs to an earlier walk and is dropped.
                    if (hunter->Walk == walk)
                    {
                        Hunt(*hunter);
                    }
                });
}

void PracticeFight::Hunt(PracticeMonster& wolf)
{
    const uint64_t now = Field.GetServer().GetTime();
    const std::optional<PracticeFighter> enemy = Fighters.Find(wolf.Enemy);
    // At full HP it turns back when the enemy is more than 10 from its home; once it is hurt, it
    // follows up to 22.
    const float longest = wolf.Strength.HP == wolf.Strength.MaxHP ? LongestChase : LongestHunt;
    if (!enemy || enemy->Strength.IsDead() || !Field.Get<PracticeNeighbours>().IsSeen(wolf) ||
        glm::distance(enemy->Place, wolf.Home) > longest)
    {
        // Whoever runs from a wounded wolf has to begin anew with it.
        wolf.Strength.HP = wolf.Strength.MaxHP;
        Field.TellOnMap(HPChange{wolf.Id, wolf.Strength.HP});
        Field.Get<PracticeNeighbours>().GoOn(wolf);
        return;
    }
    // From the end of its present stride and not from where it is, as the next one is planned
    // shortly before it gets there.
    const glm::vec2 line = enemy->Place - wolf.GetGoal();
    const float distance = glm::length(line);
    if (Fighters.HasStatus(wolf.Strength, Frozen))
    {
        // It neither walks nor bites, but looks again after 200, so that the hunt goes on when the
        // status ends.
        HuntLater(wolf, Alertness);
    }
    else if (distance > BiteReach + 0.3f)
    {
        // From a distance of 5 it takes a whole stride of 1.1, and from 2.8 just 0.7, which ends
        // at BiteReach. The 0.3 in the condition spares it tiny steps.
        wolf.WalkTo(wolf.GetGoal() + line / distance * std::min(Stride, distance - BiteReach), now);
        Field.Get<PracticeNeighbours>().TellWalk(wolf);
        // The subtraction is unsigned, so a stride has to last at least as long as Anticipation.
        HuntLater(wolf, uint32_t(wolf.GetArrivalTime() - now) - Anticipation);
    }
    else
    {
        if (wolf.NextBite <= now)
        {
            // It looks every 200, but bites once in 2000 at most. If the bite kills, the next Hunt
            // finds the enemy dead and gives up.
            wolf.NextBite = now + BitePause;
            const uint8_t level = wolf.Strength.Level;
            // The table has to have the bite at the wolf's own level, as the result is used
            // directly.
            TakeEffect({*Skills.Get(WolfBite, level), level, wolf.Id, wolf.Enemy, enemy->Place});
        }
        HuntLater(wolf, Alertness);
    }
}
