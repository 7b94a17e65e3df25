#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "platform/BlockSocket.h"
#include "platform/d3d9/compiler/ShaderTranslator.h"
#include "platform/Files.h"
#include "platform/HelperProcess.h"

#include <algorithm>
#include <filesystem>
#include <unistd.h>

// The game starts this program with a socket as standard input, asks it for one shader after the other, and lets it end
// by closing the socket.

namespace
{
ShaderCode Compile(ByteReader question)
{
    std::filesystem::current_path(question.ReadText8());
    std::string file = question.ReadText8();
    std::ranges::replace(file, '\\', '/');
    std::string entry = question.ReadText8();
    return TranslateShader(file, entry, question.Read<ShaderStage>());
}

// One byte that tells whether it worked, and the code or the message.
std::vector<std::byte> Answer(std::span<const std::byte> question)
{
    ByteWriter writer;
    try
    {
        std::vector<std::byte> code = Compile(ByteReader(question)).Write();
        writer.Write(true);
        writer.WriteBytes(code);
    }
    catch (const std::exception& error)
    {
        writer.Write(false);
        writer.WriteBytes(std::as_bytes(std::span(std::string_view(error.what()))));
    }
    return writer.Take();
}
}

int main()
{
    BeginHelper(2ul << 30); // some sources would take all there is
    PrepareTranslator();
    for (bool goOn = SendBlock(STDIN_FILENO, {}); goOn;)
    {
        auto question = ReceiveBlock(STDIN_FILENO);
        goOn = question && SendBlock(STDIN_FILENO, Answer(*question));
    }
    _exit(0);
}
