#pragma once

#include <string>
#include <string_view>

// Rewrites an XML text for a parser that is stricter than the people who wrote it: values get their quotes, attributes
// a blank between them; tags that are no elements go, and so do ends of elements that never began. What makes no sense
// at all ends the text.
std::string MendTags(std::string_view text);
