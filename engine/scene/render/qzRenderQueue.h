#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace QZ3D
{
class qzEntity;

// Entities that are drawn together. A stage sorts the queue and then walks it:
//     for (queue.BeginIterate(); qzEntity* entity = queue.Next();)
//     queue.EndIterate();
// Meanwhile entities may leave: the walk skips them.
class qzRenderQueue
{
public:
    explicit qzRenderQueue(std::string name) : Name(std::move(name)) {}
    qzRenderQueue(const qzRenderQueue&) = delete;
    qzRenderQueue& operator=(const qzRenderQueue&) = delete;
    virtual ~qzRenderQueue() = default;

    const std::string& GetName() const { return Name; }

    // What the scene shows in this frame; queues that their owners fill ignore it.
    virtual void Push(qzEntity&) {}
    virtual void Clear() {}
    virtual void Sort() {}

    void BeginIterate() { Cursor = 0; }
    qzEntity* Next();
    virtual void EndIterate() {}

    // The entity ends or changes its queue, perhaps while the queue is walked.
    void Remove(const qzEntity& entity);

protected:
    std::vector<qzEntity*> Entities; // null for those that have left

private:
    std::string Name;
    size_t Cursor = 0;
};
}
