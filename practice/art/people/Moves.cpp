/*
 * Gives the pose of a person at a given time, for an action and for what is carried. GetMove has
 * two ways: steady actions compute the pose from a wave or a phase that comes round to its start,
 * while the others list key poses that Sample reads by time. Strokes on the run join both, with
 * the legs from TakeStride and the upper body from keys. Most key lists start and end in
 * StandStill or GetReady, which the idle and ready loops also show at time zero, so that one
 * action can follow another without a jump.
 */
#include "practice/art/people/Moves.h"

#include "practice/art/people/Keys.h"
#include "practice/land/Angles.h"

#include <cmath>
#include <glm/trigonometric.hpp>

namespace
{
// Times rise from 0 and the last one is the length of the move, so a list needs at least one key.
// The same pose twice in a row holds it for the time between.
struct Key
{
    float At; // seconds
    Pose Posture;
};
using Keys = std::vector<Key>;

// The speed is the stride divided by the time a foot stays down: 1.25 / (0.42 * 0.66) is 4.5 for
// the run, and 0.92 / (0.60 * 1.05) is nearly 1.5 for the walk. A change to a time here, or to a
// stride or ground share in TakeStride, changes that speed, and the feet slide if the person does
// not move at the new one.
constexpr float RunTime = 0.66f, WalkTime = 1.05f; // the feet stand still at 4.5 and 1.5 units a second

// A foot on its way: back along the ground, then forwards through the air.
struct Step
{
    // Forward goes from half a stride in front to half a stride behind and back. Toe is positive
    // when the foot pushes off and negative when it lands.
    float Forward, Up, Toe;
};
// `phase` counts cycles and only its fraction matters; 0 is the moment when the foot touches down.
// `ground` is the share of the cycle spent on the ground and must lie strictly between 0 and 1,
// because both it and the rest are divided by.
Step TakeStep(float phase, float stride, float lift, float ground)
{
    phase -= std::floor(phase);
    if (phase < ground)
    {
        float share = phase / ground;
        // Goes back evenly, as the ground does under a body of steady speed. The high powers keep
        // the foot flat for most of the time: halfway, Up is 0.004 and Toe about 2, and only at
        // the end do they reach 0.06 and 38.
        return {stride * (0.5f - share), 0.06f * std::pow(share, 4.0f),
                38 * std::pow(share, 4.0f) - 12 * std::pow(1 - share, 6.0f)};
    }
    float share = (phase - ground) / (1 - ground);
    float smooth = share * share * (3 - 2 * share);
    // Starts at height 0.06 with toe 38 and lands at 0 with -12, just where the ground branch ends
    // and begins. Change these numbers in both or the foot jumps. The last factor falls from 1.25
    // to 0.75, so the foot is highest before the middle.
    return {stride * (smooth - 0.5f), 0.06f * (1 - share) + lift * std::sin(share * TwoPi / 2) * (1.25f - 0.5f * share),
            38 * std::pow(1 - share, 2.0f) - 12 * share};
}

Pose TakeStride(const Carry& carry, float phase, bool run)
{
    float stride = run ? 1.25f : 0.92f, lift = run ? 0.42f : 0.16f, ground = run ? 0.42f : 0.60f;
    // The feet are half a cycle apart. With 0.42 on the ground, a runner has both in the air from
    // 0.42 to 0.50 and from 0.92 to 1; with 0.60, a walker has both down for a tenth of the cycle,
    // twice.
    Step right = TakeStep(phase, stride, lift, ground), left = TakeStep(phase + 0.5f, stride, lift, ground);
    float swing = std::cos(phase * TwoPi);                       // 1 while the right foot is in front
    float twice = std::cos((phase - ground * 0.5f) * 2 * TwoPi); // -1 in the middle of each flight
    Pose pose;
    // Running hips are lowest, at -0.16, halfway through a foot's time on the ground, and highest,
    // at -0.04, in flight.
    pose.Hips = {-0.03f * std::sin(phase * TwoPi), (run ? -0.10f : -0.035f) - (run ? 0.06f : 0.025f) * twice,
                 run ? 0.06f : 0.02f};
    pose.HipTurn = {run ? 10.0f : 3.0f, swing * (run ? 12 : 8), 3 * std::sin(phase * TwoPi)};
    // The chest turns against the hips: in a run, 12 and -22 degrees leave it 10 degrees the other
    // way.
    pose.Spine = {run ? 8.0f : 2.0f, -swing * (run ? 22 : 14), -3 * std::sin(phase * TwoPi)};
    pose.Look = {run ? 4.0f : 0.0f, 0, 0};
    float reach = run ? 0.52f : 0.34f;
    // The right hand goes back while the right foot is in front. SwingR scales the whole movement,
    // also the bent elbow below, so 0 keeps the hand where it is carried.
    pose.HandR = carry.HandR + glm::vec3(0, std::abs(swing) * 0.08f, -swing * reach) * carry.SwingR;
    pose.HandL = carry.HandL + glm::vec3(0, std::abs(swing) * 0.08f, swing * reach) * carry.SwingL;
    if (run) // with bent elbows
    {
        pose.HandR += glm::vec3(0, 0.26f, 0.18f) * carry.SwingR;
        pose.HandL += glm::vec3(0, 0.26f, 0.18f) * carry.SwingL;
    }
    pose.AimR = carry.AimR;
    pose.AimL = carry.AimL;
    // Hands and feet count x outwards from their own side, so equal numbers mirror each other.
    // Negative ones go towards the middle, which gives a narrow track here.
    pose.FootR = {-0.05f, right.Up, right.Forward};
    pose.FootL = {-0.05f, left.Up, left.Forward};
    pose.Toes = {right.Toe, left.Toe};
    return pose;
}

// Weight on one leg, and a slow breath.
Pose StandStill(const Carry& carry, float breath = 0)
{
    // `breath` goes from -1 to 1. The default 0 is also where the idle loop starts, which lets
    // keyed moves begin and end in this pose.
    const glm::vec3 lift = glm::vec3(0.012f, 0.012f, 0) * breath;
    return {.Hips = {0.045f, -0.022f - 0.006f * breath, 0},
            .HipTurn = {0, -6, -3.5f},
            .Spine = {-2 - 2.0f * breath, 4, 5},
            .Look = {3 + breath, 4, -2},
            .HandR = carry.HandR + lift,
            .HandL = carry.HandL + lift,
            .AimR = carry.AimR,
            .AimL = carry.AimL,
            .FootR = {0.10f, 0, 0.10f},
            .FootL = {0.01f, 0, -0.03f}};
}

// Looks around and changes legs.
Keys MakeFidget(const Carry& carry)
{
    Pose stand = StandStill(carry), left = stand, right = stand;
    left.Spine.y = 14;
    left.Look = {2, 42, 4};
    right.Hips = {-0.05f, -0.025f, 0};
    right.HipTurn = {0, 5, 3.5f};
    right.Spine = {-6, -12, -5};
    right.Look = {-4, -40, -3};
    // Added and not set, so that the hand starts from wherever this carry holds it.
    right.HandL += glm::vec3(0.10f, 0.14f, 0.10f);
    return {{0, stand}, {0.6f, left}, {1.2f, left}, {2.0f, right}, {2.7f, right}, {3.4f, stand}};
}

// The start and end of the fighting moves, and the pose around which the ready loop bobs. A
// negative turn brings the left side forward, here with the left foot in front. Only Use and AimL
// are taken from the carry; the hands have places of their own.
Pose GetReady(const Carry& carry)
{
    Pose pose{.Hips = {0, -0.13f, 0.02f},
              .HipTurn = {6, -22, 0},
              .Spine = {8, 4, 0},
              .HandR = {0.30f, -0.50f, 0.48f},
              .HandL = {0.20f, -0.55f, 0.50f},
              .AimR = {0.25f, 0.75f, 0.65f},
              .AimL = carry.AimL,
              .FootR = {0.12f, 0, -0.24f},
              .FootL = {0.08f, 0, 0.26f}};
    if (carry.Use == Carry::Shoots)
    {
        pose.HandL = {0.52f, -0.28f, 0.62f};
    }
    return pose;
}

// Far back, down through the target, and on until the weight has caught up.
Keys MakeSlash(const Carry& carry)
{
    // The turns of hips and spine add up: 72 degrees back in `back` and 40 the other way in `hit`.
    // This swing carries the arm.
    const Pose ready = GetReady(carry),
               back{.Hips = {0, -0.10f, -0.10f},
                    .HipTurn = {-2, -38, 0},
                    .Spine = {-12, -34, -8},
                    .HandR = {0.42f, 0.62f, -0.18f},
                    .HandL = {0.10f, -0.20f, 0.75f},
                    .AimR = {0.25f, 0.55f, -0.80f},
                    .FootR = {0.12f, 0, -0.24f},
                    .FootL = {0.06f, 0.05f, 0.20f},
                    .Elbows = {1.2f, 0.3f}},
               hit{.Hips = {0.02f, -0.20f, 0.26f},
                   .HipTurn = {10, 14, 0},
                   .Spine = {20, 26, 6},
                   .HandR = {-0.05f, -0.20f, 0.88f},
                   .HandL = {0.45f, -0.55f, -0.30f},
                   .AimR = {-0.15f, 0.05f, 1},
                   .FootR = {0.12f, 0.03f, -0.30f},
                   .FootL = {0.08f, 0, 0.52f},
                   .Toes = {28, 0}};
    // Copied from `hit`, so that both feet stay where they are while the trunk and the arm go on.
    Pose through = hit;
    through.Hips = {0.03f, -0.26f, 0.28f};
    through.Spine = {28, 40, 8};
    through.HandR = {-0.45f, -0.62f, 0.50f};
    through.AimR = {-0.75f, -0.45f, 0.35f};
    // Slow out and fast in: 0.26 s to draw back, a hold of 0.08 s, and only 0.12 s to the hit.
    // More time there would take the force out of the blow.
    return {{0, ready}, {0.26f, back}, {0.34f, back}, {0.46f, hit}, {0.56f, through}, {0.70f, through}, {1.0f, ready}};
}

// From the left hip outwards.
Keys MakeBackhand(const Carry& carry)
{
    // The negative x takes the right hand across the body. Here the right foot steps forward, from
    // 0.05 to 0.46, while hips and spine together unwind from 66 degrees to -22.
    const Pose ready = GetReady(carry),
               back{.Hips = {0.03f, -0.16f, -0.04f},
                    .HipTurn = {4, 26, 0},
                    .Spine = {10, 40, 6},
                    .HandR = {-0.55f, -0.02f, 0.52f},
                    .HandL = {0.30f, -0.50f, 0.30f},
                    .AimR = {-0.85f, 0.20f, -0.35f},
                    .FootR = {0.12f, 0.04f, 0.05f},
                    .FootL = {0.10f, 0, -0.12f}},
               hit{.Hips = {-0.02f, -0.20f, 0.20f},
                   .HipTurn = {6, -14, 0},
                   .Spine = {10, -8, -4},
                   .HandR = {0.22f, -0.02f, 0.94f},
                   .HandL = {0.70f, -0.30f, -0.10f},
                   .AimR = {0.10f, 0.02f, 1},
                   .FootR = {0.10f, 0, 0.46f},
                   .FootL = {0.10f, 0.03f, -0.26f},
                   .Toes = {0, 26}};
    Pose through = hit;
    through.Spine = {4, -44, -8};
    through.HandR = {0.92f, 0.16f, 0.16f};
    through.AimR = {0.85f, 0.25f, -0.40f};
    return {{0, ready}, {0.24f, back}, {0.32f, back}, {0.44f, hit}, {0.54f, through}, {0.68f, through}, {0.95f, ready}};
}

// With both hands from above, and all the weight.
Keys MakeChop(const Carry& carry)
{
    // The left hand stays close to the right one, as both hold one grip; move them together. The
    // hips drop from 0.03 to -0.30 with the blow.
    const Pose ready = GetReady(carry),
               up{.Hips = {0, 0.03f, -0.06f},
                  .HipTurn = {-6, 0, 0},
                  .Spine = {-24, -4, 0},
                  .Look = {-8, 0, 0},
                  .HandR = {0.02f, 0.88f, 0.12f},
                  .HandL = {-0.06f, 0.84f, 0.24f},
                  .AimR = {0, 0.50f, -0.85f},
                  .FootR = {0.08f, 0.03f, -0.10f},
                  .FootL = {0.08f, 0.14f, 0.24f},
                  .Toes = {20, 0},
                  .Elbows = {0.9f, 0.9f}},
               down{.Hips = {0, -0.30f, 0.30f},
                    .HipTurn = {16, 0, 0},
                    .Spine = {40, 0, 0},
                    .HandR = {-0.16f, -0.42f, 0.76f},
                    .HandL = {-0.20f, -0.48f, 0.66f},
                    .AimR = {0, -0.18f, 1},
                    .FootR = {0.12f, 0.03f, -0.28f},
                    .FootL = {0.10f, 0, 0.56f},
                    .Toes = {30, 0},
                    .Elbows = {0.6f, 0.6f}};
    return {{0, ready}, {0.34f, up}, {0.44f, up}, {0.56f, down}, {0.80f, down}, {1.15f, ready}};
}

// Straight ahead, as far as the body is long.
Keys MakeLunge(const Carry& carry)
{
    // AimR points ahead in both poses, so the weapon travels along its own line while the hand
    // goes from -0.22 to 0.99. The right foot passes the left one, and hips and spine together
    // turn from -68 degrees to 56.
    const Pose ready = GetReady(carry),
               back{.Hips = {0, -0.18f, -0.16f},
                    .HipTurn = {0, -46, 0},
                    .Spine = {0, -22, 0},
                    .HandR = {0.30f, -0.22f, -0.22f},
                    .HandL = {0.05f, -0.10f, 0.85f},
                    .AimR = {-0.05f, 0.06f, 1},
                    .FootR = {0.14f, 0, -0.26f},
                    .FootL = {0.06f, 0.02f, 0.16f}},
               hit{.Hips = {0, -0.32f, 0.36f},
                   .HipTurn = {10, 30, 0},
                   .Spine = {16, 26, 0},
                   .HandR = {-0.06f, 0.03f, 0.99f},
                   .HandL = {0.60f, -0.45f, -0.50f},
                   .AimR = {0, 0.02f, 1},
                   .FootR = {0.10f, 0, 0.66f},
                   .FootL = {0.12f, 0.03f, -0.34f},
                   .Toes = {0, 34}};
    // There is no follow-through; the arm stays out for 0.2 s instead.
    return {{0, ready}, {0.24f, back}, {0.32f, back}, {0.42f, hit}, {0.62f, hit}, {0.95f, ready}};
}

// The head of the staff swings towards the target.
Keys MakeBolt(const Carry& carry)
{
    // The hand goes forward by 0.8 while AimR tips from behind to ahead, so the top of the staff
    // travels much further than the hand.
    const Pose ready = GetReady(carry),
               back{.Hips = {0, -0.06f, -0.08f},
                    .HipTurn = {-2, -30, 0},
                    .Spine = {-8, -18, -4},
                    .HandR = {0.50f, 0.12f, 0.10f},
                    .HandL = {0.15f, -0.10f, 0.70f},
                    .AimR = {0.20f, 0.95f, -0.45f},
                    .FootR = {0.12f, 0, -0.20f},
                    .FootL = {0.06f, 0.02f, 0.18f}},
               hit{.Hips = {0, -0.14f, 0.20f},
                   .HipTurn = {8, 10, 0},
                   .Spine = {14, 22, 4},
                   .HandR = {0.02f, 0.02f, 0.90f},
                   .HandL = {0.62f, -0.45f, -0.10f},
                   .AimR = {-0.05f, 0.42f, 0.95f},
                   .FootR = {0.12f, 0.02f, -0.24f},
                   .FootL = {0.08f, 0, 0.44f},
                   .Toes = {24, 0}};
    return {{0, ready}, {0.28f, back}, {0.36f, back}, {0.48f, hit}, {0.76f, hit}, {1.05f, ready}};
}

// `high` is where to, in degrees; one may kneel.
Keys MakeShot(const Carry& carry, float high, bool kneels)
{
    // For 38 degrees, `up` is 0.62 and `away` 0.79. The body stands sideways, so the left arm
    // reaches out along its own x by 0.92 * away and rises with `up`. AimL is (0, away, -up), at
    // right angles to a shot along (0, up, away), so the bow tilts with the arrow. Spine and head
    // take their part of the tilt.
    const float up = std::sin(glm::radians(high)), away = std::cos(glm::radians(high));
    Pose ready = GetReady(carry), draw{.Hips = {0, -0.05f, -0.03f},
                                       .HipTurn = {0, -62, 0},
                                       .Spine = {0, -14, -high * 0.5f},
                                       .Look = {-high * 0.6f, 0, 0},
                                       .HandR = {-0.12f, 0.10f, 0.34f},
                                       .HandL = {0.92f * away, 0.06f + 0.9f * up, 0.28f},
                                       .AimL = {0, away, -up},
                                       .FootR = {0.20f, 0, -0.20f},
                                       .FootL = {0.22f, 0, 0.20f},
                                       .Elbows = {2.5f, 0.2f},
                                       .Draw = 1};
    if (kneels)
    {
        draw.Hips = {0, -0.52f, -0.02f};
        draw.FootR = {0.10f, 0.03f, -0.44f};
        draw.FootL = {0.12f, 0, 0.34f};
        draw.Toes = {70, 0};
    }
    // Copied only after the kneeling is set, so that the archer stays down in all three poses.
    // Going down and getting up happen on the way from and to `ready`.
    Pose reach = draw, loose = draw;
    reach.HandR = {-0.40f, 0.02f, 0.72f};
    reach.Draw = 0;
    loose.HandR = {0.50f, 0.16f, 0.10f};
    loose.Draw = 0;
    // Draw is 1 only in `draw`: it rises from 0.27 to 0.50, holds until 0.70 and is gone 0.04 s
    // later, which makes the release a snap.
    return {{0, ready},    {0.22f, reach}, {0.27f, reach}, {0.50f, draw},
            {0.70f, draw}, {0.74f, loose}, {0.95f, loose}, {1.25f, ready}};
}

// Arms that rise and sink around a light.
Keys MakeChant(const Carry& carry)
{
    // Standing gives the feet and AimL; the rest is set here.
    Pose low = StandStill(carry);
    low.Hips = {0, -0.02f, 0};
    low.HipTurn = {};
    low.Spine = {-4, 0, 0};
    low.Look = {6, 0, 0};
    low.HandR = {0.42f, -0.02f, 0.62f};
    low.AimR = {0.10f, 1, 0.10f};
    low.HandL = {0.30f, -0.10f, 0.72f};
    low.Elbows = {0.9f, 0.9f};
    Pose high = low;
    high.Hips.y = 0.02f;
    high.Spine = {-12, 0, 0};
    high.Look = {-12, 0, 0};
    high.HandR = {0.45f, 0.35f, 0.55f};
    high.HandL = {0.42f, 0.42f, 0.58f};
    high.Toes = {10, 10};
    // Ends as it begins, so it can go round without a jump.
    return {{0, low}, {0.7f, high}, {1.4f, low}};
}

// The free hand throws it.
Keys MakeCast(const Carry& carry)
{
    // The left hand goes from -0.05 to 0.98 as hips and spine together swing from 46 degrees to
    // -50. The right hand goes back meanwhile as a counterweight.
    const Pose ready = GetReady(carry),
               gather{.Hips = {0, -0.10f, -0.10f},
                      .HipTurn = {0, 24, 0},
                      .Spine = {2, 22, 0},
                      .HandR = {0.42f, -0.50f, 0.36f},
                      .HandL = {0.30f, -0.10f, -0.05f},
                      .AimR = {0.15f, 0.95f, 0.20f},
                      .FootR = {0.10f, 0, -0.16f},
                      .FootL = {0.10f, 0.02f, 0.10f},
                      .Elbows = {0.5f, 1.2f}},
               push{.Hips = {0, -0.20f, 0.22f},
                    .HipTurn = {8, -24, 0},
                    .Spine = {12, -26, 0},
                    .HandR = {0.62f, -0.40f, -0.15f},
                    .HandL = {-0.06f, 0.08f, 0.98f},
                    .AimR = {0.30f, 0.90f, -0.30f},
                    .FootR = {0.12f, 0.03f, -0.28f},
                    .FootL = {0.08f, 0, 0.50f},
                    .Toes = {28, 0}};
    return {{0, ready}, {0.34f, gather}, {0.44f, gather}, {0.56f, push}, {0.90f, push}, {1.25f, ready}};
}

// Both arms bring it down from the sky.
Keys MakeStorm(const Carry& carry)
{
    // Both hands have the same numbers and the trunk does not turn to a side, so the arms mirror
    // each other. They stay up for 0.3 s and come down in half that time.
    const Pose ready = GetReady(carry),
               high{.Hips = {0, 0.02f, -0.04f},
                    .Spine = {-18, 0, 0},
                    .Look = {-20, 0, 0},
                    .HandR = {0.36f, 0.86f, 0.10f},
                    .HandL = {0.36f, 0.86f, 0.10f},
                    .AimR = {0.05f, 1, -0.10f},
                    .FootR = {0.10f, 0.03f, -0.08f},
                    .FootL = {0.10f, 0.03f, 0.08f},
                    .Toes = {22, 22},
                    .Elbows = {0.8f, 0.8f}},
               low{.Hips = {0, -0.24f, 0.14f},
                   .HipTurn = {12, 0, 0},
                   .Spine = {26, 0, 0},
                   .HandR = {0.20f, -0.16f, 0.90f},
                   .HandL = {0.20f, -0.16f, 0.90f},
                   .AimR = {0.10f, 0.45f, 0.90f},
                   .FootR = {0.14f, 0, -0.22f},
                   .FootL = {0.12f, 0, 0.34f}};
    return {{0, ready}, {0.45f, high}, {0.75f, high}, {0.90f, low}, {1.15f, low}, {1.5f, ready}};
}

// Gathers strength before the heart and spreads it; one may take it from the ground.
Keys MakeBlessing(const Carry& carry, bool kneels)
{
    // Kneeling changes only `heart`, so `open` is the same for both kinds. One is down after 0.45
    // s, stays for 0.3 s and stands again at 1.15.
    Pose stand = StandStill(carry), heart = stand, open = stand;
    heart.Hips = kneels ? glm::vec3(0, -0.54f, 0) : glm::vec3(0, -0.05f, 0);
    heart.Spine = {kneels ? 34.0f : 10.0f, 0, 0};
    heart.Look = {20, 0, 0};
    heart.HandR = kneels ? glm::vec3(0.30f, -0.60f, 0.50f) : glm::vec3(0.10f, -0.30f, 0.52f);
    // Kneeling, the left hand reaches for the ground; standing, it crosses to the heart, hence the
    // negative x.
    heart.HandL = kneels ? glm::vec3(0.02f, -0.94f, 0.34f) : glm::vec3(-0.24f, -0.26f, 0.48f);
    heart.AimR = {0.10f, 1, 0.10f};
    if (kneels)
    {
        heart.FootR = {0.04f, 0.03f, -0.46f};
        heart.FootL = {0.06f, 0, 0.24f};
        heart.Toes = {72, 0};
    }
    open.Hips = {0, 0.01f, 0};
    open.HipTurn = {};
    open.Spine = {-16, 0, 0};
    open.Look = {-14, 0, 0};
    open.HandR = {0.72f, 0.40f, 0.30f};
    open.HandL = {0.72f, 0.40f, 0.30f};
    open.AimR = {0.10f, 1, 0};
    open.FootR = open.FootL = {0.08f, 0, 0};
    return {{0, stand}, {0.45f, heart}, {0.75f, heart}, {1.15f, open}, {1.55f, open}, {2.0f, stand}};
}

Keys MakeTriumph(const Carry& carry)
{
    const Pose stand = StandStill(carry), low{.Hips = {0, -0.26f, 0},
                                              .HipTurn = {8, 0, 0},
                                              .Spine = {22, 0, 0},
                                              .HandR = {0.25f, -0.55f, 0.45f},
                                              .HandL = {0.25f, -0.55f, 0.45f},
                                              .AimR = {0.20f, 0.40f, 0.90f},
                                              .AimL = carry.AimL,
                                              .FootR = {0.14f, 0, 0},
                                              .FootL = {0.14f, 0, 0}};
    Pose high{.Hips = {0, 0.02f, 0.02f},
              .HipTurn = {-4, -14, 0},
              .Spine = {-12, -6, -6},
              .Look = {-16, 6, 0},
              .HandR = {0.16f, 0.97f, 0.06f},
              .HandL = {0.34f, -0.46f, 0.14f},
              .AimR = {0.06f, 1, 0.06f},
              .AimL = carry.AimL,
              .FootR = {0.16f, 0, -0.05f},
              .FootL = {0.16f, 0, 0.08f},
              .Elbows = {0.3f, 1.6f}};
    if (carry.Use == Carry::Shoots) // the bow goes up, too
    {
        // Swapping the numbers is enough to mirror the arms, since x counts outwards on both
        // sides. The aim and the elbows must change sides, too, or the raised bow would keep the
        // aim it has when carried.
        std::swap(high.HandR, high.HandL);
        high.AimL = high.AimR;
        high.Elbows = {1.6f, 0.3f};
    }
    return {{0, stand}, {0.35f, low}, {0.60f, high}, {1.45f, high}, {1.95f, stand}};
}

// On one knee, picking with both hands.
Keys MakeGathering()
{
    // Begins and ends on the knee, without going down or getting up, so it can be repeated. The
    // hands take turns at being the lower one, at -0.84.
    const Pose left{.Hips = {0, -0.54f, -0.02f},
                    .HipTurn = {10, 0, 0},
                    .Spine = {34, 10, 0},
                    .Look = {24, 0, 0},
                    .HandR = {0.02f, -0.66f, 0.56f},
                    .HandL = {0.08f, -0.84f, 0.52f},
                    .AimR = {0.80f, 0.10f, 0.50f},
                    .AimL = {0.80f, 0.10f, 0.50f},
                    .FootR = {0.05f, 0.03f, -0.44f},
                    .FootL = {0.08f, 0, 0.26f},
                    .Toes = {72, 0}};
    Pose right = left;
    right.Spine = {38, -10, 0};
    right.HandR = {0.08f, -0.84f, 0.52f};
    right.HandL = {0.02f, -0.62f, 0.56f};
    return {{0, left}, {0.5f, right}, {1.0f, left}};
}

Keys MakeJump(const Carry& carry)
{
    // `high` copies the ready pose before `low` is bent, so it keeps that pose's right hand and
    // aims.
    Pose stand = StandStill(carry), low = GetReady(carry), high = low;
    low.Hips = {0, -0.34f, 0.04f};
    low.HipTurn = {14, 0, 0};
    low.Spine = {24, 0, 0};
    low.FootR = low.FootL = {0.06f, 0, 0};
    high.Hips = {0, 0.80f, 0.06f};
    high.HipTurn = {};
    high.Spine = {-4, 0, 0};
    high.HandL = {0.62f, 0.10f, 0.20f};
    // The leap is part of the pose: the hips rise by 0.80 and the feet by 0.98 and 1.08, and what
    // they rise more than the hips draws up the legs.
    high.FootR = {0.06f, 0.98f, -0.14f};
    high.FootL = {0.06f, 1.08f, 0.16f};
    high.Toes = {40, 25};
    // One crouch serves for both take-off and landing.
    return {{0, stand}, {0.18f, low}, {0.48f, high}, {0.76f, low}, {1.05f, stand}};
}

Keys MakeGreeting(const Carry& carry)
{
    Pose stand = StandStill(carry), greet = stand, again = stand;
    if (carry.Use == Carry::Bows)
    {
        greet.Hips = {0, -0.05f, -0.07f};
        greet.HipTurn = {16, 0, 0};
        greet.Spine = {26, 0, 0};
        greet.Look = {12, 0, 0};
        greet.HandL = {-0.22f, -0.52f, 0.40f}; // on the heart
        // Set from the carry, so that the hand moves only a little from its hold while the trunk
        // bends.
        greet.HandR = carry.HandR + glm::vec3(0.08f, 0, -0.10f);
        greet.FootR = {0.04f, 0, -0.06f};
        return {{0, stand}, {0.5f, greet}, {0.95f, greet}, {1.5f, stand}};
    }
    greet.Hips = {0.03f, 0, 0};
    greet.Spine = {-6, 6, -6};
    greet.Look = {-3, 6, 8};
    greet.HandL = {0.40f, 0.70f, 0.30f};
    greet.Elbows = {0.3f, 1.6f};
    again = greet;
    again.HandL = {0.78f, 0.56f, 0.26f};
    again.Look = {-3, 2, -4};
    // The wave is the left hand going out twice, from x 0.40 to 0.78.
    return {{0, stand}, {0.35f, greet}, {0.6f, again}, {0.85f, greet}, {1.1f, again}, {1.6f, stand}};
}

Keys MakeHit(const Carry& carry)
{
    // The feet stay those of `ready`, so they do not slide when the trunk is thrown back. The blow
    // takes 0.10 s and the recovery 0.35 s.
    Pose ready = GetReady(carry), hurt = ready;
    hurt.Hips = {-0.04f, -0.14f, -0.20f};
    hurt.Spine = {-22, -24, -10};
    hurt.Look = {-14, 20, 8};
    hurt.HandR = {0.65f, -0.45f, 0.20f};
    hurt.HandL = {0.60f, -0.20f, 0.45f};
    return {{0, ready}, {0.10f, hurt}, {0.20f, hurt}, {0.55f, ready}};
}

// Onto the knees, then on the face.
Keys MakeDeath(const Carry& carry)
{
    const Pose ready = GetReady(carry),
               knees{.Hips = {0, -0.62f, -0.05f},
                     .HipTurn = {4, 0, 0},
                     .Spine = {24, 10, 4},
                     .Look = {40, 0, 10},
                     .HandR = {0.35f, -0.80f, 0.25f},
                     .HandL = {0.30f, -0.80f, 0.30f},
                     .AimR = {0.6f, -0.2f, 0.8f},
                     .FootR = {0.05f, 0.03f, -0.52f},
                     .FootL = {0.05f, 0.03f, -0.45f},
                     .Toes = {75, 75}},
               down{.Hips = {0, -1.02f, 0.15f},
                    .HipTurn = {84, 0, 0},
                    .Spine = {4, 6, 0},
                    .Look = {60, 50, 0},
                    .HandR = {0.75f, 0.40f, 0.05f},
                    .HandL = {0.55f, -0.55f, 0.05f},
                    .AimR = {0.9f, 0.0f, 0.5f},
                    .FootR = {0.10f, 0.02f, -1.05f},
                    .FootL = {0.06f, 0.02f, -1.00f},
                    .Toes = {85, 85}};
    // There is no way back to `ready`, as the body stays down. Rise plays these keys backwards, so
    // a change here changes how one gets up, too.
    return {{0, ready}, {0.45f, knees}, {0.65f, knees}, {1.05f, down}, {1.15f, down}};
}

// On the ground behind the goods.
Pose SitDown(const Carry& carry, float breath)
{
    // Takes the head's breathing and the aims from standing and replaces the rest.
    Pose pose = StandStill(carry, breath);
    pose.Hips = {0, -0.86f, 0};
    pose.HipTurn = {};
    pose.Spine = {4 - 2 * breath, 0, 0};
    pose.HandR = pose.HandL = {0.05f, -0.68f, 0.48f};
    // The negative x crosses the legs, and one foot lies 0.12 further ahead to keep them apart.
    pose.FootR = {-0.25f, 0.02f, 0.42f};
    pose.FootL = {-0.20f, 0.02f, 0.30f};
    return pose;
}

// `up` is the push of the saddle.
Pose RideMount(const Carry& carry, float up)
{
    // Only hips and spine follow `up`. The feet stay in place as if in stirrups, so the knees take
    // up the push.
    Pose pose{.Hips = {0, -0.05f + 0.03f * up, 0},
              .Spine = {4 + 3 * up, 0, 0},
              .Look = {2, 0, 0},
              .HandR = {0.05f, -0.68f, 0.48f},
              .HandL = {-0.33f, -0.68f, 0.48f}, // with the reins
              .AimR = carry.AimR,
              .AimL = carry.AimL,
              .FootR = {0.32f, 0.42f, 0.16f},
              .FootL = {0.32f, 0.42f, 0.16f},
              .Hem = 0.25f};
    if (carry.Use == Carry::Slashes)
    {
        pose.AimR = {0.55f, 0.60f, 0.60f}; // the blade stays away from the mount
    }
    if (carry.Use == Carry::Shoots) // and so does the bow
    {
        // The right hand takes the reins, and must do so before the left one gets its new place.
        // With x counted outwards, -0.33 now reaches across the middle from the other side.
        pose.HandR = pose.HandL;
        pose.HandL = {0.42f, -0.52f, 0.34f};
        pose.AimL = {-0.12f, 0.90f, 0.45f};
    }
    return pose;
}

// A stroke while the legs run on. The chest turns to where it does when the hips help.
Move Hasten(const Carry& carry, Keys keys)
{
    // Two whole cycles of the run, 1.32 s, so that the legs end where they began.
    const float seconds = 2 * RunTime;
    return {seconds, [=, keys = std::move(keys)](float time)
            {
                Pose pose = TakeStride(carry, time / RunTime, true);
                // Stretches or shortens the stroke to fit the run: the slash lasts 1.0 s and hits
                // at 0.46, which comes after 0.61 s here.
                const Pose stroke = Sample(keys, time / seconds * keys.back().At);
                // The hips belong to the run, so the spine makes up the difference. The slash hits
                // with 14 + 26 = 40 degrees; if the running hips are at 12, the spine gets 28 and
                // the chest is at 40 again.
                pose.Spine = stroke.Spine + glm::vec3(0, stroke.HipTurn.y - pose.HipTurn.y, 0);
                pose.HandR = stroke.HandR;
                pose.HandL = stroke.HandL;
                pose.AimR = stroke.AimR;
                pose.AimL = stroke.AimL;
                pose.Elbows = stroke.Elbows;
                pose.Draw = stroke.Draw;
                return pose;
            }};
}

// The four shots are level, 38 degrees up, level from one knee, and 8 degrees down. Only the first
// strike has its own moves for villagers and for those who cast; in the other three, whoever does
// not shoot gets the chop, the backhand or the lunge.
Keys GetStrokes(const Carry& carry, uint32_t action)
{
    const bool shoots = carry.Use == Carry::Shoots;
    switch (action)
    {
    case Acting::Strike:
        return carry.IsVillager()          ? MakeGreeting(carry)
               : shoots                    ? MakeShot(carry, 0, false)
               : carry.Use == Carry::Casts ? MakeBolt(carry)
                                           : MakeSlash(carry);
    case Acting::Strike2: return shoots ? MakeShot(carry, 38, false) : MakeChop(carry);
    case Acting::Strike3: return shoots ? MakeShot(carry, 0, true) : MakeBackhand(carry);
    case Acting::Strike4: return shoots ? MakeShot(carry, -8, false) : MakeLunge(carry);
    default: return {};
    }
}

// An action without a case here is passed on to GetStrokes.
Keys GetKeys(const Carry& carry, uint32_t action)
{
    switch (action)
    {
    case Acting::Fidget: return MakeFidget(carry);
    case Acting::Die: return MakeDeath(carry);
    case Acting::Triumph: return MakeTriumph(carry);
    case Acting::Chant: return MakeChant(carry);
    case Acting::Gather: return MakeGathering();
    case Acting::Hit: return MakeHit(carry);
    case Acting::Cast: return MakeCast(carry);
    case Acting::Cast2: return MakeStorm(carry);
    case Acting::Bless: return MakeBlessing(carry, false);
    case Acting::Bless2: return MakeBlessing(carry, true);
    case Acting::Jump: return MakeJump(carry);
    default: return GetStrokes(carry, action);
    }
}

// A wave from -1 to 1 and back.
Move Loop(float seconds, std::function<Pose(float wave)> getPose)
{
    // The sine is 0 at both ends, so the loop closes without a jump; it is 1 after a quarter of
    // the time and -1 after three quarters. `getPose` is copied, because the move outlives this
    // call.
    return {seconds, [=](float time) { return getPose(std::sin(time / seconds * TwoPi)); }, 12 / seconds};
}
}

// The lambdas copy the carry, a pose or the keys, for the move is used after this call, when the
// reference may be gone. Seconds is one round for a loop and the time of the last key for a keyed
// move.
Move GetMove(const Carry& carry, uint32_t action)
{
    // Keeps Use but lets both hands hang at the sides, with the other members at their defaults;
    // for walking, standing and guarding.
    const Carry bare{carry.Use, {0.20f, -0.93f, 0.12f}, {0.20f, -0.93f, 0.12f}};
    auto guard = [](const Carry& own)
    {
        // The pose is made once, and a copy of it is moved by 0.015 at most.
        return [pose = GetReady(own)](float wave)
        {
            Pose moved = pose;
            moved.Hips.y += 0.015f * wave;
            return moved;
        };
    };
    switch (action)
    {
    case Acting::Run: return {RunTime, [=](float time) { return TakeStride(carry, time / RunTime, true); }};
    case Acting::Walk: return {WalkTime, [=](float time) { return TakeStride(bare, time / WalkTime, false); }};
    case Acting::Idle: return Loop(2.6f, [=](float wave) { return StandStill(carry, wave); });
    case Acting::Stand: return Loop(2.6f, [=](float wave) { return StandStill(bare, wave); });
    case Acting::Ready: return Loop(1.4f, guard(carry));
    case Acting::Guard: return Loop(1.4f, guard(bare));
    case Acting::Sit: return Loop(2.6f, [=](float wave) { return SitDown(carry, wave); });
    // At rest the saddle pushes with 0.3 of its strength, so the hips move by 0.009 instead of
    // 0.03.
    case Acting::Ride: return Loop(2.6f, [=](float wave) { return RideMount(carry, 0.3f * wave); });
    // Two pushes for one cycle of the run, 0.33 s each.
    case Acting::RideOn: return Loop(RunTime / 2, [=](float wave) { return RideMount(carry, wave); });
    case Acting::Rise:
    {
        // The fall read from its end: time 0 gives the body on the ground and 1.15 the ready pose.
        const Move fall = GetMove(carry, Acting::Die);
        return {fall.Seconds, [=](float time) { return fall.At(fall.Seconds - time); }};
    }
    case Acting::RunStrike: return Hasten(carry, GetStrokes(carry, Acting::Strike));
    // Strike2 is left out on the run. With a bow, Strike3 is the kneeling shot, but the kneeling
    // does not show, as Hasten takes hips and feet from the run.
    case Acting::RunStrike2: return Hasten(carry, GetStrokes(carry, Acting::Strike3));
    case Acting::RunStrike3: return Hasten(carry, GetStrokes(carry, Acting::Strike4));
    default:
    {
        // The keys are made once, and the move then only samples its own copy.
        const Keys keys = GetKeys(carry, action);
        return {keys.back().At, [=](float time) { return Sample(keys, time); }};
    }
    }
}
