/*
 * Turns Direct3D sampler states into OpenGL sampler objects and keeps one for each distinct set of
 * values. A look-up compares the known sets in turn and makes a sampler when none is equal. The
 * destructor deletes them all, so the context must still be current then.
 */
#include "platform/d3d9/SamplerCache.h"

#include <algorithm>

namespace
{
GLint AddressOf(uint8_t mode)
{
    switch (mode)
    {
    case D3DTADDRESS_MIRROR: return GL_MIRRORED_REPEAT;
    case D3DTADDRESS_CLAMP: return GL_CLAMP_TO_EDGE;
    // Wrap, and each mode without a case above.
    default: return GL_REPEAT;
    }
}

GLint MinFilterOf(uint8_t filter, uint8_t mipFilter)
{
    // OpenGL joins both filters in one value: linear with a point mip filter gives
    // GL_LINEAR_MIPMAP_NEAREST. Anisotropic counts as linear.
    bool smooth = filter >= D3DTEXF_LINEAR;
    switch (mipFilter)
    {
    case D3DTEXF_NONE: return smooth ? GL_LINEAR : GL_NEAREST;
    case D3DTEXF_POINT: return smooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
    default: return smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_LINEAR;
    }
}

GLuint Make(const std::array<uint8_t, D3DSAMP_COUNT>& values)
{
    GLuint sampler = 0;
    glCreateSamplers(1, &sampler);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, AddressOf(values[D3DSAMP_ADDRESSU]));
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, AddressOf(values[D3DSAMP_ADDRESSV]));
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_R, AddressOf(values[D3DSAMP_ADDRESSW]));
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER,
                        MinFilterOf(values[D3DSAMP_MINFILTER], values[D3DSAMP_MIPFILTER]));
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER,
                        values[D3DSAMP_MAGFILTER] >= D3DTEXF_LINEAR ? GL_LINEAR : GL_NEAREST);
    if (values[D3DSAMP_MINFILTER] == D3DTEXF_ANISOTROPIC)
    {
        // OpenGL refuses an anisotropy below 1.
        glSamplerParameterf(sampler, GL_TEXTURE_MAX_ANISOTROPY_EXT, std::max<float>(values[D3DSAMP_MAXANISOTROPY], 1));
    }
    return sampler;
}
}

SamplerCache::~SamplerCache()
{
    for (const auto& [states, sampler] : Known)
    {
        glDeleteSamplers(1, &sampler);
    }
}

GLuint SamplerCache::Get(const SamplerStates& states)
{
    auto found = std::ranges::find(Known, states, [](const auto& known) { return known.first; });
    if (found == Known.end())
    {
        // The insertion may move the vector's contents, so the iterator is taken anew from it.
        found = Known.insert(found, {states, Make(states.Values)});
    }
    return found->second;
}
