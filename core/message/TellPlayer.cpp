/*
 * Fills the words into a text found by its key and shows it through the current notices, which are
 * the log until others are set. TellPlayer() goes through TellPlayerText(), which asks the table
 * for the places; TellPlayerAnyway() leaves the places to the defaults of ShowMessage(). An empty
 * text is not shown.
 */
#include "core/message/TellPlayer.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/Text.h"

#include <algorithm>

namespace
{
class LoggedNotices final : public IPlayerNotices
{
    void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override
    {
        LogSys("%s", WideToUtf8(text).c_str());
    }
};

LoggedNotices WithoutScreen;
IPlayerNotices* Current = &WithoutScreen;
}

IPlayerNotices& GetPlayerNotices()
{
    return *Current;
}

void SetPlayerNotices(IPlayerNotices* notices)
{
    Current = notices ? notices : &WithoutScreen;
}

// In one go: what a word gives way to is a name that somebody has chosen, and may look like the next word.
std::u16string FillText(std::string_view key, std::initializer_list<TextWord> words)
{
    std::u16string_view text = GetMessageText(key);
    std::u16string filled;
    while (!text.empty())
    {
        // The first word in the list that fits wins. An empty name would fit everywhere and take
        // nothing off the text, so the loop would never end.
        const auto word = std::ranges::find_if(words, [&](const TextWord& known)
                                               { return !known.Name.empty() && text.starts_with(known.Name); });
        filled += word == words.end() ? text.substr(0, 1) : word->Value;
        text.remove_prefix(word == words.end() ? 1 : word->Name.size());
    }
    return filled;
}

std::u16string GetProgressText(std::string_view key, uint32_t percent)
{
    constexpr std::u16string_view place = u"{%Percent}";
    const std::u16string number = Format(u"%u", percent);
    // Looks in the text before it is filled, as the place is gone afterwards. With 40, "Done
    // {%Percent}" becomes "Done 40", and "Done" becomes "Done40%".
    const bool hasPlace = GetMessageText(key).find(place) != std::u16string::npos;
    return FillText(key, {{place, number}}) + (hasPlace ? u"" : number + u"%");
}

void TellPlayer(std::string_view key, std::initializer_list<TextWord> words)
{
    TellPlayerText(key, FillText(key, words));
}

void TellPlayerText(std::string_view key, const std::u16string& text)
{
    const MessageTextManager& texts = MessageTextManager::Instance();
    // An entry without a place, 0, keeps the text from being shown.
    if (const uint8_t areas = texts.GetViewingArea(key); areas && !text.empty())
    {
        Current->ShowMessage(text, areas, texts.GetChatType(key));
    }
}

void TellPlayerAnyway(std::string_view key, std::initializer_list<TextWord> words)
{
    if (const std::u16string text = FillText(key, words); !text.empty())
    {
        Current->ShowMessage(text);
    }
}
