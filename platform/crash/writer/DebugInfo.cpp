/*
 * Turns addresses of a crashed process into binaries, functions and source lines, and walks the
 * stack of the crashed thread with the unwinder of libdwfl. The constructor reports the binaries
 * and attaches the callbacks below, which supply one thread, its memory and its registers from
 * CrashedProcess. WalkStack starts the unwinder, whose frames come back through VisitFrame to the
 * visitor. The session keeps a pointer to the CrashedProcess, which must outlive it.
 */
#include "platform/crash/writer/DebugInfo.h"

#include <cxxabi.h>
#include <filesystem>
#include <memory>

namespace
{
constexpr unsigned StackPointer = 7; // its number in debug information

constexpr Dwfl_Callbacks Files = {dwfl_linux_proc_find_elf, dwfl_standard_find_debuginfo, nullptr, nullptr};

// libdwfl passes null at first and then the value left in thread, so the second call returns 0 and
// ends the list. That value is also what SetRegisters gets as its process.
pid_t NextThread(Dwfl*, void* process, void** thread)
{
    bool isFirst = !*thread;
    *thread = process;
    return isFirst ? static_cast<const CrashedProcess*>(process)->Record.Thread : 0;
}

bool ReadMemory(Dwfl*, Dwarf_Addr address, Dwarf_Word* result, void*)
{
    // A word read in part counts as a failure, so the unwinder does not go on with half an
    // address.
    return CrashedProcess::Read(address, std::as_writable_bytes(std::span(result, 1))) == sizeof *result;
}

// Whether the process has called an address without code. Then the caller's address lies on the stack.
bool HasLeftCode(const CrashedProcess& process)
{
    const auto* target = process.FindMapping(process.Threads[0].Registers.rip);
    return !target || !target->IsCode;
}

bool SetRegisters(Dwfl_Thread* thread, void* process)
{
    const auto& crashed = *static_cast<const CrashedProcess*>(process);
    user_regs_struct at = crashed.Threads[0].Registers;
    if (HasLeftCode(crashed))
    {
        // A call pushes the return address, so taking it off gives the state just after a return:
        // with rsp 0x7000, rip becomes the word at 0x7000 and rsp becomes 0x7008.
        at.rip = CrashedProcess::Read<uint64_t>(at.rsp);
        at.rsp += 8;
    }
    // In the order of debug information.
    const Dwarf_Word registers[] = {at.rax, at.rdx, at.rcx, at.rbx, at.rsi, at.rdi, at.rbp, at.rsp, at.r8,
                                    at.r9,  at.r10, at.r11, at.r12, at.r13, at.r14, at.r15, at.rip};
    return dwfl_thread_state_registers(thread, 0, std::size(registers), registers);
}

constexpr Dwfl_Thread_Callbacks Threads = {NextThread, nullptr, ReadMemory, SetRegisters, nullptr, nullptr};

int VisitFrame(Dwfl_Frame* state, void* visit)
{
    DebugInfo::Frame frame{};
    dwfl_frame_pc(state, &frame.Address, nullptr);
    dwfl_frame_reg(state, StackPointer, &frame.StackPointer);
    bool goOn = (*static_cast<const std::function<bool(const DebugInfo::Frame&)>*>(visit))(frame);
    return goOn ? DWARF_CB_OK : DWARF_CB_ABORT;
}

std::string Demangle(const char* name)
{
    // Null for a name that is not mangled, such as that of a C function; the name is then returned
    // as it is.
    std::unique_ptr<char, decltype(&free)> readable(abi::__cxa_demangle(name, nullptr, nullptr, nullptr), free);
    return readable ? readable.get() : name;
}
}

DebugInfo::DebugInfo(const CrashedProcess& process) : Process(process), Session(dwfl_begin(&Files))
{
    dwfl_linux_proc_report(Session, process.Record.Process);
    dwfl_report_end(Session, nullptr, nullptr);
    // Without an ELF file given, libdwfl takes the architecture from the reported modules, so this
    // comes after the report.
    dwfl_attach_state(Session, nullptr, process.Record.Process, &Threads, const_cast<CrashedProcess*>(&process));
}

DebugInfo::Place DebugInfo::FindPlace(uint64_t address) const
{
    Dwfl_Module* module = dwfl_addrmodule(Session, address);
    if (!module)
    {
        return {};
    }
    Place place{dwfl_module_info(module, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr), 0, 0};
    Dwarf_Addr bias;
    // On success this turns address from one in the process into an offset within the section.
    if (Elf_Scn* section = dwfl_module_address_section(module, &address, &bias))
    {
        place.Section = uint32_t(elf_ndxscn(section));
        place.Offset = uint32_t(address);
    }
    return place;
}

void DebugInfo::WalkStack(const std::function<bool(const Frame&)>& visit) const
{
    const user_regs_struct& crash = Process.Threads[0].Registers;
    // When code has been left, SetRegisters starts the unwinder at the caller, so the frame of the
    // crash itself is visited here first.
    if (!HasLeftCode(Process) || visit({crash.rip, crash.rsp}))
    {
        dwfl_getthread_frames(Session, Process.Record.Thread, VisitFrame,
                              const_cast<std::function<bool(const Frame&)>*>(&visit));
    }
}

std::string DebugInfo::Describe(const Frame& frame) const
{
    // A caller's address is the one after the call, which may belong to the next line or function.
    uint64_t address = frame.Address == Process.Threads[0].Registers.rip ? frame.Address : frame.Address - 1;
    Dwfl_Module* module = dwfl_addrmodule(Session, address);
    if (!module)
    {
        return "?";
    }
    const char* function = dwfl_module_addrname(module, address);
    std::string text =
        function ? Demangle(function) : std::filesystem::path(FindPlace(address).File).filename().string();
    int line = 0;
    Dwfl_Line* found = dwfl_module_getsrc(module, address);
    if (const char* source = found ? dwfl_lineinfo(found, nullptr, &line, nullptr, nullptr, nullptr) : nullptr)
    {
        text.append("  ").append(source).append(" line ").append(std::to_string(line));
    }
    return text;
}
