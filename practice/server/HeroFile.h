#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

class PracticeField;

// Keeps what the practice world remembers in a file, so that its heroes are there again tomorrow. It is read at once,
// and written soon after something has changed, and at the end. One that cannot be read is put aside, and all begin
// anew.
class PracticeHeroFile
{
public:
    static constexpr uint32_t Version = 1; // of what is kept

    PracticeHeroFile(std::shared_ptr<PracticeField> field, std::filesystem::path place);
    ~PracticeHeroFile();
    PracticeHeroFile(const PracticeHeroFile&) = delete;
    PracticeHeroFile& operator=(const PracticeHeroFile&) = delete;

private:
    void Read();
    void PutAside(const char* reason) const;
    void WriteChanges();
    void Write(bool isLast = false);

    const std::shared_ptr<PracticeField> Field;
    const std::filesystem::path Place;
    std::vector<std::byte> Last; // that was written
    bool IsFailing = false;
    std::mutex Lock;
    std::condition_variable Ended;
    bool IsEnding = false;
    std::thread Thread; // last: it uses all the others
};
