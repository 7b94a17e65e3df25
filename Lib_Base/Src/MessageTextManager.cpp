/*
 * Keeps messages by key: text, viewing area and chat type. Built-in texts come first, then those
 * of Message.dat, then those of Message.xml, so a later source can replace an earlier text. The
 * getters look up through Find and give an empty text or 0 for an unknown key.
 */
#include "Lib_Base/Inc/MessageTextManager.h"

#include "Lib_Base/Inc/BuiltInTexts.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <cstring>

namespace
{
// UTF-8 with its mark, everything else UTF-16 with or without one.
std::u16string DecodeMarked(std::string_view bytes)
{
    if (bytes.starts_with("\xEF\xBB\xBF"))
    {
        return Utf8ToWide(bytes.substr(3));
    }
    if (bytes.starts_with("\xFF\xFE"))
    {
        bytes.remove_prefix(2);
    }
    // An odd last byte is left out; memcpy, because the bytes need not be aligned for char16_t.
    std::u16string text(bytes.size() / 2, 0);
    std::memcpy(text.data(), bytes.data(), text.size() * 2);
    return text;
}
}

MessageTextManager::MessageTextManager()
{
    for (const BuiltInText& text : BuiltInTexts)
    {
        Place(text.Key).Text = text.Text;
    }
}

bool MessageTextManager::LoadAll(const std::string& languageFolder)
{
    // Two variables, so that the XML file is read even when the lines fail.
    bool lines = LoadLines(languageFolder + "/Text/Message.dat");
    bool xml = LoadXml(languageFolder + "/Text/Message.xml");
    return lines && xml;
}

// A line is key, tab, text.
bool MessageTextManager::LoadLines(const std::string& path)
{
    auto bytes = Files::ReadText(path);
    if (!bytes)
    {
        LogSys("%s cannot be read", path.c_str());
        return false;
    }
    std::u16string content = DecodeMarked(*bytes);
    bool isWhole = true;
    for (std::u16string_view text = content; !text.empty();)
    {
        std::u16string_view line = TakeLine(text);
        size_t tab = line.rfind(u'\t');
        if (tab == line.npos)
        {
            isWhole = isWhole && line.empty();
            continue;
        }
        std::u16string_view key = line.substr(0, tab);
        // The key stands between the last two tabs: of 7, HELLO and Hi with tabs between them, it
        // is HELLO. Without an earlier tab, npos + 1 is 0 and nothing is removed.
        key.remove_prefix(key.rfind(u'\t') + 1);
        Place(WideToUtf8(key)).Text = line.substr(tab + 1);
    }
    if (!isWhole)
    {
        LogSys("%s has lines without a key", path.c_str());
    }
    return isWhole;
}

bool MessageTextManager::LoadXml(const std::string& path)
{
    XMLBase file;
    // A damaged file still gives the rows before the damage, so a failure is passed on but does
    // not end the loading.
    bool isWhole = file.Load(path);
    auto rows = file.GetRows();
    Messages.reserve(Messages.size() + rows.size());
    for (const XMLRow& row : rows)
    {
        std::string_view key;
        if (!row.Read("name", key))
        {
            continue;
        }
        Message& message = Place(key);
        // Read leaves a value alone when its attribute is absent, so a text from Message.dat can
        // stay.
        row.Read("string", message.Text);
        row.Read("ViewingArea", message.ViewingArea);
        row.Read("ChatType", message.ChatType);
    }
    return isWhole;
}

const std::u16string& MessageTextManager::GetMessage(std::string_view key) const
{
    static const std::u16string none;
    const Message* message = Find(key);
    return message ? message->Text : none;
}

uint8_t MessageTextManager::GetViewingArea(std::string_view key) const
{
    const Message* message = Find(key);
    return message ? message->ViewingArea : 0;
}

uint8_t MessageTextManager::GetChatType(std::string_view key) const
{
    const Message* message = Find(key);
    return message ? message->ChatType : 0;
}

const MessageTextManager::Message* MessageTextManager::Find(std::string_view key) const
{
    const Message* message = FindMapValue(Messages, key);
    if (!message && !Missing.contains(key))
    {
        // Missing keeps the keys already reported, so each is logged once; its copy also ends in
        // the zero that %s needs and a string_view may lack.
        LogSys("GetMessage()WStringNull:%s", Missing.emplace(key).first->c_str());
    }
    return message;
}
