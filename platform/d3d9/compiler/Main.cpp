#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "platform/d3d9/BlockSocket.h"
#include "platform/d3d9/compiler/ShaderTranslator.h"
#include "platform/Files.h"

#include <algorithm>
#include <filesystem>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <thread>
#include <unistd.h>

// The game starts this program with a socket as standard input, asks it for one shader after the other, and lets it end
// by closing the socket.

namespace
{
// A crash here is an answer to the game, and no case for a report. Some sources would take all the memory there is.
void LimitHarm()
{
    prctl(PR_SET_DUMPABLE, 0);
#ifndef __SANITIZE_ADDRESS__
    constexpr rlim_t most = 2ul << 30;
    constexpr rlimit memory = {most, most};
    setrlimit(RLIMIT_DATA, &memory);
#endif
}

// However the game ends, and whatever the compiler does at that time.
void EndWithGame()
{
    pollfd game = {STDIN_FILENO, POLLRDHUP, 0};
    while (poll(&game, 1, -1) <= 0)
    {
    }
    _exit(0);
}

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
    LimitHarm();
    std::thread(EndWithGame).detach();
    PrepareTranslator();
    for (bool goOn = SendBlock(STDIN_FILENO, {}); goOn;)
    {
        auto question = ReceiveBlock(STDIN_FILENO);
        goOn = question && SendBlock(STDIN_FILENO, Answer(*question));
    }
    _exit(0);
}
