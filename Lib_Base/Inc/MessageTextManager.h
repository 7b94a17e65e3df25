#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <functional>
#include <memory_resource>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>

// All texts that the player sees, by key, in the language of the folder that they were read from. What he cannot do
// without is there from the start, in English (BuiltInTexts.h).
class MessageTextManager : public Singleton<MessageTextManager>
{
public:
    MessageTextManager();

    // Reads "Text/Message.dat", then "Text/Message.xml", which replaces texts of the former. False when one of them is
    // missing or damaged; what is whole is there all the same.
    bool LoadAll(const std::string& languageFolder);

    // A missing key gives no text and, for the first time, a log line. Valid as long as the manager lives.
    const std::u16string& GetMessage(std::string_view key) const;

    // Where a text is shown, and the chat channel that it goes to. 0 for a missing key, which is logged alike.
    uint8_t GetViewingArea(std::string_view key) const;
    uint8_t GetChatType(std::string_view key) const;

private:
    // One that does not say where it is told stands in the middle of the picture, and in the chat as the system's.
    struct Message
    {
        std::u16string Text;
        uint8_t ViewingArea = 3;
        uint8_t ChatType = 3;
    };

    struct Hash
    {
        using is_transparent = void;
        size_t operator()(std::string_view key) const { return std::hash<std::string_view>()(key); }
    };

    bool LoadLines(const std::string& path);
    bool LoadXml(const std::string& path);
    Message& Place(std::string_view key) { return Messages[std::pmr::string(key, &Memory)]; }
    const Message* Find(std::string_view key) const;

    // Entries come in thousands, and none leaves before the manager does.
    std::pmr::monotonic_buffer_resource Memory;
    std::pmr::unordered_map<std::pmr::string, Message, Hash, std::equal_to<>> Messages{&Memory};
    mutable std::set<std::string, std::less<>> Missing; // in the log already: names over heads ask in every frame
};

inline const std::u16string& GetMessageText(std::string_view key)
{
    return MessageTextManager::Instance().GetMessage(key);
}
