/*
 * Times how MessageTextManager loads 20,000 texts, from a table of lines or from XML. The baseline
 * reads the same files and fills a hash map from strings made beforehand. WriteTables puts the
 * entries into one file and leaves the other with its bare frame, so each run measures one format.
 */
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

enum class Table
{
    Lines,
    Xml
};

void WriteTables(const GameFolder& folder, Table table)
{
    std::u16string lines = u"\xFEFF";
    std::string xml = "<Texts>";
    for (int i = 0; i < Keys; ++i)
    {
        // The two strings differ in type, so both branches are cast to void to fit one
        // conditional.
        table == Table::Lines ? void(lines += Utf8ToWide(Key(i)) + u'\t' + Text(i) + u"\r\n")
                              : void(xml += "<Text name=\"" + Key(i) + "\" string=\"" + WideToUtf8(Text(i)) + "\"/>\n");
    }
    // The size is in bytes, two for each UTF-16 unit.
    folder.Write("Text/Message.dat", {reinterpret_cast<const char*>(lines.data()), lines.size() * 2});
    folder.Write("Text/Message.xml", xml + "</Texts>");
}

template <Table Where>
void Load(benchmark::State& state)
{
    GameFolder folder;
    WriteTables(folder, Where);
    for (auto _ : state)
    {
        MessageTextManager::BeginAnew().LoadAll(".");
        state.PauseTiming();
        if (MessageTextManager::Instance().GetMessage(Key(Keys - 1)) != Text(Keys - 1))
        {
            state.SkipWithError("a text is missing");
        }
        // Done while the clock stands, so freeing the texts is not counted.
        MessageTextManager::Destroy();
        state.ResumeTiming();
    }
}

// Reads the same bytes, and fills a map with keys and texts that lie ready.
template <Table Where>
void Fill(benchmark::State& state)
{
    GameFolder folder;
    WriteTables(folder, Where);
    std::vector<std::pair<std::string, std::u16string>> entries;
    for (int i = 0; i < Keys; ++i)
    {
        entries.emplace_back(Key(i), Text(i));
    }
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(Files::Read("Text/Message.dat"));
        benchmark::DoNotOptimize(Files::Read("Text/Message.xml"));
        // On the heap so that it can be freed during the pause; a plain local would be destroyed
        // after timing has resumed.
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

const bool Added = Compare("texts", Load<Table::Lines>, Fill<Table::Lines>) &&
                   Compare("texts-xml", Load<Table::Xml>, Fill<Table::Xml>);
}
