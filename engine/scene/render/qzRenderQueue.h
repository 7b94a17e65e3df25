#pragma once

#include "engine/scene/qzEntity.h"

#include <string>
#include <utility>
#include <vector>

namespace QZ3D
{
// Entities that are drawn together. A stage sorts the queue and then walks it:
//     for (queue.BeginIterate(); qzEntity* entity = queue.Next();) { … }
//     queue.EndIterate();
// Meanwhile entities may leave, and the walk skips them. A queue outlives the entities that name it as theirs.
class qzRenderQueue
{
public:
    explicit qzRenderQueue(std::string name) : Name(std::move(name)) {}
    qzRenderQueue(const qzRenderQueue&) = delete;
    qzRenderQueue& operator=(const qzRenderQueue&) = delete;
    virtual ~qzRenderQueue() = default;

    const std::string& GetName() const { return Name; }

    // All of it lies before what was drawn until then, however near that is [off].
    bool ClearsDepth = false;

    // In each frame the scene clears the queue and hands in what is in view. Queues that others fill ignore both.
    virtual void Clear() {}
    virtual void Push(qzEntity&) {}

    bool IsEmpty() const { return Entities.empty(); }
    virtual void Sort() {}
    virtual void BeginIterate() { Cursor = 0; }
    qzEntity* Next()
    {
        while (Cursor < Entities.size())
        {
            FetchAhead(Entities, Cursor);
            if (qzEntity* entity = Entities[Cursor++])
            {
                return entity;
            }
        }
        return nullptr;
    }
    virtual void EndIterate() {}

    // The entity ends or changes its queue.
    void Remove(qzEntity& entity);

protected:
    // It leaves the place that it has in here.
    void Append(qzEntity& entity)
    {
        Remove(entity);
        entity.PlaceInQueue = Entities.size();
        Entities.push_back(&entity);
    }
    // After the entities have been put into another order.
    void NotePlaces();

    std::vector<qzEntity*> Entities; // null for those that have left

private:
    std::string Name;
    size_t Cursor = 0;
};
}
