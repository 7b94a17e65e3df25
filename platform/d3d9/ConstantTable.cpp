/*
 * Writes the constants of a shader by index into the registers that the shader object keeps. The
 * setters check index, type and count, ask Owner through Change for the registers concerned and
 * spread the values over them, four to a register. GetRegisters hands registers out directly, and
 * TakeRegisters tells the shader how many of them count. SetDefaults goes through the same paths
 * as the setters.
 */
#include "platform/d3d9/GameShader.h"

#include <bit>
#include <cstring>

namespace
{
constexpr uint32_t RegisterFloats = 4;

template <typename Shader>
class ConstantTable final : public ID3DXConstantTable
{
public:
    explicit ConstantTable(Shader& shader) : Owner(&shader), Constants(shader.GetCode().Constants) {}

    uint32_t GetConstantCount() const override { return uint32_t(Constants.size()); }
    // A wrong index throws here, while the setters return D3DERR_INVALIDCALL.
    const D3DXCONSTANT_DESC& GetConstantDesc(uint32_t constant) const override { return Constants.at(constant); }

    HRESULT SetBoolArray(uint32_t constant, const int32_t* values, uint32_t count) override
    {
        return SetArray(constant, D3DXPT_BOOL, values, count);
    }
    HRESULT SetIntArray(uint32_t constant, const int32_t* values, uint32_t count) override
    {
        return SetArray(constant, D3DXPT_INT, values, count);
    }
    HRESULT SetFloatArray(uint32_t constant, const float* values, uint32_t count) override
    {
        return SetArray(constant, D3DXPT_FLOAT, values, count);
    }
    HRESULT SetMatrixArray(uint32_t constant, const D3DMATRIX* matrices, uint32_t count) override
    {
        if (constant >= Constants.size() || !IsMatrix(Constants[constant]) ||
            Constants[constant].Type != D3DXPT_FLOAT || count > Constants[constant].Elements)
        {
            return D3DERR_INVALIDCALL;
        }
        const D3DXCONSTANT_DESC& target = Constants[constant];
        // Registers for one matrix: 12 for three elements make 4 each, so setting two matrices
        // changes 8 and leaves the last 4 as they are.
        uint32_t registers = target.RegisterCount / target.Elements;
        float* to = Change<float>(target, count * registers);
        for (uint32_t i = 0; i < count; ++i, to += registers * RegisterFloats)
        {
            WriteMatrix(target, matrices[i], to);
        }
        return D3D_OK;
    }

    std::span<D3DXREGISTER> GetRegisters(uint32_t constant) override
    {
        const D3DXCONSTANT_DESC& target = Constants.at(constant);
        // Vectors of four floats fill their registers without gaps; for other constants the caller
        // gets an empty span.
        if (target.Class != D3DXPC_VECTOR || target.Type != D3DXPT_FLOAT || target.Columns != RegisterFloats)
        {
            return {};
        }
        return {Change<D3DXREGISTER>(target, target.RegisterCount), target.RegisterCount};
    }

    void TakeRegisters(uint32_t constant, uint32_t count) override
    {
        const D3DXCONSTANT_DESC& target = Constants[constant];
        const size_t all = Owner->GetConstantBytes();
        // If no constant follows, the unused end can be left out: for a constant at register 10
        // that has the last 50 of 60 registers, a count of 5 notes 15. Otherwise the registers
        // behind it still matter, so all are noted.
        const bool isLast = (target.RegisterIndex + target.RegisterCount) * RegisterBytes == all;
        Owner->NoteChange(isLast ? (target.RegisterIndex + count) * RegisterBytes : all);
    }

    void SetDefaults() override
    {
        for (uint32_t i = 0; i < Constants.size(); ++i)
        {
            const std::vector<uint32_t>& numbers = Constants[i].DefaultValue;
            if (!numbers.empty() && IsMatrix(Constants[i]))
            {
                SetDefaultMatrices(i);
            }
            else if (!numbers.empty())
            {
                // The numbers are bit patterns. They go in unconverted, under the constant's own
                // type, so that the type check passes.
                SetArray(i, Constants[i].Type, numbers.data(), uint32_t(numbers.size()));
            }
        }
    }

private:
    // Their numbers stand row by row.
    void SetDefaultMatrices(uint32_t index)
    {
        const D3DXCONSTANT_DESC& constant = Constants[index];
        const size_t size = constant.Rows * constant.Columns;
        std::vector<D3DMATRIX> matrices(constant.DefaultValue.size() / size);
        for (size_t i = 0; i < matrices.size() * size; ++i)
        {
            // With 4 rows and 3 columns, number 17 goes to matrix 17 / 12 = 1, row 17 % 12 / 3 =
            // 1, column 17 % 3 = 2. Numbers that do not fill a last matrix are left out.
            matrices[i / size].m[i % size / constant.Columns][i % constant.Columns] =
                std::bit_cast<float>(constant.DefaultValue[i]);
        }
        SetMatrixArray(index, matrices.data(), uint32_t(matrices.size()));
    }

    static bool IsMatrix(const D3DXCONSTANT_DESC& constant)
    {
        return constant.Class == D3DXPC_MATRIX_ROWS || constant.Class == D3DXPC_MATRIX_COLUMNS;
    }

    // A register holds a column or a row of the matrix, as the shader asks for it.
    static void WriteMatrix(const D3DXCONSTANT_DESC& constant, const D3DMATRIX& matrix, float* to)
    {
        for (uint32_t row = 0; row < constant.Rows; ++row)
        {
            for (uint32_t column = 0; column < constant.Columns; ++column)
            {
                bool columns = constant.Class == D3DXPC_MATRIX_COLUMNS;
                // Row 1, column 2 goes to float 2 * 4 + 1 = 9 by columns and to 1 * 4 + 2 = 6 by
                // rows.
                to[columns ? column * RegisterFloats + row : row * RegisterFloats + column] = matrix.m[row][column];
            }
        }
    }

    // Values lie without gaps; each element of the constant begins a register. A last element may be cut short.
    template <typename T>
    HRESULT SetArray(uint32_t constant, D3DXPARAMETER_TYPE type, const T* values, uint32_t count)
    {
        if (constant >= Constants.size() || Constants[constant].Type != type || IsMatrix(Constants[constant]) ||
            count > Constants[constant].Columns * Constants[constant].Elements)
        {
            return D3DERR_INVALIDCALL;
        }
        const D3DXCONSTANT_DESC& target = Constants[constant];
        // Rounded up, as an element cut short still takes a register: 4 values in 3 columns need
        // (4 + 2) / 3 = 2.
        T* to = Change<T>(target, (count + target.Columns - 1) / target.Columns);
        if (target.Columns == RegisterFloats)
        {
            std::memcpy(to, values, count * sizeof(T));
            return D3D_OK;
        }
        for (uint32_t i = 0; i < count; ++i)
        {
            // With 3 columns, value 4 goes to 4 / 3 * 4 + 4 % 3 = 5. Place 3, the unused end of
            // the first register, is not written.
            to[i / target.Columns * RegisterFloats + i % target.Columns] = values[i];
        }
        return D3D_OK;
    }

    template <typename T>
    T* Change(const D3DXCONSTANT_DESC& constant, uint32_t registers)
    {
        return reinterpret_cast<T*>(
            Owner->Change(constant.RegisterIndex * RegisterBytes, registers * RegisterBytes).data());
    }

    Ref<Shader> Owner;
    // Refers to the shader's own list, so it can be used no longer than the shader lives.
    const std::vector<D3DXCONSTANT_DESC>& Constants;
};
}

Ref<ID3DXConstantTable> D3DXGetShaderConstantTable(IDirect3DVertexShader9& shader)
{
    // The cast is not checked, so the shader must be a GameVertexShader.
    return Ref<ID3DXConstantTable>(new ConstantTable<GameVertexShader>(static_cast<GameVertexShader&>(shader)));
}

Ref<ID3DXConstantTable> D3DXGetShaderConstantTable(IDirect3DPixelShader9& shader)
{
    return Ref<ID3DXConstantTable>(new ConstantTable<GamePixelShader>(static_cast<GamePixelShader&>(shader)));
}
