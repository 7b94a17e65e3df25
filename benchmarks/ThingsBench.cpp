/*
 * Times how ThingAttributeManager sets itself up from tables of 20,000 things, against pugixml
 * parsing the same files and nothing more. WriteTables makes the tables for both and returns their
 * names, which Parse uses to read them again. Load checks its result and clears up outside the
 * timing.
 */
#include "benchmarks/Compare.h"
#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/ThingAttributeManager.h"
#include "platform/Files.h"
#include "tests/GameFolder.h"

#include <pugixml.hpp>

namespace
{
constexpr uint32_t Kinds = 20'000; // half of them equipment

// Returns a row that is still open: the callers add their own attributes and close it. Level and
// order repeat, so thing 1061 has PlayLv 41 and TidyOrder 61.
std::string MakeCommon(uint32_t id)
{
    return Format("<Row ID=\"%u\" BindType=\"1\" AbolishBind=\"0\" BagFlag=\"1\" CharacterClass=\"15\" Race=\"7\" "
                  "Sex=\"3\" PlayLv=\"%u\" Destroy=\"1\" Storage=\"1\" Sale=\"1\" TimeMode=\"0\" ExpiredTime=\"0\" "
                  "SaleCurrencyType=\"1\" SaleCurrencyNum=\"%u\" TidyOrder=\"%u\" PickUpType=\"0\" AuctionType1=\"1\" "
                  "AuctionType2=\"2\" AuctionBaseTax=\"10\" DisplayType=\"1\" DropMode=\"1\" Icon=\"64,0,128,64\" "
                  "Texture=\"UI/Icon/Icons.dds\" ",
                  id, id % 60, id, id % 1000);
}

std::string MakeItem(uint32_t id)
{
    return MakeCommon(id) + "ItemType=\"1\" Quality=\"2\" UseMode=\"1\" UseConsume=\"1\" ItemUseType=\"0\" "
                            "Overlap=\"20\" CDType1=\"2\" CDType2=\"0\" CDTime=\"5000\" UseSpecialLimit=\"4\" "
                            "StateLimit=\"0\" ServerScript=\"\" ClientScript=\"\" SpecialValue=\"40\"/>\n";
}

std::string MakePiece(uint32_t id)
{
    std::string row = MakeCommon(id) + "EquipType=\"1\" Suit=\"3\" ConsoType=\"1\" HolySoulType=\"1\" "
                                       "DurableSubMinValue=\"1\" DurableSubMaxValue=\"3\" MendRadix=\"0.5\" "
                                       "RightHoldID=\"1\" EffID=\"0,0,0,0,0,1,1,1,1,1,2,2,2,2,2,3\"";
    // Each of these attributes holds sixteen numbers, as many as EffID above.
    for (const char* name : {"MaxHp", "MinAttack", "MaxAttack"})
    {
        row += Format(" %s=\"10,12,14,16,18,20,22,24,26,28,30,32,34,36,38,40\"", name);
    }
    return row + "/>\n";
}

std::vector<std::string> WriteTables(const GameFolder& folder)
{
    std::string items = "<Items>", pieces = "<Pieces>", texts = "<Texts>";
    for (uint32_t id = 1; id <= Kinds; ++id)
    {
        // Even numbers become items and odd ones equipment, 10,000 of each; all of them get a text
        // below.
        id % 2 == 0 ? void(items += MakeItem(id)) : void(pieces += MakePiece(id));
        texts +=
            Format("<Thing ID=\"%u\" Name=\"Sword %u\" Description=\"Plain, sharp and well balanced, as are all that "
                   "come from the river smiths.\"/>\n",
                   id, id);
    }
    // The paths come from the configuration, so the tables are written where its settings point.
    const std::string settings = ClientConfig::Instance().GetSysSettingsPath() + "Thing/";
    const std::pair<std::string, std::string> files[] = {
        {settings + "ItemBaseAttribute.xml", items + "</Items>"},
        {settings + "EquipBaseAttribute.xml", pieces + "</Pieces>"},
        {ClientConfig::Instance().GetLocalizationPath() + "Text/ThingDescription.xml", texts + "</Texts>"},
        {settings + "AppendAttribute.xml", "<A/>"},
        {settings + "Suit.xml", "<A/>"}};
    std::vector<std::string> names;
    for (const auto& [name, content] : files)
    {
        folder.Write(name, content);
        names.push_back(name);
    }
    return names;
}

void Load(benchmark::State& state)
{
    GameFolder folder;
    WriteTables(folder);
    for (auto _ : state)
    {
        ThingAttributeManager::BeginAnew().SetUp();
        state.PauseTiming();
        // The first and the last thing: 1 is a piece of equipment and 20,000 an item, so both
        // kinds are checked.
        for (uint32_t id : {1u, Kinds})
        {
            if (ThingAttributeManager::Instance().GetThingName(id).empty())
            {
                state.SkipWithError("a thing is missing");
            }
        }
        // Both singletons are taken down while the clock stands, so that freeing them is not
        // counted and the next SetUp meets fresh ones.
        ThingAttributeManager::Destroy();
        CDConfiguration::Destroy();
        CDConfiguration::BeginAnew();
        state.ResumeTiming();
    }
}

// The library alone, with the options that the game needs.
void Parse(benchmark::State& state)
{
    GameFolder folder;
    const std::vector<std::string> files = WriteTables(folder);
    for (auto _ : state)
    {
        for (const std::string& file : files)
        {
            // Document and text are freed after every file, within the timing, whereas Load frees
            // its things during the pause.
            pugi::xml_document document;
            // A file that cannot be read becomes an empty text, which the parser refuses, so the
            // check below reports that as well.
            const std::string text = Files::ReadText(file).value_or("");
            if (!document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8))
            {
                state.SkipWithError("a file is damaged");
            }
        }
    }
}

const bool Added = Compare("things", Load, Parse);
}
