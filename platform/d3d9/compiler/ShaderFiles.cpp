#include "platform/d3d9/compiler/ShaderFiles.h"

#include "platform/d3d9/compiler/EffectText.h"
#include "platform/Files.h"

#include <algorithm>
#include <stdexcept>

std::string ShaderFiles::Read(const std::string& file)
{
    constexpr size_t leastCost = 100; // or tiny files could be read for ever
    std::optional<std::string> text = Files::ReadText(file);
    if (!text)
    {
        throw std::runtime_error("there is no such file");
    }
    size_t cost = std::max(text->size(), leastCost);
    if (cost > Left)
    {
        throw std::runtime_error("it is too long for a shader");
    }
    Left -= cost;
    return TranslateEffects(*text);
}

// A failure has no name, and its reason in place of the text.
ShaderFiles::IncludeResult* ShaderFiles::includeSystem(const char* name, const char* includer, size_t depth)
{
    constexpr size_t deepest = 30;
    std::string file = name;
    std::ranges::replace(file, '\\', '/');
    file = (std::filesystem::path(includer).parent_path() / file).lexically_normal();
    auto text = std::make_unique<std::string>("files include each other without end");
    try
    {
        *text = depth > deepest ? *text : Read(file);
        file = depth > deepest ? "" : file;
    }
    catch (const std::exception& error)
    {
        *text = error.what();
        file.clear();
    }
    const std::string& content = *text;
    return new IncludeResult(file, content.data(), content.size(), text.release());
}

void ShaderFiles::releaseInclude(IncludeResult* result)
{
    if (result)
    {
        delete static_cast<std::string*>(result->userData);
        delete result;
    }
}
