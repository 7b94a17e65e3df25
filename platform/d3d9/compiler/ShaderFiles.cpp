/*
 * Reads a shader file and, when the preprocessor meets an #include, the file behind it. Both ways
 * go through Read, which takes the size from one budget, so a ShaderFiles object serves one shader
 * with all its includes. What Read returns has passed through Tidy, which edits the text but keeps
 * the line numbers right.
 */
#include "platform/d3d9/compiler/ShaderFiles.h"

#include "platform/d3d9/compiler/ChangedText.h"
#include "platform/d3d9/compiler/HlslTokens.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace
{
// A lone double quote is both the first and the last sign, hence the test of the size.
bool IsOpenQuote(std::string_view token)
{
    return token == "'" || (token.front() == '"' && (token.size() == 1 || token.back() != '"'));
}

// The preprocessor takes offence at more than that of Direct3D: at quotes that stay open, even in a part that does not
// count, at words behind #else and #endif, and at macros that change.
std::string Tidy(std::string_view text)
{
    const HlslSource source = HlslSource::Read(text);
    ChangedText changed(text);
    for (size_t i = 0; i < source.Code.GetCount(); ++i)
    {
        if (IsOpenQuote(source.Code[i]))
        {
            changed[source.Code[i]].clear();
        }
    }
    const char* at = text.data();
    size_t line = 1;
    for (const std::vector<std::string_view>& directive : source.Directives)
    {
        // Counts only the line breaks since the last directive, so the text is walked through
        // once.
        line += size_t(std::count(std::exchange(at, directive[0].data()), directive[0].data(), '\n'));
        const std::string_view name = directive.size() > 1 ? directive[1] : "";
        if (name == "define" && directive.size() > 2)
        {
            changed[directive[0]] = "#undef " + std::string(directive[2]) + "\n#line " + std::to_string(line) + "\n#";
        }
        for (size_t i = 2; i < directive.size(); ++i)
        {
            if (name == "else" || name == "endif" || IsOpenQuote(directive[i]))
            {
                changed[directive[i]].clear();
            }
        }
    }
    return changed.Get();
}
}

std::string ShaderFiles::Read(const std::string& file)
{
    constexpr size_t leastCost = 100; // or tiny files could be read for ever
    std::optional<std::string> text = Files::ReadText(file);
    if (!text)
    {
        throw std::runtime_error("there is no such file");
    }
    // With 100 bytes as the least, the budget of 1048576 ends after 10485 files, even empty ones.
    size_t cost = std::max(text->size(), leastCost);
    if (cost > Left)
    {
        throw std::runtime_error("it is too long for a shader");
    }
    Left -= cost;
    return Tidy(ContentToUtf8(std::move(*text)));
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
    // Bound before release() gives the text away, as the order of the arguments is open. The
    // string then belongs to the result until releaseInclude deletes it.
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
