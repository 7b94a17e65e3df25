/*
 * Parses a table afresh at each call; a file that cannot be opened arrives as empty text.
 */
#include "practice/Tables.h"

#include <fstream>

XMLBase ReadPracticeTable(const std::string& name)
{
    std::ifstream file(PRACTICE_FOLDER "/localization/Settings/Sys/" + name);
    XMLBase table;
    table.Parse({std::istreambuf_iterator(file), {}}, name);
    return table;
}
