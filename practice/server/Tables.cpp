/*
 * Reads the game's XML tables from the practice folder and looks up single numbers in them,
 * parsing the file anew at each call.
 */
#include "practice/server/Tables.h"

#include <fstream>

XMLBase ReadPracticeTable(const std::string& name)
{
    std::ifstream file(PRACTICE_FOLDER "/localization/Settings/Sys/" + name);
    XMLBase table;
    table.Parse({std::istreambuf_iterator(file), {}}, name);
    return table;
}

uint32_t ReadPracticeNumber(const std::string& name, const char* key, uint32_t index, const char* column)
{
    const XMLBase table = ReadPracticeTable(name);
    for (const XMLRow& row : table.GetRows())
    {
        uint32_t found = 0, number = 0;
        // A matching row without the column is passed over, and the search goes on.
        if (row.Read(key, found) && found == index && row.Read(column, number))
        {
            return number;
        }
    }
    return 0;
}
