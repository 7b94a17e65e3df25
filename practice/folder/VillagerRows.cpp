/*
 * Turns the list of villagers into the XML tables that the game reads. Each of the three maps gets
 * one table of looks and one of words, and WriteMarks then adds everybody to the tables of the
 * large maps. Write notes each saved path in the returned set, which is what keeps these files
 * when RenewWorld removes all others.
 */
#include "practice/folder/VillagerRows.h"

#include "Lib_Base/Inc/Format.h"
#include "practice/land/CavePlaces.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/land/Villagers.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

namespace fs = std::filesystem;

namespace
{
using Columns = std::initializer_list<std::pair<const char*, std::string>>;

// Attributes go on the row itself, elements become children with text, both in the order given.
// pugixml copies the strings, so temporaries may be passed.
void AddRow(pugi::xml_node table, const char* name, const Columns& attributes, const Columns& elements = {})
{
    pugi::xml_node row = table.append_child(name);
    for (const auto& [column, value] : attributes)
    {
        row.append_attribute(column) = value.c_str();
    }
    for (const auto& [column, value] : elements)
    {
        row.append_child(column).text() = value.c_str();
    }
}

// Of his figure and his portrait.
std::string GetFileName(const Villager& villager)
{
    std::string name = villager.GetCalling();
    // Only the first letter changes: "Fisher" would give "npc_fisher_0001_00.idx" and
    // "fisher.dds". The calling must not be empty.
    name.front() = char(std::tolower(name.front()));
    return name;
}

// Large maps number what they show: the people of the first one from 101 on, those of the next one from 111 on.
std::string GetMark(const Villager& villager)
{
    // Counts the villager too, so the one with the lowest Npc on map 1 gets 90 + 10 + 1 = 101.
    // Only ten fit on a map: an eleventh on map 1 would get 111, the first number of map 2. The
    // order of the list does not matter, but Npc must differ within a map.
    const auto isBefore = [&](const Villager& other) { return other.Map == villager.Map && other.Npc <= villager.Npc; };
    return std::to_string(90 + 10 * villager.Map + std::ranges::count_if(GetVillagers(), isBefore));
}

void AddLook(pugi::xml_node table, const Villager& villager)
{
    constexpr char greeting[] = "6"; // the action with which they greet whoever speaks to them
    // The height serves twice, for the name above the head and as the top of the box.
    const std::string file = GetFileName(villager), height = Format("%g", double(villager.Height));
    AddRow(table, "NPC", {{"Type", std::to_string(villager.GetType())}, {"Name", villager.Name}},
           {{"FileName", "npc_" + file + "_0001_00.idx"},
            {"FaceImg", file + ".dds"},
            {"NameHeight", height},
            {"Scale", "1"},
            {"TalkID", greeting},
            {"Sort", "1"},
            {"AabbMinX", "-0.6"},
            {"AabbMinY", "0"},
            {"AabbMinZ", "-0.5"},
            {"AabbMaxX", "0.6"},
            {"AabbMaxY", height},
            {"AabbMaxZ", "0.5"}});
}

// Name is the same value as in AddLook's row and in ObjKey of the marks; change it in all three or
// in none.
void AddWords(pugi::xml_node table, const Villager& villager)
{
    AddRow(table, "NPC",
           {{"Name", villager.Name},
            {"ShowName", villager.OwnName},
            {"DesigName", villager.Sign},
            {"Talk", villager.Call},
            {"Description", villager.Greeting}});
}

void Write(const fs::path& file, const pugi::xml_document& table, ContentPaths& content)
{
    std::ostringstream text;
    table.save(text, "    ");
    WriteContent(file, text.str());
    content.insert(file);
}

// Places that nobody lives at stand in the table already.
void WriteMarks(const fs::path& tables, ContentPaths& content)
{
    const fs::path marks = "Settings/Sys/Map.xml", words = "Text/MapText.xml";
    pugi::xml_document marksTable, wordsTable;
    // Read from the project and not from the game folder, where the tables of an earlier start
    // already hold these marks and would get them twice.
    marksTable.load_file((PRACTICE_FOLDER "/localization" / marks).c_str());
    wordsTable.load_file((PRACTICE_FOLDER "/localization" / words).c_str());
    for (const Villager& villager : GetVillagers())
    {
        pugi::xml_node map = marksTable.first_element_by_path("Config/AreaMap")
                                 .find_child_by_attribute("MapID", std::to_string(villager.Map).c_str());
        // pugixml answers a search without result with an empty node, and adding to that does
        // nothing. A villager whose map has no such ground therefore gets no mark, without an
        // error.
        AddRow(map.find_child_by_attribute("GroudID", "1"), "MapObj",
               {{"MapObjID", GetMark(villager)},
                {"Pos", Format("%g,%g", double(villager.Place.x), double(villager.Place.y))},
                {"ObjKey", villager.Name}});
        // The same GetMark as above ties these words to the place on the map.
        AddRow(wordsTable.child("MapText"), "MapObj",
               {{"ID", GetMark(villager)},
                {"Name", std::string(villager.GetCalling()) + " " + villager.OwnName},
                {"Discrip", villager.Purpose}});
    }
    Write(tables / marks, marksTable, content);
    Write(tables / words, wordsTable, content);
}
}

ContentPaths WriteVillagers(const fs::path& folder)
{
    const fs::path tables = folder / "Localization/zh_cn";
    ContentPaths content;
    // The first pair sets the type for the braces after it. A map without villagers still gets
    // both files, with empty roots.
    for (const auto& [map, name] :
         {std::pair(MeadowPlaces::Map, "Meadow"), {ShorePlaces::Map, "Shore"}, {CavePlaces::Map, "Cave"}})
    {
        pugi::xml_document looks, words;
        pugi::xml_node looksRoot = looks.append_child("NPCInfo"), wordsRoot = words.append_child("Localization");
        for (const Villager& villager : GetVillagers())
        {
            if (villager.Map == map)
            {
                AddLook(looksRoot, villager);
                AddWords(wordsRoot, villager);
            }
        }
        Write(folder / "GameObjects" / name / "NPC.xml", looks, content);
        Write(tables / "Scene" / name / "NPC.Xml", words, content);
    }
    WriteMarks(tables, content);
    return content;
}
