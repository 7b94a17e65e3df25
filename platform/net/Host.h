#pragma once

#include <future>
#include <string>

// The first IPv4 address of that name as dotted text; the name itself when it is unknown. The name service may take
// half a minute: who does not want the answer any more drops the future, which never waits.
std::future<std::string> ResolveHostAddress(const std::string& host);

// The hardware address of the first network adapter as 12 upper-case hexadecimal digits; empty without one. Real
// adapters come before those that programs make, whose addresses change.
std::string GetMacAddressText();
