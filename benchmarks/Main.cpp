/*
 * Runs the comparisons and prints a line for each: our time, and its ratio to the baseline's.
 * Compare registers both sides while the constants of the benchmarks are initialized. Without a
 * name, main starts this program again for one comparison after another; with a name, it runs that
 * comparison and its variants itself, gathers the rounds in a Report and prints the best. The exit
 * code carries a failure from the inner process to the outer one.
 */
#include "benchmarks/Compare.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace
{
constexpr int Rounds = 5;
const std::string BaselineMark = ":baseline";

struct Comparison
{
    std::string Name;
    Measured Kind;
};
// Made at the first call, so the list exists as soon as Compare adds to it.
std::vector<Comparison>& Comparisons()
{
    static std::vector<Comparison> all;
    return all;
}

// Keeps the best round of each side: everything above it was the machine's, not ours.
class Report : public benchmark::BenchmarkReporter
{
public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs)
        {
            if (run.error_occurred)
            {
                fprintf(stderr, "%s: %s\n", run.run_name.function_name.c_str(), run.error_message.c_str());
                Failed = true;
                continue;
            }
            // Repetitions also bring means and the like, which are not rounds.
            if (run.run_type != Run::RT_Iteration)
            {
                continue;
            }
            // Seconds for one iteration: 2 s over 1,000 iterations make 0.002.
            Times times{run.cpu_accumulated_time / double(run.iterations),
                        run.real_accumulated_time / double(run.iterations)};
            // The name is as registered, without what the library appends for repetitions, so
            // Print can find it. The first round puts in its times and later ones can only lower
            // them, processor and real time each for itself.
            auto [best, first] = Best.try_emplace(run.run_name.function_name, times);
            best->second.Processor = std::min(best->second.Processor, times.Processor);
            best->second.Real = std::min(best->second.Real, times.Real);
            for (const auto& [name, counter] : run.counters)
            {
                best->second.Counts[name] = counter.value;
            }
        }
    }

    bool Print(FILE* out) const
    {
        for (const Comparison& comparison : Comparisons())
        {
            auto ours = Best.find(comparison.Name);
            auto baseline = Best.find(comparison.Name + BaselineMark);
            // Each process registers all comparisons, so those that the filter left out have no
            // times here and are passed over.
            if (ours != Best.end() && baseline != Best.end())
            {
                double time = ours->second.Of(comparison.Kind);
                // 3 ms against a baseline of 2 ms gives 1.5x.
                fprintf(out, "%s\t%s\t%.3gx", comparison.Name.c_str(), WithUnit(time).c_str(),
                        time / baseline->second.Of(comparison.Kind));
                for (const auto& [name, count] : ours->second.Counts)
                {
                    fprintf(out, "\t%.0f %s", count, name.c_str());
                }
                fprintf(out, "\n");
            }
        }
        // Having measured nothing is a failure too, as with a name that does not exist.
        return !Failed && !Best.empty();
    }

private:
    struct Times
    {
        double Processor, Real;
        std::map<std::string, double> Counts{}; // what the benchmark itself tells
        double Of(Measured kind) const { return kind == Measured::RealTime ? Real : Processor; }
    };

    static std::string WithUnit(double seconds)
    {
        struct Unit
        {
            double Size;
            const char* Name;
        };
        constexpr Unit units[] = {{1, "s"}, {1e-3, "ms"}, {1e-6, "us"}, {1e-9, "ns"}};
        const Unit* unit = units;
        // Stops at the first unit that is not larger than the time: 0.0025 s passes "s" and
        // becomes 2.5 ms. Less than a nanosecond stays in ns, the last unit.
        while (seconds < unit->Size && unit != std::end(units) - 1)
        {
            ++unit;
        }
        char text[32];
        snprintf(text, sizeof text, "%.3g %s", seconds / unit->Size, unit->Name);
        return text;
    }

    std::map<std::string, Times> Best;
    bool Failed = false;
};

// "crowd-100" runs with "crowd".
bool IsVariant(const std::string& name)
{
    // The dash keeps a name from being its own variant. The filter in main has to let the same
    // names through, or a variant that RunAll skips would not run at all.
    return std::ranges::any_of(Comparisons(),
                               [&](const Comparison& other) { return name.starts_with(other.Name + '-'); });
}

// Each in a process of its own: a game leaves things behind that the next one must not find.
bool RunAll(char* program)
{
    bool isDone = true;
    for (const Comparison& comparison : Comparisons())
    {
        if (IsVariant(comparison.Name))
        {
            continue;
        }
        std::string name = comparison.Name;
        char* arguments[] = {program, name.data(), nullptr};
        pid_t process = 0;
        // Stays -1 if the process cannot be started, which then counts as a failure.
        int status = -1;
        // On Linux this path is the running program itself, whatever argv[0] says.
        if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments, environ) == 0)
        {
            waitpid(process, &status, 0);
        }
        // Zero means a normal exit with code 0, so a crash fails as well. The remaining
        // comparisons still run.
        isDone = isDone && status == 0;
    }
    return isDone;
}
}

bool Compare(const char* name, void (*ours)(benchmark::State&), void (*baseline)(benchmark::State&), Measured measured)
{
    for (auto [side, body] : {std::pair(std::string(name), ours), std::pair(name + BaselineMark, baseline)})
    {
        auto* benchmark = benchmark::RegisterBenchmark(side.c_str(), body)->Repetitions(Rounds);
        if (measured == Measured::RealTime)
        {
            benchmark->UseRealTime();
        }
    }
    Comparisons().push_back({name, measured});
    // Lets a caller register by initializing a constant, and join several calls with &&.
    return true;
}

// benchmarks [NAME]: all comparisons, or NAME with its variants NAME-*.
int main(int argc, char** argv)
{
    if (argc == 1)
    {
        return RunAll(argv[0]) ? 0 : 1;
    }
    // The 0 keeps a driver that the environment already names.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    // What the game itself prints must not stand between the results.
    FILE* results = fdopen(dup(STDOUT_FILENO), "w");
    // The results have their own copy of the old output by now; the other way round, they would go
    // to the error stream, too.
    dup2(STDERR_FILENO, STDOUT_FILENO);

    // "objects" takes in objects, objects:baseline and objects-come-and-go, but not a longer word
    // that merely begins so.
    std::string filter = "--benchmark_filter=^" + std::string(argv[1]) + "(-[^:/]*)?(:|/|$)";
    // Mixes the rounds of both sides, so that a slow spell of the machine is less likely to hit
    // only one.
    std::string interleaved = "--benchmark_enable_random_interleaving=true";
    char* arguments[] = {argv[0], interleaved.data(), filter.data()};
    int count = int(std::size(arguments));
    benchmark::Initialize(&count, arguments);
    Report report;
    benchmark::RunSpecifiedBenchmarks(&report);
    bool printed = report.Print(results);
    fclose(results);
    return printed ? 0 : 1;
}
