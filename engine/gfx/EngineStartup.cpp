/*
 * Starts the shader compiler and prints three lines about the processor: its vendor, its name and
 * the feature set found. The helpers put every question through Ask, whose zeros for an unknown
 * one end as empty text or as CRT_CPU_NULL. They keep no state between them.
 */
#include "engine/gfx/EngineStartup.h"

#include "Lib_Base/Inc/Output.h"
#include "platform/d3d9/D3dx9.h"

#include <cstdint>
#include <initializer_list>
#include <string>

#ifdef __x86_64__
#include <cpuid.h>
#endif

namespace QZ3D
{
namespace
{
struct Registers
{
    uint32_t Eax = 0, Ebx = 0, Ecx = 0, Edx = 0;
};

// All 0 for a question that the processor does not know.
Registers Ask([[maybe_unused]] uint32_t leaf)
{
    Registers answer;
#ifdef __x86_64__
    __get_cpuid(leaf, &answer.Eax, &answer.Ebx, &answer.Ecx, &answer.Edx);
#endif
    return answer;
}

std::string Text(std::initializer_list<uint32_t> registers)
{
    // The registers are read as raw bytes, lowest first, so 0x64636261 gives "abcd". Going through
    // c_str then cuts the text at its first zero byte.
    std::string text(reinterpret_cast<const char*>(registers.begin()), registers.size() * sizeof(uint32_t));
    return text.c_str();
}

std::string Vendor()
{
    Registers vendor = Ask(0);
    // The processor spreads the vendor text over Ebx, Edx and Ecx in this order, not by letter.
    return Text({vendor.Ebx, vendor.Edx, vendor.Ecx});
}

std::string Name()
{
    std::string name;
    for (uint32_t leaf : {0x80000002, 0x80000003, 0x80000004})
    {
        Registers part = Ask(leaf);
        name += Text({part.Eax, part.Ebx, part.Ecx, part.Edx});
    }
    return name;
}

const char* Feature()
{
    constexpr uint32_t has3DNow = 1u << 31, hasSse2 = 1u << 26;
    // Asked first, so a processor that has both features counts as CRT_CPU_3DNOW.
    if (Ask(0x80000001).Edx & has3DNow)
    {
        return "CRT_CPU_3DNOW";
    }
    return Ask(1).Edx & hasSse2 ? "CRT_CPU_SSE2" : "CRT_CPU_NULL";
}
}

void EngineStartup()
{
    D3DXStartShaderCompiler();
    PrintLine("Your CPU vname %s", Vendor().c_str());
    PrintLine("Your CPU mname %s", Name().c_str());
    PrintLine("%s", Feature());
}
}
