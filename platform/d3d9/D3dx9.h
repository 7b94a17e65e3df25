#pragma once

#include "platform/d3d9/D3d9.h"

#include <array>
#include <span>
#include <string>
#include <string_view>

// The helper functions beside the device: textures in DDS files, and shaders from HLSL sources.

constexpr uint32_t D3DX_FULL_CHAIN = 0;
constexpr uint32_t D3DX_FROM_FILE = 0xFFFFFFFF;

// The nearest format that the device supports in that pool.
D3DFORMAT D3DXCheckTextureRequirements(IDirect3DDevice9& device, D3DFORMAT format, D3DPOOL pool);
HRESULT D3DXCreateTexture(IDirect3DDevice9& device, uint32_t width, uint32_t height, uint32_t levels, D3DUSAGE usage,
                          D3DFORMAT format, D3DPOOL pool, Ref<IDirect3DTexture9>& texture);
// Levels: D3DX_FROM_FILE or D3DX_FULL_CHAIN. A file that is missing or damaged gives null and a log line.
Ref<IDirect3DTexture9> D3DXCreateTextureFromFileExW(IDirect3DDevice9& device, std::u16string_view path, uint32_t levels,
                                                    D3DUSAGE usage, D3DPOOL pool);
HRESULT D3DXSaveTextureToFileA(std::string_view path, IDirect3DTexture9& texture);

enum D3DXPARAMETER_CLASS
{
    D3DXPC_SCALAR,
    D3DXPC_VECTOR,
    D3DXPC_MATRIX_ROWS,
    D3DXPC_MATRIX_COLUMNS,
    D3DXPC_OBJECT,
    D3DXPC_STRUCT
};

enum D3DXPARAMETER_TYPE
{
    D3DXPT_VOID,
    D3DXPT_BOOL,
    D3DXPT_INT,
    D3DXPT_FLOAT,
    D3DXPT_SAMPLER
};

struct D3DXCONSTANT_DESC
{
    std::string Name;
    uint32_t RegisterIndex, RegisterCount;
    D3DXPARAMETER_CLASS Class;
    D3DXPARAMETER_TYPE Type;
    uint32_t Rows, Columns, Elements;   // Elements is 1 for what is no array
    std::vector<uint32_t> DefaultValue; // the numbers in its declaration, whatever their type; empty for none
};

using D3DXREGISTER = std::array<float, 4>;

// The constants that one shader uses. Values stay with the shader until they are changed; at first they are zero.
class ID3DXConstantTable : public Counted
{
public:
    virtual uint32_t GetConstantCount() const = 0;
    virtual const D3DXCONSTANT_DESC& GetConstantDesc(uint32_t constant) const = 0;
    // `count` values, which may be fewer than the constant has.
    virtual HRESULT SetBoolArray(uint32_t constant, const int32_t* values, uint32_t count) = 0;
    virtual HRESULT SetIntArray(uint32_t constant, const int32_t* values, uint32_t count) = 0;
    virtual HRESULT SetFloatArray(uint32_t constant, const float* values, uint32_t count) = 0;
    virtual HRESULT SetMatrixArray(uint32_t constant, const D3DMATRIX* matrices, uint32_t count) = 0;

    // For an array of float4 that changes with each draw: where its values lie, to be written in place. Empty for every
    // other constant.
    virtual std::span<D3DXREGISTER> GetRegisters(uint32_t constant) = 0;
    // They were written. Until the next change draws read only so many, and what lies behind need not be sent.
    virtual void TakeRegisters(uint32_t constant, uint32_t count) = 0;

    // Gives all constants the values in their declarations.
    virtual void SetDefaults() = 0;
};

struct D3DXCompiled
{
    std::vector<std::byte> Code; // empty when it failed
    std::string Errors;          // one line with file, line and reason; empty for a missing file
    bool TryAgain = false;       // the compiler could not start, for which the file can do nothing
};
// Profiles "vs_…" and "ps_…". Logic thread only.
D3DXCompiled D3DXCompileShaderFromFileA(std::string_view path, const char* entry, const char* profile);
// The first shader waits less for the compiler when this was called a while before.
void D3DXStartShaderCompiler();

// The table works on the shader it is taken from.
Ref<ID3DXConstantTable> D3DXGetShaderConstantTable(IDirect3DVertexShader9& shader);
Ref<ID3DXConstantTable> D3DXGetShaderConstantTable(IDirect3DPixelShader9& shader);
