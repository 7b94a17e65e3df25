/*
 * Gives access to one element of a parsed document: its name, attributes, nested rows, and single
 * values converted to the type of the target. A row is only a pointer into the document, so the
 * row and the views of text that it hands out hold only while the document lives. A null element
 * is allowed and reads as an empty one.
 */
#include "Lib_Base/Inc/XMLRow.h"

#include <pugixml.hpp>

namespace
{
// Readers of nested rows call themselves for each level: the nesting of a hostile file would exhaust the stack.
constexpr int DeepestNesting = 500;

bool IsTooDeep(pugi::xml_node element)
{
    int depth = 0;
    // Climbs to the top and counts the element and all above it. It stops at the limit, so the
    // cost stays bounded however deep the file is.
    while (element && depth < DeepestNesting)
    {
        element = element.parent();
        ++depth;
    }
    return depth == DeepestNesting;
}
}

// Direct children only, without comments and text; an empty name takes every element. An element
// that is too deep seems to have none, which ends the recursion of the readers.
std::vector<XMLRow> XMLRow::GetRows(std::string_view name) const
{
    std::vector<XMLRow> rows;
    pugi::xml_node element(Element);
    if (IsTooDeep(element))
    {
        return rows;
    }
    for (pugi::xml_node row : element)
    {
        if (row.type() == pugi::node_element && (name.empty() || name == row.name()))
        {
            rows.push_back(XMLRow(row.internal_object()));
        }
    }
    return rows;
}

std::string_view XMLRow::GetName() const
{
    return pugi::xml_node(Element).name();
}

std::string XMLRow::GetPath() const
{
    return pugi::xml_node(Element).path();
}

std::vector<std::pair<std::string_view, std::string_view>> XMLRow::GetAttributes() const
{
    std::vector<std::pair<std::string_view, std::string_view>> attributes;
    attributes.reserve(64); // large tables have rows with fifty
    for (pugi::xml_attribute attribute : pugi::xml_node(Element).attributes())
    {
        attributes.emplace_back(attribute.name(), attribute.value());
    }
    return attributes;
}

// An attribute goes before a nested element of the same name. An attribute that is there but empty
// is answered as "", whereas an empty element counts as missing and gives null.
const char* XMLRow::Find(const char* name) const
{
    pugi::xml_node element(Element);
    if (const char* value = element.attribute(name).as_string(nullptr))
    {
        return value;
    }
    // Most rows of a large table have no elements, and child_value() takes longer to find that out.
    const char* text = element.first_child() ? element.child_value(name) : "";
    return *text ? text : nullptr;
}

bool XMLRow::Convert(std::string_view text, std::string& value)
{
    value = text;
    return true;
}

// Copies nothing: the value points to the characters of the given text.
bool XMLRow::Convert(std::string_view text, std::string_view& value)
{
    value = text;
    return true;
}

bool XMLRow::Convert(std::string_view text, std::u16string& value)
{
    value = Utf8ToWide(text);
    return true;
}

bool XMLRow::Convert(std::string_view text, std::vector<int32_t>& values)
{
    values = ParseCommaList(text);
    return true;
}

bool XMLRow::Convert(std::string_view text, std::vector<float>& values)
{
    values = ParseCommaFloatList(text);
    return true;
}
