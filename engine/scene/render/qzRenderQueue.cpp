/*
 * Takes an entity out by nulling the slot it remembers, once the pointer there matches, so a
 * running walk keeps its indices.
 */
#include "engine/scene/render/qzRenderQueue.h"

namespace QZ3D
{
void qzRenderQueue::Remove(qzEntity& entity)
{
    if (entity.PlaceInQueue < Entities.size() && Entities[entity.PlaceInQueue] == &entity)
    {
        Entities[entity.PlaceInQueue] = nullptr;
    }
}

void qzRenderQueue::NotePlaces()
{
    for (size_t i = 0; i < Entities.size(); ++i)
    {
        if (Entities[i])
        {
            Entities[i]->PlaceInQueue = i;
        }
    }
}
}
