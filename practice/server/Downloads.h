#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <thread>

// A small server of files on loopback, for what the game downloads while it is played.
class PracticeDownloads
{
public:
    // Kilobytes a second; 0 is as fast as can be.
    explicit PracticeDownloads(uint32_t speed = 0);
    ~PracticeDownloads();
    PracticeDownloads(const PracticeDownloads&) = delete;
    PracticeDownloads& operator=(const PracticeDownloads&) = delete;

    std::string GetAddress() const; // with a slash at its end

    // Everything in the folder.
    void Serve(const std::filesystem::path& folder);
    void Put(const std::string& path, std::string content);

    // For that path, in place of a file: sends what it likes, byte by byte, until it returns or the game hangs up.
    struct Request
    {
        std::string Path;
        uint64_t From = 0;                                // of the range that was asked for
        std::function<bool(std::string_view bytes)> Send; // false once nobody reads it
    };
    using Answer = std::function<void(const Request& request)>;
    void On(const std::string& path, Answer answer);

    uint32_t CountRequests(const std::string& path);

private:
    void Accept();
    void Talk(int connection);
    void Handle(const Request& request);
    void Give(const Request& request, std::istream& content) const;

    const uint32_t Speed;
    int Listener;
    uint16_t Port;
    std::mutex Lock;
    std::filesystem::path Folder;
    std::map<std::string, std::string> Contents;
    std::map<std::string, Answer> Answers;
    std::map<std::string, uint32_t> Requests;
    std::list<int> Connections;
    std::list<std::jthread> Talks;
    std::jthread Accepting; // last: it uses all the others
};
