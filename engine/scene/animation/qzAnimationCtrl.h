#pragma once

#include "engine/scene/animation/qzAnimationTrack.h"

#include <vector>

namespace QZ3D
{
// The animations of a scene node; one of them plays.
struct qzAnimationCtrl
{
    std::vector<qzAnimationTrack> Tracks;
    uint32_t Current = 0;
};
}
