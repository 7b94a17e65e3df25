#include "engine/scene/render/qzRenderQueue.h"

#include <algorithm>

namespace QZ3D
{
qzEntity* qzRenderQueue::Next()
{
    while (Cursor < Entities.size())
    {
        if (qzEntity* entity = Entities[Cursor++])
        {
            return entity;
        }
    }
    return nullptr;
}

void qzRenderQueue::Remove(qzEntity& entity)
{
    std::replace(Entities.begin(), Entities.end(), &entity, static_cast<qzEntity*>(nullptr));
}
}
