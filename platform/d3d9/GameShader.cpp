/*
 * Turns stored shader bytes into vertex or pixel shader objects, each with its own id and a block
 * of constants that starts as zeros.
 */
#include "platform/d3d9/GameShader.h"

#include <algorithm>

namespace
{
// Starts at 1, because the program cache uses 0 for the fixed function.
uint32_t NextId = 1;

std::optional<ShaderCode> ReadCode(std::span<const std::byte> bytes, ShaderStage stage)
{
    std::optional<ShaderCode> code = ShaderCode::Read(bytes);
    return code && code->Stage == stage ? std::move(code) : std::nullopt;
}
}

GameShader::GameShader(ShaderCode code) : Code(std::move(code)), Constants(Code.ConstantBytes), Id(NextId++) {}

std::span<std::byte> GameShader::Change(size_t offset, size_t size)
{
    // Only raises the size: with 64 bytes used, 16 bytes written at 80 make it 96, and at 0 it
    // stays 64.
    NoteChange(std::max(UsedBytes, offset + size));
    return std::span(Constants).subspan(offset, size);
}

Ref<GameVertexShader> GameVertexShader::Make(std::span<const std::byte> code)
{
    std::optional<ShaderCode> read = ReadCode(code, ShaderStage::Vertex);
    return Ref(read ? new GameVertexShader(std::move(*read)) : nullptr);
}

Ref<GamePixelShader> GamePixelShader::Make(std::span<const std::byte> code)
{
    std::optional<ShaderCode> read = ReadCode(code, ShaderStage::Pixel);
    return Ref(read ? new GamePixelShader(std::move(*read)) : nullptr);
}
