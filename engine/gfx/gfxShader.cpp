/*
 * Makes shaders from compiled code and gives access to their constants by name. The creation
 * functions get the shader from the renderer's device and pass it to WrapShader, which fetches the
 * constant table, builds the object and registers it. Each constant shares that table with its
 * shader's other constants and writes into it. A shader that ends tells the renderer, if there
 * still is one, to forget it.
 */
#include "engine/gfx/gfxShader.h"

#include "engine/gfx/gfxRenderer.h"
#include "Lib_Base/Inc/FindMapValue.h"

namespace QZ3D
{
gfxShaderConstant::gfxShaderConstant(Ref<ID3DXConstantTable> table, uint32_t index) : Table(table), Index(index)
{
    std::span<D3DXREGISTER> registers = Table->GetRegisters(Index);
    // Nothing is copied: the span looks straight at the table's registers, so D3DXREGISTER must be
    // laid out like glm::vec4.
    Registers = {reinterpret_cast<glm::vec4*>(registers.data()), registers.size()};
}

bool gfxShaderConstant::SetData(const void* data, uint32_t elementCount)
{
    const D3DXCONSTANT_DESC& description = Table->GetConstantDesc(Index);
    if (!data || elementCount == 0 || elementCount > description.Elements)
    {
        return false;
    }
    switch (description.Class)
    {
    case D3DXPC_SCALAR:
    // Counts single numbers, not elements: two elements of a float4, with one row and four
    // columns, make 2 * 1 * 4 = 8.
    case D3DXPC_VECTOR: return SetNumbers(data, elementCount * description.Rows * description.Columns);
    case D3DXPC_MATRIX_ROWS:
    case D3DXPC_MATRIX_COLUMNS:
        return description.Type == D3DXPT_FLOAT &&
               Table->SetMatrixArray(Index, static_cast<const D3DMATRIX*>(data), elementCount) == D3D_OK;
    default: return false;
    }
}

bool gfxShaderConstant::SetNumbers(const void* data, uint32_t count)
{
    switch (Table->GetConstantDesc(Index).Type)
    {
    case D3DXPT_BOOL: return Table->SetBoolArray(Index, static_cast<const int32_t*>(data), count) == D3D_OK;
    case D3DXPT_INT: return Table->SetIntArray(Index, static_cast<const int32_t*>(data), count) == D3D_OK;
    case D3DXPT_FLOAT: return Table->SetFloatArray(Index, static_cast<const float*>(data), count) == D3D_OK;
    default: return false;
    }
}

gfxShader::gfxShader(const Ref<ID3DXConstantTable>& table)
{
    for (uint32_t i = 0; i < table->GetConstantCount(); ++i)
    {
        // Should a name come twice, the later constant takes its place.
        Constants.insert_or_assign(table->GetConstantDesc(i).Name, gfxShaderConstant(table, i));
    }
}

gfxShaderConstant* gfxShader::GetConstant(std::string_view name)
{
    return FindMapValue(Constants, name);
}

template <typename Shader>
static void ForgetShader(const Shader& shader)
{
    if (gfxRenderer* renderer = GetRenderer())
    {
        renderer->Forget(shader);
    }
}

gfxVertexShader::~gfxVertexShader()
{
    ForgetShader(*this);
}

gfxPixelShader::~gfxPixelShader()
{
    ForgetShader(*this);
}

template <typename Shader, typename D3DShader>
static std::unique_ptr<Shader> WrapShader(const Ref<D3DShader>& shader)
{
    // A null shader from the device ends here as well, so the creation functions need no check of
    // their own.
    Ref<ID3DXConstantTable> table = shader ? D3DXGetShaderConstantTable(*shader) : nullptr;
    if (!table)
    {
        return nullptr;
    }
    // Done before the caller gets the shader, so the defaults cannot overwrite anything the caller
    // sets.
    table->SetDefaults();
    auto made = std::make_unique<Shader>(shader, table);
    AddResource(*made);
    return made;
}

std::unique_ptr<gfxVertexShader> CreateVertexShader(std::span<const std::byte> code)
{
    gfxRenderer* renderer = GetRenderer();
    return renderer ? WrapShader<gfxVertexShader>(renderer->GetDevice().CreateVertexShader(code)) : nullptr;
}

std::unique_ptr<gfxPixelShader> CreatePixelShader(std::span<const std::byte> code)
{
    gfxRenderer* renderer = GetRenderer();
    return renderer ? WrapShader<gfxPixelShader>(renderer->GetDevice().CreatePixelShader(code)) : nullptr;
}
}
