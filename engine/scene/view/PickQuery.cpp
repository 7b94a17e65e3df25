/*
 * Finds the entities of one render queue that lie under a screen point, by testing a segment from
 * the camera against the world boxes of their nodes. Hits are appended to the query, so a caller
 * can pass several queues in turn and collect them in one list. Reset has to come before a new
 * point, or the old hits stay in the list and in the count.
 */
#include "engine/scene/view/PickQuery.h"

#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"
#include "engine/scene/render/qzRenderQueue.h"

namespace QZ3D
{
uint32_t PickEntities(PickQuery& query, qzRenderQueue& queue, int32_t x, int32_t y, bool firstOnly)
{
    const qzRay ray = query.Camera.GetPickRay(float(query.ScreenWidth), float(query.ScreenHeight), float(x), float(y));
    // The test uses a segment and not an endless ray, so what lies beyond the far distance is no
    // hit.
    const glm::vec3 end = ray.Origin + ray.Direction * query.Camera.GetFar();
    queue.BeginIterate();
    while (qzEntity* entity = queue.Next())
    {
        qzNode* node = entity->GetAttachedNode();
        // An entity that is attached to no node has no place in the world and is passed over. The
        // test is against the box, so a point beside the visible shape can still hit.
        if (node && SegmentIntersectsBox(node->GetWorldBounds(), ray.Origin, end))
        {
            query.Hits.push_back(entity);
            // This is the first hit in the order of the queue, which need not be the one nearest
            // to the camera.
            if (firstOnly)
            {
                // Leaves the loop and not the function, so that EndIterate still closes what
                // BeginIterate opened.
                break;
            }
        }
    }
    queue.EndIterate();
    // Earlier hits count too: with 3 in the list and 2 found here the result is 5, so a result
    // above zero doesn't prove that this queue was hit.
    return uint32_t(query.Hits.size());
}
}
