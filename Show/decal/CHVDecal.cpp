/*
 * Adds its square to its batch on each Update, passing half the edge both ways, and removes the
 * batch when it ends.
 */
#include "Show/decal/CHVDecal.h"

using namespace QZ3D;

CHVDecal::~CHVDecal()
{
    if (Batch)
    {
        DecalManager::Instance().RemoveBatch(Id);
    }
}

void CHVDecal::Update()
{
    if (Batch)
    {
        Batch->AddDecal(Position, Size / 2, Size / 2, Colour, Angle);
    }
}
