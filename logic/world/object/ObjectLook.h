#pragma once

#include "engine/math/Geometry.h"
#include "Show/object/HVObjectDesc.h"

class HVObject;
class XMLRow;

// How all of one type look, as its table has it.
struct ObjectLook
{
    ObjectLook()
    {
        Model.Kind = HVObjectDesc::NormalModel;
        Model.SubKind = 5;
    }

    // All but the files of the model.
    void ReadSize(const XMLRow& row);
    void Prepare(HVObject& model) const;

    HVObjectDesc Model;
    float Scale = 1;
    QZ3D::qzBoundingBox Bounds; // before it is scaled; without size: those of the model
};
