#include "core/message/TellPlayer.h"

#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"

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

std::u16string FillText(std::string_view key, std::initializer_list<TextWord> words)
{
    std::u16string text = GetMessageText(key);
    for (const TextWord& word : words)
    {
        text = ReplaceAll(text, word.Name, word.Value);
    }
    return text;
}

void TellPlayer(std::string_view key, std::initializer_list<TextWord> words)
{
    TellPlayerText(key, FillText(key, words));
}

void TellPlayerText(std::string_view key, const std::u16string& text)
{
    const MessageTextManager& texts = MessageTextManager::Instance();
    Current->ShowMessage(text, texts.GetViewingArea(key), texts.GetChatType(key));
}
