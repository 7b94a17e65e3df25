/*
 * Builds an ELF core file in memory. CoreFile collects notes and pieces of memory, and Build lays
 * them out behind the headers. MakeDump adds the registers and the filtered stack of each thread,
 * then the auxiliary vector, which leads through the program headers and the dynamic section to
 * the linker's list of libraries. What is read on that path goes into the dump too, so a debugger
 * can follow the same pointers.
 */
#include "platform/crash/writer/Dump.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <fstream>
#include <link.h>
#include <map>
#include <sys/procfs.h>

namespace
{
constexpr uint64_t LargestStack = 256 * 1024;
constexpr uint64_t RedZone = 128; // a function may use it below its stack pointer
// Ends the walk if a damaged list runs in a circle.
constexpr size_t MostLibraries = 1000;

// The view points into value, so it must be used before value goes away.
template <typename Value>
std::string_view BytesOf(const Value& value)
{
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

class CoreFile
{
public:
    void AddNote(uint32_t type, std::string_view content)
    {
        constexpr std::string_view owner("CORE\0\0\0", 8); // filled up to whole words
        // The name counts five bytes, CORE and its zero, though eight are written: readers round
        // up to four themselves.
        Notes.append(BytesOf(Elf64_Nhdr{5, uint32_t(content.size()), type})).append(owner).append(content);
        // Five bytes of content make 12 + 8 + 5 = 25, filled up with zeros to 28.
        Notes.resize((Notes.size() + 3) / 4 * 4);
    }

    // Bytes that continue the last piece join it, so a table read entry by entry becomes one
    // segment.
    void AddMemory(uint64_t address, std::string_view bytes)
    {
        if (Memory.empty() || Memory.back().Address + Memory.back().Bytes.size() != address)
        {
            Memory.push_back({address, {}});
        }
        Memory.back().Bytes += bytes;
    }

    std::string Build() const
    {
        std::vector<Elf64_Phdr> segments = Segments();
        Elf64_Ehdr header{};
        memcpy(header.e_ident, ELFMAG, SELFMAG);
        header.e_ident[EI_CLASS] = ELFCLASS64;
        header.e_ident[EI_DATA] = ELFDATA2LSB;
        header.e_ident[EI_VERSION] = EV_CURRENT;
        header.e_type = ET_CORE;
        header.e_machine = EM_X86_64;
        header.e_version = EV_CURRENT;
        header.e_phoff = header.e_ehsize = sizeof header;
        header.e_phentsize = sizeof(Elf64_Phdr);
        header.e_phnum = uint16_t(segments.size());

        std::string file(BytesOf(header));
        for (const Elf64_Phdr& segment : segments)
        {
            file += BytesOf(segment);
        }
        file += Notes;
        for (const Piece& piece : Memory)
        {
            file += piece.Bytes;
        }
        return file;
    }

private:
    struct Piece
    {
        uint64_t Address;
        std::string Bytes;
    };

    // In the order of the file.
    std::vector<Elf64_Phdr> Segments() const
    {
        // The 1 is for the segment of the notes. With two pieces of memory the notes begin at 64 +
        // 3 * 56 = 232.
        uint64_t offset = sizeof(Elf64_Ehdr) + (1 + Memory.size()) * sizeof(Elf64_Phdr);
        std::vector<Elf64_Phdr> segments = {{PT_NOTE, 0, offset, 0, 0, Notes.size(), 0, 4}};
        offset += Notes.size();
        for (const auto& [address, bytes] : Memory)
        {
            // Alignment 1, since the pieces follow each other in the file without regard to pages.
            segments.push_back({PT_LOAD, PF_R | PF_W, offset, address, 0, bytes.size(), bytes.size(), 1});
            offset += bytes.size();
        }
        return segments;
    }

    std::string Notes;
    std::vector<Piece> Memory;
};

void AddThread(CoreFile& core, const CrashedProcess::Thread& thread, int signal)
{
    elf_prstatus status{};
    status.pr_info.si_signo = status.pr_cursig = short(signal);
    status.pr_pid = thread.Id;
    static_assert(sizeof status.pr_reg == sizeof thread.Registers);
    memcpy(&status.pr_reg, &thread.Registers, sizeof status.pr_reg);
    core.AddNote(NT_PRSTATUS, BytesOf(status));
}

// Return addresses and pointers into the stack itself, without anything else that lies there.
void AddStack(CoreFile& core, const CrashedProcess& process, uint64_t stackPointer)
{
    uint64_t begin = (stackPointer - RedZone) & ~7;
    // The first mapping that ends above begin; the search needs Mappings in order.
    auto stack = std::ranges::upper_bound(process.Mappings, begin, {}, &CrashedProcess::Mapping::End);
    if (stack == process.Mappings.end())
    {
        return;
    }
    begin = std::max(begin, stack->Begin); // the pointer of a stack that is used up lies below it
    std::vector<uint64_t> words(std::min(stack->End - begin, LargestStack) / 8);
    words.resize(CrashedProcess::Read(begin, std::as_writable_bytes(std::span(words))) / 8);
    for (uint64_t& word : words)
    {
        const CrashedProcess::Mapping* target = process.FindMapping(word);
        // Other words become zero in place, so that those kept stay at their own addresses.
        word = target && (target == &*stack || target->IsCode) ? word : 0;
    }
    core.AddMemory(begin, {reinterpret_cast<const char*>(words.data()), words.size() * 8});
}

// What cannot be read comes back as zeros, which end the loops in AddLibraries: DT_NULL and a null
// l_next are both zero.
template <typename Value>
Value Keep(CoreFile& core, uint64_t address)
{
    Value value = CrashedProcess::Read<Value>(address);
    core.AddMemory(address, BytesOf(value));
    return value;
}

uint64_t FindDynamicSection(CoreFile& core, const std::string& auxiliary)
{
    std::map<uint64_t, uint64_t> values;
    for (size_t at = 0; at + sizeof(Elf64_auxv_t) <= auxiliary.size(); at += sizeof(Elf64_auxv_t))
    {
        Elf64_auxv_t entry;
        memcpy(&entry, &auxiliary[at], sizeof entry);
        values[entry.a_type] = entry.a_un.a_val;
    }
    uint64_t loadedAt = 0;
    uint64_t section = 0;
    for (uint64_t i = 0; i < values[AT_PHNUM]; ++i)
    {
        auto header = Keep<Elf64_Phdr>(core, values[AT_PHDR] + i * sizeof(Elf64_Phdr));
        if (header.p_type == PT_PHDR)
        {
            // The difference between where the headers lie and where they were linked, such as
            // 0x555555554040 - 0x40 = 0x555555554000. It must be known before PT_DYNAMIC comes.
            // Without PT_PHDR it stays 0, which fits a program linked to fixed addresses.
            loadedAt = values[AT_PHDR] - header.p_vaddr;
        }
        else if (header.p_type == PT_DYNAMIC)
        {
            section = loadedAt + header.p_vaddr;
        }
    }
    return section;
}

// The list of the dynamic linker, from which a debugger learns where each library lies.
void AddLibraries(CoreFile& core, uint64_t dynamicSection)
{
    uint64_t list = 0;
    // The first value of entry merely lets the loop begin. An entry is kept before its tag is
    // tested, so the closing DT_NULL is in the dump too.
    for (Elf64_Dyn entry{DT_DEBUG, {}}; dynamicSection && entry.d_tag != DT_NULL; dynamicSection += sizeof entry)
    {
        entry = Keep<Elf64_Dyn>(core, dynamicSection);
        list = entry.d_tag == DT_DEBUG ? entry.d_un.d_ptr : list;
    }
    auto at = uint64_t(list ? Keep<r_debug>(core, list).r_map : nullptr);
    for (size_t i = 0; at && i < MostLibraries; ++i)
    {
        auto library = Keep<link_map>(core, at);
        std::array<char, 4096> name{};
        // The last byte stays zero, so strlen finds an end even for a name that is cut off.
        CrashedProcess::Read(uint64_t(library.l_name), std::as_writable_bytes(std::span(name).first(name.size() - 1)));
        core.AddMemory(uint64_t(library.l_name), {name.data(), strlen(name.data()) + 1});
        at = uint64_t(library.l_next);
    }
}
}

std::string MakeDump(const CrashedProcess& process)
{
    CoreFile core;
    for (const CrashedProcess::Thread& thread : process.Threads)
    {
        AddThread(core, thread, thread.Id == process.Record.Thread ? process.Record.Signal.si_signo : 0);
        AddStack(core, process, thread.Registers.rsp);
    }
    std::ifstream file(process.ProcFile("auxv"), std::ios::binary);
    std::string auxiliary(std::istreambuf_iterator<char>(file), {});
    core.AddNote(NT_AUXV, auxiliary);
    AddLibraries(core, FindDynamicSection(core, auxiliary));
    return core.Build();
}
