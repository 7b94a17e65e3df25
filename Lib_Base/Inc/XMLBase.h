#pragma once

#include "Lib_Base/Inc/XMLRow.h"

#include <memory>

namespace pugi
{
class xml_document;
}

// One XML file of the content, kept parsed as long as its loader lives. Its texts are UTF-8, whatever the file is in
// and says that it is in.
class XMLBase
{
public:
    // False, with a log line, when the file is missing or damaged. Of a damaged file, the elements before the damage
    // are there.
    bool Load(const std::string& path);
    // The content of a file that lies outside the game folder; the log has its name.
    bool Parse(std::string text, const std::string& name);

    // The elements in the root, all or those of one name.
    std::vector<XMLRow> GetRows(std::string_view name = {}) const;

    // The elements at the top. A layout has several; elsewhere, the name shows whether it is the right file.
    std::vector<XMLRow> GetRoots(std::string_view name = {}) const;

private:
    std::shared_ptr<pugi::xml_document> Document;
};
