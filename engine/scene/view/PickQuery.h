#pragma once

#include <cstdint>
#include <vector>

namespace QZ3D
{
class qzCamera;
class qzEntity;
class qzRenderQueue;

// What lies under a point of the screen. The hits are good until one of them ends.
struct PickQuery
{
    const qzCamera& Camera;
    uint32_t ScreenWidth, ScreenHeight;
    std::vector<qzEntity*> Hits; // of all queues since the last Reset, each queue in its own order

    void Reset() { Hits.clear(); }
};

// Adds the entities whose boxes are hit within the camera's reach; with firstOnly it stops at the first one. Returns
// how many hits there are now.
uint32_t PickEntities(PickQuery& query, qzRenderQueue& queue, int32_t x, int32_t y, bool firstOnly = false);
}
