#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace QZ3D
{
// One step on the way to the picture of a frame.
class qzRenderStage
{
public:
    explicit qzRenderStage(std::string name) : Name(std::move(name)) {}
    qzRenderStage(const qzRenderStage&) = delete;
    qzRenderStage& operator=(const qzRenderStage&) = delete;
    virtual ~qzRenderStage() = default;

    const std::string& GetName() const { return Name; }
    bool Enabled = true;

    virtual void Draw(uint32_t elapsedMilliseconds) = 0;

private:
    std::string Name;
};
}
