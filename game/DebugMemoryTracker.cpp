#include <array>
#include <cstdio>
#include <cstdlib>
#include <elfutils/libdwfl.h>
#include <execinfo.h>
#include <map>
#include <mutex>
#include <new>
#include <pthread.h>
#include <span>
#include <string_view>
#include <unistd.h>

// A module that is built with TRACK_MEMORY lists in ./debugnew.log what it allocated and never freed. What others
// allocate or free is none of its business.
namespace
{
struct Block
{
    size_t Size = 0;
    std::array<void*, 16> Calls{}; // from the inside outwards
};

struct Place
{
    const char* Source = "?";
    int Line = 0;
};

class DebugMemoryTracker
{
public:
    DebugMemoryTracker();
    ~DebugMemoryTracker();

    static void AddBlock(void* address, const Block& block);
    static void RemoveBlock(void* address);

private:
    void Report() const;

    std::map<void*, Block> Blocks;
    FILE* Log = fopen("debugnew.log", "w");
};

std::mutex Lock;
bool IsEnabled;
thread_local bool IsInside; // the tracker does not track itself

// Made before everything else in the module and destroyed after it.
__attribute__((init_priority(101))) DebugMemoryTracker Tracker;

// For one thread at a time, while there is a tracker.
template <typename Action>
void Enter(Action action)
{
    if (IsInside)
    {
        return;
    }
    IsInside = true;
    {
        std::scoped_lock guard(Lock);
        if (IsEnabled)
        {
            action();
        }
    }
    IsInside = false;
}

// The innermost call in a source of our own; the first one stands here. Headers don't tell who asked for the memory.
Place FindPlace(Dwfl* session, const Block& block)
{
    for (void* call : std::span(block.Calls).subspan(1))
    {
        Dwarf_Addr address = Dwarf_Addr(call) - 1; // what is stored is the place after the call
        Dwfl_Module* module = dwfl_addrmodule(session, address);
        Dwfl_Line* line = module ? dwfl_module_getsrc(module, address) : nullptr;
        Place place;
        place.Source = line ? dwfl_lineinfo(line, nullptr, &place.Line, nullptr, nullptr, nullptr) : nullptr;
        if (place.Source && std::string_view(place.Source).ends_with(".cpp"))
        {
            return place;
        }
    }
    return {};
}

DebugMemoryTracker::DebugMemoryTracker()
{
    if (!Log)
    {
        fputs(" Error! file: debugnew.log can not open@!\n", stdout);
        Log = fopen("/dev/null", "w");
    }
    fputs("new, delete list:\n", Log);
    // A forked process would wait for ever for a lock that a thread held which it does not have.
    pthread_atfork([] { Lock.lock(); }, [] { Lock.unlock(); }, [] { Lock.unlock(); });
    IsEnabled = true;
}

DebugMemoryTracker::~DebugMemoryTracker()
{
    Enter(
        [&]
        {
            IsEnabled = false;
            Report();
            fclose(Log);
            Blocks.clear();
        });
}

void DebugMemoryTracker::AddBlock(void* address, const Block& block)
{
    Enter([&] { Tracker.Blocks[address] = block; });
}

void DebugMemoryTracker::RemoveBlock(void* address)
{
    Enter([&] { Tracker.Blocks.erase(address); });
}

void DebugMemoryTracker::Report() const
{
    if (Blocks.empty())
    {
        fputs("no leaks detected\n", stdout);
        fputs("no leaks detected\n", Log);
        return;
    }
    printf("%zu memory leaks detected\n", Blocks.size());
    fprintf(Log, "\n\n***%zu memory leaks detected\n", Blocks.size());

    constexpr Dwfl_Callbacks files = {dwfl_linux_proc_find_elf, dwfl_standard_find_debuginfo, nullptr, nullptr};
    Dwfl* session = dwfl_begin(&files);
    dwfl_linux_proc_report(session, getpid());
    dwfl_report_end(session, nullptr, nullptr);
    for (const auto& [address, block] : Blocks)
    {
        Place place = FindPlace(session, block);
        for (FILE* out : {stdout, Log})
        {
            fprintf(out, "%s, %d, size=%zu\n", place.Source, place.Line, block.Size);
        }
    }
    dwfl_end(session);
}
}

// The other forms end in these two.
void* operator new(size_t size)
{
    void* address = malloc(size);
    if (!address)
    {
        throw std::bad_alloc();
    }
    Block block{size};
    backtrace(block.Calls.data(), int(block.Calls.size()));
    DebugMemoryTracker::AddBlock(address, block);
    return address;
}

void operator delete(void* address) noexcept
{
    DebugMemoryTracker::RemoveBlock(address);
    free(address);
}
