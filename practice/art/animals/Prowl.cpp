/*
 * Turns descriptions of how a beast stands and moves into recorded actions. A Posture for a given
 * time comes either from waves, for what repeats, or from a list of moments, for what happens
 * once. Apply poses a Puppet from it, body first and feet last, and Record does so at even steps
 * to fill an Action. Lengths in a posture are scaled by the height of the rump, so one set of
 * numbers serves beasts of different build. Postures count forwards as positive z while the joints
 * have it negative, so z is flipped where lengths are applied.
 */
#include "practice/art/animals/Prowl.h"

#include "practice/art/people/Keys.h"
#include "practice/land/Angles.h"

#include <cmath>
#include <glm/common.hpp>

namespace
{
using namespace Beast;

constexpr float PosesPerSecond = 15;
// In the order of Posture::Feet and of the phases in Move. The knee and the foot must be the two
// joints that follow each of these, as they are found by adding 1 and 2.
constexpr uint32_t Legs[] = {UpperR, UpperL, ThighR, ThighL};

// Where the middle of a leg shows.
glm::vec3 GetBend(const std::vector<Joint>& joints, uint32_t upper)
{
    const glm::vec3 &hip = joints[upper].Place, &knee = joints[upper + 1].Place, &foot = joints[upper + 2].Place;
    // Where the line from hip to foot passes at the height of the knee. A knee at larger z bends
    // to 1, any other to -1. Hip and foot must differ in height, or this divides by zero.
    float straight = glm::mix(hip.z, foot.z, (hip.y - knee.y) / (hip.y - foot.y));
    return {0, 0, knee.z > straight ? 1 : -1};
}

void PlaceFoot(Puppet& puppet, uint32_t upper, const glm::vec3& step, float limp)
{
    const std::vector<Joint>& joints = puppet.GetJoints();
    const uint32_t foot = upper + 2;
    const glm::vec3 rest = joints[foot].Place, bend = GetBend(joints, upper);
    // Without limp the ground is upright and the foot ignores how the body turns; with a limp of 1
    // it turns along with the body.
    const glm::quat body = puppet.GetTurn(joints[upper].Parent), ground = glm::slerp(glm::quat(1, 0, 0, 0), body, limp);
    // Where the foot would be if the leg were stiff and simply followed the body.
    const glm::vec3 carried = puppet.GetPlace(upper) + body * (rest - joints[upper].Place);
    glm::vec3 place = glm::mix(rest, carried, limp) + ground * step * glm::vec3(1, 1, -1) * joints[Rump].Place.y;
    // A limp foot sinks halfway to its height at rest, as if by weight, and no foot goes below
    // that height.
    place.y = std::max(glm::mix(place.y, rest.y, 0.5f * limp), rest.y);
    puppet.Reach({upper, upper + 1, foot, bend}, place, ground * bend);
    // In the air a foot folds back, and stretches to land.
    puppet.SetTurn(foot, ground * MakeTurn({std::clamp(step.y * (190 - 300 * step.z), -15.0f, 80.0f), 0, 0}));
}

Puppet Apply(const std::vector<Joint>& joints, const Posture& posture)
{
    // The order matters: the feet come last because PlaceFoot reads where the hips of the legs are
    // and how their parents are turned.
    Puppet puppet(joints);
    puppet.Move(posture.Hips * glm::vec3(1, 1, -1) * joints[Rump].Place.y);
    puppet.Turn(Rump, MakeTurn(posture.Rump));
    puppet.Turn(Back, MakeTurn(posture.Back));
    puppet.Turn(Neck, MakeTurn(posture.Neck));
    // The eyes stay on the way.
    puppet.SetTurn(Skull, glm::slerp(puppet.GetTurn(Neck), glm::quat(1, 0, 0, 0), 0.75f * (1 - posture.Limp)) *
                              MakeTurn(posture.Skull));
    puppet.Turn(Jaw, MakeTurn({posture.Jaw, 0, 0}));
    puppet.Turn(Tail, MakeTurn(posture.Tail));
    puppet.Turn(Brush, MakeTurn(posture.Brush));
    for (size_t i = 0; i < 4; ++i)
    {
        PlaceFoot(puppet, Legs[i], posture.Feet[i], posture.Limp);
    }
    return puppet;
}

template <typename GetPosture>
Action Record(const std::vector<Joint>& joints, float seconds, GetPosture getPosture)
{
    Action action{seconds, {}};
    // Short actions get at least 16 steps, so that quick moments are not skipped: a bite of 0.85
    // seconds would have 13, and now has a pose about every 0.053 seconds.
    int count = std::max(int(seconds * PosesPerSecond + 0.5f), 16);
    // Both ends are included, which makes count + 1 poses. A repeating action therefore ends in
    // the pose it began with.
    for (int i = 0; i <= count; ++i)
    {
        action.Poses.push_back(Apply(joints, getPosture(seconds * float(i) / float(count))));
    }
    return action;
}

// A foot on its way, up and forwards: back along the ground, then ahead through the air.
glm::vec2 TakeStep(const Gait& gait, float phase)
{
    // Keeps the fraction, so phases past 1 begin a new round.
    phase -= std::floor(phase);
    if (phase < gait.Ground)
    {
        return {0, 0.5f - phase / gait.Ground};
    }
    // An even ease would stop the foot dead as it leaves and lands. The pull has it move back at
    // half its ground speed at both moments. Ground must lie between 0 and 1, without either end.
    float air = (phase - gait.Ground) / (1 - gait.Ground), pull = 0.5f * (1 - gait.Ground) / gait.Ground;
    // The power puts the highest point a little early, at about 0.44 of the way through the air.
    return {std::sin(std::pow(air, 0.85f) * TwoPi / 2),
            air * air * (3 - 2 * air) - 0.5f - pull * air * (1 - air) * (1 - 2 * air)};
}

Action Move(const std::vector<Joint>& joints, const Gait& gait)
{
    // The way covered while a foot stands, in heights of the rump. At speed 2, with a round of 1
    // second, half of it on the ground, a rump at 0.8 and a size of 1.25, it is 1 / 1 = 1. Any
    // other stride would make the feet slide.
    const float stride = gait.Speed * gait.Seconds * gait.Ground / (joints[Rump].Place.y * joints[Rump].Size);
    // A foot lands when its phase plus this passes a whole number, so the walk lands right front,
    // right hind, left front, left hind, a quarter apart.
    constexpr float walk[] = {0, 0.5f, 0.75f, 0.25f}, gallop[] = {0.12f, 0, 0.60f, 0.48f}; // of the legs
    auto pose = [&](float time)
    {
        const float phase = time / gait.Seconds;
        // Peaks when the phase is at top. Beats must be whole numbers, or the round would not
        // close.
        auto wave = [&](float top, float beats = 1) { return std::cos((phase - top) * beats * TwoPi); };
        // A gallop lands on the front feet at 0 and on the hind feet at a half; in between the body gathers.
        const float rock = gait.Rock * wave(0.08f), gather = gait.Rock * wave(0.36f);
        const float nod = gait.Nod * wave(0.15f, gait.Rock > 0 ? 1 : 2);
        Posture posture;
        // Between 0.4 and 2.4 times Heave below the height at rest, so the back does not rise
        // beyond the reach of the legs.
        posture.Hips.y = gait.Heave * (wave(0.36f, 2) - 1.4f);
        posture.Rump = {rock - gather, gait.Sway * wave(0.25f), gait.Sway * 0.5f * wave(0)};
        // The back sways against the rump. To the sides, rump, back and neck add up to 1 - 1.6 +
        // 0.5 = -0.1 of Sway, which keeps the head nearly on course.
        posture.Back = {gather * 1.6f - rock * 0.8f, -1.6f * gait.Sway * wave(0.25f), -gait.Sway * wave(0)};
        posture.Neck = {gait.Neck + nod - rock * 0.4f, gait.Sway * 0.5f * wave(0.25f), 0};
        posture.Skull = {-0.4f * nod, 0, 0};
        posture.Tail = {-0.6f * gait.Tail + 0.6f * gait.Tail * wave(0.5f), gait.Tail * wave(0.35f), 0};
        // Peaks later than the tail does, so the swing runs out to its end.
        posture.Brush = {0.9f * gait.Tail * wave(0.68f), gait.Tail * wave(0.55f), 0};
        for (size_t i = 0; i < 4; ++i)
        {
            glm::vec2 step = TakeStep(gait, phase + (gait.Rock > 0 ? gallop : walk)[i]);
            posture.Feet[i] = {0, gait.Lift * step.x, stride * step.y};
        }
        return posture;
    };
    return Record(joints, gait.Seconds, pose);
}

Action Breathe(const std::vector<Joint>& joints, const Manner& manner)
{
    constexpr float seconds = 4.8f;
    auto pose = [&](float time)
    {
        // Two breaths to one look around. All sines take whole multiples of turn, so the end meets
        // the start. The tanh flattens the tops at 0.96 of Look.
        float turn = time / seconds * TwoPi, breath = std::sin(turn * 2), lag = std::sin(turn * 2 - 0.7f),
              look = manner.Look * std::tanh(2 * std::sin(turn)); // holds what it sees
        Posture posture = Stand(manner);
        posture.Hips += glm::vec3(0.018f * std::sin(turn - 0.6f), 0.006f * breath, 0);
        posture.Back = {0.8f * breath, 0, 0};
        posture.Neck += glm::vec3(2 * breath, look * 0.4f, 0);
        posture.Skull = {3 - 2 * lag, look * 0.7f, look * 0.3f};
        posture.Tail = {2 * breath, manner.Tail * breath, 0};
        posture.Brush = {2 * lag, manner.Tail * 1.3f * lag, 0};
        return posture;
    };
    return Record(joints, seconds, pose);
}

// Low, on broad feet, with bare teeth.
Posture GetReady(const Manner& manner)
{
    Posture ready = Stand(manner);
    // Fury scales the crouch: 1 lowers the hips by 0.12, 0 by 0.02 and with the jaw shut.
    ready.Hips = {0, -0.02f - 0.10f * manner.Fury, 0.03f};
    ready.Rump = {4 * manner.Fury, 0, 0};
    ready.Neck = {manner.Neck + 14 * manner.Fury, 0, 0};
    ready.Skull = {-4, 0, 0};
    ready.Jaw = 13 * manner.Fury;
    ready.Tail = {14, 0, 0};
    ready.Feet = {{{-0.05f, 0, 0.10f}, {0.05f, 0, 0}, {-0.04f, 0, -0.06f}, {0.04f, 0, 0.04f}}};
    return ready;
}

Action Threaten(const std::vector<Joint>& joints, const Manner& manner)
{
    constexpr float seconds = 1.6f;
    auto pose = [&](float time)
    {
        float turn = time / seconds * TwoPi, pace = std::sin(turn);
        Posture posture = GetReady(manner);
        posture.Hips += glm::vec3(0.035f * pace, 0.012f * std::cos(turn * 2), 0);
        posture.Back = {0, -4 * pace, 0};
        posture.Neck += glm::vec3(2 * std::cos(turn * 2), 5 * pace, 0);
        posture.Skull.z = 4 * std::sin(turn - 0.5f);
        // Scaled by Fury as well, so that a calm beast keeps its mouth closed; at 1 the jaw moves
        // between 10 and 16 degrees.
        posture.Jaw += 3 * manner.Fury * std::sin(turn * 3);
        posture.Tail.y = manner.Tail * std::sin(turn - 0.6f);
        posture.Brush.y = manner.Tail * std::sin(turn - 1.4f);
        return posture;
    };
    return Record(joints, seconds, pose);
}

std::vector<Moment> Bite(const Manner& manner)
{
    // Each key starts as a copy, so what is not set below stays as in ready. A change to GetReady
    // shows here too.
    Posture ready = GetReady(manner), crouch = ready, leap = ready, snap = ready;
    crouch.Hips = {0, -0.22f, -0.16f};
    crouch.Rump = {6, 0, 0};
    crouch.Neck = {-8, 0, 0};
    crouch.Jaw = 4;
    leap.Hips = {0, 0.06f, 0.30f};
    leap.Rump = {-24, 0, 0};
    leap.Back = {6, 0, 0};
    leap.Neck = {6, 0, 0};
    leap.Skull = {-8, 0, 0};
    leap.Jaw = 42;
    leap.Tail = {-20, 0, 0};
    leap.Feet = {{{0, 0.50f, 0.62f}, {0, 0.40f, 0.50f}, {0, 0, 0.02f}, {0, 0, 0.10f}}};
    snap.Hips = {0, -0.06f, 0.44f};
    snap.Rump = {-4, 0, 0};
    snap.Neck = {26, 8, 0};
    snap.Skull = {12, 0, 16};
    snap.Jaw = 2;
    snap.Feet = {{{0, 0.04f, 0.52f}, {0, 0, 0.42f}, {0, 0.03f, 0.20f}, {0, 0, 0.26f}}};
    Posture tear = snap;
    tear.Hips.z = 0.36f;
    tear.Neck = {18, -12, 0};
    tear.Skull = {6, -8, -18};
    // The jaw shuts from 42 to 2 degrees within 0.08 seconds. It begins and ends in ready, close
    // to how Threaten stands.
    return {{0, ready}, {0.14f, crouch}, {0.28f, leap}, {0.36f, snap}, {0.50f, tear}, {0.85f, ready}};
}

std::vector<Moment> Flinch(const Manner& manner)
{
    Posture ready = GetReady(manner), hurt = ready;
    hurt.Hips = {0.05f, -0.10f, -0.16f};
    hurt.Back = {-6, 14, 6};
    hurt.Neck = {-14, 24, 0};
    hurt.Skull = {-12, 12, -18};
    hurt.Jaw = 32;
    hurt.Tail = {-28, -12, 0};
    // The blow lands fast, stays for 0.10 seconds and fades slowly.
    return {{0, ready}, {0.08f, hurt}, {0.18f, hurt}, {0.50f, ready}};
}

// Onto its side.
std::vector<Moment> Fall(const Manner& manner)
{
    Posture ready = GetReady(manner), stagger = ready, down = ready;
    stagger.Hips = {0.06f, -0.20f, 0.04f};
    stagger.Rump = {12, 0, 10};
    stagger.Neck = {20, 0, 10};
    stagger.Jaw = 24;
    stagger.Feet[0] = {-0.06f, 0, -0.14f};
    stagger.Feet[1] = {0.10f, 0, -0.22f};
    down.Limp = 1;
    // Heights count from the rump at rest, which is 1, so this leaves it at Thick above the
    // ground: with 0.25 it sinks by 0.75 and lies on its flank.
    down.Hips = {0.34f, manner.Thick - 1, 0};
    down.Rump = {0, 0, 86};
    down.Neck = {-6, -14, 0}; // its weight follows
    down.Jaw = 10;
    down.Tail = {-10, 10, 0};
    Posture still = down;
    still.Neck = {8, 20, 0};
    still.Skull = {6, 8, 0};
    still.Tail = {-14, -16, 0};
    still.Brush = {0, -10, 0};
    // Limp rises from 0 to 1 between stagger and down, as the feet give way. The last two moments
    // are equal, so it ends lying still.
    return {{0, ready}, {0.22f, stagger}, {0.56f, down}, {0.72f, still}, {1.0f, still}};
}
}

Action Beast::Play(const std::vector<Joint>& joints, const std::vector<Moment>& moments)
{
    // The last moment sets the length, so the list must not be empty.
    return Record(joints, moments.back().At, [&](float time) { return Sample(moments, time); });
}

Posture Beast::Stand(const Manner& manner)
{
    Posture posture;
    posture.Hips.y = -0.022f;
    posture.Neck.x = manner.Neck;
    posture.Feet[0].z = 0.06f;
    posture.Feet[3].z = -0.09f;
    return posture;
}

std::vector<Action> Beast::MakeActions(const std::vector<Joint>& joints, const Manner& manner, const Gait& run,
                                       const Gait& walk)
{
    // Slots that are not assigned below stay without poses.
    std::vector<Action> actions(Acting::Count);
    actions[Acting::Idle] = Breathe(joints, manner);
    actions[Acting::Run] = Move(joints, run);
    actions[Acting::Walk] = Move(joints, walk);
    actions[Acting::Ready] = Threaten(joints, manner);
    actions[Acting::Strike] = Play(joints, Bite(manner));
    actions[Acting::Hit] = Play(joints, Flinch(manner));
    actions[Acting::Die] = Play(joints, Fall(manner));
    return actions;
}
