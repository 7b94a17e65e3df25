/*
 * Reads the size of a type from its row and applies it to a model.
 */
#include "logic/world/object/ObjectLook.h"

#include "Lib_Base/Inc/XMLRow.h"
#include "Show/object/HVObject.h"

void ObjectLook::ReadSize(const XMLRow& row)
{
    row.Read("Scale", Scale);
    row.Read("NameHeight", Model.NameHeight);

    glm::vec3 &least = Bounds.Min, &most = Bounds.Max;
    row.Read("AabbMinX", least.x);
    row.Read("AabbMinY", least.y);
    row.Read("AabbMinZ", least.z);
    row.Read("AabbMaxX", most.x);
    row.Read("AabbMaxY", most.y);
    row.Read("AabbMaxZ", most.z);
    // The middle of the box after scaling, so Scale and both corners must be read before: from 0
    // to 2 at a scale of 1.5 gives 1.5.
    Model.BodyHeight = (least.y + most.y) / 2 * Scale;
}

void ObjectLook::Prepare(HVObject& model) const
{
    model.SetScale(Scale);
    // Equal corners mean that the table has no box.
    if (Bounds.Min != Bounds.Max && !Model.IsClothes()) // which lie as they have fallen
    {
        model.SetBoundingBox(Bounds);
    }
}
