#pragma once

#include <string>
#include <string_view>

// How the login server knows a password. The call leaves no copy of the password in memory.
std::string DigestPassword(std::u16string_view password);
