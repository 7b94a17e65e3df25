#pragma once

#include "platform/d3d9/D3d9.h"
#include "platform/d3d9/ShaderCode.h"

#include <memory>

// A shader that the game brought, with the values of its constants as its uniform block holds them.
class GameShader
{
public:
    uint32_t GetId() const { return Id; } // from 1, never used twice
    const ShaderCode& GetCode() const { return Code; }
    size_t GetConstantBytes() const { return Constants.size(); } // 0 when it has none
    // Without an end that draws do not read.
    std::span<const std::byte> GetConstants() const { return std::span(Constants).first(UsedBytes); }
    // True when constants were written since the last call.
    bool TakeChange() { return std::exchange(Changed, false); }

    // For the constant table.
    std::span<std::byte> Change(size_t offset, size_t size);
    // Something was written, and draws read no more than so many bytes.
    void NoteChange(size_t usedBytes)
    {
        Changed = true;
        UsedBytes = usedBytes;
    }

protected:
    explicit GameShader(ShaderCode code);
    ~GameShader() = default;

private:
    ShaderCode Code;
    std::vector<std::byte> Constants;
    size_t UsedBytes = Constants.size();
    bool Changed = true;
    uint32_t Id;
};

// Every IDirect3DVertexShader9 and IDirect3DPixelShader9 is one of these.
class GameVertexShader final : public IDirect3DVertexShader9, public GameShader
{
public:
    // Null when the code is damaged or belongs to the other stage.
    static Ref<GameVertexShader> Make(std::span<const std::byte> code);

private:
    using GameShader::GameShader;
};

class GamePixelShader final : public IDirect3DPixelShader9, public GameShader
{
public:
    static Ref<GamePixelShader> Make(std::span<const std::byte> code);

private:
    using GameShader::GameShader;
};
