/*
 * Carries the first values of shader constants past a compiler that drops them. AddFirstValues
 * puts a static twin with a prefixed name beside constants that have a value; once the text is
 * compiled, ReadFirstValues walks the syntax tree for assignments to such twins and files their
 * numbers under the names without the prefix. Both halves depend on the same Prefix.
 */
#include "platform/d3d9/compiler/FirstValues.h"

#include <bit>
#include <glslang/MachineIndependent/localintermediate.h>

namespace
{
constexpr std::string_view Prefix = "D3dFirst_";

bool IsNumberType(std::string_view word)
{
    return word.starts_with("float") || word.starts_with("int") || word.starts_with("bool") ||
           word.starts_with("half") || word.starts_with("vector") || word.starts_with("matrix");
}

// For one declaration, which may have several names; gives the place behind it.
size_t AddValuesOf(const HlslTokens& tokens, size_t at, ChangedText& text)
{
    // "static" and "const" are not passed over, so declarations that begin with them fail the test
    // for a number type and stay as they are.
    while (tokens.IsOneOf(at, {"shared", "uniform", "extern", "volatile", "row_major", "column_major", "unsigned"}))
    {
        ++at;
    }
    size_t name = tokens[at + 1] == "<" ? tokens.Find(at, ">") + 1 : at + 1;
    const std::string type = tokens.Join(at, name);
    while (IsNumberType(tokens[at]) && tokens.IsWord(name))
    {
        size_t stop = tokens.FindInDeclaration(name, ",=;");
        if (tokens[stop] == "=")
        {
            size_t behind = name + 1; // and behind the sizes of an array
            while (tokens[behind] == "[")
            {
                behind = tokens.Skip(behind);
            }
            // "float a = 1, b = 2;" becomes "float a ; static float D3dFirst_a = 1; float b ;
            // static float D3dFirst_b = 2;". A semantic or annotation stays with the constant, as
            // only the name and array sizes are copied.
            text[tokens[stop]] = "; static " + type + std::string(Prefix) + tokens.Join(name, behind) + "=";
            stop = tokens.Find(stop, ",;");
            text[tokens[stop]] = tokens[stop] == "," ? "; " + type : ";";
        }
        if (tokens[stop] != ",")
        {
            return stop + 1;
        }
        name = stop + 1;
    }
    return tokens.FindInDeclaration(at, ";") + 1;
}

class ValueReader final : public glslang::TIntermTraverser
{
public:
    bool visitBinary(glslang::TVisit, glslang::TIntermBinary* node) override
    {
        const glslang::TIntermSymbol* variable = node->getLeft()->getAsSymbolNode();
        const glslang::TIntermConstantUnion* value = node->getRight()->getAsConstantUnion();
        if (variable && value && std::string_view(variable->getName()).starts_with(Prefix))
        {
            Take(value->getConstArray(), Values[variable->getName().c_str() + Prefix.size()]);
        }
        return false;
    }

    ShaderValues Values;

private:
    static void Take(const glslang::TConstUnionArray& numbers, std::vector<uint32_t>& values)
    {
        for (int i = 0; i < numbers.size(); ++i)
        {
            switch (numbers[i].getType())
            {
            case glslang::EbtInt: values.push_back(uint32_t(numbers[i].getIConst())); break;
            case glslang::EbtBool: values.push_back(numbers[i].getBConst()); break;
            // glslang holds floats as doubles, so the number is narrowed first: 1.0 gives the bits
            // 0x3F800000.
            default: values.push_back(std::bit_cast<uint32_t>(float(numbers[i].getDConst())));
            }
        }
    }
};
}

void AddFirstValues(const HlslTokens& tokens, ChangedText& text)
{
    for (size_t at = 0; at < tokens.GetCount();)
    {
        // A "{" before any "=" opens a body, which is skipped whole, so local variables get no
        // twin.
        size_t stop = tokens.FindInDeclaration(at, ";={");
        at = tokens[stop] == "=" ? AddValuesOf(tokens, at, text) : tokens.Skip(stop);
    }
}

ShaderValues ReadFirstValues(const glslang::TIntermediate& program)
{
    ValueReader reader;
    program.getTreeRoot()->traverse(&reader);
    return std::move(reader.Values);
}
