#pragma once

#include "logic/world/object/GameObject.h"

// A reference to an object for longer than a call. It finds the object again as long as that
// is there, and never another one that has taken its id.
class ObjectRef
{
public:
    ObjectRef() = default;
    explicit ObjectRef(const GameObject* object)
        : Id(object ? object->GetId() : 0), Life(object ? object->GetLife() : 0)
    {
    }
    bool operator==(const ObjectRef&) const = default;

    // Null once it has left.
    GameObject* Find() const;

private:
    uint32_t Id = 0;
    uint64_t Life = 0; // 0 for none
};
