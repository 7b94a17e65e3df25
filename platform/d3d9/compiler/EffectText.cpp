#include "platform/d3d9/compiler/EffectText.h"

#include "platform/d3d9/compiler/HlslTokens.h"

#include <map>

namespace
{
constexpr char ArrayFunction[] = "D3dToArray_";

std::string MakePreamble()
{
    std::string text = "#define unsigned\n#define double float\n";
    // Names of old shaders that mean something in later ones
    for (std::string word : {"point", "line", "triangle", "linear", "precise", "snorm", "unorm"})
    {
        text += "#define " + word + " D3dName_" + word + "\n";
    }
    for (std::string vector : {"float2", "float3", "float4", "int2", "int3", "int4"})
    {
        const std::string array = "D3dArray_" + vector;
        const std::string number = vector.substr(0, vector.size() - 1);
        std::string numbers;
        for (char i = '0'; i < vector.back(); ++i)
        {
            numbers = numbers + "v[" + i + "], ";
        }
        text += "typedef " + number + " " + array + "[" + vector.back() + "];\n" + array + " " + ArrayFunction +
                vector + "(" + vector + " v) { " + array + " a = {" + numbers + "}; return a; }\n";
    }
    // The compiler multiplies where a power is meant.
    return text + "float4 lit(float diffuse, float specular, float power)\n"
                  "{ return float4(1, max(diffuse, 0), diffuse > 0 && specular > 0 ? pow(specular, power) : 0, 1); }\n";
}

// A text whose tokens may be written anew.
class ChangedText
{
public:
    explicit ChangedText(std::string_view text) : Text(text) {}

    // What stands in place of the token, at first the token itself. Behind the last one stands nothing.
    std::string& operator[](std::string_view token)
    {
        return token.empty() ? Nothing : Changes.try_emplace(token.data(), token.size(), token).first->second.second;
    }

    std::string Get() const
    {
        std::string result;
        const char* at = Text.data();
        for (const auto& [place, change] : Changes)
        {
            result.append(at, place).append(change.second);
            at = place + change.first;
        }
        return result.append(at, Text.data() + Text.size());
    }

private:
    std::string_view Text;
    std::map<const char*, std::pair<size_t, std::string>> Changes; // with the length of the token
    std::string Nothing;
};

// The first of the signs from there on in a declaration. Notes for editors stand in it between '<' and '>'.
size_t FindInDeclaration(const HlslTokens& tokens, size_t at, const std::string& signs)
{
    for (at = tokens.Find(at, signs + "<"); tokens[at] == "<"; at = tokens.Find(at, signs + "<"))
    {
        at = tokens.Find(at, ">");
    }
    return at;
}

// Behind what begins at the token and is nothing to a shader, or the token itself.
size_t SkipEffect(const HlslTokens& tokens, size_t at)
{
    if (tokens.IsOneOf(at, {"technique"}))
    {
        size_t block = tokens.IsWord(at + 1) ? at + 2 : at + 1;
        block = tokens[block] == "<" ? tokens.Find(block, ">") + 1 : block;
        return tokens[block] == "{" ? tokens.Skip(block) : at; // a macro may have this name, too
    }
    if (tokens[at] == "=" && tokens.IsOneOf(at + 1, {"sampler_state"}))
    {
        return tokens.Skip(at + 2);
    }
    if (tokens[at] == "=" && tokens[at + 1] == "{" && tokens.IsOneOf(at + 2, {"sampler_state"}))
    {
        return tokens.Skip(at + 1);
    }
    size_t type = at;
    while (tokens.IsOneOf(type, {"shared", "uniform", "extern", "static", "const"}))
    {
        ++type;
    }
    bool isObject = tokens.IsOneOf(type, {"texture", "texture1D", "texture2D", "texture3D", "textureCUBE",
                                          "VertexShader", "PixelShader", "stateblock"});
    return isObject && tokens.IsWord(type + 1) ? FindInDeclaration(tokens, type, ";") + 1 : at;
}

// Gives what is left.
HlslTokens DropEffects(const HlslTokens& tokens, ChangedText& text)
{
    std::vector<std::string_view> left;
    for (size_t i = 0; i < tokens.GetCount();)
    {
        size_t end = std::min(SkipEffect(tokens, i), tokens.GetCount());
        if (end == i)
        {
            left.push_back(tokens[i++]);
        }
        for (; i < end; ++i)
        {
            text[tokens[i]].clear();
        }
    }
    return HlslTokens(std::move(left));
}

// Behind the operand of a cast that ends in front of the token.
size_t SkipOperand(const HlslTokens& tokens, size_t at)
{
    while (tokens.IsOneOf(at, {"+", "-", "!", "~"}))
    {
        ++at;
    }
    if (tokens[at] == "(" && (tokens.IsWord(tokens.Skip(at)) || tokens[tokens.Skip(at)] == "("))
    {
        at = tokens.Skip(at); // another cast
    }
    for (at = tokens.Skip(at); tokens.IsOneOf(at, {".", "["}) || (tokens[at] == "(" && tokens.IsWord(at - 1));)
    {
        at = tokens[at] == "." ? at + 2 : tokens.Skip(at);
    }
    return at;
}

std::string Join(const HlslTokens& tokens, size_t from, size_t to)
{
    std::string text;
    for (; from < to; ++from)
    {
        text.append(tokens[from]).append(" ");
    }
    return text;
}

// (float[4])vector
void ChangeCasts(const HlslTokens& tokens, ChangedText& text)
{
    for (size_t i = 0; i < tokens.GetCount(); ++i)
    {
        if (tokens[i] == "(" && tokens.IsOneOf(i + 1, {"float", "int"}) && tokens[i + 2] == "[" &&
            tokens.IsOneOf(i + 3, {"2", "3", "4"}) && tokens[i + 4] == "]" && tokens[i + 5] == ")")
        {
            text[tokens[i]] = ArrayFunction + std::string(tokens[i + 1]) + std::string(tokens[i + 3]) + "(";
            for (size_t j = i + 1; j < i + 6; ++j)
            {
                text[tokens[j]].clear();
            }
            text[tokens[std::min(SkipOperand(tokens, i + 6), tokens.GetCount()) - 1]] += ")";
        }
    }
}

// Whether the word chooses several numbers of a matrix, as "_m30_m31_m32" or "_41_42_43".
bool IsChoice(std::string_view word)
{
    const bool fromZero = word.starts_with("_m");
    const size_t size = fromZero ? 4 : 3;
    const bool isSeveral = word.size() > size;
    for (; word.size() >= size && word.front() == '_'; word.remove_prefix(size))
    {
        if (word.substr(size - 2, 2).find_first_not_of(fromZero ? "0123" : "1234") != word.npos)
        {
            return false;
        }
    }
    return isSeveral && word.empty();
}

// matrix._m30_m31_m32, where it is read: the compiler would give anything but these numbers.
void ChangeChoices(const HlslTokens& tokens, ChangedText& text)
{
    for (size_t i = 0; i < tokens.GetCount(); ++i)
    {
        if (!tokens.IsWord(i) || tokens[i - 1] == ".")
        {
            continue;
        }
        size_t end = i + 1;
        while (tokens[end] == "[" || (tokens[end] == "." && !IsChoice(tokens[end + 1])))
        {
            end = tokens[end] == "[" ? tokens.Skip(end) : end + 2;
        }
        bool isWritten = tokens[end + 2] == "=" && tokens[end + 3] != "=";
        if (tokens[end] != "." || isWritten)
        {
            continue;
        }
        const std::string matrix = Join(tokens, i, end);
        std::string numbers(tokens[end + 1]);
        int count = 1;
        for (size_t next = numbers.find('_', 1); next != numbers.npos; next = numbers.find('_', next + 1), ++count)
        {
            numbers.insert(next, ", " + matrix + ".");
            next += matrix.size() + 3;
        }
        text[tokens[i]].insert(0, "float" + std::to_string(count) + "(");
        text[tokens[end + 1]] = numbers + ")";
    }
}

void ChangeWords(const HlslTokens& tokens, ChangedText& text)
{
    ChangeCasts(tokens, text);
    ChangeChoices(tokens, text);
}

// For one declaration; gives the place behind it.
size_t AddFirstValuesOf(const HlslTokens& tokens, size_t at, ChangedText& text)
{
    while (tokens.IsOneOf(at, {"shared", "uniform", "extern", "volatile", "row_major", "column_major", "unsigned"}))
    {
        ++at;
    }
    size_t name = tokens[at + 1] == "<" ? tokens.Find(at, ">") + 1 : at + 1;
    const std::string type = Join(tokens, at, name);
    const bool isConstant = !tokens.IsOneOf(at, {"static", "const", "string"}) && tokens.IsWord(name);
    for (;;)
    {
        size_t stop = FindInDeclaration(tokens, name, ",=;");
        if (tokens[stop] == "=" && isConstant)
        {
            size_t sizes = name + 1;
            size_t behind = sizes;
            while (tokens[behind] == "[")
            {
                behind = tokens.Skip(behind);
            }
            text[tokens[stop]] = "; static " + type + std::string(FirstValuePrefix) + std::string(tokens[name]) +
                                 Join(tokens, sizes, behind) + "=";
            stop = tokens.Find(stop, ",;");
            text[tokens[stop]] = tokens[stop] == "," ? "; " + type : ";";
        }
        if (stop >= tokens.GetCount() || tokens[stop] == ";")
        {
            return stop + 1;
        }
        name = stop + 1;
    }
}

void AddFirstValues(const HlslTokens& tokens, ChangedText& text)
{
    for (size_t at = 0; at < tokens.GetCount();)
    {
        size_t stop = FindInDeclaration(tokens, at, ";={");
        at = tokens[stop] == "=" ? AddFirstValuesOf(tokens, at, text) : tokens.Skip(stop);
    }
}
}

const std::string EffectPreamble = MakePreamble();

std::string TranslateEffects(std::string_view text)
{
    HlslSource source = HlslSource::Read(text);
    ChangedText changed(text);
    for (const HlslTokens& macro : source.Macros)
    {
        ChangeWords(DropEffects(macro, changed), changed);
    }
    HlslTokens code = DropEffects(source.Code, changed);
    ChangeWords(code, changed);
    AddFirstValues(code, changed);
    return changed.Get();
}

std::optional<std::string> ChooseFunction(std::string_view text, std::string_view name, size_t number)
{
    HlslTokens code = HlslSource::Read(text).Code;
    ChangedText changed(text);
    size_t found = 0;
    for (size_t i = 0; i < code.GetCount(); i = code.Skip(i))
    {
        if (code[i] == name && code[i + 1] == "(" && code[code.Find(i, ";{")] == "{" && found++ != number)
        {
            changed[code[i]] = "Other" + std::string(name);
        }
    }
    return number == 0 || number < found ? std::optional(changed.Get()) : std::nullopt;
}
