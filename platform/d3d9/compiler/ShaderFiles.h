#pragma once

#include <glslang/Public/ShaderLang.h>
#include <string>

// The text of a shader file and of what it includes, as the compiler reads them. An included name counts from the
// folder of the file that has it, and leads to nothing outside the game folder.
class ShaderFiles final : public glslang::TShader::Includer
{
public:
    // Throws when there is no such file, or when it is larger than any shader.
    std::string Read(const std::string& file);

    // Asked for both kinds of names, in quotes and in angle brackets.
    IncludeResult* includeSystem(const char* name, const char* includer, size_t depth) override;
    void releaseInclude(IncludeResult* result) override;

private:
    size_t Left = 1 << 20; // bytes that may still be read
};
