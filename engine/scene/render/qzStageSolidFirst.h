#pragma once

#include "engine/scene/render/qzRenderQueue.h"
#include "engine/scene/render/qzRenderStage.h"

namespace QZ3D
{
// Draws solid things before the ground, so that no work goes into the ground that they hide. But what lies flat on it
// goes without a depth test: in a frame with such a thing, all that stands there has to follow.
class qzStageSolidFirst final : public qzRenderStage
{
public:
    qzStageSolidFirst(std::string name, qzRenderStage& solid, qzRenderStage& ground)
        : qzRenderStage(std::move(name)), Solid(solid), Ground(ground)
    {
    }

    const qzRenderQueue* Flat = nullptr; // also drawn by the ground's stage; set before the first frame

    void Draw(uint32_t elapsedMilliseconds) override
    {
        const bool solidFirst = Flat->IsEmpty();
        (solidFirst ? Solid : Ground).Draw(elapsedMilliseconds);
        (solidFirst ? Ground : Solid).Draw(elapsedMilliseconds);
    }

private:
    qzRenderStage &Solid, &Ground;
};
}
