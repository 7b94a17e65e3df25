#pragma once

#include "engine/gfx/gfxResource.h"
#include "platform/d3d9/D3dx9.h"

#include <glm/vec4.hpp>
#include <map>
#include <memory>
#include <span>
#include <string>

namespace QZ3D
{
// A named value of one shader, valid as long as the shader lives. It stays with the shader until it is changed.
class gfxShaderConstant
{
public:
    gfxShaderConstant(Ref<ID3DXConstantTable> table, uint32_t index);

    // Writes the first elements of an array, or the one of what is no array; the rest stays. The data holds 32-bit
    // numbers of the constant's own type, for matrices sixteen floats each. False when the constant has fewer elements
    // or takes no data.
    bool SetData(const void* data, uint32_t elementCount = 1);

    // The faster way for an array of float4 that changes with each draw: write its registers in place, then say how
    // many of them the draw reads. Empty for every other constant.
    std::span<glm::vec4> GetRegisters() const { return Registers; }
    void TakeRegisters(size_t count) { Table->TakeRegisters(Index, uint32_t(count)); }

private:
    bool SetNumbers(const void* data, uint32_t count);

    Ref<ID3DXConstantTable> Table;
    uint32_t Index;
    std::span<glm::vec4> Registers;
};

// What both kinds of shader have in common. Shaders survive a lost device.
class gfxShader : public gfxResource
{
public:
    // Null when the shader has no constant of that name.
    gfxShaderConstant* GetConstant(std::string_view name);

protected:
    explicit gfxShader(const Ref<ID3DXConstantTable>& table);

private:
    std::map<std::string, gfxShaderConstant, std::less<>> Constants;
};

class gfxVertexShader final : public gfxShader
{
public:
    gfxVertexShader(Ref<IDirect3DVertexShader9> shader, const Ref<ID3DXConstantTable>& table)
        : gfxShader(table), Shader(shader)
    {
    }
    ~gfxVertexShader() override;

    IDirect3DVertexShader9* GetD3DShader() const { return Shader.Get(); }
    const char* GetTypeName() const override { return "GFXRES_VERTEXSHADER"; }
    void ReleaseAll() override { Shader = nullptr; }

private:
    Ref<IDirect3DVertexShader9> Shader;
};

class gfxPixelShader final : public gfxShader
{
public:
    gfxPixelShader(Ref<IDirect3DPixelShader9> shader, const Ref<ID3DXConstantTable>& table)
        : gfxShader(table), Shader(shader)
    {
    }
    ~gfxPixelShader() override;

    IDirect3DPixelShader9* GetD3DShader() const { return Shader.Get(); }
    const char* GetTypeName() const override { return "GFXRES_PIXELSHADER"; }
    void ReleaseAll() override { Shader = nullptr; }

private:
    Ref<IDirect3DPixelShader9> Shader;
};

// From compiled code; null when the device refuses it. Shaders in files come through the ShaderManager.
std::unique_ptr<gfxVertexShader> CreateVertexShader(std::span<const std::byte> code);
std::unique_ptr<gfxPixelShader> CreatePixelShader(std::span<const std::byte> code);
}
