/*
 * Describes the ribbon that a weapon draws behind it, and when it shows during each of five
 * strikes.
 */
#include "practice/art/effects/Trail.h"

#include "practice/art/people/Puppet.h"

PracticeMesh::Ribbon MakeTrail()
{
    constexpr float tip = 1.23f, hilt = 0.25f;
    constexpr uint32_t cream = 0xFFEDC2;
    PracticeMesh::Ribbon trail;
    trail.SectionLength = 0.12f;
    trail.SectionCount = 28;
    trail.Origin = {0, 0, -tip};
    trail.Edge = {0, 0, -1};
    trail.UpperWidth = 0;
    trail.LowerWidth = tip - hilt;
    trail.Texture = "Trail.dds";
    trail.BlendMode = PracticeMesh::Blend::Transparent;
    // One list of keys for each action; those of the other actions stay empty.
    trail.Actions.resize(Acting::Count);
    for (uint32_t action : {Acting::Strike, Acting::Strike2, Acting::Strike3, Acting::RunStrike, Acting::RunStrike2})
    {
        // This relies on the order of the actions: both running strikes come after the other
        // three. There, full opacity begins at 0.42 * 1.32 = 0.55 seconds.
        const float slow = action < Acting::RunStrike ? 1 : 1.32f; // legs that run on slow the arm down
        for (auto [seconds, opacity] :
             {std::pair(0.0f, 0.0f), {0.36f, 0.0f}, {0.42f, 1.0f}, {0.56f, 1.0f}, {0.74f, 0.0f}, {3.0f, 0.0f}})
        {
            trail.Actions[action].push_back({uint32_t(seconds * slow * PracticeMesh::TicksPerSecond), cream, opacity});
        }
    }
    return trail;
}
