#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

// Where the player reads what is told outside of windows. InformationSys shows it; without it the texts go to the log.
class IPlayerNotices
{
public:
    // Places, several at once.
    enum Area : uint8_t
    {
        Line = 1,         // in the middle of the picture, for some seconds
        Chat = 2,         // in the channel of that chat type
        Scrolling = 4,    // one that runs through the picture until the next
        Announcement = 8, // the list of those
        Bubble = 16       // over the speaker
    };
    static constexpr uint8_t OfTheSystem = 3; // the chat type
    static constexpr uint32_t NoSpeaker = UINT32_MAX;

    virtual void ShowMessage(const std::u16string& text, uint8_t areas = Line | Chat, uint8_t chatType = OfTheSystem,
                             uint32_t speaker = NoSpeaker) = 0;

protected:
    ~IPlayerNotices() = default;
};
IPlayerNotices& GetPlayerNotices();
// Null: it has ended.
void SetPlayerNotices(IPlayerNotices* notices);

// The text with that key. Words in it, as "{%level}", give way.
struct TextWord
{
    std::u16string_view Name, Value;
};
std::u16string FillText(std::string_view key, std::initializer_list<TextWord> words);
// The same for how far something has come: without a word "{%Percent}" for it, the number stands behind the text.
std::u16string GetProgressText(std::string_view key, uint32_t percent);

// Tells him that text, where its entry in the table of texts says.
void TellPlayer(std::string_view key, std::initializer_list<TextWord> words = {});
// The same for one that is put together from it.
void TellPlayerText(std::string_view key, const std::u16string& text);
// Tells him that text in the middle of the picture and in the chat, whatever its entry says.
void TellPlayerAnyway(std::string_view key, std::initializer_list<TextWord> words = {});
