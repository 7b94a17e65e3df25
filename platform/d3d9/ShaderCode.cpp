#include "platform/d3d9/ShaderCode.h"

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"

namespace
{
// Code never leaves the process, so the library's hash will do.
uint64_t GetChecksum(std::span<const std::byte> bytes)
{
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
    return constant;
}
}

std::vector<std::byte> ShaderCode::Write() const
{
    ByteWriter writer;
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
    code.Constants.resize(reader.Read<uint32_t>());
    for (D3DXCONSTANT_DESC& constant : code.Constants)
    {
        constant = ReadConstant(reader);
    }
    return code;
}
