#pragma once

#include "platform/HelperProcess.h"

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

// The program that compiles shaders, since a broken one may crash the compiler or keep it busy for ever. It serves one
// after the other, and a new process takes its place when it has ended. Logic thread only.
class CompilerProcess
{
public:
    // Starts it, if need be, and does not wait until it is ready.
    void Start() { Compiler.Start(); }
    // Waits until it is ready. False when it cannot start.
    bool IsReady();
    // Nothing when it crashed over the question or does not answer within ten seconds.
    std::optional<std::vector<std::byte>> Ask(std::span<const std::byte> question);

private:
    void End();

    HelperProcess Compiler{"shader-compiler", 10};
    bool Ready = false;
};
