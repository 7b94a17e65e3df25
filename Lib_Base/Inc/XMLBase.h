#pragma once

#include <string>
#include <string_view>
#include <tinyxml.h>

// One XML file of the content, kept parsed as long as its loader lives. Its texts are UTF-8, whatever the file is in.
class XMLBase
{
public:
    // False, with a log line, when the file is missing or damaged.
    bool Load(const std::string& path);

    // Null without a document. Of a damaged file, the elements before the damage are there.
    const TiXmlElement* GetRootElement() const { return Document.FirstChildElement(); }

private:
    TiXmlDocument Document;
};
