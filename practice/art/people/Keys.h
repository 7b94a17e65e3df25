/*
 * Interpolates between timed keys with cubic Hermite curves, handling the Posture as an array of
 * floats so that one loop serves every struct of that kind.
 */
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstddef>
#include <vector>

// A curve through keys, which slows down where the way turns. A key has a moment, At, and a Posture: a struct of
// floats.
template <typename Key>
auto Sample(const std::vector<Key>& keys, float time)
{
    using Posture = decltype(Key::Posture);
    using Numbers = std::array<float, sizeof(Posture) / sizeof(float)>;
    // Needs two keys or more, with rising moments. Times outside the keys give the first or last
    // posture, since share is clamped.
    size_t next = 1;
    while (next + 1 < keys.size() && keys[next].At < time)
    {
        ++next;
    }
    const Key &from = keys[next - 1], &to = keys[next];
    const Key &before = keys[next < 2 ? 0 : next - 2], &after = keys[std::min(next + 1, keys.size() - 1)];
    float length = to.At - from.At, share = std::clamp((time - from.At) / length, 0.0f, 1.0f);
    auto a = std::bit_cast<Numbers>(from.Posture), b = std::bit_cast<Numbers>(to.Posture);
    auto p = std::bit_cast<Numbers>(before.Posture), n = std::bit_cast<Numbers>(after.Posture);
    float s2 = share * share, s3 = s2 * share;
    for (size_t i = 0; i < a.size(); ++i)
    {
        // The slope is zero where the direction changes, so 0, 1, 0 peaks at exactly 1. At the
        // first and last key the neighbour is the key itself, which also gives zero.
        float start = (a[i] - p[i]) * (b[i] - a[i]) > 0 ? (b[i] - p[i]) / (to.At - before.At) * length : 0;
        float end = (b[i] - a[i]) * (n[i] - b[i]) > 0 ? (n[i] - a[i]) / (after.At - from.At) * length : 0;
        a[i] =
            a[i] * (2 * s3 - 3 * s2 + 1) + start * (s3 - 2 * s2 + share) + b[i] * (3 * s2 - 2 * s3) + end * (s3 - s2);
    }
    return std::bit_cast<Posture>(a);
}
