#pragma once

#include <string>
#include <string_view>

// The MD5 digest (RFC 1321) of the bytes as 32 lower-case hexadecimal digits.
std::string MD5String(std::string_view bytes);
