#include "game/Q4GameServiceModule.h"
#include "tests/session/PracticeGame.h"

#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>

namespace
{
constexpr size_t Length = 24;

// The password stands nowhere as a whole but where it is put on purpose.
char GetLetter(size_t index)
{
    static const volatile size_t seed = 11;
    return char('a' + (index * index * 5 + index + seed) % 26);
}

// Whether the bytes hold the password in units of one or two bytes. Its first letters do not count: a freed block may
// have lost them.
bool Holds(std::span<const char> bytes)
{
    constexpr size_t first = 8;
    const char* end = bytes.data() + bytes.size();
    auto standsAt = [&](const char* at, size_t unit)
    {
        size_t index = first;
        for (; index < Length && at < end && *at == GetLetter(index); at += unit)
        {
            ++index;
        }
        return index == Length;
    };
    const char* at = bytes.data();
    while ((at = static_cast<const char*>(memchr(at, GetLetter(first), size_t(end - at)))))
    {
        if (standsAt(at, 1) || standsAt(at, 2))
        {
            return true;
        }
        ++at;
    }
    return false;
}

// Looks through all that this process can write.
bool IsInMemory()
{
    constexpr size_t largest = 256 << 20; // the sanitizers' own maps are larger
    int memory = open("/proc/self/mem", O_RDONLY);
    std::ifstream maps("/proc/self/maps");
    bool found = false;
    for (std::string line; std::getline(maps, line);)
    {
        size_t start, end;
        char rights[5];
        if (sscanf(line.c_str(), "%zx-%zx %4s", &start, &end, rights) != 3 || strncmp(rights, "rw", 2) != 0 ||
            end - start > largest)
        {
            continue;
        }
        std::vector<char> bytes(end - start);
        ssize_t size = pread(memory, bytes.data(), bytes.size(), off_t(start));
        bytes.resize(size_t(std::max<ssize_t>(size, 0)));
        found = found || Holds(bytes);
    }
    close(memory);
    return found;
}
}

TEST_F(PracticeGame, ThePasswordIsGoneOnceTheGameHasIt)
{
    std::array<char16_t, Length + 1> password{};
    for (size_t i = 0; i < Length; ++i)
    {
        password[i] = char16_t(GetLetter(i));
    }
    EXPECT_TRUE(IsInMemory());
    Q4GameServiceModule().SetParameter(u"key", password.data());
    explicit_bzero(password.data(), sizeof password);

    EnterWorld();
    EXPECT_FALSE(IsInMemory());
}
