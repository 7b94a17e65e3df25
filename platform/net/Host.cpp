#include "platform/net/Host.h"

#include "platform/Clock.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <future>
#include <netdb.h>
#include <thread>
#include <vector>

namespace fs = std::filesystem;

namespace
{
// The system's own limit is half a minute.
constexpr uint64_t LongestSearch = 2000;
constexpr uint32_t PollMilliseconds = 5;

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
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(found->ai_addr)->sin_addr, text, sizeof(text));
    freeaddrinfo(found);
    return text;
}

bool IsAddress(const std::string& host)
{
    in_addr address;
    return inet_pton(AF_INET, host.c_str(), &address) == 1;
}
}

std::string ResolveHostAddress(const std::string& host)
{
    if (host.empty() || IsAddress(host))
    {
        return host;
    }
    // Nothing can call the search off, so it may outlive this call.
    std::packaged_task<std::string()> search([host] { return AskNameService(host); });
    std::future<std::string> answer = search.get_future();
    std::thread(std::move(search)).detach();
    uint64_t start = Clock::Milliseconds();
    while (answer.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
    {
        if (Clock::Milliseconds() - start >= LongestSearch)
        {
            return host;
        }
        Clock::Sleep(PollMilliseconds);
    }
    return answer.get();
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
