#pragma once

#include "platform/d3d9/D3dx9.h"

#include <optional>

enum class ShaderStage : uint8_t
{
    Vertex,
    Pixel
};

constexpr uint32_t RegisterBytes = 16; // that a constant's register takes in the uniform block

// One compiled shader.
struct ShaderCode
{
    ShaderStage Stage = ShaderStage::Vertex;
    std::string Text; // GLSL that stands behind the stage's joint
    // What the shader uses; samplers stand here too. No two constants share a register.
    std::vector<D3DXCONSTANT_DESC> Constants;
    uint32_t ConstantBytes = 0; // of the whole uniform block

    std::vector<std::byte> Write() const;
    // Nothing when the bytes are damaged.
    static std::optional<ShaderCode> Read(std::span<const std::byte> bytes);
};
