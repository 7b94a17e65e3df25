/*
 * Lays out the constants of a stage in registers and writes the result to two places: as names,
 * offsets and bindings into the GLSL compiler, and as a table into the ShaderCode. PlaceConstants
 * goes through the uniform blocks first and the samplers after them, so the table has them in that
 * order. It must run before the compiler writes its text, which would otherwise show the old names
 * and places.
 */
#include "platform/d3d9/compiler/ShaderConstants.h"

#include "platform/d3d9/UniformBlocks.h"

#include <set>
#include <stdexcept>

namespace
{
constexpr uint32_t RegisterLimit = 4096; // every uniform block may have that many

// Multiplies the sizes of all dimensions, so [3][4] gives 12 and a plain value 1. The test stands
// inside the loop: a product of at most 4096 times a 32-bit size still fits into 64 bits, while
// several sizes at once could wrap round. A size of zero throws too, and Describe relies on that
// when it divides.
uint32_t CountElements(const spirv_cross::SPIRType& type)
{
    uint64_t count = 1;
    for (uint32_t size : type.array)
    {
        count *= size;
        if (count == 0 || count > RegisterLimit)
        {
            throw std::runtime_error("an array has " + std::to_string(count) + " elements");
        }
    }
    return uint32_t(count);
}

D3DXPARAMETER_TYPE GetType(spirv_cross::SPIRType::BaseType type)
{
    switch (type)
    {
    case spirv_cross::SPIRType::Float: return D3DXPT_FLOAT;
    case spirv_cross::SPIRType::Int: return D3DXPT_INT;
    case spirv_cross::SPIRType::UInt: // what a bool becomes in a block
        return D3DXPT_BOOL;
    default: return D3DXPT_VOID;
    }
}

// Leaves RegisterIndex at zero, as only PlaceBlock knows what lies in front.
D3DXCONSTANT_DESC Describe(const spirv_cross::CompilerGLSL& glsl, const spirv_cross::SPIRType& block, uint32_t member)
{
    const auto& type = glsl.get_type(block.member_types[member]);
    D3DXCONSTANT_DESC constant = {};
    constant.Name = glsl.get_member_name(block.self, member);
    constant.Type = GetType(type.basetype);
    constant.Elements = CountElements(type);
    constant.Rows = 1;
    constant.Columns = type.vecsize;
    uint32_t registers = 1; // of one element
    if (type.basetype == spirv_cross::SPIRType::Struct)
    {
        constant.Class = D3DXPC_STRUCT;
        size_t bytes = glsl.get_declared_struct_member_size(block, member) / constant.Elements;
        // Rounded up: a structure one byte longer than a register takes two.
        registers = uint32_t((bytes + RegisterBytes - 1) / RegisterBytes);
    }
    else if (type.columns > 1)
    {
        // SPIR-V counts rows and columns the other way round.
        bool columnMajor = glsl.has_member_decoration(block.self, member, spv::DecorationRowMajor);
        // A float4x3 arrives as four columns of three. It takes three registers when it is kept by
        // columns, and four when it is kept by rows.
        constant.Class = columnMajor ? D3DXPC_MATRIX_COLUMNS : D3DXPC_MATRIX_ROWS;
        constant.Rows = type.columns;
        registers = columnMajor ? constant.Columns : constant.Rows;
    }
    else
    {
        constant.Class = type.vecsize > 1 ? D3DXPC_VECTOR : D3DXPC_SCALAR;
    }
    constant.RegisterCount = registers * constant.Elements;
    return constant;
}

// Each constant begins a register of its own, whatever the source asks for.
void PlaceBlock(spirv_cross::CompilerGLSL& glsl, const spirv_cross::Resource& block, ShaderCode& code)
{
    bool vertex = code.Stage == ShaderStage::Vertex;
    glsl.set_name(block.id, "D3dConstants");
    glsl.set_name(block.base_type_id, vertex ? "D3dVertexConstants" : "D3dPixelConstants");
    glsl.set_decoration(block.id, spv::DecorationBinding, vertex ? VertexConstantBinding : PixelConstantBinding);

    // The members that the shader reads. The others keep their registers and offsets, as the block
    // is declared with all of them, but stay out of the table.
    std::set<uint32_t> used;
    for (const auto& range : glsl.get_active_buffer_ranges(block.id))
    {
        used.insert(range.index);
    }
    const auto& type = glsl.get_type(block.base_type_id);
    uint32_t next = 0;
    for (uint32_t i = 0; i < type.member_types.size(); ++i)
    {
        D3DXCONSTANT_DESC constant = Describe(glsl, type, i);
        constant.RegisterIndex = next;
        glsl.set_member_decoration(type.self, i, spv::DecorationOffset, next * RegisterBytes);
        next += constant.RegisterCount;
        // Tested behind the addition, so a block may end exactly at the limit: 4090 and 6 fit,
        // 4090 and 7 do not.
        if (next > RegisterLimit)
        {
            throw std::runtime_error("there is no room for constant '" + constant.Name + "'");
        }
        if (used.contains(i))
        {
            code.Constants.push_back(std::move(constant));
        }
    }
    code.ConstantBytes = next * RegisterBytes;
}

void PlaceSampler(spirv_cross::CompilerGLSL& glsl, const spirv_cross::Resource& sampler, ShaderCode& code)
{
    D3DXCONSTANT_DESC constant = {};
    // Taken before the new name is set: the table keeps the name of the source, by which
    // TranslateText later looks for the first value.
    constant.Name = glsl.get_name(sampler.id);
    constant.RegisterIndex = glsl.get_decoration(sampler.id, spv::DecorationBinding);
    constant.Rows = constant.Columns = 1;
    constant.RegisterCount = constant.Elements = CountElements(glsl.get_type(sampler.type_id));
    constant.Class = D3DXPC_OBJECT;
    constant.Type = D3DXPT_SAMPLER;
    if (constant.RegisterIndex + constant.RegisterCount > TextureStageCount)
    {
        throw std::runtime_error("sampler '" + constant.Name + "' lies behind the last texture stage");
    }
    glsl.unset_decoration(sampler.id, spv::DecorationLocation);
    // The other stage of a program may have a sampler of that name on another register.
    glsl.set_name(sampler.id,
                  (code.Stage == ShaderStage::Vertex ? "D3dVertexSampler_" : "D3dPixelSampler_") + constant.Name);
    code.Constants.push_back(std::move(constant));
}
}

void PlaceConstants(spirv_cross::CompilerGLSL& glsl, const spirv_cross::ShaderResources& resources, ShaderCode& code)
{
    for (const auto& block : resources.uniform_buffers)
    {
        PlaceBlock(glsl, block, code);
    }
    for (const auto& sampler : resources.sampled_images)
    {
        PlaceSampler(glsl, sampler, code);
    }
}
