/*
 * Finds the IPv4 address behind a host name and the hardware address of a network adapter. A name
 * is looked up by a packaged task, which runs in place when the text is an address already and on
 * a detached thread otherwise; the caller gets a future either way. The adapters are read from
 * Linux's sysfs.
 */
#include "platform/net/Host.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <netdb.h>
#include <thread>
#include <vector>

namespace fs = std::filesystem;

namespace
{
std::string AskNameService(const std::string& host)
{
    addrinfo wanted = {};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0)
    {
        return host;
    }
    char text[INET_ADDRSTRLEN];
    // Only AF_INET was asked for, so the first result holds a sockaddr_in.
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr, text, sizeof(text));
    freeaddrinfo(found);
    return text;
}
}

std::future<std::string> ResolveHostAddress(const std::string& host)
{
    std::packaged_task<std::string()> search([host] { return AskNameService(host); });
    std::future<std::string> answer = search.get_future();
    in_addr address;
    if (inet_pton(AF_INET, host.c_str(), &address) == 1)
    {
        search(); // nobody has to be asked
    }
    else
    {
        // The task has its own copy of the name, and dropping its future does not wait, as one
        // from std::async would.
        std::thread(std::move(search)).detach(); // nothing can call it off
    }
    return answer;
}

std::string GetMacAddressText()
{
    std::vector<fs::path> adapters;
    std::error_code error;
    for (fs::directory_iterator entry("/sys/class/net", error), end; entry != end; entry.increment(error))
    {
        adapters.push_back(entry->path());
    }
    std::ranges::sort(adapters);
    // The order by name stays within both groups: eth0 with a device comes before docker0 without
    // one, though the sorting put docker0 first.
    std::ranges::stable_partition(adapters,
                                  [&](const fs::path& adapter) { return fs::exists(adapter / "device", error); });
    for (const fs::path& adapter : adapters)
    {
        std::string address;
        std::ifstream(adapter / "address") >> address;
        std::erase(address, ':');
        // The loopback has zeros, and some tunnels have an address of another length.
        if (address.size() == 12 && address.find_first_not_of('0') != std::string::npos)
        {
            std::ranges::transform(address, address.begin(), [](unsigned char c) { return char(std::toupper(c)); });
            return address;
        }
    }
    return {};
}
