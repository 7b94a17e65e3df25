/*
 * Holds the wanted and the last sent settings of one texture stage, so that redundant device calls
 * drop out. Requests touch only memory and raise Changed when a value differs. Commit then sends
 * the differences together, and costs a single test while Changed is false. Forget does not wait
 * for it and may call the device at once.
 */
#pragma once

#include "engine/gfx/Codes.h"
#include "platform/d3d9/D3d9.h"

#include <array>
#include <glm/mat4x4.hpp>

namespace QZ3D
{
class gfxTexture;

// The same for one texture stage: its texture, sampler and place in the chain of texture operations.
class gfxTextureStage
{
public:
    gfxTextureStage(uint32_t stage);

    void RequestTexture(const gfxTexture* texture)
    {
        Changed |= RequestedTexture != texture;
        RequestedTexture = texture;
    }
    void Request(D3DSAMPLERSTATETYPE state, uint32_t value)
    {
        Changed |= RequestedSampler[state] != value;
        RequestedSampler[state] = value;
    }
    void Request(D3DTEXTURESTAGESTATETYPE state, uint32_t value)
    {
        Changed |= RequestedStates[state] != value;
        RequestedStates[state] = value;
    }
    void RequestTexCoordGen(gfxTexCoordGen generation);
    void RequestTexCoordIndex(uint32_t index);
    void RequestTransform(uint32_t coordinateCount, const glm::mat4& matrix);

    void Commit(IDirect3DDevice9& device)
    {
        if (Changed)
        {
            SendChanges(device);
        }
    }
    // Takes a texture that is about to end out of the stage.
    void Forget(IDirect3DDevice9& device, const gfxTexture& texture);

private:
    void SendChanges(IDirect3DDevice9& device);
    void Send(IDirect3DDevice9& device, D3DTEXTURESTAGESTATETYPE state);
    void RequestCoordinates();

    uint32_t Stage;
    // May be true although nothing differs, as when a value is changed and changed back;
    // SendChanges then sends nothing and clears it.
    bool Changed = false;
    // Both pointers are compared by address and do not keep the texture alive.
    const gfxTexture* RequestedTexture = nullptr;
    const gfxTexture* AppliedTexture = nullptr;
    std::array<uint32_t, D3DSAMP_COUNT> RequestedSampler, AppliedSampler;
    std::array<uint32_t, D3DTSS_COUNT> RequestedStates, AppliedStates;

    gfxTexCoordGen TexCoordGen = gfxTexCoordGen::Vertex;
    uint32_t TexCoordIndex = 0;
    uint32_t TransformCount = 0;
    glm::mat4 RequestedMatrix{1.0f}, AppliedMatrix{1.0f};
};
}
