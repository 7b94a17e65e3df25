/*
 * Stores a compiled shader as bytes and reads it back. The bytes hold a checksum, the stage, the
 * text, the size of the constant block and the constants, without names or tags, so Write and Read
 * must keep the same order. Read compares the checksum first, then gives a result only if the
 * bytes sufficed and every constant passes the check against the block.
 */
#include "platform/d3d9/ShaderCode.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"

#include <algorithm>

namespace
{
// Code never leaves the machine, so the library's hash will do.
uint64_t GetChecksum(std::span<const std::byte> bytes)
{
    // The hash can differ between standard libraries, and bytes stored under another one then read
    // as damaged.
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

void WriteText(ByteWriter& writer, std::string_view text)
{
    writer.Write(uint32_t(text.size()));
    writer.WriteBytes(std::as_bytes(std::span(text)));
}

std::string ReadText(ByteReader& reader)
{
    auto bytes = reader.ReadBytes(reader.Read<uint32_t>());
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void WriteConstant(ByteWriter& writer, const D3DXCONSTANT_DESC& constant)
{
    WriteText(writer, constant.Name);
    for (uint32_t value : {constant.RegisterIndex, constant.RegisterCount, uint32_t(constant.Class),
                           uint32_t(constant.Type), constant.Rows, constant.Columns, constant.Elements})
    {
        writer.Write(value);
    }
    writer.Write(uint32_t(constant.DefaultValue.size()));
    writer.WriteBytes(std::as_bytes(std::span(constant.DefaultValue)));
}

D3DXCONSTANT_DESC ReadConstant(ByteReader& reader)
{
    D3DXCONSTANT_DESC constant;
    constant.Name = ReadText(reader);
    constant.RegisterIndex = reader.Read<uint32_t>();
    constant.RegisterCount = reader.Read<uint32_t>();
    constant.Class = reader.Read<D3DXPARAMETER_CLASS>();
    constant.Type = reader.Read<D3DXPARAMETER_TYPE>();
    constant.Rows = reader.Read<uint32_t>();
    constant.Columns = reader.Read<uint32_t>();
    constant.Elements = reader.Read<uint32_t>();
    size_t numbers = reader.Read<uint32_t>();
    // A count from damaged bytes must not decide the allocation: with 40 bytes left, no more than
    // 10 numbers are made.
    constant.DefaultValue.resize(std::min(numbers, reader.Left() / sizeof(uint32_t)));
    reader.ReadInto(std::span(constant.DefaultValue));
    return constant;
}

// The compiler may have been led astray by its source.
bool LiesInBlock(const D3DXCONSTANT_DESC& constant, uint32_t blockBytes)
{
    // The sum is made in 64 bits so that it cannot wrap. Index 4 with 3 registers ends at 7, which
    // needs a block of 112 bytes. Subtracting 1 turns a 0 into a huge number, so elements, rows
    // and columns of 0 fail too. Objects, such as samplers, take no room in the block.
    uint64_t registers = uint64_t(constant.RegisterIndex) + constant.RegisterCount;
    return constant.Class == D3DXPC_OBJECT ||
           (registers * RegisterBytes <= blockBytes && constant.RegisterCount >= constant.Elements &&
            constant.Elements - 1 < registers && constant.Rows - 1 < 4 && constant.Columns - 1 < 4);
}
}

std::vector<std::byte> ShaderCode::Write() const
{
    ByteWriter writer;
    // Room for the checksum, which is filled in at the end and does not cover itself.
    writer.Write(uint64_t());
    writer.Write(Stage);
    WriteText(writer, Text);
    writer.Write(ConstantBytes);
    writer.Write(uint32_t(Constants.size()));
    for (const D3DXCONSTANT_DESC& constant : Constants)
    {
        WriteConstant(writer, constant);
    }
    writer.Overwrite(0, GetChecksum(writer.GetData().subspan(sizeof(uint64_t))));
    return writer.Take();
}

std::optional<ShaderCode> ShaderCode::Read(std::span<const std::byte> bytes)
{
    ByteReader reader(bytes);
    auto checksum = reader.Read<uint64_t>();
    if (!reader.Ok() || checksum != GetChecksum(bytes.subspan(reader.GetPosition())))
    {
        return {};
    }
    ShaderCode code;
    code.Stage = reader.Read<ShaderStage>();
    code.Text = ReadText(reader);
    code.ConstantBytes = reader.Read<uint32_t>();
    // Stops after the first failed read, so a wrong count cannot keep it going.
    for (auto count = reader.Read<uint32_t>(); count > 0 && reader.Ok(); --count)
    {
        code.Constants.push_back(ReadConstant(reader));
    }
    auto isSound = [&](const D3DXCONSTANT_DESC& constant) { return LiesInBlock(constant, code.ConstantBytes); };
    return reader.Ok() && std::ranges::all_of(code.Constants, isSound) ? std::optional(std::move(code)) : std::nullopt;
}
