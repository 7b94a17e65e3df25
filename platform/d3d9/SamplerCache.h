#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <array>
#include <epoxy/gl.h>
#include <utility>
#include <vector>

// The values of one stage by D3DSAMPLERSTATETYPE, at first those of a new device.
struct SamplerStates
{
    std::array<uint8_t, D3DSAMP_COUNT> Values = {
        D3DTADDRESS_WRAP, D3DTADDRESS_WRAP, D3DTADDRESS_WRAP, D3DTEXF_POINT, D3DTEXF_POINT, D3DTEXF_NONE, 1};

    bool operator==(const SamplerStates&) const = default;
};

// One OpenGL sampler for each combination in use; they are few.
class SamplerCache
{
public:
    SamplerCache() = default;
    ~SamplerCache();
    SamplerCache(const SamplerCache&) = delete;
    SamplerCache& operator=(const SamplerCache&) = delete;

    GLuint Get(const SamplerStates& states);

private:
    std::vector<std::pair<SamplerStates, GLuint>> Known;
};
