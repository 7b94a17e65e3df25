/*
 * Brings one Direct3D 9 texture stage in line with what was requested, sending only what differs
 * from what was sent last. Requests alter the requested copies; SendChanges compares these with
 * the applied copies, calls the device for each difference and records it. The requests about
 * coordinates meet in RequestCoordinates, because index, generation, transform count and
 * projection share two device states.
 */
#include "engine/gfx/gfxTextureStage.h"

#include "engine/gfx/gfxTexture.h"

namespace QZ3D
{
// These flags lie above the low 16 bits, which hold the coordinate index, so both fit in one
// state: camera space normals with index 1 give 0x10001.
constexpr D3DTSS_TCI Generations[] = {
    D3DTSS_TCI_PASSTHRU,          D3DTSS_TCI_SPHEREMAP,
    D3DTSS_TCI_SPHEREMAP,         D3DTSS_TCI_CAMERASPACEREFLECTIONVECTOR,
    D3DTSS_TCI_CAMERASPACENORMAL, D3DTSS_TCI_CAMERASPACEPOSITION,
};

gfxTextureStage::gfxTextureStage(uint32_t stage) : Stage(stage)
{
    // What the device starts with.
    RequestedSampler = {
        D3DTADDRESS_WRAP, D3DTADDRESS_WRAP, D3DTADDRESS_WRAP, D3DTEXF_POINT, D3DTEXF_POINT, D3DTEXF_NONE, 1};
    RequestedStates = {uint32_t(stage == 0 ? D3DTOP_MODULATE : D3DTOP_DISABLE),
                       D3DTA_TEXTURE,
                       D3DTA_CURRENT,
                       stage == 0 ? D3DTOP_SELECTARG1 : D3DTOP_DISABLE,
                       D3DTA_TEXTURE,
                       D3DTA_TEXTURE,
                       0,
                       D3DTTFF_DISABLE};
    // With both copies equal, a value goes to the device only after a different one has been
    // requested.
    AppliedSampler = RequestedSampler;
    AppliedStates = RequestedStates;
}

void gfxTextureStage::RequestTexCoordGen(gfxTexCoordGen generation)
{
    TexCoordGen = generation;
    RequestCoordinates();
}

void gfxTextureStage::RequestTexCoordIndex(uint32_t index)
{
    TexCoordIndex = index;
    RequestCoordinates();
}

void gfxTextureStage::RequestTransform(uint32_t coordinateCount, const glm::mat4& matrix)
{
    // A count above 4 turns the transformation off: 2 stays 2, 5 becomes 0.
    TransformCount = coordinateCount <= D3DTTFF_COUNT4 ? coordinateCount : uint32_t(D3DTTFF_DISABLE);
    // Noted here because RequestCoordinates compares only the two states, not the matrix.
    Changed |= RequestedMatrix != matrix;
    RequestedMatrix = matrix;
    RequestCoordinates();
}

void gfxTextureStage::RequestCoordinates()
{
    // Makes the device divide by the last coordinate: a count of 3 is sent as 3 | 256 = 259.
    uint32_t projected = TexCoordGen == gfxTexCoordGen::CameraPosition ? uint32_t(D3DTTFF_PROJECTED) : 0;
    Request(D3DTSS_TEXCOORDINDEX, TexCoordIndex | Translate(Generations, TexCoordGen));
    Request(D3DTSS_TEXTURETRANSFORMFLAGS, TransformCount | projected);
}

void gfxTextureStage::SendChanges(IDirect3DDevice9& device)
{
    if (AppliedTexture != RequestedTexture)
    {
        AppliedTexture = RequestedTexture;
        device.SetTexture(Stage, RequestedTexture ? RequestedTexture->GetD3DTexture() : nullptr);
    }
    for (uint32_t i = 0; i < D3DSAMP_COUNT; ++i)
    {
        if (AppliedSampler[i] != RequestedSampler[i])
        {
            AppliedSampler[i] = RequestedSampler[i];
            device.SetSamplerState(Stage, D3DSAMPLERSTATETYPE(i), RequestedSampler[i]);
        }
    }
    // The flags go first, since the test for the matrix below reads their applied value.
    Send(device, D3DTSS_TEXCOORDINDEX);
    Send(device, D3DTSS_TEXTURETRANSFORMFLAGS);
    // A matrix waits until something is transformed.
    if (AppliedStates[D3DTSS_TEXTURETRANSFORMFLAGS] != D3DTTFF_DISABLE && AppliedMatrix != RequestedMatrix)
    {
        AppliedMatrix = RequestedMatrix;
        device.SetTransform(D3DTRANSFORMSTATETYPE(D3DTS_TEXTURE0 + Stage), std::bit_cast<D3DMATRIX>(RequestedMatrix));
    }
    for (auto state :
         {D3DTSS_COLOROP, D3DTSS_COLORARG1, D3DTSS_COLORARG2, D3DTSS_ALPHAOP, D3DTSS_ALPHAARG1, D3DTSS_ALPHAARG2})
    {
        Send(device, state);
    }
    Changed = false;
}

void gfxTextureStage::Send(IDirect3DDevice9& device, D3DTEXTURESTAGESTATETYPE state)
{
    if (AppliedStates[state] != RequestedStates[state])
    {
        AppliedStates[state] = RequestedStates[state];
        device.SetTextureStageState(Stage, state, RequestedStates[state]);
    }
}

void gfxTextureStage::Forget(IDirect3DDevice9& device, const gfxTexture& texture)
{
    if (RequestedTexture == &texture)
    {
        RequestTexture(nullptr);
    }
    // Cleared at once, without waiting for Commit: a later texture at the same address would
    // otherwise pass for the one already set.
    if (AppliedTexture == &texture)
    {
        AppliedTexture = nullptr;
        device.SetTexture(Stage, nullptr);
    }
}
}
