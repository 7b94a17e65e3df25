/*
 * Rewrites the text of an effect file so that a shader compiler can read it. The text is split
 * into tokens that point into it, and ChangedText notes by these places what shall stand instead;
 * blanks, comments and directives stay, and with them the line breaks. TranslateEffects first
 * drops the effect parts, then lets each further step search the remaining tokens. These steps see
 * the original words, not what an earlier step wrote. ChooseFunction works alone and singles out
 * one of several functions with one name.
 */
#include "platform/d3d9/compiler/EffectText.h"

#include "Lib_Base/Inc/Strings.h"
#include "platform/d3d9/compiler/ChangedText.h"
#include "platform/d3d9/compiler/FirstValues.h"
#include "platform/d3d9/compiler/HlslTokens.h"

namespace
{
constexpr char ArrayFunction[] = "D3dToArray_";

// ChangeCasts writes calls to the D3dToArray_ functions that are made here, so both must build the
// same names.
std::string MakePreamble()
{
    std::string text = "#define unsigned\n#define double float\n#define half float\n";
    // Names of old shaders that mean something in later ones
    for (std::string word : {"point", "line", "triangle", "linear", "precise", "snorm", "unorm"})
    {
        text += "#define " + word + " D3dName_" + word + "\n";
    }
    // For "float2" this writes "typedef float D3dArray_float2[2];" and a function
    // D3dToArray_float2 that returns an array of v[0] and v[1]. The typedef is needed because a
    // function cannot name a bare array as its result.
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

// Behind what begins at the token and is nothing to a shader, or the token itself.
size_t SkipEffect(const HlslTokens& tokens, size_t at)
{
    if (tokens.IsOneOf(at, {"technique"}))
    {
        size_t block = tokens.IsWord(at + 1) ? at + 2 : at + 1;
        block = tokens[block] == "<" ? tokens.Find(block, ">") + 1 : block;
        return tokens[block] == "{" ? tokens.Skip(block) : at; // a variable may have this name, too
    }
    if (tokens[at] == "=" && tokens.IsOneOf(at + 1, {"sampler_state"}))
    {
        // Ends behind the block, so "sampler s = sampler_state {...};" keeps its semicolon and
        // becomes "sampler s ;".
        return tokens.Skip(at + 2);
    }
    if (tokens[at] == "=" && tokens[at + 1] == "{" && tokens.IsOneOf(at + 2, {"sampler_state"}))
    {
        return tokens.Skip(at + 1);
    }
    // Qualifiers are passed over only to look at the type; when no object follows, the result is
    // still the first token and they stay.
    size_t type = at;
    while (tokens.IsOneOf(type, {"shared", "uniform", "extern", "static", "const"}))
    {
        ++type;
    }
    bool isObject = tokens.IsOneOf(type, {"texture", "texture1D", "texture2D", "texture3D", "textureCUBE",
                                          "VertexShader", "PixelShader", "stateblock"});
    return isObject && tokens.IsWord(type + 1) ? tokens.FindInDeclaration(type, ";") + 1 : at;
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
    // Takes the operand and what hangs on it: in "mul(v, m).xyz * 2" it goes over the call and
    // ".xyz" and stops at the "*". A round bracket counts as a call only behind a word.
    for (at = tokens.Skip(at); tokens.IsOneOf(at, {".", "["}) || (tokens[at] == "(" && tokens.IsWord(at - 1));)
    {
        at = tokens[at] == "." ? at + 2 : tokens.Skip(at);
    }
    return at;
}

// (float[4])vector
void ChangeCasts(const HlslTokens& tokens, ChangedText& text)
{
    for (size_t i = 0; i < tokens.GetCount(); ++i)
    {
        if (tokens[i] == "(" && tokens.IsOneOf(i + 1, {"float", "int"}) && tokens[i + 2] == "[" &&
            tokens.IsOneOf(i + 3, {"2", "3", "4"}) && tokens[i + 4] == "]" && tokens[i + 5] == ")")
        {
            // "(float[4])v" becomes "D3dToArray_float4(v)": the opening bracket turns into the
            // call, the other five tokens go, and the last token of the operand gets the closing
            // bracket.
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
    // A single number as "_m30" needs no change. The pieces are cut off one by one, so "_m30_m3"
    // fails because something is left over.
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
        // Goes along the path to the matrix, as "Lights[i].World", and halts at the point before a
        // choice.
        size_t end = i + 1;
        while (tokens[end] == "[" || (tokens[end] == "." && !IsChoice(tokens[end + 1])))
        {
            end = tokens[end] == "[" ? tokens.Skip(end) : end + 2;
        }
        // Signs are single tokens, so "==" is two of them and must not pass for an assignment.
        bool isWritten = tokens[end + 2] == "=" && tokens[end + 3] != "=";
        if (tokens[end] != "." || isWritten)
        {
            continue;
        }
        const std::string matrix = tokens.Join(i, end);
        std::string numbers(tokens[end + 1]);
        int count = 1;
        // "World._m30_m31" becomes "float2(World._m30, World ._m31)". The search leaps over each
        // inserted piece, since an underscore in the matrix's name would otherwise count as a
        // further number.
        for (size_t next = numbers.find('_', 1); next != numbers.npos; next = numbers.find('_', next + 1), ++count)
        {
            numbers.insert(next, ", " + matrix + ".");
            next += matrix.size() + 3;
        }
        text[tokens[i]].insert(0, "float" + std::to_string(count) + "(");
        text[tokens[end + 1]] = numbers + ")";
    }
}

// How many numbers a type holds, as "float3" or "int4x4"; 0 for other words.
size_t CountNumbers(std::string_view type)
{
    for (std::string_view number : {"float", "half", "int"})
    {
        if (type.starts_with(number) && type.size() > number.size())
        {
            type.remove_prefix(number.size());
            // A missing second size counts as 1: "float3" holds 3 numbers, "float4x4" 4 * 4 = 16.
            auto size = [type](size_t at) { return at < type.size() ? size_t(type[at] - '0') : 1; };
            return (type.size() == 1 || (type.size() == 3 && type[1] == 'x')) ? size(0) * size(2) : 0;
        }
    }
    return 0;
}

// float2 places[2] = { 1, 2, 3, 4 }: the compiler wants each element in brackets of its own.
void GroupNumbers(const HlslTokens& tokens, ChangedText& text)
{
    for (size_t i = 0; i < tokens.GetCount(); ++i)
    {
        const size_t size = CountNumbers(tokens[i]);
        const size_t list = tokens.Skip(i + 2) + 1;
        if (size < 2 || tokens[i + 2] != "[" || tokens[list - 1] != "=" || tokens[list] != "{")
        {
            continue;
        }
        const size_t end = tokens.Skip(list) - 1;
        std::vector<size_t> commas;
        for (size_t at = tokens.Find(list + 1, ","); at + 1 < end; at = tokens.Find(at + 1, ","))
        {
            commas.push_back(at);
        }
        // Where the length of the array is left out or worked out, only its start tells the list from one of vectors.
        const size_t count = commas.size() + 1, length = tokens[i + 4] == "]" ? size_t(ToInt(tokens[i + 3])) : 0;
        const bool startsWithVector = tokens.IsWord(list + 1) || tokens[list + 1] == "{";
        // "float2 places[2] = {1, 2, 3, 4}" has 4 = 2 * 2 numbers and becomes "{{1, 2}, {3, 4}}";
        // "{float2(1, 2), float2(3, 4)}" has only 2 entries and stays.
        if (length > 0 ? count != length * size : startsWithVector || count % size != 0)
        {
            continue;
        }
        text[tokens[list]] += "{";
        text[tokens[end]] += "}";
        for (size_t comma = size; comma <= commas.size(); comma += size)
        {
            text[tokens[commas[comma - 1]]] = "}, {";
        }
    }
}
}

const std::string EffectPreamble = MakePreamble();

std::string TranslateEffects(std::string_view text)
{
    ChangedText changed(text);
    // Must come first: a later step that assigned to a token of a dropped part would bring it
    // back.
    HlslTokens code = DropEffects(HlslSource::Read(text).Code, changed);
    ChangeCasts(code, changed);
    ChangeChoices(code, changed);
    GroupNumbers(code, changed);
    AddFirstValues(code, changed);
    return changed.Get();
}

std::optional<std::string> ChooseFunction(std::string_view text, std::string_view name, size_t number)
{
    HlslTokens code = HlslSource::Read(text).Code;
    ChangedText changed(text);
    size_t found = 0;
    // Skip leaps over bracketed parts, so calls within bodies are not met.
    for (size_t i = 0; i < code.GetCount(); i = code.Skip(i))
    {
        // A ";" before any "{" marks a mere prototype, which is not counted and keeps its name.
        // The counter moves only for functions with a body.
        if (code[i] == name && code[i + 1] == "(" && code[code.Find(i, ";{")] == "{" && found++ != number)
        {
            changed[code[i]] = "Other" + std::string(name);
        }
    }
    return number == 0 || number < found ? std::optional(changed.Get()) : std::nullopt;
}
