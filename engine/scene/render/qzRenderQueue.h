#pragma once

namespace QZ3D
{
class qzEntity;

// Entities that are drawn together.
class qzRenderQueue
{
public:
    virtual ~qzRenderQueue() = default;

    // The entity ends or changes its queue, perhaps while the queue is walked.
    virtual void Remove(const qzEntity& entity) = 0;
};
}
