#include "benchmarks/Compare.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Files.h"
#include "platform/Text.h"
#include "tests/GameFolder.h"

#include <memory>
#include <unordered_map>

namespace
{
constexpr int Keys = 20000;

std::string Key(int number)
{
    return Format("Window_Text_%d", number);
}

std::u16string Text(int number)
{
    return Format(u"A text of some words for the key %d", number);
}

void WriteTables(const GameFolder& folder)
{
    std::u16string lines = u"\xFEFF";
    for (int i = 0; i < Keys; ++i)
    {
        lines += Utf8ToWide(Key(i)) + u'\t' + Text(i) + u"\r\n";
    }
    folder.Write("Text/Message.dat", {reinterpret_cast<const char*>(lines.data()), lines.size() * 2});
    folder.Write("Text/Message.xml", "<Texts/>");
}

void Load(benchmark::State& state)
{
    GameFolder folder;
    WriteTables(folder);
    for (auto _ : state)
    {
        MessageTextManager::Instance().LoadAll(".");
        state.PauseTiming();
        if (MessageTextManager::Instance().GetMessage(Key(Keys - 1)) != Text(Keys - 1))
        {
            state.SkipWithError("a text is missing");
        }
        MessageTextManager::Destroy();
        state.ResumeTiming();
    }
}

// Reads the same bytes, and fills a map with keys and texts that lie ready.
void Fill(benchmark::State& state)
{
    GameFolder folder;
    WriteTables(folder);
    std::vector<std::pair<std::string, std::u16string>> entries;
    for (int i = 0; i < Keys; ++i)
    {
        entries.emplace_back(Key(i), Text(i));
    }
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(Files::Read("Text/Message.dat"));
        benchmark::DoNotOptimize(Files::Read("Text/Message.xml"));
        auto map = std::make_unique<std::unordered_map<std::string, std::u16string>>();
        for (const auto& [key, text] : entries)
        {
            (*map)[key] = text;
        }
        state.PauseTiming();
        map.reset();
        state.ResumeTiming();
    }
}

const bool Added = Compare("texts", Load, Fill);
}
